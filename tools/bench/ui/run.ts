import path from 'node:path';
import { createServer } from 'vite';
import { openBrowser } from '../../browser';
import { ROOT } from '../../content/paths';
import type { ScreenResult } from './page';

/** How long a screen of 300 objects takes to build and to be drawn for the first time. */
export async function benchScreens(rounds = 60): Promise<ScreenResult> {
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
    await page.goto(new URL('/tools/bench/ui/index.html', server.resolvedUrls!.local[0]).href);
    await page.waitForFunction(() => 'measureScreens' in window, null, { timeout: 60_000 });
    return await page.evaluate((n) => window.measureScreens(n), rounds);
  } finally {
    await browser.close();
    await server.close();
  }
}

if (process.argv[1] && path.resolve(process.argv[1]) === path.join(ROOT, 'tools/bench/ui/run.ts')) {
  const { objects, build, firstPicture, bare } = await benchScreens();
  console.log(
    `a screen of ${objects} objects: built in ${build.toFixed(1)} ms, first picture ${firstPicture.toFixed(1)} ms; bare objects ${bare.toFixed(1)} ms: ratio ${(build / bare).toFixed(1)}`,
  );
}
