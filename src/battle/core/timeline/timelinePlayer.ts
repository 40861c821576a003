import { reportError } from '../../../base/report';
import type { Expression } from '../expression';
import './controlActions';
import { type ScriptNode, TimelineActionBase } from './actionBase';
import { TimelineActionFactory } from './factory';
import { type ActionRunStack, acquireStack } from './runStack';
import { SCRIPT_JSON, SCRIPT_MATH, TimelineUtilFunc } from './utilFunc';
import { TimelineVarScope, type Values, type VarScope } from './varScope';

/** A script file. */
export interface SkillScript {
  fileType: 'timelineConfig';
  gameType?: number;
  data: { actionData?: ScriptNode[] };
}

/**
 * Limit for the actions in one tick or external call. The busiest skills need some thousands for 300 targets. An
 * endless script must stop early, because its bullets and effects slow the game down.
 */
const MAX_STEPS = 10_000;

/** Scripts with a reported error. Many roles run the same script, so each is reported once. */
const reportedScripts = new WeakSet<SkillScript>();

/** Runs one script: a tree of actions with its variables. The owner calls `tick`. */
export class TimelinePlayer {
  private _actions: TimelineActionBase[] = [];
  private readonly _actionsByTag = new Map<string, TimelineActionBase>();
  /** In the order of their start. Runs that end during a tick leave null. */
  private _activeRuns: (ActionRunStack | null)[] = [];
  private _ticking = false;
  private _hasEndedRuns = false;
  private _time = 0;
  private _failedRuns = 0;
  private _isDisposed = false;
  private _script: SkillScript | null = null;
  private readonly _variables = new TimelineVarScope();
  // Guard against endless scripts: actions since the outermost call, and number of nested calls.
  private _steps = 0;
  private _callDepth = 0;
  private _isAborted = false;

  constructor(values: Values | null = null) {
    for (const [name, value] of Object.entries(values ?? {})) this.setEnv(name, value);
    // Set last, so that `values` can't replace the built-in objects.
    this.initEnvMap();
    // From now on, scripts can't replace the role, the skill and other game objects.
    this._variables.protectGameObjects();
  }
  protected initEnvMap(): void {
    this.setEnv('Math', SCRIPT_MATH);
    this.setEnv('JSON', SCRIPT_JSON);
    this.setEnv('util', TimelineUtilFunc.createUtil(this));
  }

  /** Creates a player. Throws if the file contains an invalid action. */
  static fromScript(script: SkillScript, values: Values | null = null): TimelinePlayer {
    const player = new TimelinePlayer(values);
    player._script = script;
    player.setupActions(buildActions(script.data?.actionData ?? []));
    return player;
  }

  setupActions(roots: TimelineActionBase[]): void {
    this._actions = roots;
    const bind = (action: TimelineActionBase): void => {
      action.bindPlayer(this);
      if (action.tag && !this._actionsByTag.has(action.tag)) this._actionsByTag.set(action.tag, action);
      for (const child of action.getNextActions()) bind(child);
    };
    for (const root of roots) bind(root);
  }

  get time(): number {
    return this._time;
  }
  hasDisposed(): boolean {
    return this._isDisposed;
  }
  /** True after the script was aborted because of an endless loop or recursion. */
  get isAborted(): boolean {
    return this._isAborted;
  }
  /** Number of failed runs. A failed run never reports its end to callers that wait for it. */
  get failedRuns(): number {
    return this._failedRuns;
  }
  getActionByTag<T extends TimelineActionBase = TimelineActionBase>(tag: string): T | null {
    return (this._actionsByTag.get(tag) as T) ?? null;
  }

  /** Returns a variable ("env") of the script. `T` is the type that the caller has set. */
  getEnv<T = unknown>(name: string): T {
    return this._variables.getValue(name) as T;
  }
  setEnv(name: string, value: unknown): void {
    this._variables.setValue(name, value);
  }
  getEnvMap(): TimelineVarScope {
    return this._variables;
  }

  /**
   * Called before any code of the script, also for nested calls. Pass the result to `leaveScript`, which restores
   * the variables of the interrupted run.
   */
  private enterScript(): VarScope | null {
    // Nested calls count towards the limit of the outermost one.
    if (this._callDepth === 0) this._steps = 0;
    this._callDepth++;
    return this._variables.activeScope;
  }
  private leaveScript(outerScope: VarScope | null): void {
    this._callDepth--;
    this._variables.changeScope(outerScope);
  }
  /** Counts all steps together, because loops can be nested and call procedures. */
  countStep(): void {
    this._steps++;
    if (this._steps > MAX_STEPS) throw new RangeError('a loop without a wait does not end');
  }

