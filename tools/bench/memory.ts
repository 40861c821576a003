// Memory usage after the player has viewed all heroes and left some battles.

import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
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

export async function benchMemory(isSmokeTest = false): Promise<BenchmarkResult[]> {
  const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'memory-'));
  const server = await serve(await bundlePage(), dataDir);
  const browser = await openBrowser(!isSmokeTest);
  try {
    const page = await openGame(browser, server, 'endgame', '320x568');
    const session = await page.context().newCDPSession(page);
    const measure = async (): Promise<[characters: number, heap: number]> => {
      await page.evaluate(() => window.screenPreview.clear());
      await session.send('HeapProfiler.collectGarbage');
      const { usedSize } = await session.send('Runtime.getHeapUsage');
      return [
        (await page.evaluate(() => window.screenPreview.skeletonTextureBytes())) / BYTES_PER_MB,
        usedSize / BYTES_PER_MB,
      ];
    };
    const before = await measure();
    const battleCount = isSmokeTest ? 1 : BATTLE_COUNT;
    await page.evaluate(
      async ([id, maxHeroes]) => {
        const { game, waitUntilLoaded, clear } = window.screenPreview;
        for (const hero of game.service('HeroService').allHeroList.slice(0, maxHeroes)) {
          game.open(id, hero);
          await waitUntilLoaded();
          await clear();
        }
      },
      [FeatureId.HeroStarUpgrade, isSmokeTest ? 1 : Number.MAX_SAFE_INTEGER] as const,
    );
    for (let battle = 1; battle <= battleCount; battle++) {
      await page.evaluate(
        (level) => window.screenPreview.game.service('ChallengeService').startBattle(level),
        10 * battle,
      );
      await page.waitForFunction(
        () => window.screenPreview.game.service('BattleEventService').stage === 'fighting',
      );
      await sleep(page, BATTLE_DURATION_MS);
      await page.evaluate(() =>
        window.screenPreview.game.service('BattleEventService').getCurBattleScene()!.leaveBattle(),
      );
    }
    const after = await measure();
    const createResult = (label: string, i: 0 | 1, limit: string, isMet: boolean): BenchmarkResult => ({
      label: `${label} after all heroes and ${battleCount} battles`,
      value: `${after[i].toFixed(1)} MB`,
      baseline: `${before[i].toFixed(1)} MB before`,
      ratio: after[i] / before[i],
      limit,
      isMet,
    });
    return [
      createResult('character textures', 0, `under ${MAX_TEXTURE_MB} MB`, after[0] < MAX_TEXTURE_MB),
      createResult('heap', 1, 'ratio under 1.3', after[1] < before[1] * 1.3),
    ];
  } finally {
    await browser.close();
    await server.close();
    fs.rmSync(dataDir, { recursive: true, force: true });
  }
}
