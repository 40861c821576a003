import type { FeatureId, FeatureIdOf } from '../../base/ids';
import { UIButton } from '../../engine/ui/uiButton';
import type { UIComponent } from '../../engine/ui/uiComponent';
import { playSound, UIConfig } from '../../engine/ui/uiConfig';
import { LayerManager } from '../../framework/panels/layerManager';
import { AUE_PANEL_ADDED, AUE_PANEL_REMOVED, PanelManager } from '../../framework/panels/panelManager';
import { BaseModuleCntlr, BaseModuleMgr } from '../../projectCore/modules/baseModuleMgr';
import type { GameModule } from './gameModule';
import type { ScreenArgs } from './screenArgs';
import type { ScreenName } from './screenTable';
import { ServiceMgr } from './serviceMgr';

/** Registry of all modules, connected with their services. */
export class GameModuleCntlr extends BaseModuleCntlr<GameModule> {
  override register(id: FeatureId, module: GameModule | null): boolean {
    if (!super.register(id, module)) return false;
    if (module!.parentModuleID) this.addModuleParentData(id, module!.parentModuleID);
    return true;
  }
  /** Starts every module with the service of the same ID. */
  startup(): void {
    for (const [id, module] of this.moduleMap) module.startup(id, ServiceMgr.me.getService(id));
  }
  /** Replaces a placeholder by the real module, which gets the same ID, parent and service. */
  replace(old: GameModule, module: GameModule): void {
    const id = old.moduleID;
    module.$setParentModuleID(old.parentModuleID || null);
    this.moduleMap.set(id, module);
    module.startup(id, old.serivce);
  }
  /** Shows the component of a module in the panel of its parent. Does nothing if the parent is closed. */
  addChildToPanel(parentId: FeatureId, id: FeatureId, ui: UIComponent | null, data?: unknown): void {
    const parent = this.openModuleMap.get(parentId);
    if (!ui || !parent) return;
    parent.$addChildUI(id, ui, data);
    PanelManager.instance.fire(AUE_PANEL_ADDED);
  }
  removeChildFromPanel(parentId: FeatureId, id: FeatureId, ui: UIComponent | null, data?: unknown): void {
    const parent = this.openModuleMap.get(parentId);
    if (!ui || !parent) return;
    parent.$removeChildUI(id, ui, data);
    PanelManager.instance.fire(AUE_PANEL_REMOVED);
  }
}

/** Opens and closes all screens by ID. */
export class GameModuleMgr extends BaseModuleMgr<GameModule> {
  static readonly me = new GameModuleMgr();
  readonly $cntlr = new GameModuleCntlr();

  /** Returns a function that closes the current instance of the screen, not one that is opened later. */
  closeCallback(id: FeatureId): () => void {
    const getCurrentUi = (): UIComponent | undefined => this.getModule(id)?.cntlr?.ui;
    const ui = getCurrentUi();
    return () => {
      if (ui && getCurrentUi() === ui) this.closeModule(id);
    };
  }
  /** Opens a screen with a click sound, unless a button was tapped, because buttons play the sound themselves. */
  override openModule<Name extends ScreenName>(id: FeatureIdOf<Name>, ...data: ScreenArgs<Name>): boolean;
  override openModule(...args: Parameters<BaseModuleMgr['openModule']>): boolean {
    const { pointer } = LayerManager.instance.stage;
    const needsSound =
      pointer.clickPath.length > 0 && !pointer.clickPath.some(({ owner }) => owner instanceof UIButton);
    // A tap plays one sound, even if the screen opens further ones.
    pointer.clickPath = [];
    if (needsSound) playSound(UIConfig.buttonSound);
    return super.openModule(...args);
  }
  /** Opens a screen whose ID comes from a table or from stored state. The type of its data isn't checked. */
  openUntyped(...args: Parameters<BaseModuleMgr['openModule']>): boolean {
    return (this as BaseModuleMgr).openModule(...args);
  }
  protected parentOf(module: GameModule): FeatureId | 0 {
    return module.parentModuleID;
  }
}
