// npm run battle

import fs from 'node:fs';
import { campFor } from '../../content/world/strength';
import { HeroData } from '../../src/data/heroData';
import { heroGrade } from '../../src/data/qualities';
import { RoleData } from '../../src/data/roleData';
import { rowsOf } from '../../src/data/tables';
import { buildContent } from '../content/build';
import { ContentError } from '../content/report';
import { describeDifference, type Frames, keep, readFrames, saveFrames } from './compare';
import { type FightingContent, useContent } from './content';
import { duelParam } from './duel';
import { hashesInBrowser } from './inBrowser';
import { CardPlayer, levelParam, PLAIN } from './level';
import { campNeeded, neededBy, tellNeeded } from './needed';
import { HELP, Misunderstood, type Options, readOptions } from './options';
import { type Outcome, play, type Watch } from './play';
import { playRandom } from './random';
import type { Team } from './teams';
import { evenOut } from './worth';

const SIDES = ['nobody', 'the first team', 'the second team'];
const nameOf = (id: number): string => RoleData.getRoleCfg(id)?.name ?? String(id);

function run({ teams, chapter }: Options, seed: number, watch: Watch = {}): Outcome {
  if (chapter === null) return play(duelParam(teams as [Team, Team], seed), watch);
  return play(levelParam(teams[0], chapter, seed), { player: new CardPlayer(seed), ...watch });
}
function recorded(options: Options): [Outcome, Frames] {
  const frames: Frames = [];
  return [run(options, options.seed, { onTick: (state) => void frames.push(keep(state)) }), frames];
}

function tell({ winCamp, ticks, battleMs, cpuMs, hash, dealt, faults }: Outcome, options: Options): void {
  if (options.json) {
    console.log(JSON.stringify({ winCamp, ticks, battleMs, cpuMs, hash }));
  } else {
    const sides = options.chapter === null ? SIDES : ['nobody', 'the team', 'the monsters'];
    console.log(
      `${sides[winCamp]} won after ${(battleMs / 1000).toFixed(0)} s (${ticks} ticks, ${cpuMs} ms, ${hash})`,
    );
    for (const [key, damage] of Object.entries(dealt).sort((a, b) => b[1] - a[1])) {
      const [camp, unit] = key.split(':').map(Number);
      console.log(`  ${camp}  ${String(Math.round(damage)).padStart(8)}  ${nameOf(unit)}`);
    }
  }
  for (const fault of new Set(faults)) console.error(fault);
}

function rates(options: Options): void {
  const wins = [0, 0, 0];
  let time = 0;
  for (let i = 0; i < options.runs; i++) {
    const { winCamp, battleMs } = run(options, options.seed + i);
    wins[winCamp]++;
    time += battleMs;
  }
  const battleMs = Math.round(time / options.runs);
  if (options.json) console.log(JSON.stringify({ runs: options.runs, wins, battleMs }));
  else {
    const share = wins.map((count) => `${((100 * count) / options.runs).toFixed(1)} %`);
    console.log(
      `first ${share[1]}, second ${share[2]}, undecided ${share[0]}; ${(battleMs / 1000).toFixed(0)} s on average`,
    );
  }
}

/** Stand beside both heroes that are compared: all careers in turn, so that nobody gains by whom he beats. */
const PARTNERS = [
  [102, 302],
  [201, 502],
  [401, 501],
  [202, 303],
];

/** The share of fights that the first hero wins, from both sides. */
function meet(a: number, b: number, { runs, seed }: Options): number {
  let won = 0;
  for (const [first, second] of [
    [a, b],
    [b, a],
  ]) {
    for (let i = 0; i < runs * PARTNERS.length; i++) {
      const partners = PARTNERS[i % PARTNERS.length].map((id) => (id === a || id === b ? 103 : id));
      const side = (hero: number): Team => ({ heroes: [hero, ...partners], level: 10, star: 1 });
      const { winCamp } = play(duelParam([side(first), side(second)], seed + i));
      won += winCamp === 0 ? 0.5 : (winCamp === 1) === (first === a) ? 1 : 0;
    }
  }
  return won / (2 * runs * PARTNERS.length);
}
const percent = (share: number): string => `${String(Math.round(100 * share)).padStart(3)} %`;

