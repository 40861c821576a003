import { DateUtil } from '../../../base/dateUtil';
import type { StoredValueType } from '../../../base/ids';
import { FeatureId } from '../../../data/features';
import type { PassRewardRow, PassRow, PassTrackRow } from '../../../data/rows';
import { PermitsData } from '../../../data/shopData';
import { Passes, type StoredPass, TaskProgress } from '../../../data/storedValues';
import { rowsOf } from '../../../data/tables';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import {
  createResultHandler,
  createRewardResultHandler,
  FeatureService,
  onDataChange,
  type ResultCallback,
  type RewardResultCallback,
  showAward,
} from '../featureService';

/** States of a reward on a track of the pass. */
export const PermitsRewardState = {
  /** The track isn't bought. */
  Lock: 0,
  /** The track is bought, but the level isn't reached. */
  Unlock: 1,
  CanGet: 2,
  Getted: 3,
} as const;

/** A pass with its rewards: one for each level and track. The player must buy all tracks except for the free one. */
export interface PermitsInfo {
  groupId: number;
  basicCfg: PassRow;
  /** Tracks, the free one first. */
  activityCfgs: readonly PassTrackRow[];
  rewardCfgs: readonly PassRewardRow[];
  /** State stored by the server. */
  sevData: StoredPass;
  /** Progress of the task that raises the level. */
  taskprogress: number;
  level: number;
  /** Highest level. */
  max: number;
  isMax: boolean;
  /** Progress within the current level. */
  currvalue: number;
  /** Progress required for the next level, or for a reset after the last one. */
  maxvalue: number;
  /** True if the player can restart the pass at level 0, and earn its rewards again. */
  canReset: boolean;
  /** Whether the player owns each track. */
  activityState: Record<number, boolean>;
  /** State of each reward, by track and level. */
  rewardState: Record<number, Record<number, number>>;
  /** True if a reward can be claimed. */
  red: boolean;
  /** True if all rewards of the free track were claimed. */
  freeComplete: boolean;
}
/**
 * Returns the task whose progress raises the level, and the progress that a reset requires after the last level. The table
 * has the form "task:progress".
 */
function parseResetNeed(row: PassRow): { taskId: number; resetProgress: number } {
  const [taskId, resetProgress] = row.resetNeed.split(':').map(Number);
  return { taskId, resetProgress };
}

const isFree = ({ shopProductID }: PassTrackRow): boolean => shopProductID === 0;
const isOwned = (track: PassTrackRow, storedPass: StoredPass): boolean =>
  isFree(track) || Boolean(storedPass.passportActiveList?.includes(track.id));
/** Returns the states of a track's rewards, by level. */
function getRewardStates(
  track: PassTrackRow,
  rewards: readonly PassRewardRow[],
  storedPass: StoredPass,
  playerLevel: number,
): Record<number, number> {
  const claimedLevel = storedPass.passportRewardInfo?.[track.id] ?? 0;
  const getState = (level: number): number => {
    if (!isOwned(track, storedPass)) return PermitsRewardState.Lock;
    if (playerLevel < level) return PermitsRewardState.Unlock;
    return claimedLevel >= level ? PermitsRewardState.Getted : PermitsRewardState.CanGet;
  };
  return Object.fromEntries(rewards.map(({ level }) => [level, getState(level)]));
}

/** Returns the level that a pass has reached, and the progress since then. */
function getLevelProgress(
  rewards: readonly PassRewardRow[],
  taskprogress: number,
  resetProgress: number,
): Pick<PermitsInfo, 'level' | 'max' | 'isMax' | 'currvalue' | 'maxvalue'> {
  const getRequiredProgress = (level: number): number =>
    Number(rewards.find((row) => row.level === level)?.needNum ?? 0);
  const level = rewards.findLast(({ needNum }) => Number(needNum) <= taskprogress)?.level ?? 0;
  const max = Math.max(0, ...rewards.map((row) => row.level));
  const isMax = level >= max;
  const levelStart = getRequiredProgress(level);
  return {
    level,
    max,
    isMax,
    currvalue: taskprogress - levelStart,
    maxvalue: isMax ? resetProgress : getRequiredProgress(level + 1) - levelStart,
  };
}

