// Offers and dice pause the battle until the player has answered. Replays use the recorded answers, and show
// neither.

import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { AppEvent } from '../../../base/events';
import type { PlayerInput } from '../../../battle/core/record/recordModelBase';
import { battleDebug } from '../../../battle/define/battleDebug';
import { PLAYER_CAMP } from '../../../battle/define/camps';
import { InputType } from '../../../battle/mode/playerInputs';
import type { CardOffer } from '../../../battle/model/rogue/rogueOffers';
import { isHeroCard } from '../../../data/cardData';
import { ChapterData } from '../../../data/levelData';
import type { CardRow } from '../../../data/rows';
import { splitList, splitNumbers } from '../../../data/tables';
import { serviceOf } from '../../registry/serviceMgr';
import { B_BattleRoguelikeComp, type OfferedCard, type RefreshCounts } from '../hud/offer';
import { ScreenPlugin } from './screenPlugins';

const OFFER_PAUSE = 'offer';
const DICE_PAUSE = 'dice';
/** Delay after which `isAutoCard` picks a card. */
const AUTO_PICK_DELAY_MS = 300;

/** Shows the progress towards the next offer. */
export class PveReplayRoguePanelPlugin extends ScreenPlugin {
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
  }
  private onTick(): void {
    if (battleDebug.recordFrame) this.screen.showFrame(this._clockModel.getFrameIndex());
    const progress = this._rogueModel.getOfferProgress(this._recordModel.battleRecordTime);
    this.screen.updateLeftTime(Math.floor(100 * progress));
  }
}

/** Also lets the player pick one of the offered cards or ask for others, which replays don't. */
export class PveRoguePanelPlugin extends PveReplayRoguePanelPlugin {
  /** IDs of the cards that the level recommends. */
  private _suggestedCardIds: number[] | null = null;
  private _isOfferShown = false;
  private _hasLeftBattle = false;

  override onActive(): void {
    super.onActive();
    const panel = B_BattleRoguelikeComp.of(this.ui.getBattleUI()!.comp_roguelike);
    panel.chapterId = this.chapterId;
    // The help needn't pause the clock, because the offer has done so.
    panel.setHelperClick(() => this.dispatcher.fire('UE_showBattleHelper', { mgrClock: false }));
    panel.setClickCB((card: OfferedCard, index: number) => this.pickCard(card, index));
    panel.setClickRefreshRogueCB((kind: number) => this.refresh(kind));
  }
  protected override setListeners(isOn: boolean, method: 'on' | 'off'): void {
    super.setListeners(isOn, method);
    this.dispatcher[method]('BattleRogueEvent_trigger_rouge', this.onOffer, this);
    this.dispatcher[method]('battlerogueevent_trigger_rouge_refresh_card', this.onRefreshed, this);
    this.dispatcher[method]('BUCE_tryTriggerBtn', this.onPlayerInput, this);
    this.dispatcher[method]('BRE_notifyBattleEnd', this.onBattleEnd, this);
  }

  private onOffer({ data }: AppEvent<CardOffer>): void {
    if (data.empty || this._hasLeftBattle) return;
    this._isOfferShown = true;
    this._clockModel.pause(OFFER_PAUSE);
    this.screen.showRoguelike(this.getCards(), this.getRefreshCounts());
    this.screen.showRoguelikeDiceNum(data);
    this.dispatcher.fire('UE_showRogueChooseView', data);
    if (battleDebug.isAutoCard) setTimeout(() => this.autoPick(), AUTO_PICK_DELAY_MS);
  }
  private onRefreshed(): void {
    if (this._hasLeftBattle) return;
    this._clockModel.pause(OFFER_PAUSE);
    this.screen.setRoguelike(this.getCards(), this.getRefreshCounts());
  }
  private getRefreshCounts(): RefreshCounts {
    const { specialRule: rules } = this._rogueModel;
    return {
      used: rules.rogueFreshedNum,
      allowed: rules.getData('addtional_battle_fresh_rogue_num'),
      remainingWithAd: rules.getRemainingRefreshes(/* isByAd */ true),
    };
  }
  private getCards(): OfferedCard[] {
    this._suggestedCardIds ??= this.isChapter
      ? splitNumbers(ChapterData.getChapterInfoById(this.chapterId).suggestHero)
      : [];
    const cards = this._rogueModel.getCards().filter((card) => card !== undefined);
    return cards.map((card) => this.createOfferedCard(card));
  }
  private createOfferedCard(card: CardRow): OfferedCard {
    const offeredCard: OfferedCard = { cfg: card, isSuggest: this._suggestedCardIds!.includes(card.id) };
    if (!isHeroCard(card.cardType)) return offeredCard;
    // The last value of the last effect is the ID of the hero: 101 in "0:101", and in "6:-500:101#1:1:101".
    const heroId = Number(splitList(card.effect).at(-1)?.split(':').at(-1));
    const hero = this._heroModel.getHero(heroId);
    if (hero) offeredCard.heroVO = { heroId, star: hero.star, level: hero.level, quality: hero.quality };
    return offeredCard;
  }

