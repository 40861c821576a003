// Runs one script: a tree of actions with its variables. Whoever owns it ticks it.

import { reportError } from '../../../base/report';
import './controlActions';
import { TimelineActionBase, type TimelineNode } from './actionBase';
import { TimelineActionFactory } from './factory';
import { type ActionRunStack, acquireStack } from './runStack';
import { SCRIPT_JSON, SCRIPT_MATH, TimelineUtilFunc } from './utilFunc';
import { TimelineVarScope, type Values, type VarScope } from './varScope';

/** A script file. */
export interface TimelineConfig {
  fileType: 'timelineConfig';
  gameType?: number;
  data: { actionData?: TimelineNode[] };
}

/**
 * So many actions may run in one tick or call from outside. The busiest skills need some thousands, for 300 targets. A
 * script that never ends would go on making bullets and effects, and each makes the game slower.
 */
const MAX_STEPS = 10_000;

/** Scripts whose fault has been reported: many roles run the same script. */
const reportedConfigs = new WeakSet<TimelineConfig>();

export class TimelinePlayer {
  private _actions: TimelineActionBase[] = [];
  private readonly _byTag = new Map<string, TimelineActionBase>();
  /** In order of their start; null where one ended during the tick. */
  private readonly _running: (ActionRunStack | null)[] = [];
  private _ticking = false;
  private _gaps = false;
  private _time = 0;
  private _depth = 0;
  private _steps = 0;
  private _disposed = false;
  private _broken = false;
  private _failedRuns = 0;
  private _config: TimelineConfig | null = null;
  private readonly _variables = new TimelineVarScope();

  constructor(values: Values | null = null) {
    for (const [name, value] of Object.entries(values ?? {})) this.setEnv(name, value);
    this.initEnvMap();
    this._variables.fixGameObjects();
  }
  protected initEnvMap(): void {
    this.setEnv('Math', SCRIPT_MATH);
    this.setEnv('JSON', SCRIPT_JSON);
    this.setEnv('util', TimelineUtilFunc.createUtil(this));
  }

  /** Ready to play; throws when the file holds something that can't be built. */
  static fromConfig(config: TimelineConfig, values: Values | null = null): TimelinePlayer {
    const player = new TimelinePlayer(values);
    player._config = config;
    player.setupActions(buildActions(config.data?.actionData ?? []));
    return player;
  }

  setupActions(roots: TimelineActionBase[]): void {
    this._actions = roots;
    const bind = (action: TimelineActionBase): void => {
      action.bindPlayer(this);
      if (action.tag && !this._byTag.has(action.tag)) this._byTag.set(action.tag, action);
      for (const child of action.getNextActions()) bind(child);
    };
    for (const root of roots) bind(root);
  }

  get time(): number {
    return this._time;
  }
  hasDisposed(): boolean {
    return this._disposed;
  }
  /** The script would never have ended: nothing of it runs any more. */
  get isAborted(): boolean {
    return this._broken;
  }
  /** How many runs have failed. Whoever waits for the end of a run sees here that it may never come. */
  get failedRuns(): number {
    return this._failedRuns;
  }
  getActionByTag<T extends TimelineActionBase = TimelineActionBase>(tag: string): T | null {
    return (this._byTag.get(tag) as T) ?? null;
  }

  getEnv(name: string): any {
    return this._variables.getValue(name);
  }
  setEnv(name: string, value: unknown): void {
    this._variables.setValue(name, value);
  }
  getEnvMap(): TimelineVarScope {
    return this._variables;
  }

  /**
   * Whatever runs, also what an action of the script calls, begins here and hands the result to `leaveScript`.
   * What was running goes on with its own variables; between the calls only the global ones are seen.
   */
  private enterScript(): VarScope | null {
    if (this._depth++ === 0) this._steps = 0;
    return this._variables.activeScope;
  }
  private leaveScript(outer: VarScope | null): void {
    this._depth--;
    this._variables.changeScope(outer);
  }
  /** Loops may hold loops and call procedures: only all steps together have a bound. */
  countStep(): void {
    if (++this._steps > MAX_STEPS) throw new RangeError('a loop without a wait does not end');
  }

