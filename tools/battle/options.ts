// What the battle command is asked to do. Anything that makes no sense gets one clear sentence.

import { CAMP_STATS } from '../../content/world/strength';
import { TeamMaxHeroNum } from '../../src/data/careers';
import { rowsOf, settingsOf, splitNumbers } from '../../src/data/tables';
import type { Team } from './teams';

export class UsageError extends Error {}

const kinds = ['heroes', 'levels', 'floors', 'cards', 'tactics', 'players'] as const;
type Kind = (typeof kinds)[number];
/** All kinds, one of them, or one thing of it. */
export interface BalanceTarget {
  kind: Kind | null;
  id: number | null;
}

export interface Options {
  team: Team;
  chapter: number;
  seed: number;
  runs: number;
  json: boolean;
  compare: string | true | null;
  save: string | null;
  weigh: BalanceTarget | null;
  /** How many random battles. */
  random: number | null;
  /** Days of players who never pay. */
  days: number | null;
  /** A day; without them all kinds of players are lived. */
  visits: number | null;
  videos: boolean;
  browser: boolean;
}

export const HELP = `npm run battle -- --level N               the first heroes of a new player in level N of the game
npm run battle -- TEAM --chapter N        a team plays a level
npm run battle -- --weigh [KIND[:ID]]     weighs what fights or is chosen on one scale, the camp's level, and writes down
                                          what the game needs of it: heroes, levels, floors of the tower, cards, tactics;
                                          "players" tells how strong the camps must be by who plays. Without KIND it
                                          weighs whatever has changed since it was weighed
npm run battle -- --days N [--runs N]     N days of players of eight kinds who never pay: levels, waits, tries, what is left over
npm run battle -- --days N --visits N     the same day by day, of one who comes so often; --videos watches them
npm run battle -- --random N              N random battles, each played twice and from its record;
                                          with --browser also in Chromium

TEAM is a list of heroes, as 102,204; up to five.
  --seed N       the chance of the battle, default 1
  --level N      level of camps and house, default 10
  --star N       stars of the heroes, default 1
  --runs N       plays N seeds and tells how often who won
  --json         winCamp, ticks, battleMs, cpuMs and hash as data
  --save FILE    keeps every tick of the run
  --compare      plays twice and names the first difference; with a FILE of --save, compares with that run`;

const NUMBER_RANGES: Record<string, [least: number, most: number]> = {
  seed: [1, 2147483646],
  runs: [1, 100000],
  random: [1, 1e6],
  days: [1, 1000],
  visits: [1, 3],
  level: [1, CAMP_STATS.topLevel],
  star: [1, 31],
  chapter: [1, 1e6],
};
const FLAGS = ['json', 'browser', 'videos'];
const MAY_HAVE_VALUE = ['compare', 'save', 'weigh'];

function parseHeroes(text: string): number[] {
  const known = new Set(rowsOf('heroBasicSetting').map(({ id }) => id));
  const ids = text.split(',').map(Number);
  const stranger = ids.findIndex((id) => !known.has(id));
  if (stranger >= 0) throw new UsageError(`There is no hero "${text.split(',')[stranger]}".`);
  if (ids.length > TeamMaxHeroNum) throw new UsageError(`A team has at most ${TeamMaxHeroNum} heroes.`);
  if (new Set(ids).size < ids.length) throw new UsageError('A hero can be only once in a team.');
  return ids;
}

function parseTarget(text: string | true): BalanceTarget {
  const [kind, id] = text === true ? [] : text.split(':');
  if (kind && !kinds.includes(kind as Kind))
    throw new UsageError(`--weigh knows ${kinds.join(', ')}, not "${kind}".`);
  return { kind: (kind as Kind) ?? null, id: id ? Number(id) : null };
}

export function readOptions(args: string[]): Options {
  const given = new Map<string, string | true>();
  const teams: number[][] = [];
  for (let i = 0; i < args.length; i++) {
    const arg = args[i];
    if (!arg.startsWith('--')) {
      teams.push(parseHeroes(arg));
      continue;
    }
    const [name, inline] = arg.slice(2).split('=', 2);
    if (FLAGS.includes(name)) given.set(name, true);
    else if (MAY_HAVE_VALUE.includes(name) || name in NUMBER_RANGES) {
      const next = args[i + 1];
      const hasValue = inline === undefined && next !== undefined && !next.startsWith('--');
      if (hasValue) i++;
      given.set(name, inline ?? (hasValue ? next : true));
    } else throw new UsageError(`"${arg}" is no option; --help lists them.`);
  }
  const numberOf = <Other>(name: string, other: Other): number | Other => {
    if (!given.has(name)) return other;
    const [least, most] = NUMBER_RANGES[name];
    const text = given.get(name);
    const value = text === true ? Number.NaN : Number(text);
    if (Number.isInteger(value) && value >= least && value <= most) return value;
    throw new UsageError(
      `--${name} must be a whole number from ${least} to ${most}, not "${text === true ? '' : text}".`,
    );
  };
  const level = numberOf('level', 10);
  const own = ['weigh', 'random', 'days'].find((name) => given.has(name));
  if (own && teams.length > 0) throw new UsageError(`--${own} takes no team.`);
  const isAlone = teams.length === 0 && given.has('level');
  const chapter = numberOf('chapter', isAlone ? level : null);
  if (!own && (!chapter || teams.length > 1 || (teams.length === 0 && !isAlone)))
    throw new UsageError('A battle needs one team and --chapter, or --level alone.');
  if (given.get('save') === true) throw new UsageError('--save needs the name of a file.');
  const weigh = given.get('weigh');
  return {
    team: {
      heroes: teams[0] ?? splitNumbers(settingsOf('initializeSetting').initTeam).filter(Boolean),
      level,
      star: numberOf('star', 1),
    },
    chapter: chapter ?? 1,
    weigh: weigh === undefined ? null : parseTarget(weigh),
    random: numberOf('random', null),
    days: numberOf('days', null),
    visits: numberOf('visits', null),
    videos: given.has('videos'),
    browser: given.has('browser'),
    seed: numberOf('seed', 1),
    runs: numberOf('runs', 1),
    json: given.has('json'),
    compare: given.get('compare') ?? null,
    save: (given.get('save') as string) ?? null,
  };
}
