// npm run battle

import fs from 'node:fs';
import { PLAYER } from '../../src/battle/define/camps';
import { RoleData } from '../../src/data/roleData';
import { applySettings, checkOptions } from '../cliArguments';
import { buildContent } from '../content/build';
import { ContentError } from '../content/report';
import { rebalance } from './balance';
import { describeDifference, type Frames, readFrames, saveFrames, serializeFrame } from './compare';
import { type BattleContent, installSourceContent } from './content';
import { hashesInBrowser } from './inBrowser';
import { HELP, type Options, readOptions, UsageError } from './options';
import { type Outcome, type PlayOptions, play } from './play';
import { playRandomBattles } from './random';
import { levelParam, SimulatedPlayer } from './simulatedPlayer';

const CAMP_NAMES = ['nobody', 'the team', 'the monsters'];

const run = ({ team, chapter }: Options, seed: number, watch: PlayOptions = {}): Outcome =>
  play(levelParam(team, chapter, seed), {
    player: new SimulatedPlayer(seed),
    toleratesFailedScripts: true,
    ...watch,
  });
function recorded(options: Options): [Outcome, Frames] {
  const frames: Frames = [];
  return [run(options, options.seed, { onTick: (state) => void frames.push(serializeFrame(state)) }), frames];
}

function printOutcome(
  { winCamp, ticks, battleMs, cpuMs, hash, dealt, faults }: Outcome,
  { json }: Options,
): void {
  if (json) {
    console.log(JSON.stringify({ winCamp, ticks, battleMs, cpuMs, hash }));
  } else {
    console.log(
      `${CAMP_NAMES[winCamp]} won after ${(battleMs / 1000).toFixed(0)} s (${ticks} ticks, ${cpuMs} ms, ${hash})`,
    );
    for (const [key, damage] of Object.entries(dealt).sort((a, b) => b[1] - a[1])) {
      const [camp, unit] = key.split(':').map(Number);
      const name = RoleData.getRoleCfg(unit)?.name ?? unit;
      console.log(`  ${camp}  ${String(Math.round(damage)).padStart(8)}  ${name}`);
    }
  }
  for (const fault of new Set(faults)) console.error(fault);
}

function printWinRates(options: Options): void {
  const outcomes = Array.from({ length: options.runs }, (_, i) => run(options, options.seed + i));
  const won = outcomes.filter(({ winCamp }) => winCamp === PLAYER).length / options.runs;
  const battleMs = Math.round(outcomes.reduce((sum, one) => sum + one.battleMs, 0) / options.runs);
  if (options.json) console.log(JSON.stringify({ runs: options.runs, won, battleMs }));
  else console.log(`${(100 * won).toFixed(1)} % won; ${(battleMs / 1000).toFixed(0)} s on average`);
}

/** One player day by day, or all kinds of them side by side. */
async function simulateMonths(options: Options, days: number): Promise<void> {
  // Only here the server is needed, and the client with its built screens; it asks for its browser.
  await buildContent();
  globalThis.navigator ??= { userAgent: 'node' } as Navigator;
  const { simulatePlayer, formatDay } = await import('./playerSimulation');
  const { simulateAll } = await import('./simulationReport');
  const { visits, videos, seed, runs, json } = options;
  if (!visits) {
    console.log(await simulateAll(days, seed, runs));
    return;
  }
  let level = 0;
  for await (const day of simulatePlayer({ visits, videos, seed }, days)) {
    // Days on which nothing new was won are told now and then.
    if (json) console.log(JSON.stringify(day));
    else if (day.level > level || day.day % 10 === 0) console.log(formatDay(day));
    level = day.level;
  }
}

async function random({ seed, browser }: Options, count: number, content: BattleContent): Promise<void> {
  const { won, faulty, cpuMs, battleMs, hashes } = playRandomBattles(count, seed);
  const others = browser ? await hashesInBrowser(content, count, seed) : hashes;
  for (const [i, hash] of hashes.entries())
    if (others[i] !== hash) faulty.push({ seed: seed + i, what: 'Chromium has another end' });
  for (const { seed: at, what } of faulty) console.error(`seed ${at}: ${what}`);
  console.log(
    `${count} battles, ${won} won, ${faulty.length} faulty; checked ${Math.round(battleMs / cpuMs)} times faster than played`,
  );
  if (faulty.length > 0) process.exitCode = 1;
}

async function main(args: string[]): Promise<void> {
  if (args.length === 0 || args.includes('--help')) {
    console.log(HELP);
    return;
  }
  const content = await installSourceContent();
  const options = readOptions(args);
  if (options.random) await random(options, options.random, content);
  else if (options.weigh) await rebalance(options.weigh, options.seed);
  else if (options.days) await simulateMonths(options, options.days);
  else if (options.compare !== null) {
    const { compare } = options;
    if (compare !== true && !fs.existsSync(compare)) throw new UsageError(`There is no file "${compare}".`);
    const other = compare === true ? recorded(options)[1] : readFrames(compare);
    console.log(describeDifference(other, recorded(options)[1]));
  } else if (options.runs > 1) printWinRates(options);
  else {
    const [outcome, frames] = options.save ? recorded(options) : [run(options, options.seed), []];
    if (options.save) saveFrames(options.save, frames);
    printOutcome(outcome, options);
  }
}

checkOptions(HELP);
try {
  await main(applySettings());
} catch (error) {
  if (!(error instanceof UsageError || error instanceof ContentError)) throw error;
  console.error(error.message);
  process.exitCode = 1;
}
