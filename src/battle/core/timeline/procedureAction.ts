// Parts of a script that are called by their owner, by other actions, or by an event.

import type { AppEvent, AppEventDispatcher } from '../../../base/events';
import { reportError } from '../../../base/report';
import { type Expression, ExpressionParseCache } from '../expression';
import { type ScriptNode, TimelineActionBase } from './actionBase';
import type { ActionRunStack } from './runStack';
import type { TimelinePlayer } from './timelinePlayer';
import { type Values, VarScope } from './varScope';

/** Does nothing when a run reaches it; its children run when it is called. */
export class ProcedureAction<D extends object = object> extends TimelineActionBase<D> {
  /**
   * The expression of a procedure that only evaluates one. Most triggers of skills do so, in every tick, and run faster this
   * way.
   */
  private _expression: Expression | null = null;

  override addNextActions(children: TimelineActionBase[]): void {
    super.addNextActions(children);
    this._expression = this._nextActions.length === 1 ? this._nextActions[0].getFinalExpression() : null;
  }
  override doExecActionLogic(stack: ActionRunStack): void {
    stack.runFinished();
  }
  /** Runs the procedure until it ends or waits. */
  startProcedure(values: Values | null = null): void {
    this.startInScope(values ? VarScope.of(values) : null);
  }
  protected startInScope(scope: VarScope | null): void {
    const player = this.getBindPlayer();
    if (!player || player.isAborted) return;
    if (this._expression) player.runExpression(this._expression, scope);
    else this.runChildren(player, scope);
  }
  private runChildren(player: TimelinePlayer, scope: VarScope | null): void {
    player.run((stack) => {
      stack.newScope(scope);
      stack.beforeExec(this);
      this.runStackEnter(stack);
      if (this._nextActions.length > 0) this.runNextActions(stack, this._nextActions);
      else stack.runFinished();
    });
  }
}

/** Depth at which nested runs of one listener are reported, because it probably triggers itself. */
const NESTING_WARNING_DEPTH = 10;
/**
 * Limit for nested runs of all listeners, because two that trigger each other would never end. Uses at most half of
 * a browser's call stack, whose size differs and must not affect battles.
 */
const MAX_NESTING_DEPTH = 64;
let nestingDepth = 0;

interface ListenerData {
  eventName: string;
  expression?: string;
}
/** Runs its children for each event that matches the filter. */
export class AddEventAction extends ProcedureAction<ListenerData> {
  private _dispatcher: AppEventDispatcher | null = null;
  private readonly _filter: Expression | null;
  /** Number of nested runs of this listener. */
  private _ownDepth = 0;
  /** True after deep nesting was reported. */
  private _hasLog = false;

  constructor(node: ScriptNode<ListenerData>) {
    super(node);
    const { expression } = node.actionData;
    this._filter = expression ? ExpressionParseCache.parse(expression) : null;
  }
  override bindPlayer(player: TimelinePlayer): void {
    super.bindPlayer(player);
    this._dispatcher = player.getEnv<AppEventDispatcher | undefined>('_dispatcher_') ?? null;
  }
  override doExecActionLogic(stack: ActionRunStack): void {
    this._dispatcher?.addEventListener(this.data.eventName, this.onEvent, this);
    super.doExecActionLogic(stack);
  }

  onEvent(event: AppEvent): void {
    const player = this.getBindPlayer();
    if (!player || player.isAborted) return;
    if (this._filter !== null && !this.matchesFilter(event, this._filter, player)) return;
    // Not reported here, because loops of up to six listeners exceed `NESTING_WARNING_DEPTH` first.
    if (nestingDepth >= MAX_NESTING_DEPTH) return;
    nestingDepth++;
    this._ownDepth++;
    try {
      if (this._ownDepth >= NESTING_WARNING_DEPTH) this.reportLoop();
      this.startInScope(VarScope.ofEvent(event));
    } finally {
      this._ownDepth--;
      nestingDepth--;
    }
  }
  private reportLoop(): void {
    if (this._hasLog) return;
    this._hasLog = true;
    reportError(`skill evt loop!${this.__DEBUG_getSkillInfo()}`);
  }
  private matchesFilter(event: AppEvent, filter: Expression, player: TimelinePlayer): boolean {
    const variables = player.getEnvMap();
    // An event can occur while the script handles another one, which it still needs afterwards.
    const outerEvent = variables.event;
    variables.event = event;
    try {
      return Boolean(filter(variables));
    } catch (error) {
      player.fail(error);
      return false;
    } finally {
      variables.event = outerEvent;
    }
  }
  stopListen(): void {
    this._dispatcher?.removeEventListener(this.data.eventName, this.onEvent, this);
  }
  override dispose(): void {
    this.stopListen();
    this._dispatcher = null;
    super.dispose();
  }
}
