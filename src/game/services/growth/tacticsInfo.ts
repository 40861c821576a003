// State of a tactic for the screens: tasks, upgrade cost, and the effects at each level.

import { HeroTacticsData, TaskData } from '../../../data/featureData';
import type { TacticItemRow, TacticRow, TacticTaskRow } from '../../../data/rows';
import { SkillData } from '../../../data/skillData';
import { TaskProgress } from '../../../data/storedValues';
import { splitList, splitNumbers } from '../../../data/tables';
import { UserUniqueMaterial } from '../../../projectCore/services/materials';
import { NoticeInfoUtil } from '../../../protocol/records/noticeInfo';
import { getUserGenData } from '../../registry/serviceMgr';
import type { ItemMaterial } from '../material/uniqueItemService';

export type HeroTacticsMaterial = ItemMaterial<TacticItemRow, TacticRow>;
/** Marks an empty column in the tables. */
const EMPTY_COLUMN = '-1';
const ALWAYS_UNLOCKED = -1;
/** Values of `type`. Tactics without tasks are granted by a feature, such as `FirstPay`. */
const UNLOCKED_BY_FEATURE = 0;
const UNLOCKED_BY_TASKS = 1;

/** Stored state of a tactic. */
export class UserHeroTacticsMaterial extends UserUniqueMaterial<HeroTacticsMaterial> {
  /** 0 if the player doesn't have the tactic. */
  level = 0;
  exp = 0;
  completedTaskList: number[] = [];

  override fromData(storedTactic: { level?: number; exp?: number; completedTaskList?: number[] }): void {
    this.level = storedTactic.level ?? 0;
    this.exp = storedTactic.exp ?? 0;
    this.completedTaskList = storedTactic.completedTaskList ?? [];
  }
  /** Does nothing, because `fromData` updates the tactic. */
  override updateMaterial(): void {}
  get skillId(): number {
    return this.gId;
  }
}

export const TacticsTaskState = { locked: 0, running: 1, claimable: 2, done: 3 } as const;
export interface TacticsTaskInfo {
  cfg: TacticTaskRow;
  conditionId: number;
  conditionNum: number;
  progressNum: number;
  /** Value of `TacticsTaskState`. */
  state: number;
  /** True if the task has a badge, because it can be completed. */
  red: boolean;
}
const getTaskProgress = (taskType: number): number => getUserGenData().get(TaskProgress.byId(taskType));

/** A tactic as the screens show it. Created again after each change. */
export class TacticsInfo {
  readonly id: number;
  readonly basicCfg: TacticRow | undefined;
  /** True if the player owns the prerequisite tactic, or there is none. */
  readonly lastUnlock: boolean;
  /** True if the player owns the tactic. */
  readonly unlock: boolean;
  readonly taskInfos: TacticsTaskInfo[];
  /** `UNLOCKED_BY_TASKS` or `UNLOCKED_BY_FEATURE`. */
  readonly type: number;
  /** True if a task can be completed. */
  readonly canTask: boolean;
  readonly skillMaxLevel: number;
  /** Materials for the next level. */
  readonly cost: string | undefined;
  /** Experience for the next level. */
  readonly proficiencyCost: number;
  readonly canLevelUp: boolean;

