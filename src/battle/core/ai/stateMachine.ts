// States of one mind: one is active, runs one action, and is watched by monitors that may switch to another at any
// moment. The version tells whoever was interrupted that the world has moved on.

export interface StateAction {
  startAction(): void;
  /** Also called for an action that was never started. */
  stopAction(): void;
  tick(dt: number): void;
}
/** Makes the mind leave a state. */
export interface StateMonitor<M> {
  /** Once the action runs; what it answers ends the listening. */
  listen?(machine: AIStateMachine<M>): () => void;
  tick?(machine: AIStateMachine<M>): void;
}
export interface StateEntry<M> {
  type: string;
  actionCls: new (machine: AIStateMachine<M>) => StateAction;
  /** The first one whose moment has come wins. */
  monitors: readonly StateMonitor<M>[];
}
interface State<M> {
  readonly type: string;
  readonly action: StateAction;
  readonly monitors: readonly StateMonitor<M>[];
  /** Each ends what one monitor listens to. */
  listening: (() => void)[];
}

export class AIStateMachine<M> {
  /** Whose states they are; null between two roles. */
  mind: M | null = null;
  private _version = 0;
  private _current: State<M> | null = null;
  private readonly _states: ReadonlyMap<string, State<M>>;

  /** It begins with the first one. */
  constructor(entries: readonly StateEntry<M>[]) {
    this._states = new Map(
      entries.map(({ type, actionCls, monitors }) => [
        type,
        { type, action: new actionCls(this), monitors, listening: [] },
      ]),
    );
  }
  get stateType(): string | undefined {
    return this._current?.type;
  }

  start(): void {
    const [first] = this._states.values();
    this.enter(first);
  }
  stop(): void {
    const state = this._current;
    if (!state) return;
    this._version++;
    this._current = null;
    this.deactivate(state);
  }
  changeToState(type: string): void {
    const next = this._states.get(type);
    if (next) this.enter(next);
    else console.log(`no state ${type}`);
  }
  /** Stands still until it is started again. */
  reset(mind: M | null): void {
    this.stop();
    this.mind = mind;
  }

  private enter(state: State<M>): void {
    // Leaving the last one may have switched to a third.
    while (this._current) this.stop();
    this._current = state;
    const version = ++this._version;
    state.action.startAction();
    for (const monitor of state.monitors) {
      if (this._version !== version) return;
      if (monitor.listen) state.listening.push(monitor.listen(this));
    }
  }
  private deactivate(state: State<M>): void {
    const listening = state.listening.splice(0);
    state.action.stopAction();
    for (const end of listening) end();
  }

  tick(dt: number): void {
    const state = this._current;
    if (!state) return;
    const version = this._version;
    state.action.tick(dt);
    for (const monitor of state.monitors) {
      if (this._version !== version) return;
      monitor.tick?.(this);
    }
  }
}
