// One hero closely: strength, what its stars bring, and the next star.

import { ModuleId } from '../../../data/features';
import { HeroData } from '../../../data/heroData';
import { coins } from '../../../data/items';
import { SkillData } from '../../../data/levelData';
import { Attr } from '../../../data/props';
import { partsOf } from '../../../data/tables';
import { CC_HeroComp2 } from '../../comp/common/heroes';
import { CC_CostComp } from '../../comp/common/money';
import { type AttrRecord, CC_AttrNum3, AttrNum3Icon as Icon } from '../../comp/common/panels';
import { CC_PowerNum, CC_Star, CC_StarHero, heroStars } from '../../comp/common/stars';
import { CompCntlr, withCntlr } from '../../comp/compCntlr';
import { HeroFigure } from '../../comp/heroFigure';
import { PopupCntlr } from '../../comp/popup';
import { recordList } from '../../comp/recordList';
import { screenModule } from '../../framework/screenModule';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import { heroService } from '../../services/hero/heroService';
import { HeroStarUpgradeBinder, HeroStarUpgradeMain, UpgradeCostComp } from '../../ui/HeroStarUpgrade';
import { CL_ListComp } from '../../utils/clListComp';
import { haveOf } from '../../utils/counts';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { MatNotEnoughUtil, showPayable } from '../../utils/matNotEnough';
import { tip } from '../../utils/tips';
import type { Hero } from './team';

/** What raises a hero: others than the player's own don't need it. */
const FOOT = 130;
/** Place of what has another button at its left. */
const BESIDE = 314;

/** A row of the list of attributes. */
export const attribute = (
  attrIcon: number,
  attrName: string,
  currValue: number | string,
  nextAdd = 0,
): AttrRecord => ({ attrIcon, attrName, currValue: currValue as number, nextAdd, bright: true });

const ON_DARK = { enough: '#ffffff', short: '#ff9a84' };

class PiecesCntlr extends CompCntlr<UpgradeCostComp, Hero['upgradeCondition']> {
  protected override onRefresh(): void {
    if (!this._data) return;
    const { heroPiece, needPiece, materialId } = this._data;
    this._ui.loader_icon.url = heroService().getMiddleViewPath(materialId);
    this._ui.txt_num.text = haveOf(heroPiece, needPiece, ON_DARK);
  }
}
export class M_UpgradeCostComp extends withCntlr(UpgradeCostComp, PiecesCntlr) {}

interface SkillOfStar {
  star: number;
  text: string;
}
const skillsOf = (hero: Hero): SkillOfStar[] =>
  partsOf(hero.basicCfg?.skillId).flatMap((entry) => {
    const [star, id] = entry.split(':').map(Number);
    const text = SkillData.getSkillCfg(id)?.describe;
    return text ? { star, text } : [];
  });

export class HeroStarUpgradeCntlr extends PopupCntlr<HeroStarUpgradeMain, Hero> {
  private _team: Hero[] = [];
  private _attributes!: CL_ListComp<AttrRecord>;
  private _skills!: CL_ListComp<SkillOfStar>;
  private _figure!: HeroFigure;

