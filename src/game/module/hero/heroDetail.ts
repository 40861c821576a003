import { FeatureId } from '../../../data/features';
import { HeroData } from '../../../data/heroData';
import { toGoldCost } from '../../../data/items';
import { Attr } from '../../../data/props';
import { CC_CostComp } from '../../comp/common/amounts';
import { type AttrRecord, CC_AttrNum3, AttrNum3Icon as Icon } from '../../comp/common/panels';
import { CC_Star, CC_StarHero, createHeroStars } from '../../comp/common/stars';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { createVirtualList } from '../../comp/virtualList';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { heroService } from '../../services/hero/heroService';
import { HeroStarUpgradeBinder, HeroStarUpgradeMain, UpgradeCostComp } from '../../ui/HeroStarUpgrade';
import { setButtonAvailable } from '../../utils/buttonState';
import type { CL_ListComp } from '../../utils/clListComp';
import { MatNotEnoughUtil } from '../../utils/costs';
import { formatOwnedCount } from '../../utils/counts';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showToast } from '../../utils/toasts';
import { HeroPopupCntlr } from './heroPopup';
import type { Hero } from './team';

/** Height of the footer with the upgrade, which is hidden for heroes of other players. */
const FOOTER_HEIGHT = 130;
/** Position of a button to the right of another one. */
const SECOND_BUTTON_X = 314;

/** Length of the star row. Further stars fill it again, with another icon. */
const STARS_PER_ROW = 5;

/** Creates a row for the list of attributes. The value can also be a text, such as a duration with its unit. */
export const createAttributeRow = (
  attrIcon: number,
  attrName: string,
  currValue: number | string,
  nextAdd = 0,
): AttrRecord => ({ attrIcon, attrName, currValue, nextAdd, bright: true });

/** Colours of the number of hero pieces, depending on whether the player has enough. */
const COLORS_ON_DARK = { enoughColor: '#ffffff', insufficientColor: '#ff9a84' };

/** Heroes of other players, and previews, have the ID -1. */
const isOwnHero = (hero: Hero): boolean => hero.gId > 0;

/** Number of hero pieces for the next star, as "owned/required". */
class PiecesCntlr extends ComponentCntlr<UpgradeCostComp, Hero['upgradeCondition']> {
  protected override onRefresh(): void {
    if (!this._data) return;
    const { heroPiece, needPiece, materialId } = this._data;
    this._ui.loader_icon.url = heroService().getMiddleViewPath(materialId);
    this._ui.txt_num.text = formatOwnedCount(heroPiece, needPiece, COLORS_ON_DARK);
  }
}
export class M_UpgradeCostComp extends withCntlr(UpgradeCostComp, PiecesCntlr) {}

/** The dialog about one hero: attributes, skills granted by stars, and the next star. */
export class HeroStarUpgradeCntlr extends HeroPopupCntlr<HeroStarUpgradeMain> {
  private _attributeList!: CL_ListComp<AttrRecord>;

  constructor() {
    super(HeroStarUpgradeMain, {
      binder: HeroStarUpgradeBinder,
      logic: [M_UpgradeCostComp],
      ignoresTapsInOtherLayers: true,
    });
  }
  protected get skillList(): HeroStarUpgradeMain['list_skill'] {
    return this.ui.list_skill;
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    this._attributeList = createVirtualList(this.ui.list_attr, CC_AttrNum3);
    this.ui.btn_star_up.onClick(this.onStarUp, this);
  }

  /** The hero if it belongs to another player, with the attributes (`propValue`) that the server has sent. */
  private get otherPlayersHero(): Hero | null {
    return this._data.propValue.length > 0 ? this._data : null;
  }

