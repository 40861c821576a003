// Rates heroes, levels, floors, cards and tactics on one scale, the camp level, and saves the resulting balance.

import fs from 'node:fs';
import path from 'node:path';
import { BALANCE } from '../../content/world/balance';
import {
  CAMP_STATS,
  campLevelFor,
  campLevelForFloor,
  FIRST_LEVEL_STRENGTHS,
} from '../../content/world/strength';
import { careers } from '../../src/data/careers';
import { HeroData } from '../../src/data/heroData';
import { BattleRogueData, CardKind, ChallengeAbyssData, LevelData } from '../../src/data/levelData';
import { RoleData } from '../../src/data/roleData';
import { rowsOf } from '../../src/data/tables';
import { CONTENT, hashOf } from '../content/paths';
import { BATTLE_SECONDS, type CampLevelSearch, type Fight, hashBattle } from './campSearch';
import { type BattleContent, installSourceContent } from './content';
import { createFingerprinter } from './fingerprints';
import { type BalanceTarget, UsageError } from './options';
import { estimateSeconds, formatDuration, mapInProcesses } from './processPool';
import { reportFirstLevels, reportFirstRuns, reportPlayers } from './reports';
import { AVERAGE_PLAYER } from './simulatedPlayer';

interface Kind {
  ids(): number[];
  /** Items that must be rated together, because their values are relative to each other. */
  comparableIds?(id: number): number[];
  /**
   * Fights to measure. The rating is the camp level that a fight requires, or how much lower it is for a second fight with
   * the item. It is averaged over all entries.
   */
  fights(id: number): [fight: Fight, withItem?: Fight][];
  /** Simulated battles per fight. */
  battles: number;
  /** Returns the value to save for an item, from its rating and those of all items. */
  valueOf(id: number, rating: number, ratings: Map<number, number>): number;
  name(id: number): string;
  /** Prints an additional report if all items were rated. */
  printDetails?(seed: number): Promise<void>;
}

const round = (value: number): number => Number(value.toPrecision(3));
/** Returns the monster strength that makes the fight require the wanted camp level instead of the measured one. */
const scaleStrength = (strength = 1, wantedLevel: number, measuredLevel: number): number =>
  round(strength * CAMP_STATS.growth ** (wantedLevel - measuredLevel));

/** Levels from three lands in which heroes, cards and tactics are rated. */
const SAMPLE_LEVELS = [24, 37, 52];
/** Teams in which heroes are rated, one per sample level, so that synergy with a single team doesn't dominate. */
const COMPANIONS = [
  [104, 304, 403, 503],
  [104, 203, 304, 503],
  [203, 304, 403, 503],
];
/** Teams in which cards are rated, by career: two heroes of this career, and one of three others. */
const CARD_TEAMS: Record<number, number[]> = {
  1: [103, 104, 203, 304, 503],
  2: [202, 203, 104, 304, 403],
  3: [303, 304, 104, 203, 503],
  4: [402, 403, 203, 304, 503],
  5: [502, 503, 104, 203, 304],
};
/** Cards that unlock the skill of each career. */
const CAREER_SKILLS = careers.map((career) => 2000 + career * 100 + 2);
const careerOf = (card: number): number => Math.floor(card / 100) % 10;
/** Returns the cards that must be picked before this one. */
const prerequisites = (card: number): number[] =>
  [...(BattleRogueData.getRogueOptionCfg(card)!.condition ?? '').matchAll(/has_id==(\d+)/g)].flatMap(
    ([, required]) => [...prerequisites(Number(required)), Number(required)],
  );
const getHeroIds = (): number[] => rowsOf('heroBasicSetting').map(({ id }) => id);
const qualityOf = (hero: number): number => HeroData.getHeroCfg(hero)!.heroQuality;

const average = (values: number[]): number => values.reduce((sum, value) => sum + value, 0) / values.length;

