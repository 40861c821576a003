// Finds the camp level that a scenario requires, which is the level at which half of the battles are won.

import { TRAINING_CAMP_STATS } from '../../content/world/strength';
import type { BattleScene } from '../../src/battle/core/scene/battleScene';
import type { BattleConfig } from '../../src/battle/define/battleConfig';
import { PLAYER_CAMP } from '../../src/battle/define/camps';
import { createSkillRecord } from '../../src/battle/mode/playerRoles';
import { BattleRogueData } from '../../src/data/cardData';
import { HeroCareer, UnitId } from '../../src/data/careers';
import { HeroData } from '../../src/data/heroData';
import { type Player, play } from './play';
import {
  AVERAGE_PLAYER,
  createLevelParam,
  type PlayStyle,
  SimulatedPlayer,
  SKILLED_PLAYER,
} from './simulatedPlayer';
import { matchupScore } from './strategy';
import { createTowerParam } from './tower';

/**
 * Typical teams of free players. The simulation alternates between them, because levels suit some better than others.
 */
const TEAMS = [
  [103, 104, 201, 203, 304, 402, 403, 502],
  [102, 105, 201, 203, 305, 403, 405, 501],
  [104, 106, 201, 204, 306, 401, 402, 502],
];
const TEAM_STAR = 2;
/**
 * Tactics that most free players use: logs, ice and thunder. Others would distort the rating of some levels, because burning
 * oil, for example, stops fast monsters.
 */
const TACTICS = [9001, 9004, 9006];
/** Up to this level, players only have the first tactic. */
const LAST_LEVEL_WITH_ONE_TACTIC = 21;

/**
 * Teams of free players in the later chapters. Their upgrades make some levels much easier than others, and they leave out
 * the career that is weakest in a level.
 */
const ADVANCED_TEAMS = {
  /** Two heroes of each career. The simulation alternates between these lists. */
  heroLists: [
    [102, 104, 202, 203, 303, 304, 402, 403, 502, 503],
    [103, 105, 201, 204, 302, 304, 401, 405, 501, 504],
    [104, 105, 203, 205, 303, 305, 402, 404, 502, 503],
  ],
  star: 6,
  tacticLevel: 10,
  houseSkills: [8002, 8003, 8004, 8005, 8006],
  houseSkillLevel: 4,
  /** Camp levels that the upgrades replace. Subtracted, so that all levels have the same scale. */
  replacedCampLevels: 19,
};
/** Decides which career is left out if several are equally weak in a level. */
const CAREERS_WEAKEST_FIRST = [
  HeroCareer.Archer,
  HeroCareer.Sorcerer,
  HeroCareer.Sword,
  HeroCareer.Pike,
  HeroCareer.Cavalry,
];

const TOWER_TEAM = { heroes: [104, 204, 304, 403, 503], star: 8 };

export type BattleScenario =
  /** A level, played by a simulated player. `tactics` defaults to those that players have there. */
  | { level: number; player: PlayStyle; tactics?: number[] }
  /** A level, played by a skilled player with one of the `ADVANCED_TEAMS`. */
  | { level: number; hasAdvancedTeam: true }
  /** A floor of the tower, `clearedFloors` floors above the start of the run. */
  | { floor: number; clearedFloors: number }
  /** A level with fixed heroes and cards from the start, which reduces the influence of random numbers. */
  | { level: number; heroes: number[]; cards: number[] };

function createAdvancedParam(level: number, campLevel: number, seed: number): BattleConfig {
  const { heroLists, star, tacticLevel, houseSkills, houseSkillLevel, replacedCampLevels } = ADVANCED_TEAMS;
  const [weakestCareer] = CAREERS_WEAKEST_FIRST.toSorted(
    (a, b) => matchupScore(a, level) - matchupScore(b, level),
  );
  const heroes = heroLists[seed % heroLists.length].filter(
    (hero) => HeroData.getHeroCfg(hero)!.heroType !== weakestCareer,
  );
  const team = { heroes, star, level: Math.max(1, campLevel - replacedCampLevels) };
  const param = createLevelParam(team, { level, seed });
  const roles = param.campInfo[PLAYER_CAMP].roleInfoList!;
  const getSkills = (unit: number) =>
    roles.find(({ defineData }) => defineData.defineId === unit)!.skillInfo!;
  getSkills(UnitId.house).skillInfoList.push(
    ...houseSkills.map((id) => createSkillRecord(id, houseSkillLevel)),
  );
  getSkills(UnitId.leader).skillInfoList = TACTICS.map((id) => createSkillRecord(id, tacticLevel));
  return param;
}

