// The screen about one hero: its strength, what its stars bring, and the next star.

import { ModuleId } from '../../../data/features';
import { HeroData } from '../../../data/heroData';
import { coins } from '../../../data/items';
import { Attr } from '../../../data/props';
import { CC_CostComp } from '../../comp/common/money';
import { type AttrRecord, CC_AttrNum3, AttrNum3Icon as Icon } from '../../comp/common/panels';
import { CC_Star, CC_StarHero, heroStars } from '../../comp/common/stars';
import { CompCntlr, withCntlr } from '../../comp/compCntlr';
import { recordList } from '../../comp/recordList';
import { screenModule } from '../../framework/screenModule';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import { heroService } from '../../services/hero/heroService';
import { HeroStarUpgradeBinder, HeroStarUpgradeMain, UpgradeCostComp } from '../../ui/HeroStarUpgrade';
import type { CL_ListComp } from '../../utils/clListComp';
import { formatOwnedCount } from '../../utils/counts';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { MatNotEnoughUtil, setPayable } from '../../utils/matNotEnough';
import { showTip } from '../../utils/tips';
import { HeroPopupCntlr } from './heroPopup';
import type { Hero } from './team';

/** Height of the foot with what raises a hero. It is left out for heroes of other players. */
const FOOTER_HEIGHT = 130;
/** Where a button stands that has another one at its left. */
const SECOND_BUTTON_X = 314;

/** A row of the list of attributes. */
export const attributeRow = (
  attrIcon: number,
  attrName: string,
  currValue: number | string,
  nextAdd = 0,
): AttrRecord => ({ attrIcon, attrName, currValue: currValue as number, nextAdd, bright: true });

const COLORS_ON_DARK = { enough: '#ffffff', short: '#ff9a84' };

class PiecesCntlr extends CompCntlr<UpgradeCostComp, Hero['upgradeCondition']> {
  protected override onRefresh(): void {
    if (!this._data) return;
    const { heroPiece, needPiece, materialId } = this._data;
    this._ui.loader_icon.url = heroService().getMiddleViewPath(materialId);
    this._ui.txt_num.text = formatOwnedCount(heroPiece, needPiece, COLORS_ON_DARK);
  }
}
export class M_UpgradeCostComp extends withCntlr(UpgradeCostComp, PiecesCntlr) {}

export class HeroStarUpgradeCntlr extends HeroPopupCntlr<HeroStarUpgradeMain> {
  private _attributes!: CL_ListComp<AttrRecord>;

  constructor() {
    super(HeroStarUpgradeMain, { binder: HeroStarUpgradeBinder, logic: [M_UpgradeCostComp], inLayer: true });
  }
  protected get skillList(): HeroStarUpgradeMain['list_skill'] {
    return this.ui.list_skill;
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this._attributes = recordList(this.ui.list_attr, CC_AttrNum3).keyedBy(({ attrName }) => attrName);
    this.ui.btn_star_up.onClick(this.onStarUp, this);
  }

  /** The hero if another player owns it. Its values were sent along then. */
  private get foreign(): Hero | null {
    return this._data.propValue.length > 0 ? this._data : null;
  }

  refreshView(): void {
    const { ui, hero, foreign } = this;
    const { quality, starCur: star } = hero;
    this.showHeader(foreign?.force ?? hero.power);
    ui.ctrl.selectedIndex = hero.gId > 0 ? 0 : 1;
    ui.height = ui.sourceHeight - (hero.gId > 0 ? 0 : FOOTER_HEIGHT);
    ui.btn_up_role.visible = !hero.inCurrBattle;
    // The button stands in the middle when it is alone.
    for (const part of [ui.btn_star_up, ui.gp_is_max])
      part.x = hero.inCurrBattle ? (ui.width - part.width) / 2 : SECOND_BUTTON_X;
    ui.img_quality.url = ImagePathUtils.getHeroQualityIcon(quality);
    CC_Star.of(ui.star).refresh({ curr: star, max: 5 });
    CC_StarHero.of(ui.star_new).refresh(heroStars(star, quality));
    this._attributes.refresh(this.attributesOf(hero));
    this.showNextStar(hero);
  }
  private showNextStar(hero: Hero): void {
    const { ui } = this;
    const top = hero.starCur >= HeroData.getHeroMaxStarNum(hero.quality);
    ui.gp_is_max.visible = top && hero.gId > 0;
    ui.btn_star_up.visible = ui.comp_cost.visible = ui.comp_gold.visible = !top;
    CC_CostComp.of(ui.comp_gold).setCost(coins(hero.upgradeCondition?.currencyCost ?? 0));
    M_UpgradeCostComp.of(ui.comp_cost).refresh(hero.upgradeCondition);
    setPayable(ui.btn_star_up, hero.gId > 0 && hero.canPayStar);
  }
  private attributesOf(hero: Hero): AttrRecord[] {
    const { foreign } = this;
    const now: Record<number, number> = foreign
      ? Object.fromEntries(
          (foreign.propValue as { propId: number; propValue: number }[]).map((p) => [p.propId, p.propValue]),
        )
      : hero.attrMap;
    const grows = hero.gId > 0 && hero.starCur < HeroData.getHeroMaxStarNum(hero.quality);
    const next = grows
      ? heroService().previewHero(hero.heroID, hero.starCur + 1, -1, -1, [], hero.gId)?.attrMap
      : null;
    const value = (id: number): number => Math.floor(now[id] ?? 0);
    const more = (id: number): number => (next ? Math.floor(next[id] ?? 0) - value(id) : 0);
    return [
      attributeRow(Icon.ATK, '攻击', value(Attr.atk), more(Attr.atk)),
      attributeRow(Icon.HP, '生命', value(Attr.hp), more(Attr.hp)),
      attributeRow(Icon.LEVEL, '当前等级', (foreign ?? hero).level),
      attributeRow(Icon.GAP_TIME, '出兵时间', `${hero.dispatchTime}S`),
    ];
  }

  private onStarUp(): void {
    const { hero } = this;
    if (!hero.canUpgrade) {
      showTip('升星材料不足');
      return;
    }
    const price = coins(hero.upgradeCondition?.currencyCost ?? 0);
    if (MatNotEnoughUtil.tryShowMatWayNotEnough(price)) return;
    heroService().reqStarUpgrade(hero.gId, (result) => {
      if (result === 0)
        PopupModuleMgr.me.showAnnouncement(ModuleId.HeroStarUpSucc, heroService().getHeroInfoById(hero.gId)!);
    });
  }
}
export const HeroStarUpgradeModule = screenModule(HeroStarUpgradeCntlr, [
  ['HeroService', 'ME_MATERIAL_UPDATE', 'refreshView'],
  ['HeroService', 'UP_HERO_DATA_UPDATE', 'refreshView'],
  ['MoneyService', 'ME_MATERIAL_UPDATE', 'refreshView'],
  ['BuffItemService', 'BUFF_ITEM_INFO_CHANGE', 'refreshView'],
]);
