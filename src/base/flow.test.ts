import { expect, it, vi } from 'vitest';
import { AppCommandGroup, AppSimpleCommand } from './commands';
import { AppEventDispatcher } from './events';
import { AppListenerPool } from './listenerPool';
import { RandomUtil } from './randomUtil';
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

it('hundreds of handlers come and go inside nested dispatches, in the right order', () => {
  const source = new AppEventDispatcher();
  const random = new RandomUtil(16807, 0, 2147483647, 5);
  const pick = (count: number): number => random.nextInt() % count;
  interface Registration {
    id: number;
    alive: boolean;
  }
  let list: Registration[] = [];
  /** For each dispatch under way: who was registered when it began, and how far it is. */
  const running: { list: Registration[]; at: number }[] = [];
  const heard: number[] = [];
  const skipDead = (run: (typeof running)[number]): void => {
    while (run.at < run.list.length && !run.list[run.at].alive) run.at++;
  };
  const handlers = Array.from({ length: 300 }, (_, id) => () => {
    const run = running.at(-1)!;
    skipDead(run);
    heard.push(run.list[run.at++].id - id);
    for (let i = 0; i < 3; i++) change();
    if (running.length < 3 && pick(40) === 0) fire();
  });
  const change = (): void => {
    const id = pick(handlers.length);
    const known = list.find((each) => each.id === id);
    if (known && pick(3) > 0) {
      known.alive = false;
      list = list.filter((each) => each !== known);
      source.off('x', handlers[id]);
    } else {
      if (!known) list.push({ id, alive: true });
      source.on('x', handlers[id]);
    }
  };
  const fire = (): void => {
    running.push({ list: [...list], at: 0 });
    source.fire('x');
    const run = running.pop()!;
    skipDead(run);
    heard.push(run.list.length - run.at);
  };
  for (let i = 0; i < 200; i++) {
    for (let j = 0; j < 20; j++) change();
    fire();
    if (i % 10 === 0) AppListenerPool.getInstance().onEnterFrame();
  }
  expect(heard.length).toBeGreaterThan(5000);
  expect(heard.every((difference) => difference === 0)).toBe(true);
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
