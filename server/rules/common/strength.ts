// Strength of heroes in battles. `src/data/strength.ts` computes the part that screens also show.

import { type BonusSums, sumBonuses } from '../../../src/data/bonuses';
import { sameFormationCareerNum as maxHeroesPerCareer, TeamMaxHeroNum } from '../../../src/data/careers';
import { GemData } from '../../../src/data/equipData';
import { HeroData } from '../../../src/data/heroData';
import { Attr } from '../../../src/data/props';
import { lowestGradeOf, resonantQualities } from '../../../src/data/qualities';
import {
  Camps,
  Gems,
  Heroes,
  Level,
  PlayerValues,
  ResearchLevels,
  Teams,
  Tower,
} from '../../../src/data/storedValues';
import { createStrengthCalculator, type Strength } from '../../../src/data/strength';
import { rowsOf, splitList, splitNumbers } from '../../../src/data/tables';
import { InfoKey } from '../../../src/protocol/records/userInfoData';
import type { Player } from '../../player/player';

export const storedCampOf = (player: Player, building: number) => player.get(Camps.byId(building));

export const teamOf = (player: Player, index = player.get(PlayerValues.selectedTeam)) =>
  player.get(Teams.byId(index));
export const heroOf = (player: Player, id: number) => player.get(Heroes.byId(id));

/** Returns the first heroes of a list that can form a team, which has a limit for each career. */
export function pickTeam(heroIds: readonly number[], maxHeroes = TeamMaxHeroNum): number[] {
  const careerOf = (id: number): number => HeroData.getHeroCfg(id)!.heroType;
  const team: number[] = [];
  for (const id of heroIds) {
    const sameCareerCount = team.filter((other) => careerOf(other) === careerOf(id)).length;
    if (team.length < maxHeroes && sameCareerCount < maxHeroesPerCareer) team.push(id);
  }
  return team;
}

/** Returns the IDs of battle rules that the player's research has unlocked. */
export function researchRulesOf(player: Player): number[] {
  const rules: number[] = [];
  for (const { id, battleValue } of rowsOf('forgeSetting')) {
    const level = player.get(ResearchLevels.byId(id));
    const ruleByLevel = splitNumbers(battleValue);
    if (level > 0 && level <= ruleByLevel.length) rules.push(ruleByLevel[level - 1]);
  }
  return rules;
}

/** Returns the bonuses of inserted gems for heroes of a career, in basis points. They only apply in battles. */
export function getGemBonuses(player: Player, career: number): BonusSums {
  const sum: BonusSums = {};
  for (const [, gem] of player.entries(Gems)) {
    const entry = GemData.getGemEffectCfg(gem.entryId);
    if (!gem.wearFlag || !entry || !splitNumbers(entry.entryEffectType).includes(career)) continue;
    const quality = GemData.getBasicCfgs(gem.mId)?.quality ?? 1;
    const percent = Number(splitList(entry.descValue)[quality - 1]);
    sum[entry.prop] = (sum[entry.prop] ?? 0) + Math.round(percent * 100);
  }
  return sum;
}

/** Lowest grades of legendary and mythic heroes, which resonate. */
const MIN_RESONANT_GRADES = resonantQualities.map(lowestGradeOf);
const MAX_RESONANT_HEROES = 5;

/** Returns the resonance bonus: heroes of high quality in any team strengthen everyone in battle. */
export function getResonanceBonuses(player: Player): BonusSums {
  const deployedIds = new Set(player.ids(Teams).flatMap((index) => teamOf(player, index).heroIdList));
  // In tables, `heroQuality` is the grade.
  const grades = [...deployedIds]
    .filter((id) => heroOf(player, id))
    .map((id) => HeroData.getHeroCfg(id)!.heroQuality);
  return sumBonuses(
    MIN_RESONANT_GRADES.map((minGrade): BonusSums => {
      // Mythic heroes also count as legendary ones.
      const count = grades.filter((grade) => grade >= minGrade).length;
      // "Yade" is the resonance of heroes. Its table contains percentages.
      const row = HeroData.getYadeCfgByCountAndQuality(Math.min(count, MAX_RESONANT_HEROES), minGrade);
      if (!row) return {};
      return {
        [Attr.atkPercent]: 100 * row.atk,
        [Attr.hpPercent]: 100 * row.hp,
        [Attr.damageUp]: 100 * row.addSkillDamage,
        [Attr.damageDown]: 100 * row.reduceSkillDamage,
      };
    }),
  );
}

interface HeroStrength extends Strength {
  power: number;
}
/**
 * Returns a function that computes the strength shown on hero screens. It caches the player's bonuses, so create a new
 * one after they have changed.
 */
export function createHeroStrengthGetter(player: Player): (id: number) => HeroStrength {
  const { heroIdList } = teamOf(player);
  const strengthOf = createStrengthCalculator(player);
  return (id) => {
    const row = HeroData.getHeroCfg(id);
    const hero = heroOf(player, id);
    if (!row || !hero) return { hp: 0, atk: 0, power: 0 };
    const stars = HeroData.getStarSetting(row.heroType, hero.heroStar, row.heroQuality);
    const { attrs, power } = strengthOf({ row, stars, inTeam: heroIdList.includes(id) });
    return { hp: attrs[Attr.hp], atk: attrs[Attr.atk], power };
  };
}
export const getHeroStrength = (player: Player, id: number): HeroStrength =>
  createHeroStrengthGetter(player)(id);

function updateTeamPower(player: Player): void {
  const strengthOf = createHeroStrengthGetter(player);
  for (const index of player.ids(Teams)) {
    const team = teamOf(player, index);
    const battleForce = team.heroIdList.reduce((sum, id) => sum + strengthOf(id).power, 0);
    if (battleForce !== team.battleForce) player.set(Teams.byId(index), { ...team, battleForce });
  }
}

/** Updates the stored power of the teams, and the scores of the rankings. */
export function updateScores(player: Player): void {
  const { state } = player;
  state.lastWonLevel = player.get(Level.lastWonLevel);
  // Without a record, the value is 1 by default.
  state.highestFloor = player.has(Tower.highestFloor) ? player.get(Tower.highestFloor) : undefined;
  updateTeamPower(player);
  const power = teamOf(player).battleForce;
  if (power === (state.power ?? 0)) return;
  state.power = power;
  player.pushPublicField(InfoKey.POWER, String(power));
}
