// The control flow of scripts: waits, branches, loops, variables, listeners and procedures.

import type { Expression } from '../expression';
import { type ScriptNode, TimelineActionBase } from './actionBase';
import { type ActionClass, TimelineActionFactory } from './factory';
import { AddEventAction, ProcedureAction } from './procedureAction';
import { type ActionRunStack, acquireStack } from './runStack';
import type { Values } from './varScope';

type NoData = Record<string, never>;
/**
 * Control flow actions with their data. `conditionWhile`, `conditionForeach` and `conditionFor` are loops. Only
 * `expression` and `loopCount` are evaluated.
 */
export interface FlowActions {
  delayFixTime: { expression: string };
  conditionIf: { expression: string };
  conditionTrue: NoData;
  conditionFalse: NoData;
  conditionWhile: { expression: string };
  conditionForeach: { varName: string; forEachItem: string; forEachIndex: string };
  conditionFor: { loopCount: string; forEachIndex: string };
  conditionEnd: NoData;
  defineVar: { varName: string; initJson: string };
  evalExpression: { expression: string };
  addListener: { eventName: string; expression?: string };
  removeListener: { targetTag: string };
  procedure: NoData;
  call: { targetTag: string; targetEnv?: string };
}

/** Waits are counted in units of 0.01 ms. */
const UNITS_PER_MS = 100;

/** Waits for `getTotalTime()` before the next actions run. */
export class TimeBasedAction<D extends object> extends TimelineActionBase<D> {
  /** Returns the wait in ms. 0 or less means no wait. */
  getTotalTime(): number {
    return -1;
  }
  getDeltTime(dt: number): number {
    return dt;
  }
  override doExecActionLogic(stack: ActionRunStack): void {
    const waitMs = this.getTotalTime();
    if (waitMs <= 0) {
      this.finishRunLogic(stack);
      return;
    }
    stack.elapsedWait = 0;
    // Evaluated twice on purpose: random waits are drawn twice, and recorded battles depend on that.
    stack.totalWait = UNITS_PER_MS * this.getTotalTime();
    stack.isBlocking = true;
  }
  override tick(dt: number, stack: ActionRunStack): void {
    if (!stack.isBlocking) return;
    stack.elapsedWait += Math.floor(UNITS_PER_MS * this.getDeltTime(dt));
    // `!(…)` is also true for NaN.
    if (!(stack.elapsedWait >= stack.totalWait)) return;
    stack.isBlocking = false;
    this.finishRunLogic(stack);
  }
}

/** Waits for the ms that `expression` returns. */
export class ActionDelayTime extends TimeBasedAction<FlowActions['delayFixTime']> {
  constructor(node: ScriptNode<FlowActions['delayFixTime']>) {
    super(node);
    this.requireExpression('expression', this.data.expression);
  }
  override getTotalTime(): number {
    return this.getExpValue('expression')!;
  }
}

/**
 * Branches and loops. Their bodies are below `conditionTrue` and `conditionFalse`, the following actions below
 * `conditionEnd`.
 */
abstract class ConditionActionBase<D extends object> extends TimelineActionBase<D> {
  protected _trueAction: TimelineActionBase[] = [];
  protected _falseAction: TimelineActionBase[] = [];
  protected _endAction: TimelineActionBase[] = [];

