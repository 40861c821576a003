// All below is unused so far, meant for a full-screen panel about equipment with a page for the smith. Registered in
// `unshippedScreens.ts`.

import { FeatureId } from '../../../data/features';
import { bindBadge } from '../../badges/badgeTree';
import { DIAMOND_SLOT, GOLD_SLOT, STAMINA_SLOT } from '../../comp/common/amounts';
import type { Tab } from '../../comp/tabHost';
import { screenModule } from '../../framework/screenModule';
import { isUnlockedOrShowToast } from '../../services/moduleOpenService';
import type { C_ButtonP8 } from '../../ui/FullPanel';
import { itemUrl } from '../../utils/itemUrl';
import { FullPanelCntlr, type TabbedPanelConfig } from './fullPanelCntlr';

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
