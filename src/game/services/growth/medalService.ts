import type { StoredValueType } from '../../../base/ids';
import { type BonusSums, getMedalBonuses } from '../../../data/bonuses';
import { formatEconomyValue, formatPercent, getEconomyEffectName } from '../../../data/economyEffects';
import { MedalData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { getShownProgress } from '../../../data/levelData';
import { PropNumberType } from '../../../data/props';
import { AttrData } from '../../../data/roleData';
import type { MedalRow, MedalTaskRow } from '../../../data/rows';
import { Medal, TaskProgress } from '../../../data/storedValues';
import { splitList, splitNumbers } from '../../../data/tables';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import { getUserGenData } from '../../registry/serviceMgr';
import {
  cacheByUserData,
  createRewardHandler,
  FeatureService,
  onDataChange,
  type RewardCallback,
  showAward,
} from '../featureService';

export const MedalTaskState = { locked: 0, running: 1, claimable: 2, done: 3 } as const;

export interface MedalTaskInfo {
  taskCfg: MedalTaskRow;
  progress: number;
  needProgress: number;
  /** Value of `MedalTaskState`. */
  state: number;
  /** True if the reward can be claimed, which a badge shows. */
  red: boolean;
}
export interface MedalInfo {
  /** Medal ID. The displayed number is `showlevel`. */
  level: number;
  showlevel: number;
  baseCfg: MedalRow;
  baseNextCfg: MedalRow | undefined;
  /** True for reached medals and the next one. */
  unlock: boolean;
  /** True for reached medals. */
  alreadyUp: boolean;
  /** True for medals that were surpassed before today, and therefore grant no daily reward. */
  isHistoryReward: boolean;
  /** True if today's reward was claimed. */
  dailyed: boolean;
  /** True if today's reward can be claimed. */
  canDaily: boolean;
  taskNeedCompleteNum: number;
  taskCompleteNum: number;
  /** True if all tasks of the next medal are complete, so that the player can reach it. */
  canUpgrade: boolean;
  /** Tasks, claimable ones first. */
  taskCfgs: MedalTaskInfo[];
  /** True if the reward of a task can be claimed. */
  canTask: boolean;
  /** True if the medal has a badge, because the player can claim something or reach it. */
  red: boolean;
  /** Descriptions of the bonuses. */
  currAttrs: string[];
}

/** Parses "id:value#id:value". */
const parsePairs = (text: string): number[][] => splitList(text).map((pair) => pair.split(':').map(Number));
function formatAttr(id: number, value: number): string {
  const isPercent = AttrData.getAttrCfgById(id)?.numberType === PropNumberType.PER_MILLION;
  return `兵营${AttrData.getAttrName(id)}：+${isPercent ? formatPercent(value) : value}`;
}
const formatEffect = (id: number, value: number): string =>
  `${getEconomyEffectName(id)}：+${formatEconomyValue(id, value)}`;

/** Medals are reached by completing tasks, and permanently improve camps and buildings. */
export class MedalService extends FeatureService {
  declare readonly eventTypes: FeatureService['eventTypes'] & { MEDAL_UPDATA_INFO: null };

  override getModuleId(): FeatureId {
    return FeatureId.Medal;
  }
  override getGenDataType(): StoredValueType {
    return Medal.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    onDataChange((type) => {
      if (type === this.getGenDataType() || type === TaskProgress.type) this.fire('MEDAL_UPDATA_INFO');
    });
  }

  /** Number of reached medals. */
  get level(): number {
    return this.read(Medal.level);
  }
  /** IDs of the medals whose reward was claimed today. */
  get rewardState(): readonly number[] {
    return this.read(Medal.claimedDailyRewards);
  }
  get taskCompleteIds(): readonly number[] {
    return this.read(Medal.completedTasks);
  }
  /** Number of reached medals at the start of the day. */
  get dailyMedalLevel(): number {
    return this.read(Medal.levelAtDayStart);
  }

  /** Returns all medals. */
  readonly getMedalInfo = cacheByUserData((): MedalInfo[] =>
    MedalData.medalBasicCfgs.map((row, i, rows) => this.createInfo(row, rows[i + 1])),
  );
  private createInfo(baseCfg: MedalRow, baseNextCfg: MedalRow | undefined): MedalInfo {
    const { id } = baseCfg;
    const { level } = this;
    // Medals are numbered from 1, and reached in order.
    const isAvailable = id - 1 <= level;
    const isReached = id <= level;
    const isClaimedToday = this.rewardState.includes(id);
    const canDaily = isReached && !isClaimedToday;
    const isSurpassed = id < this.dailyMedalLevel;
    const tasks = splitNumbers(baseCfg.needTask)
      .map((task) => this.createTaskInfo(task, { isAvailable, isReached }))
      .filter((task) => task !== null);
    const claimableTasks = tasks.filter(({ state }) => state === MedalTaskState.claimable);
    const doneTasks = tasks.filter(({ state }) => state === MedalTaskState.done);
    const openTasks = tasks.filter(
      ({ state }) => state === MedalTaskState.locked || state === MedalTaskState.running,
    );
    const canTask = claimableTasks.length > 0;
    const canUpgrade = isAvailable && !isReached && doneTasks.length === tasks.length;
    return {
      level: id,
      showlevel: Number(baseCfg.medalLevel),
      baseCfg,
      baseNextCfg,
      unlock: isAvailable,
      alreadyUp: isReached,
      isHistoryReward: isSurpassed,
      dailyed: isClaimedToday,
      canDaily,
      taskNeedCompleteNum: tasks.length,
      taskCompleteNum: doneTasks.length,
      canUpgrade,
      taskCfgs: [...claimableTasks, ...openTasks, ...doneTasks],
      canTask,
      red: canTask || canUpgrade || (canDaily && !isSurpassed),
      currAttrs: [
        ...parsePairs(baseCfg.heroProps1).map(([attr, value]) => formatAttr(attr, value)),
        ...parsePairs(baseCfg.buildingAdd1).map(([effect, value]) => formatEffect(effect, value)),
      ],
    };
  }
  private createTaskInfo(
    id: number,
    medal: { isAvailable: boolean; isReached: boolean },
  ): MedalTaskInfo | null {
    const taskCfg = MedalData.id2medalTaskConfigMap(id);
    if (!taskCfg) return null;
    const progress = getShownProgress(getUserGenData(), taskCfg);
    let state: number = MedalTaskState.running;
    if (!medal.isAvailable) state = MedalTaskState.locked;
    else if (medal.isReached || this.taskCompleteIds.includes(id)) state = MedalTaskState.done;
    else if (progress >= taskCfg.demand) state = MedalTaskState.claimable;
    const red = state === MedalTaskState.claimable;
    return { taskCfg, progress, needProgress: taskCfg.demand, state, red };
  }

  /** Bonuses of all reached medals for the camps, by attribute. */
  get heroAttrMap(): BonusSums {
    return getMedalBonuses(getUserGenData(), 'heroProps1');
  }
  /** Bonuses of all reached medals for the economy, by effect. */
  get buildAttrMap(): BonusSums {
    return getMedalBonuses(getUserGenData(), 'buildingAdd1');
  }
  get totalAttr(): string[] {
    const formatAll = (sums: BonusSums, format: typeof formatAttr): string[] =>
      Object.entries(sums).map(([id, value]) => format(Number(id), value));
    return [...formatAll(this.heroAttrMap, formatAttr), ...formatAll(this.buildAttrMap, formatEffect)];
  }
  /** Returns the next medal, or the last one if all are reached. */
  getCurrMedalInfo(): MedalInfo {
    const infos = this.getMedalInfo();
    return infos[Math.min(this.level, infos.length - 1)];
  }
  getCurrTaskInfo(): MedalTaskInfo | undefined {
    const { running, claimable } = MedalTaskState;
    return this.getCurrMedalInfo().taskCfgs.find(({ state }) => state === running || state === claimable);
  }
  /** Medal that the player can reach now, or else the last reached one. */
  get canUpLevel(): number {
    return this.getMedalInfo().find(({ canUpgrade }) => canUpgrade)?.level ?? this.level;
  }
  /** Returns whether any medal has a badge. */
  checkState(): boolean {
    return this.getMedalInfo().some(({ red }) => red);
  }
  checkUpgrade(): boolean {
    return this.getMedalInfo().some(({ canUpgrade }) => canUpgrade);
  }
  /** Returns whether the reward of any task can be claimed. */
  checkReward2(): boolean {
    return this.getMedalInfo().some(({ canTask }) => canTask);
  }
  /** Returns whether the player has all medals. */
  isComoleteAll(): boolean {
    return this.level >= MedalData.medalBasicCfgs.length;
  }

  MedalTakeDailyReward(medal: number, callback: RewardCallback = null): void {
    ProtoSendHelper.instance.MedalTakeDailyReward(
      medal,
      createRewardHandler('MedalTakeDailyReward error ', (result, reward) => {
        showAward(reward);
        callback?.(result, reward);
      }),
    );
  }
  MedalTaskComplete(task: number): void {
    ProtoSendHelper.instance.MedalTaskComplete(
      task,
      createRewardHandler('MedalTaskComplete error ', (_result, reward) => showAward(reward)),
    );
  }
  MedalLevelUp(): void {
    ProtoSendHelper.instance.MedalLevelUp(
      createRewardHandler('MedalLevelUp error ', (_result, reward) => {
        PopupModuleMgr.me.showAnnouncement(FeatureId.MedalUpgradeSucc, this.getMedalInfo()[this.level - 1]);
        showAward(reward);
      }),
    );
  }

  // All below is unused so far, meant for a badge that includes the daily rewards.
  checkReward(): boolean {
    return this.getMedalInfo().some(
      ({ canTask, canDaily, isHistoryReward: isSurpassed }) => canTask || (canDaily && !isSurpassed),
    );
  }
}