  /** Faults of the script are reported; they stop neither the battle nor whoever has called. */
  guard(work: () => void): void {
    if (this._broken || this._disposed) return;
    try {
      work();
    } catch (error) {
      this.fail(error);
    }
  }
  /** The run stops, with all below it; the rest of the script goes on. */
  failRun(error: unknown, stack: ActionRunStack, use: number): void {
    this._failedRuns++;
    this.fail(error);
    // The run may have ended before the fault, and its stack may serve another one by now.
    if (stack.generation === use) stack.stopRunStack();
  }
  fail(error: unknown): void {
    if (this._broken || this._disposed) return;
    if (!this._config || !reportedConfigs.has(this._config))
      reportError(`script failed ${TimelineActionBase.describeOwner(this)}`, error);
    if (this._config) reportedConfigs.add(this._config);
    // Too many steps, or a full call stack: a procedure that calls itself doesn't end either.
    if (!(error instanceof RangeError)) return;
    this._broken = true;
    this.stopAll();
  }
  private stopAll(): void {
    for (const stack of [...this._running]) stack?.stopRunStack();
  }

  /** A run of its own, until it ends or has to wait. */
  run(begin: (stack: ActionRunStack) => void): void {
    const outer = this.enterScript();
    const stack = acquireStack(this);
    const { generation } = stack;
    this.markRunStackActive(stack, true);
    try {
      begin(stack);
    } catch (error) {
      this.failRun(error, stack, generation);
    }
    this.leaveScript(outer);
  }
  play(): void {
    for (const action of this._actions) {
      if (this._broken || this._disposed) return;
      action.newRunStackCall();
    }
  }

  markRunStackActive(stack: ActionRunStack, active: boolean): void {
    const running = this._running;
    if (active) {
      if (stack.isRoot) reportError('run stack added!');
      else running.push(stack);
    } else if (stack.isRoot) {
      const at = running.lastIndexOf(stack);
      if (this._ticking) {
        running[at] = null;
        this._gaps = true;
      } else if (at === running.length - 1) running.pop();
      else running.splice(at, 1);
    }
    stack.isRoot = active;
  }

  tick(dt: number): void {
    this._time += dt;
    const running = this._running;
    // Runs that start during this tick are not ticked before the next one.
    const count = running.length;
    if (count === 0 || this._ticking) return;
    this._ticking = true;
    const outer = this.enterScript();
    for (let i = 0; i < count; i++) {
      const stack = running[i];
      if (stack === null) continue;
      const { generation } = stack;
      try {
        stack.tick(dt);
      } catch (error) {
        this.failRun(error, stack, generation);
      }
    }
    this.leaveScript(outer);
    this._ticking = false;
    if (this._gaps) this.compactRuns();
  }
  private compactRuns(): void {
    const running = this._running;
    let kept = 0;
    for (const stack of running) if (stack) running[kept++] = stack;
    running.length = kept;
    this._gaps = false;
  }

  dispose(): void {
    if (this._disposed) return;
    this._disposed = true;
    this.stopAll();
    for (const action of this._actions) action.dispose();
    this._actions = [];
    this._byTag.clear();
  }

  // Unused so far: for owners who look through the script, or take its variables back.
  getActions(): TimelineActionBase[] {
    return this._actions;
  }
  removeEnv(name: string): void {
    this._variables.removeValue(name);
  }
}

const isRecord = (value: unknown): boolean => typeof value === 'object' && value !== null;

export function buildActions(nodes: TimelineNode[]): TimelineActionBase[] {
  if (!Array.isArray(nodes)) throw new Error(`actions must be a list, not ${typeof nodes}`);
  return nodes.map((node) => {
    if (!isRecord(node) || !isRecord(node.actionData))
      throw new Error(`an action without "actionData": ${JSON.stringify(node)?.slice(0, 80)}`);
    const action = TimelineActionFactory.buildAction(node.actionType, node);
    action.addNextActions(buildActions(node.nextActions ?? []));
    return action;
  });
}
