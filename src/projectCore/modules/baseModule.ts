import type { FeatureId } from '../../base/ids';
import { PanelManager } from '../../framework/panels/panelManager';
import { SystemPanels } from '../../framework/panels/systemPanels';
import type { ServiceBase } from '../../framework/services/serviceBase';
import type { ListenerMethod } from '../ui/gComponentCntlr';
import { type BaseCntlr, CntlrEvent, type MTDispatcher } from './baseCntlr';
import type { BaseView } from './baseView';

export class BaseModuleData {
  moduleID = 0 as FeatureId;
  isStartuped = false;
  isDisposed = false;
}

/** Module that opens inside another module's panel. */
export interface ChildModuleData {
  moduleID: FeatureId;
  data?: unknown;
}

/** Life cycle of a screen or popup: registration, start, opening and closing. */
export abstract class BaseModule<C extends BaseCntlr = BaseCntlr, D = unknown> {
  protected readonly _moduleData = this.createModuleData();
  protected _openData: D | null = null;
  protected _child: ChildModuleData | null = null;
  protected _cntlr: C | null = null;
  private _isOpen = false;

  constructor(cntlrClass: (new () => C) | null = null) {
    this.registerCntlr(cntlrClass);
    this.onInit();
  }

  protected createModuleData(): BaseModuleData {
    return new BaseModuleData();
  }
  protected registerCntlr(cntlrClass: (new () => C) | null): void {
    if (!cntlrClass) return;
    const cntlr = new cntlrClass();
    this._cntlr = cntlr;
    cntlr.setCallback(this, this.viewComplete);
    cntlr.event.on(CntlrEvent.ADD_VIEW, (event) => this.onAddViewToLayer(event.data), this);
    cntlr.event.on(CntlrEvent.REMOVE_VIEW, (event) => this.onRemoveViewFromLayer(event.data), this);
    cntlr.event.on(CntlrEvent.CLOSE_ME, this.onCloseViewForMe, this);
    this.onCntlrListeners(cntlr.event, 'on', true);
  }

  protected onInit(): void {}

  // Hooks for listeners. `method` is 'on' to add them and 'off' to remove them, and `isOn` says the same.

  /** Adds listeners that stay until the game ends. */
  protected onGlobalListeners(_method: ListenerMethod, _isOn: boolean): void {}
  /** Adds listeners when the module opens, and removes them when it closes. */
  protected onModuleListeners(_method: ListenerMethod, _isOn: boolean): void {}
  canOpen(_data: D): boolean {
    return true;
  }
  /** Called if `canOpen` returned false, to tell the player the reason. */
  onOpenFail(_data: D): void {}
  protected onStartup(): void {}
  protected onDispose(): void {}
  /** Called when the components of the screen exist, before `onOpen`. */
  protected onViewComplete(): void {}
  protected onOpen(): void {}
  protected onClose(): void {}
  /** Adds listeners for the events that the controller sends through `channel`. */
  protected onCntlrListeners(_channel: MTDispatcher, _method: ListenerMethod, _isOn: boolean): void {}

  get moduleID(): FeatureId {
    return this._moduleData.moduleID;
  }
  get isOpen(): boolean {
    return this._isOpen;
  }
  get isDisposed(): boolean {
    return this._moduleData.isDisposed;
  }
  get cntlr(): C | null {
    return this._cntlr;
  }
  /** True while the images of an open module are loading. */
  get isLoading(): boolean {
    return this._isOpen && Boolean(this._cntlr?.isLoading);
  }
  get child(): ChildModuleData | null {
    return this._child;
  }
  setChildModuleData(child: ChildModuleData | null): void {
    this._child = child;
  }

  startup(id: FeatureId, _service: ServiceBase | null): void {
    if (this._moduleData.isStartuped) return;
    this._moduleData.moduleID = id;
    this.onStartup();
    this._moduleData.isStartuped = true;
    this._cntlr?.setModuleID(id);
    this._cntlr?.startup();
    this.onGlobalListeners('on', true);
  }

  /** Data that the module was opened with. */
  get openData(): D | null {
    return this._openData;
  }
  /** Handles another open request while the module is loading: applies the new data, and moves the module in front. */
  reopen(data: D | undefined): void {
    if (!this.isLoading) return;
    if (data !== undefined) this._openData = data;
    if (this._cntlr) this._cntlr.view.openOrder = PanelManager.instance.nextOpenOrder();
  }
  open(data: D): void {
    this._isOpen = true;
    this._openData = data;
    if (this._cntlr) this._cntlr.buildUI();
    else this.viewComplete();
  }

  /** Called when the controller's UI is complete. */
  viewComplete(): void {
    this.onViewComplete();
    this.fireOpenChange(true);
    this.onOpen();
    if (this._child) this.openChild(this._child);
    // A listener may have closed the module.
    if (!this._isOpen) return;
    this.excModuleListeners('on', true);
    if (this._cntlr?.uiName) SystemPanels.closeLoading(this._cntlr.uiName);
    this._cntlr?.show(this._openData);
  }

  close(): void {
    if (!this._isOpen) return;
    this._isOpen = false;
    this.onClose();
    if (this._child) this.closeChild(this._child.moduleID);
    this.excModuleListeners('off', false);
    this._cntlr?.hide();
    this._openData = null;
    this._child = null;
    this.fireOpenChange(false);
  }

  /** Executes the hook for listeners. The game's modules extend it. */
  excModuleListeners(method: ListenerMethod, isOn: boolean): void {
    this.onModuleListeners(method, isOn);
  }

  /** Requests that this module is closed. */
  abstract closeMe(): void;
  abstract onAddViewToLayer(view: BaseView): void;
  abstract onRemoveViewFromLayer(view: BaseView): void;
  protected abstract fireOpenChange(isOpen: boolean): void;
  protected abstract openChild(child: ChildModuleData): void;
  protected abstract closeChild(id: FeatureId): void;

  onCloseViewForMe(): void {
    this.closeMe();
  }

  dispose(): void {
    if (this.isDisposed) return;
    this._cntlr?.dispose();
    this._cntlr = null;
    this.onDispose();
    this._moduleData.isDisposed = true;
  }

  // All below is unused so far, meant for modules with separate files that must be released.
  destroyRes(): void {}
}
