import type { CampId } from '../../../base/ids';
import { randByWeight } from '../../../base/randomUtil';
import { reportError } from '../../../base/report';
import { ModeType } from '../../../data/modeType';
import type { CardRow } from '../../../data/rows';
import { type BattleModel, BattleModelBase } from '../../core/scene/battleModel';
import type { BattleConfig } from '../../define/battleConfig';
import { CAMPS, PLAYER_CAMP } from '../../define/camps';
import { RogueBuildCardsMgr, RogueCardData, RogueWeightMgr } from './rogueCards';
import {
  type OfferTime,
  RogueEventRefreshMgr,
  RogueSpecialData,
  RogueTimeData,
  RogueVirtualCardMgr,
} from './rogueOffers';

/** Cards that are offered to the player during the battle. They are drawn with the battle's random numbers. */
export class RogueModel extends BattleModelBase {
  readonly eventRefreshMgr = new RogueEventRefreshMgr();
  readonly specialRule = new RogueSpecialData();
  /** IDs of the picked cards by job. */
  readonly rogueJobSkillCards: Record<string, number[]> = {};
  maxCardNum = 3;
  chapterId = 0;
  private readonly _cardData = new RogueCardData();
  private readonly _cardBuilder = new RogueBuildCardsMgr(this._cardData);
  private readonly _weights = new RogueWeightMgr();
  private readonly _offerTimes = new RogueTimeData();
  private readonly _fixedOffers = new RogueVirtualCardMgr();
  /** Offered cards by slot. Slots are empty if there are too few cards. */
  private readonly _cards: (CardRow | undefined)[] = [];
  private _refreshCount = 0;

  constructor() {
    super('cardModel');
  }
  override _setInfo(model: BattleModel): void {
    super._setInfo(model);
    this._cardBuilder.setBattleModel(model);
  }

  override init(param: BattleConfig): void {
    this.chapterId = param.modeType === ModeType.chapter ? (param.modeData?.chapterId ?? 0) : 0;
    this.specialRule.init(param.specialRuleList);
    this._offerTimes.init();
    for (const campId of CAMPS) {
      this._cardData.init(param.campInfo[campId].rogueEventList, campId);
      this._cardBuilder.init(campId);
      this._weights.init(campId);
    }
    this._fixedOffers.init(param.modeData, this._cardData.getCardPool(PLAYER_CAMP));
  }

  /** Draws the cards of a new offer. */
  buildCards(campId = PLAYER_CAMP): readonly (CardRow | undefined)[] {
    this._refreshCount = 0;
    return this.drawCards(campId);
  }
  /** Replaces the cards of the current offer. */
  refreshCard(campId = PLAYER_CAMP): readonly (CardRow | undefined)[] {
    this._refreshCount++;
    return this.drawCards(campId);
  }
  /** Draws the cards of an offer. Before the first scheduled offer, only heroes are drawn. */
  private drawCards(campId: CampId): readonly (CardRow | undefined)[] {
    const cards = this._cards;
    cards.length = 0;
    if (this._fixedOffers.enable) {
      this._fixedOffers.buildCards(cards, this.maxCardNum);
      return cards;
    }
    const remainingCards = [...this._cardBuilder.buildCardPool(this.isRogueTimeStart, campId)];
    for (let slot = 0; slot < this.maxCardNum; slot++) {
      if (remainingCards.length === 0) {
        reportError('卡池中的卡片数量为0');
        cards[slot] = undefined;
        continue;
      }
      const weights = this._weights.getWeightList(remainingCards, campId, this.chapterId);
      const index = randByWeight(weights, () => this.battleModel.random());
      // Without any positive weight the index is -1, and the first card is used.
      cards[slot] = remainingCards.splice(Math.max(index, 0), 1)[0];
    }
    return cards;
  }

  useCard(slot: number, campId = PLAYER_CAMP): void {
    if (this._fixedOffers.enable) {
      this._fixedOffers.useCard();
      return;
    }
    const pickedId = this._cards[slot]?.id;
    const card = this._cardData.getCardPool(campId).find(({ id }) => id === pickedId);
    if (card) this.countUse(card, campId);
    this._weights.addWeight(this._cardBuilder.getBuildCardPool(campId), campId, this.chapterId);
  }
  private countUse(card: CardRow, campId: CampId): void {
    const { id, useNum, group } = card;
    const hasLimit = useNum > 0;
    if (hasLimit) {
      const pool = this._cardData.getCardPool(campId);
      // Offers exclude used-up cards, so only a card that was used up since it was offered is removed here.
      if (this._cardData.getCardUsedNum(campId, id) >= useNum) pool.splice(pool.indexOf(card), 1);
      else this._cardData.addCardUsedNum(campId, id, /* count */ 1);
    }
    if (group !== undefined) this._cardData.setGroupUsedNum(campId, group);
  }
  getCards(): readonly (CardRow | undefined)[] {
    return this._cards;
  }
  addRogueJobSkillCard(card: CardRow): void {
    const job = String(card.job);
    this.rogueJobSkillCards[job] ??= [];
    const ids = this.rogueJobSkillCards[job];
    if (!ids.includes(card.id)) ids.push(card.id);
  }

  /** Returns the next time at which cards are offered ("rogue time"), or undefined after the last one. */
  getCurRogueTime(): OfferTime | undefined {
    return this._offerTimes.getCurTimeVO();
  }
  nextRogueTime(): OfferTime | undefined {
    this._offerTimes.addTimeVOIndex();
    return this._offerTimes.getCurTimeVO();
  }
  /** Returns the elapsed fraction of the time between the previous offer and the next one. */
  getOfferProgress(now: number): number {
    const offer = this.getCurRogueTime();
    if (!offer || offer.time <= offer.lastTime) return 0;
    const progress = (now - offer.lastTime) / (offer.time - offer.lastTime);
    return Math.min(1, Math.max(0, progress));
  }
  get curRogueTimeId(): number {
    return this._offerTimes.getCurTimeVO()?.id ?? -1;
  }
  get hasCurRogueTime(): boolean {
    return this._offerTimes.getCurTimeVO() !== undefined;
  }
  /** ID of the current wave, or of the last one if no more will come. */
  get reachedWave(): number {
    return (this.getCurRogueTime() ?? this.getEndRogueTime())?.id ?? 0;
  }
  getEndRogueTime(): OfferTime | undefined {
    return this._offerTimes.getEndTimeVO();
  }
  get isRogueTimeStart(): boolean {
    return this._offerTimes.isTimeStart;
  }
  get gamePlayAllTime(): number {
    return this._offerTimes.allTime;
  }

  override dispose(): void {
    for (const manager of [
      this._cardData,
      this._cardBuilder,
      this._weights,
      this._offerTimes,
      this._fixedOffers,
      this.eventRefreshMgr,
      this.specialRule,
    ])
      manager.dispose();
    super.dispose();
  }

  // All below is unused so far, meant for modes that offer another number of cards, or allow one refresh per offer.
  readonly isBossRogue = false;
  setMaxCardNum(count: number): void {
    this.maxCardNum = count;
  }
  get canRefreshCard(): boolean {
    return this._refreshCount < 1;
  }
  get isRogueTimeOver(): boolean {
    return this._offerTimes.isTimeOver;
  }
}
