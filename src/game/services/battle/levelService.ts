import type { BonusWrapper } from '../../../base/bonus';
import type { StoredValue } from '../../../base/ids';
import { FeatureId } from '../../../data/features';
import { getReachedLevel, LevelData, LevelDirection } from '../../../data/levelData';
import { Level } from '../../../data/storedValues';
import { rowsOf } from '../../../data/tables';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import type { VictoryRecord } from '../../../protocol/messages';
import { getUserGenData, serviceOf } from '../../registry/serviceMgr';
import { PlatformUtils } from '../../utils/platformUtils';
import {
  createRewardHandler,
  openOutsideBattle,
  type ResultCallback,
  type RewardCallback,
} from '../featureService';
import type { DataChange } from '../player/userDataService';

const EVENT_BY_VALUE_ID: Record<number, keyof LevelService['eventTypes'] | undefined> = {
  [Level.lastWonLevel.id]: 'MAIN_LEVEL_INFO_CHANGE',
  [Level.sweeps.id]: 'TODAY_SWEEP_NUM_CHANGE',
  [Level.adDoubledRewardCount.id]: 'AD_DOUBLES_CHANGED',
  [Level.claimedChapterRewards.id]: 'CHAPTER_REWARD_LIST_CHANGE',
  [Level.stars.id]: 'MAIN_LEVEL_START_INFO_CHANGE',
};
/** The platform is notified that a player is genuine after this level. */
const VALID_USER_LEVEL = 2;

/** Number of reward IDs in each stored list of claimed ones. */
const IDS_PER_LIST = 100;

export const RewardState = { unreached: 0, claimable: 1, claimed: 2 } as const;
const net = ProtoSendHelper.instance;

/** Returns whether a level or chapter is before `start`, or after it and not beyond `lastReached`. */
const isInDirection = (id: number, start: number, direction: LevelDirection, lastReached: number): boolean =>
  direction === LevelDirection.later ? id > start && id <= lastReached : id < start;

/** The player's progress in the campaign, and its rewards. */
export class LevelService extends ServiceBaseWithReconnect {
  declare readonly eventTypes: ServiceBaseWithReconnect['eventTypes'] & {
    MAIN_LEVEL_INFO_CHANGE: null;
    TODAY_SWEEP_NUM_CHANGE: null;
    AD_DOUBLES_CHANGED: null;
    CHAPTER_REWARD_LIST_CHANGE: null;
    MAIN_LEVEL_START_INFO_CHANGE: null;
    START_REWARD_LIST_CHANGE: null;
    REPLACE_MAIN_LEVEL: { levelId: number };
  };
  /** Lists with the IDs of the claimed star rewards. Each list contains a range of `IDS_PER_LIST` IDs. */
  private _claimedLists: StoredValue<number[]>[] = [];

  override getModuleId(): FeatureId {
    return FeatureId.Level;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    const lastRewardId = Number(rowsOf('dungeonStarRewardSetting').at(-1)?.id ?? 0);
    const listCount = Math.floor(lastRewardId / IDS_PER_LIST) + 1;
    this._claimedLists = Array.from({ length: listCount }, (_, i) => Level.claimedStarRewards(i));
    serviceOf('UserDataService').on('UDE_pushUserGenDataChanged', ({ data }) => this.onData(data), this);
  }
  private onData({ type, id }: DataChange): void {
    if (type !== Level.type) return;
    if (id === Level.lastWonLevel.id && this.getCurrLevel() === VALID_USER_LEVEL)
      PlatformUtils.reportValidUser();
    if (EVENT_BY_VALUE_ID[id]) this.fire(EVENT_BY_VALUE_ID[id]);
    else if (this._claimedLists.some((list) => list.id === id)) this.fire('START_REWARD_LIST_CHANGE');
  }

  /** Returns the last level that the player has won. */
  getCurrLevel(): number {
    return getUserGenData().get(Level.lastWonLevel);
  }
  /** Returns the level that counts for unlocking features and other content. */
  getReachedLevel(): number {
    return getReachedLevel(getUserGenData());
  }
  /** Returns the next level, or the last one of the campaign. */
  getNextLevelId(): number {
    const passedLevel = this.getCurrLevel();
    return LevelData.getInfoById(passedLevel + 1) ? passedLevel + 1 : passedLevel;
  }
  getCurrChapter(): number {
    return Number(LevelData.getInfoById(this.getNextLevelId())?.chapter ?? 1);
  }
  /** Returns how often the player has swept levels today. */
  getTodaySweepNum(): number {
    return getUserGenData().get(Level.sweeps);
  }
  /** Number of rewards that were doubled today by an ad. */
  get doubleAdCount(): number {
    return getUserGenData().get(Level.adDoubledRewardCount);
  }
  /** Returns the player's best result in a level, from 0 to 3 stars. */
  getLevelStarNum(level: number): number {
    return level > this.getCurrLevel() ? 0 : (getUserGenData().get(Level.stars)[level - 1] ?? 0);
  }
  /** Returns the states of a level's star rewards. */
  getLevelRewardStatus(level: number): number[] {
    if (level > this.getCurrLevel())
      return [RewardState.unreached, RewardState.unreached, RewardState.unreached];
    const stars = this.getLevelStarNum(level);
    return LevelData.getLevelStarReward(level).map(({ id, needNum: requiredStars }) => {
      if (stars < requiredStars) return RewardState.unreached;
      const claimedIds = getUserGenData().get(this._claimedLists[Math.floor(id / IDS_PER_LIST)]);
      return claimedIds.includes(id) ? RewardState.claimed : RewardState.claimable;
    });
  }
  getChapterFinalRewardStatus(chapter: number): number {
    if (getUserGenData().get(Level.claimedChapterRewards).includes(chapter)) return RewardState.claimed;
    const lastId = LevelData.getChapterMaxLevel(chapter)?.id ?? Number.POSITIVE_INFINITY;
    return this.getCurrLevel() >= lastId ? RewardState.claimable : RewardState.unreached;
  }

