// From the page's address to the lobby on a phone of the middle class, for a new player and for one who comes back,
// beside a page that shows one picture; and what a first session up to the second battle weighs.

import fs from 'node:fs';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import os from 'node:os';
import path from 'node:path';
import { gzipSync } from 'node:zlib';
import * as esbuild from 'esbuild';
import type { Browser, Page } from 'playwright-core';
import { type GameServer, startServer } from '../../server/server';
import { openBrowser } from '../browser';
import { RES } from '../content/paths';
import { clickObject, findObject, pause } from '../pointer';
import { median, type Result } from './result';

const PHONE = { width: 360, height: 640 };
/** How much slower than this machine the phone is. */
const CPU_SLOWDOWN = 4;
const LATENCY_MS = 170;
const ROUNDS = 3;
const IDLE_MS = 2000;
const MAX_MB = 10.3;
const LOBBY = 'the lobby is open';

interface Network {
  name: string;
  /** Megabits in a second. Without it nothing is slowed down. */
  mbit?: number;
  /** How many times as long as the bare page the title and the lobby may take. */
  title: number;
  lobby: number;
}
const NETWORKS: Network[] = [
  { name: '4G', mbit: 9, title: 3, lobby: 8 },
  { name: 'slow 4G', mbit: 1.6, title: 3, lobby: 8 },
];

async function serveBare(): Promise<Server> {
  const { outputFiles } = await esbuild.build({
    entryPoints: [path.join(import.meta.dirname, 'onePicture.ts')],
    bundle: true,
    minify: true,
    format: 'esm',
    write: false,
  });
  const files: Record<string, [type: string, data: Uint8Array]> = {
    '/': ['text/html', Buffer.from('<body style="margin:0"><script type="module" src="script.js"></script>')],
    '/script.js': ['text/javascript', outputFiles[0].contents],
    '/picture.jpg': ['image/jpeg', fs.readFileSync(path.join(RES, 'fguibg/lobby/lobby_bg.jpg'))],
  };
  const server = createServer(({ url = '' }, response) => {
    const [type, data] = files[url] ?? ['', Buffer.alloc(0)];
    const headers = { 'Content-Type': type, 'Content-Encoding': 'gzip', 'Cache-Control': 'max-age=3600' };
    response.writeHead(200, headers).end(gzipSync(data));
  });
  await new Promise<void>((ready) => server.listen(0, ready));
  return server;
}

interface Watched {
  seen: { title?: number; lobby?: number };
  game_js_vars: object;
}
/**
 * Runs in the page, before its own code, and notes when the title is there and when the main part has ended its start.
 * In it there are only methods, and functions without a name: tsx names others by a helper that the page doesn't have.
 */
function watch(lobby: string): void {
  performance.setResourceTimingBufferSize(2000);
  const page = window as unknown as Watched;
  page.seen = {};
  page.game_js_vars = {};
  let end: (() => void) | undefined;
  Object.defineProperty(page.game_js_vars, 'funcMainBootEnd', {
    set(own) {
      end = own;
    },
    get() {
      return () => {
        page.seen.lobby = performance.now();
        console.log(lobby);
        end?.();
      };
    },
  });
  const title = {
    look() {
      if (document.querySelector('.stage:not(.blank)')) page.seen.title = performance.now();
      else requestAnimationFrame(title.look);
    },
  };
  title.look();
}

/** Milliseconds since the address was called, and bytes until the lobby. */
interface Start {
  title: number;
  lobby: number;
  bytes: number;
}

/** A new player is led straight to the lobby; who comes back presses once: browsers put off all else for each press. */
async function visit(page: Page, url: string, comesBack = false): Promise<Start> {
  const opened = page.waitForEvent('console', { predicate: (line) => line.text() === LOBBY });
  await page.goto(url, { waitUntil: 'commit' });
  if (comesBack) await clickObject(page, await findObject(page, 'btn_startGame'));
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
  await page.addInitScript(watch, LOBBY);
  if (!mbit) return page;
  const session = await context.newCDPSession(page);
  const downloadThroughput = (mbit * 1e6) / 8;
  await session.send('Network.enable');
  await session.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: LATENCY_MS,
    downloadThroughput,
    uploadThroughput: downloadThroughput / 2,
  });
  await session.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN });
  return page;
}

