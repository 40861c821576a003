// Parses the options of `npm run battle`.

import { TRAINING_CAMP_STATS } from '../../content/world/strength';
import { TeamMaxHeroNum } from '../../src/data/careers';
import { rowsOf, settingsOf, splitNumbers } from '../../src/data/tables';
import type { Team } from './teams';

export class UsageError extends Error {}

const KIND_NAMES = ['heroes', 'levels', 'floors', 'cards', 'tactics', 'players'] as const;
type Kind = (typeof KIND_NAMES)[number];
/** What to rate: all kinds, one of them, or single items. */
export interface BalanceTarget {
  kind: Kind | null;
  ids: number[] | null;
}

export interface Options {
  team: Team;
  /** Level of the campaign. */
  level: number;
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
  watchesAds: boolean;
  /** Repeats random battles in Chromium. */
  repeatsInBrowser: boolean;
}

/** Default level of the camps, if the command line contains a team. */
const CAMP_LEVEL_OF_GIVEN_TEAMS = 10;

export const HELP = `npm run battle -- --level N               simulates level N with a new player's team
npm run battle -- TEAM --level N          simulates level N with this team
npm run battle -- --balance [KIND[:IDS]]  rates heroes, levels, floors, cards or tactics in camp levels, and saves the
                                          balance; without KIND, all of them.
                                          KIND "players" prints the camp levels that different players need
npm run battle -- --days N [--runs N]     simulates N days of eight types of free players
npm run battle -- --days N --sessions N   simulates one player with N sessions a day; --ads watches rewarded ads
npm run battle -- --random N              checks that N random battles are deterministic, also when replayed;
                                          --browser includes Chromium

TEAM lists up to ${TeamMaxHeroNum} hero IDs: 102,204
  --seed N       random seed, default 1
  --camp-level N level of camps and house, default ${CAMP_LEVEL_OF_GIVEN_TEAMS}, or the simulated level without a team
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
  sessions: [1, 3],
  'camp-level': [1, TRAINING_CAMP_STATS.maxLevel],
  star: [1, 31],
  level: [1, 1e6],
};
const FLAG_NAMES = ['json', 'browser', 'ads'];
/** Options whose value is a text. Only `--save` requires one. */
const TEXT_OPTION_NAMES = ['compare', 'save', 'balance'];
const OPTION_NAMES = [...FLAG_NAMES, ...TEXT_OPTION_NAMES, ...Object.keys(NUMBER_RANGES)];

/** Parses a team such as "102,204". */
function parseHeroes(text: string): number[] {
  const heroIds = new Set(rowsOf('heroBasicSetting').map(({ id }) => id));
  const unknownHero = text.split(',').find((id) => !heroIds.has(Number(id)));
  if (unknownHero !== undefined) throw new UsageError(`Unknown hero "${unknownHero}".`);
  const ids = text.split(',').map(Number);
  if (ids.length > TeamMaxHeroNum) throw new UsageError(`A team has at most ${TeamMaxHeroNum} heroes.`);
  if (new Set(ids).size < ids.length) throw new UsageError("A team can't contain a hero twice.");
  return ids;
}

/** Parses the value of `--balance`, such as "heroes" or "levels:61,62". */
function parseTarget(text: string | true): BalanceTarget {
  if (text === true) return { kind: null, ids: null };
  const [kind, ids] = text.split(':');
  if (kind && !KIND_NAMES.includes(kind as Kind))
    throw new UsageError(`Unknown kind "${kind}" for --balance. Available: ${KIND_NAMES.join(', ')}.`);
  return { kind: kind as Kind, ids: ids ? splitNumbers(ids, ',') : null };
}

function parseNumber(name: string, text: string): number {
  const [min, max] = NUMBER_RANGES[name];
  const value = Number(text);
  if (Number.isInteger(value) && value >= min && value <= max) return value;
  throw new UsageError(`--${name} must be an integer from ${min} to ${max}, not "${text}".`);
}

/** Separates teams from options, such as "--seed 7" or "--seed=7". Options without a value are `true`. */
function splitArguments(args: string[]): { teams: number[][]; parsed: Map<string, string | true> } {
  const teams: number[][] = [];
  const parsed = new Map<string, string | true>();
  const remainingArgs = [...args];
  while (remainingArgs.length > 0) {
    const arg = remainingArgs.shift()!;
    if (!arg.startsWith('--')) {
      teams.push(parseHeroes(arg));
      continue;
    }
    // The value can contain further equals signs.
    const [, name, inlineValue] = /^--([^=]*)(?:=(.*))?$/.exec(arg)!;
    if (!OPTION_NAMES.includes(name))
      throw new UsageError(`Unknown option "${arg}". --help lists all options.`);
    if (FLAG_NAMES.includes(name)) parsed.set(name, true);
    else if (inlineValue !== undefined) parsed.set(name, inlineValue);
    else {
      const isValueNext = remainingArgs.length > 0 && !remainingArgs[0].startsWith('--');
      parsed.set(name, isValueNext ? remainingArgs.shift()! : true);
    }
  }
  return { teams, parsed };
}

export function readOptions(args: string[]): Options {
  const { teams, parsed } = splitArguments(args);
  const readNumber = <Fallback>(name: string, fallback: Fallback): number | Fallback => {
    const text = parsed.get(name);
    if (text === undefined) return fallback;
    return parseNumber(name, text === true ? '' : text);
  };
  const mode = ['balance', 'random', 'days'].find((name) => parsed.has(name));
  if (mode && teams.length > 0) throw new UsageError(`--${mode} can't be combined with a team.`);
  const level = readNumber('level', /* fallback */ null);
  if (!mode && (!level || teams.length > 1)) throw new UsageError('Expected --level, and at most one team.');
  // Without a team, a new player is simulated, whose camps have about the same level as the campaign.
  const isNewPlayer = teams.length === 0 && level !== null;
  const defaultCampLevel = isNewPlayer
    ? Math.min(level, TRAINING_CAMP_STATS.maxLevel)
    : CAMP_LEVEL_OF_GIVEN_TEAMS;
  const saveFile = parsed.get('save') ?? null;
  if (saveFile === true) throw new UsageError('--save requires a file name.');
  const balanceTarget = parsed.get('balance');
  return {
    team: {
      heroes: teams[0] ?? splitNumbers(settingsOf('initializeSetting').initialTeam).filter(Boolean),
      level: readNumber('camp-level', defaultCampLevel),
      star: readNumber('star', 1),
    },
    level: level ?? 1,
    balanceTarget: balanceTarget === undefined ? null : parseTarget(balanceTarget),
    random: readNumber('random', /* fallback */ null),
    simulatedDays: readNumber('days', /* fallback */ null),
    sessionsPerDay: readNumber('sessions', /* fallback */ null),
    watchesAds: parsed.has('ads'),
    repeatsInBrowser: parsed.has('browser'),
    seed: readNumber('seed', 1),
    runs: readNumber('runs', 1),
    json: parsed.has('json'),
    compare: parsed.get('compare') ?? null,
    saveFile,
  };
}
