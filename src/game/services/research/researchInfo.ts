import { DateUtil } from '../../../base/dateUtil';
import { EconomyEffect, formatPercent } from '../../../data/economyEffects';
import { FurnaceData } from '../../../data/featureData';
import { PropNumberType } from '../../../data/props';
import { ResearchBranch } from '../../../data/research';
import { AttrData } from '../../../data/roleData';
import type { ResearchRow } from '../../../data/rows';
import { Research, ResearchLevels } from '../../../data/storedValues';
import { splitList } from '../../../data/tables';
import { getUserGenData } from '../../registry/serviceMgr';
import { canAfford } from '../featureService';

/**
 * Economy effects of research with absolute values: 1 to 3 add resources to single outposts. All others are
 * percentages, because no research has the effects 14 to 17.
 */
const ABSOLUTE_EFFECTS: readonly number[] = [1, 2, 3, EconomyEffect.pickaxeLimit];
const SECONDS_PER_MINUTE = 60;

export const NO_RESEARCH = -1;
interface RunningResearch {
  /** ID of the running research, or `NO_RESEARCH`. */
  research: number;
  finishTime: number;
}
export function getRunningResearch(branch: number): RunningResearch {
  const playerData = getUserGenData();
  return {
    research: playerData.get(Research.running(branch)),
    finishTime: playerData.get(Research.finishTime(branch)),
  };
}

/** An upgrade in the research tree. It is unlocked when all its prerequisites have their maximum level. */
export class ResearchInfo {
  /** ID of the research. */
  readonly type: number;
  readonly dependents: ResearchInfo[] = [];
  /** Depth in the tree. Roots have 0. */
  readonly hierarchy: number;

  constructor(
    readonly cfg: ResearchRow,
    readonly prerequisites: ResearchInfo[],
  ) {
    this.type = cfg.id;
    this.hierarchy = Math.max(0, ...prerequisites.map(({ hierarchy }) => hierarchy + 1));
    for (const prerequisite of prerequisites) prerequisite.dependents.push(this);
  }
  get name(): string {
    return this.cfg.name;
  }
  get branch(): number {
    return this.cfg.talentType;
  }
  get level(): number {
    return getUserGenData().get(ResearchLevels.byId(this.type));
  }
  get maxLevel(): number {
    return this.cfg.stage;
  }
  get isMaxLevel(): boolean {
    return this.level >= this.maxLevel;
  }
  get isUnlocked(): boolean {
    return this.prerequisites.every((prerequisite) => prerequisite.isMaxLevel && prerequisite.isUnlocked);
  }
  /** Returns whether this research directly requires the other one. */
  isRequired(other: ResearchInfo): boolean {
    return this.prerequisites.includes(other);
  }

  /** True while the research is running. */
  get isInResearch(): boolean {
    const { research, finishTime } = getRunningResearch(this.branch);
    return research === this.type && finishTime > DateUtil.getServerTimeInMs();
  }
  get finishTime(): number {
    return this.isInResearch ? getRunningResearch(this.branch).finishTime : 0;
  }
  get remainingTime(): number {
    return Math.max(0, this.finishTime - DateUtil.getServerTimeInMs());
  }
  get isUpgradable(): boolean {
    return this.isUnlocked && !this.isInResearch && !this.isMaxLevel && canAfford(this.cost);
  }
  /** Cost of the next level. */
  get cost(): string {
    return splitList(this.cfg.cost)[this.level] ?? '';
  }

  /** Returns the ID and the value of a level's effect, or null if it has none. */
  private getEffect(column: 'addEconomyValue' | 'addFightValue', level: number): [number, number] | null {
    // One effect per level: "id:value#id:value"
    const effect = splitList(this.cfg[column])[level - 1];
    if (!effect?.includes(':')) return null;
    const [id, value] = effect.split(':').map(Number);
    return [id, value];
  }
  /** Describes the bonus of a level. */
  private formatLevel(level: number): string {
    const isEconomy = this.branch === ResearchBranch.economy;
    const effect = this.getEffect(isEconomy ? 'addEconomyValue' : 'addFightValue', level);
    if (!effect) return this.formatRule(level);
    const [id, value] = effect;
    const isPercentEffect = isEconomy
      ? !ABSOLUTE_EFFECTS.includes(id)
      : AttrData.getAttrCfgById(id)?.numberType === PropNumberType.PER_MILLION;
    const isPercent = this.cfg.isPersent === 1 || isPercentEffect;
    return isPercent ? formatPercent(value) : String(value);
  }
  /** Describes research that changes a battle rule. */
  private formatRule(level: number): string {
    const id = splitList(this.cfg.battleValue)[level - 1];
    const value = id === undefined ? undefined : FurnaceData.getBattleEventConfigById(id)?.value;
    if (value === undefined) return '';
    // Percentages are in basis points. Other values count how often something is allowed.
    return this.cfg.isPersent === 1 ? `${Number(value) / 100}%` : `${value}次`;
  }
  /** Bonus of the current level. Empty at level 0. */
  get currentBonusText(): string {
    return this.formatLevel(this.level);
  }
  get nextBonusText(): string {
    return this.formatLevel(this.level + 1);
  }

  // All below is unused so far, meant for screens that show the duration without bonuses, and the bonuses of the
  // current level.
  /** Duration of the next level in seconds, without bonuses. */
  get time(): number {
    return SECONDS_PER_MINUTE * Number(splitList(this.cfg.costTime)[this.level] ?? 0);
  }
  get currAddEconomyArr(): [number, number] | null {
    return this.getEffect('addEconomyValue', this.level);
  }
  get currAddFightArr(): [number, number] | null {
    return this.getEffect('addFightValue', this.level);
  }
}

/** Creates all research, prerequisites first. */
export function buildResearch(rows: readonly ResearchRow[]): ResearchInfo[] {
  const rowsById = new Map(rows.map((row) => [row.id, row]));
  const researchById = new Map<number, ResearchInfo>();
  /** Research whose prerequisites are being created, to detect cycles. */
  const pendingIds: number[] = [];
  const createWithPrerequisites = (id: number): ResearchInfo | null => {
    const row = rowsById.get(id);
    if (!row) return null;
    const existingInfo = researchById.get(id);
    if (existingInfo) return existingInfo;
    if (pendingIds.includes(id)) {
      console.error(`锻造升级配置存在循环依赖 (${pendingIds.join(', ')})`);
      return null;
    }
    pendingIds.push(id);
    // "id:level#id:level"
    const prerequisites = splitList(row.preconditions)
      .map((entry) => createWithPrerequisites(Number(entry.split(':')[0])))
      .filter((prerequisite) => prerequisite !== null);
    const info = new ResearchInfo(row, prerequisites);
    pendingIds.pop();
    researchById.set(id, info);
    return info;
  };
  for (const { id } of rows) createWithPrerequisites(id);
  return [...researchById.values()];
}