export const KINDS = {
  heroes: {
    ids: getHeroIds,
    comparableIds: (hero) => getHeroIds().filter((other) => qualityOf(other) === qualityOf(hero)),
    fights: (hero) =>
      SAMPLE_LEVELS.map((level, i) => {
        // If the hero is one of the companions, the previous hero of the career takes that slot.
        const others = COMPANIONS[i].map((companion) => (companion === hero ? companion - 1 : companion));
        return [
          { level, heroes: others, cards: CAREER_SKILLS },
          { level, heroes: [...others, hero], cards: CAREER_SKILLS },
        ];
      }),
    battles: 8,
    /**
     * Returns how often the hero appears, in percent. Weak heroes of a quality appear more often. The square root
     * dampens the correction, because ratings contain random errors.
     */
    valueOf(hero, rating, ratings) {
      const sameQuality = [...ratings].filter(([other]) => qualityOf(other) === qualityOf(hero));
      const typical = average(sameQuality.map(([, value]) => value));
      return Math.round((BALANCE.heroes[hero] ?? 100) * Math.sqrt(typical / Math.max(rating, typical / 2)));
    },
    name: (hero) => RoleData.getRoleCfg(hero)!.name,
  },
  levels: {
    ids: () =>
      LevelData.getCopyList()
        .slice(FIRST_LEVEL_STRENGTHS.length)
        .map(({ id }) => id),
    fights: (level) => [[{ level, player: AVERAGE_PLAYER }]],
    battles: 60,
    valueOf: (level, rating) => scaleStrength(BALANCE.levels[level], campLevelFor(level), rating),
    name: (level) => `(wanted: ${campLevelFor(level).toFixed(0)})`,
    printDetails: reportFirstLevels,
  },
  floors: {
    ids: () => [...new Set(ChallengeAbyssData.chapterTowerCfgs.map(({ chapter }) => chapter))],
    fights: (floor) => [[{ floor, clearedFloors: 1 }]],
    battles: 16,
    valueOf: (floor, rating) => scaleStrength(BALANCE.floors[floor], campLevelForFloor(floor), rating),
    name: (floor) => `(wanted: ${campLevelForFloor(floor).toFixed(0)})`,
    printDetails: reportFirstRuns,
  },
  cards: {
    ids: () =>
      BattleRogueData.rogueOptionCfgs.filter((row) => row.cardType === CardKind.skill).map(({ id }) => id),
    fights(card) {
      const team = CARD_TEAMS[careerOf(card)];
      const cards = [...new Set([...CAREER_SKILLS, ...prerequisites(card)])].filter(
        (other) => other !== card,
      );
      return SAMPLE_LEVELS.map((level) => [
        { level, heroes: team, cards },
        { level, heroes: team, cards: [...cards, card] },
      ]);
    },
    battles: 16,
    valueOf: (_card, rating) => round(rating),
    name: (card) => BattleRogueData.getRogueOptionCfg(card)!.name,
  },
  tactics: {
    ids: () => rowsOf('fightSkillBasicSetting').map(({ id }) => id),
    fights: (tactic) =>
      SAMPLE_LEVELS.map((level) => [
        { level, player: { ...AVERAGE_PLAYER, tactics: 'never' } },
        { level, player: { ...AVERAGE_PLAYER, tactics: 'aimed' }, tactics: [tactic] },
      ]),
    battles: 24,
    valueOf: (_tactic, rating) => round(rating),
    name: (tactic) => rowsOf('fightSkillBasicSetting').find(({ id }) => id === tactic)!.name,
  },
} satisfies Record<string, Kind>;
type KindName = keyof typeof KINDS;
export const KIND_NAMES = Object.keys(KINDS) as KindName[];

const expectedOf = (fight: Fight): number =>
  'floor' in fight ? campLevelForFloor(fight.floor) : campLevelFor(fight.level);

/** Returns the searches for all fights. Fights that several items need are searched once. */
function searchesFor(kind: Kind, ids: number[], seed: number): Map<string, CampLevelSearch> {
  const searches = new Map<string, CampLevelSearch>();
  for (const [firstFight, withItem] of ids.flatMap((id) => kind.fights(id)))
    for (const fight of withItem ? [firstFight, withItem] : [firstFight])
      searches.set(JSON.stringify(fight), {
        fight,
        battles: kind.battles,
        seed,
        expectedLevel: expectedOf(fight),
        // Levels and floors are already balanced. Fights for other items use teams that may be much stronger or weaker.
        uncertainty: withItem ? 20 : 8,
      });
  return searches;
}
/** Returns the ratings of items by ID. */
async function rateItems(name: KindName, ids: number[], seed: number): Promise<Map<number, number>> {
  const kind: Kind = KINDS[name];
  const searches = searchesFor(kind, ids, seed);
  const answers = await mapInProcesses<number>('worker.ts', [...searches.values()], {
    label: `rating ${ids.length} ${name}`,
    seconds: kind.battles * BATTLE_SECONDS,
  });
  const results = new Map([...searches.keys()].map((fight, i) => [fight, answers[i]]));
  const levelFor = (fight?: Fight): number => (fight ? results.get(JSON.stringify(fight))! : 0);
  return new Map(
    ids.map((id) => {
      const ratings = kind.fights(id).map(([fight, withItem]) => levelFor(fight) - levelFor(withItem));
      return [id, average(ratings)];
    }),
  );
}

