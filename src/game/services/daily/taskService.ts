import type { StoredValueType } from '../../../base/ids';
import { TaskData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { getShownProgress } from '../../../data/levelData';
import type { AchievementRow, DailyTaskRow } from '../../../data/rows';
import { ClaimedTasks, FIRST_ACHIEVEMENT_LIST, TaskProgress } from '../../../data/storedValues';
import { TaskCategory } from '../../../data/taskTypes';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { getUserGenData } from '../../registry/serviceMgr';
import { createRewardHandler, onDataChange, type RewardCallback } from '../featureService';
import { isFeatureUnlocked } from '../moduleOpenService';
import { GenTaskProgressService } from './genTaskProgressService';

export interface TaskInfo {
  id: number;
  cfg: DailyTaskRow | AchievementRow;
  /** Progress, capped at the task's demand. */
  progress: number;
  isClaimed: boolean;
  /** True if the task is complete, and its reward isn't claimed. */
  haveReward: boolean;
}

/** Daily tasks and achievements. Only the first unclaimed achievement of each chain is shown. */
export class TaskService extends GenTaskProgressService {
  declare readonly eventTypes: GenTaskProgressService['eventTypes'] & {
    TASK_INFO_INIT_OK: null;
    get_award_success: null;
    TASK_PROGRESS_CHANGE: null;
  };
  override getModuleId(): FeatureId {
    return FeatureId.Task;
  }
  override getGenDataType(): StoredValueType {
    return TaskProgress.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    onDataChange((type) => {
      if (type === this.getGenDataType()) this.fire('TASK_PROGRESS_CHANGE');
    });
    // Screens reload their tasks on this event.
    this.on('TPE_taskRefreshByDay', () => this.fire('TASK_INFO_INIT_OK'));
    this.fire('TASK_INFO_INIT_OK');
  }

  /** Returns the tasks to show. */
  getTasks(taskType: TaskCategory): TaskInfo[] {
    return taskType === TaskCategory.daily ? this.getDailyTasks() : this.getAchievements();
  }
  private getDailyTasks(): TaskInfo[] {
    return this.createTasks(TaskData.dailyTaskCfgs, getUserGenData().get(ClaimedTasks.daily));
  }
  /** Returns the achievements to show. Those of the same type are a chain, which shows only its first unclaimed one. */
  private getAchievements(): TaskInfo[] {
    const shownChains = new Set<number>();
    return this.createTasks(TaskData.achiveTaskBasicCfgs, this.getClaimedAchievements()).filter((task) => {
      if (task.isClaimed || shownChains.has(task.cfg.type)) return false;
      shownChains.add(task.cfg.type);
      return true;
    });
  }
  /** Joins the numbered lists in which claimed achievements are stored. */
  private getClaimedAchievements(): number[] {
    const playerData = getUserGenData();
    const ids: number[] = [];
    const lastListId = playerData.get(ClaimedTasks.lastAchievementListId);
    for (let listId = FIRST_ACHIEVEMENT_LIST; listId <= lastListId; listId++)
      ids.push(...playerData.get(ClaimedTasks.achievements(listId)));
    return ids;
  }
  /** Combines the rows of tasks with the player's progress. Leaves out tasks of locked features. */
  private createTasks(
    rows: readonly (DailyTaskRow | AchievementRow)[],
    claimedList: readonly number[],
  ): TaskInfo[] {
    const claimedIds = new Set(claimedList);
    return (
      [...rows]
        .sort((a, b) => a.id - b.id)
        // `jump` is the ID of the feature, or -1.
        .filter(({ jump: featureId }) => featureId === -1 || isFeatureUnlocked(featureId))
        .map((cfg): TaskInfo => {
          const progress = Math.min(getShownProgress(getUserGenData(), cfg), cfg.demand);
          const isClaimed = claimedIds.has(cfg.id);
          const haveReward = !isClaimed && progress >= cfg.demand;
          return { id: cfg.id, cfg, progress, isClaimed, haveReward };
        })
    );
  }
  checkHaveReward(taskType: TaskCategory): boolean {
    return this.getTasks(taskType).some((task) => task.haveReward);
  }

  /** Creates the response handler of a request that claims a reward. */
  private createClaimHandler(requestName: string, callback: RewardCallback) {
    return createRewardHandler(`${requestName} error`, (result, reward) => {
      this.fire('get_award_success');
      callback?.(result, reward);
    });
  }
  /** Claims the reward of a daily task. */
  getDailyTaskReward(id: number, callback: RewardCallback = null): void {
    ProtoSendHelper.instance.DailyTaskComplete(id, this.createClaimHandler('getDailyTaskReward', callback));
  }
  /** Claims the reward of an achievement. */
  getAchiveTaskReward(id: number, callback: RewardCallback = null): void {
    ProtoSendHelper.instance.AchievementComplete(
      id,
      this.createClaimHandler('getAchiveTaskReward', callback),
    );
  }
  addTaskProgress(taskType: number): void {
    ProtoSendHelper.instance.ClientAddTaskProgress(taskType);
  }
}