/** Every hero, or one, meets all others of its quality. */
function ranking(options: Options, only: number | 'all'): void {
  const heroes = rowsOf('heroBasicSetting');
  const qualityOf = (id: number): number => heroGrade(HeroData.getHeroCfg(id)!.heroQuality).quality;
  if (only !== 'all') {
    const others = heroes.filter(({ id }) => id !== only && qualityOf(id) === qualityOf(only));
    let sum = 0;
    for (const { id } of others) {
      const share = meet(only, id, options);
      sum += share;
      console.log(`${percent(share)}  against ${id} ${nameOf(id)}`);
    }
    console.log(`${percent(sum / others.length)}  ${only} ${nameOf(only)} among quality ${qualityOf(only)}`);
    return;
  }
  for (const quality of new Set(heroes.map(({ id }) => qualityOf(id)))) {
    const group = heroes.map(({ id }) => id).filter((id) => qualityOf(id) === quality);
    const won = new Map(group.map((id) => [id, 0]));
    group.forEach((a, i) => {
      for (const b of group.slice(i + 1)) {
        const share = meet(a, b, options);
        won.set(a, won.get(a)! + share);
        won.set(b, won.get(b)! + 1 - share);
      }
    });
    for (const [id, sum] of [...won].sort((a, b) => b[1] - a[1]))
      console.log(`quality ${quality}  ${percent(sum / (group.length - 1))}  ${id} ${nameOf(id)}`);
  }
}

/** One player day by day, or all kinds of them side by side. */
async function months(options: Options, days: number): Promise<void> {
  // Only here the server is needed, and the client with its built screens; it asks for its browser.
  await buildContent();
  globalThis.navigator ??= { userAgent: 'node' } as Navigator;
  const { live, tellDay } = await import('./months');
  const { tellAll } = await import('./manyLives');
  const { visits, videos, seed, runs, json } = options;
  if (!visits) {
    console.log(await tellAll(days, seed, runs));
    return;
  }
  let level = 0;
  for await (const day of live({ visits, videos, seed }, days)) {
    // Days on which nothing new was won are told now and then.
    if (json) console.log(JSON.stringify(day));
    else if (day.level > level || day.day % 10 === 0) console.log(tellDay(day));
    level = day.level;
  }
}

async function random({ seed, browser }: Options, count: number, content: FightingContent): Promise<void> {
  const { won, faulty, cpuMs, battleMs, hashes } = playRandom(count, seed);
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
  const content = await useContent();
  const options = readOptions(args);
  if (options.random) await random(options, options.random, content);
  else if (options.ranking !== null) ranking(options, options.ranking);
  else if (options.needed) {
    const { chapter, runs, seed } = options;
    const often = runs > 1 ? runs : 20;
    console.log(
      chapter === null ? await tellNeeded(often, seed) : JSON.stringify(neededBy(chapter, often, seed)),
    );
  } else if (options.worth) {
    const { chapter, runs, seed } = options;
    const often = runs > 1 ? runs : 20;
    console.log(
      chapter === null
        ? await evenOut(often, seed)
        : campNeeded(chapter, PLAIN, often, seed, campFor(chapter)),
    );
  } else if (options.days) await months(options, options.days);
  else if (options.compare !== null) {
    const { compare } = options;
    if (compare !== true && !fs.existsSync(compare))
      throw new Misunderstood(`There is no file "${compare}".`);
    const other = compare === true ? recorded(options)[1] : readFrames(compare);
    console.log(describeDifference(other, recorded(options)[1]));
  } else if (options.runs > 1) rates(options);
  else {
    const [outcome, frames] = options.save ? recorded(options) : [run(options, options.seed), []];
    if (options.save) saveFrames(options.save, frames);
    tell(outcome, options);
  }
}

try {
  await main(process.argv.slice(2));
} catch (error) {
  if (!(error instanceof Misunderstood || error instanceof ContentError)) throw error;
  console.error(error.message);
  process.exitCode = 1;
}
