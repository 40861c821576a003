import { FeatureId } from '../../../data/features';
import { SkillData } from '../../../data/skillData';
import { splitList } from '../../../data/tables';
import type { UIComponent } from '../../../engine/ui/uiComponent';
import type { UIDynamicImage } from '../../../engine/ui/uiDynamicImage';
import type { UIList } from '../../../engine/ui/uiList';
import type { UIObject } from '../../../engine/ui/uiObject';
import type { UIShape } from '../../../engine/ui/uiShape';
import { CC_HeroComp2 } from '../../comp/common/heroes';
import { CC_PowerNum } from '../../comp/common/stars';
import { HeroCharacter, ORIGINAL_SIZE } from '../../comp/heroCharacter';
import { PopupCntlr } from '../../comp/popup';
import { createVirtualList } from '../../comp/virtualList';
import { heroService } from '../../services/hero/heroService';
import type { C_HeroComp2, C_PowerNum } from '../../ui/Common';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { showToast } from '../../utils/toasts';
import type { Hero } from './team';

interface StarSkill {
  star: number;
  text: string;
}
/** Reads the column `skillId`, which lists the skills as `star:id`. */
const getStarSkills = (hero: Hero): StarSkill[] =>
  splitList(hero.basicCfg?.skillId)
    .map((entry) => {
      const [star, id] = entry.split(':').map(Number);
      const skill = SkillData.getSkillCfg(id);
      return { star, text: skill ? SkillData.describe(skill) : '' };
    })
    .filter(({ text }) => text !== '');

/** Distance between the list and the edge of the box around it. */
const LIST_MARGIN = 10;
const HALF_ROW_HEIGHT = 18;
/**
 * Sets the height of a list so that the last row isn't cut to a thin strip: rows that nearly fit are shown
 * completely, others by half.
 */
function alignListEnd(list: UIList, maxHeight: number): void {
  list.height = maxHeight;
  const clippedRow = list.children.find(({ y, height }) => y < maxHeight && y + height > maxHeight);
  if (!clippedRow) return;
  const bottom = clippedRow.y + clippedRow.height;
  list.height = bottom <= maxHeight + LIST_MARGIN ? bottom : clippedRow.y + HALF_ROW_HEIGHT;
}

interface HeroPopupScreen extends UIComponent {
  gp_hero: UIShape;
  img_banner: UIDynamicImage;
  img_job: UIDynamicImage;
  lb_name: UIObject;
  comp_power: C_PowerNum;
  btn_l: UIObject;
  btn_r: UIObject;
  /** Adds the hero to the team. */
  btn_up_role: UIObject;
}

/**
 * Base of the dialogs about one hero: its name, the skills granted by stars, and arrows to the rest of the
 * team.
 */
export abstract class HeroPopupCntlr<U extends HeroPopupScreen> extends PopupCntlr<U, Hero> {
  /** The selected team, through which the arrows navigate. */
  private _team: Hero[] = [];
  private _skills!: CL_ListComp<StarSkill>;
  private _maxListHeight = 0;
  private _character!: HeroCharacter;

  protected abstract get skillList(): UIList<C_HeroComp2>;
  abstract refreshView(): void;

  protected override fullScreenPanel(): boolean {
    return true;
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    this.panel.bannerUrl = ImagePathUtils.getFGuiBg('hero', 'YingXiongXiangQingbj');
    this._character = new HeroCharacter(ui.gp_hero, ORIGINAL_SIZE);
    this._maxListHeight = this.skillList.height;
    this._skills = createVirtualList(this.skillList, ({ star, text }: StarSkill, cell) =>
      CC_HeroComp2.of(cell).updateInfo(star, text, this.hero.starCur >= star),
    );
    ui.btn_l.onClick(() => this.navigate(-1));
    ui.btn_r.onClick(() => this.navigate(1));
    ui.btn_up_role.onClick(() => {
      const { inCurrBattle: isInTeam } = this.hero;
      if (isInTeam) showToast('已上阵');
      else this.openModule(FeatureId.HeroFormation, this.hero);
    });
  }
  protected override onShow(): void {
    this.refreshView();
  }
  protected override onHide(): void {
    this._character.clear();
  }

  /** The hero in its current state. `_data` is outdated after upgrades, but has the heroes of other players. */
  protected get hero(): Hero {
    return heroService().getHeroInfoById(this._data.gId) ?? this._data;
  }
  private get teamIndex(): number {
    return this._team.findIndex(({ gId }) => gId === this.hero.gId);
  }
  private navigate(offset: number): void {
    this._data = this._team[this.teamIndex + offset] ?? this._data;
    this.refreshView();
  }

  /** Shows what all these dialogs have in common, and updates the team for the arrows. */
  protected showHeader(power: number): void {
    const { ui, hero, skillList } = this;
    this._team = heroService().currSelectTeamFormationHeroList;
    ui.lb_name.text = hero.material.name;
    CC_PowerNum.of(ui.comp_power).refresh(power);
    ui.img_job.url = ImagePathUtils.getJobImg(hero.career);
    ui.img_banner.url = ImagePathUtils.getBannercImg(hero.quality);
    this._character.showAvatar(hero.avatarPath);
    this._skills.refresh(getStarSkills(hero));
    skillList.scrollPane?.scrollToTop();
    alignListEnd(skillList, this._maxListHeight);
    ui.btn_l.visible = this.teamIndex > 0;
    ui.btn_r.visible = this.teamIndex >= 0 && this.teamIndex < this._team.length - 1;
  }
}
