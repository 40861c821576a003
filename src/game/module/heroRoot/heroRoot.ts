import { FeatureId } from '../../../data/features';
import { bindBadge } from '../../badges/badgeTree';
import { type Tab, TabHostCntlr } from '../../comp/tabHost';
import { screenModule } from '../../registry/screenModule';
import { isFeatureUnlocked, isUnlockedOrShowToast } from '../../services/moduleOpenService';
import { type HeroBtn, HeroRootBinder, HeroRootMain } from '../../ui/HeroRoot';

const TABS: Tab[] = [{ moduleId: FeatureId.Hero, red: 'HERO_CULTIVATE' }];

/** The lobby page that contains the tabs about heroes. */
export class HeroRootCntlr extends TabHostCntlr<HeroRootMain, HeroBtn> {
  constructor() {
    super(HeroRootMain);
  }
  protected override getLayerType(): string {
    return 'lobby';
  }
  protected override hasMask(): boolean {
    return false;
  }
  protected override onBindGCompents(): void {
    HeroRootBinder.bindAll();
  }
  protected override onShow(): void {
    this.setTabs(TABS);
  }
  protected override renderTab({ moduleId, red: badgeName }: Tab, cell: HeroBtn, index: number): void {
    bindBadge(cell.comp_redPoint, badgeName);
    cell.lock.visible = index > 0 && !isFeatureUnlocked(moduleId);
  }
  protected override canOpen(moduleId: FeatureId, index: number): boolean {
    return index === 0 || isUnlockedOrShowToast(moduleId);
  }
}

export const HeroRootModule = screenModule(HeroRootCntlr);
