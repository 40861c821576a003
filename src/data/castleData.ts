import { byId, cacheByTables, groupBy, indexBy, rowsOf, splitNumbers } from './tables';

const buildingById = byId('unitAttributeStrengthenSetting');
const buildingByLevel = indexBy('unitAttributeStrengthenSetting', (row) => `${row.unitType}_${row.level}`);
const upgradeCosts = indexBy('unitLvUpCost', (row) => `${row.type}_${row.level}`);
const compareUnlockLevels = (a: { unlockLv: number }, b: { unlockLv: number }): number =>
  a.unlockLv - b.unlockLv;
const unlocksByBuilding = groupBy('unitUnlockSetting', (row) => row.unitType, compareUnlockLevels);
const formsByBuilding = groupBy('towerUnlockSetting', (row) => row.campId, compareUnlockLevels);
const houseFormMap = cacheByTables(() => new Map(rowsOf('towerUnlockSetting').map((row) => [row.id, row])));

/** Buildings of the castle: 1 to 5 are the camps of the careers, 6 is the house. */
export const CastleData = {
  /** Builds the lookup by ID now, instead of on first use. */
  init(): void {
    buildingById(1);
  },
  castleBuildingsCfg: buildingById,
  getCastleBuildingCfg: (building: number, level: number) => buildingByLevel(`${building}_${level}`),
  getCastleUpCost: (type: number, level: number) => upgradeCosts(`${type}_${level}`),
  getUnitUnlockCfgList: (building: number) => unlocksByBuilding(building) ?? [],
  getHouseFormById: byId('towerUnlockSetting'),
  getTowerUnlockCfgList: (campId: number) => [...(formsByBuilding(campId) ?? [])],
  getBaseSkillLevelCfg: indexBy('baseSkillLevelSetting', (row) => row.level),
  /** Returns the forms of the house that have a skill. */
  getFormsWithSkill: (skill: number) =>
    rowsOf('towerUnlockSetting').filter(({ effectSkill }) => splitNumbers(effectSkill).includes(skill)),
  /** Returns the ID of the form for sale that a skill of the house requires, or null if all forms have the skill. */
  findRequiredForm: (skill: string): number | null =>
    CastleData.getFormsWithSkill(Number(skill)).find(({ unitType: price }) => price)?.id ?? null,
  /** Returns whether the house has a skill in battle while it uses this form, once it has learnt the skill. */
  hasFormSkill(houseForm: number, skill: string): boolean {
    const requiredForm = CastleData.findRequiredForm(skill);
    return requiredForm === null || requiredForm === houseForm;
  },

  // All below is unused so far, meant for screens that need other lookups of camps and their skills.
  get castleBuildingsCfgs() {
    return rowsOf('unitAttributeStrengthenSetting');
  },
  getUnitUnlockCfg: (building: number, unlockLv: number) =>
    unlocksByBuilding(building)?.findLast((row) => row.unlockLv === unlockLv),
  getUnitUnlockCfgMap: (building: number) =>
    new Map((unlocksByBuilding(building) ?? []).map((row) => [row.unlockLv, row])),
  getTowerUnlockCfg: (campId: number, unlockLv: number) =>
    formsByBuilding(campId)?.findLast((row) => row.unlockLv === unlockLv),
  get towerUnlockMap() {
    return houseFormMap();
  },
  /** Maps row IDs to skill IDs, and back. */
  getCampId2SkillIdMap: (building: number): Map<number, number> =>
    new Map((unlocksByBuilding(building) ?? []).map((row) => [row.id, Number(row.unlockSkill)])),
  getCampSkillId2IdMap: (building: number): Map<number, number> =>
    new Map((unlocksByBuilding(building) ?? []).map((row) => [Number(row.unlockSkill), row.id])),
};