  override addNextActions(children: TimelineActionBase[]): void {
    super.addNextActions(children);
    this._trueAction = this.getNextActionByType('conditionTrue');
    this._falseAction = this.getNextActionByType('conditionFalse');
    this._endAction = this.getNextActionByType('conditionEnd');
  }
  /** Creates a stack for a body, with the variables of the run that reached the action. */
  protected genRunStack(stack: ActionRunStack): ActionRunStack {
    const branch = acquireStack(this.getBindPlayer());
    branch.copyScopeFrom(stack);
    return branch;
  }
  /** Returns true if the body has ended. If it waits, `onBodyEnd` is called later, unless the run is stopped. */
  protected runBody(stack: ActionRunStack, body: TimelineActionBase[]): boolean {
    const branch = this.genRunStack(stack);
    const { generation } = stack;
    const branchGeneration = branch.generation;
    stack.branch = branch;
    this.runNextActions(branch, body);
    // The generation changes when a run has ended and its stack was reset.
    const wasStopped = stack.generation !== generation;
    if (wasStopped) return false;
    const isWaiting = branch.generation === branchGeneration;
    if (isWaiting) {
      branch.setEndCallback(this.onTrueFalseRunEnd, this, stack);
      return false;
    }
    this.restoreRun(stack);
    return true;
  }
  private onTrueFalseRunEnd(stack: ActionRunStack): void {
    this.restoreRun(stack);
    this.onBodyEnd(stack);
  }
  /** Restores the variables of the run that has waited for the body. */
  private restoreRun(stack: ActionRunStack): void {
    stack.branch = null;
    stack.beforeExec(this);
  }
  protected abstract onBodyEnd(stack: ActionRunStack): void;

  protected runEndActions(stack: ActionRunStack): void {
    if (this._endAction.length > 0) this.runNextActions(stack, this._endAction);
    else stack.runFinished();
  }
  override tick(dt: number, stack: ActionRunStack): void {
    stack.branch?.tick(dt);
  }
}

/** Runs one of two branches, depending on `expression`. */
export class ConditionIfAction extends ConditionActionBase<FlowActions['conditionIf']> {
  constructor(node: ScriptNode<FlowActions['conditionIf']>) {
    super(node);
    this.requireExpression('expression', this.data.expression);
  }
  override doExecActionLogic(stack: ActionRunStack): void {
    const body = this.getExpValue('expression') ? this._trueAction : this._falseAction;
    const hasEnded = body.length === 0 || this.runBody(stack, body);
    if (hasEnded) this.runEndActions(stack);
  }
  protected override onBodyEnd(stack: ActionRunStack): void {
    this.runEndActions(stack);
  }
}

/** Repeats the body. Iterations may take several ticks. */
abstract class LoopAction<D extends object> extends ConditionActionBase<D> {
  /** Prepares the next iteration. Returns false after the last one. */
  protected abstract nextIteration(stack: ActionRunStack): boolean;

  override doExecActionLogic(stack: ActionRunStack): void {
    stack.loopIndex = 0;
    stack.loopSource = this.getLoopSource();
    this.runIterations(stack);
  }
  /** Returns the number of iterations or the list. `while` loops have neither. */
  protected getLoopSource(): unknown {
    return null;
  }
  private runIterations(stack: ActionRunStack): void {
    while (this.nextIteration(stack)) {
      if (this._trueAction.length === 0) {
        this.getBindPlayer().countStep();
      } else {
        const hasEnded = this.runBody(stack, this._trueAction);
        // The body waits, and `onBodyEnd` continues the loop.
        if (!hasEnded) return;
      }
      stack.loopIndex++;
    }
    this.runEndActions(stack);
  }
  protected override onBodyEnd(stack: ActionRunStack): void {
    stack.loopIndex++;
    this.runIterations(stack);
  }
}

/** Repeats its body while `expression` is true. */
export class ConditionWhileAction extends LoopAction<FlowActions['conditionWhile']> {
  constructor(node: ScriptNode<FlowActions['conditionWhile']>) {
    super(node);
    this.requireExpression('expression', this.data.expression);
  }
  protected nextIteration(): boolean {
    return Boolean(this.getExpValue('expression')) && this._trueAction.length > 0;
  }
}

