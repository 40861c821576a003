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
  /** Level of the campaign. */
  chapter: number;
  seed: number;
  /** Number of simulated battles, with successive seeds. */
  runs: number;
  json: boolean;
  /** File with saved states to compare with. True compares two runs. */
  compare: string | true | null;
  /** File for the state at every tick. */
  saveFile: string | null;
  balanceTarget: BalanceTarget | null;
  /** Number of random battles. */
  random: number | null;
  /** Number of simulated days. */
  simulatedDays: number | null;
  /** Sessions per day of a single player. Null simulates all types of players. */
  sessionsPerDay: number | null;
  /** Whether the simulated player watches rewarded ads. */
  videos: boolean;
  /** Repeats random battles in Chromium. */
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

const NUMBER_RANGES: Record<string, [min: number, max: number]> = {
  seed: [1, 2147483646],
  runs: [1, 100000],
  random: [1, 1e6],
  days: [1, 1000],
  visits: [1, 3],
  level: [1, CAMP_STATS.topLevel],
  star: [1, 31],
  chapter: [1, 1e6],
};
const FLAG_NAMES = ['json', 'browser', 'videos'];
/** Options whose value can be omitted. */
const OPTIONS_WITH_OPTIONAL_VALUE = ['compare', 'save', 'weigh'];

function parseHeroes(text: string): number[] {
  const heroIds = new Set(rowsOf('heroBasicSetting').map(({ id }) => id));
  const ids = text.split(',').map(Number);
  const unknownIndex = ids.findIndex((id) => !heroIds.has(id));
  if (unknownIndex >= 0) throw new UsageError(`Unknown hero "${text.split(',')[unknownIndex]}".`);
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
    const [name, inlineValue] = arg.slice(2).split('=', 2);
    if (FLAG_NAMES.includes(name)) parsed.set(name, true);
    else if (OPTIONS_WITH_OPTIONAL_VALUE.includes(name) || name in NUMBER_RANGES) {
      const nextArg = args[i + 1];
      const hasValue = inlineValue === undefined && nextArg !== undefined && !nextArg.startsWith('--');
      if (hasValue) i++;
      parsed.set(name, inlineValue ?? (hasValue ? nextArg : true));
    } else throw new UsageError(`Unknown option "${arg}". --help lists all options.`);
  }
  const readNumber = <Fallback>(name: string, fallback: Fallback): number | Fallback => {
    if (!parsed.has(name)) return fallback;
    const [min, max] = NUMBER_RANGES[name];
    const text = parsed.get(name);
    const value = text === true ? Number.NaN : Number(text);
    if (Number.isInteger(value) && value >= min && value <= max) return value;
    throw new UsageError(
      `--${name} must be an integer from ${min} to ${max}, not "${text === true ? '' : text}".`,
    );
  };
  const level = readNumber('level', 10);
  const mode = ['weigh', 'random', 'days'].find((name) => parsed.has(name));
  if (mode && teams.length > 0) throw new UsageError(`--${mode} can't be combined with a team.`);
  const isBeginnerBattle = teams.length === 0 && parsed.has('level');
  const chapter = readNumber('chapter', isBeginnerBattle ? level : null);
  if (!mode && (!chapter || teams.length > 1 || (teams.length === 0 && !isBeginnerBattle)))
    throw new UsageError('Expected a team and --chapter, or only --level.');
  if (parsed.get('save') === true) throw new UsageError('--save requires a file name.');
  const weigh = parsed.get('weigh');
  return {
    team: {
      heroes: teams[0] ?? splitNumbers(settingsOf('initializeSetting').initTeam).filter(Boolean),
      level,
      star: readNumber('star', 1),
    },
    chapter: chapter ?? 1,
    balanceTarget: weigh === undefined ? null : parseTarget(weigh),
    random: readNumber('random', /* fallback */ null),
    simulatedDays: readNumber('days', /* fallback */ null),
    sessionsPerDay: readNumber('visits', /* fallback */ null),
    videos: parsed.has('videos'),
    browser: parsed.has('browser'),
    seed: readNumber('seed', 1),
    runs: readNumber('runs', 1),
    json: parsed.has('json'),
    compare: parsed.get('compare') ?? null,
    saveFile: (parsed.get('save') as string) ?? null,
  };
}
