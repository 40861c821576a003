import type { Page } from 'playwright-core';
import { createServer, type ViteDevServer } from 'vite';
import { openBrowser } from '../browser';
import { ROOT_DIR } from '../content/paths';

async function serve(): Promise<ViteDevServer> {
  const server = await createServer({
    root: ROOT_DIR,
    logLevel: 'error',
    server: { port: 0, hmr: false, watch: null },
  });
  return server.listen();
}

/** Opens the page of a folder, and passes it to `measure`, which calls the functions that the page adds to `window`. */
export async function measureInBrowser<Result>(
  folder: string,
  isSmokeTest: boolean,
  measure: (page: Page) => Promise<Result>,
): Promise<Result> {
  const server = await serve();
  const browser = await openBrowser(!isSmokeTest);
  try {
    // The viewport is small because only scripts are measured, and rendering without a GPU would take longer.
    const page = await browser.newPage({ viewport: { width: 160, height: 284 } });
    page.on('pageerror', (error) => console.error(error.message));
    await page.goto(new URL(`/tools/bench/${folder}/index.html`, server.resolvedUrls!.local[0]).href);
    return await measure(page);
  } finally {
    await browser.close();
    await server.close();
  }
}
