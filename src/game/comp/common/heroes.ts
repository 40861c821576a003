// Components that show heroes: cells, slots and cards.

import { careerNames, HeroCareer } from '../../../data/careers';
import { FeatureId } from '../../../data/features';
import { HeroData } from '../../../data/heroData';
import { SIZE_CHANGED } from '../../../engine/ui/uiObject';
import type { UserUniqueMaterial } from '../../../projectCore/services/materials';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { UserHeroMaterial } from '../../services/hero/userHeroMaterial';
import {
  C_HeroAvatarComp,
  C_HeroBox,
  C_HeroBox2,
  C_HeroComp0,
  C_HeroComp1,
  C_HeroComp2,
  C_HeroComp3,
  C_HeroTab,
  type C_Tab1,
} from '../../ui/Common';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { itemUrl } from '../../utils/itemUrl';
import { getMediumIcon } from '../../utils/materials';
import { ComponentCntlr, withCntlr } from '../componentCntlr';
import { HeroCharacter, ORIGINAL_SIZE } from '../heroCharacter';
import { createNonVirtualList } from '../virtualList';
import { CC_StarHero, createHeroStars, NO_STARS } from './stars';

type Hero = UserHeroMaterial;

/** A hero, or a hero card. */
type HeroCellContent = UserUniqueMaterial & Pick<Hero, 'quality' | 'job' | 'isSpecial' | 'level' | 'starCur'>;

/** Cell that shows a hero or a hero card. */
class HeroCellCntlr extends ComponentCntlr<C_HeroBox, HeroCellContent | null> {
  /** Whether the cell reacts to clicks. */
  hasClick = true;
  /** Required if the cell shows a hero card, because only heroes have a screen to open. */
  clickHandler: ((hero: HeroCellContent | null) => void) | null = null;

  protected override onInited(): void {
    this._ui.onClick(() => {
      if (!this.hasClick) return;
      if (this.clickHandler) this.clickHandler(this._data ?? null);
      else if (this._data instanceof UserHeroMaterial)
        GameModuleMgr.me.openModule(FeatureId.HeroStarUpgrade, this._data);
    });
    this.onRefresh();
  }
  protected override onRefresh(): void {
    const hero = this._data ?? null;
    const ui = this._ui;
    ui.loader_quality.url = ImagePathUtils.getHeroBoxQualityImg(hero?.quality ?? 1);
    ui.Img_dot.url = hero ? ImagePathUtils.getBannercImg(hero.quality) : '';
    ui.img_job.url = hero ? ImagePathUtils.getJobImg(hero.job) : '';
    ui.img_icon.url = hero ? getMediumIcon(hero) : '';
    ui.img_s.visible = hero?.isSpecial ?? false;
    ui.title.text = hero ? String(hero.level || 1) : '';
    if (!hero) ui.grayed = false; // Empty cells are never grayed.
    CC_StarHero.of(ui.star_hero).refresh(hero ? createHeroStars(hero.starCur, hero.quality) : NO_STARS);
  }

  // All below is unused so far, meant for grayed out heroes.
  set grayed(isGrayed: boolean) {
    this._ui.grayed = isGrayed;
  }
}
export class CC_HeroBox extends withCntlr(C_HeroBox, HeroCellCntlr) {}

export type HeroSlotState = C_HeroBox2['ctrl']['selectedState'];

/** Cell with the hero's name below, which can also be empty. For heroes, callers also set `curState`. */
class HeroSlotCntlr extends ComponentCntlr<C_HeroBox2, HeroCellContent | null> {
  clickHandler: ((slot: HeroSlotCntlr, hero: HeroCellContent | null) => void) | null = null;

