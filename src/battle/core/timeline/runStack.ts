// One thread of a script. It stands on one action, may wait there, may split into sub-stacks, and ends when its chain
// and all of them have ended.

import { ObjectPool } from '../../../base/objectPool';
import type { TimelineActionBase } from './actionBase';
import type { TimelinePlayer } from './timelinePlayer';
import type { VarScope } from './varScope';

type EndCallback = (outer: ActionRunStack) => void;

export class ActionRunStack {
  /** Stacks are used again, and this grows each time: it tells whether the stack still has the same run. */
  generation = 0;
  isBlocking = false;
  /** Its player ticks it; all others are ticked by the stack that they are part of. */
  isRoot = false;

  // For the action on which the stack stands.
  /** Turns of a loop, or time passed. */
  count = 0;
  /** Time to wait, number of turns, or the list that a loop walks. */
  target: any = null;
  /** The body of a branch or loop, while it waits. */
  branch: ActionRunStack | null = null;

  private _player: TimelinePlayer | null = null;
  private _action: TimelineActionBase | null = null;
  private _parent: ActionRunStack | null = null;
  private readonly _subs: ActionRunStack[] = [];
  private _scope: VarScope | null = null;
  private _onEnd: EndCallback | null = null;
  private _receiver: TimelineActionBase | null = null;
  private _outer: ActionRunStack | null = null;

  get player(): TimelinePlayer | null {
    return this._player;
  }

  bind(player: TimelinePlayer): this {
    this._player = player;
    return this;
  }
  newScope(scope: VarScope | null): void {
    this._scope = scope;
  }
  copyScopeFrom(stack: ActionRunStack): void {
    this._scope = stack._scope;
  }
  /** Is called when the run ends by itself, not when it is stopped. */
  setEndCallback(onEnd: EndCallback, receiver: TimelineActionBase, outer: ActionRunStack): void {
    this._onEnd = onEnd;
    this._receiver = receiver;
    this._outer = outer;
  }

  beforeExec(action: TimelineActionBase): void {
    this._action = action;
    this._player!.getEnvMap().changeScope(this._scope);
  }

  addSubStack(stack: ActionRunStack): void {
    this._subs.push(stack);
    stack._parent = this;
    stack._scope = this._scope;
  }
  removeSubStack(stack: ActionRunStack): void {
    const subs = this._subs;
    const at = subs.lastIndexOf(stack);
    if (at < 0) return;
    if (at === subs.length - 1) subs.pop();
    else subs.splice(at, 1);
    stack._parent = null;
  }

  tick(dt: number): void {
    const subs = this._subs;
    if (subs.length === 0) {
      const action = this._action;
      if (!action) return;
      this.beforeExec(action);
      action.tick(dt, this);
      return;
    }
    const { generation } = this;
    for (let i = 0; i < subs.length; ) {
      const sub = subs[i];
      sub.tick(dt);
      if (this.generation !== generation) return;
      // A stack that has ended is gone from the list, and the next one stands in its place.
      if (subs[i] === sub) i++;
    }
  }

  runFinished(): void {
    const onEnd = this._onEnd;
    const receiver = this._receiver;
    const outer = this._outer;
    const parent = this._parent;
    this._action?.runStackLeave(this);
    if (parent) parent.childRunFinished(this);
    else {
      if (this.isRoot) this._player!.markRunStackActive(this, false);
      ObjectPool.toPool(this);
    }
    if (onEnd) onEnd.call(receiver, outer!);
  }
  childRunFinished(stack: ActionRunStack): void {
    this.removeSubStack(stack);
    ObjectPool.toPool(stack);
    if (this._subs.length === 0) this.runFinished();
  }

  /** Ends the run, and all that are part of it, without calling what was to follow. */
  stopRunStack(): void {
    const subs = this._subs;
    while (subs.length > 0) subs[subs.length - 1].stopRunStack();
    this._action?.runStackLeave(this);
    if (this._parent) this._parent.removeSubStack(this);
    else if (this.isRoot) this._player!.markRunStackActive(this, false);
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
    this._receiver = null;
    this._outer = null;
    branch?.stopRunStack();
  }

  // Unused so far: for whoever asks in how many parts the run goes on.
  get nextRunningStackCount(): number {
    return this._subs.length;
  }
}

export function acquireStack(player: TimelinePlayer): ActionRunStack {
  return ObjectPool.fromPool(ActionRunStack).bind(player);
}
