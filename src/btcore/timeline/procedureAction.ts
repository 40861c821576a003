// Parts of a script that run when they are called: by their owner, by other actions, or by an event.

import type { AppEvent, AppEventDispatcher } from '../../framework/base/events';
import { reportError } from '../../framework/base/report';
import { TimelineActionBase, type TimelineNode } from './actionBase';
import { type ActionRunStack, takeStack } from './runStack';
import type { Values } from './varScope';

/** Runs of one listener inside each other. */
const MOST_NESTED = 64;

/** Does nothing when a run reaches it; its children run when it is called. */
export class ProcedureAction extends TimelineActionBase {
  override doExecActionLogic(stack: ActionRunStack): void {
    stack.runFinished();
  }
  /** What doesn't wait has run when this returns. */
  startProcedure(values: Values | null = null): void {
    const player = this.getBindPlayer();
    if (!player || player.isBroken || player.hasDisposed()) return;
    const stack = takeStack(player);
    if (values) stack.newScope(values);
    player.markRunStackActive(stack, true);
    stack.beforeExec(this);
    this.runStackEnter(stack);
    if (this._nextActions.length > 0) this.runNextActions(stack, this._nextActions);
    else stack.runFinished();
  }
}

export class AddEventAction extends ProcedureAction {
  private _dispatcher: AppEventDispatcher | null = null;
  private _nested = 0;
  private _hasLog = false;

  constructor(node: TimelineNode) {
    super(node);
    this.initCfgExps(['expression']);
  }
  override bindPlayer(player: Parameters<TimelineActionBase['bindPlayer']>[0]): void {
    super.bindPlayer(player);
    this._dispatcher = player.getEnv('_dispatcher_') ?? null;
  }
  override doExecActionLogic(stack: ActionRunStack): void {
    this._dispatcher?.on(this.data.eventName, this.onEvent, this);
    super.doExecActionLogic(stack);
  }

  onEvent(event: AppEvent): void {
    const player = this.getBindPlayer();
    if (!player || player.isBroken) return;
    const variables = player.getEnvMap();
    const scope = variables.getScopeId();
    const overlay = variables.readonlyObj;
    const values = { _eventType_: event.type, _eventData_: event.data };
    try {
      if (this.data.expression) {
        variables.readonlyObj = values;
        const wanted = this.getExpValue('expression');
        variables.readonlyObj = overlay;
        if (!wanted) return;
      }
      if (++this._nested >= 10 && !this._hasLog) {
        this._hasLog = true;
        reportError(`skill evt loop!${this.__DEBUG_getSkillInfo()}`);
      }
      if (this._nested > MOST_NESTED) throw new Error('a listener that always causes its own event');
      this.startProcedure(values);
      this._nested--;
    } catch (error) {
      variables.readonlyObj = overlay;
      player.fail(error);
    }
    // Whatever ran when the event was fired goes on with its own variables.
    variables.changeScope(scope);
  }
  stopListen(): void {
    this._dispatcher?.off(this.data.eventName, this.onEvent, this);
  }
  override dispose(): void {
    this.stopListen();
    this._dispatcher = null;
    super.dispose();
  }
}
