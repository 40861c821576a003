import type { FeatureId } from '../../base/ids';
import type { UIComponent } from '../../engine/ui/uiComponent';
import { AUE_PANEL_ADDED, AUE_PANEL_REMOVED, PanelManager } from '../../framework/panels/panelManager';
import { BaseModuleCntlr, BaseModuleMgr } from '../../projectCore/modules/baseModuleMgr';
import type { GameModule } from './gameModule';
import { ServiceMgr } from './serviceMgr';

export class GameModuleCntlr extends BaseModuleCntlr<GameModule> {
  override register(id: FeatureId, module: GameModule | null): boolean {
    if (!super.register(id, module)) return false;
    if (module!.parentModuleID) this.addModuleParentData(id, module!.parentModuleID);
    return true;
  }
  /** Every module gets the service of its id. */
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

  /** For later: closes the screen that is open now, not the one that has been opened in its place meanwhile. */
  closer(id: FeatureId): () => void {
    const uiNow = (): UIComponent | undefined => this.getModule(id)?.cntlr?.ui;
    const ui = uiNow();
    return () => {
      if (ui && uiNow() === ui) this.closeModule(id);
    };
  }
  protected parentOf(module: GameModule): FeatureId | 0 {
    return module.parentModuleID;
  }
}