  /** Reports errors of the script instead of throwing them at the caller. */
  runSafely(callback: () => void): void {
    if (this._isAborted || this._isDisposed) return;
    try {
      callback();
    } catch (error) {
      this.fail(error);
    }
  }
  /** Stops the run and its sub-stacks. The script's other runs continue. */
  failRun(error: unknown, stack: ActionRunStack, generation: number): void {
    this._failedRuns++;
    this.fail(error);
    // Otherwise, the run ended before the error, and its stack may serve another one.
    if (stack.generation === generation) stack.stopRunStack();
  }
  fail(error: unknown): void {
    if (this._isAborted || this._isDisposed) return;
    const script = this._script;
    const wasReported = script !== null && reportedScripts.has(script);
    if (!wasReported) reportError(`script failed ${TimelineActionBase.describeOwner(this)}`, error);
    if (script) reportedScripts.add(script);
    // Too many steps or a stack overflow: the script would never end.
    if (!(error instanceof RangeError)) return;
    this._isAborted = true;
    this.stopAll();
  }
  private stopAll(): void {
    for (const stack of [...this._activeRuns]) stack?.stopRunStack();
  }

  /** Starts a run, and returns when it ends or first waits. Waiting runs continue in later ticks. */
  run(startActions: (stack: ActionRunStack) => void): void {
    const outerScope = this.enterScript();
    const stack = acquireStack(this);
    const { generation } = stack;
    this.markRunStackActive(stack, true);
    try {
      startActions(stack);
    } catch (error) {
      this.failRun(error, stack, generation);
    }
    this.leaveScript(outerScope);
  }
  /** Runs a single expression. It can't wait, so it needs no stack. */
  runExpression(expression: Expression, scope: VarScope | null): void {
    const outerScope = this.enterScript();
    this._variables.changeScope(scope);
    try {
      this.countStep();
      expression(this._variables);
    } catch (error) {
      this._failedRuns++;
      this.fail(error);
    }
    this.leaveScript(outerScope);
  }
  play(): void {
    for (const action of this._actions) {
      if (this._isAborted || this._isDisposed) return;
      action.newRunStackCall();
    }
  }

  markRunStackActive(stack: ActionRunStack, isActive: boolean): void {
    if (isActive && stack.isActive) reportError('run stack added!');
    else if (isActive) this._activeRuns.push(stack);
    else if (stack.isActive) this.removeActiveRun(stack);
    stack.isActive = isActive;
  }
  /** Removes a run from the list, which contains it as long as `isActive` is true. */
  private removeActiveRun(stack: ActionRunStack): void {
    const runs = this._activeRuns;
    const index = runs.lastIndexOf(stack);
    if (this._ticking) {
      // The tick iterates over the list, so its indexes must not change.
      runs[index] = null;
      this._hasEndedRuns = true;
    } else if (index === runs.length - 1) {
      runs.pop();
    } else {
      runs.splice(index, 1);
    }
  }

  tick(dt: number): void {
    this._time += dt;
    const running = this._activeRuns;
    // Runs that start during this tick are first ticked in the next one.
    const count = running.length;
    if (count === 0 || this._ticking) return;
    this._ticking = true;
    const outerScope = this.enterScript();
    for (let i = 0; i < count; i++) {
      const stack = running[i];
      if (stack === null) continue;
      // Stacks are pooled. After an error, `failRun` checks whether this one already serves another run.
      const { generation } = stack;
      try {
        stack.tick(dt);
      } catch (error) {
        this.failRun(error, stack, generation);
      }
    }
    this.leaveScript(outerScope);
    this._ticking = false;
    if (!this._hasEndedRuns) return;
    this._activeRuns = running.filter((stack) => stack !== null);
    this._hasEndedRuns = false;
  }

  dispose(): void {
    if (this._isDisposed) return;
    this._isDisposed = true;
    this.stopAll();
    for (const action of this._actions) action.dispose();
    this._actions = [];
    this._actionsByTag.clear();
  }

  // All below is unused so far, meant for owners that inspect the actions or remove variables.
  getActions(): TimelineActionBase[] {
    return this._actions;
  }
  removeEnv(name: string): void {
    this._variables.removeValue(name);
  }
}

const isObject = (value: unknown): boolean => typeof value === 'object' && value !== null;

/** Creates the actions of script nodes, including all nodes below them. */
export function buildActions(nodes: ScriptNode[]): TimelineActionBase[] {
  if (!Array.isArray(nodes)) throw new Error(`actions must be a list, not ${typeof nodes}`);
  return nodes.map((node) => {
    if (!isObject(node) || !isObject(node.actionData))
      throw new Error(`an action without "actionData": ${JSON.stringify(node)?.slice(0, 80)}`);
    const action = TimelineActionFactory.buildAction(node.actionType, node);
    action.addNextActions(buildActions(node.nextActions ?? []));
    return action;
  });
}
