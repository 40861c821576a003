// What the screens know of a tactic: how it is unlocked and raised, and what it does at each level.

import { TaskProgress } from '../../../data/cells';
import { HeroTacticsData, TaskData } from '../../../data/featureData';
import { SkillData } from '../../../data/levelData';
import type {
  FightSkillBasicSettingRow,
  FightSkillItemsRow,
  FightSkillTaskSettingRow,
} from '../../../data/rows';
import { splitList, splitNumbers } from '../../../data/tables';
import { UserUniqueMaterial } from '../../../projectCore/services/materials';
import { NoticeInfoUtil } from '../../../protocol/records/noticeInfo';
import { getUserGenData } from '../../framework/serviceMgr';
import type { ItemMaterial } from '../uniqueItemService';

export type HeroTacticsMaterial = ItemMaterial<FightSkillItemsRow, FightSkillBasicSettingRow>;
const NONE = '-1';
const ALWAYS_UNLOCKED = -1;

export class UserHeroTacticsMaterial extends UserUniqueMaterial<HeroTacticsMaterial> {
  /** 0 when the player doesn't have the tactic yet. */
  level = 0;
  exp = 0;
  completedTaskList: number[] = [];

  override fromData(cell: { level?: number; exp?: number; completedTaskList?: number[] }): void {
    this.level = cell.level ?? 0;
    this.exp = cell.exp ?? 0;
    this.completedTaskList = cell.completedTaskList ?? [];
  }
  override updateMaterial(): void {}
  get skillId(): number {
    return this.gId;
  }
}

export const TacticsTaskState = { locked: 0, running: 1, claimable: 2, done: 3 } as const;
export interface TacticsTaskInfo {
  cfg: FightSkillTaskSettingRow;
  conditionId: number;
  conditionNum: number;
  progressNum: number;
  state: number;
  red: boolean;
}
const progressOf = (taskType: number): number => getUserGenData().get(TaskProgress.at(taskType));

export class TacticsInfo {
  readonly id: number;
  readonly basicCfg: FightSkillBasicSettingRow | undefined;
  /** Whether the player has the tactic that must come before this one. */
  readonly lastUnlock: boolean;
  readonly unlock: boolean;
  readonly taskInfos: TacticsTaskInfo[];
  /** How the tactic is learnt; 0 means without tasks. */
  readonly type: number;
  readonly canTask: boolean;
  readonly skillMaxLevel: number;
  readonly cost: string | undefined;
  readonly proficiencyCost: number;
  readonly canLevelUp: boolean;

  constructor(
    readonly tacticsUserMaterial: UserHeroTacticsMaterial,
    isOwned: (skill: number) => boolean,
  ) {
    const { material, level, exp } = tacticsUserMaterial;
    this.id = material.id;
    this.basicCfg = material.basicCfg;
    const { condition = NONE, needTask = NONE } = this.basicCfg ?? {};
    this.lastUnlock = String(condition) === NONE || isOwned(Number(condition));
    this.unlock = level > 0;
    this.type = String(needTask) === NONE ? 0 : 1;
    this.taskInfos = this.type === 0 ? [] : this.buildTasks(needTask);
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
  /** Whether the tactic was learnt by its tasks, not got with an outfit. */
  get isLearnt(): boolean {
    const { completedTaskList } = this.tacticsUserMaterial;
    return this.taskInfos.length > 0 && this.taskInfos.every(({ cfg }) => completedTaskList.includes(cfg.id));
  }
  get isMax(): boolean {
    return this.level >= this.skillMaxLevel;
  }

  private buildTasks(needTask: string): TacticsTaskInfo[] {
    const { running, claimable, locked, done } = TacticsTaskState;
    const order = [claimable, running, locked, done];
    return splitNumbers(needTask)
      .flatMap((id) => HeroTacticsData.getHeroTacticsTaskCfg(id) ?? [])
      .map((cfg): TacticsTaskInfo => {
        const progressNum = progressOf(cfg.type);
        let state: number = progressNum >= cfg.demand ? claimable : running;
        if (this.unlock || this.tacticsUserMaterial.completedTaskList.includes(cfg.id)) state = done;
        else if (!this.lastUnlock) state = locked;
        const { type: conditionId, demand: conditionNum } = cfg;
        return { cfg, conditionId, conditionNum, progressNum, state, red: state === claimable };
      })
      .sort((a, b) => order.indexOf(a.state as 0) - order.indexOf(b.state as 0) || a.cfg.id - b.cfg.id);
  }

  /** The effects and the waiting time at a level, counted from 1. */
  private textAtLevel(level: number): { des: string; cd: string } {
    const values = splitList(this.levelcfg?.parameter).map((list) => list.split(',')[level - 1] ?? '');
    const way = SkillData.isAimed(this.id) ? '拖到战场上：' : '';
    return {
      des: way + NoticeInfoUtil.formatString(this.levelcfg?.des1 ?? '', values),
      cd: splitList(this.levelcfg?.cd)[level - 1] ?? '',
    };
  }
  get currentText(): { des: string; cd: string } {
    return this.textAtLevel(Math.max(1, this.level));
  }
  /** The effects at the next level; null at the top level, and for tactics that the player doesn't have. */
  get nextText(): { des: string; cd: string } | null {
    return this.unlock && !this.isMax ? this.textAtLevel(this.level + 1) : null;
  }
  get textAtMaxLevel(): { des: string; cd: string } {
    return this.textAtLevel(this.skillMaxLevel);
  }
}

/** Whether a place for a tactic is open. `condition` is written "type:count|type:count", and any of these is enough. */
export function slotState(condition: string): { unlock: boolean; unlockTips: string } {
  const ways = condition.split('|').map((way) => way.split(':').map(Number));
  const tips = ways.flatMap(([type, count]) => {
    const name = type === ALWAYS_UNLOCKED ? undefined : TaskData.getTaskType(type)?.name;
    return name ? NoticeInfoUtil.formatString(name, [count]) : [];
  });
  return {
    unlock: ways.some(([type, count]) => type === ALWAYS_UNLOCKED || progressOf(type) >= count),
    unlockTips: tips.join('或'),
  };
}
