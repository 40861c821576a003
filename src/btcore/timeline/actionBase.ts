// One node of a script. It keeps no state of single runs: these may overlap.

import { reportError } from '../../framework/base/report';
import { type Expression, ExpressionParseCache } from '../expression';
import { type ActionRunStack, takeStack } from './runStack';
import type { TimelinePlayer } from './timelinePlayer';
import type { Values } from './varScope';

/** A node as the files hold it. */
export interface TimelineNode<D = Record<string, any>> {
  actionType: string;
  tag?: string | null;
  actionData: D;
  nextActions?: TimelineNode[];
}

/**
 * Expressions are compiled once for each node and shared by all its runs, so an evaluation must
 * take its variables from the player and leave nothing here.
 */
interface CompiledField {
  run: Expression;
  /** The whole text is the name of a variable. */
  simple: boolean;
}
/**
 * Letters, digits and underscores with no digit in front: "hp_1" is a name, while "a.b", "a + 1"
 * and "500" are expressions.
 */
const NAME = /^[a-zA-Z_]\w*$/;

export class TimelineActionBase<D extends Record<string, any> = Record<string, any>> {
  /** Adds to error messages which skill a script belongs to. */
  static describeOwner: (player: TimelinePlayer | null) => string = () => '';
  protected _nextActions: TimelineActionBase[] = [];
  private _parent: TimelineActionBase | null = null;
  private _player: TimelinePlayer | null = null;
  /**
   * Stacks that are at this node now. Several can be, since runs overlap; what belongs to one run
   * is kept in the stack's slots.
   */
  private _running: ActionRunStack[] = [];
  private readonly _fields = new Map<string, CompiledField>();
  private _disposed = false;

  constructor(protected _node: TimelineNode<D>) {}

  get actionCfgData(): TimelineNode<D> {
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
    return this._disposed;
  }

  addNextActions(children: TimelineActionBase[]): void {
    for (const child of children) {
      child._parent = this;
      this._nextActions.push(child);
    }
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

  /**
   * The stack is made current and listed before the logic starts, because the logic may finish at
   * once and go on to the next actions before this call returns.
   */
  exec(stack: ActionRunStack): void {
    stack.beforeExec(this);
    this.runStackEnter(stack);
    this.doExecActionLogic(stack);
  }
  /** An action that waits overrides this and calls `finishRunLogic` later. */
  doExecActionLogic(stack: ActionRunStack): void {
    this.runLogic(stack);
    this.finishRunLogic(stack);
  }
  runLogic(_stack: ActionRunStack): void {}

  finishRunLogic(stack: ActionRunStack): void {
    // A stack that still blocks stays where it is, so an action that waits must clear the flag
    // before it calls this.
    if (this._disposed || stack.isBlocking) return;
    const next = this._nextActions;
    // One successor goes on with the same stack, which leaves this node first. With several, the
    // stack stays listed here while each successor gets a sub-stack. With none, the run is over.
    if (next.length === 1) {
      this.runStackLeave(stack);
      next[0].exec(stack);
    } else if (next.length > 1) this.runNextActions(stack, next);
    else stack.runFinished();
  }
  /** All sub-stacks exist before the first runs, so that the parent can't end too early. */
  runNextActions(stack: ActionRunStack, actions: TimelineActionBase[]): void {
    const player = this._player!;
    const stacks = actions.map(() => {
      const sub = takeStack(player);
      stack.addSubStack(sub);
      return sub;
    });
    for (let i = 0; i < actions.length; i++) {
      // An earlier branch may have disposed the player or ended the remaining stacks. The local
      // `player` is compared because dispose sets the field to null.
      if (player.hasDisposed() || stacks[i].player !== player) return;
      actions[i].exec(stacks[i]);
    }
  }

  tick(_dt: number, _stack: ActionRunStack): void {}

  runStackEnter(stack: ActionRunStack): void {
    if (this._running.includes(stack)) reportError(`run stack has added!${this.__DEBUG_getSkillInfo()}`);
    else this._running.push(stack);
  }
  runStackLeave(stack: ActionRunStack): void {
    const at = this._running.indexOf(stack);
    if (at >= 0) this._running.splice(at, 1);
  }
  hasRunningStack(): boolean {
    return this._running.length > 0;
  }
  stopAllRunningStack(): void {
    const stacks = this._running;
    if (stacks.length === 0) return;
    // The list is exchanged before anything stops: a runStackLeave called meanwhile searches the
    // new, empty one and can't shift the entries being walked.
    this._running = [];
    for (const stack of stacks) stack.stopRunStack();
  }

  /** A run of its own, beginning with this action. */
  newRunStackCall(ownScope = false, values: Values | null = null): void {
    const stack = takeStack(this._player!);
    // The scope has to be in place before exec, as the first action may already read variables.
    if (ownScope) stack.newScope(values);
    this._player!.markRunStackActive(stack, true);
    this.exec(stack);
  }

  // Fields that are expressions, compiled when the script is loaded.

  initExpression(key: string, text: string | number): void {
    const source = String(text);
    this._fields.set(key, { run: ExpressionParseCache.parse(source), simple: NAME.test(source) });
  }
  initCfgExps(keys: readonly string[]): void {
    for (const key of keys) {
      // A number counts even when it is 0. An empty text, null or another type registers nothing,
      // so getExpValue later yields undefined.
      const text = this.data[key];
      if (typeof text === 'string' && text !== '') this.initExpression(key, text);
      else if (typeof text === 'number') this.initExpression(key, text);
    }
  }
  /**
   * Keys are the prefix plus the index, and empty texts leave a gap: "arg" with ["a", "", "b"]
   * registers arg0 and arg2. getExpArray then gives undefined in the middle, so the positions
   * still match.
   */
  initCfgArray(prefix: string, texts: readonly string[] | null | undefined): void {
    for (const [i, text] of (texts ?? []).entries()) if (text) this.initExpression(prefix + i, text);
  }
  /** Nothing for a field without a text. */
  getExpValue(key: string): any {
    return this._fields.get(key)?.run(this._player!.getEnvMap());
  }
  getExpArray(prefix: string, texts: readonly string[] | null | undefined): any[] {
    return (texts ?? []).map((_text, i) => this.getExpValue(prefix + i));
  }
  /** Writes the variable that the field names, or whose name it yields. */
  setExpValue(key: string, name: string, value: unknown): void {
    const field = this._fields.get(key);
    if (!field) return;
    // A simple field is not evaluated, since that would give the variable's value instead of its
    // name; the caller passes the name. Any other text is run, and its result, turned into text,
    // is the name.
    const variable = field.simple ? name : field.run(this._player!.getEnvMap());
    this._player!.setEnv(String(variable), value);
  }

  __DEBUG_getSkillInfo(): string {
    return TimelineActionBase.describeOwner(this._player);
  }

  /**
   * Goes down through the children. Stacks still listed are only forgotten, not stopped;
   * stopAllRunningStack finds nothing after this. The player is gone too, so callbacks that come
   * later must ask hasDisposed first.
   */
  dispose(): void {
    if (this._disposed) return;
    this._disposed = true;
    for (const child of this._nextActions) child.dispose();
    this._nextActions = [];
    this._parent = null;
    this._running = [];
    this._player = null;
  }
}
