// Times of the card offers, the queue of offers, and values of the battle's special rules.

import { BattleRogueData } from '../../../data/cardData';
import { ChapterData } from '../../../data/levelData';
import type { CardRow } from '../../../data/rows';
import type { BattleModeData } from '../../define/battleConfig';

export interface OfferTime {
  id: number;
  /** In ms of battle record time. */
  time: number;
  /** Times of the previous and the next offer. */
  lastTime: number;
  nextTime?: number;
  /** Time until the next offer. */
  duration?: number;
  reward?: number;
}

/** Times at which cards are offered. The current one is the next offer. */
export class RogueTimeData {
  private _times: OfferTime[] = [];
  private _nextTimeIndex = 0;

  init(): void {
    const rows = ChapterData.battlePtCfgs;
    // The table contains seconds.
    const times = rows.map((row) => 1000 * row.needBattlePt);
    this._nextTimeIndex = 0;
    this._times = rows.map((row, i) => {
      const time = times[i];
      const nextTime = times.at(i + 1);
      return {
        id: row.id,
        time,
        lastTime: times[i - 1] ?? 0,
        nextTime,
        duration: nextTime === undefined ? undefined : nextTime - time,
        reward: row.rewardLeastTime,
      };
    });
  }
  /** Time of the last scheduled offer in ms. */
  get allTime(): number {
    return this.getEndTimeVO()?.time ?? 0;
  }
  /** True until the first scheduled offer. */
  get isTimeStart(): boolean {
    return this._nextTimeIndex === 0;
  }
  /** Continues with the next scheduled offer. */
  addTimeVOIndex(count = 1): void {
    this._nextTimeIndex += count;
  }
  /** Returns the next scheduled offer, if there is one. */
  getCurTimeVO(): OfferTime | undefined {
    return this._times[this._nextTimeIndex];
  }
  /** Returns the last scheduled offer. */
  getEndTimeVO(): OfferTime | undefined {
    return this._times.at(-1);
  }
  dispose(): void {
    this._nextTimeIndex = 0;
    this._times = [];
  }

  // All below is unused so far, meant for modes that check whether the next offer is the last one.
  get isTimeOver(): boolean {
    return this._nextTimeIndex === this._times.length - 1;
  }
}

/** Reason for an offer: a wave's time has come, a boss has died, or special rules add it at the start. */
export const OfferCause = { time: 0, boss: 1, start: 2 } as const;
export type OfferCause = (typeof OfferCause)[keyof typeof OfferCause];

export interface CardOffer {
  id: number;
  type: OfferCause;
  /** Position among the offers that were added together, from 1 to `maxIndex`. */
  curIndex: number;
  maxIndex: number;
  timeVO: OfferTime | undefined;
  /** True if no cards were left for this offer. */
  empty?: boolean;
}

/** Queue of offers. Locked while cards or dice are on the screen. */
export class RogueEventRefreshMgr {
  private _offers: CardOffer[] = [];
  private _lastId = 0;
  private _isLocked = false;

  addData(type: OfferCause, time?: OfferTime): void {
    this.addDatas(type, /* count */ 1, time);
  }
  /** Queues several offers with the same cause. */
  addDatas(type: OfferCause, count: number, time?: OfferTime): void {
    for (let i = 1; i <= count; i++)
      this._offers.push({ id: ++this._lastId, type, curIndex: i, maxIndex: count, timeVO: time });
  }
  getCurData(): CardOffer | undefined {
    return this._offers[0];
  }
  /** Removes the current offer. */
  rogueComplete(): void {
    this._offers.shift();
  }
  /** True if an offer is in the queue. */
  get hasRogueNum(): boolean {
    return this._offers.length > 0;
  }
  /** True while an offer is open. The next one has to wait. */
  get isRogueLock(): boolean {
    return this._isLocked;
  }
  setRogueLock(isLocked: boolean): void {
    this._isLocked = isLocked;
  }
  dispose(): void {
    this._offers = [];
  }
}

const CARDS_PER_OFFER = 3;
/** Value of a level's `flag` that turns on fixed offers. */
const HAS_FIXED_OFFERS = 1;

/** Fixed offers with three cards each, in some levels. */
export class RogueVirtualCardMgr {
  /** True if the level has fixed offers. */
  enable = false;
  private _offers: CardRow[][] = [];
  private _offerIndex = 0;

  init(modeData: BattleModeData | undefined, pool: readonly CardRow[]): void {
    this._offerIndex = 0;
    const level = modeData && ChapterData.getChapterInfoById(modeData.chapterId ?? 0);
    this.enable = level?.flag === HAS_FIXED_OFFERS;
    this._offers = [];
    if (!this.enable) return;
    for (let i = 0; i < pool.length; i += CARDS_PER_OFFER)
      this._offers.push(pool.slice(i, i + CARDS_PER_OFFER));
  }
  /** Writes the cards of the current offer to `out`. Slots without a card are undefined. */
  buildCards(out: (CardRow | undefined)[], count: number): void {
    for (let i = 0; i < count; i++) out[i] = this._offers[this._offerIndex]?.[i];
  }
  useCard(): void {
    this._offerIndex++;
  }
  dispose(): void {
    this._offers = [];
  }

  // All below is unused so far, meant for refreshing a fixed offer, which stays the same.
  refreshCard(out: (CardRow | undefined)[], count: number): void {
    this.buildCards(out, count);
  }
}

// Special rules with the number of refreshes: free ones, and those for watching an ad. The tables misspell the keys.
const REFRESHES_KEY = 'addtional_battle_fresh_rogue_num';
const AD_REFRESHES_KEY = 'addtional_battle_ad_fresh_rogue_num';

/** Values of the battle's special rules, and the number of used refreshes. */
export class RogueSpecialData {
  /** Used free refreshes. */
  rogueFreshedNum = 0;
  /** Used refreshes for watching an ad. */
  rogueAdFreshedNum = 0;
  private readonly _values = new Map<string, number>();

  init(ids: readonly number[] | undefined): void {
    // Battles without a list of rules allow no refreshes, not even by ad.
    if (!ids) return;
    for (const id of ids) {
      const row = BattleRogueData.getRogueSpecialRuleCfg(id);
      if (row) this.addData(row.key, Number(row.value));
    }
    // Despite its name, `adFreshTime` is a number of refreshes. Special rules can add more.
    this.addData(AD_REFRESHES_KEY, ChapterData.barrierConstantCfg.adFreshTime);
  }
  getData(key: string): number {
    return this._values.get(key) ?? 0;
  }
  setData(key: string, value: number): void {
    this._values.set(key, value);
  }
  addData(key: string, value: number): void {
    this.setData(key, this.getData(key) + value);
  }
  getRemainingRefreshes(isByAd: boolean): number {
    return isByAd
      ? this.getData(AD_REFRESHES_KEY) - this.rogueAdFreshedNum
      : this.getData(REFRESHES_KEY) - this.rogueFreshedNum;
  }
  addRogueFreshedNum(count = 1): void {
    this.rogueFreshedNum += count;
  }
  addRogueAdFreshedNum(count = 1): void {
    this.rogueAdFreshedNum += count;
  }
  dispose(): void {
    this._values.clear();
  }
}
