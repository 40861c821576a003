// Simulates eight types of free players in parallel, and summarises their progress.

import { LevelData } from '../../src/data/levelData';
import { installSourceContent } from './content';
import { type Day, materialNameOf, type PlayerProfile } from './playerSimulation';
import { mapInProcesses } from './processPool';

/** Types of players. Those with the most sessions come first, because their simulations take longest. */
const PLAYER_TYPES: Omit<PlayerProfile, 'seed'>[] = [];
for (const sessionsPerDay of [3, 1])
  for (const adaptsAfterDefeat of [false, true])
    for (const upgradesCampsFirst of [false, true])
      PLAYER_TYPES.push({ sessionsPerDay, adaptsAfterDefeat, upgradesCampsFirst, watchesAds: false });

const describeProfile = ({
  sessionsPerDay,
  adaptsAfterDefeat,
  upgradesCampsFirst,
  seed,
}: PlayerProfile): string =>
  [
    sessionsPerDay === 1 ? 'one session a day' : `${sessionsPerDay} sessions a day`,
    adaptsAfterDefeat ? 'adapts after a defeat' : 'never adapts',
    upgradesCampsFirst ? 'upgrades camps first' : 'upgrades evenly',
    `seed ${seed}`,
  ].join(', ');
const REPORTED_DAYS = [1, 3, 7, 14, 30, 60, 90];
const INVENTORY_DAYS = [30, 60, 90];
/** Smaller amounts of a material are left out of the report. */
const MIN_REPORTED_COUNT = 50;
/** Initial days, which are excluded from the maximum number of new levels per day. */
const EXCLUDED_DAYS = 3;

/** Summarises how many battles the levels took, including the won one. */
function summarizeBattles(days: Day[]): string {
  const battleCounts = new Map<number, number>();
  for (const { level } of days.flatMap(({ battles }) => battles)) {
    const isTower = level < 0;
    if (!isTower) battleCounts.set(level, (battleCounts.get(level) ?? 0) + 1);
  }
  const countLevels = (minBattles: number, maxBattles: number): number =>
    [...battleCounts.values()].filter((count) => count >= minBattles && count <= maxBattles).length;
  const hardestLevels = [...battleCounts]
    .sort(([, countA], [, countB]) => countB - countA)
    .slice(0, 5)
    .map(([level, count]) => `${count} for ${level}`);
  return (
    `battles: 1 to 3 for ${countLevels(1, 3)} levels, 4 to 10 for ${countLevels(4, 10)}, more for ${countLevels(11, Infinity)}; ` +
    `most ${hardestLevels.join(', ')}`
  );
}

/** Summarises on how many days the player won new levels, and the longest wait between them. */
function summarizeProgress(days: Day[]): string {
  const newLevels = days.map(({ level }, i) => level - (days[i - 1]?.level ?? 0));
  const progressDays = newLevels.filter((count) => count > 0).length;
  let waitStart = 0;
  let longestWait = 0;
  for (const [day, count] of newLevels.entries()) {
    if (count === 0) continue;
    longestWait = Math.max(longestWait, day - waitStart);
    waitStart = day;
  }
  // Without the last level, the player is still waiting at the end of the simulation.
  const hasWonAll = days.at(-1)!.level === LevelData.getCopyList().length;
  if (!hasWonAll) longestWait = Math.max(longestWait, days.length - waitStart);
  const summary = `new levels on ${progressDays} days, longest wait ${longestWait} days`;
  if (days.length <= EXCLUDED_DAYS) return summary;
  const maxNewLevels = Math.max(...newLevels.slice(EXCLUDED_DAYS));
  return `${summary}, at most ${maxNewLevels} on one day after day ${EXCLUDED_DAYS}`;
}

