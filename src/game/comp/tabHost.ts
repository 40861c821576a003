import type { FeatureId } from '../../base/ids';
import type { Node } from '../../engine/display/node';
import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIList } from '../../engine/ui/uiList';
import { ModuleEvent } from '../../projectCore/modules/baseModuleMgr';
import type { BadgeName } from '../badges/badges';
import { GameCntlr } from '../registry/gameCntlr';
import { GameModuleMgr } from '../registry/gameModuleMgr';
import type { CL_ListComp } from '../utils/clListComp';
import { createNonVirtualList } from './virtualList';

export interface Tab {
  moduleId: FeatureId;
  /** Badge to show on the tab. */
  red?: BadgeName;
}
interface HostScreen extends UIComponent {
  panel_container: UIComponent;
  list?: UIList;
}

/** Screen with tabs, whose pages are separate modules. Opened pages stay loaded below the visible one. */
export abstract class TabHostCntlr<
  U extends HostScreen,
  C extends UIComponent = UIComponent,
> extends GameCntlr<U> {
  private _tabList!: CL_ListComp<Tab, C>;
  /** Last selected page. Its component may still be loading. */
  private _currModule: FeatureId | 0 = 0;
  private readonly _pages = new Map<FeatureId, Node>();

  protected abstract renderTab(tab: Tab, cell: C, index: number): void;
  /** Returns whether the page can open. If not, shows the reason to the player. */
  protected abstract canOpen(moduleId: FeatureId, index: number): boolean;

  /** List of tabs. */
  protected get tabs(): UIList {
    return this.ui.list!;
  }
  protected override onBuildComplete(): void {
    this._tabList = createNonVirtualList(this.tabs, (tab: Tab, cell: C, i) => this.renderTab(tab, cell, i));
    this._tabList.onClick(({ moduleId }) => this.selectPage(moduleId));
  }
  /** Shows the tabs, and selects the page that this screen was opened for, or else the first one. */
  protected setTabs(tabs: Tab[]): void {
    this._tabList.refresh(tabs);
    const requestedTab = tabs.find(({ moduleId }) => moduleId === this._currModule);
    this.selectPage((requestedTab ?? tabs[0])?.moduleId);
  }
  get currModule(): FeatureId | 0 {
    return this._currModule;
  }

  /** Opens a page. The module manager then calls `onPageSelected`, and `addChildUI` when the page has loaded. */
  private selectPage(moduleId: FeatureId | undefined): void {
    const index = this._tabList.data.findIndex((tab) => tab.moduleId === moduleId);
    if (moduleId && index >= 0 && this.canOpen(moduleId, index)) GameModuleMgr.me.openUntyped(moduleId);
    this.selectVisiblePageTab();
  }
  override onPageSelected(moduleId: FeatureId): void {
    this._currModule = moduleId;
    this.selectVisiblePageTab();
    const page = this._pages.get(moduleId);
    if (page) this.showPage(moduleId, page);
  }
  /** Selects the tab of the visible page, because a tap selects a tab even if its page can't open. */
  private selectVisiblePageTab(): void {
    this.tabs.selectedIndex = this._tabList.data.findIndex((tab) => tab.moduleId === this._currModule);
  }
  private showPage(moduleId: FeatureId, page: Node): void {
    this.ui.panel_container.displayObject.addChild(page);
    for (const id of this._pages.keys()) {
      const event = id === moduleId ? ModuleEvent.GME_showChildModule : ModuleEvent.GME_hideChildModule;
      GameModuleMgr.me.fire(event, id);
    }
  }

  override addChildUI(moduleId: FeatureId, ui: UIComponent): void {
    const page = ui.displayObject.parent;
    if (!this._ui || !page) return;
    this._pages.set(moduleId, page);
    this.showPage(moduleId, page);
  }
  override removeChildUI(moduleId: FeatureId, _ui: UIComponent): void {
    if (moduleId === this._currModule) this._currModule = 0;
    this._pages.get(moduleId)?.removeFromParent();
    this._pages.delete(moduleId);
  }
  protected override onHide(): void {
    this._currModule = 0;
    // Detach the pages, because closed modules keep their views for the next time.
    for (const page of this._pages.values()) page.removeFromParent();
    this._pages.clear();
    for (const { moduleId } of this._tabList.data) GameModuleMgr.me.closeModule(moduleId);
  }
}
