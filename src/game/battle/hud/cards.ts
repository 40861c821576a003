// Hero cards at the bottom edge. Each shows the time until its hero dispatches the next roles, and can be dragged
// onto another card to swap their slots.

import type { AppEvent } from '../../../base/events';
import type { SceneHeroInfo } from '../../../battle/define/info/sceneHeroInfo';
import { type PointerData, PointerType } from '../../../engine/display/pointer';
import { LayerManager } from '../../../framework/panels/layerManager';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { HeroCharacter } from '../../comp/heroCharacter';
import { createNonVirtualList } from '../../comp/virtualList';
import {
  BattleCardAvatarComp,
  BattleCardComp,
  BattleCardListComp,
  BattleHeroJobComp,
  BattleHeroLevelComp,
} from '../../ui/BattleUI';
import type { CL_ListComp } from '../../utils/clListComp';
import { ImagePathUtils } from '../../utils/imagePathUtils';

/** Effects for new, levelled-up and awakened heroes. */
const EFFECTS_PATH = ImagePathUtils.getAniSpinePath('yingxiongshengji');

/** Badge with the level of a hero in this battle. Awakened heroes have a special badge without a number. */
class HeroLevelCntlr extends ComponentCntlr<
  BattleHeroLevelComp,
  { battleLevel: number; quality: number; isAwaken?: boolean } | null
> {
  protected override onInited(): void {
    this._ui.visible = false;
  }
  protected override onRefresh(): void {
    this._ui.visible = Boolean(this._data);
    if (!this._data) return;
    const { battleLevel, quality, isAwaken } = this._data;
    if (isAwaken) {
      this._ui.txt_lv.text = '';
      this._ui.img_bg.icon = ImagePathUtils.getBanneracImg(quality);
    } else {
      this._ui.txt_lv.text = battleLevel > 0 ? String(battleLevel) : '?';
      this._ui.img_bg.icon = ImagePathUtils.getBannercImg(quality);
    }
  }
}

/** Badge with the career of a hero, here called job, or with a question mark on empty cards. */
class HeroCareerCntlr extends ComponentCntlr<BattleHeroJobComp, { job: number; quality: number } | null> {
  protected override onInited(): void {
    this.onRefresh();
  }
  protected override onRefresh(): void {
    this._ui.loader_job.url = ImagePathUtils.getJobImg(this._data?.job ?? 'q');
    this._ui.img_bg.icon = ImagePathUtils.getBannercImg(this._data?.quality ?? 1);
  }
}

interface Point {
  x: number;
  y: number;
}
const contains = (area: Point & { width: number; height: number }, { x, y }: Point): boolean =>
  x >= area.x && x < area.x + area.width && y >= area.y && y < area.y + area.height;

/** One hero card. */
class CardCntlr extends ComponentCntlr<BattleCardComp, SceneHeroInfo | null> {
  index = 0;
  private _character!: HeroCharacter;
  private _effect: AnimAvatarWrapper | null = null;
  private _level = 0;
  private _isHighlighted = false;

  protected override onInited(): void {
    this._character = new HeroCharacter(this._ui.loader_ani);
    this.onRefresh();
  }
  protected override onRefresh(): void {
    const hero = this._data ?? null;
    const quality = hero?.cQuality ?? 1;
    this._level = hero?.battleLevel ?? 0;
    this._ui.loader_quality.url = ImagePathUtils.getBattleCard('role_card_bg', quality);
    this.refreshBadge();
    B_BattleHeroJobComp.of(this._ui.comp_job).refresh(hero && { job: hero.job, quality });
    this._ui.comp_bar.value = 0;
    this._character.show(hero?.defineId);
    this.playAwakeningEffect();
  }
  private refreshBadge(): void {
    const hero = this._data ?? null;
    B_BattleHeroLevelComp.of(this._ui.comp_level).refresh({
      battleLevel: hero?.battleLevel ?? 0,
      quality: hero?.cQuality ?? 1,
      isAwaken: hero?.isAwaken ?? false,
    });
  }

