import type { FeatureId, FeatureIdOf } from '../../base/ids';
import { UIButton } from '../../engine/ui/uiButton';
import type { UIComponent } from '../../engine/ui/uiComponent';
import { playSound, UIConfig } from '../../engine/ui/uiConfig';
import { LayerManager } from '../../framework/panels/layerManager';
import { AUE_PANEL_ADDED, AUE_PANEL_REMOVED, PanelManager } from '../../framework/panels/panelManager';
import { BaseModuleCntlr, BaseModuleMgr } from '../../projectCore/modules/baseModuleMgr';
import type { GameModule } from './gameModule';
import type { ScreenName } from './moduleTable';
import type { ScreenArgs } from './openedWith';
import { ServiceMgr } from './serviceMgr';

export class GameModuleCntlr extends BaseModuleCntlr<GameModule> {
  override register(id: FeatureId, module: GameModule | null): boolean {
    if (!super.register(id, module)) return false;
    if (module!.parentModuleID) this.addModuleParentData(id, module!.parentModuleID);
    return true;
  }
  /** Starts every module with the service of the same id. */
  startup(): void {
    for (const [id, module] of this.moduleMap) module.startup(id, ServiceMgr.me.getService(id));
  }
  replace(old: GameModule, module: GameModule): void {
    const id = old.moduleID;
    module.$setParentModuleID(old.parentModuleID || null);
    this.moduleMap.set(id, module);
    module.startup(id, old.serivce);
  }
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

/** Opens and closes every screen of the game by its id. */
export class GameModuleMgr extends BaseModuleMgr<GameModule> {
  static readonly me = new GameModuleMgr();
  readonly $cntlr = new GameModuleCntlr();

  /** Gives a function that closes the screen which is open now, but not one that was opened in its place meanwhile. */
  closeCallback(id: FeatureId): () => void {
    const uiNow = (): UIComponent | undefined => this.getModule(id)?.cntlr?.ui;
    const ui = uiNow();
    return () => {
      if (ui && uiNow() === ui) this.closeModule(id);
    };
  }
  /** Opens a screen, with a click to hear. Buttons make that sound by themselves; cards, buildings and goods don't. */
  override openModule<Name extends ScreenName>(id: FeatureIdOf<Name>, ...data: ScreenArgs<Name>): boolean;
  override openModule(...how: Parameters<BaseModuleMgr['openModule']>): boolean {
    const { pointer } = LayerManager.instance.stage;
    const isSilent =
      pointer.clickPath.length > 0 && !pointer.clickPath.some(({ owner }) => owner instanceof UIButton);
    // One press clicks once, even if the screen opens others.
    pointer.clickPath = [];
    if (isSilent) playSound(UIConfig.buttonSound);
    return super.openModule(...how);
  }
  /** The same for ways out of tables and saved states: what the screen is opened with is known to them alone. */
  openUntyped(...how: Parameters<BaseModuleMgr['openModule']>): boolean {
    return (this as BaseModuleMgr).openModule(...how);
  }
  protected parentOf(module: GameModule): FeatureId | 0 {
    return module.parentModuleID;
  }
}
