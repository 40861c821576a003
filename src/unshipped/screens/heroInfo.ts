// For a dialog about one hero with the cost of its next level. Registered in `unshippedScreens.ts`.

import { FeatureId } from '../../data/features';
import { HeroData } from '../../data/heroData';
import { TRAINING_BOOK_OFFSET, toGoldCost } from '../../data/items';
import { MaterialType } from '../../data/materialType';
import { heroGrade, qualityNames } from '../../data/qualities';
import { CC_CostComp } from '../../game/comp/common/amounts';
import { CC_HeroComp0 } from '../../game/comp/common/heroes';
import { CC_StarHero, createHeroStars } from '../../game/comp/common/stars';
import { getNumberedChildren } from '../../game/comp/componentCntlr';
import { playBurst } from '../../game/comp/glowEffects';
import { HeroPopupCntlr } from '../../game/module/hero/heroPopup';
import type { Hero } from '../../game/module/hero/team';
import { screenModule } from '../../game/registry/screenModule';
import { heroService } from '../../game/services/hero/heroService';
import { HeroInfoBinder, HeroInfoMain } from '../../game/ui/HeroInfo';
import { NO_BADGE, setButtonAvailable } from '../../game/utils/buttonState';
import { MatNotEnoughUtil } from '../../game/utils/costs';
import { getMediumIcon } from '../../game/utils/materials';
import { showToast } from '../../game/utils/toasts';

const ROW_COUNT = 4;
/** Height of the footer with the upgrades, which is hidden for heroes of other players. */
const FOOTER_HEIGHT = 214;

/** Returns the cost of the next level: gold, and books of the hero's career. */
function levelCost({ level, career }: Hero): [gold: string, books: string] {
  const { cost1: bookCount = 0, cost2: goldCount = 0 } = HeroData.getHeroLevelSetting(level) ?? {};
  // The IDs of the books are in the order of the careers.
  return [toGoldCost(goldCount), `${MaterialType.ITEM}:${TRAINING_BOOK_OFFSET + career}:${bookCount}`];
}
/** Returns how many levels the next quality adds. Negative for the highest quality, which has no next one. */
const getExtraLevels = ({ quality, career, starMaxLevel }: Hero): number =>
  (HeroData.getStarUpAttrCfgByQuality(quality + 1, career)?.heroLvMax ?? 0) - starMaxLevel;

/** The dialog in which a hero gains levels. */
export class HeroInfoCntlr extends HeroPopupCntlr<HeroInfoMain> {
  constructor() {
    super(HeroInfoMain, { binder: HeroInfoBinder, ignoresTapsInOtherLayers: true });
  }
  protected get skillList(): HeroInfoMain['gp_list'] {
    return this.ui.gp_list;
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    const onLevelUp = (result: number): void => {
      if (result === 0) showToast('升级成功');
    };
    ui.btn_lv_up.onClick(() => this.payAndSend((gId) => heroService().levelUp(gId, onLevelUp)));
    ui.btn_one_key_lv_up.onClick(() => this.payAndSend((gId) => heroService().levelUpOneKey(gId, onLevelUp)));
    ui.btn_rebirth.onClick(() => {
      const { starCur, level } = this.hero;
      if (starCur < 1 && level === 1) showToast('该英雄无需重生');
      else this.openModule(FeatureId.HeroRebirth, this.hero);
    });
  }
  /** Sends a request if the player can pay for the next level, or shows what is missing. */
  private payAndSend(send: (gId: number) => void): void {
    const isMaterialMissing = MatNotEnoughUtil.tryShowMatWayNotEnough(levelCost(this.hero).join('#'));
    if (!isMaterialMissing) send(this.hero.gId);
  }

  refreshView(): void {
    const { ui, hero } = this;
    const { level, quality, hp, atk, dispatchTime, isSpecial, starCur } = hero;
    const soldierCount = hero.basicCfg?.dispatchNum ?? 0;
    this.showHeader(hero.power);
    ui.lb_lv.text = `Lv${level}`;
    ui.img_s.visible = isSpecial;
    CC_StarHero.of(ui.star).refresh(createHeroStars(starCur, quality));
    const texts = [`生命：${hp}`, `攻击：${atk}`, `出兵数量：${soldierCount}`, `出兵时间：${dispatchTime}S`];
    for (const [i, child] of getNumberedChildren(ui, 'comp_info', ROW_COUNT).entries())
      CC_HeroComp0.of(child).refresh(texts[i]);
    for (const [i, child] of getNumberedChildren(ui, 'img_soldier', ROW_COUNT).entries()) {
      child.visible = i < soldierCount;
      child.url = getMediumIcon(hero);
    }
    this.showNextLevel(hero);
  }
  private showNextLevel(hero: Hero): void {
    const { ui } = this;
    const extraLevels = getExtraLevels(hero);
    // Only the player's own heroes have an ID above 0.
    ui.height = ui.designHeight - (hero.gId > 0 ? 0 : FOOTER_HEIGHT);
    if (hero.gId <= 0) ui.ctrl.selectedState = 'other';
    else if (!hero.isMaxLevel) ui.ctrl.selectedState = 'upgradable';
    else ui.ctrl.selectedState = extraLevels > 0 ? 'needsQuality' : 'maxLevel';
    const { quality, subgrade } = heroGrade(hero.quality + 1);
    const name = `${qualityNames[quality] ?? ''}${subgrade > 0 ? `+${subgrade}` : ''}`;
    // Despite its name, the text is about the quality.
    ui.gp_need_star.text = `进阶到${name}品质后等级上限+${extraLevels}`;
    const [gold, books] = levelCost(hero);
    CC_CostComp.of(ui.sp_check).setCost(gold);
    CC_CostComp.of(ui.sp_check1).setCost(books);
    const canPay = MatNotEnoughUtil.checkMatEnough(`${gold}#${books}`);
    for (const button of [ui.btn_lv_up, ui.btn_one_key_lv_up]) setButtonAvailable(button, canPay, NO_BADGE);
  }
  PlayLvUpGradeEffect(): void {
    playBurst(this.ui.gp_hero, heroGrade(this.hero.quality).quality, () => {});
  }
}
export const HeroInfoModule = screenModule(HeroInfoCntlr, [
  ['HeroService', 'ME_MATERIAL_UPDATE', 'refreshView'],
  ['HeroService', 'UP_HERO_DATA_UPDATE', 'refreshView'],
  ['HeroService', 'UPGRADE_HERO', 'PlayLvUpGradeEffect'],
]);