  private hasClaimable(level: number): boolean {
    return this.getLevelRewardStatus(level).includes(RewardState.claimable);
  }
  /** Returns whether a chapter has claimable rewards. `includesFinalReward` includes the reward for the whole chapter. */
  chapterHaveNoGetReward(chapter: number, includesFinalReward = true): boolean {
    if (includesFinalReward && this.getChapterFinalRewardStatus(chapter) === RewardState.claimable)
      return true;
    return LevelData.getLevelsByChapterId(chapter).some(({ id }) => this.hasClaimable(id));
  }
  /** Returns the IDs of a chapter's claimable star rewards. */
  chapterHaveNoGetRewardList(chapter: number): number[] {
    return LevelData.getLevelsByChapterId(chapter).flatMap(({ id }) => this.getClaimableIds(id));
  }
  private getClaimableIds(level: number): number[] {
    const states = this.getLevelRewardStatus(level);
    return LevelData.getLevelStarReward(level)
      .filter((_row, i) => states[i] === RewardState.claimable)
      .map(({ id }) => id);
  }
  /** Returns whether any chapter has claimable rewards. */
  haveNoGetReward(includesFinalReward = true): boolean {
    return LevelData.getChapterIdList().some((id) => this.chapterHaveNoGetReward(id, includesFinalReward));
  }
  /** Returns whether a level before or after `level` has a claimable reward. */
  haveNoGetReward2(level: number, direction: LevelDirection): boolean {
    const passedLevel = this.getCurrLevel();
    return LevelData.getCopyList().some(
      ({ id }) => isInDirection(id, level, direction, passedLevel) && this.hasClaimable(id),
    );
  }
  /** Like `haveNoGetReward2`, for chapters. */
  haveNoGetChapterReward2(chapter: number, direction: LevelDirection): boolean {
    const currentChapter = this.getCurrChapter();
    return LevelData.getChapterIdList().some(
      (id) => isInDirection(id, chapter, direction, currentChapter) && this.chapterHaveNoGetReward(id),
    );
  }

  /** Claims the rewards of a level without a battle. `onReply` is called first, even if the server refuses. */
  reqMainLevelSweep(callback: (reward: BonusWrapper) => void, onReply?: () => void): void {
    const handleReply = createRewardHandler('MainLevelSweep fail!', (_result, reward) => callback(reward));
    net.MainLevelSweep((reply) => {
      onReply?.();
      handleReply(reply);
    });
  }
  reqMainLevelTakeChapterReward(chapters: number[], callback: RewardCallback = null): void {
    net.MainLevelTakeChapterReward(
      chapters,
      createRewardHandler('MainLevelTakeChapterReward fail!', callback),
    );
  }
  reqMainLevelTakeStarReward(
    rewardIds: number[],
    callback: ((reward: BonusWrapper) => void) | null = null,
  ): void {
    net.MainLevelTakeStarReward(
      rewardIds,
      createRewardHandler('MainLevelTakeStarReward fail!', (_result, reward) => callback?.(reward)),
    );
  }
  /** Claims the reward of the last battle a second time, after a rewarded ad. */
  reqMainLevelTakeAdReward(callback: ResultCallback = null): void {
    net.MainLevelTakeAdReward(({ result }) => callback?.(result));
  }
  /** Loads how other players have passed a level: the fastest ones, and those with the weakest teams. */
  getMainPassStrategy(
    level: number,
    callback: (fastest: VictoryRecord[], weakest: VictoryRecord[]) => void,
  ): void {
    net.MainLevelGetPassInfo(level, ({ result, fastestPassInfo, minForcePassInfo }) => {
      if (result === 0) callback(fastestPassInfo, minForcePassInfo);
      else callback([], []);
    });
  }
  /** Shows how other players have won a level. */
  openLevelOpen(level: number): void {
    this.getMainPassStrategy(level, (fastestInfo, minPowerInfo) =>
      openOutsideBattle(FeatureId.LevelHelp, { fastestInfo, minPowerInfo }),
    );
  }
  /** Selects a level on the screen of the campaign. */
  setChallengeLevelId(levelId: number): void {
    this.fire('REPLACE_MAIN_LEVEL', { levelId });
  }

  // All below is unused so far, meant for the screen `LevelAward`, which no button opens yet.
  haveRewardLevelId(): number {
    return LevelData.getCopyList().find(({ id }) => this.hasClaimable(id))?.id ?? -1;
  }
  reqOneKeyTakeReward(callback: ((reward: BonusWrapper) => void) | null = null): void {
    const rewardIds = LevelData.getCopyList().flatMap(({ id }) => this.getClaimableIds(id));
    this.reqMainLevelTakeStarReward(rewardIds, callback);
  }
}
