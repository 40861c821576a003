import { ObjectPool } from '../../../base/objectPool';
import type { TimelineActionBase } from './actionBase';
import type { TimelinePlayer } from './timelinePlayer';
import type { VarScope } from './varScope';

type EndCallback = (callerStack: ActionRunStack) => void;

/**
 * One run of a script or of a part of it, like a thread. It runs one action at a time, and ends after its last action.
 * Other runs can depend on it:
 *
 * - Sub-stacks run actions in parallel. Their parent ticks them, and ends after the last of them.
 * - A branch runs the body of a condition or loop. Afterwards, its caller continues with the same action.
 */
export class ActionRunStack {
  /** Increases when the pooled stack is reused. Compare it to detect that a run has ended. */
  generation = 0;
  /** True while the current action waits, and delays the following ones. */
  isBlocking = false;
  /** True while the stack is in the player's list of active runs. Sub-stacks and branches aren't. */
  isActive = false;

  // State of the current action. Waits are counted in units of 0.01 ms.
  elapsedWait = 0;
  totalWait = 0;
  /** Index of the loop's current iteration. */
  loopIndex = 0;
  /** Number of iterations, or the list whose elements the loop visits. */
  loopSource: unknown = null;
  /** Run of the body of a condition or loop. */
  branch: ActionRunStack | null = null;

  private _player: TimelinePlayer | null = null;
  private _action: TimelineActionBase | null = null;
  private _parent: ActionRunStack | null = null;
  private readonly _childStacks: ActionRunStack[] = [];
  private _scope: VarScope | null = null;
  private _onEnd: (() => void) | null = null;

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
    this._onEnd = () => onEnd.call(thisArg, callerStack);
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
    // Read first, because the stack is reset when it returns to the pool.
    const { _parent: parent, _onEnd: onEnd } = this;
    this._action?.runStackLeave(this);
    if (parent) parent.childRunFinished(this);
    else {
      if (this.isActive) this._player!.markRunStackActive(this, false);
      ObjectPool.toPool(this);
    }
    onEnd?.();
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
    this.elapsedWait = 0;
    this.totalWait = 0;
    this.loopIndex = 0;
    this.loopSource = null;
    this.branch = null;
    this._player = null;
    this._action = null;
    this._parent = null;
    this._scope = null;
    this._onEnd = null;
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
