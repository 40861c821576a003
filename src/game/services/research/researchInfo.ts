import { DateUtil } from '../../../base/dateUtil';
import { Research, ResearchLevels } from '../../../data/cells';
import { percentText } from '../../../data/economyEffects';
import { FurnaceData } from '../../../data/featureData';
import { PropNumberType } from '../../../data/props';
import { ResearchBranch } from '../../../data/research';
import { AttrData } from '../../../data/roleData';
import type { ForgeSettingRow } from '../../../data/rows';
import { splitList } from '../../../data/tables';
import { getUserGenData } from '../../framework/serviceMgr';
import { canAfford } from '../featureService';

/** These effects are written as plain numbers, whatever their row says. */
const PLAIN_NUMBER_EFFECTS = [1, 2, 3, 11];
const MINUTE = 60;

export interface RunningResearch {
  /** The running research; -1 for none. */
  research: number;
  finishTime: number;
}
export function runningOf(branch: number): RunningResearch {
  const data = getUserGenData();
  return {
    research: data.get(Research.running(branch)),
    finishTime: data.get(Research.finishTime(branch)),
  };
}

/** One field of the tree of research. */
export class ResearchInfo {
  readonly type: number;
  readonly dependents: ResearchInfo[] = [];
  /** How many steps the field lies below the root of the tree. */
  readonly hierarchy: number;

  constructor(
    readonly cfg: ForgeSettingRow,
    readonly prerequisites: ResearchInfo[],
  ) {
    this.type = cfg.id;
    this.hierarchy = prerequisites.reduce((max, { hierarchy }) => Math.max(max, hierarchy + 1), 0);
    for (const earlier of prerequisites) earlier.dependents.push(this);
  }
  get name(): string {
    return this.cfg.name;
  }
  get branch(): number {
    return this.cfg.talentType;
  }
  get level(): number {
    return getUserGenData().get(ResearchLevels.at(this.type));
  }
  get maxLevel(): number {
    return this.cfg.stage;
  }
  get isMaxLevel(): boolean {
    return this.level >= this.maxLevel;
  }
  get isUnlocked(): boolean {
    return this.prerequisites.every((earlier) => earlier.isMaxLevel && earlier.isUnlocked);
  }
  isRequired(other: ResearchInfo): boolean {
    return this.prerequisites.includes(other);
  }

  get isInResearch(): boolean {
    const { research, finishTime } = runningOf(this.branch);
    return research === this.type && finishTime > DateUtil.getServerTimeInMs();
  }
  get finishTime(): number {
    return this.isInResearch ? runningOf(this.branch).finishTime : 0;
  }
  get remainingTime(): number {
    return Math.max(0, this.finishTime - DateUtil.getServerTimeInMs());
  }
  get isUpgradable(): boolean {
    return this.isUnlocked && !this.isInResearch && !this.isMaxLevel && canAfford(this.cost);
  }
  /** What the next level costs. */
  get cost(): string {
    return splitList(this.cfg.cost)[this.level] ?? '';
  }

  /** The effect and the value of a level; null when it has none. */
  private pairAt(column: 'addEconomyValue' | 'addFightValue', level: number): [number, number] | null {
    const [id, value] = (splitList(this.cfg[column])[level - 1] ?? '').split(':').map(Number);
    return value === undefined ? null : [id, value];
  }
  private textAt(level: number): string {
    const isEconomy = this.branch === ResearchBranch.economy;
    const pair = this.pairAt(isEconomy ? 'addEconomyValue' : 'addFightValue', level);
    if (!pair) return this.ruleTextAt(level);
    const [id, value] = pair;
    const isShare = isEconomy
      ? !PLAIN_NUMBER_EFFECTS.includes(id)
      : AttrData.getAttrCfgById(id)?.numberType === PropNumberType.PER_MILLION;
    return this.cfg.isPersent === 1 || isShare ? percentText(value) : String(value);
  }
  /** The text of a research that changes a rule of the battle. */
  private ruleTextAt(level: number): string {
    const id = splitList(this.cfg.battleValue)[level - 1];
    const value = id === undefined ? undefined : FurnaceData.getBattleEventConfigById(id)?.value;
    if (value === undefined) return '';
    return this.cfg.isPersent === 1 ? `${Number(value) / 100}%` : `${value}次`;
  }
  /** What the research does now; empty before its first level. */
  get currText(): string {
    return this.textAt(this.level);
  }
  get nextText(): string {
    return this.textAt(this.level + 1);
  }

  // Unused so far: for screens that tell what the next level takes without any help, and what the
  // current one adds.
  /** Seconds. */
  get time(): number {
    return MINUTE * Number(splitList(this.cfg.costTime)[this.level] ?? 0);
  }
  get currAddEconomyArr(): [number, number] | null {
    return this.pairAt('addEconomyValue', this.level);
  }
  get currAddFightArr(): [number, number] | null {
    return this.pairAt('addFightValue', this.level);
  }
}

/** All research, each field after those that it needs. */
export function buildResearch(rows: readonly ForgeSettingRow[]): ResearchInfo[] {
  const byId = new Map(rows.map((row) => [row.id, row]));
  const built = new Map<number, ResearchInfo>();
  const open: number[] = [];
  const resolve = (id: number): ResearchInfo | null => {
    const row = byId.get(id);
    if (!row) return null;
    const known = built.get(id);
    if (known) return known;
    if (open.includes(id)) {
      console.error(`锻造升级配置存在循环依赖 (${open.join(', ')})`);
      return null;
    }
    open.push(id);
    const needed = splitList(row.preconditions).map((entry) => Number(entry.split(':')[0]));
    const info = new ResearchInfo(
      row,
      needed.flatMap((each) => resolve(each) ?? []),
    );
    open.pop();
    built.set(id, info);
    return info;
  };
  for (const { id } of rows) resolve(id);
  return [...built.values()];
}
