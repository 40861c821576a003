// npm run battle: simulates battles, players and balance on the command line.

import fs from 'node:fs';
import { PLAYER_CAMP } from '../../src/battle/define/camps';
import type { FrameSnapshot } from '../../src/battle/model/frameSnapshot';
import { RoleData } from '../../src/data/roleData';
import { checkOptions, parseArguments } from '../cliArguments';
import { buildContent } from '../content/build';
import { ContentError } from '../content/report';
import { rebalance } from './balance';
import {
  describeDifference,
  readSnapshots,
  type Snapshots,
  saveSnapshots,
  serializeSnapshot,
} from './compare';
import { type BattleContent, installSourceContent } from './content';
import { hashBattlesInBrowser } from './inBrowser';
import { HELP, type Options, readOptions, UsageError } from './options';
import { type Outcome, type PlayOptions, play } from './play';
import { playRandomBattles } from './random';
import { createLevelParam, SimulatedPlayer } from './simulatedPlayer';

/** Winners by camp ID. 0 is a draw. */
const CAMP_NAMES = ['nobody', 'the team', 'the monsters'];

/** Simulates a level with the team of the command line. */
const simulateBattle = ({ team, level }: Options, seed: number, options: PlayOptions = {}): Outcome =>
  play(createLevelParam(team, { level, seed }), {
    player: new SimulatedPlayer(seed),
    toleratesFailedScripts: true,
    ...options,
  });
/** Simulates a battle, and returns its state at every tick, too. */
function simulateWithSnapshots(options: Options): { outcome: Outcome; snapshots: Snapshots } {
  const snapshots: Snapshots = [];
  const onTick = (state: FrameSnapshot): void => void snapshots.push(serializeSnapshot(state));
  return { outcome: simulateBattle(options, options.seed, { onTick }), snapshots };
}

function printOutcome(
  { winCamp, ticks, battleMs, cpuMs, hash, damageByUnit, errors }: Outcome,
  { json }: Options,
): void {
  if (json) {
    console.log(JSON.stringify({ winCamp, ticks, battleMs, cpuMs, hash }));
  } else {
    console.log(
      `${CAMP_NAMES[winCamp]} won after ${(battleMs / 1000).toFixed(0)} s (${ticks} ticks, ${cpuMs} ms, ${hash})`,
    );
    for (const [key, damage] of Object.entries(damageByUnit).sort((a, b) => b[1] - a[1])) {
      const [camp, unit] = key.split(':').map(Number);
      const name = RoleData.getRoleCfg(unit)?.name ?? unit;
      console.log(`  ${camp}  ${String(Math.round(damage)).padStart(8)}  ${name}`);
    }
  }
  for (const error of new Set(errors)) console.error(error);
}

function printWinRates(options: Options): void {
  const { runs, seed, json } = options;
  let wonCount = 0;
  let totalMs = 0;
  for (let i = 0; i < runs; i++) {
    const outcome = simulateBattle(options, seed + i);
    if (outcome.winCamp === PLAYER_CAMP) wonCount++;
    totalMs += outcome.battleMs;
  }
  const winRate = wonCount / runs;
  const battleMs = Math.round(totalMs / runs);
  if (json) console.log(JSON.stringify({ runs, won: winRate, battleMs }));
  else console.log(`${(100 * winRate).toFixed(1)} % won; ${(battleMs / 1000).toFixed(0)} s on average`);
}

/** Simulates one player and prints each day, or simulates all types of players in parallel. */
async function simulateDays(options: Options, days: number): Promise<void> {
  // Import on demand: this simulation needs the server, the client's services and their built screens.
  await buildContent();
  globalThis.navigator ??= { userAgent: 'node' } as Navigator;
  const { simulatePlayer, formatDay } = await import('./playerSimulation');
  const { simulateAllProfiles } = await import('./simulationReport');
  const { sessionsPerDay, watchesAds, seed, runs, json } = options;
  if (!sessionsPerDay) {
    console.log(await simulateAllProfiles({ days, seed, runs }));
    return;
  }
  let previousLevel = 0;
  for await (const day of simulatePlayer({ sessionsPerDay, watchesAds, seed }, days)) {
    // Print days with new levels, and every tenth day.
    if (json) console.log(JSON.stringify(day));
    else if (day.level > previousLevel || day.day % 10 === 0) console.log(formatDay(day));
    previousLevel = day.level;
  }
}

/** Simulates random battles, with `repeatsInBrowser` also in Chromium, and prints those with errors or different results. */
async function checkRandomBattles(
  { seed, repeatsInBrowser }: Options,
  count: number,
  content: BattleContent,
): Promise<void> {
  const { wonCount, failures, cpuMs, battleMs, hashes } = playRandomBattles(count, seed);
  if (repeatsInBrowser) {
    const browserHashes = await hashBattlesInBrowser(content, count, seed);
    for (const [i, hash] of hashes.entries())
      if (browserHashes[i] !== hash)
        failures.push({ seed: seed + i, message: 'different result in Chromium' });
  }
  for (const { seed: failedSeed, message } of failures) console.error(`seed ${failedSeed}: ${message}`);
  console.log(
    `${count} battles, ${wonCount} won, ${failures.length} failed; simulated ${Math.round(battleMs / cpuMs)} times faster than real time`,
  );
  if (failures.length > 0) process.exitCode = 1;
}

/** Compares a battle with a saved run, or with a second run if `file` is true. */
function compareRuns(options: Options, file: string | true): void {
  if (file !== true && !fs.existsSync(file)) throw new UsageError(`File not found: ${file}`);
  const firstRun = file === true ? simulateWithSnapshots(options).snapshots : readSnapshots(file);
  const secondRun = simulateWithSnapshots(options).snapshots;
  console.log(describeDifference(firstRun, secondRun));
}

function simulateOnce(options: Options): void {
  if (!options.saveFile) {
    printOutcome(simulateBattle(options, options.seed), options);
    return;
  }
  const { outcome, snapshots } = simulateWithSnapshots(options);
  saveSnapshots(options.saveFile, snapshots);
  printOutcome(outcome, options);
}

async function main(args: string[]): Promise<void> {
  if (args.length === 0 || args.includes('--help')) {
    console.log(HELP);
    return;
  }
  const content = await installSourceContent();
  const options = readOptions(args);
  const { random, balanceTarget, simulatedDays, compare, runs, seed } = options;
  if (random) await checkRandomBattles(options, random, content);
  else if (balanceTarget) await rebalance(balanceTarget, seed);
  else if (simulatedDays) await simulateDays(options, simulatedDays);
  else if (compare !== null) compareRuns(options, compare);
  else if (runs > 1) printWinRates(options);
  else simulateOnce(options);
}

checkOptions(HELP);
try {
  await main(parseArguments());
} catch (error) {
  if (!(error instanceof UsageError || error instanceof ContentError)) throw error;
  console.error(error.message);
  process.exitCode = 1;
}
