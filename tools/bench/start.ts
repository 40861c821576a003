// Time from opening the page to the lobby on a mid-range phone, for new and returning players. The baseline is a
// page that shows a single image. Also measures the data that is transferred until the second battle.

import fs from 'node:fs';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import os from 'node:os';
import path from 'node:path';
import { gzipSync } from 'node:zlib';
import * as esbuild from 'esbuild';
import type { Browser, Page } from 'playwright-core';
import { startServer } from '../../server/server';
import { openBrowser } from '../browser';
import { RES_DIR } from '../content/paths';
import { clickObject, findObject, sleep } from '../pointer';
import { type BenchmarkResult, median } from './result';

const PHONE_VIEWPORT = { width: 360, height: 640 };
/** CPU throttling, to simulate a phone. */
const CPU_SLOWDOWN = 4;
/** Round-trip time of the simulated mobile network. */
const LATENCY_MS = 170;
const ROUND_COUNT = 3;
/** Time without downloads after which a page is considered loaded. */
const IDLE_MS = 2000;
/** Limit for the data that is transferred until the second battle. */
const MAX_TRANSFER_MB = 10.3;
const LOBBY_MESSAGE = 'the lobby is open';

interface Network {
  name: string;
  /** Bandwidth in Mbit/s. Undefined: unlimited, also for the CPU. */
  mbitPerSecond?: number;
  /** Maximum time to the title and to the lobby, relative to the baseline. */
  title: number;
  lobby: number;
}
const NETWORKS: Network[] = [
  { name: '4G', mbitPerSecond: 9, title: 3, lobby: 8 },
  { name: 'slow 4G', mbitPerSecond: 1.6, title: 3, lobby: 8 },
];

/** Serves the page with a single image. */
async function serveBaseline(): Promise<Server> {
  const { outputFiles } = await esbuild.build({
    entryPoints: [path.join(import.meta.dirname, 'singleImage.ts')],
    bundle: true,
    minify: true,
    format: 'esm',
    write: false,
  });
  const files: Record<string, [type: string, data: Uint8Array]> = {
    '/': ['text/html', Buffer.from('<body style="margin:0"><script type="module" src="script.js"></script>')],
    '/script.js': ['text/javascript', outputFiles[0].contents],
    '/image.jpg': ['image/jpeg', fs.readFileSync(path.join(RES_DIR, 'fguibg/lobby/lobby_bg.jpg'))],
  };
  const server = createServer(({ url = '', headers }, response) => {
    const [type, data] = files[url] ?? ['', Buffer.alloc(0)];
    response.setHeader('Content-Type', type);
    response.setHeader('Cache-Control', 'max-age=3600');
    const isCompressed = headers['accept-encoding']?.includes('gzip');
    if (isCompressed) response.setHeader('Content-Encoding', 'gzip');
    response.end(isCompressed ? gzipSync(data) : data);
  });
  await new Promise<void>((resolve) => server.listen(0, resolve));
  return server;
}

interface RecordedWindow {
  startTimes: { title?: number; lobby?: number };
  game_js_vars: object;
}
/**
 * Runs in the page before its own code. Records when the title appears and when the game has started. Only contains
 * methods and anonymous functions, because tsx would add a helper to others that doesn't exist in the page.
 */
function recordStartTimes(lobby: string): void {
  performance.setResourceTimingBufferSize(2000);
  const page = window as unknown as RecordedWindow;
  page.startTimes = {};
  page.game_js_vars = {};
  let gameCallback: (() => void) | undefined;
  Object.defineProperty(page.game_js_vars, 'funcMainBootEnd', {
    set(callback) {
      gameCallback = callback;
    },
    get() {
      return () => {
        page.startTimes.lobby = performance.now();
        console.log(lobby);
        gameCallback?.();
      };
    },
  });
  const title = {
    check() {
      if (document.querySelector('.stage:not(.blank)')) page.startTimes.title = performance.now();
      else requestAnimationFrame(title.check);
    },
  };
  title.check();
}

/** Times in ms since the navigation, and bytes transferred until the lobby. */
interface StartMetrics {
  title: number;
  lobby: number;
  bytes: number;
}

/**
 * Opens the page and waits for the lobby. Returning players have to tap the start button, new ones start directly. Taps
 * only once, because each tap makes the browser postpone other work.
 */
async function openLobby(page: Page, url: string, isReturning = false): Promise<StartMetrics> {
  const lobbyOpened = page.waitForEvent('console', { predicate: (line) => line.text() === LOBBY_MESSAGE });
  await page.goto(url, { waitUntil: 'commit' });
  if (isReturning) await clickObject(page, await findObject(page, 'btn_startGame'));
  await lobbyOpened;
  return page.evaluate(() => {
    const { startTimes } = window as unknown as { startTimes: Omit<StartMetrics, 'bytes'> };
    const files = ['navigation', 'resource'].flatMap((kind) => performance.getEntriesByType(kind));
    const bytes = (files as PerformanceResourceTiming[])
      .filter(({ responseEnd }) => responseEnd <= startTimes.lobby)
      .reduce((sum, { transferSize }) => sum + transferSize, 0);
    return { ...startTimes, bytes };
  });
}