  private autoPick(): void {
    if (!this._isOfferShown || this.hasDisposed()) return;
    const cards = this.getCards();
    const preferredIndex = cards.findIndex(({ cfg }) => battleDebug.rogueIds.includes(cfg.id));
    const index = preferredIndex >= 0 ? preferredIndex : Math.floor(Math.random() * cards.length);
    this.pickCard(cards[index], index);
  }

  /**
   * Resumes the battle. Send the choice right after it, because the server rejects battles that continue without
   * one. Returns false if the battle was left.
   */
  private resumeClock(): boolean {
    if (this.hasDisposed()) return false;
    this._clockModel.resume(OFFER_PAUSE);
    return true;
  }
  private hide(): void {
    this._isOfferShown = false;
    this.screen.hideRoguelike();
  }
  /** The battle may end in the tick that offers cards. Then there is nothing left to choose. */
  private onBattleEnd(): void {
    if (this._isOfferShown) this.hide();
  }
  /** Lets the player leave without a choice. Cards that are offered in the same tick don't pause the battle again. */
  private onPlayerInput({ data }: AppEvent<PlayerInput>): void {
    if (data.btnType !== InputType.leave) return;
    this._hasLeftBattle = true;
    if (this._isOfferShown && this.resumeClock()) this.hide();
  }
  private pickCard(card: OfferedCard, displayIndex: number): void {
    if (!this.resumeClock()) return;
    // Empty slots aren't displayed, so convert the index.
    const slots = this._rogueModel.getCards();
    const filledSlotIndexes = [...slots.keys()].filter((index) => slots[index]);
    const playerInput = {
      campId: PLAYER_CAMP,
      btnType: InputType.pickCard,
      btnParam: filledSlotIndexes[displayIndex],
      isBoss: false, // Part of the recorded format, but unused.
    };
    this.dispatcher.fire('BUCE_tryTriggerBtn', playerInput);
    this.hide();
    if (this.chapterId > 0) serviceOf('BattleEventService').fire('BE_ROGUE_EVENT_PICK_INDEX', card);
  }
  private refresh(kind: number): void {
    if (!this.resumeClock()) return;
    const playerInput = { campId: PLAYER_CAMP, btnType: InputType.refreshCards, btnParam: kind };
    this.dispatcher.fire('BUCE_tryTriggerBtn', playerInput);
  }
}

/** Time for the death animation of the boss, before the dice cover the battlefield. */
const DEATH_ANIMATION_MS = 900;
const VIEW_TICK_MS = 1000 / 60;
/** Speed of the death animation, as a fraction of normal speed. */
const DEATH_ANIMATION_SPEED = 0.8;

/** Pauses the battle while the dice are rolled. */
export class PveDicePanelPlugin extends ScreenPlugin {
  private _diceValue = 0;
  private _elapsedMs = 0;
  /** Animation time that isn't displayed yet, because it is shorter than a tick. */
  private _pendingMs = 0;

  override onActive(): void {
    super.onActive();
    this.screen.setDiceAniComplete((diceValue) => this.onEnd(diceValue));
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('BattleRogueEvent_play_rogue_num', this.onDiceRoll, this);
    this.dispatcher[method]('BRE_notifyBattleEnd', this.stopAnimation, this);
  }
  private onDiceRoll({ data }: AppEvent<number>): void {
    this._clockModel.pause(DICE_PAUSE);
    this._diceValue = data;
    this._elapsedMs = this._pendingMs = 0;
    EnterFrameDispatcher.instance.addEventListener(this);
  }
  /** Continues the animations on the battlefield while the battle is paused. */
  onEnterFrame(elapsedMs: number): void {
    this._elapsedMs += elapsedMs;
    this._pendingMs += Math.min(elapsedMs, DEATH_ANIMATION_MS) * DEATH_ANIMATION_SPEED;
    while (this._pendingMs >= VIEW_TICK_MS && !this.hasDisposed()) {
      this._pendingMs -= VIEW_TICK_MS;
      this.dispatcher.fire('CE_viewTickEvent');
    }
    if (this._elapsedMs < DEATH_ANIMATION_MS || this.hasDisposed()) return;
    this.stopAnimation();
    this.screen.showRogueDice(this._diceValue);
  }
  /** Also called if the battle ends in the tick that rolls the dice. Then they don't appear. */
  private stopAnimation(): void {
    EnterFrameDispatcher.instance.off(this);
  }
  private onEnd(diceValue: number): void {
    if (this.hasDisposed()) return;
    this._clockModel.resume(DICE_PAUSE);
    this.dispatcher.fire('BUCE_tryTriggerBtn', {
      campId: PLAYER_CAMP,
      btnType: InputType.diceRolled,
      btnParam: diceValue,
    });
    this.screen.hideRogueDice();
  }
  override dispose(): void {
    this.stopAnimation();
    super.dispose();
  }
}
/** Replays don't show dice. */
export class PveReplayDicePanelPlugin extends ScreenPlugin {}
