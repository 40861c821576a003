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

/** Creates groups of random size, in the order of the entries. */
export function planWave(
  { counts, start, duration, turnMin, turnMax }: WavePlan,
  entries: ReadonlyMap<number, SpawnEntry>,
  random: () => number,
): SpawnGroup[] {
  const groups: SpawnEntry[][] = [];
  for (const [index, countText] of counts.split(':').entries()) {
    const entry = entries.get(index + 1);
    let remainingMonsters = Number(countText) || 0;
    if (!entry || entry.monsterType === MonsterType.house) continue;
    while (remainingMonsters > 0) {
      const randomSize = turnMax <= 1 ? 1 : Math.floor(random() * (turnMax - turnMin + 1) + turnMin);
      const groupSize = Math.min(Math.max(randomSize, 1), remainingMonsters);
      groups.push(new Array(groupSize).fill(entry));
      remainingMonsters -= groupSize;
    }
  }
  const interval = duration / groups.length;
  return groups.map((cfgs, index) => ({ cfgs, index, time: Math.floor(start + interval * index) }));
}
