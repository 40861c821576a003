// Weighs all that fights or is chosen on one scale, the camp's level, and writes down what the game needs of it.

import fs from 'node:fs';
import path from 'node:path';
import { BALANCE } from '../../content/world/balance';
import { CAMP_STATS, campLevelFor, campLevelForFloor, FIRST_LEVELS } from '../../content/world/strength';
import { careers } from '../../src/data/careers';
import { HeroData } from '../../src/data/heroData';
import { BattleRogueData, CardKind, ChallengeAbyssData, LevelData } from '../../src/data/levelData';
import { RoleData } from '../../src/data/roleData';
import { rowsOf } from '../../src/data/tables';
import { CONTENT, hashOf } from '../content/paths';
import { BATTLE_SECONDS, type Fight, hashBattle, type Search } from './campSearch';
import { type BattleContent, installSourceContent } from './content';
import { createFingerprinter } from './fingerprints';
import { type BalanceTarget, UsageError } from './options';
import { estimateSeconds, formatDuration, mapInProcesses } from './processPool';
import { reportFirstLevels, reportFirstRuns, reportPlayers } from './reports';
import { AVERAGE_PLAYER } from './simulatedPlayer';

interface Kind {
  ids(): number[];
  /** Things of the same kind with which the number can be compared. */
  comparableIds?(id: number): number[];
  /** The camps that the one fight needs, or that the second one needs less than the first; at one place or several. */
  fights(id: number): [Fight, Fight?][];
  /** So many battles search for the camps of each fight. */
  battles: number;
  /** The number that is written down for this thing. */
  number(id: number, camps: number, all: Map<number, number>): number;
  name(id: number): string;
  /** What the numbers alone don't tell, when all are weighed. */
  printDetails?(seed: number): Promise<void>;
}

const rounded = (value: number): number => Number(value.toPrecision(3));
/** Monsters so strong that the wanted camps are needed. */
const scaleStrength = (strength = 1, wanted: number, camps: number): number =>
  rounded(strength * CAMP_STATS.growth ** (wanted - camps));

/** Heroes, cards and tactics are weighed among the monsters of three lands. */
const SAMPLE_LEVELS = [24, 37, 52];
/** Heroes beside whom a hero is weighed, others at each place: so none gains by a companion who suits him. */
const COMPANIONS = [
  [104, 304, 403, 503],
  [104, 203, 304, 503],
  [203, 304, 403, 503],
];
/** Two heroes of the career whose cards are weighed, and all others. */
const WITH_CARDS: Record<number, number[]> = {
  1: [103, 104, 203, 304, 503],
  2: [202, 203, 104, 304, 403],
  3: [303, 304, 104, 203, 503],
  4: [402, 403, 203, 304, 503],
  5: [502, 503, 104, 203, 304],
};
/** Every career has its skill. */
const CAREER_SKILLS = careers.map((career) => 2000 + career * 100 + 2);
const careerOf = (card: number): number => Math.floor(card / 100) % 10;
/** Cards that must have been picked before this one. */
const before = (card: number): number[] =>
  [...(BattleRogueData.getRogueOptionCfg(card)!.condition ?? '').matchAll(/has_id==(\d+)/g)].flatMap(
    ([, other]) => [...before(Number(other)), Number(other)],
  );
const heroes = (): number[] => rowsOf('heroBasicSetting').map(({ id }) => id);
const qualityOf = (hero: number): number => HeroData.getHeroCfg(hero)!.heroQuality;

const average = (all: number[]): number => all.reduce((sum, each) => sum + each, 0) / all.length;