  constructor() {
    super(HeroStarUpgradeMain, { binder: HeroStarUpgradeBinder, logic: [M_UpgradeCostComp], inLayer: true });
  }
  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this.panel.bannerUrl = ImagePathUtils.getFGuiBg('hero', 'YingXiongXiangQingbj');
    this._figure = new HeroFigure(ui.gp_hero, 1);
    this._attributes = recordList(ui.list_attr, CC_AttrNum3);
    this._skills = new CL_ListComp(ui.list_skill, [], this, ({ star, text }: SkillOfStar, cell) =>
      CC_HeroComp2.of(cell).updateInfo(star, text, this.hero.starCur >= star),
    );
    ui.btn_l.onClick(() => this.turn(-1));
    ui.btn_r.onClick(() => this.turn(1));
    ui.btn_star_up.onClick(this.onStarUp, this);
    ui.btn_up_role.onClick(() => {
      if (this.hero.inCurrBattle) tip('已上阵');
      else this.openModule(ModuleId.HeroFormation, this.hero);
    });
  }
  protected override onShow(): void {
    this.refreshView();
  }
  protected override onHide(): void {
    this._figure?.clear();
  }

  /** The player's own record lives on; others are shown as they were handed over. */
  private get hero(): Hero {
    return heroService().getHeroInfoById(this._data.gId) ?? this._data;
  }
  /** Of another player, who sent the values along. */
  private get foreign(): Hero | null {
    return this._data.propValue.length > 0 ? this._data : null;
  }
  private get place(): number {
    return this._team.findIndex(({ gId }) => gId === this.hero.gId);
  }
  private turn(by: number): void {
    this._data = this._team[this.place + by] ?? this._data;
    this.refreshView();
  }

  refreshView(): void {
    const { ui, hero, foreign } = this;
    const { quality, career, starCur: star } = hero;
    this._team = heroService().currSelectTeamFormationHeroList;
    ui.ctrl.selectedIndex = hero.gId > 0 ? 0 : 1;
    ui.height = ui.sourceHeight - (hero.gId > 0 ? 0 : FOOT);
    ui.lb_name.text = hero.material.name;
    ui.btn_up_role.visible = !hero.inCurrBattle;
    // What stands alone stands in the middle.
    for (const part of [ui.btn_star_up, ui.gp_is_max])
      part.x = hero.inCurrBattle ? (ui.width - part.width) / 2 : BESIDE;
    CC_PowerNum.of(ui.comp_power).refresh(foreign?.force ?? hero.power);
    ui.img_job.url = ImagePathUtils.getJobImg(career);
    ui.img_banner.url = ImagePathUtils.getBannercImg(quality);
    ui.img_quality.url = ImagePathUtils.getHeroQualityIcon(quality);
    CC_Star.of(ui.star).refresh({ curr: star, max: 5 });
    CC_StarHero.of(ui.star_new).refresh(heroStars(star, quality));
    this._figure.showAvatar(hero.avatarPath);
    this._attributes.refresh(this.attributesOf(hero));
    this.showNextStar(hero);
    this._skills.refresh(skillsOf(hero));
    ui.list_skill.scrollPane?.scrollTop();
    ui.btn_l.visible = this.place > 0;
    ui.btn_r.visible = this.place >= 0 && this.place < this._team.length - 1;
  }
  private showNextStar(hero: Hero): void {
    const { ui } = this;
    const top = hero.starCur >= HeroData.getHeroMaxStarNum(hero.quality);
    ui.gp_is_max.visible = top && hero.gId > 0;
    ui.btn_star_up.visible = ui.comp_cost.visible = ui.comp_gold.visible = !top;
    CC_CostComp.of(ui.comp_gold).setCost(coins(hero.upgradeCondition?.currencyCost ?? 0));
    M_UpgradeCostComp.of(ui.comp_cost).refresh(hero.upgradeCondition);
    showPayable(ui.btn_star_up, hero.gId > 0 && hero.canPayStar);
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
      attribute(Icon.ATK, '攻击', value(Attr.atk), more(Attr.atk)),
      attribute(Icon.HP, '生命', value(Attr.hp), more(Attr.hp)),
      attribute(Icon.LEVEL, '当前等级', (foreign ?? hero).level),
      attribute(Icon.GAP_TIME, '出兵时间', `${hero.dispatchTime}S`),
    ];
  }

  private onStarUp(): void {
    const { hero } = this;
    if (!hero.canUpgrade) {
      tip('升星材料不足');
      return;
    }
    const price = coins(hero.upgradeCondition?.currencyCost ?? 0);
    if (MatNotEnoughUtil.tryShowMatWayNotEnough(price)) return;
    heroService().reqStarUpgrade(hero.gId, (result) => {
      if (result === 0)
        PopupModuleMgr.me.celebrate(ModuleId.HeroStarUpSucc, heroService().getHeroInfoById(hero.gId));
    });
  }
}
export const HeroStarUpgradeModule = screenModule(HeroStarUpgradeCntlr, [
  ['HeroService', 'ME_MATERIAL_UPDATE', 'refreshView'],
  ['HeroService', 'UP_HERO_DATA_UPDATE', 'refreshView'],
  ['MoneyService', 'ME_MATERIAL_UPDATE', 'refreshView'],
]);
