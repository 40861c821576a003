// The logic of one UI component: built once, awake or asleep, and drawn from a record given to `refresh`.

import type { GameComponent } from './gameComponent';

export const GComponentEvent = {
  /** The controller has been initialised. */
  COMPLETE: 'gamecomponent_complete',
  /** The controller has woken up. */
  AWAKE: 'gamecomponent_awake',
} as const;

/** Name of the method that switches a listener; the same call with "off" removes exactly what "on" added. */
export type ListenerMethod = 'on' | 'off';

export abstract class GComponentCntlr<U extends GameComponent = any, D = any> {
  // Without initialisers: the constructor's call of `$setOwner` may have set them before.
  protected _ui!: U;
  protected _data!: D;
  private _isInit?: boolean;
  private _isAwake?: boolean;
  private _needRefresh?: boolean;

  constructor(owner: U) {
    this.$setOwner(owner);
  }

  /** Work that is done once: sub-objects, lists, handlers. */
  protected abstract onInited(): void;
  /** Draws from `data`. */
  protected abstract onRefresh(): void;
  /** Releases what `onInited` made. */
  protected abstract onDispose(): void;
  /** Applies the method to every listener of the controller. */
  protected abstract setListeners(flag: boolean, method: ListenerMethod): void;
  protected onAwake(): void {}
  protected onSleep(): void {}
  get isAwake(): boolean {
    return this._isAwake ?? false;
  }
  get data(): D {
    return this._data;
  }

  $setOwner(owner: U): void {
    this._ui = owner;
  }

  $init(): void {
    if (this._isInit) return;
    this._isInit = true;
    this.onInited();
    this.$awake();
    this._ui.displayObject.fire(GComponentEvent.COMPLETE);
  }

  $awake(): void {
    if (this._isAwake) return;
    this._isAwake = true;
    this.registerListeners(true);
    this.onAwake();
    this._ui.displayObject.fire(GComponentEvent.AWAKE);
    if (!this._needRefresh) return;
    this._needRefresh = false;
    this.onRefresh();
  }

  $sleep(): void {
    if (!this._isAwake) return;
    this._isAwake = false;
    this._needRefresh = false;
    this.registerListeners(false);
    this.onSleep();
  }

  /** Draws now, or at the next waking; only the last record counts. */
  refresh(data: D): void {
    this._data = data;
    this._needRefresh = !this._isAwake;
    if (this._isAwake) this.onRefresh();
  }

  registerListeners(flag: boolean): void {
    this.setListeners(flag, flag ? 'on' : 'off');
  }

  $dispose(): void {
    this.$sleep();
    this.onDispose();
    this._ui?.displayObject.off(GComponentEvent.COMPLETE, this.$init, this);
    this._ui = null as unknown as U;
  }

  // Unused so far: for whoever asks a part of a screen whether it stands already.
  get isInit(): boolean {
    return this._isInit ?? false;
  }
}

/** May also be attached to a component that stands already: then it begins at once. */
export abstract class BaseGameComponentCntlr<U extends GameComponent = any, D = any> extends GComponentCntlr<
  U,
  D
> {
  override $setOwner(owner: U): void {
    super.$setOwner(owner);
    if (owner?.isInit) this.$init();
  }
}

/** Base of the game's component controllers. */
export abstract class GameComponentCntlr<
  U extends GameComponent = any,
  D = any,
> extends BaseGameComponentCntlr<U, D> {}
