// The castle: the house, and a camp for each career. Costs and skills are defined in
// `content/tables/castle.ts`.

import { HOUSE } from '../../src/data/careers';
import { CastleData } from '../../src/data/castleData';
import { castleFeatures } from '../../src/data/features';
import { toGoldCost } from '../../src/data/items';
import { getReachedLevel } from '../../src/data/levelData';
import { RoleData } from '../../src/data/roleData';
import { Camps, type StoredCamp } from '../../src/data/storedValues';
import { campLevel } from '../../src/data/strength';
import { type RequestHandlers, throwRequestError } from '../net/requestHandler';
import type { Player } from '../player/player';
import { addTaskProgress, TaskType } from './common/counters';
import { canPay, pay } from './common/materials';
import { requireFeatureUnlocked } from './common/modules';
import { storedCampOf } from './common/strength';

function requireBuilding(player: Player, id: number) {
  const row = CastleData.castleBuildingsCfg(id);
  if (!row) throwRequestError(`no building ${id}`);
  requireFeatureUnlocked(player, castleFeatures[id]);
  return row;
}
function updateCamp(player: Player, id: number, values: StoredCamp): void {
  player.set(Camps.byId(id), { ...storedCampOf(player, id), ...values });
}

/** Returns the price of the next level, or null at the highest one. */
function costOf(id: number, level: number): string | null {
  const row = CastleData.castleBuildingsCfg(id)!;
  // 1: prices of camps, 2: prices of the house.
  const price = CastleData.getCastleUpCost(id === HOUSE ? 2 : 1, level);
  if (!price || level >= (row.campLvMax ?? 0)) return null;
  const trainingBook = RoleData.getRoleCfg(row.mappingId ?? 0)?.unitLvUpCost;
  return `${trainingBook}:${price.cost1}#${toGoldCost(price.cost2)}`;
}

/** Returns the forms that a building can take: `campType` in the messages. */
function getUnlockedForms(player: Player, id: number): readonly number[] {
  return storedCampOf(player, id).unlockTypeList ?? [CastleData.castleBuildingsCfg(id)?.defaultAvatar ?? 0];
}

/** Returns the row of a skill of the house. Rejects the request if the skill is still locked. */
function requireSkill(player: Player, rowId: number) {
  requireBuilding(player, HOUSE);
  const row = CastleData.getUnitUnlockCfgList(HOUSE).find(
    ({ id, unlockSkill }) => id === rowId && unlockSkill,
  );
  if (!row || campLevel(player, HOUSE) < row.unlockLv) throwRequestError(`skill ${rowId} is still locked`);
  return row;
}

export const castleHandlers = {
  /** Raises a building by one level, or by as many as the player can pay for if `oneKeyFlag` is 1. */
  CampUpgrade(context, { campId, oneKeyFlag }) {
    const { player } = context;
    requireBuilding(player, campId);
    const levelBefore = campLevel(player, campId);
    let level = levelBefore;
    const canUpgrade = (): boolean => {
      const cost = costOf(campId, level);
      return cost !== null && canPay(player, cost);
    };
    do {
      pay(context, costOf(campId, level) ?? throwRequestError('highest level'));
      level++;
    } while (oneKeyFlag === 1 && canUpgrade());
    updateCamp(player, campId, { campLevel: level });
    addTaskProgress(context, TaskType.upgradeBuildings, level - levelBefore);
  },

  CampTypeUnlock(context, { campType }) {
    const { player } = context;
    const row = CastleData.getHouseFormById(campType) ?? throwRequestError(`no form ${campType}`);
    requireBuilding(player, row.campId);
    const unlockedForms = getUnlockedForms(player, row.campId);
    if (unlockedForms.includes(row.id)) throwRequestError('form is already unlocked');
    if (campLevel(player, row.campId) < row.unlockLv || getReachedLevel(player) < row.unlockDungeon)
      throwRequestError('form is still locked');
    // Despite its name, `unitType` is the price.
    pay(context, row.unitType);
    updateCamp(player, row.campId, { unlockTypeList: [...unlockedForms, row.id] });
  },
  CampTypeChange({ player }, { campId, campType }) {
    requireBuilding(player, campId);
    if (!getUnlockedForms(player, campId).includes(campType)) throwRequestError(`form ${campType} is locked`);
    updateCamp(player, campId, { campType });
  },

  /** Optional, because skills have level 1 as soon as the house has their `unlockLv`. Their `unlockCost` is empty. */
  CampSkillUnlock(context, { skillId }) {
    const { player } = context;
    const row = requireSkill(player, skillId);
    const levels = storedCampOf(player, HOUSE).skillInfoMap ?? {};
    if (levels[row.id]) throwRequestError('skill is already unlocked');
    pay(context, row.unlockCost);
    updateCamp(player, HOUSE, { skillInfoMap: { ...levels, [row.id]: 1 } });
  },
  CampSkillLevelUp(context, { skillId }) {
    const { player } = context;
    const row = requireSkill(player, skillId);
    const levels = storedCampOf(player, HOUSE).skillInfoMap ?? {};
    const level = levels[row.id] ?? 1;
    // The row of the highest level has no cost.
    const cost = CastleData.getBaseSkillLevelCfg(level)?.levelCost;
    if (!cost) throwRequestError('highest level');
    pay(context, cost);
    updateCamp(player, HOUSE, { skillInfoMap: { ...levels, [row.id]: level + 1 } });
  },
} satisfies RequestHandlers;
