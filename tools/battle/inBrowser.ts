// Simulates random battles in Chromium, to check that floating-point results are identical to those of Node.js.

import path from 'node:path';
import * as esbuild from 'esbuild';
import { openBrowser } from '../browser';
import type { BattleContent } from './content';

export async function hashBattlesInBrowser(
  content: BattleContent,
  count: number,
  seed: number,
): Promise<string[]> {
  const { outputFiles } = await esbuild.build({
    entryPoints: [path.resolve('tools/battle/browserEntry.ts')],
    bundle: true,
    write: false,
    format: 'iife',
    target: 'es2022',
  });
  const browser = await openBrowser();
  try {
    const page = await browser.newPage();
    await page.addScriptTag({ content: outputFiles[0].text });
    const args = [content, count, seed] as const;
    return await page.evaluate((values) => window.hashRandomBattles(...values), args);
  } finally {
    await browser.close();
  }
}
