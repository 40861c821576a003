// Creates roles for simulations, as strong as those of a player with given camp levels.

import type { CampId } from '../../src/base/ids';
import type { RoleInfoRecord } from '../../src/battle/define/info/roleRecord';
import * as playerRoles from '../../src/battle/mode/playerRoles';
import { HeroCareer, HOUSE, UnitKind } from '../../src/data/careers';
import { HeroData } from '../../src/data/heroData';
import { Attr } from '../../src/data/props';

/** Determines how strong the roles of a team are. */
interface TeamLevel {
  /** Level of camps and house. */
  level: number;
  star: number;
}
export interface Team extends TeamLevel {
  /** Hero IDs. */
  heroes: number[];
}

export function createHeroRole(
  heroId: number,
  { level, star }: TeamLevel,
  campId: CampId,
  roleId: number,
): RoleInfoRecord {
  const hero = HeroData.getHeroCfg(heroId);
  if (!hero) throw new Error(`there is no hero ${heroId}`);
  const stars = Math.min(star, HeroData.getHeroMaxStarNum(hero.heroQuality));
  const campStrength = playerRoles.getBuildingStrength(hero.heroType, level);
  const strength = playerRoles.computeHeroStrength(heroId, stars, campStrength);
  return playerRoles.createHeroRole({ heroId, level, star: stars, strength }, campId, roleId);
}

/** Respawn times of monsters. */
const MONSTER_RESPAWN_MS = 6000;
const BOSS_RESPAWN_MS = 60_000;

/** Creates a monster that respawns. It gets stronger at the same rate as a camp, here the one of the sword fighters. */
function createMonsterRole(
  unit: number,
  { level }: TeamLevel,
  campId: CampId,
  roleId: number,
): RoleInfoRecord {
  const role = playerRoles.createRole(unit, campId, roleId);
  const getCampHp = (campLevel: number): number =>
    playerRoles.getBuildingStrength(HeroCareer.Sword, campLevel).hp;
  const growth = getCampHp(level) / getCampHp(1);
  const { [Attr.atk]: atk, [Attr.hp]: hp } = role.propInfo.propValues;
  playerRoles.setStrength(role, { hp: hp * growth, atk: atk * growth });
  role.defineData.monsterId = unit;
  const isBoss = role.defineData.refreshCfg?.kind === UnitKind.boss;
  const dispatchTime = isBoss ? BOSS_RESPAWN_MS : MONSTER_RESPAWN_MS;
  role.heroInfo = { id: roleId, defineId: unit, quality: 1, level, star: 1, dispatchTime, dispatchNum: 1 };
  return role;
}

/** Creates a hero or monster, depending on the ID. */
export function createFighterRole(
  id: number,
  teamLevel: TeamLevel,
  campId: CampId,
  roleId: number,
): RoleInfoRecord {
  const createRole = HeroData.getHeroCfg(id) ? createHeroRole : createMonsterRole;
  return createRole(id, teamLevel, campId, roleId);
}

export const createHouseRole = (level: number, campId: CampId, roleId: number): RoleInfoRecord =>
  playerRoles.createHouseRole(playerRoles.getBuildingStrength(HOUSE, level), campId, roleId);

/** Creates the leader, who uses the tactics. Like in the game, it is as strong as the camp of the sword fighters. */
export const createLeaderRole = (
  campId: CampId,
  roleId: number,
  level: number,
  tactics: number[],
): RoleInfoRecord =>
  playerRoles.createLeaderRole(
    playerRoles.getBuildingStrength(HeroCareer.Sword, level),
    campId,
    roleId,
    tactics.map((id) => playerRoles.createSkillRecord(id)),
  );