/** Monthly pass. Its level rises with what the player spends, and each level has a reward on every track. */
export class PermitsService extends FeatureService {
  declare readonly eventTypes: FeatureService['eventTypes'] & { PERMITS_UPDATA_INFO: null };
  override getModuleId(): FeatureId {
    return FeatureId.Permits;
  }
  override getGenDataType(): StoredValueType {
    return Passes.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    const taskIds = rowsOf('energyPassportBasic').map((row) => parseResetNeed(row).taskId);
    onDataChange((type, id) => {
      if (type === TaskProgress.type && taskIds.includes(id)) this.fire('PERMITS_UPDATA_INFO');
    });
  }
  protected override onStoredValueChanged(): void {
    this.fire('PERMITS_UPDATA_INFO');
  }
  /** End of the current pass. */
  get refreshTimes(): number {
    return DateUtil.getNextMonthZeroTime();
  }
  getSevPermitsInfo(group: number): StoredPass {
    return this.read(Passes.byId(group));
  }
  /** Returns the ID of the pass that a feature shows. */
  getGroup(moduleId: FeatureId): number | undefined {
    return rowsOf('energyPassportBasic').find(({ fuctionID }) => fuctionID === moduleId)?.groupID;
  }

  /** Returns a pass with the player's progress, and the state of each reward. */
  getGroupInfo(groupId: number): PermitsInfo | null {
    const basicCfg = PermitsData.getPermitsBasicCfg(groupId);
    if (!basicCfg) return null;
    const sevData = this.getSevPermitsInfo(groupId);
    const activityCfgs = PermitsData.getPermitsActivityCfg(groupId) ?? [];
    const rewardCfgs = PermitsData.getPermitsRewardCfg(groupId) ?? [];
    const { taskId, resetProgress } = parseResetNeed(basicCfg);
    const taskprogress = this.read(TaskProgress.byId(taskId));
    const progress = getLevelProgress(rewardCfgs, taskprogress, resetProgress);
    const { level, isMax, currvalue, maxvalue } = progress;
    const canReset = isMax && currvalue >= maxvalue && (sevData.resetCount ?? 0) < basicCfg.resetTimes;

    const rewardState = Object.fromEntries(
      activityCfgs.map((track) => [track.id, getRewardStates(track, rewardCfgs, sevData, level)]),
    );
    const getStates = (track: PassTrackRow): number[] => Object.values(rewardState[track.id]);
    const hasClaimable = activityCfgs.some((track) => getStates(track).includes(PermitsRewardState.CanGet));
    const hasClaimedAllFree = activityCfgs
      .filter(isFree)
      .every((track) => getStates(track).every((state) => state === PermitsRewardState.Getted));
    return {
      groupId,
      basicCfg,
      activityCfgs,
      rewardCfgs,
      sevData,
      taskprogress,
      ...progress,
      canReset,
      activityState: Object.fromEntries(activityCfgs.map((track) => [track.id, isOwned(track, sevData)])),
      rewardState,
      red: hasClaimable,
      freeComplete: hasClaimedAllFree,
    };
  }

  /** Claims all available rewards. */
  passportTakeReward(groupId: number, callback: RewardResultCallback = null): void {
    const onReply = createRewardResultHandler('PassportTakeReward error', (result, reward) => {
      if (reward) showAward(reward);
      callback?.(result, reward);
    });
    ProtoSendHelper.instance.PassportTakeReward(groupId, onReply);
  }
  passportReset(groupId: number, callback: ResultCallback = null): void {
    ProtoSendHelper.instance.PassportReset(groupId, createResultHandler('PassportReset error', callback));
  }
}
