// Rates heroes, levels, floors, cards and tactics on one scale, and saves the resulting balance. The scale is the level
// of the player's training camps, which determines the strength of the heroes.

import fs from 'node:fs';
import path from 'node:path';
import { BALANCE } from '../../content/world/balance';
import {
  FIRST_LEVEL_STRENGTHS,
  getExpectedCampLevel,
  getExpectedCampLevelOfFloor,
  TRAINING_CAMP_STATS,
} from '../../content/world/strength';
import { BattleRogueData, CardKind } from '../../src/data/cardData';
import { careers } from '../../src/data/careers';
import { HeroData } from '../../src/data/heroData';
import { ChallengeAbyssData, LevelData } from '../../src/data/levelData';
import { RoleData } from '../../src/data/roleData';
import { rowsOf } from '../../src/data/tables';
import { CONTENT_DIR } from '../content/paths';
import type { BattleScenario, CampLevelSearch } from './campSearch';
import { type BalanceTarget, UsageError } from './options';
import { mapInProcesses } from './processPool';
import { reportFirstLevels, reportFirstRuns, reportPlayers } from './reports';
import { AVERAGE_PLAYER } from './simulatedPlayer';

/**
 * Measurement of an item. Its rating is the camp level that `scenario` requires, or how much lower this level is in
 * `withItem`, the same scenario with the item.
 */
interface Measurement {
  scenario: BattleScenario;
  withItem?: BattleScenario;
}

/** How to rate one kind of items. */
interface RatingRules {
  /** IDs of all items. */
  ids(): number[];
  /** Items that must be rated together, because their values are relative to each other. */
  comparableIds?(id: number): number[];
  /** Returns the measurements of an item. Its rating is their average. */
  createMeasurements(id: number): Measurement[];
  /** Simulated battles per scenario. */
  battleCount: number;
  /** Returns the value to save for an item, from its rating and those of all items. */
  toSavedValue(id: number, rating: number, ratings: Map<number, number>): number;
  name(id: number): string;
  /** Prints an additional report if all items were rated. */
  printDetails?(seed: number): Promise<void>;
}

const roundToThreeDigits = (value: number): number => Number(value.toPrecision(3));
/** Returns the monster strength that makes the scenario require the wanted camp level instead of the measured one. */
const scaleStrength = (strength: number, targetLevel: number, measuredLevel: number): number =>
  roundToThreeDigits(strength * TRAINING_CAMP_STATS.growth ** (targetLevel - measuredLevel));

/**
 * Levels in which heroes, cards and tactics are rated: a siege, a rush, storms, giants and a boss. Heroes are rated in
 * different teams, so that synergy with a single team doesn't dominate.
 */
const SAMPLES = [
  { level: 38, companions: [104, 304, 403, 503] },
  { level: 69, companions: [104, 203, 304, 503] },
  { level: 96, companions: [203, 304, 403, 503] },
  { level: 59, companions: [104, 203, 403, 503] },
  { level: 130, companions: [104, 203, 304, 403] },
];
/** Returns the other heroes of a team in which this one is rated. If he is a companion, a similar hero replaces him. */
const getCompanions = (companions: number[], hero: number): number[] =>
  // Heroes of a career have successive IDs.
  companions.map((companion) => (companion === hero ? hero - 1 : companion));
/** Teams in which cards are rated, by career: two heroes of this career, and one of three others. */
const CARD_TEAMS: Record<number, number[]> = {
  1: [103, 104, 203, 304, 503],
  2: [202, 203, 104, 304, 403],
  3: [303, 304, 104, 203, 503],
  4: [402, 403, 203, 304, 503],
  5: [502, 503, 104, 203, 304],
};
/** Cards that unlock the skill of each career. IDs of skill cards have the form 2CNN, with the career C. */
const CAREER_SKILL_CARDS = careers.map((career) => 2000 + career * 100 + 2);
const careerOfCard = (card: number): number => Number(BattleRogueData.getRogueOptionCfg(card)!.job);
/** Returns the cards that must be picked before this one, in this order. */
function findRequiredCards(card: number): number[] {
  // For example "has_id==2102&&has_job==3".
  const { condition } = BattleRogueData.getRogueOptionCfg(card)!;
  const directlyRequired = [...(condition ?? '').matchAll(/has_id==(\d+)/g)].map(([, id]) => Number(id));
  return directlyRequired.flatMap((required) => [...findRequiredCards(required), required]);
}
/** From this level on, levels are rated with advanced teams. */
const FIRST_ADVANCED_LEVEL = 61;
const getHeroIds = (): number[] => rowsOf('heroBasicSetting').map(({ id }) => id);
const qualityOf = (hero: number): number => HeroData.getHeroCfg(hero)!.heroQuality;

