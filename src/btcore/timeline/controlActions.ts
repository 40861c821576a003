// The control flow of scripts: waits, branches, loops, variables, listeners and procedures.

import { TimelineActionBase, type TimelineNode } from './actionBase';
import { TimelineActionFactory } from './factory';
import { AddEventAction, ProcedureAction } from './procedureAction';
import { type ActionRunStack, takeStack } from './runStack';

/** Runs of a loop's body without any wait; more can't be meant. */
const MOST_TURNS = 10_000;

/** Waits are counted in hundredths of a millisecond. */
const HUNDREDTHS = 100;

export class TimeBasedAction<D extends Record<string, any> = any> extends TimelineActionBase<D> {
  /** In ms; 0 or less: no wait. */
  getTotalTime(): number {
    return -1;
  }
  /**
   * Subclasses can override this to let the wait pass faster or slower than the tick.
   */
  getDeltTime(dt: number): number {
    return dt;
  }
  override doExecActionLogic(stack: ActionRunStack): void {
    const total = this.getTotalTime();
    if (total === null || total <= 0) {
      this.finishRunLogic(stack);
      return;
    }
    // Slot 0 holds the time passed, slot 1 the time to wait. For 50 ms slot 1 is 5000; ticks of 16
    // ms add 1600 each, giving 1600, 3200, 4800 and 6400, so the fourth ends the wait. The 1400
    // left over are not handed to the next action.
    stack.slots[0] = 0;
    stack.slots[1] = HUNDREDTHS * total;
    stack.isBlocking = true;
  }
  override tick(dt: number, stack: ActionRunStack): void {
    if (!stack.isBlocking) return;
    // Rounding down keeps the sum a whole number, so it gathers no floating-point error: 16.667 ms
    // adds 1666.
    stack.slots[0] += Math.floor(HUNDREDTHS * this.getDeltTime(dt));
    if (!(stack.slots[0] >= stack.slots[1])) return;
    // Must come first, because finishRunLogic ignores a blocking stack.
    stack.isBlocking = false;
    this.finishRunLogic(stack);
  }
}

export class ActionDelayTime<D extends Record<string, any> = any> extends TimeBasedAction<D> {
  constructor(node: TimelineNode<D>) {
    super(node);
    this.initCfgExps(['expression']);
  }
  override getTotalTime(): number {
    return this.getExpValue('expression');
  }
}

/** Bodies and what follows them hang below marker nodes. */
abstract class ConditionActionBase extends TimelineActionBase {
  protected _trueAction: TimelineActionBase[] = [];
  protected _falseAction: TimelineActionBase[] = [];
  protected _endAction: TimelineActionBase[] = [];

  override addNextActions(children: TimelineActionBase[]): void {
    super.addNextActions(children);
    // The groups are taken from the whole list again, so children added in several calls are all
    // found.
    this._trueAction = this.getNextActionByType('conditionTrue');
    this._falseAction = this.getNextActionByType('conditionFalse');
    this._endAction = this.getNextActionByType('conditionEnd');
  }
  /** A stack for a body, in the scope of the one that reached the action. */
  protected genRunStack(stack: ActionRunStack): ActionRunStack {
    const branch = takeStack(this.getBindPlayer());
    branch.copyScopeFrom(stack);
    return branch;
  }
  /** False while the body still runs; then `after` is called at its end. */
  protected runBody(stack: ActionRunStack, body: TimelineActionBase[], after: () => void): boolean {
    const branch = this.genRunStack(stack);
    const player = this.getBindPlayer();
    // Slot 2 holds the stack of the running body. Tick, leave and the end callback all go by it,
    // so subclasses may use only the other slots.
    stack.slots[2] = branch;
    let ended = false;
    // This first callback only notes an end that comes during runNextActions. The caller then
    // learns it from the return value and not from `after`, which lets a loop go on without
    // nesting one turn in another.
    branch.setEndCallback(() => {
      ended = true;
    }, null);
    this.runNextActions(branch, body);
    if (ended || branch.player !== player) {
      if (stack.slots[2] === branch) stack.slots[2] = null;
      return true;
    }
    branch.setEndCallback(() => {
      // If the slot holds something else, the run has left this action or started another body,
      // and this late end must not continue it.
      if (this.hasDisposed() || stack.slots[2] !== branch) return;
      stack.slots[2] = null;
      // The scope of the outer run counts again.
      stack.beforeExec(this);
      after();
    }, null);
    return false;
  }
  /**
   * Used in place of finishRunLogic, which would start the nodes of both bodies as well as the end
   * nodes.
   */
  protected end(stack: ActionRunStack): void {
    if (this.hasDisposed()) return;
    if (this._endAction.length > 0) this.runNextActions(stack, this._endAction);
    else stack.runFinished();
  }
  /**
   * The body's stack gets its time only through the outer one, so waits inside the body depend on
   * this call.
   */
  override tick(dt: number, stack: ActionRunStack): void {
    const branch: ActionRunStack | null = stack.slots[2];
    branch?.tick(dt);
  }
  override runStackLeave(stack: ActionRunStack): void {
    super.runStackLeave(stack);
    const branch: ActionRunStack | null = stack.slots[2];
    // Emptied before the body is stopped: an end callback raised by the stop then no longer
    // matches and can't start another turn.
    stack.slots[2] = null;
    if (branch && branch.player === this.getBindPlayer()) branch.stopRunStack();
  }
}

export class ConditionIfAction extends ConditionActionBase {
  constructor(node: TimelineNode) {
    super(node);
    this.initCfgExps(['expression']);
  }
  override doExecActionLogic(stack: ActionRunStack): void {
    const body = this.getExpValue('expression') ? this._trueAction : this._falseAction;
    // Without a body for the result, the action goes straight to its end nodes. Otherwise they
    // follow at once if the body has ended, or from the callback when it ends later.
    if (body.length === 0 || this.runBody(stack, body, () => this.end(stack))) this.end(stack);
  }
}

