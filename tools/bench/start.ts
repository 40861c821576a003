// From the page's address to the lobby on a phone of the middle class, for a new player and for one who comes back;
// and what a first session up to the second battle weighs.

import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import type { Browser, Page } from 'playwright-core';
import { type GameServer, startServer } from '../../server/server';
import { openBrowser } from '../browser';
import { findObject, pause, pointOf, pressObject } from '../pointer';
import type { Result } from './result';

const PHONE = { width: 360, height: 640 };
/** So many times slower than this machine. */
const PROCESSOR = 4;
const SPIN_MS = 400;
const ANSWER_MS = 170;
const ROUND_TRIPS = 3;
const MOST_MB = 10.3;
const PRESS_MS = 50;
const LOBBY = 'the lobby is open';

interface Network {
  name: string;
  mbit: number;
  /** Seconds. */
  title: number;
  lobby: number;
}
const NETWORKS: Network[] = [
  { name: '4G', mbit: 9, title: 1.5, lobby: 3.5 },
  { name: 'slow 4G', mbit: 1.6, title: 4, lobby: 9 },
];

/** What others leave of a processor: a busy machine is slow by itself. */
function freeShare(): number {
  const start = performance.now();
  const before = process.cpuUsage();
  while (performance.now() - start < SPIN_MS);
  return process.cpuUsage(before).user / 1000 / SPIN_MS;
}

/** The host that the page finds notes when the main part has ended its start. */
const WATCH = `{
  performance.setResourceTimingBufferSize(2000);
  window.seen = {};
  const host = (window.game_js_vars = {});
  let ended;
  Object.defineProperty(host, 'funcMainBootEnd', {
    set: (own) => (ended = own),
    get: () => () => {
      seen.lobby = performance.now();
      console.log('${LOBBY}');
      ended();
    },
  });
  const look = () => {
    if (document.querySelector('.stage:not(.blank)')) seen.title = performance.now();
    else requestAnimationFrame(look);
  };
  look();
}`;

/** Milliseconds since the address was called, and bytes until the lobby. */
interface Start {
  title: number;
  lobby: number;
  bytes: number;
}

async function visit(page: Page, url: string, press?: [x: number, y: number]): Promise<Start> {
  let open = false;
  const opened = page.waitForEvent('console', { predicate: (line) => line.text() === LOBBY, timeout: 0 });
  void opened.then(() => (open = true));
  await page.goto(url, { waitUntil: 'commit' });
  for (; press && !open; await page.waitForTimeout(PRESS_MS)) await page.mouse.click(...press);
  await opened;
  return page.evaluate(() => {
    const { seen } = window as unknown as { seen: Omit<Start, 'bytes'> };
    const files = ['navigation', 'resource'].flatMap((kind) => performance.getEntriesByType(kind));
    const bytes = (files as PerformanceResourceTiming[])
      .filter(({ responseEnd }) => responseEnd <= seen.lobby)
      .reduce((sum, { transferSize }) => sum + transferSize, 0);
    return { ...seen, bytes };
  });
}

async function openPhone(browser: Browser, mbit?: number): Promise<Page> {
  const context = await browser.newContext({ viewport: PHONE });
  const page = await context.newPage();
  await page.addInitScript({ content: WATCH });
  if (!mbit) return page;
  const session = await context.newCDPSession(page);
  const downloadThroughput = (mbit * 1e6) / 8;
  await session.send('Network.enable');
  await session.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: ANSWER_MS,
    downloadThroughput,
    uploadThroughput: downloadThroughput / 2,
  });
  await session.send('Emulation.setCPUThrottlingRate', { rate: Math.max(1, PROCESSOR * freeShare()) });
  return page;
}

/** All that comes for somebody who looks at the lobby, begins a battle, leaves it and begins it again. */
async function weigh(browser: Browser, url: string): Promise<number> {
  const page = await openPhone(browser);
  const session = await page.context().newCDPSession(page);
  let bytes = 0;
  let last = 0;
  session.on('Network.loadingFinished', ({ encodedDataLength }) => {
    bytes += encodedDataLength;
    last = Date.now();
  });
  await session.send('Network.enable');
  const rest = async (): Promise<void> => {
    do await pause(page, 500);
    while (Date.now() - last < 2000);
  };
  await visit(page, url);
  const fight = async (): Promise<void> => {
    await rest();
    await pressObject(page, await findObject(page, 'btn_fight'));
    await findObject(page, 'comp_titleCopy/txt_time');
    await rest();
  };
  await fight();
  for (const name of ['B_BattleRoguelikeItem', 'btn_pause', 'btn_quit', 'BattleResultMain/btn_yes'])
    await pressObject(page, await findObject(page, name));
  await fight();
  await page.context().close();
  return bytes / 1e6;
}

async function startOn(
  browser: Browser,
  url: string,
  button: [number, number],
  network: Network,
): Promise<Result[]> {
  const page = await openPhone(browser, network.mbit);
  const rows = (who: string, { title, lobby, bytes }: Start): Result[] => {
    const needed = bytes / (network.mbit * 125) + ROUND_TRIPS * ANSWER_MS;
    const row = (what: string, ms: number, goal: number): Result => ({
      what: `${what}, ${who}, ${network.name}`,
      value: `${(ms / 1000).toFixed(2)} s`,
      baseline: `${(needed / 1000).toFixed(2)} s for ${(bytes / 1e6).toFixed(2)} MB and ${ROUND_TRIPS} answers`,
      ratio: ms / needed,
      goal: `${goal} s`,
      good: ms / 1000 <= goal,
    });
    return [row('title', title, network.title), row('lobby', lobby, network.lobby)];
  };
  const first = await visit(page, url);
  // What is loaded ahead comes in the meantime.
  await page.waitForTimeout(5000);
  const second = await visit(page, url, button);
  await page.context().close();
  return [...rows('first visit', first), ...rows('second visit', second)];
}

export async function benchStart(): Promise<Result[]> {
  const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'start-'));
  const server: GameServer = await startServer({ port: 0, dataDir, developer: true, version: '1.0.11' });
  const browser = await openBrowser();
  try {
    // Nobody is led away from the lobby.
    const url = `http://localhost:${server.port}/?test=1`;
    const mb = await weigh(browser, url);
    const page = await openPhone(browser);
    await visit(page, url);
    await page.goto(url);
    const button = await pointOf(page, await findObject(page, 'btn_startGame'));
    await page.context().close();
    const results: Result[] = [];
    for (const network of NETWORKS) results.push(...(await startOn(browser, url, button, network)));
    results.push({
      what: 'first session up to the second battle',
      value: `${mb.toFixed(1)} MB`,
      baseline: `${MOST_MB} MB`,
      ratio: mb / MOST_MB,
      goal: 'ratio up to 1',
      good: mb <= MOST_MB,
    });
    return results;
  } finally {
    await browser.close();
    await server.close();
    fs.rmSync(dataDir, { recursive: true, force: true });
  }
}
