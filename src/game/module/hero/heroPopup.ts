// What all screens about one hero have in common: who it is, what its stars bring, and the ways to the others of the
// team.

import { ModuleId } from '../../../data/features';
import { SkillData } from '../../../data/levelData';
import { splitList } from '../../../data/tables';
import type { UIComponent } from '../../../engine/ui/uiComponent';
import type { UIGraph } from '../../../engine/ui/uiGraph';
import type { UIList } from '../../../engine/ui/uiList';
import type { UILoader } from '../../../engine/ui/uiLoader';
import type { UIObject } from '../../../engine/ui/uiObject';
import { CC_HeroComp2 } from '../../comp/common/heroes';
import { CC_PowerNum } from '../../comp/common/stars';
import { HeroFigure } from '../../comp/heroFigure';
import { PopupCntlr } from '../../comp/popup';
import { heroService } from '../../services/hero/heroService';
import type { C_HeroComp2, C_PowerNum } from '../../ui/Common';
import { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showTip } from '../../utils/tips';
import type { Hero } from './team';

interface SkillOfStar {
  star: number;
  text: string;
}
const skillsOf = (hero: Hero): SkillOfStar[] =>
  splitList(hero.basicCfg?.skillId).flatMap((entry) => {
    const [star, id] = entry.split(':').map(Number);
    const skill = SkillData.getSkillCfg(id);
    const text = skill && SkillData.describe(skill);
    return text ? { star, text } : [];
  });

/** Distance between the list and the edge of the box in which it lies. */
const EDGE = 10;
const HALF_ROW = 18;
/**
 * Ends a list so that its last row looks right: one that nearly fits is shown whole, any other by half. A thin strip
 * would look like a fault.
 */
function alignListEnd(list: UIList, room: number): void {
  list.height = room;
  const last = list.children.find(({ y, height }) => y < room && y + height > room);
  if (!last) return;
  const end = last.y + last.height;
  list.height = end <= room + EDGE ? end : last.y + HALF_ROW;
}

interface HeroPopupScreen extends UIComponent {
  gp_hero: UIGraph;
  img_banner: UILoader;
  img_job: UILoader;
  lb_name: UIObject;
  comp_power: C_PowerNum;
  btn_l: UIObject;
  btn_r: UIObject;
  btn_up_role: UIObject;
}

export abstract class HeroPopupCntlr<U extends HeroPopupScreen> extends PopupCntlr<U, Hero> {
  private _team: Hero[] = [];
  private _skills!: CL_ListComp<SkillOfStar>;
  private _skillRoom = 0;
  private _figure!: HeroFigure;

  protected abstract get skillList(): UIList<C_HeroComp2>;
  abstract refreshView(): void;

  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this.panel.bannerUrl = ImagePathUtils.getFGuiBg('hero', 'YingXiongXiangQingbj');
    this._figure = new HeroFigure(ui.gp_hero, 1);
    this._skillRoom = this.skillList.height;
    this._skills = new CL_ListComp(this.skillList, [], this, ({ star, text }: SkillOfStar, cell) =>
      CC_HeroComp2.of(cell).updateInfo(star, text, this.hero.starCur >= star),
    ).keyedBy(({ star }) => star);
    ui.btn_l.onClick(() => this.turn(-1));
    ui.btn_r.onClick(() => this.turn(1));
    ui.btn_up_role.onClick(() => {
      if (this.hero.inCurrBattle) showTip('已上阵');
      else this.openModule(ModuleId.HeroFormation, this.hero);
    });
  }
  protected override onShow(): void {
    this.refreshView();
  }
  protected override onHide(): void {
    this._figure?.clear();
  }

  /** The player's own hero as it is now. Heroes of others are shown as they were when the screen opened. */
  protected get hero(): Hero {
    return heroService().getHeroInfoById(this._data.gId) ?? this._data;
  }
  private get place(): number {
    return this._team.findIndex(({ gId }) => gId === this.hero.gId);
  }
  private turn(by: number): void {
    this._data = this._team[this.place + by] ?? this._data;
    this.refreshView();
  }

  protected showHeader(power: number): void {
    const { ui, hero, skillList } = this;
    this._team = heroService().currSelectTeamFormationHeroList;
    ui.lb_name.text = hero.material.name;
    CC_PowerNum.of(ui.comp_power).refresh(power);
    ui.img_job.url = ImagePathUtils.getJobImg(hero.career);
    ui.img_banner.url = ImagePathUtils.getBannercImg(hero.quality);
    this._figure.showAvatar(hero.avatarPath);
    this._skills.refresh(skillsOf(hero));
    skillList.scrollPane?.scrollTop();
    alignListEnd(skillList, this._skillRoom);
    ui.btn_l.visible = this.place > 0;
    ui.btn_r.visible = this.place >= 0 && this.place < this._team.length - 1;
  }
}
