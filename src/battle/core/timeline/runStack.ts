import { ObjectPool } from '../../../base/objectPool';
import type { TimelineActionBase } from './actionBase';
import type { TimelinePlayer } from './timelinePlayer';
import type { VarScope } from './varScope';

type EndCallback = (callerStack: ActionRunStack) => void;

/**
 * One run of a script or of a part of it, like a thread. It runs one action at a time, may wait or split into child runs
 * (sub-stacks), and ends after its last action and all children.
 */
export class ActionRunStack {
  /** Increases when the pooled stack is reused. Compare it to detect that a run has ended. */
  generation = 0;
  isBlocking = false;
  /** True while the stack is in the player's list of active runs. Sub-stacks are ticked by their parent instead. */
  isActive = false;

  // State of the current action.
  /** Iterations of a loop, or elapsed time in units of 0.01 ms. */
  count = 0;
  /** Wait in units of 0.01 ms, number of iterations, or the list of a loop. */
  target: unknown = null;
  /** Stack of a branch or loop body that waits. */
  branch: ActionRunStack | null = null;

  private _player: TimelinePlayer | null = null;
  private _action: TimelineActionBase | null = null;
  private _parent: ActionRunStack | null = null;
  private readonly _childStacks: ActionRunStack[] = [];
  private _scope: VarScope | null = null;
  private _onEnd: EndCallback | null = null;
  private _thisArg: TimelineActionBase | null = null;
  private _callerStack: ActionRunStack | null = null;

  get player(): TimelinePlayer | null {
    return this._player;
  }

  bind(player: TimelinePlayer): this {
    this._player = player;
    return this;
  }
  /** Sets the variables that the actions of this run can access. */
  newScope(scope: VarScope | null): void {
    this._scope = scope;
  }
  copyScopeFrom(stack: ActionRunStack): void {
    this._scope = stack._scope;
  }
  /** Sets a callback for the normal end of the run, which continues `callerStack`. Stopped runs don't call it. */
  setEndCallback(onEnd: EndCallback, thisArg: TimelineActionBase, callerStack: ActionRunStack): void {
    this._onEnd = onEnd;
    this._thisArg = thisArg;
    this._callerStack = callerStack;
  }

  beforeExec(action: TimelineActionBase): void {
    this._action = action;
    this._player!.getEnvMap().changeScope(this._scope);
  }

  addSubStack(stack: ActionRunStack): void {
    this._childStacks.push(stack);
    stack._parent = this;
    stack._scope = this._scope;
  }
  removeSubStack(stack: ActionRunStack): void {
    const childStacks = this._childStacks;
    const index = childStacks.lastIndexOf(stack);
    if (index < 0) return;
    childStacks.splice(index, 1);
    stack._parent = null;
  }

  tick(dt: number): void {
    const childStacks = this._childStacks;
    if (childStacks.length === 0) {
      const action = this._action;
      if (!action) return;
      this.beforeExec(action);
      action.tick(dt, this);
      return;
    }
    const { generation } = this;
    for (let i = 0; i < childStacks.length; ) {
      const child = childStacks[i];
      child.tick(dt);
      // The end of the last child also ends this run, which may already be reused.
      if (this.generation !== generation) return;
      // Ended stacks are removed from the list, and the next one takes their index.
      if (childStacks[i] === child) i++;
    }
  }

  runFinished(): void {
    // Copied, because the stack is reset when it returns to the pool.
    const onEnd = this._onEnd;
    const thisArg = this._thisArg;
    const callerStack = this._callerStack;
    const parent = this._parent;
    this._action?.runStackLeave(this);
    if (parent) parent.childRunFinished(this);
    else {
      if (this.isActive) this._player!.markRunStackActive(this, false);
      ObjectPool.toPool(this);
    }
    if (onEnd) onEnd.call(thisArg, callerStack!);
  }
  childRunFinished(stack: ActionRunStack): void {
    this.removeSubStack(stack);
    ObjectPool.toPool(stack);
    if (this._childStacks.length === 0) this.runFinished();
  }

  /** Stops the run and its sub-stacks without running the following actions. */
  stopRunStack(): void {
    const childStacks = this._childStacks;
    while (childStacks.length > 0) childStacks[childStacks.length - 1].stopRunStack();
    this._action?.runStackLeave(this);
    if (this._parent) this._parent.removeSubStack(this);
    else if (this.isActive) this._player!.markRunStackActive(this, false);
    ObjectPool.toPool(this);
  }

  reset(): void {
    const { branch } = this;
    this.generation++;
    this.isBlocking = false;
    this.count = 0;
    this.target = null;
    this.branch = null;
    this._player = null;
    this._action = null;
    this._parent = null;
    this._scope = null;
    this._onEnd = null;
    this._thisArg = null;
    this._callerStack = null;
    branch?.stopRunStack();
  }

  // All below is unused so far, meant for callers that need the number of parallel sub-stacks.
  get nextRunningStackCount(): number {
    return this._childStacks.length;
  }
}

export function acquireStack(player: TimelinePlayer): ActionRunStack {
  return ObjectPool.fromPool(ActionRunStack).bind(player);
}
