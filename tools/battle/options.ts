// What the battle command is asked to do. Anything that makes no sense gets one clear sentence.

import { HOUSE } from '../../src/data/careers';
import { numbersOf, rowsOf, settingsOf } from '../../src/data/tables';
import type { Team } from './teams';

export class Misunderstood extends Error {}

export interface Options {
  /** Without a second team the first one plays a level. */
  teams: Team[];
  chapter: number | null;
  seed: number;
  runs: number;
  json: boolean;
  compare: string | true | null;
  save: string | null;
  /** Of all heroes, or of one. */
  ranking: 'all' | number | null;
  /** How many random battles. */
  random: number | null;
  /** Camps that each kind of player needs, in nine levels or in one. */
  needed: boolean;
  /** What the monsters of every level are worth, or of one. */
  worth: boolean;
  /** Days of players who never pay. */
  days: number | null;
  /** A day; without them all kinds of players are lived. */
  visits: number | null;
  videos: boolean;
  browser: boolean;
}

export const HELP = `npm run battle -- --level N               the first heroes of a new player in level N of the game
npm run battle -- TEAM TEAM [options]     two teams against each other
npm run battle -- TEAM --chapter N        a team plays a level with its waves
npm run battle -- --days N [--runs N]     N days of three players who never pay: levels, waits, tries, what is left over
npm run battle -- --days N --visits N     the same day by day, of one who comes so often; --videos watches them
npm run battle -- --needed                how strong the camps must be for nine levels, by who plays: at random, after the
                                          rarest card, with or without tactics, thinking; --chapter N takes one level
npm run battle -- --worth                 evens out the levels: measures what their monsters are worth, and writes it down;
                                          after each change to monsters, and again until levels need what they want
npm run battle -- --ranking [HERO]        every hero, or one, against all others of its quality
npm run battle -- --random N              N random battles, each played twice and from its record;
                                          with --browser also in Chromium

TEAM is a list of heroes or monsters, as 102,204,2011; up to five.
  --seed N       the chance of the battle, default 1
  --level N      level of camps and house, default 10; "10:20" gives each team its own
  --star N       stars of the heroes, default 1; "1:5" gives each team its own
  --runs N       plays N seeds and tells how often who won
  --json         winCamp, ticks, battleMs, cpuMs and hash as data
  --save FILE    keeps every tick of the run
  --compare      plays twice and names the first difference; with a FILE of --save, compares with that run`;

const NUMBERS: Record<string, [least: number, most: number]> = {
  seed: [1, 2147483646],
  runs: [1, 100000],
  random: [1, 1e6],
  days: [1, 1000],
  visits: [1, 3],
  level: [1, 100],
  star: [1, 31],
  chapter: [1, 1e6],
};

function numberOf(name: string, text: string | undefined): number {
  const [least, most] = NUMBERS[name];
  const value = Number(text);
  if (!text || !Number.isInteger(value) || value < least || value > most)
    throw new Misunderstood(
      `--${name} must be a whole number from ${least} to ${most}, not "${text ?? ''}".`,
    );
  return value;
}
/** One number for both teams, or one for each. */
function pairOf(name: string, text: string | undefined): [number, number] {
  const parts = String(text ?? '').split(':');
  if (parts.length > 2) throw new Misunderstood(`--${name} takes at most one number for each team.`);
  return [numberOf(name, parts[0]), numberOf(name, parts[1] ?? parts[0])];
}

const FIRST_MONSTER = 2000;
function heroesOf(text: string): number[] {
  const known = new Set(rowsOf('heroBasicSetting').map(({ id }) => id));
  // Monsters may stand in for heroes.
  for (const { id, type } of rowsOf('unitBasicSetting'))
    if (id > FIRST_MONSTER && type < HOUSE) known.add(id);
  const ids = text.split(',').map(Number);
  const stranger = ids.findIndex((id) => !known.has(id));
  if (stranger >= 0) throw new Misunderstood(`There is no hero or monster "${text.split(',')[stranger]}".`);
  if (ids.length > 5) throw new Misunderstood('A team has at most five heroes.');
  if (new Set(ids).size < ids.length) throw new Misunderstood('A hero can be only once in a team.');
  return ids;
}

function heroOf(text: string): number {
  const hero = rowsOf('heroBasicSetting').find(({ id }) => id === Number(text));
  if (!hero) throw new Misunderstood(`There is no hero "${text}" in content/world/heroes.ts.`);
  return hero.id;
}

export function readOptions(args: string[]): Options {
  const given = new Map<string, string | true>();
  const teams: number[][] = [];
  const flags = ['json', 'browser', 'videos', 'needed', 'worth'];
  for (let i = 0; i < args.length; i++) {
    const arg = args[i];
    if (!arg.startsWith('--')) {
      teams.push(heroesOf(arg));
      continue;
    }
    const [name, inline] = arg.slice(2).split('=', 2);
    if (flags.includes(name)) given.set(name, true);
    else if (['compare', 'save', 'ranking'].includes(name) || name in NUMBERS) {
      const next = args[i + 1];
      const hasValue = inline === undefined && next !== undefined && !next.startsWith('--');
      if (hasValue) i++;
      given.set(name, inline ?? (hasValue ? next : true));
    } else throw new Misunderstood(`"${arg}" is no option; --help lists them.`);
  }
  const text = (name: string): string => {
    const value = given.get(name);
    return typeof value === 'string' ? value : '';
  };
  const levels = given.has('level') ? pairOf('level', text('level')) : [10, 10];
  const stars = given.has('star') ? pairOf('star', text('star')) : [1, 1];
  const ranking = given.has('ranking') ? text('ranking') : null;
  const random = given.has('random') ? numberOf('random', text('random')) : null;
  const days = given.has('days') ? numberOf('days', text('days')) : null;
  const measured = ['needed', 'worth'].find((name) => given.has(name));
  const own = ranking !== null ? 'ranking' : random ? 'random' : days ? 'days' : (measured ?? null);
  const alone = teams.length === 0 && given.has('level') && !own;
  if (alone) teams.push(numbersOf(settingsOf('initializeSetting').initTeam).filter(Boolean));
  const chapter = given.has('chapter') ? numberOf('chapter', text('chapter')) : alone ? levels[0] : null;
  const wanted = own ? 0 : chapter === null ? 2 : 1;
  if (teams.length !== wanted)
    throw new Misunderstood(
      wanted === 0
        ? `--${own} takes no teams.`
        : chapter === null
          ? `A battle needs two teams, not ${teams.length}; or one team and --chapter.`
          : `A level is played by one team, not by ${teams.length}.`,
    );
  if (given.get('save') === true) throw new Misunderstood('--save needs the name of a file.');
  return {
    teams: teams.map((heroes, i) => ({ heroes, level: levels[i], star: stars[i] })),
    chapter,
    ranking: ranking ? heroOf(ranking) : ranking === null ? null : 'all',
    random,
    needed: measured === 'needed',
    worth: measured === 'worth',
    days,
    visits: given.has('visits') ? numberOf('visits', text('visits')) : null,
    videos: given.has('videos'),
    browser: given.has('browser'),
    seed: given.has('seed') ? numberOf('seed', text('seed')) : 1,
    runs: given.has('runs') ? numberOf('runs', text('runs')) : 1,
    json: given.has('json'),
    compare: given.get('compare') ?? null,
    save: (given.get('save') as string) ?? null,
  };
}
