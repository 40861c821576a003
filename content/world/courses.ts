// Courses of the campaign's battles: how many enemies come when.

type Wave = 0 | 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9;

/** Lists with a number per wave may end early. No more enemies of that kind come then. */
export interface Course {
  /** Number of leaders in each wave: the kind of monsters that shapes the level. */
  leaders: number[];
  /** Number of each of the three other kinds of monsters in each wave. */
  others: [number[], number[], number[]];
  /** Index of the wave in which the boss comes. */
  bossWave?: Wave;
  /** The same for the earlier boss, who returns in the last level of a chapter. */
  returningBossWave?: Wave;
  /** Factor for the strength of bosses. */
  bossStrength?: number;
  /** Factor for the hit points of the enemy's house. */
  houseHp?: number;
  /** Number of raiders in each wave. Only the first three levels have them. */
  raiders?: number[];
}

/** Start of each wave in seconds. Each wave also offers cards. The first waves come quickly. */
export const WAVE_STARTS = [0, 7, 15, 24, 34, 43, 52, 62, 72, 83];

/** Lets the compiler report mistakes in a course where they are, not where it is used. */
const defineCourses = <Name extends string>(courses: Record<Name, Course>): Record<Name, Course> => courses;
/** The levels in content/world/chapters.ts name their course. The order of these courses doesn't matter. */
export const COURSES = defineCourses({
  /** Teaches the game: more and more monsters come, so that the choice of cards decides the battle. */
  lesson: {
    leaders: [4, 4, 4, 5, 5, 7, 8, 10, 12, 16],
    others: [
      [0, 0, 1, 2, 4, 4, 6, 8, 10, 12],
      [0, 0, 0, 1, 1, 3, 4, 6, 8, 10],
      [0, 0, 0, 0, 1, 1, 3, 4, 6, 8],
    ],
    returningBossWave: 3,
    bossWave: 4,
    raiders: [6, 2],
  },
  /** The crowd soon reaches its full size, and keeps it. Archers lead it. */
  siege: {
    leaders: [3, 6, 9, 12, 13, 13, 14, 14, 14, 14],
    others: [
      [3, 3, 3, 4, 4, 4, 4, 4, 5, 5],
      [0, 1, 1, 2, 2, 2, 3, 3, 3, 3],
      [0, 0, 1, 2, 2, 2, 2, 3, 3, 3],
    ],
  },
  /** Fast monsters come before the team is complete. The damaged house then has to survive the last waves. */
  rush: {
    leaders: [0, 4, 8, 12, 12, 4, 4, 10, 16, 20],
    others: [
      [5, 3, 3, 3, 3, 2, 2, 4, 6, 8],
      [0, 0, 3, 3, 3, 1, 1, 3, 5, 7],
      [0, 0, 0, 2, 2, 1, 1, 2, 4, 6],
    ],
  },
  /** Two storms, with time to recover between them. */
  storms: {
    leaders: [2, 2, 2, 22, 26, 2, 2, 2, 18, 18],
    others: [
      [2, 1, 1, 8, 10, 1, 1, 1, 6, 6],
      [0, 0, 0, 4, 4, 0, 0, 0, 10, 10],
      [0, 0, 0, 0, 0, 0, 0, 0, 8, 8],
    ],
  },
  /** Giants with an escort. */
  giants: {
    leaders: [1, 1, 1, 2, 2, 2, 2, 2, 2, 2],
    others: [
      [1, 2, 2, 3, 3, 3, 4, 4, 5, 5],
      [0, 0, 1, 1, 2, 2, 3, 3, 4, 4],
      [0, 0, 0, 1, 1, 2, 2, 3, 3, 3],
    ],
  },
  /** The boss comes last, with a few guards. At the end of a chapter, the earlier boss returns before him. */
  boss: {
    leaders: [3, 4, 4, 5, 7, 9, 10, 10, 6, 5],
    others: [
      [1, 1, 1, 2, 4, 4, 5, 6, 3, 3],
      [0, 0, 1, 1, 2, 4, 4, 5, 3, 2],
      [0, 0, 0, 1, 2, 3, 4, 4, 2, 2],
    ],
    returningBossWave: 4,
    bossWave: 8,
    bossStrength: 1.4,
    // Otherwise strong players would destroy the house before the boss comes.
    houseHp: 60,
  },
  /** The boss leads the attack. His army follows when the team has just defeated him. */
  vanguard: {
    leaders: [3, 3, 2, 2, 4, 8, 12, 14, 14, 14],
    others: [
      [1, 1, 1, 1, 2, 4, 6, 7, 7, 7],
      [0, 0, 1, 1, 1, 2, 4, 5, 6, 6],
      [0, 0, 0, 0, 1, 2, 2, 3, 4, 5],
    ],
    returningBossWave: 2,
    bossWave: 4,
    bossStrength: 1.2,
    houseHp: 30,
  },
  /** A very strong boss with few companions. */
  duel: {
    leaders: [4, 4, 5, 5, 5, 3, 3, 3, 3, 3],
    others: [
      [1, 1, 2, 2, 3, 2, 2, 2, 2, 2],
      [0, 0, 1, 1, 2, 1, 1, 2, 2, 2],
      [0, 0, 0, 1, 1, 1, 1, 1, 1, 1],
    ],
    returningBossWave: 3,
    bossWave: 6,
    bossStrength: 2.2,
    houseHp: 60,
  },
  /** The crowd grows steadily, so that players can see in time whether their team is strong enough. */
  flood: {
    leaders: [2, 4, 6, 8, 10, 12, 14, 15, 16, 16],
    others: [
      [1, 1, 2, 3, 4, 5, 6, 7, 7, 7],
      [0, 1, 1, 2, 2, 3, 4, 4, 5, 5],
      [0, 0, 0, 1, 1, 2, 3, 3, 4, 4],
    ],
  },
  /** Most monsters come in the first half, before the team is complete. */
  ambush: {
    leaders: [5, 12, 16, 16, 10, 5, 5, 6, 8, 8],
    others: [
      [2, 4, 6, 6, 4, 2, 2, 3, 4, 4],
      [0, 2, 3, 4, 3, 1, 1, 2, 2, 3],
      [0, 0, 2, 3, 2, 1, 1, 1, 2, 2],
    ],
  },
  /** Few monsters. Each of them is strong, because the rating makes all courses equally hard. */
  elite: {
    leaders: [2, 3, 3, 4, 4, 5, 5, 6, 6, 7],
    others: [
      [1, 1, 2, 2, 2, 3, 3, 3, 3, 4],
      [0, 1, 1, 1, 2, 2, 2, 3, 3, 3],
      [0, 0, 1, 1, 1, 1, 2, 2, 2, 2],
    ],
  },
  /** Two kinds of monsters take turns, so that a single career of heroes can't win. */
  pairs: {
    leaders: [5, 0, 10, 0, 14, 0, 17, 0, 20, 0],
    others: [
      [0, 5, 0, 10, 0, 14, 0, 16, 0, 18],
      [0, 1, 1, 2, 2, 3, 3, 4, 4, 4],
      [0, 0, 1, 1, 2, 2, 2, 3, 3, 3],
    ],
  },
});
export type CourseName = keyof typeof COURSES;
