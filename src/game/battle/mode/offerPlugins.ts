// Offers of cards and the dice stop the battle until the player has answered. In a replay the recorded answers count,
// and nothing is shown.

import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { AppEvent } from '../../../base/events';
import type { TriggerBtnInfo } from '../../../battle/core/record/recordModelBase';
import { battleDebug } from '../../../battle/define/battleDebug';
import { PLAYER } from '../../../battle/define/camps';
import { Control } from '../../../battle/mode/controls';
import type { RogueCard } from '../../../battle/model/rogue/rogueCards';
import type { RogueEvent } from '../../../battle/model/rogue/rogueOffers';
import { CardKind, ChapterData } from '../../../data/levelData';
import { splitList, splitNumbers } from '../../../data/tables';
import { serviceOf } from '../../framework/serviceMgr';
import { B_BattleRoguelikeComp, type OfferedCard } from '../hud/offer';
import { ScreenPlugin } from './screenPlugins';

const OFFER = 'offer';
const DICE = 'dice';
/** So long an offer is seen before `isAutoCard` picks a card. */
const AUTO_PICK_DELAY_MS = 300;

/** The bar that runs up to the next offer. */
export class PveReplayRoguePanelPlugin extends ScreenPlugin {
  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
  }
  private onTick(): void {
    if (battleDebug.recordFrame) this.screen.showFrame(this._clockModel.getFrameIndex());
    const way = this._rogueModel.getOfferProgress(this._recordModel.battleRecordTime);
    this.screen.updateLeftTime(Math.floor(100 * way));
  }
}

export class PveRoguePanelPlugin extends PveReplayRoguePanelPlugin {
  private _suggested: number[] | null = null;
  private _isOffered = false;
  private _hasLeft = false;

  override onActive(): void {
    super.onActive();
    const panel = B_BattleRoguelikeComp.of(this.ui.getBattleUI()?.comp_roguelike);
    if (!panel) return;
    panel.chapterId = this.chapterId;
    panel.setHelperClick(() => this.dispatcher.fire('UE_showBattleHelper', { mgrClock: false }));
    panel.setClickCB((card: OfferedCard, index: number) => this.pick(card, index));
    panel.setClickRefreshRogueCB((kind: number) => this.refresh(kind));
  }
  protected override setListeners(isOn: boolean, method: 'on' | 'off' = 'on'): void {
    super.setListeners(isOn, method);
    this.dispatcher[method]('BattleRogueEvent_trigger_rouge', this.onOffer, this);
    this.dispatcher[method]('battlerogueevent_trigger_rouge_refresh_card', this.onRefreshed, this);
    this.dispatcher[method]('BUCE_tryTriggerBtn', this.onControl, this);
  }

  private onOffer({ data }: AppEvent<RogueEvent>): void {
    if (data.empty || this._hasLeft) return;
    this._isOffered = true;
    this._clockModel.pause(OFFER);
    this.screen.showRoguelike(this.cards(), ...this.refreshes());
    this.screen.showRoguelikeDiceNum(data);
    this.dispatcher.fire('UE_showRogueChooseView', data);
    if (battleDebug.isAutoCard) setTimeout(() => this.pickAlone(), AUTO_PICK_DELAY_MS);
  }
  private onRefreshed(): void {
    if (this._hasLeft) return;
    this._clockModel.pause(OFFER);
    this.screen.setRoguelike(this.cards(), ...this.refreshes());
  }
  private refreshes(): [used: number, allowed: number, ads: number] {
    const { specialRule: rules } = this._rogueModel;
    return [
      rules.rogueFreshedNum,
      rules.getData('addtional_battle_fresh_rogue_num'),
      rules.getRefreshesLeft(true),
    ];
  }
  private cards(): OfferedCard[] {
    this._suggested ??= this.isChapter
      ? splitNumbers(ChapterData.getChapterInfoById(this.chapterId).suggestHero)
      : [];
    return this._rogueModel.getCards().flatMap((cfg) => (cfg ? this.offered(cfg) : []));
  }
  private offered(cfg: RogueCard): OfferedCard {
    const card: OfferedCard = { cfg, isSuggest: this._suggested!.includes(cfg.id) };
    if (Number(cfg.cardType) > CardKind.heroLevel) return card;
    const heroId = Number(splitList(cfg.effect).at(-1)?.split(':').at(-1));
    const hero = this._heroModel.getHero(heroId);
    if (hero) card.heroVO = { heroId, star: hero.star, level: hero.level, quality: hero.quality };
    return card;
  }

