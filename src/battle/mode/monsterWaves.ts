// Plan of the enemy's waves: who comes when, in groups, spread over the time of the wave.

import { MonsterType } from '../../data/levelData';

/** ms between the warning and the boss. */
export const BOSS_WARNING_MS = 5000;

/** One kind of enemy of a level. */
export interface RefreshEntry {
  id: number;
  bornMonster: number;
  monsterType: number;
  barrierAtkParm: number;
  barrierHpParm: number;
  atkParm: number;
  hpParm: number;
  bornType: number;
}

/** Enemies that enter together. */
export interface RefreshGroup {
  /** One entry for each monster. */
  cfgs: RefreshEntry[];
  index: number;
  /** ms of battle record time. */
  time: number;
  /** For a boss: when its warning is shown, in the same time. */
  bossTime?: number;
}

interface WavePlan {
  /** How many of each kind, "5:0:1". */
  counts: string;
  start: number;
  duration: number;
  turnMin: number;
  turnMax: number;
}

export const isBossGroup = (group: RefreshGroup): boolean => group.cfgs[0].monsterType === MonsterType.boss;

/** Groups of random size, in the order of the kinds. Draws one number for each group. */
export function planWave(
  { counts, start, duration, turnMin, turnMax }: WavePlan,
  entries: ReadonlyMap<number, RefreshEntry>,
  draw: () => number,
): RefreshGroup[] {
  const groups: RefreshEntry[][] = [];
  for (const [place, text] of counts.split(':').entries()) {
    const entry = entries.get(place + 1);
    let left = Number(text) || 0;
    if (!entry || entry.monsterType === MonsterType.house) continue;
    while (left > 0) {
      const size = turnMax <= 1 ? 1 : Math.floor(draw() * (turnMax - turnMin + 1) + turnMin);
      const taken = Math.min(Math.max(size, 1), left);
      groups.push(new Array(taken).fill(entry));
      left -= taken;
    }
  }
  const interval = duration / groups.length;
  return groups.map((cfgs, index) => ({ cfgs, index, time: Math.floor(start + interval * index) }));
}
