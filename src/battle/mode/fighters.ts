// Everybody a player brings into a battle: the house, the leader, and the heroes as strong as their camps make them.

import type { CampId } from '../../base/ids';
import { Unit } from '../../data/careers';
import { HeroData } from '../../data/heroData';
import { Attr } from '../../data/props';
import { levelGrowth, type Strength, unitOf } from '../../data/strength';
import { splitList } from '../../data/tables';
import { PLAYER } from '../define/camps';
import { CreateMonsterData } from '../define/info/monsterData';
import type { RoleInfoRecord, SkillRecord } from '../define/info/roleRecord';

interface HeroState {
  heroId: number;
  level: number;
  star: number;
  strength: Strength;
}

const MIDDLE = 293;
const OWN_HOUSE_Y = 883;
const OTHER_HOUSE_Y = 35;

/** Hit points and attack of a camp or the house at a level. */
export function buildingStrength(type: number, level: number): Strength {
  const unit = unitOf(type);
  const grown = levelGrowth(type, level);
  if (!unit || !grown) throw new Error(`there is no level ${level} for building ${type}`);
  return { hp: unit.hp + grown.hp, atk: unit.atk + grown.atk };
}

export function strengthen(role: RoleInfoRecord, { hp, atk }: Strength): RoleInfoRecord {
  const props = role.propInfo.propValues;
  props[Attr.atk] = Math.floor(atk);
  props[Attr.hp] = props[Attr.maxHp] = Math.floor(hp);
  return role;
}

/** A role of the table's unit, for either camp. */
export function roleOf(unit: number, campId: CampId, entity: number): RoleInfoRecord {
  const role = CreateMonsterData.createData(unit, entity, MIDDLE, OWN_HOUSE_Y);
  Object.assign(role.baseInfo, { campId, teamId: campId, vy: campId === PLAYER ? -1 : 1 });
  role.defineData.monsterId = -1;
  return role;
}

export function skillOf(id: number, level = 1): SkillRecord {
  const skill = CreateMonsterData.createSkillInfo(id);
  if (!skill) throw new Error(`there is no skill ${id}`);
  return { ...skill, skillLevel: level };
}

/** A hero has its share of the strength of the camp that trains it; the share grows with the stars. */
export function shareOfCamp(heroId: number, star: number, camp: Strength): Strength {
  const hero = HeroData.getHeroCfg(heroId);
  const share = hero && HeroData.getHeroAttributeStarCfg(hero.heroType, star, hero.heroQuality);
  if (!share) throw new Error(`there is no hero ${heroId} with ${star} stars`);
  return {
    hp: (camp.hp * share.hpMultiplier) / 10000,
    atk: (camp.atk * share.attributeMultiplier) / 10000,
  };
}

export function heroRole(
  { heroId, level, star, strength }: HeroState,
  campId: CampId,
  entity: number,
): RoleInfoRecord {
  const hero = HeroData.getHeroCfg(heroId);
  if (!hero) throw new Error(`there is no hero ${heroId}`);
  const role = strengthen(roleOf(hero.soldierType, campId, entity), strength);
  const skills = role.skillInfo!.skillInfoList;
  for (const [needed, id] of splitList(hero.skillId).map((part) => part.split(':').map(Number)))
    if (needed <= star && !skills.some(({ skillId }) => skillId === id)) skills.push(skillOf(id));
  role.heroInfo = {
    id: entity,
    defineId: heroId,
    quality: hero.heroQuality,
    level,
    star,
    dispatchTime: hero.dispatchTime,
    dispatchNum: hero.dispatchNum,
  };
  return role;
}

export function houseRole(
  strength: Strength,
  campId: CampId,
  entity: number,
  skills: SkillRecord[] = [],
): RoleInfoRecord {
  const role = strengthen(roleOf(Unit.house, campId, entity), strength);
  role.baseInfo.y = campId === PLAYER ? OWN_HOUSE_Y : OTHER_HOUSE_Y;
  role.skillInfo!.skillInfoList.push(...skills);
  return role;
}

/** The leader knows the tactics that the team has taken along. */
export function leaderRole(
  strength: Strength,
  campId: CampId,
  entity: number,
  tactics: SkillRecord[],
): RoleInfoRecord {
  const role = strengthen(roleOf(Unit.leader, campId, entity), strength);
  role.skillInfo = { skillInfoList: tactics };
  return role;
}
