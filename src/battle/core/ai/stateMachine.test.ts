import { expect, it } from 'vitest';
import { AIStateMachine, type StateAction } from './stateMachine';

type Machine = AIStateMachine<string>;

/** Three states that tell what happens to them; `at` does something at one of these moments. */
function machineOf(at: Record<string, (machine: Machine) => void> = {}) {
  const log: string[] = [];
  const tell = (what: string): void => {
    log.push(what);
    const act = at[what];
    delete at[what];
    act?.(machine);
  };
  const state = (type: string) => ({
    type,
    actionCls: class implements StateAction {
      startAction = (): void => tell(`${type}+`);
      stopAction = (): void => tell(`${type}-`);
      tick = (): void => tell(`${type}.`);
    },
    monitors: [
      {
        listen: () => {
          tell(`${type}(`);
          return () => tell(`${type})`);
        },
        tick: () => tell(`${type}:`),
      },
    ],
  });
  const machine: Machine = new AIStateMachine(['a', 'b', 'c'].map(state));
  return { machine, log: (): string => log.splice(0).join(' ') };
}

it('switches states at any moment, and leaves each one that it has entered', () => {
  const toC = (machine: Machine): void => machine.changeToState('c');
  const cases: [moment: string, heard: string, end: string][] = [
    ['none', 'a+ a( a- a) b+ b( b. b:', 'b'],
    ['b+', 'a+ a( a- a) b+ b- c+ c( c. c:', 'c'],
    ['b.', 'a+ a( a- a) b+ b( b. b- b) c+ c(', 'c'],
    ['b:', 'a+ a( a- a) b+ b( b. b: b- b) c+ c(', 'c'],
    ['a-', 'a+ a( a- c+ c( a) c- c) b+ b( b. b:', 'b'],
  ];
  for (const [moment, heard, end] of cases) {
    const { machine, log } = machineOf({ [moment]: toC });
    machine.start();
    machine.changeToState('b');
    machine.tick(67);
    expect([log(), machine.stateType], moment).toEqual([heard, end]);
  }
});

it('stands still after a reset until it is started again', () => {
  const { machine, log } = machineOf();
  machine.start();
  machine.reset('somebody else');
  machine.tick(67);
  expect([log(), machine.stateType]).toEqual(['a+ a( a- a)', undefined]);
  machine.start();
  machine.changeToState('nowhere');
  expect([machine.mind, machine.stateType]).toEqual(['somebody else', 'a']);
});