/** Opens a page with the bandwidth and speed of a phone, or without limits if `mbitPerSecond` is missing. */
async function openPhonePage(browser: Browser, mbitPerSecond?: number): Promise<Page> {
  const context = await browser.newContext({ viewport: PHONE_VIEWPORT });
  const page = await context.newPage();
  await page.addInitScript(recordStartTimes, LOBBY_MESSAGE);
  if (!mbitPerSecond) return page;
  const session = await context.newCDPSession(page);
  const downloadThroughput = (mbitPerSecond * 1e6) / 8;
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
 * Returns the MB transferred for a player who opens the lobby, begins a battle, leaves it and begins it again. Each
 * step waits for `idleMs` without downloads.
 */
async function measureDownload(browser: Browser, url: string, idleMs: number): Promise<number> {
  const page = await openPhonePage(browser);
  const session = await page.context().newCDPSession(page);
  let bytes = 0;
  let lastDownloadAt = 0;
  session.on('Network.loadingFinished', ({ encodedDataLength }) => {
    bytes += encodedDataLength;
    lastDownloadAt = Date.now();
  });
  await session.send('Network.enable');
  const waitUntilIdle = async (): Promise<void> => {
    do await sleep(page, 500);
    while (Date.now() - lastDownloadAt < idleMs);
  };
  const startBattle = async (): Promise<void> => {
    await waitUntilIdle();
    await clickObject(page, await findObject(page, 'btn_fight'));
    await findObject(page, 'comp_titleCopy/txt_time');
    await waitUntilIdle();
  };
  await openLobby(page, url);
  await startBattle();
  // Pick the first card, and leave the battle.
  for (const name of ['B_BattleRoguelikeItem', 'btn_pause', 'btn_quit', 'BattleResultMain/btn_yes'])
    await clickObject(page, await findObject(page, name));
  await startBattle();
  await page.context().close();
  return bytes / 1e6;
}

/** The first start loads all files, the second one uses the browser cache. */
interface LobbyStarts {
  first: StartMetrics;
  second: StartMetrics;
}
async function startTwice(
  browser: Browser,
  mbitPerSecond: number | undefined,
  url: string,
  isGamePage: boolean,
): Promise<LobbyStarts> {
  const page = await openPhonePage(browser, mbitPerSecond);
  const first = await openLobby(page, url);
  // Give the page time to preload further files.
  if (isGamePage) await page.waitForTimeout(5000);
  const second = await openLobby(page, url, /* isReturning */ isGamePage);
  await page.context().close();
  return { first, second };
}

async function measureNetwork(
  browser: Browser,
  { mbitPerSecond, name, ...limits }: Network,
  { rounds, gameUrl, baselineUrl }: { rounds: number; gameUrl: string; baselineUrl: string },
): Promise<BenchmarkResult[]> {
  const gameStarts: LobbyStarts[] = [];
  const baselineStarts: LobbyStarts[] = [];
  // Alternate, so that other load on the host affects both.
  for (let round = 0; round < rounds; round++) {
    baselineStarts.push(await startTwice(browser, mbitPerSecond, baselineUrl, /* isGamePage */ false));
    gameStarts.push(await startTwice(browser, mbitPerSecond, gameUrl, /* isGamePage */ true));
  }
  return (['first', 'second'] as const).flatMap((startName) => {
    const baselineMs = median(baselineStarts.map((starts) => starts[startName].lobby));
    const megabytes = median(gameStarts.map((starts) => starts[startName].bytes)) / 1e6;
    return (['title', 'lobby'] as const).map((stage): BenchmarkResult => {
      const ms = median(gameStarts.map((starts) => starts[startName][stage]));
      return {
        label: `time to ${stage}, ${startName} visit, ${name}`,
        value: `${(ms / 1000).toFixed(2)} s, ${megabytes.toFixed(2)} MB`,
        baseline: `${(baselineMs / 1000).toFixed(2)} s for a single image`,
        ratio: ms / baselineMs,
        limit: `ratio up to ${limits[stage]}`,
        isMet: ms <= baselineMs * limits[stage],
      };
    });
  });
}

export async function benchStart(isSmokeTest = false): Promise<BenchmarkResult[]> {
  const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'start-'));
  const server = await startServer({ port: 0, dataDir, isDeveloperMode: true });
  const browser = await openBrowser(!isSmokeTest);
  const baselineServer = await serveBaseline();
  try {
    // `test=1` disables the tutorial, which would leave the lobby.
    const gameUrl = `http://localhost:${server.port}/?test=1`;
    const megabytes = await measureDownload(browser, gameUrl, isSmokeTest ? 0 : IDLE_MS);
    const results: BenchmarkResult[] = [];
    const baselineUrl = `http://localhost:${(baselineServer.address() as AddressInfo).port}/`;
    const networks = isSmokeTest ? [{ ...NETWORKS[0], mbitPerSecond: undefined }] : NETWORKS;
    const rounds = isSmokeTest ? 1 : ROUND_COUNT;
    for (const network of networks)
      results.push(...(await measureNetwork(browser, network, { rounds, gameUrl, baselineUrl })));
    results.push({
      label: 'data transferred until the second battle',
      value: `${megabytes.toFixed(1)} MB`,
      baseline: `${MAX_TRANSFER_MB} MB`,
      ratio: megabytes / MAX_TRANSFER_MB,
      limit: 'ratio up to 1',
      isMet: megabytes <= MAX_TRANSFER_MB,
    });
    return results;
  } finally {
    await browser.close();
    baselineServer.close();
    await server.close();
    fs.rmSync(dataDir, { recursive: true, force: true });
  }
}