/** Periods for which successful sessions are reported. The first day is different, because all levels are easy. */
const REPORTED_PERIODS = [
  { from: 2, to: 7 },
  { from: 8, to: 14 },
  { from: 15, to: 30 },
];
const formatPercent = (part: number, whole: number): string => `${Math.round((100 * part) / whole)} %`;
/** Returns the shares of sessions with a new level, and of won battles in the campaign, until the last level is won. */
function summarizeVictories(days: Day[], sessionsPerDay: number): string {
  const campaignDays = days.filter(({ battles }) => battles.some(({ level }) => level > 0));
  const summaries = REPORTED_PERIODS.map(({ from, to }) => {
    const periodDays = campaignDays.filter(({ day }) => day >= from && day <= to);
    if (periodDays.length === 0) return [];
    const battles = periodDays.flatMap((day) =>
      day.battles.filter(({ level }) => level > 0).map((battle) => ({ ...battle, day: day.day })),
    );
    const victories = battles.filter(({ isWon }) => isWon);
    const successfulSessions = new Set(victories.map(({ day, session }) => `${day} ${session}`));
    const sessionShare = formatPercent(successfulSessions.size, periodDays.length * sessionsPerDay);
    return `days ${from} to ${to}: ${sessionShare} of sessions, ${formatPercent(victories.length, battles.length)} of battles`;
  });
  return `campaign victories, ${summaries.flat().join('; ')}`;
}

/** Lists the days on which features were unlocked, with the number of features: "1: 14, 3: 16". */
function summarizeFeatures(days: Day[]): string {
  const unlockDays = days.filter(({ featureCount }, i) => featureCount > (days[i - 1]?.featureCount ?? 0));
  return unlockDays.map(({ day, featureCount }) => `${day}: ${featureCount}`).join(', ');
}

/** Returns the material that the player owns on a day, or an empty text if the simulation is shorter. */
function summarizeInventory(day: Day | undefined): string {
  const materials = Object.entries(day?.inventory ?? {}).filter(([, count]) => count >= MIN_REPORTED_COUNT);
  return materials.map(([id, count]) => `${materialNameOf(id)} ${count}`).join(', ');
}

const formatRow = (...texts: (string | number)[]): string => `| ${texts.join(' | ')} |`;

function summarizePlayer(profile: PlayerProfile, days: Day[]): string[] {
  const lastDay = days.at(-1)!;
  const dayAt = (day: number): Day | undefined => days[day - 1];
  const dayOfLastLevel = days.find(({ level }) => level === lastDay.level)!.day;
  const inventories = INVENTORY_DAYS.map((day) => ({ day, inventory: summarizeInventory(dayAt(day)) }));
  return [
    formatRow(
      describeProfile(profile),
      ...REPORTED_DAYS.map((day) => dayAt(day)?.level ?? ''),
      `${lastDay.level} on day ${dayOfLastLevel}`,
    ),
    `  ${summarizeBattles(days)}`,
    `  ${summarizeProgress(days)}`,
    `  ${summarizeVictories(days, profile.sessionsPerDay)}`,
    `  features by day: ${summarizeFeatures(days)}`,
    `  floor ${lastDay.towerFloor}, camps ${lastDay.camps.join(' ')}, research ${lastDay.research}, outposts ${lastDay.outposts.join(' ')}, ` +
      `equipment ${lastDay.equipLevels.join(' ')}, ${lastDay.heroes} heroes with ${lastDay.stars} stars, medal ${lastDay.medal}`,
    ...inventories
      .filter(({ inventory }) => inventory)
      .map(({ day, inventory }) => `  day ${day}: ${inventory}`),
  ];
}

/** Simulates `runs` players of each type, with successive seeds. Returns a table with their progress. */
export async function simulateAllProfiles({
  days,
  seed,
  runs,
}: {
  days: number;
  seed: number;
  runs: number;
}): Promise<string> {
  await installSourceContent();
  const tasks = PLAYER_TYPES.flatMap((player) =>
    Array.from({ length: runs }, (_, i) => ({ profile: { ...player, seed: seed + i }, days })),
  );
  const results = await mapInProcesses<Day[]>('playerSimulationWorker.ts', tasks, {
    label: `simulating ${days} days of ${tasks.length} players`,
    usesProcessPerTask: true,
  });
  const summaries = results.map((days, i) => summarizePlayer(tasks[i].profile, days));
  return [
    formatRow('player', ...REPORTED_DAYS.map((day) => `day ${day}`), 'last level'),
    ...summaries.flat(),
  ].join('\n');
}