/**
 * All that comes for somebody who looks at the lobby, begins a battle, leaves it and begins it again. He goes on when
 * nothing has come for so long.
 */
async function measureDownload(browser: Browser, url: string, restMs: number): Promise<number> {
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
    while (Date.now() - last < restMs);
  };
  await visit(page, url);
  const fight = async (): Promise<void> => {
    await rest();
    await clickObject(page, await findObject(page, 'btn_fight'));
    await findObject(page, 'comp_titleCopy/txt_time');
    await rest();
  };
  await fight();
  for (const name of ['B_BattleRoguelikeItem', 'btn_pause', 'btn_quit', 'BattleResultMain/btn_yes'])
    await clickObject(page, await findObject(page, name));
  await fight();
  await page.context().close();
  return bytes / 1e6;
}

interface Visits {
  first: Start;
  second: Start;
}
async function visitTwice(
  browser: Browser,
  mbit: number | undefined,
  url: string,
  isGame: boolean,
): Promise<Visits> {
  const page = await openPhone(browser, mbit);
  const first = await visit(page, url);
  // Meanwhile the page loads ahead what comes next.
  if (isGame) await page.waitForTimeout(5000);
  const second = await visit(page, url, isGame);
  await page.context().close();
  return { first, second };
}

async function startOn(
  browser: Browser,
  { mbit, name, ...goals }: Network,
  rounds: number,
  url: string,
  bareUrl: string,
): Promise<Result[]> {
  const [games, bares]: Visits[][] = [[], []];
  // Both take turns, so that other work of the machine slows down both.
  for (let round = 0; round < rounds; round++) {
    bares.push(await visitTwice(browser, mbit, bareUrl, false));
    games.push(await visitTwice(browser, mbit, url, true));
  }
  return (['first', 'second'] as const).flatMap((which) => {
    const bare = median(bares.map((visits) => visits[which].lobby));
    const mb = median(games.map((visits) => visits[which].bytes)) / 1e6;
    return (['title', 'lobby'] as const).map((what): Result => {
      const ms = median(games.map((visits) => visits[which][what]));
      return {
        what: `${what}, ${which} visit, ${name}`,
        value: `${(ms / 1000).toFixed(2)} s, ${mb.toFixed(2)} MB`,
        baseline: `${(bare / 1000).toFixed(2)} s for one picture`,
        ratio: ms / bare,
        goal: `ratio up to ${goals[what]}`,
        good: ms <= bare * goals[what],
      };
    });
  });
}

export async function benchStart(isShort = false): Promise<Result[]> {
  const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'start-'));
  const server: GameServer = await startServer({ port: 0, dataDir, developer: true });
  const browser = await openBrowser(!isShort);
  const bare = await serveBare();
  try {
    // `test=1`: no guide leads the player away from the lobby.
    const url = `http://localhost:${server.port}/?test=1`;
    const mb = await measureDownload(browser, url, isShort ? 0 : IDLE_MS);
    const results: Result[] = [];
    const bareUrl = `http://localhost:${(bare.address() as AddressInfo).port}/`;
    const networks = isShort ? [{ ...NETWORKS[0], mbit: undefined }] : NETWORKS;
    for (const network of networks)
      results.push(...(await startOn(browser, network, isShort ? 1 : ROUNDS, url, bareUrl)));
    results.push({
      what: 'first session up to the second battle',
      value: `${mb.toFixed(1)} MB`,
      baseline: `${MAX_MB} MB`,
      ratio: mb / MAX_MB,
      goal: 'ratio up to 1',
      good: mb <= MAX_MB,
    });
    return results;
  } finally {
    await browser.close();
    bare.close();
    await server.close();
    fs.rmSync(dataDir, { recursive: true, force: true });
  }
}