  /** Centre of the card, in coordinates of the list. */
  get hitPoint(): Point {
    return { x: this._ui.x + this._ui.width / 2, y: this._ui.y + this._ui.height / 2 };
  }
  containsPoint(point: Point): boolean {
    return contains(this._ui, point);
  }
  showAni(isVisible: boolean): void {
    this._ui.loader_ani.visible = isVisible;
  }
  /** Highlights the card while another one is dragged over it. */
  showEffect(isVisible: boolean): void {
    if (isVisible === this._isHighlighted) return;
    this._isHighlighted = isVisible;
    if (isVisible) this._ui.tween_fly.play();
    else this._ui.tween_fly.reset();
  }

  viewTick(): void {
    const hero = this._data;
    if (!hero) return;
    this._ui.comp_bar.value = Math.floor(100 * hero.cd);
    if (hero.battleLevel === this._level) return;
    this._level = hero.battleLevel;
    this.refreshBadge();
  }
  /** Plays the effect of a hero that joins the battle. */
  awakeHeroEffect(): void {
    this.playEffect('yingxiong_shangzhen_ui', () => this.clearEffect());
  }
  levelUpEffect(): void {
    this.playEffect('yingxiong_shengji_ui', () => this.playAwakeningEffect());
  }
  /** Shows the permanent effect of awakened heroes. */
  private playAwakeningEffect(): void {
    this.clearEffect();
    if (this._data?.isAwaken) this.playEffect('yingxiong_juexing_ui', /* onEnd */ null);
  }
  private playEffect(name: string, onEnd: (() => void) | null): void {
    this.clearEffect();
    this._effect = new AnimAvatarWrapper().setAnimAvatar('spn', EFFECTS_PATH, name);
    this._ui.gp_ani.displayObject.addChild(this._effect);
    if (onEnd) this._effect.playOnce(name, onEnd);
  }
  private clearEffect(): void {
    this._effect?.destroy();
    this._effect = null;
  }
  protected override onDispose(): void {
    this.clearEffect();
    this._character.clear();
  }
}

/** The animated character on a card. */
class CardAvatarCntlr extends ComponentCntlr<BattleCardAvatarComp, { defineId: number } | null> {
  private _character!: HeroCharacter;
  protected override onInited(): void {
    this._character = new HeroCharacter(this._ui.loader_ani);
  }
  protected override onRefresh(): void {
    this._character.show(this._data?.defineId);
  }
  protected override onDispose(): void {
    this._character.clear();
  }
}

export class B_BattleHeroLevelComp extends withCntlr(BattleHeroLevelComp, HeroLevelCntlr) {}
export class B_BattleHeroJobComp extends withCntlr(BattleHeroJobComp, HeroCareerCntlr) {}
export class B_BattleCardComp extends withCntlr(BattleCardComp, CardCntlr) {}
export class B_BattleCardAvatarComp extends withCntlr(BattleCardAvatarComp, CardAvatarCntlr) {}

type SwapCallback = (targetIndex: number, draggedIndex: number) => void;
type Heroes = readonly (SceneHeroInfo | null)[];

/** All hero cards of the player. */
class CardListCntlr extends ComponentCntlr<BattleCardListComp, Heroes> {
  private _heroList!: CL_ListComp<SceneHeroInfo | null, B_BattleCardComp>;
  private _onSwap: SwapCallback | null = null;
  /** Dragged card, and the position of the pointer within its character. */
  private _draggedCard: CardCntlr | null = null;
  private _pointerOffset = { x: 0, y: 0 };

