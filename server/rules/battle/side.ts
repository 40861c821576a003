// What a player brings into a battle: the active team, the house with its skills, the leader with the tactics.

import { PLAYER } from '../../../src/battle/define/camps';
import type { CampInfo } from '../../../src/battle/define/enterParam';
import type { RoleInfoRecord, SkillRecord } from '../../../src/battle/define/info/roleRecord';
import {
  buildingStrength,
  heroRole,
  houseRole,
  leaderRole,
  shareOfCamp,
  skillOf,
} from '../../../src/battle/mode/fighters';
import { type AttrSums, researchSums } from '../../../src/data/bonuses';
import { HeroCareer, HOUSE } from '../../../src/data/careers';
import { CastleData } from '../../../src/data/castleData';
import { Tactics } from '../../../src/data/cells';
import { dispatchIntervalMs } from '../../../src/data/economy';
import { HeroData } from '../../../src/data/heroData';
import { Attr } from '../../../src/data/props';
import { EffectKind } from '../../../src/data/research';
import {
  buildingBonuses,
  campLevel,
  campStrength,
  type Strength,
  unitStrength,
} from '../../../src/data/strength';
import { rowsOf, splitNumbers } from '../../../src/data/tables';
import { Clock } from '../../clock';
import { refuse } from '../../net/rules';
import type { Player } from '../../player/player';
import { campCellOf, gemShares, heroOf, heroStrength, resonance, teamOf } from '../common/strength';

export const teamHeroes = (player: Player): number[] =>
  teamOf(player).heroIdList.filter((id) => heroOf(player, id));

/** Adds shares of another strength, in ten-thousandths. */
function addShareOf(strength: Strength, of: Strength, shares: AttrSums): Strength {
  return {
    hp: strength.hp + (of.hp * (shares[Attr.hpPercent] ?? 0)) / 10000,
    atk: strength.atk + (of.atk * (shares[Attr.atkPercent] ?? 0)) / 10000,
  };
}

function ownHero(player: Player, heroId: number, entity: number): RoleInfoRecord {
  const { heroType, heroQuality } = HeroData.getHeroCfg(heroId)!;
  const star = Math.min(heroOf(player, heroId)!.heroStar, HeroData.getHeroMaxStarNum(heroQuality));
  const shown = heroStrength(player, heroId);
  const inlaid = addShareOf(shown, campStrength(player, heroType), gemShares(player, heroType));
  const shares = resonance(player);
  const strength = addShareOf(inlaid, shown, shares);
  const role = heroRole({ heroId, level: campLevel(player, heroType), star, strength }, PLAYER, entity);
  const values = role.propInfo.propValues;
  for (const attr of [Attr.damageUp, Attr.damageDown])
    values[attr] = (values[attr] ?? 0) + (shares[attr] ?? 0);
  // The record of the battle names heroes as the player's cells do.
  role.heroInfo!.id = heroId;
  role.heroInfo!.dispatchTime = Math.round(
    dispatchIntervalMs(player, role.heroInfo!.dispatchTime, Clock.now()),
  );
  return role;
}

function ownHouse(player: Player, entity: number): RoleInfoRecord {
  const plain = unitStrength(player, HOUSE);
  const worn = addShareOf(plain, plain, buildingBonuses(player, HOUSE));
  const strength = addShareOf(worn, worn, researchSums(player, EffectKind.units, HOUSE));
  return houseRole(strength, PLAYER, entity, houseSkills(player));
}

/** What the house has learnt, and what its form grants. */
function houseSkills(player: Player): SkillRecord[] {
  const { campLevel = 1, campType, skillInfoMap = {} } = campCellOf(player, HOUSE);
  const form = campType ?? CastleData.castleBuildingsCfg(HOUSE)?.defaultAvatar ?? 0;
  const granted = splitNumbers(CastleData.getTowerUnlockCfgById(form)?.effectSkill);
  const { formSkills } = CastleData;
  return CastleData.getUnitUnlockCfgList(HOUSE).flatMap(({ id, unlockSkill, unlockLv }) => {
    const skill = Number(unlockSkill);
    const learnt = skill > 0 && unlockLv <= campLevel && !formSkills.includes(skill);
    return learnt || granted.includes(skill) ? skillOf(skill, skillInfoMap[id] ?? 1) : [];
  });
}

function tactics(player: Player): SkillRecord[] {
  return (teamOf(player).skillList ?? []).flatMap((id) => {
    const { level } = player.get(Tactics.at(id));
    return level ? [skillOf(id, level)] : [];
  });
}

/** Cards that the camps teach come on top of those that everybody has. */
export const campCards = (player: Player): number[] =>
  rowsOf('unitUnlockSetting')
    .filter(
      ({ rogueCardId, unitType, unlockLv }) =>
        rogueCardId > 0 && unitType !== HOUSE && unlockLv <= campLevel(player, unitType),
    )
    .map(({ rogueCardId }) => rogueCardId);

export function createCampInfo(player: Player, heroIds = teamHeroes(player)): CampInfo {
  if (heroIds.length === 0) refuse('nobody is in the team');
  const size = heroIds.length;
  return {
    campId: PLAYER,
    teamId: PLAYER,
    nickname: player.nickname,
    userId: player.uid,
    rogueEventList: campCards(player),
    roleInfoList: [
      ...heroIds.map((id, i) => ownHero(player, id, i + 1)),
      ownHouse(player, size + 1),
      leaderRole(
        buildingStrength(HeroCareer.Sword, campLevel(player, HOUSE)),
        PLAYER,
        size + 2,
        tactics(player),
      ),
    ],
  };
}

/** The same heroes on the first level, with one star and nothing else. */
export function createBaseCampInfo(player: Player): CampInfo {
  const heroes = teamHeroes(player).map((heroId, i) => {
    const strength = shareOfCamp(heroId, 1, buildingStrength(HeroData.getHeroCfg(heroId)!.heroType, 1));
    const role = heroRole({ heroId, level: 1, star: 1, strength }, PLAYER, i + 1);
    role.heroInfo!.id = heroId;
    return role;
  });
  const size = heroes.length;
  return {
    ...createCampInfo(player),
    rogueEventList: [],
    roleInfoList: [
      ...heroes,
      houseRole(buildingStrength(HOUSE, 1), PLAYER, size + 1),
      leaderRole(buildingStrength(HeroCareer.Sword, 1), PLAYER, size + 2, []),
    ],
  };
}
