// Cards of each camp: the pool, the cards that can be offered now, and their weights.

import type { CampId } from '../../../base/ids';
import { ObjectUtils } from '../../../base/objectUtils';
import { BattleRogueData, CardKind } from '../../../data/cardData';
import type { CardRow } from '../../../data/rows';
import { PLAYER_CAMP } from '../../define/camps';
import type { HeroModel } from '../heroModel';
import type { RoleModel } from '../roleModel';
import { type ConditionData, ConditionParser } from './conditionParser';

const ALWAYS_UNLOCKED = -1;
const UNLIMITED = -1;
/** `job` of cards for all heroes. */
const ANY_JOB = -1;

/** Cards of a camp that can still be offered, and the number of uses by card and group. */
interface CampCards {
  pool: CardRow[];
  usesByCard: Map<number, number>;
  usesByGroup: Map<number, number>;
}

/** Returns copies of the unlocked cards, and then of those that are always unlocked. */
function createCardPool(unlockedIds: readonly number[]): CardRow[] {
  const ids = new Set(unlockedIds);
  for (const row of BattleRogueData.rogueOptionCfgs) {
    if (Number(row.unlock) === ALWAYS_UNLOCKED) ids.add(row.id);
  }
  const pool: CardRow[] = [];
  for (const id of ids) {
    const row = BattleRogueData.getRogueOptionCfg(id);
    if (row) pool.push(ObjectUtils.deepCopy(row));
    else console.warn(`初始化肉鸽卡牌池，服务器给与的卡牌id在表中没有找到 id:${id}`);
  }
  return pool;
}

/** Card pool of each camp, and the number of times that cards and groups were used. */
export class RogueCardData {
  private readonly _camps = new Map<number, CampCards>();

  /** Creates the card pool. Without a list, the camp has no cards. */
  init(unlockedIds: readonly number[] | undefined, campId: CampId): void {
    const pool = unlockedIds ? createCardPool(unlockedIds) : [];
    this._camps.set(campId, { pool, usesByCard: new Map(), usesByGroup: new Map() });
  }
  getCardPool(campId: CampId): CardRow[] {
    return this._camps.get(campId)?.pool ?? [];
  }
  getCardUsedNum(campId: CampId, id: number): number {
    return this._camps.get(campId)?.usesByCard.get(id) ?? 0;
  }
  setCardUsedNum(campId: CampId, id: number, count: number): void {
    this._camps.get(campId)?.usesByCard.set(id, count);
  }
  addCardUsedNum(campId: CampId, id: number, count: number): void {
    this.setCardUsedNum(campId, id, this.getCardUsedNum(campId, id) + count);
  }
  getGroupUsedNum(campId: CampId, group: number): number {
    return this._camps.get(campId)?.usesByGroup.get(group) ?? 0;
  }
  setGroupUsedNum(campId: CampId, group: number, count = 1): void {
    this._camps.get(campId)?.usesByGroup.set(group, count);
  }
  dispose(): void {
    this._camps.clear();
  }
}

/** Models on which the available cards depend. The tower draws cards outside of battles, from its own versions. */
export interface CardModels {
  heroModel: Pick<HeroModel, 'getAwakedNum' | 'isAwakedJob' | 'isAwakeHero'> & {
    getHero(id: number, campId: CampId): { battleLevel: number } | undefined;
  };
  roleModel: Pick<RoleModel, 'getHouse'>;
}
interface CardModelSource {
  getModel<Name extends keyof CardModels>(name: Name): CardModels[Name];
}

/** Finds the cards of the pool that can be offered now. */
export class RogueBuildCardsMgr implements ConditionData {
  private readonly _parser = new ConditionParser();
  private readonly _eligibleCards = new Map<number, CardRow[]>();
  /** Camp of the last `buildCardPool`. The conditions of the cards refer to it. */
  private _campId = PLAYER_CAMP;
  private _model!: CardModelSource;

  constructor(private readonly _cards: RogueCardData) {}

  setBattleModel(model: CardModelSource): void {
    this._model = model;
  }
  init(campId: CampId): void {
    this._eligibleCards.set(campId, []);
  }
  getBuildCardPool(campId: CampId): CardRow[] {
    return this._eligibleCards.get(campId) ?? [];
  }
  /**
   * Returns the cards that can be offered now, only heroes if `heroOnly` is true. Afterwards, `getBuildCardPool` returns
   * all cards that can be offered.
   */
  buildCardPool(heroOnly: boolean, campId: CampId): CardRow[] {
    this._campId = campId;
    const eligibleCards = this._cards.getCardPool(campId).filter((card) => this.isEligible(card));
    this._eligibleCards.set(campId, eligibleCards);
    const heroCards = eligibleCards.filter((card) => this.isHeroCard(card));
    if (heroOnly) return heroCards;
    // Other cards are useless without a hero.
    const needsFirstHero = this.heroModel.getAwakedNum(campId) === 0 && heroCards.length > 0;
    return needsFirstHero ? heroCards : eligibleCards;
  }

