// Memory usage after the player has viewed all heroes and left some battles.

import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import type { Page } from 'playwright-core';
import { FeatureId } from '../../src/data/features';
import { openBrowser } from '../browser';
import { sleep } from '../pointer';
import { bundlePage, openGame, serve } from '../screens/main';
import type { BenchmarkResult } from './result';

const BATTLE_COUNT = 5;
/** Time after which each battle is left. */
const BATTLE_DURATION_MS = 4000;
const BYTES_PER_MB = 1 << 20;
/** Limit for the textures of characters. */
const MAX_TEXTURE_MB = 60;
const MAX_HEAP_RATIO = 1.3;

/** Opens the screens of the first heroes. */
const showHeroes = (page: Page, heroCount: number): Promise<void> =>
  page.evaluate(
    async ({ featureId, heroCount }) => {
      const { game, waitUntilLoaded, clear } = window.screenPreview;
      for (const hero of game.service('HeroService').allHeroList.slice(0, heroCount)) {
        game.open(featureId, hero);
        await waitUntilLoaded();
        await clear();
      }
    },
    { featureId: FeatureId.HeroStarUpgrade, heroCount },
  );

/** Starts a battle, and leaves it after `BATTLE_DURATION_MS`. */
async function playBattle(page: Page, level: number): Promise<void> {
  await page.evaluate(
    (level) => window.screenPreview.game.service('ChallengeService').startBattle(level),
    level,
  );
  await page.waitForFunction(
    () => window.screenPreview.game.service('BattleEventService').stage === 'fighting',
  );
  await sleep(page, BATTLE_DURATION_MS);
  await page.evaluate(() =>
    window.screenPreview.game.service('BattleEventService').getCurBattleScene()!.leaveBattle(),
  );
}

export async function benchMemory(isSmokeTest = false): Promise<BenchmarkResult[]> {
  const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'memory-'));
  const server = await serve(await bundlePage(), dataDir);
  const browser = await openBrowser(!isSmokeTest);
  try {
    const page = await openGame(browser, server, 'endgame', '320x568');
    const session = await page.context().newCDPSession(page);
    const measure = async (): Promise<{ textureMb: number; heapMb: number }> => {
      await page.evaluate(() => window.screenPreview.clear());
      await session.send('HeapProfiler.collectGarbage');
      const { usedSize } = await session.send('Runtime.getHeapUsage');
      const textureBytes = await page.evaluate(() => window.screenPreview.skeletonTextureBytes());
      return { textureMb: textureBytes / BYTES_PER_MB, heapMb: usedSize / BYTES_PER_MB };
    };
    const battleCount = isSmokeTest ? 1 : BATTLE_COUNT;
    const before = await measure();
    await showHeroes(page, isSmokeTest ? 1 : Number.MAX_SAFE_INTEGER);
    for (let battle = 1; battle <= battleCount; battle++) await playBattle(page, 10 * battle);
    const after = await measure();
    const describeMemory = (label: string, mbBefore: number, mbAfter: number) => ({
      label: `${label} after all heroes and ${battleCount} battles`,
      value: `${mbAfter.toFixed(1)} MB`,
      baseline: `${mbBefore.toFixed(1)} MB before`,
      ratio: mbAfter / mbBefore,
    });
    return [
      {
        ...describeMemory('character textures', before.textureMb, after.textureMb),
        limit: `under ${MAX_TEXTURE_MB} MB`,
        isMet: after.textureMb < MAX_TEXTURE_MB,
      },
      {
        ...describeMemory('heap', before.heapMb, after.heapMb),
        limit: `ratio under ${MAX_HEAP_RATIO}`,
        isMet: after.heapMb < before.heapMb * MAX_HEAP_RATIO,
      },
    ];
  } finally {
    await browser.close();
    await server.close();
    fs.rmSync(dataDir, { recursive: true, force: true });
  }
}
