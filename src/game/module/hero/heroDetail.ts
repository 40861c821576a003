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
import type { AttrMap } from '../../utils/formulaRoleUtils';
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
/** True for the player's own heroes until they have all stars. */
const hasNextStar = (hero: Hero): boolean =>
  isOwnHero(hero) && hero.starCur < HeroData.getHeroMaxStarNum(hero.quality);

/** True for heroes of other players, whose power and attributes come from the server. */
const hasSentStrength = (hero: Hero): boolean => hero.propValue.length > 0;
const getPower = (hero: Hero): number => (hasSentStrength(hero) ? hero.force : hero.power);
const getAttributes = (hero: Hero): AttrMap =>
  hasSentStrength(hero)
    ? Object.fromEntries(hero.propValue.map(({ propId, propValue }) => [propId, propValue]))
    : hero.attrMap;
/** Creates the rows with attributes. Only the player's own heroes show what the next star adds. */
function createAttributeRows(hero: Hero): AttrRecord[] {
  const values = getAttributes(hero);
  const nextStar = { star: hero.starCur + 1, gId: hero.gId };
  const nextValues = hasNextStar(hero) ? heroService().previewHero(hero.heroID, nextStar)!.attrMap : values;
  const createRow = (icon: number, name: string, id: number): AttrRecord => {
    const value = Math.floor(values[id] ?? 0);
    return createAttributeRow(icon, name, value, Math.floor(nextValues[id] ?? 0) - value);
  };
  return [
    createRow(Icon.ATK, '攻击', Attr.atk),
    createRow(Icon.HP, '生命', Attr.hp),
    createAttributeRow(Icon.LEVEL, '当前等级', hero.level),
    createAttributeRow(Icon.GAP_TIME, '出兵时间', `${hero.dispatchTime}S`),
  ];
}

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

  refreshView(): void {
    const { ui, hero } = this;
    const { quality, starCur: star, inCurrBattle: isInTeam } = hero;
    this.showHeader(getPower(hero));
    ui.ctrl.selectedState = isOwnHero(hero) ? 'own' : 'other';
    ui.height = isOwnHero(hero) ? ui.designHeight : ui.designHeight - FOOTER_HEIGHT;
    ui.btn_up_role.visible = !isInTeam;
    // Centres the button if it is the only one.
    for (const button of [ui.btn_star_up, ui.gp_is_max])
      button.x = isInTeam ? (ui.width - button.width) / 2 : SECOND_BUTTON_X;
    ui.img_quality.url = ImagePathUtils.getHeroQualityIcon(quality);
    CC_Star.of(ui.star).refresh({ curr: star, max: STARS_PER_ROW });
    CC_StarHero.of(ui.star_new).refresh(createHeroStars(star, quality));
    this._attributeList.refresh(createAttributeRows(hero));
    this.showNextStar(hero);
  }
  /** Shows the button and the costs for the next star, or that the hero has all stars. */
  private showNextStar(hero: Hero): void {
    const { ui } = this;
    for (const element of [ui.btn_star_up, ui.comp_cost, ui.comp_gold]) element.visible = hasNextStar(hero);
    ui.gp_is_max.visible = isOwnHero(hero) && !hasNextStar(hero);
    CC_CostComp.of(ui.comp_gold).setCost(toGoldCost(hero.upgradeCondition?.currencyCost ?? 0));
    M_UpgradeCostComp.of(ui.comp_cost).refresh(hero.upgradeCondition);
    setButtonAvailable(ui.btn_star_up, isOwnHero(hero) && hero.canAffordStar);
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
