// Careers of heroes, and buildings of the castle: a training camp for each career, and the house, which is defended.

export const HeroCareer = { ALL: 0, Sword: 1, Pike: 2, Archer: 3, Cavalry: 4, Sorcerer: 5 } as const;
export type Career = 1 | 2 | 3 | 4 | 5;
export const careers: readonly Career[] = [1, 2, 3, 4, 5];
/** Each career is strong against the next one, and the last one against the first. */
export const counterCycle: readonly Career[] = [1, 2, 4, 3, 5];
export const getWeakerCareer = (career: number): number =>
  counterCycle[(counterCycle.indexOf(career as Career) + 1) % counterCycle.length];
export const getStrongerCareer = (career: number): Career =>
  counterCycle.find((candidate) => getWeakerCareer(candidate) === career)!;
/** Building ID of the house. The IDs of the camps are those of their careers. */
export const HOUSE = 6;

export const careerNames = ['全部', '剑士', '枪兵', '弓兵', '骑兵', '巫师'];
/** Names by building ID. */
export const buildingNames = ['', '剑士营', '枪兵营', '弓兵营', '骑兵营', '法师营', '基地'];

/** Maximum number of heroes in a team. */
export const TeamMaxHeroNum = 8;
/** Maximum number of heroes with the same career in a team. */
export const sameFormationCareerNum = 2;

/** IDs of the units without a career. */
export const UnitId = { house: 1101, enemyHouse: 1201, leader: 1301 } as const;
export const UnitKind = { common: 1, boss: 2 } as const;
