// Heroes as a player of some level would bring them.

import type { RoleInfoRecord } from '../../src/game/battle/define/info/roleRecord';
import { HeroData } from '../../src/game/data/heroData';
import { CreateMonsterData } from '../../src/game/data/monsterData';
import { RoleData } from '../../src/game/data/roleData';
import { partsOf, rowsOf } from '../../src/game/data/tables';

export interface Strength {
  /** Of the camps and the house. */
  level: number;
  star: number;
}
export interface Team extends Strength {
  heroes: number[];
}

/** Hit points and attack of a camp or the house at a level. */
function building(type: number, level: number): { hp: number; atk: number } {
  const rows = rowsOf('unitAttributeStrengthenSetting').filter(({ unitType }) => unitType === type);
  const unit = RoleData.getRoleCfg(rows.find(({ mappingId }) => mappingId)?.mappingId ?? 0);
  const grown = rows.find((row) => row.level === level);
  if (!unit || !grown) throw new Error(`there is no level ${level} for building ${type}`);
  return { hp: unit.hp + grown.hp, atk: unit.atk + grown.atk };
}
function strengthen(role: RoleInfoRecord, hp: number, atk: number): void {
  const props = role.propInfo.propValues;
  props[1] = Math.floor(atk);
  props[3] = props[4] = Math.floor(hp);
}
function ofCamp(role: RoleInfoRecord, campId: number): RoleInfoRecord {
  Object.assign(role.baseInfo, { campId, teamId: campId, vy: campId === 1 ? -1 : 1 });
  role.defineData.monsterId = -1;
  return role;
}

export function heroRole(
  heroId: number,
  { level, star }: Strength,
  campId: number,
  entity: number,
): RoleInfoRecord {
  const hero = HeroData.getHeroCfg(heroId);
  if (!hero) throw new Error(`there is no hero ${heroId}`);
  const stars = Math.min(star, HeroData.getHeroMaxStarNum(hero.heroQuality));
  const share = HeroData.getHeroAttributeStarCfg(hero.heroType, stars, hero.heroQuality)!;
  const role = ofCamp(CreateMonsterData.createData(hero.soldierType, entity) as RoleInfoRecord, campId);
  const camp = building(hero.heroType, level);
  strengthen(role, (camp.hp * share.hpMultiplier) / 10000, (camp.atk * share.attributeMultiplier) / 10000);
  const skills = role.skillInfo!.skillInfoList;
  for (const [needed, id] of partsOf(hero.skillId).map((part) => part.split(':').map(Number))) {
    if (needed <= stars && !skills.some(({ skillId }) => skillId === id))
      skills.push(CreateMonsterData.createSkillInfo(id)!);
  }
  role.heroInfo = {
    id: entity,
    defineId: heroId,
    quality: hero.heroQuality,
    level,
    star: stars,
    dispatchTime: hero.dispatchTime,
    dispatchNum: hero.dispatchNum,
  };
  return role;
}

/** A monster that comes again and again, as strong as the waves of that level. */
export function monsterRole(
  unit: number,
  { level }: Strength,
  campId: number,
  entity: number,
): RoleInfoRecord {
  const role = ofCamp(CreateMonsterData.createData(unit, entity) as RoleInfoRecord, campId);
  const grown = building(1, level).hp / building(1, 1).hp;
  const { 1: atk, 3: hp } = role.propInfo.propValues;
  strengthen(role, hp * grown, atk * grown);
  role.defineData.monsterId = unit;
  const isBoss = role.defineData.refreshCfg?.kind === 2;
  const dispatchTime = isBoss ? 60000 : 6000;
  role.heroInfo = { id: entity, defineId: unit, quality: 1, level, star: 1, dispatchTime, dispatchNum: 1 };
  return role;
}

/** Heroes and monsters alike. */
export const fighterRole = (id: number, ...rest: [Strength, number, number]): RoleInfoRecord =>
  (HeroData.getHeroCfg(id) ? heroRole : monsterRole)(id, ...rest);

export function houseRole(unit: number, level: number, campId: number, entity: number): RoleInfoRecord {
  const role = ofCamp(CreateMonsterData.createData(unit, entity) as RoleInfoRecord, campId);
  const { hp, atk } = building(6, level);
  strengthen(role, hp, atk);
  Object.assign(role.baseInfo, { x: 293, y: campId === 1 ? 883 : 35 });
  return role;
}

export function leaderRole(campId: number, entity: number, level: number, tactics: number[]): RoleInfoRecord {
  const role = ofCamp(CreateMonsterData.createData(1301, entity, 293, 883) as RoleInfoRecord, campId);
  const { hp, atk } = building(1, level);
  strengthen(role, hp, atk);
  role.skillInfo = { skillInfoList: tactics.map((id) => CreateMonsterData.createSkillInfo(id)!) };
  return role;
}
