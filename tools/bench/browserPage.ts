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

/** Opens the page of a folder, and calls the function that the page adds to `window`. */
export async function measureInBrowser<A extends unknown[], R>(
  folder: string,
  name: string,
  isSmokeTest: boolean,
  ...args: A
): Promise<R> {
  const server = await serve();
  const browser = await openBrowser(!isSmokeTest);
  try {
    // The viewport is small because only scripts are measured, and rendering without a GPU would take longer.
    const page = await browser.newPage({ viewport: { width: 160, height: 284 } });
    page.on('pageerror', (error) => console.error(error.message));
    await page.goto(new URL(`/tools/bench/${folder}/index.html`, server.resolvedUrls!.local[0]).href);
    await page.waitForFunction((fn) => fn in window, name);
    return await page.evaluate(
      ([fn, values]) =>
        (window as unknown as Record<string, (...values: unknown[]) => Promise<R>>)[fn](...values),
      [name, args] as const,
    );
  } finally {
    await browser.close();
    await server.close();
  }
}