  protected override onInited(): void {
    this._ui.img_mask.url = ImagePathUtils.getHeroBoxMaskImg();
    this._ui.onClick(() => this.clickHandler?.(this, this._data ?? null));
  }
  protected override onRefresh(): void {
    const hero = this._data;
    if (!hero) {
      this.curState = 'empty';
      return;
    }
    const box = CC_HeroBox.of(this._ui.sp_item);
    box.refresh(hero);
    box.hasClick = false;
    this._ui.lb_name.text = hero.materialName;
  }
  get curState(): HeroSlotState {
    return this._ui.ctrl.selectedState;
  }
  set curState(state: HeroSlotState) {
    this._ui.ctrl.selectedState = state;
  }
  set showRedComp(isVisible: boolean) {
    this._ui.comp_redPoint.visible = isVisible;
  }

  // All below is unused so far, meant for screens that read the index and the hero of a slot.
  index = -1;
  get id(): number {
    return this._data?.id ?? -1;
  }
  get gId(): number {
    return this._data?.gId ?? -1;
  }
}
export class CC_HeroBox2 extends withCntlr(C_HeroBox2, HeroSlotCntlr) {}

/** Card with the hero's animated character. */
class HeroAvatarCntlr<U extends C_HeroAvatarComp = C_HeroAvatarComp> extends ComponentCntlr<U, Hero | null> {
  clickHandler: ((card: U, hero: Hero | null) => void) | null = null;
  private _character!: HeroCharacter;

  protected override onInited(): void {
    this._character = new HeroCharacter(this._ui.gp_hero, ORIGINAL_SIZE);
    this._ui.verCtrl.selectedState = 'new';
    this._ui.onClick(() => {
      if (this.clickHandler) this.clickHandler(this._ui, this._data ?? null);
      else if (this._data) GameModuleMgr.me.openModule(FeatureId.HeroStarUpgrade, this._data);
    });
    this.onRefresh();
  }
  protected override onRefresh(): void {
    const hero = this._data ?? null;
    const ui = this._ui;
    ui.img_banner.url = hero ? ImagePathUtils.getBannerImg(hero.quality) : '';
    ui.img_job.url = hero ? ImagePathUtils.getJobImg(hero.career) : '';
    ui.lb_lv.text = hero ? `${hero.level}级` : '';
    ui.img_s.visible = hero?.isSpecial ?? false;
    CC_StarHero.of(ui.comp_star).refresh(hero ? createHeroStars(hero.starCur, hero.quality) : NO_STARS);
    this._character.showAvatar(hero?.avatarPath ?? '');
  }
  protected override onDispose(): void {
    this._character?.clear();
  }
}
export class CC_HeroAvatarComp extends withCntlr(C_HeroAvatarComp, HeroAvatarCntlr<C_HeroAvatarComp>) {}

class HeroTextCntlr extends ComponentCntlr<C_HeroComp0, string> {
  protected override onRefresh(): void {
    this._ui.lb.text = this._data;
  }
}
export class CC_HeroComp0 extends withCntlr(C_HeroComp0, HeroTextCntlr) {}

/** Space above and below the text of a talent, together. */
const ROW_PADDING_PX = 10;

/** Row whose height follows its text (`lb_telent`). The text changes its size when its font has loaded. */
abstract class TalentRowCntlr<U extends C_HeroComp1 | C_HeroComp2> extends ComponentCntlr<U> {
  protected override onInited(): void {
    this._ui.lb_telent.on(SIZE_CHANGED, this.fitHeight, this);
  }
  protected fitHeight(): void {
    this._ui.height = Math.max(this._ui.designHeight, this._ui.lb_telent.height + ROW_PADDING_PX);
  }
}

/** Talent that a hero gains at a number of stars. */
class StarTalentCntlr extends TalentRowCntlr<C_HeroComp2> {
  updateInfo(star: number, text: string, isReached: boolean): void {
    const ui = this._ui;
    ui.ctrl.selectedState = isReached ? 'reached' : 'locked';
    ui.lb_telent.text = text;
    ui.img_star.url = itemUrl(`Common/${HeroData.getHeroStarNewUIUrl(star)}`);
    this.fitHeight();
  }
}
export class CC_HeroComp2 extends withCntlr(C_HeroComp2, StarTalentCntlr) {}

