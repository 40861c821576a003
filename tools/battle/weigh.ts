// Weighs all that fights or is chosen on one scale, the camp's level, and writes down what the game needs of it.

import fs from 'node:fs';
import path from 'node:path';
import { CAMP, campFor, campForFloor, FIRST_LEVELS } from '../../content/world/strength';
import { WORTH } from '../../content/world/worth';
import { careers } from '../../src/data/careers';
import { HeroData } from '../../src/data/heroData';
import { BattleRogueData, CardKind, ChallengeAbyssData, LevelData } from '../../src/data/levelData';
import { RoleData } from '../../src/data/roleData';
import { rowsOf } from '../../src/data/tables';
import { CONTENT, hashOf } from '../content/paths';
import { type FightingContent, useContent } from './content';
import { makings } from './fought';
import { PLAIN } from './level';
import { BATTLE_SECONDS, courseOf, type Fight, type Search } from './needed';
import { Misunderstood, type Wanted } from './options';
import { inProcesses, inWords, secondsFor } from './processes';
import { tellFirstLevels, tellFirstRuns, tellPlayers } from './told';

interface Kind {
  ids(): number[];
  /** Things of the same kind with which the number can be compared. */
  equals?(id: number): number[];
  /** The camps that the one fight needs, or that the second one needs less than the first; at one place or several. */
  fights(id: number): [Fight, Fight?][];
  /** So many battles search for the camps of each fight. */
  battles: number;
  /** The number that is written down for this thing. */
  number(id: number, camps: number, all: Map<number, number>): number;
  name(id: number): string;
  /** What the numbers alone don't tell, when all are weighed. */
  tellMore?(seed: number): Promise<void>;
}

const rounded = (value: number): number => Number(value.toPrecision(3));
/** Monsters so strong that the wanted camps are needed. */
const evened = (strength = 1, wanted: number, camps: number): number =>
  rounded(strength * CAMP.growth ** (wanted - camps));

