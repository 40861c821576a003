// For a full-screen panel about equipment with a page for the smith. Registered in `unshippedScreens.ts`.

import { FeatureId } from '../../data/features';
import { bindBadge } from '../../game/badges/badgeTree';
import { DIAMOND_SLOT, GOLD_SLOT, STAMINA_SLOT } from '../../game/comp/common/amounts';
import type { Tab } from '../../game/comp/tabHost';
import { FullPanelCntlr, type TabbedPanelConfig } from '../../game/module/fullPanel/fullPanelCntlr';
import { screenModule } from '../../game/registry/screenModule';
import { isUnlockedOrShowToast } from '../../game/services/moduleOpenService';
import type { C_ButtonP8 } from '../../game/ui/FullPanel';
import { itemUrl } from '../../game/utils/itemUrl';

/** ID of the smith's page. */
const SMITHING = 352 as FeatureId;

export class EquipCntlr extends FullPanelCntlr {
  protected override config: TabbedPanelConfig = {
    tabs: () => [{ moduleId: SMITHING, red: 'ROLE_EQUIP' }],
    currencies: [STAMINA_SLOT, DIAMOND_SLOT, GOLD_SLOT],
  };
  /** The icon of the tab is in the package of the smith's page. */
  protected override renderTab({ moduleId, red: badgeName }: Tab, cell: C_ButtonP8): void {
    cell.icon = itemUrl(`EquipSmithing/${moduleId}`);
    bindBadge(cell.comp_redPoint, badgeName);
  }
  protected override canOpen(): boolean {
    return isUnlockedOrShowToast(FeatureId.Equip);
  }
}
export const EquipModule = screenModule(EquipCntlr);
