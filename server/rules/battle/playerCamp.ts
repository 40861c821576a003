// The player's side in a battle: the active team, the house with its skills, and the leader with the tactics.

import type { CampInfo } from '../../../src/battle/define/battleConfig';
import { PLAYER_CAMP } from '../../../src/battle/define/camps';
import type { RoleInfoRecord, SkillRecord } from '../../../src/battle/define/info/roleRecord';
import {
  computeHeroStrength,
  createHeroRole,
  createHouseRole,
  createLeaderRole,
  createSkillRecord,
  getBuildingStrength,
  type HeroState,
} from '../../../src/battle/mode/playerRoles';
import { type BonusSums, getResearchBonuses } from '../../../src/data/bonuses';
import { HeroCareer, HOUSE } from '../../../src/data/careers';
import { CastleData } from '../../../src/data/castleData';
import { getDispatchIntervalMs } from '../../../src/data/economy';
import { HeroData } from '../../../src/data/heroData';
import { Attr } from '../../../src/data/props';
import { ResearchTarget } from '../../../src/data/research';
import { Tactics } from '../../../src/data/storedValues';
import {
  campLevel,
  getCampStrength,
  getCareerBonuses,
  getUnitStrength,
  type Strength,
} from '../../../src/data/strength';
import { rowsOf } from '../../../src/data/tables';
import { Clock } from '../../clock';
import { throwRequestError } from '../../net/requestHandler';
import type { Player } from '../../player/player';
import {
  getGemBonuses,
  getHeroStrength,
  getResonanceBonuses,
  heroOf,
  storedCampOf,
  teamOf,
} from '../common/strength';

export const getTeamHeroes = (player: Player): number[] =>
  teamOf(player).heroIdList.filter((id) => heroOf(player, id));

/** Increases `strength` by bonuses in basis points (0.01 %) of `bonusBase`, which is `strength` itself by default. */
function addBonuses(strength: Strength, bonuses: BonusSums, bonusBase = strength): Strength {
  return {
    hp: strength.hp + (bonusBase.hp * (bonuses[Attr.hpPercent] ?? 0)) / 10000,
    atk: strength.atk + (bonusBase.atk * (bonuses[Attr.atkPercent] ?? 0)) / 10000,
  };
}

/** Creates a hero with the ID from the player's data instead of the entity ID, as battle records expect. */
function createHero(hero: HeroState, entityId: number): RoleInfoRecord {
  const role = createHeroRole(hero, PLAYER_CAMP, entityId);
  role.heroInfo!.id = hero.heroId;
  return role;
}

function createTeamHero(player: Player, heroId: number, entityId: number): RoleInfoRecord {
  const { heroType, heroQuality } = HeroData.getHeroCfg(heroId)!;
  const star = Math.min(heroOf(player, heroId)!.heroStar, HeroData.getHeroMaxStarNum(heroQuality));
  const displayedStrength = getHeroStrength(player, heroId);
  // Gems increase the part of the strength that comes from the camp, and resonance the displayed strength.
  const strengthWithGems = addBonuses(
    displayedStrength,
    getGemBonuses(player, heroType),
    getCampStrength(player, heroType),
  );
  const resonanceBonuses = getResonanceBonuses(player);
  const strength = addBonuses(strengthWithGems, resonanceBonuses, displayedStrength);
  const role = createHero({ heroId, level: campLevel(player, heroType), star, strength }, entityId);
  const values = role.propInfo.propValues;
  for (const attr of [Attr.damageUp, Attr.damageDown])
    values[attr] = (values[attr] ?? 0) + (resonanceBonuses[attr] ?? 0);
  const { dispatchTime: baseInterval } = role.heroInfo!;
  role.heroInfo!.dispatchTime = Math.round(getDispatchIntervalMs(player, baseInterval, Clock.now()));
  return role;
}

