import { expect, it, vi } from 'vitest';
import { AIStateActionBase, AIStateBase, AIStateChangeMonitorBase, AIStateMachine } from './stateMachine';

/** Three states that tell what happens to them; `at` does something at one of these moments. */
function machineOf(at: Record<string, (machine: AIStateMachine) => void> = {}) {
  const log: string[] = [];
  const machine = new AIStateMachine();
  const tell = (what: string): void => {
    log.push(what);
    const act = at[what];
    delete at[what];
    act?.(machine);
  };
  class Action extends AIStateActionBase {
    override startAction = (): void => tell(`${this.state.stateType}+`);
    override stopAction = (): void => tell(`${this.state.stateType}-`);
    override tick = (): void => tell(`${this.state.stateType}.`);
  }
  class Monitor extends AIStateChangeMonitorBase {
    override beforeStateActionStart = (): void => tell(`${this.state.stateType}?`);
    override tick = (): void => tell(`${this.state.stateType}:`);
  }
  const state = (type: string) =>
    class extends AIStateBase {
      constructor(owner: AIStateMachine) {
        super(type, owner);
      }
    };
  machine.initState(
    ['a', 'b', 'c'].map((type) => ({ stateCls: state(type), actionCls: Action, monitors: [[Monitor]] })),
  );
  return { machine, log: (): string => log.splice(0).join(' ') };
}

it('switches states at any moment, and leaves each one that it has entered', () => {
  const toC = (machine: AIStateMachine): void => machine.changeToState('c');
  const cases: [moment: string, heard: string, end: string][] = [
    ['none', 'a? a+ a- b? b+ b. b:', 'b'],
    ['b?', 'a? a+ a- b? b- c? c+ c. c:', 'c'],
    ['b+', 'a? a+ a- b? b+ b- c? c+ c. c:', 'c'],
    ['b.', 'a? a+ a- b? b+ b. b- c? c+', 'c'],
    ['a-', 'a? a+ a- b? b+ b. b:', 'b'],
  ];
  for (const [moment, heard, end] of cases) {
    const { machine, log } = machineOf({ [moment]: toC });
    machine.start();
    machine.changeToState('b');
    machine.tick(67);
    expect([log(), machine.curActiveState?.stateType], moment).toEqual([heard, end]);
    expect(machine.curActiveState?.isActive).toBe(true);
  }
});

it('goes where it was sent, though each state asks for another one whenever it is left', () => {
  const ways: [sent: (machine: AIStateMachine) => void, heard: string][] = [
    [(machine) => machine.changeToState('b'), 'a- b? b+ b. b:'],
    [(machine) => machine.start(), 'a- a? a+ a. a:'],
    [(machine) => machine.stop(), 'a-'],
    [(machine) => machine.resetStateMachine(), 'a-'],
    [(machine) => machine.dispose(), 'a- a- b- c-'],
  ];
  for (const [sent, heard] of ways) {
    const at: Record<string, (machine: AIStateMachine) => void> = {};
    for (const [from, to] of ['ab', 'bc', 'ca'])
      at[`${from}-`] = function again(machine): void {
        at[`${from}-`] = again;
        machine.changeToState(to);
      };
    const { machine, log } = machineOf(at);
    machine.start();
    log();
    sent(machine);
    machine.tick(67);
    expect(log(), String(sent)).toBe(heard);
  }
});

it('stops at once, whatever goes on', () => {
  for (const moment of ['a-', 'b?', 'b+', 'b.', 'b:'])
    for (const end of ['stop', 'resetStateMachine'] as const) {
      const { machine, log } = machineOf({ [moment]: (own) => own[end]() });
      machine.start();
      machine.changeToState('b');
      machine.tick(67);
      const heard = log();
      machine.tick(67);
      const last = moment === 'a-' ? 'a-' : `${moment} b-`;
      expect([heard.endsWith(last), log(), machine.curActiveState], `${end} at ${moment}: ${heard}`).toEqual([
        true,
        '',
        null,
      ]);
    }
});

it('stands still after a reset until it is started again', () => {
  const { machine, log } = machineOf();
  machine.start();
  const version = machine.stateVersion;
  machine.resetStateMachine();
  machine.tick(67);
  expect([log(), machine.stateVersion]).toEqual(['a? a+ a-', version]);
  machine.changeToState('nowhere');
  expect(machine.stateVersion).toBe(version);
});

it('tells who waits for one change of states, before the old one ends', () => {
  const { machine, log } = machineOf();
  const told = vi.fn(() => {
    expect(machine.curActiveState?.isActive).toBe(true);
    machine.changeToState('b');
  });
  machine.registerStateChangeHandler('a', 'b', { handleStateChange: told, dispose() {} });
  machine.start();
  for (const type of ['b', 'a', 'a']) {
    const version = machine.stateVersion;
    machine.changeToState(type);
    expect(machine.stateVersion).toBe(version + 3);
  }
  expect(told).toHaveBeenCalledOnce();
  expect(log()).toBe('a? a+ a- b? b+ b- a? a+ a- a? a+');
});
