// Simulates eight types of free players in parallel, and summarises their progress.

import { LevelData } from '../../src/data/levelData';
import { installSourceContent } from './content';
import { type Day, materialNameOf, type PlayerProfile } from './playerSimulation';
import { mapInProcesses } from './processPool';

/** Types of players. Those with the most sessions take longest, and start first. */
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
/** Initial days, which are excluded from the maximum number of new levels per day. */
const FIRST_DAYS = 3;

/** Returns the number of battles per level, including the won one. */
function attemptsPerLevel(days: Day[]): Map<number, number> {
  const attempts = new Map<number, number>();
  for (const { level } of days.flatMap(({ battles }) => battles))
    if (level > 0) attempts.set(level, (attempts.get(level) ?? 0) + 1);
  return attempts;
}
/** Summarises on how many days the player won new levels, and the longest wait. */
function summarizeProgress(days: Day[]): string {
  const newLevels = days.map(({ level }, i) => level - (days[i - 1]?.level ?? 0));
  const progressDays = newLevels.flatMap((count, day) => (count > 0 ? [day] : []));
  const isDone = days.at(-1)!.level === LevelData.getCopyList().length;
  const milestones = isDone ? progressDays : [...progressDays, days.length];
  const waits = milestones.map((day, i) => day - (progressDays[i - 1] ?? 0));
  return (
    `new levels on ${progressDays.length} days, longest wait ${Math.max(...waits)} days, ` +
    `at most ${Math.max(...newLevels.slice(FIRST_DAYS))} on one after day ${FIRST_DAYS}`
  );
}

const formatRow = (...texts: (string | number)[]): string => `| ${texts.join(' | ')} |`;

function summarizePlayer(name: string, days: Day[]): string[] {
  const last = days.at(-1)!;
  const dayAt = (day: number): Day | undefined => days[day - 1];
  const finalDay = days.find(({ level }) => level === last.level)!;
  const attempts = [...attemptsPerLevel(days)].sort((a, b) => b[1] - a[1]);
  const countBetween = (min: number, max: number): number =>
    attempts.filter(([, count]) => count >= min && count <= max).length;
  const features = days.flatMap(({ features: count }, i) =>
    count > (days[i - 1]?.features ?? 0) ? `${i + 1}: ${count}` : [],
  );
  const bag = STOCK_DAYS.flatMap((day) => {
    const days = Object.entries(dayAt(day)?.bag ?? {}).filter(([, count]) => count >= 50);
    return days.length > 0
      ? `  day ${day}: ${days.map(([id, count]) => `${materialNameOf(id)} ${count}`).join(', ')}`
      : [];
  });
  return [
    formatRow(
      name,
      ...REPORTED_DAYS.map((day) => dayAt(day)?.level ?? ''),
      `${last.level} on day ${finalDay.day}`,
    ),
    `  tries: 1 to 3 for ${countBetween(1, 3)} levels, 4 to 10 for ${countBetween(4, 10)}, more for ${countBetween(11, Infinity)}; ` +
      `most ${attempts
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
  const tasks = PLAYERS.flatMap((player) =>
    Array.from({ length: runs }, (_, i) => ({ life: { ...player, seed: firstSeed + i }, days })),
  );
  const results = await mapInProcesses<Day[]>('lifeWorker.ts', tasks, {
    label: `simulating ${days} days of ${tasks.length} players`,
    freshProcess: true,
  });
  const summaries = results.map((days, i) => summarizePlayer(describeProfile(tasks[i].life), days));
  return [
    formatRow('player', ...REPORTED_DAYS.map((day) => `day ${day}`), 'last level'),
    ...summaries.flat(),
  ].join('\n');
}
