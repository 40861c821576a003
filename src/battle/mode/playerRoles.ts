// Creates the roles of a player: the house, the leader, and the heroes with the strength that their camps give them.

import type { CampId } from '../../base/ids';
import { UnitId } from '../../data/careers';
import { HeroData } from '../../data/heroData';
import { Attr } from '../../data/props';
import { getLevelGrowth, type Strength, unitOf } from '../../data/strength';
import { splitList } from '../../data/tables';
import { PLAYER_CAMP } from '../define/camps';
import { CreateMonsterData } from '../define/info/monsterData';
import type { RoleInfoRecord, SkillRecord } from '../define/info/roleRecord';
import { getHousePosition } from '../model/battleGeneralUtils';

export interface HeroState {
  heroId: number;
  level: number;
  star: number;
  strength: Strength;
}

/** Returns the strength that a training camp or the house has at a level. */
export function getBuildingStrength(building: number, level: number): Strength {
  const unit = unitOf(building);
  const growth = getLevelGrowth(building, level);
  if (!unit || !growth) throw new Error(`there is no level ${level} for building ${building}`);
  return { hp: unit.hp + growth.hp, atk: unit.atk + growth.atk };
}

export function setStrength(role: RoleInfoRecord, { hp, atk }: Strength): RoleInfoRecord {
  const props = role.propInfo.propValues;
  props[Attr.atk] = Math.floor(atk);
  props[Attr.hp] = props[Attr.maxHp] = Math.floor(hp);
  return role;
}

/**
 * Creates a role from the unit table, for either camp. Its position is a placeholder: houses and the soldiers of heroes get
 * another one, and leaders aren't on the field.
 */
export function createRole(unitId: number, campId: CampId, entityId: number): RoleInfoRecord {
  const { x, y } = getHousePosition(PLAYER_CAMP);
  const role = CreateMonsterData.createData(unitId, entityId, x, y);
  Object.assign(role.baseInfo, { campId, teamId: campId, vy: campId === PLAYER_CAMP ? -1 : 1 });
  // The player's roles come from the same table as the monsters, but a positive ID would mark them as such.
  role.defineData.monsterId = -1;
  return role;
}

export function createSkillRecord(id: number, level = 1): SkillRecord {
  const skill = CreateMonsterData.createSkillInfo(id);
  if (!skill) throw new Error(`there is no skill ${id}`);
  return { ...skill, skillLevel: level };
}

/** Returns the strength of a hero, a fraction of its camp's strength. The fraction grows with the stars. */
export function computeHeroStrength(heroId: number, star: number, camp: Strength): Strength {
  const hero = HeroData.getHeroCfg(heroId);
  const multipliers = hero && HeroData.getHeroAttributeStarCfg(hero.heroType, star, hero.heroQuality);
  if (!multipliers) throw new Error(`there is no hero ${heroId} with ${star} stars`);
  // The factors are in basis points.
  return {
    hp: (camp.hp * multipliers.hpMultiplier) / 10000,
    atk: (camp.atk * multipliers.attributeMultiplier) / 10000,
  };
}

export function createHeroRole(
  { heroId, level, star, strength }: HeroState,
  campId: CampId,
  entityId: number,
): RoleInfoRecord {
  const hero = HeroData.getHeroCfg(heroId);
  if (!hero) throw new Error(`there is no hero ${heroId}`);
  const role = setStrength(createRole(hero.soldierType, campId, entityId), strength);
  const skills = role.skillInfo!.skillInfoList;
  // Pairs of required stars and skill, such as "1:501#3:502".
  for (const pair of splitList(hero.skillId)) {
    const [requiredStar, id] = pair.split(':').map(Number);
    const hasSkill = skills.some(({ skillId }) => skillId === id);
    if (requiredStar <= star && !hasSkill) skills.push(createSkillRecord(id));
  }
  role.heroInfo = {
    id: entityId,
    defineId: heroId,
    quality: hero.heroQuality,
    level,
    star,
    dispatchTime: hero.dispatchTime,
    dispatchNum: hero.dispatchNum,
  };
  return role;
}

export function createHouseRole(
  strength: Strength,
  campId: CampId,
  entityId: number,
  skills: SkillRecord[] = [],
): RoleInfoRecord {
  const role = setStrength(createRole(UnitId.house, campId, entityId), strength);
  Object.assign(role.baseInfo, getHousePosition(campId));
  role.skillInfo!.skillInfoList.push(...skills);
  return role;
}

/** Creates the leader. Its skills are the tactics of the team. */
export function createLeaderRole(
  strength: Strength,
  campId: CampId,
  entityId: number,
  tactics: SkillRecord[],
): RoleInfoRecord {
  const role = setStrength(createRole(UnitId.leader, campId, entityId), strength);
  role.skillInfo = { skillInfoList: tactics };
  return role;
}
