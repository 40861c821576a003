// A screen whose pages are modules of their own. Pages that were opened stay behind the one that is shown.

import type { FeatureId } from '../../base/ids';
import type { Node } from '../../engine/display/node';
import type { UIComponent } from '../../engine/ui/uiComponent';
import type { UIList } from '../../engine/ui/uiList';
import { ModuleEvent } from '../../moduleframe/baseModuleMgr';
import { GameCntlr } from '../framework/gameCntlr';
import type { GameModule } from '../framework/gameModule';
import { GameModuleMgr } from '../framework/gameModuleMgr';
import { CL_ListComp } from '../utils/clListComp';

export interface Tab {
  moduleId: FeatureId;
  /** Type of its badge. */
  red?: string;
}
export interface HostScreen extends UIComponent {
  panel_container: UIComponent;
  list?: UIList;
}

/** Opened for one of its pages, the host shows that page: its id comes as the data. */
export const withPages = <C extends GameCntlr>(Module: new () => GameModule<C>): (new () => GameModule<C>) =>
  class extends Module {
    override open(data: unknown): void {
      super.open(this._child?.moduleID ?? data);
    }
  };

export abstract class TabHostCntlr<
  U extends HostScreen,
  C extends UIComponent = any,
  D = any,
> extends GameCntlr<U, D> {
  private _list!: CL_ListComp<Tab, C>;
  private _current: FeatureId | 0 = 0;
  private readonly _pages = new Map<FeatureId, Node>();

  protected abstract renderTab(tab: Tab, cell: C, index: number): void;
  /** Tells the player why not. */
  protected abstract mayOpen(moduleId: FeatureId, index: number): boolean;
  protected onPageAdded(_page: Node): void {}

  /** The strip of tabs. */
  protected get tabs(): UIList {
    return this.ui.list!;
  }
  protected override onBuildComplete(): void {
    this._list = new CL_ListComp(this.tabs, [], this, this.renderTab, false);
    this._list.onClick(({ moduleId }) => this.choose(moduleId));
  }
  protected setTabs(tabs: Tab[], first?: FeatureId): void {
    this._list.refresh(tabs);
    if (first) this.choose(first);
    else this.markCurrent();
  }
  get currModule(): FeatureId | 0 {
    return this._current;
  }

  private choose(moduleId: FeatureId): void {
    const index = this._list.data.findIndex((tab) => tab.moduleId === moduleId);
    if (index >= 0 && moduleId !== this._current && this.mayOpen(moduleId, index)) {
      const page = this._pages.get(moduleId);
      if (GameModuleMgr.me.isOpen(moduleId) && page) this.showPage(moduleId, page);
      else if (this.openModule(moduleId)) this._current = moduleId;
    }
    this.markCurrent();
  }
  /** A press has marked its tab already, whether or not its page could open. */
  private markCurrent(): void {
    this.tabs.selectedIndex = this._list.data.findIndex((tab) => tab.moduleId === this._current);
  }
  private showPage(moduleId: FeatureId, page: Node): void {
    this._current = moduleId;
    this.ui.panel_container.displayObject.addChild(page);
    for (const id of this._pages.keys())
      GameModuleMgr.me.fire(id === moduleId ? ModuleEvent.SHOW_CHILD : ModuleEvent.HIDE_CHILD, id);
  }

  override addChildUI(moduleId: FeatureId, ui: UIComponent): void {
    const page = ui.displayObject.parent;
    if (!this._ui || !page) return;
    this._pages.set(moduleId, page);
    this.showPage(moduleId, page);
    this.markCurrent();
    this.onPageAdded(page);
  }
  override removeChildUI(moduleId: FeatureId): void {
    if (moduleId === this._current) this._current = 0;
    this._pages.get(moduleId)?.removeFromParent();
    this._pages.delete(moduleId);
  }
  protected override onHide(): void {
    this._current = 0;
    // The pages' own containers outlive this screen.
    for (const page of this._pages.values()) page.removeFromParent();
    this._pages.clear();
    for (const { moduleId } of this._list.data) GameModuleMgr.me.closeModule(moduleId);
  }
}
