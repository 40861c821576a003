// The player's collection of cards, and the runs in the tower.

import { type BonusItem, BonusWrapper } from '../../../base/bonus';
import { BattleRogueData } from '../../../data/cardData';
import { FeatureId } from '../../../data/features';
import { ChallengeAbyssData } from '../../../data/levelData';
import type { CardRow, CardTreeRow } from '../../../data/rows';
import { BattleRogueSkillData } from '../../../data/skillData';
import { CARDS_PER_LIST, CardCollection, Tower, TowerState } from '../../../data/storedValues';
import { splitNumbers } from '../../../data/tables';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { AppEnvironment } from '../../../projectCore/starter/environment';
import { getUserGenData, serviceOf } from '../../registry/serviceMgr';
import { showToast } from '../../utils/toasts';
import {
  canAfford,
  createReplyHandler,
  createRewardHandler,
  type ResultCallback,
  type RewardCallback,
  showAward,
} from '../featureService';

const net = ProtoSendHelper.instance;

/** A card that is related to another one, for example as its requirement. */
export interface TreeCard {
  /** Definition of the card. */
  rogueCfg: CardRow | undefined;
  /** True if the player has ever picked the card. */
  selected: boolean;
}
/** A card of the collection. The player collects it by picking it in any battle. */
export interface RogueSkillInfo {
  cfg: CardTreeRow;
  unlock: boolean;
  /** Condition that unlocks the card. */
  locktip: string;
  rogueCfg: CardRow | undefined;
  /** True if the player has ever picked the card. */
  selected: boolean;
  /** True if the reward for the first pick was claimed. */
  rewarded: boolean;
  /** True if a reward can be claimed. */
  red: boolean;
  /** Cards that this one requires. */
  frontSkillTreeInfos: TreeCard[];
  /** Cards that require this one. */
  nextSkillTreeInfos: TreeCard[];
  /** Cards that can't be combined with this one. */
  exclusionSkillTreeInfos: TreeCard[];
  bonusItem: BonusItem | undefined;
  /** Value of `CardState`. */
  state: number;
}
const CardState = { locked: 0, unlocked: 1, claimable: 2 } as const;

/** The player's collection of battle cards. The first pick of a card earns a reward. */
export class BattleRogueSkillService extends ServiceBaseWithReconnect {
  declare readonly eventTypes: ServiceBaseWithReconnect['eventTypes'] & {
    BattleRogueSkill_UPDATA_INFO: null;
  };

  override getModuleId(): FeatureId {
    return FeatureId.BattleRogueSkill;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    const userData = serviceOf('UserDataService');
    userData.on('UDE_pushUserGenDataChanged', ({ data: change }) => {
      if (change.type === CardCollection.type) this.fire('BattleRogueSkill_UPDATA_INFO');
    });
    const battleService = serviceOf('BattleEventService');
    battleService.on('BE_ROGUE_EVENT_PICK_INDEX', ({ data: card }) =>
      this.SecretScriptRogueEventPick(card.cfg.id),
    );
  }
  /** Joins several stored lists. Each list is full, except for the last one. */
  private joinLists(getList: typeof CardCollection.picked): number[] {
    const ids: number[] = [];
    for (let i = 0; ; i++) {
      const list = getUserGenData().get(getList(i));
      ids.push(...list);
      if (list.length < CARDS_PER_LIST) return ids;
    }
  }
  get selectIds(): number[] {
    return this.joinLists(CardCollection.picked);
  }
  get rewardIds(): number[] {
    return this.joinLists(CardCollection.rewarded);
  }