const average = (values: number[]): number => values.reduce((sum, value) => sum + value, 0) / values.length;

/**
 * Returns how often a hero appears, in percent. Weak heroes of a quality appear more often, but at most √2 times as often
 * as before. The correction is dampened, because ratings contain random errors.
 */
function getHeroFrequency(hero: number, rating: number, ratings: Map<number, number>): number {
  const sameQualityRatings = [...ratings].filter(([other]) => qualityOf(other) === qualityOf(hero));
  const averageRating = average(sameQualityRatings.map(([, value]) => value));
  const limitedRating = Math.max(rating, averageRating / 2);
  const previousPercent = BALANCE.heroes[hero] ?? 100;
  return Math.round(previousPercent * Math.sqrt(averageRating / limitedRating));
}

export const RATING_RULES = {
  heroes: {
    ids: getHeroIds,
    comparableIds: (hero) => getHeroIds().filter((other) => qualityOf(other) === qualityOf(hero)),
    createMeasurements: (hero) =>
      SAMPLES.map(({ level, companions }) => {
        const heroes = getCompanions(companions, hero);
        return {
          scenario: { level, heroes, cards: CAREER_SKILL_CARDS },
          withItem: { level, heroes: [...heroes, hero], cards: CAREER_SKILL_CARDS },
        };
      }),
    battleCount: 6,
    toSavedValue: getHeroFrequency,
    name: (hero) => RoleData.getRoleCfg(hero)!.name,
  },
  levels: {
    ids: () =>
      LevelData.getCopyList()
        .slice(FIRST_LEVEL_STRENGTHS.length)
        .map(({ id }) => id),
    createMeasurements(level) {
      if (level < FIRST_ADVANCED_LEVEL) return [{ scenario: { level, player: AVERAGE_PLAYER } }];
      return [{ scenario: { level, hasAdvancedTeam: true } }];
    },
    battleCount: 60,
    toSavedValue: (level, rating) =>
      scaleStrength(BALANCE.levels[level] ?? 1, getExpectedCampLevel(level), rating),
    name: (level) => `(wanted: ${getExpectedCampLevel(level).toFixed(0)})`,
    printDetails: reportFirstLevels,
  },
  floors: {
    ids: () => [...new Set(ChallengeAbyssData.chapterTowerCfgs.map(({ chapter }) => chapter))],
    createMeasurements: (floor) => [{ scenario: { floor, clearedFloors: 1 } }],
    battleCount: 16,
    toSavedValue: (floor, rating) =>
      scaleStrength(BALANCE.floors[floor] ?? 1, getExpectedCampLevelOfFloor(floor), rating),
    name: (floor) => `(wanted: ${getExpectedCampLevelOfFloor(floor).toFixed(0)})`,
    printDetails: reportFirstRuns,
  },
  cards: {
    ids: () =>
      BattleRogueData.rogueOptionCfgs.filter((row) => row.cardType === CardKind.skill).map(({ id }) => id),
    createMeasurements(card) {
      const heroes = CARD_TEAMS[careerOfCard(card)];
      const otherCards = new Set([...CAREER_SKILL_CARDS, ...findRequiredCards(card)]);
      otherCards.delete(card);
      return SAMPLES.map(({ level }) => ({
        scenario: { level, heroes, cards: [...otherCards] },
        withItem: { level, heroes, cards: [...otherCards, card] },
      }));
    },
    battleCount: 10,
    toSavedValue: (_card, rating) => roundToThreeDigits(rating),
    name: (card) => BattleRogueData.getRogueOptionCfg(card)!.name,
  },
  tactics: {
    ids: () => rowsOf('fightSkillBasicSetting').map(({ id }) => id),
    createMeasurements: (tactic) =>
      SAMPLES.map(({ level }) => ({
        scenario: { level, player: { ...AVERAGE_PLAYER, tactics: 'never' } },
        withItem: { level, player: { ...AVERAGE_PLAYER, tactics: 'aimed' }, tactics: [tactic] },
      })),
    battleCount: 16,
    toSavedValue: (_tactic, rating) => roundToThreeDigits(rating),
    name: (tactic) => rowsOf('fightSkillBasicSetting').find(({ id }) => id === tactic)!.name,
  },
} satisfies Record<string, RatingRules>;
type ItemKind = keyof typeof RATING_RULES;
export const ITEM_KINDS = Object.keys(RATING_RULES) as ItemKind[];

