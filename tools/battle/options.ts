// Parses the options of `npm run battle`.

import { CAMP_STATS } from '../../content/world/strength';
import { TeamMaxHeroNum } from '../../src/data/careers';
import { rowsOf, settingsOf, splitNumbers } from '../../src/data/tables';
import type { Team } from './teams';

export class UsageError extends Error {}

const KIND_NAMES = ['heroes', 'levels', 'floors', 'cards', 'tactics', 'players'] as const;
type Kind = (typeof KIND_NAMES)[number];
/** What to rate: all kinds, one of them, or a single item. */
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
  /** Number of random battles. */
  random: number | null;
  /** Number of simulated days. */
  days: number | null;
  /** Sessions per day of a single player. Null simulates all types of players. */
  visits: number | null;
  videos: boolean;
  browser: boolean;
}

export const HELP = `npm run battle -- --level N               simulates level N with a new player's team
npm run battle -- TEAM --chapter N        simulates level N with this team
npm run battle -- --weigh [KIND[:ID]]     rates heroes, levels, floors, cards or tactics in camp levels, and saves the
                                          balance; without KIND, whatever changed since the last rating.
                                          KIND "players" prints the camp levels that different players need
npm run battle -- --days N [--runs N]     simulates N days of eight types of free players
npm run battle -- --days N --visits N     simulates one player with N sessions a day; --videos watches rewarded ads
npm run battle -- --random N              checks that N random battles are deterministic, also when replayed;
                                          --browser includes Chromium

TEAM lists up to five hero IDs: 102,204
  --seed N       random seed, default 1
  --level N      level of camps and house, default 10
  --star N       stars of the heroes, default 1
  --runs N       simulates N seeds and prints the win rate
  --json         prints winCamp, ticks, battleMs, cpuMs and hash as JSON
  --save FILE    saves the state at every tick
  --compare      simulates twice and prints the first difference; with FILE, compares with a saved run`;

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
  const heroIds = new Set(rowsOf('heroBasicSetting').map(({ id }) => id));
  const ids = text.split(',').map(Number);
  const unknown = ids.findIndex((id) => !heroIds.has(id));
  if (unknown >= 0) throw new UsageError(`Unknown hero "${text.split(',')[unknown]}".`);
  if (ids.length > TeamMaxHeroNum) throw new UsageError(`A team has at most ${TeamMaxHeroNum} heroes.`);
  if (new Set(ids).size < ids.length) throw new UsageError("A team can't contain a hero twice.");
  return ids;
}

function parseTarget(text: string | true): BalanceTarget {
  const [kind, id] = text === true ? [] : text.split(':');
  if (kind && !KIND_NAMES.includes(kind as Kind))
    throw new UsageError(`Unknown kind "${kind}" for --weigh. Available: ${KIND_NAMES.join(', ')}.`);
  return { kind: (kind as Kind) ?? null, id: id ? Number(id) : null };
}

export function readOptions(args: string[]): Options {
  const parsed = new Map<string, string | true>();
  const teams: number[][] = [];
  for (let i = 0; i < args.length; i++) {
    const arg = args[i];
    if (!arg.startsWith('--')) {
      teams.push(parseHeroes(arg));
      continue;
    }
    const [name, inline] = arg.slice(2).split('=', 2);
    if (FLAGS.includes(name)) parsed.set(name, true);
    else if (MAY_HAVE_VALUE.includes(name) || name in NUMBER_RANGES) {
      const next = args[i + 1];
      const hasValue = inline === undefined && next !== undefined && !next.startsWith('--');
      if (hasValue) i++;
      parsed.set(name, inline ?? (hasValue ? next : true));
    } else throw new UsageError(`Unknown option "${arg}". --help lists all options.`);
  }
  const numberOf = <Fallback>(name: string, fallback: Fallback): number | Fallback => {
    if (!parsed.has(name)) return fallback;
    const [min, max] = NUMBER_RANGES[name];
    const text = parsed.get(name);
    const value = text === true ? Number.NaN : Number(text);
    if (Number.isInteger(value) && value >= min && value <= max) return value;
    throw new UsageError(
      `--${name} must be an integer from ${min} to ${max}, not "${text === true ? '' : text}".`,
    );
  };
  const level = numberOf('level', 10);
  const command = ['weigh', 'random', 'days'].find((name) => parsed.has(name));
  if (command && teams.length > 0) throw new UsageError(`--${command} can't be combined with a team.`);
  const isBeginnerBattle = teams.length === 0 && parsed.has('level');
  const chapter = numberOf('chapter', isBeginnerBattle ? level : null);
  if (!command && (!chapter || teams.length > 1 || (teams.length === 0 && !isBeginnerBattle)))
    throw new UsageError('Expected a team and --chapter, or only --level.');
  if (parsed.get('save') === true) throw new UsageError('--save requires a file name.');
  const weigh = parsed.get('weigh');
  return {
    team: {
      heroes: teams[0] ?? splitNumbers(settingsOf('initializeSetting').initTeam).filter(Boolean),
      level,
      star: numberOf('star', 1),
    },
    chapter: chapter ?? 1,
    weigh: weigh === undefined ? null : parseTarget(weigh),
    random: numberOf('random', /* fallback */ null),
    days: numberOf('days', /* fallback */ null),
    visits: numberOf('visits', /* fallback */ null),
    videos: parsed.has('videos'),
    browser: parsed.has('browser'),
    seed: numberOf('seed', 1),
    runs: numberOf('runs', 1),
    json: parsed.has('json'),
    compare: parsed.get('compare') ?? null,
    save: (parsed.get('save') as string) ?? null,
  };
}