export const KINDS = {
  heroes: {
    ids: heroes,
    comparableIds: (hero) => heroes().filter((other) => qualityOf(other) === qualityOf(hero)),
    fights: (hero) =>
      SAMPLE_LEVELS.map((level, i) => {
        const others = COMPANIONS[i].map((one) => (one === hero ? one - 1 : one));
        return [
          { level, heroes: others, cards: CAREER_SKILLS },
          { level, heroes: [...others, hero], cards: CAREER_SKILLS },
        ];
      }),
    battles: 8,
    /** Whoever brings less than others of his quality is sent more often: half of the way, for chance has its part. */
    number(hero, camps, all) {
      const equals = [...all].filter(([other]) => qualityOf(other) === qualityOf(hero));
      const usual = average(equals.map(([, each]) => each));
      return Math.round((BALANCE.heroes[hero] ?? 100) * Math.sqrt(usual / Math.max(camps, usual / 2)));
    },
    name: (hero) => RoleData.getRoleCfg(hero)!.name,
  },
  levels: {
    ids: () =>
      LevelData.getCopyList()
        .slice(FIRST_LEVELS.length)
        .map(({ id }) => id),
    fights: (level) => [[{ level, player: AVERAGE_PLAYER }]],
    battles: 60,
    number: (level, camps) => scaleStrength(BALANCE.levels[level], campLevelFor(level), camps),
    name: (level) => `(wanted: ${campLevelFor(level).toFixed(0)})`,
    printDetails: reportFirstLevels,
  },
  floors: {
    ids: () => [...new Set(ChallengeAbyssData.chapterTowerCfgs.map(({ chapter }) => chapter))],
    fights: (floor) => [[{ floor, climbed: 1 }]],
    battles: 16,
    number: (floor, camps) => scaleStrength(BALANCE.floors[floor], campLevelForFloor(floor), camps),
    name: (floor) => `(wanted: ${campLevelForFloor(floor).toFixed(0)})`,
    printDetails: reportFirstRuns,
  },
  cards: {
    ids: () =>
      BattleRogueData.rogueOptionCfgs.filter((row) => row.cardType === CardKind.skill).map(({ id }) => id),
    fights(card) {
      const team = WITH_CARDS[careerOf(card)];
      const cards = [...new Set([...CAREER_SKILLS, ...before(card)])].filter((one) => one !== card);
      return SAMPLE_LEVELS.map((level) => [
        { level, heroes: team, cards },
        { level, heroes: team, cards: [...cards, card] },
      ]);
    },
    battles: 16,
    number: (_card, camps) => rounded(camps),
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
    number: (_tactic, camps) => rounded(camps),
    name: (tactic) => rowsOf('fightSkillBasicSetting').find(({ id }) => id === tactic)!.name,
  },
} satisfies Record<string, Kind>;
type KindName = keyof typeof KINDS;
export const KIND_NAMES = Object.keys(KINDS) as KindName[];

const expectedOf = (fight: Fight): number =>
  'floor' in fight ? campLevelForFloor(fight.floor) : campLevelFor(fight.level);

/** Each fight is searched only once, however many things it helps to weigh. */
function searchesFor(kind: Kind, ids: number[], seed: number): Map<string, Search> {
  const searches = new Map<string, Search>();
  for (const [fight, other] of ids.flatMap((id) => kind.fights(id)))
    for (const one of other ? [fight, other] : [fight])
      searches.set(JSON.stringify(one), {
        fight: one,
        battles: kind.battles,
        seed,
        expected: expectedOf(one),
        doubt: other ? 20 : 8,
      });
  return searches;
}
async function measureCamps(name: KindName, ids: number[], seed: number): Promise<Map<number, number>> {
  const kind: Kind = KINDS[name];
  const searches = searchesFor(kind, ids, seed);
  const answers = await mapInProcesses<number>('worker.ts', [...searches.values()], {
    label: `weighing ${ids.length} ${name}`,
    seconds: kind.battles * BATTLE_SECONDS,
  });
  const found = new Map([...searches.keys()].map((fight, i) => [fight, answers[i]]));
  const needed = (fight?: Fight): number => (fight ? found.get(JSON.stringify(fight))! : 0);
  return new Map(
    ids.map((id) => {
      const camps = kind.fights(id).map(([fight, other]) => needed(fight) - needed(other));
      return [id, average(camps)];
    }),
  );
}

