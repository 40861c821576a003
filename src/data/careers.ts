// The careers of heroes, and the buildings of the castle: a camp trains each career, and the house is defended.

export const HeroCareer = { ALL: 0, Sword: 1, Pike: 2, Archer: 3, Cavalry: 4, Sorcerer: 5 } as const;
export type Career = 1 | 2 | 3 | 4 | 5;
export const careers: readonly Career[] = [1, 2, 3, 4, 5];
/** Each beats the next one, and the last the first. */
export const counterCycle: readonly Career[] = [1, 2, 4, 3, 5];
export const strongAgainst = (career: number): number =>
  counterCycle[(counterCycle.indexOf(career as Career) + 1) % counterCycle.length];
export const weakAgainst = (career: number): Career =>
  counterCycle.find((winner) => strongAgainst(winner) === career)!;
/** As a building, beside the camps. */
export const HOUSE = 6;

export const careerNames = ['全部', '剑士', '枪兵', '弓兵', '骑兵', '巫师'];
/** By career; the house comes last. */
export const buildingNames = ['', '剑士营', '枪兵营', '弓兵营', '骑兵营', '法师营', '基地'];

/** A team holds so many heroes, and so many of one career. */
export const TeamMaxHeroNum = 8;
export const sameFormationCareerNum = 2;

/** Units that no career trains. */
export const Unit = { house: 1101, enemyHouse: 1201, leader: 1301 } as const;
export const UnitKind = { common: 1, boss: 2 } as const;
