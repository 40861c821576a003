import { BonusItem, BonusWrapper } from '../../../base/bonus';
import { HeroData } from '../../../data/heroData';
import { Currency, TRAINING_BOOK_OFFSET } from '../../../data/items';
import { MaterialType } from '../../../data/materialType';
import { rowsOf } from '../../../data/tables';
import { SystemPanels } from '../../../framework/panels/systemPanels';
import { CC_HeroBox } from '../../comp/common/heroes';
import { CC_ItemBox } from '../../comp/common/items';
import { PopupCntlr } from '../../comp/popup';
import { createRewardList, type RewardList } from '../../comp/rewardList';
import { createVirtualList } from '../../comp/virtualList';
import { screenModule } from '../../registry/screenModule';
import { heroService } from '../../services/hero/heroService';
import { HeroRebirthBinder, HeroRebirthMain } from '../../ui/HeroRebirth';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showToast } from '../../utils/toasts';
import { findCareerCard } from './qualityUpgrade';
import type { Hero } from './team';

/** Upgrades up to this quality are free. */
const MAX_FREE_QUALITY = 4;
/** What the player resets. Also the tab, and its page. */
const ResetKind = { level: 0, quality: 1 } as const;
const TAB_TITLES = ['等级重生', '进阶重生'];

/** Refunds the books and the gold for all levels above the first. */
function getLevelRefund({ level, career }: Hero): BonusWrapper {
  const refund = new BonusWrapper();
  const bookId = TRAINING_BOOK_OFFSET + career;
  for (const { cost1: bookCount, cost2: goldCount } of rowsOf('heroLvUpCost').slice(0, level - 1)) {
    refund.addBonusItem(BonusItem.parseFromTypeIdCount(MaterialType.ITEM, bookId, bookCount));
    refund.addBonusItem(BonusItem.parseFromTypeIdCount(MaterialType.MONEY, Currency.gold, goldCount));
  }
  return refund;
}
/** Refunds the hero of the first paid upgrade, and the cards of all upgrades, but no other heroes. */
function getQualityRefund({ quality, career, material }: Hero): BonusWrapper {
  const refund = new BonusWrapper();
  for (let fromQuality = MAX_FREE_QUALITY; fromQuality < quality; fromQuality++) {
    const row = HeroData.getStarUpCostCfgByQuality(fromQuality);
    // -1 marks the unused cost: `cost1` requires the same hero, which cards can't replace, and `cost2` any hero.
    if (row?.cost1 !== '-1' || row.cost2 === '-1') continue;
    if (fromQuality === MAX_FREE_QUALITY)
      refund.addBonusItem(BonusItem.parseFromTypeIdCount(MaterialType.HERO, material.id, 1));
    const card = BonusItem.parseFromString(findCareerCard(row, career));
    if (card) refund.addBonusItem(card);
  }
  return refund;
}

/** The dialog that resets a hero's level or quality, and shows the refund. */
export class HeroRebirthCntlr extends PopupCntlr<HeroRebirthMain, Hero> {
  private _tabs!: CL_ListComp<string>;
  private _refundList!: RewardList;

  constructor() {
    super(HeroRebirthMain, { binder: HeroRebirthBinder });
  }
  /** Returns whether the tab can be opened. For qualities that can't be reset, `confirmReset` shows a toast. */
  private canOpenTab(kind: number): boolean {
    return kind === ResetKind.level ? this._data.level > 1 : this._data.starCur >= 1;
  }
  protected override onBuildComplete(): void {
    const { ui } = this;
    ui.img_bg.url = ImagePathUtils.getFGuiBg('hero', 'GongMingDiBan');
    this._refundList = createRewardList(ui.list_star);
    this._tabs = createVirtualList(ui.tab, (title: string, tab, kind) => {
      tab.title = title;
      tab.grayed = !this.canOpenTab(kind);
    });
    this._tabs.onClick((_title, _tab, kind) => {
      if (this.canOpenTab(kind)) this.showResetKind(kind);
      else this._tabs.select(ui.ctrl.selectedIndex); // The tap has already highlighted the tab.
    });
    ui.btn_close.onClick(this.closeMe, this);
    ui.btn_rebirth.onClick(this.confirmReset, this);
  }
  protected override onShow(): void {
    this._tabs.refresh(TAB_TITLES);
    const kind = this._data.level > 1 ? ResetKind.level : ResetKind.quality;
    this._tabs.select(kind);
    this.showResetKind(kind);
  }
  private showResetKind(kind: number): void {
    const { ui, _data: hero } = this;
    ui.ctrl.selectedIndex = kind;
    CC_HeroBox.of(ui.sp_equip_main).refresh(hero);
    if (kind === ResetKind.quality) {
      this._refundList.refresh(getQualityRefund(hero).getAllBonuses());
      return;
    }
    CC_HeroBox.of(ui.sp_equip_next).refresh(
      heroService().previewHero(hero.heroID, { star: hero.starCur, level: 1 }),
    );
    const items = getLevelRefund(hero).getAllBonuses();
    [ui.sp_item0, ui.sp_item1].forEach((box, i) => {
      box.visible = items[i] !== undefined;
      if (items[i]) CC_ItemBox.of(box).setBonusItem(items[i]);
    });
  }
  private confirmReset(): void {
    const { gId, level, quality } = this._data;
    const kind = this.ui.ctrl.selectedIndex;
    const hasNothingToReset = kind === ResetKind.level ? level <= 1 : quality <= MAX_FREE_QUALITY;
    if (hasNothingToReset) {
      showToast('该英雄无需重生');
      return;
    }
    SystemPanels.showConfirmPanel('是否确认重生？', () => {
      this.closeMe();
      if (kind === ResetKind.level) heroService().lvRebirth(gId, kind, /* onDone */ null);
      else heroService().starUpRebirth(gId, kind, /* onDone */ null);
    });
  }
}
export const HeroRebirthModule = screenModule(HeroRebirthCntlr);