interface Fingerprints {
  /** What each was made of when it was weighed. Those that have changed and aren't weighed yet are missing. */
  made: Record<number, string>;
  /** How a battle on the last level or floor went then: tells whether the rules of battles are still the same. */
  battle?: string;
}
const FILE = path.join(CONTENT, 'world/worth.json');
const record: Record<KindName, Fingerprints & { worth: Record<number, number> }> = JSON.parse(
  fs.readFileSync(FILE, 'utf8'),
);

function computeFingerprints(name: KindName, content: BattleContent): Fingerprints {
  const kind: Kind = KINDS[name];
  const ids = kind.ids();
  const madeOf = createFingerprinter(content);
  const made = ids.map((id) => [id, hashOf(madeOf(name, id), String(record[name].worth[id])).slice(0, 8)]);
  const [[fight, other]] = kind.fights(ids.at(-1)!);
  return {
    made: Object.fromEntries(made),
    ...(!other && { battle: hashBattle({ fight, camp: Math.round(expectedOf(fight)), seed: 1 }) }),
  };
}
/**
 * Those that have changed since they were weighed. Where the last one hasn't, but is fought otherwise, the rules of
 * battles have changed: that concerns all.
 */
export function findChangedIds(name: KindName, content: BattleContent): number[] {
  const before = record[name];
  const { made, battle } = computeFingerprints(name, content);
  const ids = KINDS[name].ids();
  const moved = ids.filter((id) => made[id] !== before.made[id]);
  return battle === before.battle || moved.includes(ids.at(-1)!) ? moved : ids;
}

/**
 * One kind after the other, each with what was written of those before: of all kinds those that have changed since they
 * were weighed, of one kind everybody, or only one.
 */
export async function rebalance({ kind: wanted, id: only }: BalanceTarget, seed: number): Promise<void> {
  if (wanted === 'players') return reportPlayers(seed);
  const content = await installSourceContent(true);
  const work = (wanted ? [wanted] : KIND_NAMES).map((name) => {
    const kind: Kind = KINDS[name];
    const ids = kind.ids();
    if (only && !ids.includes(only)) throw new UsageError(`There is no ${only} among ${name}.`);
    const moved = findChangedIds(name, content);
    const asked = only ? [only] : wanted ? ids : moved;
    const weighed = [...new Set(asked.flatMap((id) => kind.comparableIds?.(id) ?? [id]))];
    console.log(`${name}: ${moved.length || 'none'} changed since they were weighed`);
    const searches = searchesFor(kind, weighed, seed).size;
    return { name, moved, weighed, seconds: estimateSeconds(searches, kind.battles * BATTLE_SECONDS) };
  });
  const seconds = work.reduce((sum, one) => sum + one.seconds, 0);
  if (seconds > 0) console.error(`Weighing takes about ${formatDuration(seconds)}.`);
  for (const { name, moved, weighed } of work.filter((one) => one.seconds > 0)) {
    const kind: Kind = KINDS[name];
    const { worth } = record[name];
    const all = await measureCamps(name, weighed, seed);
    for (const [id, camps] of all) console.log(`${name} ${id}: ${camps.toFixed(1)} ${kind.name(id)}`);
    for (const id of weighed) worth[id] = kind.number(id, all.get(id)!, all);
    if (weighed.length === kind.ids().length) await kind.printDetails?.(seed);
    const { made, battle } = computeFingerprints(name, content);
    const left = moved.filter((id) => !weighed.includes(id));
    for (const id of left) delete made[id];
    if (left.length > 0) console.log(`${name} ${left.join(', ')}: have changed, and are not weighed yet`);
    // Whoever is gone needs no number.
    record[name] = { worth: Object.fromEntries(kind.ids().map((id) => [id, worth[id]])), made, battle };
    fs.writeFileSync(FILE, `${JSON.stringify(record, null, 2)}\n`);
  }
  if (seconds > 0) console.log('The new numbers stand in content/world/worth.json.');
}
