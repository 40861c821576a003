// State machine of a role. The active state runs one action, which does something, and several monitors, which watch for
// a reason to change the state. Each of their callbacks may change it, so states check after every call whether they were
// left.

/** What a role does while a state is active. */
export class AIStateActionBase<S extends AIStateBase = AIStateBase> {
  private _isDisposed = false;
  constructor(private _state: S | null) {}
  get state(): S {
    return this._state!;
  }
  hasDisposed(): boolean {
    return this._isDisposed;
  }
  // Hooks for actions, which override the ones that they need.
  setActionParam(_param: unknown): void {}
  startAction(): void {}
  /** Also called if the action was never started. */
  stopAction(): void {}
  tick(_dt: number): void {}
  dispose(): void {
    this._state = null;
    this._isDisposed = true;
  }
}

/** Watches for a reason to change to another state. */
export class AIStateChangeMonitorBase<S extends AIStateBase = AIStateBase> {
  constructor(private _state: S | null) {}
  get state(): S {
    return this._state!;
  }
  // Hooks for monitors, which override the ones that they need.
  setBuildParam(_param: unknown): void {}
  init(): void {}
  beforeStateActionStart(): void {}
  afterStateActionStart(): void {}
  beforeStateActionStop(): void {}
  afterStateActionStop(): void {}
  tick(_dt: number): void {}
  changeToState(type: string): void {
    this.state.stateMachine.changeToState(type);
  }
  dispose(): void {
    this._state = null;
  }
}

/** Called when a certain state changes to another one. */
export class AIStateChangeHandlerBase {
  handleStateChange(_from: AIStateBase, _to: AIStateBase): void {}
  dispose(): void {}
}

/** A state of a role, with its action and its monitors. */
export class AIStateBase {
  private _action: AIStateActionBase | null = null;
  private _monitors: AIStateChangeMonitorBase[] = [];
  private _isActive = false;
  /** Number of exits. A change during a callback means that it has left this state, and that the rest is skipped. */
  private _exitCount = 0;

  constructor(
    readonly stateType: string,
    private _machine: AIStateMachine | null,
  ) {}
  get stateMachine(): AIStateMachine {
    return this._machine!;
  }
  get context(): Record<string, unknown> {
    return this._machine!.context;
  }
  get isActive(): boolean {
    return this._isActive;
  }
  setParam(_param: unknown): void {}
  onInited(): void {}
  init(action: AIStateActionBase): void {
    this.setAction(action);
    this.onInited();
  }
  setAction(action: AIStateActionBase): void {
    this._action?.stopAction();
    this._action?.dispose();
    this._action = action;
  }
  registerStateMonitor(monitor: AIStateChangeMonitorBase): void {
    this._monitors.push(monitor);
  }

  active(): void {
    if (!this._action) {
      console.log(`no action!${this.stateType}`);
      return;
    }
    // Monitors and the action can leave the state. Then the remaining steps must not run.
    const exitCount = this._exitCount;
    for (const monitor of this._monitors) {
      monitor.beforeStateActionStart();
      if (this._exitCount !== exitCount) return;
    }
    this._action.startAction();
    if (this._exitCount !== exitCount) return;
    for (const monitor of this._monitors) {
      monitor.afterStateActionStart();
      if (this._exitCount !== exitCount) return;
    }
    this._isActive = true;
  }
  deactive(): void {
    this._isActive = false;
    this._exitCount++;
    for (const monitor of this._monitors) monitor.beforeStateActionStop();
    this._action?.stopAction();
    for (const monitor of this._monitors) monitor.afterStateActionStop();
  }
  tick(dt: number): void {
    const exitCount = this._exitCount;
    this._action?.tick(dt);
    for (const monitor of this._monitors) {
      if (this._exitCount !== exitCount) return;
      monitor.tick(dt);
    }
  }
  dispose(): void {
    this._action?.stopAction();
    this._action?.dispose();
    for (const monitor of this._monitors) monitor.dispose();
    this._action = null;
    this._monitors = [];
    this._machine = null;
  }
}

/** Configuration of a state. */
export interface StateEntry<S extends AIStateBase> {
  stateCls: new (machine: AIStateMachine) => S;
  actionCls: new (state: S) => AIStateActionBase<S>;
  actionParam?: unknown;
  monitors?: [cls: new (state: S) => AIStateChangeMonitorBase<S>, param?: unknown][];
}

/** All states of a machine, and the handlers for changes between two of them. */
export class AIStateGroup {
  private readonly _groupStates = new Map<string, AIStateBase>();
  private readonly _stateChangeHandlers = new Map<string, AIStateChangeHandlerBase>();