  constructor(
    readonly tacticsUserMaterial: UserHeroTacticsMaterial,
    isOwned: (skill: number) => boolean,
  ) {
    const { material, level, exp } = tacticsUserMaterial;
    this.id = material.id;
    this.basicCfg = material.basicCfg;
    const { condition = EMPTY_COLUMN, needTask = EMPTY_COLUMN } = this.basicCfg ?? {};
    // The condition is the ID of another tactic, which the player must own first.
    this.lastUnlock = condition === EMPTY_COLUMN || isOwned(Number(condition));
    this.unlock = level > 0;
    const hasTasks = needTask !== EMPTY_COLUMN;
    this.type = hasTasks ? UNLOCKED_BY_TASKS : UNLOCKED_BY_FEATURE;
    this.taskInfos = hasTasks ? this.buildTasks(needTask) : [];
    this.canTask = this.taskInfos.some(({ red }) => red);
    const costs = splitList(this.levelcfg?.cost);
    this.skillMaxLevel = costs.length + 1;
    this.cost = costs[level - 1];
    this.proficiencyCost = splitNumbers(this.levelcfg?.proficiencyCost)[level - 1] ?? 0;
    this.canLevelUp = this.unlock && !this.isMax && this.proficiencyCost > 0 && exp >= this.proficiencyCost;
  }
  get levelcfg() {
    return HeroTacticsData.getAdvancedLevelCfg(this.id);
  }
  get level(): number {
    return this.tacticsUserMaterial.level;
  }
  /** True if the tactic was learnt by its tasks, not granted by a costume. */
  get isLearnt(): boolean {
    const { completedTaskList } = this.tacticsUserMaterial;
    return this.taskInfos.length > 0 && this.taskInfos.every(({ cfg }) => completedTaskList.includes(cfg.id));
  }
  get isMax(): boolean {
    return this.level >= this.skillMaxLevel;
  }

  /** Returns the tasks of the tactic, claimable ones first. Owned tactics count as done. */
  private buildTasks(needTask: string): TacticsTaskInfo[] {
    const { running, claimable, locked, done } = TacticsTaskState;
    const stateOrder: number[] = [claimable, running, locked, done];
    return splitNumbers(needTask)
      .map((id) => HeroTacticsData.getHeroTacticsTaskCfg(id))
      .filter((row) => row !== undefined)
      .map((cfg): TacticsTaskInfo => {
        const progressNum = getTaskProgress(cfg.type);
        let state: number = progressNum >= cfg.demand ? claimable : running;
        if (this.unlock || this.tacticsUserMaterial.completedTaskList.includes(cfg.id)) state = done;
        else if (!this.lastUnlock) state = locked;
        const { type: conditionId, demand: conditionNum } = cfg;
        return { cfg, conditionId, conditionNum, progressNum, state, red: state === claimable };
      })
      .sort((a, b) => stateOrder.indexOf(a.state) - stateOrder.indexOf(b.state) || a.cfg.id - b.cfg.id);
  }

  /** Returns the effects and the cooldown at a level, starting with level 1. */
  private getTextAtLevel(level: number): { des: string; cd: string } {
    const values = splitList(this.levelcfg?.parameter).map((list) => list.split(',')[level - 1] ?? '');
    const prefix = SkillData.isAimed(this.id) ? '拖到战场上：' : '';
    return {
      des: prefix + NoticeInfoUtil.formatString(this.levelcfg?.des1 ?? '', values),
      cd: splitList(this.levelcfg?.cd)[level - 1] ?? '',
    };
  }
  get currentText(): { des: string; cd: string } {
    return this.getTextAtLevel(Math.max(1, this.level));
  }
  /** Texts of the next level. Null at the maximum level, and for tactics that the player doesn't have. */
  get nextText(): { des: string; cd: string } | null {
    return this.unlock && !this.isMax ? this.getTextAtLevel(this.level + 1) : null;
  }
  get textAtMaxLevel(): { des: string; cd: string } {
    return this.getTextAtLevel(this.skillMaxLevel);
  }
}

/**
 * Returns whether a tactic slot is unlocked. `condition` has the form "type:count|type:count", of which one must be
 * met.
 */
export function getSlotState(condition: string): { unlock: boolean; unlockTips: string } {
  const conditions = condition.split('|').map((pair) => pair.split(':').map(Number));
  const tips = conditions.flatMap(([type, count]) => {
    const name = type === ALWAYS_UNLOCKED ? undefined : TaskData.getTaskType(type)?.name;
    return name ? NoticeInfoUtil.formatString(name, [count]) : [];
  });
  return {
    unlock: conditions.some(([type, count]) => type === ALWAYS_UNLOCKED || getTaskProgress(type) >= count),
    unlockTips: tips.join('或'),
  };
}
