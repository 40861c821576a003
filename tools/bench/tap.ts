// Time from a tap on a tab of the lobby to its page, when the textures are loaded.

import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { startServer } from '../../server/server';
import { Level } from '../../src/data/storedValues';
import type { TestApi } from '../../src/login/environment/testApi';
import { openBrowser } from '../browser';
import { clickObject, findObject } from '../pointer';
import { type BenchmarkResult, formatMs, median } from './result';

declare const gameTest: TestApi;

const TAB_COUNT = 6;
/**
 * Tabs by index, and the component of their page. Doesn't include the initial page, because offers open on top of
 * it.
 */
const TABS: [tab: number, pageName: string][] = [
  [0, 'ShopMain'],
  [4, 'CastleMain'],
];
const MAX_FRAMES = 4;
const ROUND_COUNT = 12;

/** Returns the time in ms from the release of the pointer until the tab's page is on the stage. */
async function measureTap(page: Page, tab: number, pageName: string): Promise<number> {
  const menu = await findObject(page, 'group_menu');
  const [elapsed] = await Promise.all([
    // Comes first, because it must listen before the click. Unlike `evaluate`, it has a timeout.
    page.waitForFunction(async (pagePath) => {
      await new Promise((resolve) => addEventListener('pointerup', resolve, { once: true, capture: true }));
      const start = performance.now();
      while (!gameTest.find(pagePath)) await new Promise(requestAnimationFrame);
      return performance.now() - start;
    }, `LobbyMain/panel_container/${pageName}`),
    clickObject(page, menu, (tab + 0.5) / TAB_COUNT),
  ]);
  return elapsed.jsonValue();
}
/** Returns the duration of a frame in ms. Runs in the page. */
const measureFrame = (): Promise<number> =>
  new Promise((resolve) =>
    requestAnimationFrame((start) => requestAnimationFrame((end) => resolve(end - start))),
  );

export async function benchTap(isSmokeTest = false): Promise<BenchmarkResult[]> {
  const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'press-'));
  const server = await startServer({ port: 0, dataDir, isDeveloperMode: true });
  const browser = await openBrowser(!isSmokeTest);
  try {
    const page = await browser.newPage({ viewport: { width: 320, height: 568 } });
    await page.goto(`http://localhost:${server.port}/?test=1`);
    await findObject(page, 'btn_fight');
    // Unlock all tabs.
    const { game } = server;
    game.runForPlayer(game.onlineUids[0], 'bench', (context) => context.player.set(Level.lastWonLevel, 30));
    // The sweep button appears when the page has received the new level.
    await findObject(page, 'mc_sd');
    const roundCount = isSmokeTest ? 2 : ROUND_COUNT;
    const waitTimes: number[] = [];
    const frameTimes: number[] = [];
    for (let round = 0; round < roundCount; round++) {
      for (const [tab, pageName] of TABS) {
        const tapMs = await measureTap(page, tab, pageName);
        // Skip the first round, in which textures are still loading.
        if (round > 0) waitTimes.push(tapMs);
        frameTimes.push(await page.evaluate(measureFrame));
      }
    }
    const waitMs = median(waitTimes);
    const frameMs = median(frameTimes);
    return [
      {
        label: 'time from tap to page',
        value: formatMs(waitMs),
        baseline: `${formatMs(frameMs)} per frame`,
        ratio: waitMs / frameMs,
        limit: `up to ${MAX_FRAMES} frames`,
        isMet: waitMs / frameMs <= MAX_FRAMES,
      },
    ];
  } finally {
    await browser.close();
    await server.close();
    fs.rmSync(dataDir, { recursive: true, force: true });
  }
}