/** Creates the parameters of a battle, and the player who controls it. */
function prepareBattle(scenario: BattleScenario, campLevel: number, seed: number): [BattleConfig, Player] {
  if ('hasAdvancedTeam' in scenario) {
    const param = createAdvancedParam(scenario.level, campLevel, seed);
    return [param, new SimulatedPlayer(seed, SKILLED_PLAYER)];
  }
  if ('floor' in scenario) {
    const { floor, clearedFloors } = scenario;
    const param = createTowerParam({ ...TOWER_TEAM, level: campLevel }, { floor, clearedFloors, seed });
    return [param, new SimulatedPlayer(seed, AVERAGE_PLAYER)];
  }
  if ('player' in scenario) {
    const { level, player } = scenario;
    const team = { heroes: TEAMS[seed % TEAMS.length], level: campLevel, star: TEAM_STAR };
    const usualTactics = level <= LAST_LEVEL_WITH_ONE_TACTIC ? TACTICS.slice(0, 1) : TACTICS;
    const param = createLevelParam(team, { level, seed, tactics: scenario.tactics ?? usualTactics });
    return [param, new SimulatedPlayer(seed, player)];
  }
  const { level, heroes, cards } = scenario;
  const team = { heroes, level: campLevel, star: TOWER_TEAM.star };
  const param = createLevelParam(team, { level, seed, tactics: [] });
  // Disables card offers.
  param.campInfo[PLAYER_CAMP].rogueEventList = undefined;
  // Heroes only fight after their card was picked. It has the hero's ID.
  const pickedCards = [...heroes, ...cards];
  const player: Player = {
    act(scene, tick) {
      if (tick === 1) for (const card of pickedCards) applyCard(scene, card);
    },
  };
  return [param, player];
}
/** Applies the effects of a card, as if the player had picked it. */
function applyCard({ dispatcher }: BattleScene, card: number): void {
  const cfg = BattleRogueData.getRogueOptionCfg(card)!;
  for (const { effectType: type, value } of BattleRogueData.getRougueHeroEffects(card)!.effectList)
    dispatcher.fire('BattleRogueEvent_add_rogue_effect', {
      effect: { type, value },
      campId: PLAYER_CAMP,
      cfg,
    });
}

export interface CampLevelSearch {
  scenario: BattleScenario;
  /** Number of simulated battles. */
  battleCount: number;
  seed: number;
  /** Prior estimate of the camp level, and its uncertainty in levels. */
  expectedLevel: number;
  uncertainty: number;
}
/** Scale of the logistic win probability, in camp levels. It is smaller for scenarios with fixed cards. */
const LOGISTIC_SCALE = { simulatedPlayer: 2, fixedCards: 0.7 };

/**
 * Bayesian search: each battle updates the probabilities of all camp levels, and the next battle is simulated at their mean.
 * Returns the final mean.
 */
export function findCampLevel(
  { scenario, battleCount, seed, expectedLevel, uncertainty }: CampLevelSearch,
  onProgress?: (progress: number) => void,
): number {
  const scale = 'cards' in scenario ? LOGISTIC_SCALE.fixedCards : LOGISTIC_SCALE.simulatedPlayer;
  let campLevel = expectedLevel;
  /** Posterior probability of each camp level, not normalized. */
  let posterior = Array.from({ length: TRAINING_CAMP_STATS.maxLevel + 1 }, (_, candidate) =>
    Math.exp(-(((candidate - expectedLevel) / uncertainty) ** 2)),
  );
  for (let i = 0; i < battleCount; i++) {
    onProgress?.(i / battleCount);
    const level = Math.max(1, Math.round(campLevel));
    const [param, player] = prepareBattle(scenario, level, seed + i);
    const isWon = play(param, { player }).winCamp === PLAYER_CAMP;
    // A victory makes lower levels more likely, and a defeat higher ones.
    const direction = isWon ? 1 : -1;
    posterior = posterior.map(
      (probability, candidate) => probability / (1 + Math.exp((direction * (candidate - level)) / scale)),
    );
    const total = posterior.reduce((sum, probability) => sum + probability, 0);
    campLevel = posterior.reduce((sum, probability, candidate) => sum + candidate * probability, 0) / total;
  }
  return campLevel;
}

export interface BattleSetup {
  scenario: BattleScenario;
  campLevel: number;
  seed: number;
}
/** Returns the remaining hit points of the house in percent, or 0 if the battle is lost. */
export function measureHouseHp({ scenario, campLevel, seed }: BattleSetup): number {
  const [param, player] = prepareBattle(scenario, campLevel, seed);
  const { verifiedResult, winCamp } = play(param, { player });
  return winCamp === PLAYER_CAMP ? verifiedResult!.houseHpPer : 0;
}
