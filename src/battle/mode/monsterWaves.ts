// Plans the waves of monsters, in groups that are spread over the duration of the wave.

import { MonsterType } from '../../data/levelData';

/** Time between the warning and the boss. */
export const BOSS_WARNING_MS = 5000;

/** A type of monster in a level. */
export interface SpawnEntry {
  id: number;
  /** Unit ID of the spawned monster. */
  bornMonster: number;
  monsterType: number;
  /** Increase of attack and hit points in this level ("barrier"), as fractions. */
  barrierAtkParm: number;
  barrierHpParm: number;
  /** Further increase with each wave or floor. */
  atkParm: number;
  hpParm: number;
  /** Not a type, but the position of the monster's count in `WavePlan.counts`, from 1. */
  bornType: number;
}

/** Monsters that appear at the same time. */
export interface SpawnGroup {
  /** One entry per monster. */
  cfgs: SpawnEntry[];
  index: number;
  /** Spawn time in ms, on the clock `RecordModel.battleRecordTime`. */
  time: number;
  /** Time of a boss's warning, on the same clock. */
  bossTime?: number;
}

interface WavePlan {
  /** Number of monsters per entry, such as "5:0:1". */
  counts: string;
  start: number;
  duration: number;
  /** Minimum and maximum size of a group. The last group of an entry can be smaller. */
  turnMin: number;
  turnMax: number;
}

export const isBossGroup = (group: SpawnGroup): boolean => group.cfgs[0].monsterType === MonsterType.boss;

/** Uses no random number if all groups have one monster. */
function drawGroupSize({ turnMin, turnMax }: WavePlan, random: () => number): number {
  if (turnMax <= 1) return 1;
  return Math.max(Math.floor(random() * (turnMax - turnMin + 1) + turnMin), 1);
}

/** Creates groups of random size, in the order of the entries. */
export function planWave(
  plan: WavePlan,
  entriesByBornType: ReadonlyMap<number, SpawnEntry>,
  random: () => number,
): SpawnGroup[] {
  const groups: SpawnEntry[][] = [];
  for (const [index, countText] of plan.counts.split(':').entries()) {
    const bornType = index + 1;
    const entry = entriesByBornType.get(bornType);
    let remainingMonsters = Number(countText) || 0;
    if (!entry || entry.monsterType === MonsterType.house) continue;
    while (remainingMonsters > 0) {
      const groupSize = Math.min(drawGroupSize(plan, random), remainingMonsters);
      groups.push(new Array(groupSize).fill(entry));
      remainingMonsters -= groupSize;
    }
  }
  const interval = plan.duration / groups.length;
  return groups.map((cfgs, index) => ({ cfgs, index, time: Math.floor(plan.start + interval * index) }));
}