interface Fingerprints {
  /** Hashes of the items' data at their last rating, by ID. Outdated items are missing. */
  made: Record<number, string>;
  /** Hash of a battle in the last level or floor, which detects changes of the battle rules. */
  battle?: string;
}
const FILE = path.join(CONTENT, 'world/worth.json');
/** Saved balance. `worth` contains the values of the items by ID. */
const balance: Record<KindName, Fingerprints & { worth: Record<number, number> }> = JSON.parse(
  fs.readFileSync(FILE, 'utf8'),
);

function computeFingerprints(name: KindName, content: BattleContent): Fingerprints {
  const kind: Kind = KINDS[name];
  const ids = kind.ids();
  const madeOf = createFingerprinter(content);
  const made = ids.map((id) => [id, hashOf(madeOf(name, id), String(balance[name].worth[id])).slice(0, 8)]);
  const [[fight, withItem]] = kind.fights(ids.at(-1)!);
  return {
    made: Object.fromEntries(made),
    ...(!withItem && { battle: hashBattle({ fight, campLevel: Math.round(expectedOf(fight)), seed: 1 }) }),
  };
}
/**
 * Returns the items that have changed since their last rating. If the last item is unchanged, but its battle has another
 * result, the battle rules have changed: then all items are returned.
 */
export function findChangedIds(name: KindName, content: BattleContent): number[] {
  const lastRating = balance[name];
  const { made, battle } = computeFingerprints(name, content);
  const ids = KINDS[name].ids();
  const changedIds = ids.filter((id) => made[id] !== lastRating.made[id]);
  return battle === lastRating.battle || changedIds.includes(ids.at(-1)!) ? changedIds : ids;
}

/**
 * Rates all outdated items, all of one kind, or a single one, and saves the balance. The kinds are rated sequentially,
 * because each depends on the balance of the previous ones.
 */
export async function rebalance({ kind: wanted, id: only }: BalanceTarget, seed: number): Promise<void> {
  if (wanted === 'players') return reportPlayers(seed);
  const content = await installSourceContent(/* skipBalance */ true);
  const jobs = (wanted ? [wanted] : KIND_NAMES).map((name) => {
    const kind: Kind = KINDS[name];
    const ids = kind.ids();
    if (only && !ids.includes(only)) throw new UsageError(`Unknown ID ${only} for ${name}.`);
    const changedIds = findChangedIds(name, content);
    const requested = only ? [only] : wanted ? ids : changedIds;
    const ratedIds = [...new Set(requested.flatMap((id) => kind.comparableIds?.(id) ?? [id]))];
    console.log(`${name}: ${changedIds.length || 'no'} changes since the last rating`);
    const searches = searchesFor(kind, ratedIds, seed).size;
    return { name, changedIds, ratedIds, seconds: estimateSeconds(searches, kind.battles * BATTLE_SECONDS) };
  });
  const seconds = jobs.reduce((sum, job) => sum + job.seconds, 0);
  if (seconds > 0) console.error(`The rating takes about ${formatDuration(seconds)}.`);
  for (const { name, changedIds, ratedIds } of jobs.filter((job) => job.seconds > 0)) {
    const kind: Kind = KINDS[name];
    const { worth } = balance[name];
    const ratings = await rateItems(name, ratedIds, seed);
    for (const [id, rating] of ratings) console.log(`${name} ${id}: ${rating.toFixed(1)} ${kind.name(id)}`);
    for (const id of ratedIds) worth[id] = kind.valueOf(id, ratings.get(id)!, ratings);
    if (ratedIds.length === kind.ids().length) await kind.printDetails?.(seed);
    const { made, battle } = computeFingerprints(name, content);
    const stillOutdated = changedIds.filter((id) => !ratedIds.includes(id));
    for (const id of stillOutdated) delete made[id];
    if (stillOutdated.length > 0)
      console.log(`${name} ${stillOutdated.join(', ')}: changed, and still need a rating`);
    // Drop the values of deleted items.
    balance[name] = { worth: Object.fromEntries(kind.ids().map((id) => [id, worth[id]])), made, battle };
    fs.writeFileSync(FILE, `${JSON.stringify(balance, null, 2)}\n`);
  }
  if (seconds > 0) console.log('Saved to content/world/worth.json.');
}