  protected override onInited(): void {
    // This character follows the pointer while a card is dragged.
    this._ui.comp_card.visible = false;
    this._ui.comp_card.touchable = false;
    this._heroList = createNonVirtualList<SceneHeroInfo | null, B_BattleCardComp>(
      this._ui.list_card,
      (hero, card, index) => {
        card.cntlr.index = index;
        card.cntlr.refresh(hero);
      },
    ).onDown((hero, card, _index, event) => {
      if (hero && event) this.startDrag(card.cntlr, hero, event.data);
    });
  }
  protected override onRefresh(): void {
    this.endDrag();
    this._heroList.refresh([...this._data]);
  }
  addSwapCallback(callback: SwapCallback): void {
    this._onSwap = callback;
  }
  viewTick(): void {
    for (const card of this.cards) card.viewTick();
  }
  awakeHero(hero: SceneHeroInfo): void {
    this.findCard(hero)?.awakeHeroEffect();
  }
  levelUpHero(hero: SceneHeroInfo): void {
    this.findCard(hero)?.levelUpEffect();
  }
  /** Starts to drag the card at a stage position, for the tutorial. */
  simulatorDown(point: Point): void {
    const position = this._ui.list_card.globalToLocal(point.x, point.y);
    const card = this.cards.find((candidate) => candidate.containsPoint(position));
    if (card?.data) this.startDrag(card, card.data, { stageX: point.x, stageY: point.y });
    else console.error(`没有获取到卡牌:${point.x},${point.y}`);
  }

  private get cards(): CardCntlr[] {
    return this._heroList.getItemCells().map((card) => card.cntlr);
  }
  private findCard(hero: SceneHeroInfo): CardCntlr | undefined {
    return this.cards.find((card) => card.data === hero);
  }
  /** Returns the centre of a card, in the coordinates of this component, like the dragged character. */
  private getCenter({ hitPoint }: CardCntlr): Point {
    const list = this._ui.list_card;
    return { x: hitPoint.x + list.x, y: hitPoint.y + list.y };
  }

  /** Hides the character on the card, and shows a copy that follows the pointer. */
  private startDrag(
    card: CardCntlr,
    hero: SceneHeroInfo,
    { stageX, stageY }: { stageX: number; stageY: number },
  ): void {
    this.endDrag();
    this._draggedCard = card;
    const character = this._ui.comp_card;
    B_BattleCardAvatarComp.of(character).refresh(hero);
    const center = this.getCenter(card);
    character.setXY(center.x - character.width / 2, center.y - character.height / 2);
    const pointer = this._ui.globalToLocal(stageX, stageY);
    this._pointerOffset = { x: pointer.x - character.x, y: pointer.y - character.y };
    character.visible = true;
    card.showAni(false);
    this.setDragListeners('on');
  }
  private setDragListeners(method: 'on' | 'off'): void {
    const { stage } = LayerManager.instance;
    stage[method](PointerType.MOVE, this.onMove, this);
    stage[method](PointerType.UP, this.onUp, this);
  }
  private onMove({ data }: AppEvent<PointerData>): void {
    const pointer = this._ui.globalToLocal(data.stageX, data.stageY);
    this._ui.comp_card.setXY(pointer.x - this._pointerOffset.x, pointer.y - this._pointerOffset.y);
    const target = this.findTarget();
    for (const card of this.cards) card.showEffect(card === target && card !== this._draggedCard);
  }
  /** Swaps the dragged card with the one below the dragged character. */
  private onUp({ data }: AppEvent<PointerData>): void {
    const draggedCard = this._draggedCard;
    const target = data.cancelled ? undefined : this.findTarget();
    this.endDrag();
    if (draggedCard && target && target !== draggedCard) this._onSwap?.(target.index, draggedCard.index);
  }
  /** Returns the last card whose centre is below the dragged character. */
  private findTarget(): CardCntlr | undefined {
    return this.cards.findLast((card) => contains(this._ui.comp_card, this.getCenter(card)));
  }
  private endDrag(): void {
    const draggedCard = this._draggedCard;
    if (!draggedCard) return;
    this._draggedCard = null;
    this.setDragListeners('off');
    for (const card of this.cards) card.showEffect(false);
    this._ui.comp_card.visible = false;
    this._ui.comp_card.setXY(0, 0);
    draggedCard.showAni(true);
  }
  protected override onDispose(): void {
    this.endDrag();
    this._heroList.dispose();
  }
}
export class B_BattleCardListComp extends withCntlr(BattleCardListComp, CardListCntlr) {}