  refreshView(): void {
    const { ui, hero, otherPlayersHero } = this;
    const { quality, starCur: star } = hero;
    this.showHeader(otherPlayersHero?.force ?? hero.power);
    ui.ctrl.selectedState = isOwnHero(hero) ? 'own' : 'other';
    ui.height = isOwnHero(hero) ? ui.designHeight : ui.designHeight - FOOTER_HEIGHT;
    ui.btn_up_role.visible = !hero.inCurrBattle;
    // Centres the button if it is the only one.
    for (const button of [ui.btn_star_up, ui.gp_is_max])
      button.x = hero.inCurrBattle ? (ui.width - button.width) / 2 : SECOND_BUTTON_X;
    ui.img_quality.url = ImagePathUtils.getHeroQualityIcon(quality);
    CC_Star.of(ui.star).refresh({ curr: star, max: STARS_PER_ROW });
    CC_StarHero.of(ui.star_new).refresh(createHeroStars(star, quality));
    this._attributeList.refresh(this.attributesOf(hero));
    this.showNextStar(hero);
  }
  private showNextStar(hero: Hero): void {
    const { ui } = this;
    const isMaxStar = hero.starCur >= HeroData.getHeroMaxStarNum(hero.quality);
    ui.gp_is_max.visible = isMaxStar && isOwnHero(hero);
    // For heroes of other players, the layout hides these three.
    ui.btn_star_up.visible = ui.comp_cost.visible = ui.comp_gold.visible = !isMaxStar;
    CC_CostComp.of(ui.comp_gold).setCost(toGoldCost(hero.upgradeCondition?.currencyCost ?? 0));
    M_UpgradeCostComp.of(ui.comp_cost).refresh(hero.upgradeCondition);
    setButtonAvailable(ui.btn_star_up, isOwnHero(hero) && hero.canAffordStar);
  }
  private attributesOf(hero: Hero): AttrRecord[] {
    const { otherPlayersHero } = this;
    const currentValues: Record<number, number> = otherPlayersHero
      ? Object.fromEntries(otherPlayersHero.propValue.map(({ propId, propValue }) => [propId, propValue]))
      : hero.attrMap;
    // Only the player's own heroes show what the next star adds.
    const hasNextStar = isOwnHero(hero) && hero.starCur < HeroData.getHeroMaxStarNum(hero.quality);
    const nextValues = hasNextStar
      ? heroService().previewHero(hero.heroID, { star: hero.starCur + 1, gId: hero.gId })?.attrMap
      : null;
    const currentValue = (id: number): number => Math.floor(currentValues[id] ?? 0);
    const getIncrease = (id: number): number =>
      nextValues ? Math.floor(nextValues[id] ?? 0) - currentValue(id) : 0;
    return [
      createAttributeRow(Icon.ATK, '攻击', currentValue(Attr.atk), getIncrease(Attr.atk)),
      createAttributeRow(Icon.HP, '生命', currentValue(Attr.hp), getIncrease(Attr.hp)),
      createAttributeRow(Icon.LEVEL, '当前等级', (otherPlayersHero ?? hero).level),
      createAttributeRow(Icon.GAP_TIME, '出兵时间', `${hero.dispatchTime}S`),
    ];
  }

  private onStarUp(): void {
    const { hero } = this;
    // Only checks the hero pieces. The gold is checked below.
    if (!hero.canUpgrade) {
      showToast('升星材料不足');
      return;
    }
    const price = toGoldCost(hero.upgradeCondition?.currencyCost ?? 0);
    const isGoldMissing = MatNotEnoughUtil.tryShowMatWayNotEnough(price);
    if (isGoldMissing) return;
    heroService().reqStarUpgrade(hero.gId, (result) => {
      if (result === 0)
        PopupModuleMgr.me.showAnnouncement(
          FeatureId.HeroStarUpSucc,
          heroService().getHeroInfoById(hero.gId)!,
        );
    });
  }
}
export const HeroStarUpgradeModule = screenModule(HeroStarUpgradeCntlr, [
  ['HeroService', 'ME_MATERIAL_UPDATE', 'refreshView'],
  ['HeroService', 'UP_HERO_DATA_UPDATE', 'refreshView'],
  ['MoneyService', 'ME_MATERIAL_UPDATE', 'refreshView'],
  ['BuffItemService', 'BUFF_ITEM_INFO_CHANGE', 'refreshView'],
]);