/** Repeats its body `loopCount` times. */
export class ConditionForAction extends LoopAction<FlowActions['conditionFor']> {
  constructor(node: ScriptNode<FlowActions['conditionFor']>) {
    super(node);
    this.requireExpression('loopCount', this.data.loopCount);
  }
  protected override getLoopSource(): unknown {
    return this.getExpValue('loopCount');
  }
  protected nextIteration({ loopIndex, loopSource }: ActionRunStack): boolean {
    // `!(…)` is also true for NaN.
    if (!(loopIndex < (loopSource as number))) return false;
    if (this.data.forEachIndex) this.getBindPlayer().setEnv(this.data.forEachIndex, loopIndex);
    return true;
  }
}

/** Repeats its body for each element of the list in `varName`. */
export class ConditionForEachAction extends LoopAction<FlowActions['conditionForeach']> {
  protected override getLoopSource(): unknown {
    return this.getBindPlayer().getEnv(this.data.varName);
  }
  protected nextIteration({ loopIndex, loopSource: list }: ActionRunStack): boolean {
    if (!Array.isArray(list) || loopIndex >= list.length) return false;
    const player = this.getBindPlayer();
    if (this.data.forEachIndex) player.setEnv(this.data.forEachIndex, loopIndex);
    if (this.data.forEachItem) player.setEnv(this.data.forEachItem, list[loopIndex]);
    return true;
  }
}

/** Sets a variable to a JSON value. */
export class ActionDefineValue extends TimelineActionBase<FlowActions['defineVar']> {
  override runLogic(): void {
    this.getBindPlayer().setEnv(this.data.varName, JSON.parse(this.data.initJson));
  }
}
/** Evaluates an expression, mostly an assignment or a call. */
export class ActionEvalExpression extends TimelineActionBase<FlowActions['evalExpression']> {
  constructor(node: ScriptNode<FlowActions['evalExpression']>) {
    super(node);
    this.requireExpression('expression', this.data.expression);
  }
  override runLogic(): void {
    this.getExpValue('expression');
  }
  /** Only the last action can end the run. */
  override getFinalExpression(): Expression | null {
    return this._nextActions.length === 0 ? this._expressions.get('expression')! : null;
  }
}

/** Stops the listener with the tag `targetTag`: an `AddEventAction`. */
export class RemoveEventAction extends TimelineActionBase<FlowActions['removeListener']> {
  override runLogic(): void {
    const target = this.getBindPlayer().getActionByTag(this.data.targetTag);
    if (!(target instanceof AddEventAction))
      throw new Error(`need add event action!${target?.actionCfgData.actionType ?? ''}`);
    target.stopListen();
  }
}

/** Starts the procedure with the tag `targetTag`. Its new scope contains the variables of the object `targetEnv`. */
export class CallAction extends TimelineActionBase<FlowActions['call']> {
  override runLogic(): void {
    const player = this.getBindPlayer();
    const { targetTag, targetEnv } = this.data;
    const target = player.getActionByTag(targetTag);
    // Listeners are procedures, too, but only their event starts them.
    if (!(target instanceof ProcedureAction) || target instanceof AddEventAction)
      throw new Error(`action should be procedure!${targetTag}`);
    const values = targetEnv ? (player.getEnv<Values | null>(targetEnv) ?? {}) : null;
    target.startProcedure(values);
  }
}

/** Action classes by their type in script files. */
const BUILT_IN_ACTIONS = {
  delayFixTime: ActionDelayTime,
  conditionIf: ConditionIfAction,
  conditionTrue: TimelineActionBase,
  conditionFalse: TimelineActionBase,
  conditionWhile: ConditionWhileAction,
  conditionForeach: ConditionForEachAction,
  conditionFor: ConditionForAction,
  conditionEnd: TimelineActionBase,
  defineVar: ActionDefineValue,
  evalExpression: ActionEvalExpression,
  addListener: AddEventAction,
  removeListener: RemoveEventAction,
  procedure: ProcedureAction,
  call: CallAction,
} satisfies Record<keyof FlowActions, ActionClass>;
for (const [type, cls] of Object.entries(BUILT_IN_ACTIONS)) TimelineActionFactory.registerBuiltIn(type, cls);
