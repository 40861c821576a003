// Players who never pay, each in a process of its own, side by side.

import { LevelData } from '../../src/data/levelData';
import { installSourceContent } from './content';
import { type Day, materialNameOf, type PlayerProfile } from './playerSimulation';
import { mapInProcesses } from './processPool';

/** Who comes most often takes longest, and begins first. */
const PLAYERS = [3, 1].flatMap((visits) =>
  [false, true].flatMap((thinks) =>
    [false, true].map(
      (campsFirst): Omit<PlayerProfile, 'seed'> => ({ visits, thinks, campsFirst, videos: false }),
    ),
  ),
);
const describeProfile = ({ visits, thinks, campsFirst, seed }: PlayerProfile): string =>
  `${visits === 1 ? 'one visit' : `${visits} visits`}, ${thinks ? 'thinks when beaten' : 'never thinks'}, ` +
  `${campsFirst ? 'camps first' : 'evenly'}, seed ${seed}`;
const REPORTED_DAYS = [1, 3, 7, 14, 30, 60, 90];
const STOCK_DAYS = [30, 60, 90];
/** After so many days a player knows the game, and levels come one by one. */
const FIRST_DAYS = 3;

/** Battles that each level took, the won one included. */
function attemptsPerLevel(days: Day[]): Map<number, number> {
  const tries = new Map<number, number>();
  for (const { level } of days.flatMap(({ battles }) => battles))
    if (level > 0) tries.set(level, (tries.get(level) ?? 0) + 1);
  return tries;
}
/** The days with new levels, the longest wait for one, and the most on one day. */
function summarizeProgress(days: Day[]): string {
  const won = days.map(({ level }, i) => level - (days[i - 1]?.level ?? 0));
  const steps = won.flatMap((count, day) => (count > 0 ? [day] : []));
  const isDone = days.at(-1)!.level === LevelData.getCopyList().length;
  const ends = isDone ? steps : [...steps, days.length];
  const waits = ends.map((day, i) => day - (steps[i - 1] ?? 0));
  return (
    `new levels on ${steps.length} days, longest wait ${Math.max(...waits)} days, ` +
    `at most ${Math.max(...won.slice(FIRST_DAYS))} on one after day ${FIRST_DAYS}`
  );
}

const formatRow = (...texts: (string | number)[]): string => `| ${texts.join(' | ')} |`;

function summarizePlayer(name: string, days: Day[]): string[] {
  const last = days.at(-1)!;
  const at = (day: number): Day | undefined => days[day - 1];
  const top = days.find(({ level }) => level === last.level)!;
  const tries = [...attemptsPerLevel(days)].sort((a, b) => b[1] - a[1]);
  const upTo = (min: number, max: number): number =>
    tries.filter(([, count]) => count >= min && count <= max).length;
  const features = days.flatMap(({ features: count }, i) =>
    count > (days[i - 1]?.features ?? 0) ? `${i + 1}: ${count}` : [],
  );
  const bag = STOCK_DAYS.flatMap((day) => {
    const all = Object.entries(at(day)?.bag ?? {}).filter(([, count]) => count >= 50);
    return all.length > 0
      ? `  day ${day}: ${all.map(([id, count]) => `${materialNameOf(id)} ${count}`).join(', ')}`
      : [];
  });
  return [
    formatRow(name, ...REPORTED_DAYS.map((day) => at(day)?.level ?? ''), `${last.level} on day ${top.day}`),
    `  tries: 1 to 3 for ${upTo(1, 3)} levels, 4 to 10 for ${upTo(4, 10)}, more for ${upTo(11, Infinity)}; ` +
      `most ${tries
        .slice(0, 5)
        .map(([level, count]) => `${count} for ${level}`)
        .join(', ')}`,
    `  ${summarizeProgress(days)}`,
    `  features by day: ${features.join(', ')}`,
    `  floor ${last.tower}, camps ${last.camps.join(' ')}, research ${last.research}, outposts ${last.outposts.join(' ')}, ` +
      `equipment ${last.places.join(' ')}, ${last.heroes} heroes with ${last.stars} stars, medal ${last.medal}`,
    ...bag,
  ];
}

export async function simulateAll(days: number, firstSeed: number, runs: number): Promise<string> {
  await installSourceContent();
  const lives = PLAYERS.flatMap((player) =>
    Array.from({ length: runs }, (_, i) => ({ life: { ...player, seed: firstSeed + i }, days })),
  );
  const lived = await mapInProcesses<Day[]>('lifeWorker.ts', lives, {
    label: `living ${days} days of ${lives.length} players`,
    freshProcess: true,
  });
  const told = lived.map((all, i) => summarizePlayer(describeProfile(lives[i].life), all));
  return [
    formatRow('player', ...REPORTED_DAYS.map((day) => `day ${day}`), 'last level'),
    ...told.flat(),
  ].join('\n');
}
