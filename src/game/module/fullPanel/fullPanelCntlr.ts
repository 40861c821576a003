import type { FeatureId } from '../../../base/ids';
import { bindBadge } from '../../badges/badgeTree';
import type { CurrencySlot } from '../../comp/common/amounts';
import { CC_TopMoneyComp, LOBBY_SLOTS } from '../../comp/common/amounts';
import { type Tab, TabHostCntlr } from '../../comp/tabHost';
import { serviceOf } from '../../registry/serviceMgr';
import { isUnlockedOrShowToast } from '../../services/moduleOpenService';
import { type C_ButtonP8, FullPanelBinder, FullPanelMain } from '../../ui/FullPanel';
import { itemUrl } from '../../utils/itemUrl';

/** Contents of a full-screen panel. */
export interface TabbedPanelConfig {
  tabs: () => Tab[];
  /** Currencies at the top of the screen, from left to right. By default those of the lobby. */
  currencies?: CurrencySlot[];
}

/** A full-screen panel with pages: currencies at the top, tabs and a close button at the bottom. */
export class FullPanelCntlr extends TabHostCntlr<FullPanelMain, C_ButtonP8> {
  protected config: TabbedPanelConfig = { tabs: () => [] };

  constructor() {
    super(FullPanelMain);
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override onBindGCompents(): void {
    FullPanelBinder.bindAll();
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this.ui.btn_close.onClick(this.closeMe, this);
  }
  protected override onShow(): void {
    const { tabs, currencies } = this.config;
    const moneyBar = CC_TopMoneyComp.of(this.ui.money_comp);
    moneyBar.moduleId = this.moduleID;
    moneyBar.topInfo = currencies ?? LOBBY_SLOTS;
    this.setTabs(tabs());
  }
  protected override renderTab({ moduleId, red: badgeName }: Tab, cell: C_ButtonP8): void {
    cell.icon = itemUrl(`FullPanel/${moduleId}`);
    bindBadge(cell.comp_redPoint, badgeName);
  }
  protected override canOpen(moduleId: FeatureId): boolean {
    return isUnlockedOrShowToast(moduleId);
  }
  protected override onHide(): void {
    serviceOf('LobbyService').fire('DISPLAY_VISIBLE', { state: true });
    super.onHide();
  }
}
