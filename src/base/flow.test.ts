import { expect, it, vi } from 'vitest';
import { AppCommandGroup, AppSimpleCommand } from './commands';
import { AppEventDispatcher } from './events';
import { RandomUtil } from './randomUtil';
import { setErrorSink } from './report';

class Source extends AppEventDispatcher {
  declare readonly eventTypes: { x: unknown };
}

it('allows adding and removing handlers during a dispatch', () => {
  const source = new Source();
  const calls: string[] = [];
  const addedHandler = () => calls.push('late');
  const second = () => calls.push('second');
  const first = () => {
    calls.push('first');
    source.on('x', addedHandler);
    source.off('x', second);
  };
  source.on('x', first);
  source.on('x', first);
  source.on('x', second);
  source.fire('x');
  expect(calls).toEqual(['first']);
  source.fire('x');
  expect(calls).toEqual(['first', 'first', 'late']);
});

it('calls hundreds of changing handlers in the right order, also in nested dispatches', () => {
  const source = new Source();
  const random = new RandomUtil(16807, 0, 2147483647, 5);
  const randomIndex = (count: number): number => random.nextInt() % count;
  interface Registration {
    id: number;
    alive: boolean;
  }
  let registrations: Registration[] = [];
  /** Current dispatches, with the handlers at their start and the index of the next one. */
  const dispatches: { list: Registration[]; position: number }[] = [];
  const indexDifferences: number[] = [];
  const skipRemoved = (dispatch: (typeof dispatches)[number]): void => {
    while (dispatch.position < dispatch.list.length && !dispatch.list[dispatch.position].alive)
      dispatch.position++;
  };
  const handlers = Array.from({ length: 300 }, (_, id) => () => {
    const dispatch = dispatches.at(-1)!;
    skipRemoved(dispatch);
    indexDifferences.push(dispatch.list[dispatch.position++].id - id);
    for (let i = 0; i < 3; i++) changeRandom();
    if (dispatches.length < 3 && randomIndex(40) === 0) fire();
  });
  const changeRandom = (): void => {
    const id = randomIndex(handlers.length);
    const registration = registrations.find((other) => other.id === id);
    if (registration && randomIndex(3) > 0) {
      registration.alive = false;
      registrations = registrations.filter((other) => other !== registration);
      source.off('x', handlers[id]);
    } else {
      if (!registration) registrations.push({ id, alive: true });
      source.on('x', handlers[id]);
    }
  };
  const fire = (): void => {
    dispatches.push({ list: [...registrations], position: 0 });
    source.fire('x');
    const dispatch = dispatches.pop()!;
    skipRemoved(dispatch);
    indexDifferences.push(dispatch.list.length - dispatch.position);
  };
  for (let i = 0; i < 200; i++) {
    for (let j = 0; j < 20; j++) changeRandom();
    fire();
  }
  expect(indexDifferences.length).toBeGreaterThan(5000);
  expect(indexDifferences.every((difference) => difference === 0)).toBe(true);
});

it('reports errors of a handler, and calls the others', () => {
  const report = vi.fn();
  setErrorSink(report);
  const source = new Source();
  const handler = vi.fn();
  source.on('x', () => {
    throw new Error('no');
  });
  source.once('x', handler);
  source.fire('x', 5);
  source.fire('x', 6);
  setErrorSink(null);
  expect(report).toHaveBeenCalledTimes(2);
  expect(handler).toHaveBeenCalledTimes(1);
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

it('waits at a barrier for unfinished commands, and ends a group at the first failure', async () => {
  const order: string[] = [];
  let loaded = false;
  const group = new AppCommandGroup();
  group.registerCommand(new Step((self) => self.success()));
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
