// Hero cards of the team screen: in a team slot, in the list, and while dragged.

import { sameFormationCareerNum } from '../../../data/careers';
import { HeroData } from '../../../data/heroData';
import type { StateController } from '../../../engine/ui/stateController';
import { REPEAT_FOREVER, type Transition } from '../../../engine/ui/transition';
import type { UIObject } from '../../../engine/ui/uiObject';
import type { GameComponent } from '../../../projectCore/ui/gameComponent';
import { CC_StarHero, createHeroStars, NO_STARS } from '../../comp/common/stars';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { HeroCharacter, ORIGINAL_SIZE } from '../../comp/heroCharacter';
import type { C_StarHero } from '../../ui/Common';
import { HeroAvatar, HeroAvatarComp, HeroBoxComp, HeroCareerNum } from '../../ui/Hero';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import type { CareerCount, Hero } from './team';

/** Number of slots in the front row of a team. The others are in the back row. */
const FRONT_SLOT_COUNT = 4;

/** Layout of a card, which several packages contain. */
export interface HeroCard extends GameComponent {
  ctrl: StateController<'front' | 'back' | 'card'>;
  ver: StateController<'old' | 'new'>;
  gp_hero: UIObject;
  img_banner: UIObject;
  img_job: UIObject;
  lb_lv: UIObject;
  txt_level: UIObject;
  img_s: UIObject;
  img_switch: UIObject;
  comp_star: C_StarHero;
}

/** Shows a hero, or an empty slot. */
export class HeroCardCntlr<U extends HeroCard = HeroCard> extends ComponentCntlr<U, Hero | null> {
  clickHandler: ((hero: Hero | null) => void) | null = null;
  private _character!: HeroCharacter;

  protected override onInited(): void {
    this._character = new HeroCharacter(this._ui.gp_hero, ORIGINAL_SIZE);
    this._ui.onClick(() => this.clickHandler?.(this._data ?? null));
    this.onRefresh();
  }
  /** Turns the card into a slot of the team. */
  setSlot(slot: number): void {
    this._ui.ver.selectedState = 'new';
    this._ui.ctrl.selectedState = slot < FRONT_SLOT_COUNT ? 'front' : 'back';
  }
  /** Highlights a slot that the selected or dragged hero can take. */
  set isSelectable(isSelectable: boolean) {
    this._ui.img_switch.visible = isSelectable;
  }
  protected override onRefresh(): void {
    const hero = this._data ?? null;
    const ui = this._ui;
    ui.img_banner.icon = hero ? ImagePathUtils.getBannerImg(hero.quality) : '';
    ui.img_job.icon = hero ? ImagePathUtils.getJobImg(hero.career) : '';
    ui.lb_lv.text = hero ? `${hero.level}级` : '';
    ui.txt_level.text = hero ? String(hero.level) : '';
    ui.img_s.visible = hero?.isSpecial ?? false;
    CC_StarHero.of(ui.comp_star).refresh(hero ? createHeroStars(hero.starCur, hero.quality) : NO_STARS);
    this._character.showAvatar(hero?.avatarPath ?? '');
  }
  protected override onDispose(): void {
    this._character.clear();
  }
}

function setLooping(animation: Transition, isLooping: boolean): void {
  if (!isLooping) animation.reset();
  else if (!animation.playing) animation.play(/* onEnd */ null, REPEAT_FOREVER);
}

/** Slot of the team. An animated icon marks heroes that can get a star. */
class SlotCardCntlr extends HeroCardCntlr<HeroAvatarComp> {
  private _isHighlighted = false;

  protected override onRefresh(): void {
    super.onRefresh();
    const canUpgrade = this._data?.canUpgrade ?? false;
    const { img_upgrade, tween_upgrade } = this._ui;
    img_upgrade.visible = canUpgrade;
    setLooping(tween_upgrade, canUpgrade);
  }
  /** Highlights the slot while the dragged hero is over it. */
  showEffect(isVisible: boolean): void {
    if (isVisible === this._isHighlighted) return;
    this._isHighlighted = isVisible;
    if (isVisible) this._ui.tween_fly.play();
    else this._ui.tween_fly.reset();
  }
}
export class M_HeroAvatarComp extends withCntlr(HeroAvatarComp, SlotCardCntlr) {}
export type { SlotCardCntlr };

/** `cardCost` if there is no further star. */
const NO_FURTHER_STAR = -1;

/** A hero in the list, with the pieces ("cards") for its next star. */
class HeroCellCntlr extends ComponentCntlr<HeroBoxComp, Hero> {
  protected override onInited(): void {
    // The list handles pointer events, to distinguish taps from long presses.
    this._ui.comp_hero.touchable = false;
  }
  protected override onRefresh(): void {
    const { quality, starCur, heroPiece, canUpgrade } = this._data;
    const ui = this._ui;
    M_HeroAvatarComp.of(ui.comp_hero).refresh(this._data);
    ui.img_quality.url = ImagePathUtils.getHeroQualityBg(quality);
    const star = Math.min(starCur, HeroData.getHeroMaxStarNum(quality));
    const requiredPieces = HeroData.getUpgradeStarCfg(quality, star)?.cardCost ?? NO_FURTHER_STAR;
    if (requiredPieces === NO_FURTHER_STAR) ui.c1.selectedState = 'maxStars';
    else ui.c1.selectedState = canUpgrade ? 'ready' : 'collecting';
    for (const bar of [ui.bar_cur, ui.bar_max]) {
      bar.max = Math.max(1, requiredPieces);
      bar.value = heroPiece;
    }
    setLooping(ui.tween_upgrade, canUpgrade);
  }
}
export class M_HeroBoxComp extends withCntlr(HeroBoxComp, HeroCellCntlr) {}

/** The character at the pointer while the player drags a hero. */
class DraggedHeroCntlr extends ComponentCntlr<HeroAvatar, Hero> {
  private _character!: HeroCharacter;
  protected override onInited(): void {
    this._character = new HeroCharacter(this._ui.loader_ani);
  }
  protected override onRefresh(): void {
    this._character.showAvatar(this._data.avatarPath);
  }
  protected override onDispose(): void {
    this._character.clear();
  }
}
export class M_HeroAvatar extends withCntlr(HeroAvatar, DraggedHeroCntlr) {}

interface CareerCell extends GameComponent {
  img_job: UIObject;
  lb_name: UIObject;
}
/** Number of heroes of a career in the team, and the maximum. */
export class CareerCntlr extends ComponentCntlr<CareerCell, CareerCount> {
  protected override onRefresh(): void {
    this._ui.img_job.icon = ImagePathUtils.getJobImg(this._data.career);
    this._ui.lb_name.text = `${this._data.count}/${sameFormationCareerNum}`;
  }
}
export class M_HeroCareerNum extends withCntlr(HeroCareerNum, CareerCntlr) {}