/** Runs the body again and again, also over ticks. */
abstract class LoopAction extends ConditionActionBase {
  /** Prepares the next turn; false when there is none. */
  protected abstract nextTurn(stack: ActionRunStack): boolean;

  override doExecActionLogic(stack: ActionRunStack): void {
    // The loop adds one before each turn, so the first turn has index 0.
    stack.slots[0] = -1;
    this.start(stack);
    this.loop(stack);
  }
  protected start(_stack: ActionRunStack): void {}

  private loop(stack: ActionRunStack): void {
    // The count is local to this call. A body that waited continues through a new call, so only
    // turns without a wait in between add up, and a long loop that waits is not cut off.
    for (let turns = 0; !this.hasDisposed(); turns++) {
      if (turns > MOST_TURNS) throw new Error('a loop without a wait does not end');
      stack.slots[0]++;
      // nextTurn is asked even when there is no body, so its expression or index variable still
      // takes effect once; after that the loop ends instead of spinning.
      if (!this.nextTurn(stack) || this._trueAction.length === 0) {
        this.end(stack);
        return;
      }
      if (!this.runBody(stack, this._trueAction, () => this.loop(stack))) return;
      // The body may have ended this run or moved its stack to another action.
      if (this.hasDisposed() || stack.curAction !== this) return;
      // nextTurn reads and writes variables, so the outer run has to be current again, just as
      // after a body that waited.
      stack.beforeExec(this);
    }
  }
}

export class ConditionWhileAction extends LoopAction {
  constructor(node: TimelineNode) {
    super(node);
    this.initCfgExps(['expression']);
  }
  protected nextTurn(): boolean {
    return Boolean(this.getExpValue('expression'));
  }
}

export class ConditionForAction extends LoopAction {
  constructor(node: TimelineNode) {
    super(node);
    this.initCfgExps(['loopCount']);
  }
  protected override start(stack: ActionRunStack): void {
    // Evaluated once on entry; a body that changes the variables behind it doesn't change the
    // number of turns.
    stack.slots[1] = this.getExpValue('loopCount');
  }
  protected nextTurn(stack: ActionRunStack): boolean {
    // A count of 2.5 gives the indexes 0, 1 and 2. Written as a negation, so that an undefined or
    // NaN count gives no turn.
    if (!(stack.slots[0] < stack.slots[1])) return false;
    // The count itself is in the slot, so a script that writes to this variable changes neither
    // the order nor the number of turns.
    if (this.data.forEachIndex) this.getBindPlayer().setEnv(this.data.forEachIndex, stack.slots[0]);
    return true;
  }
}

export class ConditionForEachAction extends LoopAction {
  protected override start(stack: ActionRunStack): void {
    stack.slots[1] = this.getBindPlayer().getEnv(this.data.varName);
  }
  protected nextTurn(stack: ActionRunStack): boolean {
    const [index, list] = stack.slots;
    // The length is read before each turn, so items appended to the held array during the loop are
    // visited too. Anything but an array gives no turn.
    if (!Array.isArray(list) || index >= list.length) return false;
    const player = this.getBindPlayer();
    if (this.data.forEachIndex) player.setEnv(this.data.forEachIndex, index);
    if (this.data.forEachItem) player.setEnv(this.data.forEachItem, list[index]);
    return true;
  }
}

export class ActionDefineValue extends TimelineActionBase {
  override runLogic(): void {
    // Parsed at each run, so every run gets a fresh object and changes to it don't reach the next.
    // Malformed text throws here, not on loading.
    this.getBindPlayer().setEnv(this.data.varName, JSON.parse(this.data.initJson));
  }
}
export class ActionEvalExpression extends TimelineActionBase {
  constructor(node: TimelineNode) {
    super(node);
    this.initCfgExps(['expression']);
  }
  override runLogic(): void {
    // Run for its effects, such as the assignment in "a = 5"; the result is dropped.
    this.getExpValue('expression');
  }
}

export class RemoveEventAction extends TimelineActionBase {
  override runLogic(): void {
    const target = this.getBindPlayer().getActionByTag(this.data.targetTag);
    // An unknown tag ends up here as well, with no type in the message.
    if (!(target instanceof AddEventAction))
      throw new Error(`need add event action!${target?.actionCfgData.actionType ?? ''}`);
    target.stopListen();
  }
}

export class CallAction extends TimelineActionBase {
  override runLogic(stack: ActionRunStack): void {
    const player = this.getBindPlayer();
    const target = player.getActionByTag(this.data.targetTag);
    if (!(target instanceof ProcedureAction) || target instanceof AddEventAction)
      throw new Error(`action should be procedure!${this.data.targetTag}`);
    // A named variable without a value gives an empty set of values; with no name at all, null is
    // passed.
    target.startProcedure(this.data.targetEnv ? (player.getEnv(this.data.targetEnv) ?? {}) : null);
    // The procedure may have made another stack current. This one is restored before its next
    // actions run, unless it has moved on meanwhile.
    if (stack.curAction === this) stack.beforeExec(this);
  }
}

/**
 * The markers need no class of their own: the base class does nothing and goes on to the children,
 * which are the body.
 */
const BUILT_IN: Record<string, new (node: TimelineNode<any>) => TimelineActionBase<any>> = {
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
};
// Happens when the module is loaded, so it must be imported before a script with these types is
// built.
for (const [type, cls] of Object.entries(BUILT_IN)) TimelineActionFactory.regBuildIn(type, cls);
