import { reportError } from '../../../base/report';
import { type Expression, ExpressionParseCache } from '../expression';
import { type ActionRunStack, acquireStack } from './runStack';
import type { TimelinePlayer } from './timelinePlayer';

/**
 * A node as stored in script files, such as `{ actionType: 'evalExpression', actionData: { expression: 'a = 5' } }`. Other
 * nodes refer to it by its `tag`.
 */
export interface ScriptNode<D = object> {
  actionType: string;
  tag?: string | null;
  actionData: D;
  nextActions?: ScriptNode[];
}

const VARIABLE_NAME = /^[a-zA-Z_]\w*$/;

/** Compiled expressions by node and field. All roles with the same skill share its nodes. */
const expressionCache = new WeakMap<object, Map<string, Expression>>();
function expressionsOf(node: object): Map<string, Expression> {
  let expressions = expressionCache.get(node);
  if (!expressions) {
    expressions = new Map();
    expressionCache.set(node, expressions);
  }
  return expressions;
}

/** A node of a script. Runs can overlap, so their state is in `ActionRunStack`. */
export class TimelineActionBase<D extends object = object> {
  /** Describes the skill that a script belongs to, for error messages. */
  static describeOwner: (player: TimelinePlayer | null) => string = () => '';
  protected _nextActions: TimelineActionBase[] = [];
  private _parent: TimelineActionBase | null = null;
  private _player: TimelinePlayer | null = null;
  /** Runs of the script that are currently at this action. */
  private _activeRuns: ActionRunStack[] = [];
  protected readonly _expressions: Map<string, Expression>;
  private _isDisposed = false;

  constructor(protected _node: ScriptNode<D>) {
    this._expressions = expressionsOf(_node);
  }

  get actionCfgData(): ScriptNode<D> {
    return this._node;
  }
  protected get data(): D {
    return this._node.actionData;
  }
  get tag(): string | null {
    return this._node.tag || null;
  }
  get parent(): TimelineActionBase | null {
    return this._parent;
  }
  hasDisposed(): boolean {
    return this._isDisposed;
  }

  addNextActions(children: TimelineActionBase[]): void {
    for (const child of children) child._parent = this;
    this._nextActions = this._nextActions.concat(children);
  }
  bindPlayer(player: TimelinePlayer): void {
    this._player = player;
  }
  getBindPlayer(): TimelinePlayer {
    return this._player!;
  }
  getNextActions(): TimelineActionBase[] {
    return this._nextActions;
  }
  getNextActionByType(type: string): TimelineActionBase[] {
    return this._nextActions.filter((action) => action._node.actionType === type);
  }

  exec(stack: ActionRunStack): void {
    this._player!.countStep();
    stack.beforeExec(this);
    this.runStackEnter(stack);
    this.doExecActionLogic(stack);
  }
  /** Runs the action and then the next ones. Actions that wait override this, and call `finishRunLogic` later. */
  doExecActionLogic(stack: ActionRunStack): void {
    const { generation } = stack;
    this.runLogic(stack);
    // The action may have ended its own run, and the pooled stack may already serve another one.
    if (stack.generation === generation) this.finishRunLogic(stack);
  }
  /** Hook for actions that finish immediately. */
  runLogic(_stack: ActionRunStack): void {}
  /** Hook for actions that only evaluate an expression and end the run. Returns the expression. */
  getFinalExpression(): Expression | null {
    return null;
  }

  finishRunLogic(stack: ActionRunStack): void {
    if (this._isDisposed || stack.isBlocking) return;
    const nextActions = this._nextActions;
    if (nextActions.length === 0) {
      stack.runFinished();
    } else if (nextActions.length === 1) {
      // A single action continues the same run.
      this.runStackLeave(stack);
      nextActions[0].exec(stack);
    } else {
      this.runNextActions(stack, nextActions);
    }
  }
  /** Runs actions in parallel, each in a sub-stack. The run stays at this action until all of them have ended. */
  runNextActions(stack: ActionRunStack, actions: readonly TimelineActionBase[]): void {
    const player = this._player!;
    // Shortcut without arrays, because most procedures and branches have one action.
    if (actions.length === 1) {
      const sub = acquireStack(player);
      stack.addSubStack(sub);
      actions[0].exec(sub);
      return;
    }
    // Creates all sub-stacks first, so that the parent can't end too early.
    const subStacks = actions.map(() => acquireStack(player));
    for (const sub of subStacks) stack.addSubStack(sub);
    const { generation } = stack;
    for (let i = 0; i < subStacks.length && stack.generation === generation; i++)
      actions[i].exec(subStacks[i]);
  }