  private pickAlone(): void {
    if (!this._isOffered || this.hasDisposed()) return;
    const cards = this.cards();
    const wanted = cards.findIndex(({ cfg }) => battleDebug.rogueIds.includes(cfg.id));
    const at = wanted >= 0 ? wanted : Math.floor(Math.random() * cards.length);
    this.pick(cards[at], at);
  }

  /** Lets the battle go on. The choice must be sent at once: the server refuses a battle that went on without it. */
  private answer(): boolean {
    if (this.hasDisposed()) return false;
    this._clockModel.resume(OFFER);
    return true;
  }
  private hide(): void {
    this._isOffered = false;
    this.screen.hideRoguelike();
  }
  /** Who leaves the battle need not pick first, and an offer in its last tick doesn't stop it any more. */
  private onControl({ data }: AppEvent<TriggerBtnInfo>): void {
    if (data.btnType !== Control.leave) return;
    this._hasLeft = true;
    if (this._isOffered && this.answer()) this.hide();
  }
  private pick(card: OfferedCard, shown: number): void {
    if (!this.answer()) return;
    // Places without a card are not shown.
    const places = [...this._rogueModel.getCards().entries()].filter(([, cfg]) => cfg).map(([at]) => at);
    const control = { campId: PLAYER, btnType: Control.pickCard, btnParam: places[shown], isBoss: false };
    this.dispatcher.fire('BUCE_tryTriggerBtn', control);
    this.hide();
    if (this.chapterId > 0) serviceOf('BattleEventService').fire('BE_ROGUE_EVENT_PICK_INDEX', card);
  }
  private refresh(kind: number): void {
    if (!this.answer()) return;
    const control = { campId: PLAYER, btnType: Control.refreshCards, btnParam: kind };
    this.dispatcher.fire('BUCE_tryTriggerBtn', control);
  }
}

/** So long the boss is seen to fall before the dice cover the field. */
const FALL_MS = 900;
const VIEW_STEP_MS = 1000 / 60;
/** The fall is seen a little slower than it is. */
const FALL_SPEED = 0.8;

export class PveDicePanelPlugin extends ScreenPlugin {
  private _won = 0;
  private _passed = 0;
  private _owed = 0;

  override onActive(): void {
    super.onActive();
    this.screen.setDiceAniComplete((count) => this.onEnd(count));
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('BattleRogueEvent_play_rogue_num', this.onDice, this);
  }
  private onDice({ data }: AppEvent<number>): void {
    this._clockModel.pause(DICE);
    this._won = data;
    this._passed = this._owed = 0;
    EnterFrameDispatcher.instance.addEventListener(this);
  }
  /** The fight stands; what has begun to move on the field goes on. */
  onEnterFrame(elapsed: number): void {
    this._passed += elapsed;
    this._owed += Math.min(elapsed, FALL_MS) * FALL_SPEED;
    for (; this._owed >= VIEW_STEP_MS && !this.hasDisposed(); this._owed -= VIEW_STEP_MS)
      this.dispatcher.fire('CE_viewTickEvent');
    if (this._passed < FALL_MS || this.hasDisposed()) return;
    EnterFrameDispatcher.instance.off(this);
    this.screen.showRogueDice(this._won);
  }
  private onEnd(count: number): void {
    if (this.hasDisposed()) return;
    this._clockModel.resume(DICE);
    this.dispatcher.fire('BUCE_tryTriggerBtn', {
      campId: PLAYER,
      btnType: Control.diceRolled,
      btnParam: count,
    });
    this.screen.hideRogueDice();
  }
  override dispose(): void {
    EnterFrameDispatcher.instance.off(this);
    super.dispose();
  }
}
/** A replay shows no dice. */
export class PveReplayDicePanelPlugin extends ScreenPlugin {}
