import type { GameComponent } from './gameComponent';

export const GComponentEvent = {
  /** The controller has been initialised. */
  COMPLETE: 'gamecomponent_complete',
  /** The controller has woken up. */
  AWAKE: 'gamecomponent_awake',
} as const;

declare module '../../engine/display/nodeEvents' {
  interface NodeEvents extends Record<(typeof GComponentEvent)[keyof typeof GComponentEvent], null> {}
}

/** Name of the event method to call. 'off' removes exactly the listeners that 'on' added. */
export type ListenerMethod = 'on' | 'off';

/**
 * Controller of one UI component: initialised once, then awake while the component is on the stage, and updated by
 * `refresh`. The component calls the methods that start with `$`.
 */
export abstract class GComponentCntlr<U extends GameComponent = GameComponent, D = unknown> {
  protected _ui!: U;
  protected _data!: D;
  private _isInit = false;
  private _isAwake = false;
  private _needRefresh = false;

  constructor(owner: U) {
    this.$setOwner(owner);
  }

  /** Called once, to create child objects, lists and handlers. */
  protected abstract onInited(): void;
  /** Updates the component from `data`. */
  protected abstract onRefresh(): void;
  /** Releases what `onInited` created. */
  protected abstract onDispose(): void;
  /** Adds or removes all listeners of the controller. */
  protected abstract setListeners(isOn: boolean, method: ListenerMethod): void;
  /** Called when the component enters the stage, after its listeners were added. */
  protected onAwake(): void {}
  protected onSleep(): void {}
  get isAwake(): boolean {
    return this._isAwake;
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
    // `onAwake` or a listener may have put the component to sleep again.
    if (!this._needRefresh || !this._isAwake) return;
    this._needRefresh = false;
    this.onRefresh();
  }

  $sleep(): void {
    if (!this._isAwake) return;
    this._isAwake = false;
    this.registerListeners(false);
    this.onSleep();
  }

  /** Sets new data. The component is updated immediately, or when it awakes. */
  refresh(data: D): void {
    this._data = data;
    this._needRefresh = !this._isAwake;
    if (this._isAwake) this.onRefresh();
  }

  registerListeners(isOn: boolean): void {
    this.setListeners(isOn, isOn ? 'on' : 'off');
  }

  $dispose(): void {
    this.$sleep();
    this.onDispose();
    this._ui?.displayObject.off(GComponentEvent.COMPLETE, this.$init, this);
    this._ui = null as unknown as U;
  }

  // All below is unused so far, meant for checks whether a component is initialised.
  get isInit(): boolean {
    return this._isInit;
  }
}

/** Can also be attached to an initialised component. The controller is initialised immediately then. */
export abstract class BaseGameComponentCntlr<
  U extends GameComponent = GameComponent,
  D = unknown,
> extends GComponentCntlr<U, D> {
  override $setOwner(owner: U): void {
    super.$setOwner(owner);
    if (owner?.isInit) this.$init();
  }
}

/** Base of the game's component controllers. */
export abstract class GameComponentCntlr<
  U extends GameComponent = GameComponent,
  D = unknown,
> extends BaseGameComponentCntlr<U, D> {}
