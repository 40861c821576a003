// How long a player waits between a press on a place of the lobby and its page, when the pictures are there.

import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { startServer } from '../../server/server';
import { Level } from '../../src/data/cells';
import type { TestHandle } from '../../src/login/environment/testHandle';
import { openBrowser } from '../browser';
import { clickObject, findObject } from '../pointer';
import { median, ms, type Result } from './result';

declare const gameTest: TestHandle;

const PLACES = 6;
/** Places of the lobby by their number from the left. It opens with none of these: offers come over that page. */
const PAGES: [place: number, main: string][] = [
  [0, 'ShopMain'],
  [4, 'CastleMain'],
];
const MAX_FRAMES = 4;
const ROUNDS = 12;

async function measurePress(page: Page, place: number, main: string): Promise<number> {
  const waited = page.evaluate(async (end) => {
    await new Promise((pressed) => addEventListener('pointerup', pressed, { once: true, capture: true }));
    const start = performance.now();
    while (!gameTest.find(end)) await new Promise(requestAnimationFrame);
    return performance.now() - start;
  }, `LobbyMain/panel_container/${main}`);
  await clickObject(page, await findObject(page, 'group_menu'), (place + 0.5) / PLACES);
  return waited;
}
const frame = (): Promise<number> =>
  new Promise((done) => requestAnimationFrame((start) => requestAnimationFrame((end) => done(end - start))));

export async function benchPress(isShort = false): Promise<Result[]> {
  const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'press-'));
  const server = await startServer({ port: 0, dataDir, developer: true });
  const browser = await openBrowser(!isShort);
  try {
    const page = await browser.newPage({ viewport: { width: 320, height: 568 } });
    await page.goto(`http://localhost:${server.port}/?test=1`);
    await findObject(page, 'btn_fight');
    // All places are open to whoever has come this far.
    const { game } = server;
    game.runForPlayer(game.onlineUids[0], 'bench', (context) => context.player.set(Level.passed, 30));
    await findObject(page, 'mc_sd');
    const [waits, frames]: number[][] = [[], []];
    for (let round = 0; round < (isShort ? 2 : ROUNDS); round++)
      for (const [place, main] of PAGES) {
        const wait = await measurePress(page, place, main);
        // In the first round the pictures of the pages are still loaded.
        if (round > 0) waits.push(wait);
        frames.push(await page.evaluate(frame));
      }
    const [wait, one] = [median(waits), median(frames)];
    return [
      {
        what: 'from a press to the page',
        value: ms(wait),
        baseline: `${ms(one)} a frame`,
        ratio: wait / one,
        goal: `up to ${MAX_FRAMES} frames`,
        good: wait / one <= MAX_FRAMES,
      },
    ];
  } finally {
    await browser.close();
    await server.close();
    fs.rmSync(dataDir, { recursive: true, force: true });
  }
}
