import { byId, groupBy, indexBy, once, rowsOf, splitNumbers } from './tables';

const building = byId('unitAttributeStrengthenSetting');
const buildingLevel = indexBy('unitAttributeStrengthenSetting', (row) => `${row.unitType}_${row.level}`);
const upCost = indexBy('unitLvUpCost', (row) => `${row.type}_${row.level}`);
const byLevel = (a: { unlockLv: number }, b: { unlockLv: number }): number => a.unlockLv - b.unlockLv;
const unlocks = groupBy('unitUnlockSetting', (row) => row.unitType, byLevel);
const towers = groupBy('towerUnlockSetting', (row) => row.campId, byLevel);
const tower = byId('towerUnlockSetting');
const towerMap = once(() => new Map(rowsOf('towerUnlockSetting').map((row) => [row.id, row])));
const skillLevel = indexBy('baseSkillLevelSetting', (row) => row.level);

/** Houses of the castle: camps 1 to 5 train the careers, 6 is the base. */
export const CastleData = {
  init(): void {
    building(1);
  },
  castleBuildingsCfg: building,
  getCastleBuildingCfg: (unitType: number, level: number) => buildingLevel(`${unitType}_${level}`),
  getCastleUpCost: (type: number, level: number) => upCost(`${type}_${level}`),
  getUnitUnlockCfgList: (unitType: number) => unlocks(unitType) ?? [],
  getTowerUnlockCfgById: tower,
  getTowerUnlockCfgList: (campId: number) => [...(towers(campId) ?? [])],
  getBaseSkillLevelCfg: skillLevel,
  /** Skills that the house has only in a form that must be bought. */
  get formSkills(): number[] {
    return rowsOf('towerUnlockSetting').flatMap((row) => (row.unitType ? splitNumbers(row.effectSkill) : []));
  },

  // Unused so far: for screens that look up camps and their skills in other ways.
  get castleBuildingsCfgs() {
    return rowsOf('unitAttributeStrengthenSetting');
  },
  getUnitUnlockCfg: (unitType: number, unlockLv: number) =>
    unlocks(unitType)?.findLast((row) => row.unlockLv === unlockLv),
  getUnitUnlockCfgMap: (unitType: number) =>
    new Map((unlocks(unitType) ?? []).map((row) => [row.unlockLv, row])),
  getTowerUnlockCfg: (campId: number, unlockLv: number) =>
    towers(campId)?.findLast((row) => row.unlockLv === unlockLv),
  get towerUnlockMap() {
    return towerMap();
  },
  /** Camp-skill row to skill, and back. */
  getCampId2SkillIdMap: (unitType: number): Map<number, number> =>
    new Map((unlocks(unitType) ?? []).map((row) => [row.id, Number(row.unlockSkill)])),
  getCampSkillId2IdMap: (unitType: number): Map<number, number> =>
    new Map((unlocks(unitType) ?? []).map((row) => [Number(row.unlockSkill), row.id])),
};