  /** Combines the row of a card with the player's progress. */
  private createInfo(cfg: CardTreeRow, pickedIds: Set<number>, rewardedIds: Set<number>): RogueSkillInfo {
    const castle = serviceOf('CastleService');
    const createCard = (id: number): TreeCard => ({
      rogueCfg: BattleRogueData.getRogueOptionCfg(id),
      selected: pickedIds.has(id),
    });
    const createCards = (text: string | undefined): TreeCard[] => splitNumbers(text).map(createCard);
    const id = Number(cfg.rogueSkillId);
    const unlock = !cfg.unLock || castle.checkCondEnough(cfg.unLock);
    const selected = pickedIds.has(id);
    const rewarded = rewardedIds.has(id);
    const red = unlock && selected && !rewarded;
    const unlockedState = red ? CardState.claimable : CardState.unlocked;
    return {
      cfg,
      unlock,
      locktip: cfg.unLock ? castle.getCondTip(cfg.unLock) : '',
      rogueCfg: BattleRogueData.getRogueOptionCfg(id),
      selected,
      rewarded,
      red,
      frontSkillTreeInfos: createCards(cfg.frontSkill),
      nextSkillTreeInfos: createCards(cfg.nextSkill),
      exclusionSkillTreeInfos: createCards(cfg.exclusionSkill),
      bonusItem: BonusWrapper.parseOrEmpty(cfg.reward).getAllBonuses()[0],
      state: unlock ? unlockedState : CardState.locked,
    };
  }
  getRogueSkillInfosByJob(career: number): RogueSkillInfo[] {
    const pickedIds = new Set(this.selectIds);
    const rewardedIds = new Set(this.rewardIds);
    const rows = BattleRogueSkillData.getBattlerogueskillsByJob(career) ?? [];
    return rows.map((row) => this.createInfo(row, pickedIds, rewardedIds));
  }
  /** Returns whether a career has cards with a claimable reward. */
  checkJobState(career: number): boolean {
    return this.getRogueSkillInfosByJob(career).some(({ red }) => red);
  }
  /** Adds a card to the collection. */
  SecretScriptRogueEventPick(id: number): void {
    net.SecretScriptRogueEventPick(id, createReplyHandler('SecretScriptRogueEventPick error '));
  }
  /** Claims the reward for the first pick of a card. */
  SecretScriptRogueEventReward(id: number, callback: RewardCallback = null): void {
    net.SecretScriptRogueEventReward(
      id,
      createRewardHandler('SecretScriptRogueEventReward error ', (result, reward) => {
        showAward(reward);
        callback?.(result, reward);
      }),
    );
  }
}

/**
 * Runs in the tower. Before the first floor, the player picks heroes, and before each floor cards. A run ends with the
 * first defeat.
 */
export class ChallengeAbyssService extends ServiceBaseWithReconnect {
  override getModuleId(): FeatureId {
    return FeatureId.ChallengeAbyss;
  }
  get playState(): number {
    return getUserGenData().get(Tower.state);
  }
  /** Highest floor before the current run. */
  get maxFloor(): number {
    return getUserGenData().get(Tower.highestFloor);
  }
  /** Number of floors won in the current run. */
  get round(): number {
    return getUserGenData().get(Tower.round);
  }
  /** Number of picks so far. */
  get rougeEventNum(): number {
    return getUserGenData().get(Tower.pickCount);
  }
  /** Cards to choose from. Many names call cards "rogue events". */
  get rougeEventList(): readonly number[] {
    return getUserGenData().get(Tower.offeredCards);
  }
  /** Cards that the player has picked in the current run. */
  get pickRougeEventList(): readonly number[] {
    return getUserGenData().get(Tower.pickedCards);
  }
  get monsterSkillInfoList(): readonly { skillId: number; skillLevel: number }[] {
    return getUserGenData().get(Tower.monsterSkills);
  }
  get pickHeroIdList(): readonly number[] {
    return getUserGenData().get(Tower.heroes);
  }
  get chapterId(): number {
    return getUserGenData().get(Tower.tableFloor);
  }
  /** Current floor. Runs start one floor below the record. */
  get floor(): number {
    const firstFloor = this.maxFloor > 1 ? this.maxFloor - 1 : this.maxFloor;
    return firstFloor + this.round;
  }
  /** Number of picks before the current floor. */
  get rougeEventMaxNum(): number {
    return splitNumbers(ChallengeAbyssData.constantCfg.rogueTimes)[this.round] ?? 0;
  }
  /** Returns whether the player can continue a run, or pay for a new one. */
  checkState(): boolean {
    return this.playState !== TowerState.idle || canAfford(ChallengeAbyssData.constantCfg.item);
  }

  gameStart(callback: (() => void) | null = null): void {
    net.TowerStart(({ result }) => {
      if (result === 0) callback?.();
      else console.warn(`开启深渊失败：${result} `);
    });
  }
  gamePickBattleHero(heroes: number[], callback: ResultCallback = null): void {
    net.TowerPickBattleHero(heroes, ({ result }) => {
      callback?.(result);
      if (result !== 0) console.warn(`选择英雄失败：${result} `);
    });
  }
  gamePickRogueEvent(cards: number[], callback: ResultCallback = null): void {
    net.TowerPickRogueEvent(cards, ({ result }) => {
      callback?.(result);
      if (result !== 0) console.warn(`选择rogue事件失败：${result} `);
    });
  }
  gameBattleStart(): void {
    serviceOf('BattleEventService').requestBattle((done) =>
      net.TowerBattleStart(AppEnvironment.getGameVersion(), done),
    );
  }
  /** Reports that the last floor was won. No result dialog does. */
  showVictoryToast(): void {
    showToast(`第${this.floor - 1}层已通过！`);
  }
}
