// One thread of a script. It stands on one action, may wait there, may split into sub-stacks, and ends when its chain
// and all of them have ended.

import { ObjectPool } from '../../framework/base/objectPool';
import type { TimelineActionBase } from './actionBase';
import type { TimelinePlayer } from './timelinePlayer';
import type { Values } from './varScope';

const NO_SCOPE = -1;

export class ActionRunStack {
  /** Scratch of the action that the stack stands on: elapsed time, loop index, the branch that runs. */
  readonly slots: any[] = [];
  isBlocking = false;
  private _player: TimelinePlayer | null = null;
  private _action: TimelineActionBase | null = null;
  private _parent: ActionRunStack | null = null;
  private _subs: ActionRunStack[] = [];
  private _scopeId = NO_SCOPE;
  private _ownsScope = false;
  private _onEnd: ((param: any) => void) | null = null;
  private _endParam: unknown = null;

  get player(): TimelinePlayer | null {
    return this._player;
  }
  get curAction(): TimelineActionBase | null {
    return this._action;
  }
  get nextRunningStackCount(): number {
    return this._subs.length;
  }

  bind(player: TimelinePlayer): this {
    this._player = player;
    return this;
  }
  newScope(values: Values | null = null): void {
    const variables = this._player!.getEnvMap();
    if (this._ownsScope) variables.removeScope(this._scopeId);
    this._scopeId = variables.addScope(values);
    this._ownsScope = true;
  }
  copyScopeFrom(stack: ActionRunStack): void {
    this._scopeId = stack._scopeId;
    this._ownsScope = false;
  }

  beforeExec(action: TimelineActionBase): void {
    this._action = action;
    this._player!.getEnvMap().changeScope(this._scopeId);
  }
  setEndCallback(callback: (param: any) => void, param: unknown): void {
    this._onEnd = callback;
    this._endParam = param;
  }

  addSubStack(stack: ActionRunStack): void {
    this._subs.push(stack);
    stack._parent = this;
    stack.copyScopeFrom(this);
  }
  removeSubStack(stack: ActionRunStack): void {
    const at = this._subs.indexOf(stack);
    if (at < 0) return;
    this._subs.splice(at, 1);
    stack._parent = null;
  }

  tick(dt: number): void {
    if (this._subs.length > 0) {
      // One that ends leaves the list; the others keep their turns.
      for (const sub of [...this._subs]) if (sub._parent === this) sub.tick(dt);
      return;
    }
    const action = this._action;
    if (!action) return;
    this.beforeExec(action);
    action.tick(dt, this);
  }

  runFinished(): void {
    const onEnd = this._onEnd;
    const param = this._endParam;
    this._action?.runStackLeave(this);
    const parent = this._parent;
    if (parent) parent.childRunFinished(this);
    else {
      this._player?.markRunStackActive(this, false);
      ObjectPool.toPool(this);
    }
    onEnd?.(param);
  }
  childRunFinished(stack: ActionRunStack): void {
    this.removeSubStack(stack);
    ObjectPool.toPool(stack);
    if (this._subs.length === 0) this.runFinished();
  }

  /** Ends without telling anybody. */
  stopRunStack(): void {
    for (let i = this._subs.length - 1; i >= 0; i--) this._subs[i]?.stopRunStack();
    this._action?.runStackLeave(this);
    if (this._parent) this._parent.removeSubStack(this);
    else this._player?.markRunStackActive(this, false);
    ObjectPool.toPool(this);
  }

  reset(): void {
    if (this._player && this._ownsScope) this._player.getEnvMap()?.removeScope(this._scopeId);
    this._player = null;
    this._action = null;
    this._parent = null;
    this._subs = [];
    this._scopeId = NO_SCOPE;
    this._ownsScope = false;
    this._onEnd = null;
    this._endParam = null;
    this.isBlocking = false;
    this.slots.length = 0;
  }
}

export function takeStack(player: TimelinePlayer): ActionRunStack {
  return ObjectPool.fromPool(ActionRunStack).bind(player);
}
