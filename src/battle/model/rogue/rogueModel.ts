import type { CampId } from '../../../base/ids';
import { randByWeight } from '../../../base/randomUtil';
import { reportError } from '../../../base/report';
import { ModeType } from '../../../data/modeType';
import { type BattleModel, BattleModelBase } from '../../core/scene/battleModel';
import { CAMPS, PLAYER } from '../../define/camps';
import type { BattleEnterParam } from '../../define/enterParam';
import { RogueBuildCardsMgr, type RogueCard, RogueCardData, RogueWeightMgr } from './rogueCards';
import {
  RogueEventRefreshMgr,
  RogueSpecialData,
  type RogueTime,
  RogueTimeData,
  RogueVirtualCardMgr,
} from './rogueOffers';

/** Cards that are offered to the player during the battle, some at a time, drawn from the battle's own numbers. */
export class RogueModel extends BattleModelBase<BattleEnterParam> {
  readonly eventRefreshMgr = new RogueEventRefreshMgr();
  readonly specialRule = new RogueSpecialData();
  /** Cards that were picked for each job. */
  readonly rogueJobSkillCards: Record<string, number[]> = {};
  maxCardNum = 3;
  chapterId = 0;
  private readonly _cardData = new RogueCardData();
  private readonly _building = new RogueBuildCardsMgr(this._cardData);
  private readonly _weights = new RogueWeightMgr();
  private readonly _times = new RogueTimeData();
  private readonly _scripted = new RogueVirtualCardMgr();
  /** By place; a place stays empty when the cards run out. */
  private readonly _cards: (RogueCard | undefined)[] = [];
  private _refreshed = 0;

  constructor() {
    super('cardModel');
  }
  override _setInfo(model: BattleModel): void {
    super._setInfo(model);
    this._building.setBattleModel(model);
  }

  override init(param: BattleEnterParam): void {
    this.chapterId = param.modeType === ModeType.chapter ? (param.modeData?.chapterId ?? 0) : 0;
    this.specialRule.init(param.specialRuleList);
    this._times.init();
    for (const campId of CAMPS) {
      this._cardData.init(param.campInfo[campId].rogueEventList, campId);
      this._building.init(campId);
      this._weights.init(campId);
    }
    this._scripted.init(param.modeData, this._cardData.getCardPool(PLAYER));
  }

  buildCards(campId = PLAYER): readonly (RogueCard | undefined)[] {
    this._refreshed = 0;
    return this.deal(campId);
  }
  refreshCard(campId = PLAYER): readonly (RogueCard | undefined)[] {
    this._refreshed++;
    return this.deal(campId);
  }
  /** Until the first moment has come, only heroes are offered. */
  private deal(campId: CampId): readonly (RogueCard | undefined)[] {
    const cards = this._cards;
    cards.length = 0;
    if (this._scripted.enable) {
      this._scripted.buildCards(cards, this.maxCardNum);
      return cards;
    }
    const left = [...this._building.buildCardPool(this.isRogueTimeStart, campId)];
    for (let place = 0; place < this.maxCardNum; place++) {
      if (left.length === 0) {
        reportError('卡池中的卡片数量为0');
        cards[place] = undefined;
        continue;
      }
      const weights = this._weights.getWeightList(left, campId, this.chapterId);
      const at = randByWeight(weights, () => this.battleModel.random());
      cards[place] = left.splice(Math.max(at, 0), 1)[0];
    }
    return cards;
  }

  useCard(place: number, campId = PLAYER): void {
    if (this._scripted.enable) {
      this._scripted.useCard();
      return;
    }
    const id = this._cards[place]?.id;
    const pool = this._cardData.getCardPool(campId);
    const at = pool.findIndex((card) => card.id === id);
    if (at >= 0) {
      const { useNum, group } = pool[at];
      if (useNum > 0) {
        if (this._cardData.getCardUsedNum(campId, id!) >= useNum) pool.splice(at, 1);
        else this._cardData.addCardUsedNum(campId, id!, 1);
      }
      if (group !== undefined) this._cardData.setGroupUsedNum(campId, group);
    }
    this._weights.addWeight(this._building.getBuildCardPool(campId), campId, this.chapterId);
  }
  getCards(): readonly (RogueCard | undefined)[] {
    return this._cards;
  }
  addRogueJobSkillCard(card: RogueCard): void {
    const job = String(card.job);
    this.rogueJobSkillCards[job] ??= [];
    const ids = this.rogueJobSkillCards[job];
    if (!ids.includes(card.id)) ids.push(card.id);
  }

  getCurRogueTime(): RogueTime | undefined {
    return this._times.getCurTimeVO();
  }
  nextRogueTime(): RogueTime | undefined {
    this._times.addTimeVOIndex();
    return this._times.getCurTimeVO();
  }
  /** How much of the time between the last offer and the next one has passed, from 0 to 1. */
  getOfferProgress(now: number): number {
    const { time = 0, lastTime = 0 } = this.getCurRogueTime() ?? {};
    return time > lastTime ? Math.min(1, Math.max(0, (now - lastTime) / (time - lastTime))) : 0;
  }
  get curRogueTimeId(): number {
    return this._times.getCurTimeVO()?.id ?? -1;
  }
  get hasCurRogueTime(): boolean {
    return this._times.getCurTimeVO() !== undefined;
  }
  /** Number of the wave that the player has held out for: the next one, or the last when no more will come. */
  get reachedWave(): number {
    return (this.getCurRogueTime() ?? this.getEndRogueTime())?.id ?? 0;
  }
  getEndRogueTime(): RogueTime | undefined {
    return this._times.getEndTimeVO();
  }
  get isRogueTimeStart(): boolean {
    return this._times.isTimeStart;
  }
  get gamePlayAllTime(): number {
    return this._times.allTime;
  }

  override dispose(): void {
    for (const part of [
      this._cardData,
      this._building,
      this._weights,
      this._times,
      this._scripted,
      this.eventRefreshMgr,
      this.specialRule,
    ])
      part.dispose();
    super.dispose();
  }

  // Unused so far: for modes that offer more or fewer cards, or refresh each offer only once.
  readonly isBossRogue = false;
  setMaxCardNum(count: number): void {
    this.maxCardNum = count;
  }
  get canRefreshCard(): boolean {
    return this._refreshed < 1;
  }
  get isRogueTimeOver(): boolean {
    return this._times.isTimeOver;
  }
}