  registerState(state: AIStateBase): void {
    if (this._groupStates.has(state.stateType)) console.log(`state existed${state.stateType}`);
    else this._groupStates.set(state.stateType, state);
  }
  getStateChangeHandlerKey(from: string, to: string): string {
    return `${from}_${to}`;
  }
  getStateChangeHandler(from: string, to: string): AIStateChangeHandlerBase | undefined {
    // Shortcut, because hundreds of roles change states often, mostly without handlers.
    if (this._stateChangeHandlers.size === 0) return;
    return this._stateChangeHandlers.get(this.getStateChangeHandlerKey(from, to));
  }
  getState(type: string): AIStateBase | undefined {
    return this._groupStates.get(type);
  }
  resetStates(param: unknown): void {
    for (const state of this._groupStates.values()) state.setParam(param);
  }
  dispose(): void {
    for (const state of this._groupStates.values()) state.dispose();
    for (const handler of this._stateChangeHandlers.values()) handler.dispose();
    this._groupStates.clear();
    this._stateChangeHandlers.clear();
  }

  // All below is unused so far, meant for owners that react to state changes.
  registerStateChangeHandler(from: string, to: string, handler: AIStateChangeHandlerBase): void {
    const key = this.getStateChangeHandlerKey(from, to);
    if (this._stateChangeHandlers.has(key)) console.log(`state change handler existed!${key}`);
    else this._stateChangeHandlers.set(key, handler);
  }
}

/** Switches a role between its states. */
export class AIStateMachine {
  /** Data shared by the states. */
  context: Record<string, unknown> = {};
  /** Increases with each step of a state change, so that callers can detect changes. */
  private _version = 0;
  private _currentState: AIStateBase | null = null;
  private _firstState: AIStateBase | null = null;
  /** State to enter as soon as the active one was left. */
  private _nextState: AIStateBase | null = null;
  private _isLeaving = false;
  private readonly _stateGroup = new AIStateGroup();
  private _isDisposed = false;

  hasDisposed(): boolean {
    return this._isDisposed;
  }

  initState<S extends AIStateBase>(entries: StateEntry<S>[]): void {
    for (const { stateCls, actionCls, actionParam, monitors } of entries) {
      const state = new stateCls(this);
      const action = new actionCls(state);
      action.setActionParam(actionParam);
      state.init(action);
      for (const [cls, param] of monitors ?? []) {
        const monitor = new cls(state);
        monitor.setBuildParam(param);
        monitor.init();
        state.registerStateMonitor(monitor);
      }
      this._stateGroup.registerState(state);
      this._firstState ??= state;
    }
  }

  start(): void {
    this.leaveCurrent(this._firstState);
    this.enterNext();
  }
  stop(): void {
    this.leaveCurrent(null);
  }
  changeToState(type: string): void {
    const nextState = this._stateGroup.getState(type);
    if (!nextState) {
      console.log(`no state ${type}`);
      return;
    }
    // A state can't request another one while it is being left, because that could cause an endless loop.
    if (this._isLeaving || this._isDisposed) return;
    const from = this._currentState;
    this.leaveCurrent(nextState, from && this._stateGroup.getStateChangeHandler(from.stateType, type));
    this.enterNext();
    this._version++;
  }
  /** Leaves the current state, and stores the next one for `enterNext`. */
  private leaveCurrent(nextState: AIStateBase | null, handler?: AIStateChangeHandlerBase | null): void {
    // Set even while a state is being left, so that the latest `start` or `stop` wins.
    this._nextState = nextState;
    const state = this._currentState;
    if (!state || this._isLeaving) return;
    this._isLeaving = true;
    try {
      if (nextState) handler?.handleStateChange(state, nextState);
      this._version++;
      this._currentState = null;
      state.deactive();
    } finally {
      this._isLeaving = false;
    }
  }
  private enterNext(): void {
    const state = this._nextState;
    if (!state || this._isLeaving) return;
    this._currentState = state;
    this._version++;
    state.active();
  }

  resetStateMachine(param: unknown = null): void {
    // `stateVersion` counts only the changes between two states.
    const version = this._version;
    this.stop();
    this._version = version;
    this.context = {};
    this._stateGroup.resetStates(param);
  }
  tick(dt: number): void {
    this._currentState?.tick(dt);
  }
  dispose(): void {
    if (this._isDisposed) return;
    this.stop();
    this._firstState = null;
    this._isDisposed = true;
    this._stateGroup.dispose();
  }

  // All below is unused so far, meant for owners that need the current state or react to changes.
  get curActiveState(): AIStateBase | null {
    return this._currentState;
  }
  registerStateChangeHandler(from: string, to: string, handler: AIStateChangeHandlerBase): void {
    this._stateGroup.registerStateChangeHandler(from, to, handler);
  }
  /** Increases with each step of a state change. */
  get stateVersion(): number {
    return this._version;
  }
}