/** Heroes, cards and tactics are weighed among the monsters of three lands. */
const PLACES = [24, 37, 52];
/** Heroes beside whom a hero is weighed, others at each place: so none gains by a companion who suits him. */
const BESIDE = [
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
const LEARNT = careers.map((career) => 2000 + career * 100 + 2);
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
    equals: (hero) => heroes().filter((other) => qualityOf(other) === qualityOf(hero)),
    fights: (hero) =>
      PLACES.map((level, i) => {
        const others = BESIDE[i].map((one) => (one === hero ? one - 1 : one));
        return [
          { level, heroes: others, cards: LEARNT },
          { level, heroes: [...others, hero], cards: LEARNT },
        ];
      }),
    battles: 8,
    /** Whoever brings less than others of his quality is sent more often: half of the way, for chance has its part. */
    number(hero, camps, all) {
      const equals = [...all].filter(([other]) => qualityOf(other) === qualityOf(hero));
      const usual = average(equals.map(([, each]) => each));
      return Math.round((WORTH.heroes[hero] ?? 100) * Math.sqrt(usual / Math.max(camps, usual / 2)));
    },
    name: (hero) => RoleData.getRoleCfg(hero)!.name,
  },
  levels: {
    ids: () =>
      LevelData.getCopyList()
        .slice(FIRST_LEVELS.length)
        .map(({ id }) => id),
    fights: (level) => [[{ level, player: PLAIN }]],
    battles: 60,
    number: (level, camps) => evened(WORTH.levels[level], campFor(level), camps),
    name: (level) => `(wanted: ${campFor(level).toFixed(0)})`,
    tellMore: tellFirstLevels,
  },
  floors: {
    ids: () => [...new Set(ChallengeAbyssData.chapterTowerCfgs.map(({ chapter }) => chapter))],
    fights: (floor) => [[{ floor, climbed: 1 }]],
    battles: 16,
    number: (floor, camps) => evened(WORTH.floors[floor], campForFloor(floor), camps),
    name: (floor) => `(wanted: ${campForFloor(floor).toFixed(0)})`,
    tellMore: tellFirstRuns,
  },
  cards: {
    ids: () =>
      BattleRogueData.rogueOptionCfgs.filter((row) => row.cardType === CardKind.skill).map(({ id }) => id),
    fights(card) {
      const team = WITH_CARDS[careerOf(card)];
      const cards = [...new Set([...LEARNT, ...before(card)])].filter((one) => one !== card);
      return PLACES.map((level) => [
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
      PLACES.map((level) => [
        { level, player: { ...PLAIN, tactics: 'never' } },
        { level, player: { ...PLAIN, tactics: 'aimed' }, tactics: [tactic] },
      ]),
    battles: 24,
    number: (_tactic, camps) => rounded(camps),
    name: (tactic) => rowsOf('fightSkillBasicSetting').find(({ id }) => id === tactic)!.name,
  },
} satisfies Record<string, Kind>;
type KindName = keyof typeof KINDS;
export const KIND_NAMES = Object.keys(KINDS) as KindName[];

const expectedOf = (fight: Fight): number =>
  'floor' in fight ? campForFloor(fight.floor) : campFor(fight.level);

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
async function campsOf(name: KindName, ids: number[], seed: number): Promise<Map<number, number>> {
  const kind: Kind = KINDS[name];
  const searches = searchesFor(kind, ids, seed);
  const answers = await inProcesses<number>('worker.ts', [...searches.values()], {
    what: `weighing ${ids.length} ${name}`,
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

interface Making {
  /** What each was made of when it was weighed. Those that have changed and aren't weighed yet are missing. */
  made: Record<number, string>;
  /** How a battle on the last level or floor went then: tells whether the rules of battles are still the same. */
  battle?: string;
}
const FILE = path.join(CONTENT, 'world/worth.json');
const record: Record<KindName, Making & { worth: Record<number, number> }> = JSON.parse(
  fs.readFileSync(FILE, 'utf8'),
);

function makingOf(name: KindName, content: FightingContent): Making {
  const kind: Kind = KINDS[name];
  const ids = kind.ids();
  const madeOf = makings(content);
  const made = ids.map((id) => [id, hashOf(madeOf(name, id), String(record[name].worth[id])).slice(0, 8)]);
  const [[fight, other]] = kind.fights(ids.at(-1)!);
  return {
    made: Object.fromEntries(made),
    ...(!other && { battle: courseOf({ fight, camp: Math.round(expectedOf(fight)), seed: 1 }) }),
  };
}
/**
 * Those that have changed since they were weighed. Where the last one hasn't, but is fought otherwise, the rules of
 * battles have changed: that concerns all.
 */
export function movedOf(name: KindName, content: FightingContent): number[] {
  const before = record[name];
  const { made, battle } = makingOf(name, content);
  const ids = KINDS[name].ids();
  const moved = ids.filter((id) => made[id] !== before.made[id]);
  return battle === before.battle || moved.includes(ids.at(-1)!) ? moved : ids;
}

/**
 * One kind after the other, each with what was written of those before: of all kinds those that have changed since they
 * were weighed, of one kind everybody, or only one.
 */
export async function weigh({ kind: wanted, id: only }: Wanted, seed: number): Promise<void> {
  if (wanted === 'players') return tellPlayers(seed);
  const content = await useContent(true);
  const work = (wanted ? [wanted] : KIND_NAMES).map((name) => {
    const kind: Kind = KINDS[name];
    const ids = kind.ids();
    if (only && !ids.includes(only)) throw new Misunderstood(`There is no ${only} among ${name}.`);
    const moved = movedOf(name, content);
    const asked = only ? [only] : wanted ? ids : moved;
    const weighed = [...new Set(asked.flatMap((id) => kind.equals?.(id) ?? [id]))];
    console.log(`${name}: ${moved.length || 'none'} changed since they were weighed`);
    const searches = searchesFor(kind, weighed, seed).size;
    return { name, moved, weighed, seconds: secondsFor(searches, kind.battles * BATTLE_SECONDS) };
  });
  const seconds = work.reduce((sum, one) => sum + one.seconds, 0);
  if (seconds > 0) console.error(`Weighing takes about ${inWords(seconds)}.`);
  for (const { name, moved, weighed } of work.filter((one) => one.seconds > 0)) {
    const kind: Kind = KINDS[name];
    const { worth } = record[name];
    const all = await campsOf(name, weighed, seed);
    for (const [id, camps] of all) console.log(`${name} ${id}: ${camps.toFixed(1)} ${kind.name(id)}`);
    for (const id of weighed) worth[id] = kind.number(id, all.get(id)!, all);
    if (weighed.length === kind.ids().length) await kind.tellMore?.(seed);
    const { made, battle } = makingOf(name, content);
    const left = moved.filter((id) => !weighed.includes(id));
    for (const id of left) delete made[id];
    if (left.length > 0) console.log(`${name} ${left.join(', ')}: have changed, and are not weighed yet`);
    // Whoever is gone needs no number.
    record[name] = { worth: Object.fromEntries(kind.ids().map((id) => [id, worth[id]])), made, battle };
    fs.writeFileSync(FILE, `${JSON.stringify(record, null, 2)}\n`);
  }
  if (seconds > 0) console.log('The new numbers stand in content/world/worth.json.');
}
