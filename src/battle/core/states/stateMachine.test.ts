import { expect, it, vi } from 'vitest';
import { AIStateActionBase, AIStateBase, AIStateChangeMonitorBase, AIStateMachine } from './stateMachine';

/**
 * Creates a machine with the states a, b and c. The log shows the state and a sign for each callback: "?" before start,
 * "+" started, "." action ticked, ":" monitor ticked, "-" stopped. `reactions` run once at such a moment.
 */
function createMachine(reactions: Record<string, (machine: AIStateMachine) => void> = {}) {
  const log: string[] = [];
  const machine = new AIStateMachine();
  const record = (moment: string): void => {
    log.push(moment);
    const reaction = reactions[moment];
    delete reactions[moment];
    reaction?.(machine);
  };
  class Action extends AIStateActionBase {
    override startAction = (): void => record(`${this.state.stateType}+`);
    override stopAction = (): void => record(`${this.state.stateType}-`);
    override tick = (): void => record(`${this.state.stateType}.`);
  }
  class Monitor extends AIStateChangeMonitorBase {
    override beforeStateActionStart = (): void => record(`${this.state.stateType}?`);
    override tick = (): void => record(`${this.state.stateType}:`);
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

it('can change states in any callback, and leaves every state that it entered', () => {
  const changeToC = (machine: AIStateMachine): void => machine.changeToState('c');
  const cases: [moment: string, logged: string, end: string][] = [
    ['none', 'a? a+ a- b? b+ b. b:', 'b'],
    ['b?', 'a? a+ a- b? b- c? c+ c. c:', 'c'],
    ['b+', 'a? a+ a- b? b+ b- c? c+ c. c:', 'c'],
    ['b.', 'a? a+ a- b? b+ b. b- c? c+', 'c'],
    ['a-', 'a? a+ a- b? b+ b. b:', 'b'],
  ];
  for (const [moment, logged, end] of cases) {
    const { machine, log } = createMachine({ [moment]: changeToC });
    machine.start();
    machine.changeToState('b');
    machine.tick(67);
    expect([log(), machine.curActiveState?.stateType], moment).toEqual([logged, end]);
    expect(machine.curActiveState?.isActive).toBe(true);
  }
});

it('enters the requested state, even if the old one requests another when it is left', () => {
  const cases: [command: (machine: AIStateMachine) => void, logged: string][] = [
    [(machine) => machine.changeToState('b'), 'a- b? b+ b. b:'],
    [(machine) => machine.start(), 'a- a? a+ a. a:'],
    [(machine) => machine.stop(), 'a-'],
    [(machine) => machine.resetStateMachine(), 'a-'],
    [(machine) => machine.dispose(), 'a- a- b- c-'],
  ];
  for (const [command, logged] of cases) {
    const reactions: Record<string, (machine: AIStateMachine) => void> = {};
    for (const [from, to] of ['ab', 'bc', 'ca'])
      reactions[`${from}-`] = function again(machine): void {
        reactions[`${from}-`] = again;
        machine.changeToState(to);
      };
    const { machine, log } = createMachine(reactions);
    machine.start();
    log();
    command(machine);
    machine.tick(67);
    expect(log(), String(command)).toBe(logged);
  }
});

it('stops immediately in any callback', () => {
  for (const moment of ['a-', 'b?', 'b+', 'b.', 'b:'])
    for (const end of ['stop', 'resetStateMachine'] as const) {
      const { machine, log } = createMachine({ [moment]: (own) => own[end]() });
      machine.start();
      machine.changeToState('b');
      machine.tick(67);
      const logged = log();
      machine.tick(67);
      const last = moment === 'a-' ? 'a-' : `${moment} b-`;
      expect(
        [logged.endsWith(last), log(), machine.curActiveState],
        `${end} at ${moment}: ${logged}`,
      ).toEqual([true, '', null]);
    }
});

it('stays inactive after a reset until it is restarted', () => {
  const { machine, log } = createMachine();
  machine.start();
  const version = machine.stateVersion;
  machine.resetStateMachine();
  machine.tick(67);
  expect([log(), machine.stateVersion]).toEqual(['a? a+ a-', version]);
  machine.changeToState('nowhere');
  expect(machine.stateVersion).toBe(version);
});

it('calls the handler of a state change before the old state ends', () => {
  const { machine, log } = createMachine();
  const handler = vi.fn(() => {
    expect(machine.curActiveState?.isActive).toBe(true);
    machine.changeToState('b');
  });
  machine.registerStateChangeHandler('a', 'b', { handleStateChange: handler, dispose() {} });
  machine.start();
  for (const type of ['b', 'a', 'a']) {
    const version = machine.stateVersion;
    machine.changeToState(type);
    expect(machine.stateVersion).toBe(version + 3);
  }
  expect(handler).toHaveBeenCalledOnce();
  expect(log()).toBe('a? a+ a- b? b+ b- a? a+ a- a? a+');
});
