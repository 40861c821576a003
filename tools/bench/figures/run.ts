import path from 'node:path';
import { createServer } from 'vite';
import { piecesOf } from '../../../content/figures/puppet';
import { HEROES } from '../../../content/figures/roster';
import { skeletonOf } from '../../../content/figures/skeleton';
import type { Picture, SkeletonFile } from '../../../src/engine/anim/skeletonFormat';
import { openBrowser } from '../../browser';
import { ROOT } from '../../content/paths';
import type { FiguresResult } from './page';

/** A figure of the game; what its pieces show doesn't matter here. */
function anyFigure(): SkeletonFile {
  const slots = ['shadow', ...piecesOf(HEROES[0]).map((piece) => piece.slot)];
  const picture = (slot: string): [string, Picture] => [slot, { region: slot, box: [-12, -18, 24, 24] }];
  return skeletonOf(HEROES[0], Object.fromEntries(slots.map(picture)));
}

/** 300 figures in the engine against the same pieces moved by the bare renderer. */
export async function benchFigures(count = 300, frames = 400): Promise<FiguresResult> {
  const server = await createServer({
    root: ROOT,
    logLevel: 'error',
    server: { port: 0, hmr: false, watch: null },
  });
  await server.listen();
  const browser = await openBrowser();
  try {
    const page = await browser.newPage({ viewport: { width: 640, height: 1136 } });
    page.on('pageerror', (error) => console.error(error.message));
    await page.goto(new URL('/tools/bench/figures/index.html', server.resolvedUrls!.local[0]).href);
    await page.waitForFunction(() => 'measureFigures' in window, null, { timeout: 60_000 });
    return await page.evaluate(([file, n, f]) => window.measureFigures(file, n, f), [
      anyFigure(),
      count,
      frames,
    ] as const);
  } finally {
    await browser.close();
    await server.close();
  }
}

if (process.argv[1] && path.resolve(process.argv[1]) === path.join(ROOT, 'tools/bench/figures/run.ts')) {
  const { figures, pieces, engine, bare } = await benchFigures();
  console.log(
    `${figures} figures of ${pieces} pieces: ${engine.toFixed(2)} ms of script a frame, bare sprites ${bare.toFixed(2)} ms: ratio ${(engine / bare).toFixed(2)}`,
  );
}
