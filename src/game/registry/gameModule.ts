import type { EventHandler } from '../../base/events';
import type { FeatureId, FeatureIdOf } from '../../base/ids';
import type { UIComponent } from '../../engine/ui/uiComponent';
import type { ServiceBase } from '../../framework/services/serviceBase';
import { BaseModule, type ChildModuleData } from '../../projectCore/modules/baseModule';
import { ModuleEvent } from '../../projectCore/modules/baseModuleMgr';
import { type BaseView, ViewMgr } from '../../projectCore/modules/baseView';
import type { ListenerMethod } from '../../projectCore/ui/gComponentCntlr';
import type { GameCntlr } from './gameCntlr';
import { GameModuleMgr } from './gameModuleMgr';
import type { ScreenArgs } from './screenArgs';
import type { ScreenName } from './screenTable';
import { ServiceMgr } from './serviceMgr';

/** Base class of all modules. Screens without special rules use `screenModule` instead of a subclass. */
export class GameModule<
  C extends GameCntlr<UIComponent, unknown> = GameCntlr<UIComponent, unknown>,
  D = Parameters<C['show']>[0],
> extends BaseModule<C, D> {
  private _parentModuleID: FeatureId | 0 = 0;
  /** Service with the same ID, or null. */
  serivce: ServiceBase | null = null;

  get parentModuleID(): FeatureId | 0 {
    return this._parentModuleID;
  }
  $setParentModuleID(id: FeatureId | null | undefined): void {
    this._parentModuleID = id ?? 0;
  }

  override startup(id: FeatureId, service: ServiceBase | null): void {
    this.serivce = service;
    super.startup(id, service);
    this._cntlr?.setService(service);
  }

  openModule<Name extends ScreenName>(id: FeatureIdOf<Name>, ...data: ScreenArgs<Name>): boolean {
    return GameModuleMgr.me.openModule(id, ...data);
  }
  closeModule(id: FeatureId): boolean {
    return GameModuleMgr.me.closeModule(id);
  }
  closeMe(): void {
    this.closeModule(this.moduleID);
  }

  /** Called when the module opens or closes, to add or remove its listeners ("exc" is "execute"). */
  override excModuleListeners(method: ListenerMethod, isOn: boolean): void {
    super.excModuleListeners(method, isOn);
    GameModuleMgr.me[method](ModuleEvent.GME_showChildModule, this.showChildModule, this);
    GameModuleMgr.me[method](ModuleEvent.GME_hideChildModule, this.hideChildModule, this);
  }
  /** Called when any module is shown in the panel of another one. */
  showChildModule(event: { data: unknown }): void {
    if (Number(event.data) === this.moduleID) this._cntlr?.childShow();
  }
  hideChildModule(event: { data: unknown }): void {
    if (Number(event.data) === this.moduleID) this._cntlr?.childHide();
  }

  override setChildModuleData(child: ChildModuleData | null): void {
    super.setChildModuleData(child);
    if (child && this._cntlr?.isShow) this._cntlr.onPageSelected(child.moduleID);
  }
  /** Called when the component of another module is added to this module's panel. */
  $addChildUI(id: FeatureId, ui: UIComponent, data: unknown): void {
    this._cntlr?.addChildUI(id, ui, data);
  }
  $removeChildUI(id: FeatureId, ui: UIComponent, data: unknown): void {
    this._cntlr?.removeChildUI(id, ui, data);
  }

  onAddViewToLayer(view: BaseView): void {
    if (this._parentModuleID) {
      GameModuleMgr.me.$cntlr.addChildToPanel(this._parentModuleID, this.moduleID, view.ui);
      ViewMgr.me.addSubView(this.moduleID, view);
    } else ViewMgr.me.addView(this.moduleID, view);
  }
  onRemoveViewFromLayer(view: BaseView): void {
    if (this._parentModuleID) {
      GameModuleMgr.me.$cntlr.removeChildFromPanel(this._parentModuleID, this.moduleID, view.ui);
      ViewMgr.me.removeSubView(this.moduleID);
    } else ViewMgr.me.removeView(this.moduleID);
  }

  protected fireOpenChange(isOpen: boolean): void {
    GameModuleMgr.me.fire(isOpen ? ModuleEvent.OPEN : ModuleEvent.CLOSE, this.moduleID);
  }
  protected openChild({ moduleID, data }: ChildModuleData): void {
    GameModuleMgr.me.openUntyped(moduleID, data);
  }
  protected closeChild(id: FeatureId): void {
    this.closeModule(id);
  }

  // All below is unused so far, meant for modules that access services by ID.
  get serviceMgr(): ServiceMgr {
    return ServiceMgr.me;
  }
  setServiceListener(
    id: FeatureId,
    method: ListenerMethod,
    event: string,
    handler: EventHandler,
    thisArg: unknown,
  ): void {
    ServiceMgr.me.setListener(id, method, event, handler, thisArg);
  }
}