  tick(_dt: number, _stack: ActionRunStack): void {}

  /** Registers a run that has reached this action, so that `stopAllRunningStack` can stop it. */
  runStackEnter(stack: ActionRunStack): void {
    if (this._activeRuns.includes(stack)) reportError(`run stack has added!${this.__DEBUG_getSkillInfo()}`);
    else this._activeRuns.push(stack);
  }
  runStackLeave(stack: ActionRunStack): void {
    const runs = this._activeRuns;
    const index = runs.lastIndexOf(stack);
    if (index < 0) return;
    // Mostly the last one, which `pop` removes without creating an array.
    if (index === runs.length - 1) runs.pop();
    else runs.splice(index, 1);
  }
  stopAllRunningStack(): void {
    for (const stack of this._activeRuns.splice(0)) stack.stopRunStack();
  }

  /** Starts a separate run with this action. */
  newRunStackCall(): void {
    this._player!.run((stack) => this.exec(stack));
  }

  // Expression fields. They are compiled when the script is loaded.

  initExpression(key: string, text: string | number): void {
    if (!this._expressions.has(key)) this._expressions.set(key, ExpressionParseCache.parse(String(text)));
  }
  /** Compiles a required expression. Throws if it is missing. */
  requireExpression(key: string, text: unknown): void {
    if (typeof text !== 'string' && typeof text !== 'number')
      throw new Error(`${this._node.actionType} needs "${key}"`);
    this.initExpression(key, text);
  }
  /** Compiles the optional expressions with these keys. */
  initCfgExps(keys: readonly (keyof D & string)[]): void {
    for (const key of keys) {
      const text = this.data[key];
      const isSet = typeof text === 'number' || (typeof text === 'string' && text !== '');
      if (isSet) this.initExpression(key, text);
    }
  }
  /** Compiles a list of expressions. Elements can be empty. */
  initCfgArray(key: string, texts: readonly string[] | null | undefined): void {
    if (!texts || this._expressions.has(key)) return;
    if (!Array.isArray(texts)) throw new Error(`"${key}" must be a list of texts`);
    const expressions = texts.map((text) => (text ? ExpressionParseCache.parse(String(text)) : null));
    this._expressions.set(key, (variables) => expressions.map((run) => run?.(variables)));
  }
  /** Evaluates an expression field. Returns undefined if the field is empty. `T` is the type that the field requires. */
  getExpValue<T = unknown>(key: keyof D & string): T | undefined {
    return this.evaluateNested(key);
  }
  /** Evaluates a list of expressions. The values of empty elements are undefined. */
  getExpArray<T = unknown>(key: string): T[] {
    return this.evaluateNested<T[]>(key) ?? [];
  }
  /** Like `getExpValue`, for expressions that aren't direct fields of the action. */
  protected evaluateNested<T = unknown>(key: string): T | undefined {
    return this._expressions.get(key)?.(this._player!.getEnvMap()) as T | undefined;
  }
  /** Writes a variable. `text` is its name, or an expression that returns the name. */
  setExpValue(key: keyof D & string, text: string, value: unknown): void {
    if (!this._expressions.has(key)) return;
    const name = VARIABLE_NAME.test(text) ? text : String(this.getExpValue(key));
    this._player!.setEnv(name, value);
  }

  __DEBUG_getSkillInfo(): string {
    return TimelineActionBase.describeOwner(this._player);
  }

  dispose(): void {
    if (this._isDisposed) return;
    this._isDisposed = true;
    for (const child of this._nextActions) child.dispose();
    this._nextActions = [];
    this._parent = null;
    this._activeRuns = [];
    this._player = null;
  }

  // All below is unused so far, meant for callers that check whether the action is running.
  hasRunningStack(): boolean {
    return this._activeRuns.length > 0;
  }
}