  private get heroModel(): CardModels['heroModel'] {
    return this._model.getModel('heroModel');
  }
  private isEligible(card: CardRow): boolean {
    if (!this.hasRemainingUses(card) || !this.matchesHeroes(card)) return false;
    return this._parser.getResult(card.condition, this);
  }
  private hasRemainingUses({ id, useNum }: CardRow): boolean {
    return useNum === UNLIMITED || this._cards.getCardUsedNum(this._campId, id) < useNum;
  }
  /** Hero cards show the hero, so their `icon` is the hero's ID. */
  private isHeroCard({ cardType, icon }: CardRow): boolean {
    return cardType === CardKind.hero && Boolean(this.heroModel.getHero(Number(icon), this._campId));
  }
  private matchesHeroes(card: CardRow): boolean {
    const job = Number(card.job);
    return this.isHeroCard(card) || job === ANY_JOB || this.heroModel.isAwakedJob(this._campId, job);
  }
  /** Returns the current value for a condition of a card. */
  getCondData(type: string, value: number, param?: string): number {
    const campId = this._campId;
    const heroes = this.heroModel;
    // Conditions compare the result with `value`, so "has_id==5" is true if the result for 5 is 5.
    const valueIf = (isMet: boolean): number => (isMet ? value : -1);
    switch (type) {
      case 'has_group':
        return valueIf(this._cards.getGroupUsedNum(campId, value) > 0);
      case 'has_id':
        return valueIf(this._cards.getCardUsedNum(campId, value) > 0);
      case 'has_job':
        return valueIf(heroes.isAwakedJob(campId, value));
      case 'has_hero':
        return valueIf(heroes.isAwakeHero(value, campId));
      case 'hero_lv':
        return heroes.getHero(Number(param), campId)?.battleLevel ?? 0;
      case 'hero_num':
        return heroes.getAwakedNum(campId);
      case 'house_hp': {
        const houseCampId = Number(param) as CampId;
        const house = this._model.getModel('roleModel').getHouse(houseCampId)?.getInfo();
        return house ? (house.hp / house.maxHp) * 100 : 100;
      }
      default:
        console.warn(`无法识别的类型；${type}`);
        return -1;
    }
  }
  dispose(): void {
    this._eligibleCards.clear();
  }

  // All below is unused so far, meant for screens that show the condition of a card.
  getCondName(type: string): string {
    return type;
  }
}

/** Parses values by level. "3:10#5:20" returns 20 for level 5. */
function parseChapterValue(text: string | undefined, chapterId: number): number | undefined {
  // `!(…)` is also true for NaN.
  if (!text || !(chapterId > 0)) return undefined;
  const entry = text
    .split('#')
    .map((part) => part.split(':').map(Number))
    .find(([id]) => id === chapterId);
  return entry?.[1];
}

/** Weights of the cards. After each pick, the weights of all available cards grow. */
export class RogueWeightMgr {
  private readonly _addedWeights = new Map<number, Map<number, number>>();

  init(campId: CampId): void {
    this._addedWeights.set(campId, new Map());
  }
  /** Returns only the weight that was added after picks. */
  getWeight(campId: CampId, id: number): number {
    return this._addedWeights.get(campId)?.get(id) ?? 0;
  }
  setWeight(campId: CampId, id: number, weight: number): void {
    this._addedWeights.get(campId)?.set(id, weight);
  }
  getRogueWeight(card: CardRow, campId = PLAYER_CAMP, chapterId = 0): number {
    const baseWeight = parseChapterValue(card.weightSpecial, chapterId) ?? card.weight;
    return baseWeight + this.getWeight(campId, card.id);
  }
  getWeightList(cards: readonly CardRow[], campId = PLAYER_CAMP, chapterId = 0): number[] {
    return cards.map((card) => this.getRogueWeight(card, campId, chapterId));
  }
  addWeight(cards: readonly CardRow[], campId: CampId, chapterId = 0): void {
    for (const card of cards) {
      const weightIncrease =
        parseChapterValue(card.weightIncreaseSpecial, chapterId) ?? card.weightIncrease ?? 0;
      if (weightIncrease > 0)
        this.setWeight(campId, card.id, this.getWeight(campId, card.id) + weightIncrease);
    }
  }
  dispose(): void {
    this._addedWeights.clear();
  }
}
