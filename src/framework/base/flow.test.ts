import { expect, it, vi } from 'vitest';
import { AppCommandGroup, AppSimpleCommand } from './commands';
import { AppEventDispatcher } from './events';
import { setErrorSink } from './report';

it('handlers may come and go during a dispatch', () => {
  const source = new AppEventDispatcher();
  const heard: string[] = [];
  const late = () => heard.push('late');
  const second = () => heard.push('second');
  const first = () => {
    heard.push('first');
    source.on('x', late);
    source.off('x', second);
  };
  source.on('x', first);
  source.on('x', first);
  source.on('x', second);
  source.fire('x');
  expect(heard).toEqual(['first']);
  source.fire('x');
  expect(heard).toEqual(['first', 'first', 'late']);
});

it('a handler that throws is reported and the others still run', () => {
  const report = vi.fn();
  setErrorSink(report);
  const source = new AppEventDispatcher();
  const heard = vi.fn();
  source.on('x', () => {
    throw new Error('no');
  });
  source.once('x', heard);
  source.fire('x', 5);
  source.fire('x', 6);
  setErrorSink(null);
  expect(report).toHaveBeenCalledTimes(2);
  expect(heard).toHaveBeenCalledTimes(1);
});

class Step extends AppSimpleCommand {
  constructor(
    private readonly run: (self: Step) => void,
    private readonly done?: () => boolean,
  ) {
    super();
  }
  override execute(): void {
    this.run(this);
  }
  override hasSuccess(): boolean {
    return this.done ? this.done() : super.hasSuccess();
  }
}

it('a barrier waits for commands that finish after their success, a failure ends the group', async () => {
  const order: string[] = [];
  let loaded = false;
  const group = new AppCommandGroup();
  group.registerCommand(
    new Step(
      (self) => {
        setTimeout(() => (loaded = true), 40);
        self.success();
      },
      () => loaded,
    ),
  );
  group.addBarrier();
  group.registerCommand(
    new Step((self) => {
      order.push(`loaded ${loaded}`);
      self.fail('no zone');
    }),
  );
  group.registerCommand(new Step(() => order.push('never')));
  const failed = await new Promise((resolve) => {
    group.on('ACE_FAILED', () => resolve(group.getFailMsg()));
    group.execute();
  });
  expect(failed).toBe('no zone');
  expect(order).toEqual(['loaded true']);
});