/** Returns the camp level for which the level or floor was designed. */
const getExpectedLevel = (scenario: BattleScenario): number =>
  'floor' in scenario ? getExpectedCampLevelOfFloor(scenario.floor) : getExpectedCampLevel(scenario.level);

/** Returns the searches for all scenarios. Scenarios that several items need are searched once. */
function createCampLevelSearches(
  rules: RatingRules,
  ids: number[],
  seed: number,
): Map<string, CampLevelSearch> {
  const searches = new Map<string, CampLevelSearch>();
  const addSearch = (scenario: BattleScenario, uncertainty: number): void => {
    searches.set(JSON.stringify(scenario), {
      scenario,
      battleCount: rules.battleCount,
      seed,
      expectedLevel: getExpectedLevel(scenario),
      uncertainty,
    });
  };
  for (const { scenario, withItem } of ids.flatMap((id) => rules.createMeasurements(id))) {
    // Levels and floors are already balanced. Scenarios for other items may have much stronger or weaker teams.
    addSearch(scenario, /* uncertainty */ withItem ? 20 : 8);
    if (withItem) addSearch(withItem, /* uncertainty */ 20);
  }
  return searches;
}
/** Returns the ratings of items by ID. */
async function rateItems(kind: ItemKind, ids: number[], seed: number): Promise<Map<number, number>> {
  const rules: RatingRules = RATING_RULES[kind];
  const searches = createCampLevelSearches(rules, ids, seed);
  const campLevels = await mapInProcesses<number>('ratingWorker.ts', [...searches.values()], {
    label: `rating ${ids.length} ${kind}`,
  });
  const campLevelByScenario = new Map([...searches.keys()].map((scenario, i) => [scenario, campLevels[i]]));
  const getCampLevel = (scenario: BattleScenario): number =>
    campLevelByScenario.get(JSON.stringify(scenario))!;
  const rate = ({ scenario, withItem }: Measurement): number =>
    withItem ? getCampLevel(scenario) - getCampLevel(withItem) : getCampLevel(scenario);
  return new Map(ids.map((id) => [id, average(rules.createMeasurements(id).map(rate))]));
}

const BALANCE_FILE = path.join(CONTENT_DIR, 'world/balance.json');

/** Rates all items of a kind, or only those that are comparable with `requestedIds`, and saves the balance. */
async function rebalanceKind(kind: ItemKind, requestedIds: number[] | null, seed: number): Promise<void> {
  const rules: RatingRules = RATING_RULES[kind];
  const ids = rules.ids();
  const unknownId = requestedIds?.find((id) => !ids.includes(id));
  if (unknownId !== undefined)
    throw new UsageError(`Can't rate ID ${unknownId} of ${kind}. Available: ${ids.join(', ')}.`);
  const comparableIds = requestedIds?.flatMap((id) => rules.comparableIds?.(id) ?? [id]) ?? ids;
  const ratedIds = [...new Set(comparableIds)];
  const ratings = await rateItems(kind, ratedIds, seed);
  for (const [id, rating] of ratings) {
    // Camp levels start at 1. Ratings of other kinds are differences between camp levels.
    const isTooEasy = (kind === 'levels' || kind === 'floors') && rating < 1;
    const hint = isTooEasy ? ' is too easy to measure: rate it again' : '';
    console.log(`${kind} ${id}: ${rating.toFixed(1)} ${rules.name(id)}${hint}`);
  }
  // Read the file again, because another process may have saved its ratings in the meantime.
  const savedBalance: typeof BALANCE = JSON.parse(fs.readFileSync(BALANCE_FILE, 'utf8'));
  const values = savedBalance[kind];
  for (const id of ratedIds) values[id] = rules.toSavedValue(id, ratings.get(id)!, ratings);
  // Drop the values of deleted items.
  savedBalance[kind] = Object.fromEntries(ids.map((id) => [id, values[id]]));
  fs.writeFileSync(BALANCE_FILE, `${JSON.stringify(savedBalance, null, 2)}\n`);
  // After saving, because the processes that simulate these battles read the file.
  if (ratedIds.length === ids.length) await rules.printDetails?.(seed);
}

/**
 * Rates all items, all of one kind, or single ones, and saves the balance. The kinds are rated sequentially, because
 * each depends on the balance of the previous ones.
 */
export async function rebalance({ kind, ids }: BalanceTarget, seed: number): Promise<void> {
  if (kind === 'players') return reportPlayers(seed);
  for (const ratedKind of kind ? [kind] : ITEM_KINDS) await rebalanceKind(ratedKind, ids, seed);
  console.log('Saved to content/world/balance.json.');
}