function createPlayerHouse(player: Player, entityId: number): RoleInfoRecord {
  const strengthWithCampBonuses = addBonuses(getUnitStrength(player, HOUSE), getCareerBonuses(player, HOUSE));
  const strength = addBonuses(
    strengthWithCampBonuses,
    getResearchBonuses(player, ResearchTarget.units, HOUSE),
  );
  return createHouseRole(strength, PLAYER_CAMP, entityId, getHouseSkills(player));
}

/** Returns the learnt skills of the house, without those of forms that it doesn't use. */
function getHouseSkills(player: Player): SkillRecord[] {
  const { campLevel = 1, campType, skillInfoMap = {} } = storedCampOf(player, HOUSE);
  // The forms of the house are defined in the table of tower unlocks.
  const houseForm = campType ?? CastleData.castleBuildingsCfg(HOUSE)?.defaultAvatar ?? 0;
  return CastleData.getUnitUnlockCfgList(HOUSE)
    .filter(({ unlockSkill, unlockLv }) => unlockSkill && unlockLv <= campLevel)
    .filter(({ unlockSkill }) => CastleData.hasFormSkill(houseForm, unlockSkill))
    .map(({ id, unlockSkill }) => createSkillRecord(Number(unlockSkill), skillInfoMap[id] ?? 1));
}

function getTacticSkills(player: Player): SkillRecord[] {
  return (teamOf(player).skillList ?? [])
    .map((id) => ({ id, level: player.get(Tactics.byId(id)).level }))
    .filter(({ level }) => level > 0)
    .map(({ id, level }) => createSkillRecord(id, level));
}

/** Returns the battle cards that the player's training camps have unlocked, in addition to the common ones. */
export const getTrainingCampCards = (player: Player): number[] =>
  rowsOf('unitUnlockSetting')
    .filter(
      ({ rogueCardId, unitType, unlockLv }) =>
        rogueCardId > 0 && unitType !== HOUSE && unlockLv <= campLevel(player, unitType),
    )
    .map(({ rogueCardId }) => rogueCardId);

/** The leader is as strong as a training camp at the house's level. Camps of all careers are equally strong. */
const LEADER_CAREER = HeroCareer.Sword;

const createCamp = (player: Player, cards: number[], roleInfoList: RoleInfoRecord[]): CampInfo => ({
  campId: PLAYER_CAMP,
  teamId: PLAYER_CAMP,
  nickname: player.nickname,
  userId: player.uid,
  rogueEventList: cards,
  roleInfoList,
});

/** Creates the player's side in a battle. */
export function createCampInfo(player: Player, heroIds = getTeamHeroes(player)): CampInfo {
  if (heroIds.length === 0) throwRequestError('the team is empty');
  const heroCount = heroIds.length;
  return createCamp(player, getTrainingCampCards(player), [
    ...heroIds.map((id, i) => createTeamHero(player, id, i + 1)),
    createPlayerHouse(player, heroCount + 1),
    createLeaderRole(
      getBuildingStrength(LEADER_CAREER, campLevel(player, HOUSE)),
      PLAYER_CAMP,
      heroCount + 2,
      getTacticSkills(player),
    ),
  ]);
}

/** Returns the same team at level 1, with one star and without bonuses. */
export function createBaseCampInfo(player: Player): CampInfo {
  const heroIds = getTeamHeroes(player);
  if (heroIds.length === 0) throwRequestError('the team is empty');
  const heroes = heroIds.map((heroId, i) => {
    const campStrength = getBuildingStrength(HeroData.getHeroCfg(heroId)!.heroType, 1);
    const strength = computeHeroStrength(heroId, 1, campStrength);
    return createHero({ heroId, level: 1, star: 1, strength }, i + 1);
  });
  return createCamp(
    player,
    /* cards */ [],
    [
      ...heroes,
      createHouseRole(getBuildingStrength(HOUSE, 1), PLAYER_CAMP, heroes.length + 1),
      createLeaderRole(getBuildingStrength(LEADER_CAREER, 1), PLAYER_CAMP, heroes.length + 2, []),
    ],
  );
}