/** Careers by tab. The value of a career is the index of its tab. Tab 0 shows all heroes. */
const CAREER_IDS = Object.values(HeroCareer);

/** Tabs that filter heroes by career. */
class HeroTabCntlr extends ComponentCntlr<C_HeroTab> {
  /** Called when the player selects a tab. */
  cb: ((career: number) => void) | null = null;
  private readonly _badges = new Set<number>();
  private _tabList!: CL_ListComp<number>;

  protected override onInited(): void {
    this._tabList = createNonVirtualList<number, C_Tab1>(this._ui.tab, (career, tab) => {
      tab.icon = ImagePathUtils.getJobImg(career);
      tab.title = careerNames[career];
      tab.selectedIcon = ImagePathUtils.getJobsImg(career);
      tab.comp_redPoint.visible = this._badges.has(career);
    })
      .refresh([...CAREER_IDS])
      .onClick((career) => this.cb?.(career));
  }
  set selectCareer(career: number) {
    this._tabList.selected(career);
  }
  get selectCareer(): number {
    return this._tabList.selectedIndex;
  }
  setCareerRed(career: number, isVisible: boolean): void {
    if (isVisible) this._badges.add(career);
    else this._badges.delete(career);
  }
  protected override onRefresh(): void {
    this._tabList.refresh();
  }
  protected override onDispose(): void {
    this.cb = null;
    this._tabList.dispose();
  }
}
export class CC_HeroTab extends withCntlr(C_HeroTab, HeroTabCntlr) {}

// All below is unused so far, meant for talents of a quality, and for slots that can be locked and selected.

const MIN_IMAGE_HEIGHT_PX = 31;
const IMAGE_PADDING_PX = 5;

/** Talent that a hero gains at a quality. */
class TalentCntlr extends TalentRowCntlr<C_HeroComp1> {
  /** `dot` is the number of the image in front of the text. */
  updateInfo(dot: number, text: string, isLocked: boolean): void {
    const ui = this._ui;
    ui.ctrl.selectedState = isLocked ? 'locked' : 'reached';
    ui.img_dot.url = itemUrl(`Common/dot_${dot}`);
    ui.lb_telent.text = text;
    this.fitHeight();
  }
  protected override fitHeight(): void {
    super.fitHeight();
    const { img_1, img_2, lb_telent } = this._ui;
    img_1.height = img_2.height = Math.max(MIN_IMAGE_HEIGHT_PX, lb_telent.height + IMAGE_PADDING_PX);
  }
}
export class CC_HeroComp1 extends withCntlr(C_HeroComp1, TalentCntlr) {}

/** Slot of a team, which can be empty, locked or selected. */
class FormationSlotCntlr extends ComponentCntlr<C_HeroComp3, Hero | null> {
  clickHandler: ((hero: Hero | null) => void) | null = null;
  private _isLocked = false;
  private _isSelected = false;

  protected override onInited(): void {
    this._ui.onClick(() => {
      if (!this._isLocked) this.clickHandler?.(this._data ?? null);
    });
    this.onRefresh();
  }
  set lock(isLocked: boolean) {
    this._isLocked = isLocked;
    this.onRefresh();
  }
  set selected(isSelected: boolean) {
    this._isSelected = isSelected;
    this.onRefresh();
  }
  get selected(): boolean {
    return this._isSelected;
  }
  protected override onRefresh(): void {
    const hero = this._data ?? null;
    const ui = this._ui;
    ui.imgLock.visible = this._isLocked;
    ui.imgAdd.visible = ui.imgRed.visible = !this._isLocked && !hero;
    ui.compHB.visible = !this._isLocked && Boolean(hero);
    ui.imgMask.visible = ui.imgSelected.visible = Boolean(hero) && this._isSelected;
    if (ui.compHB.visible) CC_HeroBox.of(ui.compHB).refresh(hero);
  }
}
export class CC_HeroComp3 extends withCntlr(C_HeroComp3, FormationSlotCntlr) {}
