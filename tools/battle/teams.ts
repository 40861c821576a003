// Creates roles for simulations, as strong as those of a player with given camp levels.

import type { CampId } from '../../src/base/ids';
import type { RoleInfoRecord } from '../../src/battle/define/info/roleRecord';
import * as fighters from '../../src/battle/mode/playerRoles';
import { HeroCareer, HOUSE, UnitKind } from '../../src/data/careers';
import { HeroData } from '../../src/data/heroData';
import { Attr } from '../../src/data/props';

export interface Strength {
  /** Level of camps and house. */
  level: number;
  star: number;
}
export interface Team extends Strength {
  heroes: number[];
}

export function heroRole(
  heroId: number,
  { level, star }: Strength,
  campId: CampId,
  entity: number,
): RoleInfoRecord {
  const hero = HeroData.getHeroCfg(heroId);
  if (!hero) throw new Error(`there is no hero ${heroId}`);
  const stars = Math.min(star, HeroData.getHeroMaxStarNum(hero.heroQuality));
  const strength = fighters.shareOfCamp(heroId, stars, fighters.getBuildingStrength(hero.heroType, level));
  return fighters.createHeroRole({ heroId, level, star: stars, strength }, campId, entity);
}

/** Creates a monster that respawns, as strong as the waves of that level. */
function monsterRole(unit: number, { level }: Strength, campId: CampId, entity: number): RoleInfoRecord {
  const role = fighters.createRole(unit, campId, entity);
  const growth =
    fighters.getBuildingStrength(HeroCareer.Sword, level).hp /
    fighters.getBuildingStrength(HeroCareer.Sword, 1).hp;
  const { [Attr.atk]: atk, [Attr.hp]: hp } = role.propInfo.propValues;
  fighters.setStrength(role, { hp: hp * growth, atk: atk * growth });
  role.defineData.monsterId = unit;
  const isBoss = role.defineData.refreshCfg?.kind === UnitKind.boss;
  const dispatchTime = isBoss ? 60000 : 6000;
  role.heroInfo = { id: entity, defineId: unit, quality: 1, level, star: 1, dispatchTime, dispatchNum: 1 };
  return role;
}

/** Creates a hero or monster, depending on the ID. */
export const fighterRole = (id: number, ...rest: [Strength, CampId, number]): RoleInfoRecord =>
  (HeroData.getHeroCfg(id) ? heroRole : monsterRole)(id, ...rest);

export const houseRole = (level: number, campId: CampId, entity: number): RoleInfoRecord =>
  fighters.createHouseRole(fighters.getBuildingStrength(HOUSE, level), campId, entity);

export const leaderRole = (
  campId: CampId,
  entity: number,
  level: number,
  tactics: number[],
): RoleInfoRecord =>
  fighters.createLeaderRole(
    fighters.getBuildingStrength(HeroCareer.Sword, level),
    campId,
    entity,
    tactics.map((id) => fighters.createSkillRecord(id)),
  );
