// npm run preview: renders components, animations and skills to PNG files, and prints their paths. `--game` takes
// screenshots of the running game instead, see ../screens/main.ts.

import fs from 'node:fs';
import path from 'node:path';
import { parseArgs } from 'node:util';
import * as esbuild from 'esbuild';
import type { Page } from 'playwright-core';
import { openBrowser } from '../browser';
import { checkOptions, parseArguments } from '../cliArguments';
import { buildContent } from '../content/build';
import { CACHE_DIR, ROOT_DIR } from '../content/paths';
import { ContentError } from '../content/report';
import { takeScreenshots } from '../screens/main';
import type { PreviewRequest } from './page';

const HELP = `npm run preview -- COMPONENT [CONTROLLER=STATE CHILD=VALUE …] …   renders components: ConfirmMain c1=1
npm run preview -- CHARACTER [clip=NAME]      renders animations of a character or effect: jidi clip=JD_baozha
npm run preview -- SKILL …                 renders skills on the battlefield, by ID: 1023 9006
  --size 720x1656    screen size, default 640x1136
  --zoom 2           pixel ratio, default 1
  --out FILE         output file
npm run preview -- --game [SCREEN …]       takes screenshots of the running game, by default of all screens
  --size 640x1136,390x844@3  screen sizes, optionally with a pixel ratio; default three sizes
  --every MS         captures an animation: the opening of a screen, or what its last click starts
  --out FOLDER       output folder`;
const HOST = 'http://preview';
const HTML = '<!doctype html><link rel="stylesheet" href="/src/page/page.css"><div id="game"></div>';
/** Screenshots are taken this long after the last file has loaded. Opening animations have ended by then. */
const IDLE_MS = 400;

/** Groups the arguments: each name is followed by the "key=value" pairs that belong to it. */
function parseRequests(args: string[]): PreviewRequest[] {
  const requests: PreviewRequest[] = [];
  for (const argument of args) {
    const [, key, value] = /^([^=]*)=(.*)$/s.exec(argument) ?? [];
    if (key === undefined) requests.push({ name: argument, values: [] });
    // Pairs before the first name belong to nothing.
    else requests.at(-1)?.values.push([key, value]);
  }
  if (requests.length === 0)
    throw new Error('Expected a component, for example: npm run preview -- ConfirmMain c1=1');
  return requests;
}

/** Returns the script that runs in the browser. */
async function bundlePage(): Promise<string> {
  const { outputFiles } = await esbuild.build({
    entryPoints: [path.join(import.meta.dirname, 'page.ts')],
    bundle: true,
    format: 'esm',
    write: false,
    define: { SIMULATES_PLATFORM: 'true' },
  });
  return outputFiles[0].text;
}

/** Serves the page and its files from disk. */
async function serve(page: Page, script: string): Promise<void> {
  await page.route(`${HOST}/**`, async (route) => {
    const name = decodeURIComponent(new URL(route.request().url()).pathname);
    if (name === '/') await route.fulfill({ body: HTML, contentType: 'text/html; charset=utf-8' });
    else if (name === '/page.js') await route.fulfill({ body: script, contentType: 'text/javascript' });
    else if (fs.existsSync(path.join(ROOT_DIR, name)))
      await route.fulfill({ path: path.join(ROOT_DIR, name) });
    else await route.fulfill({ status: 404 });
  });
}

/** Waits until the page hasn't loaded anything for `IDLE_MS`. */
async function waitUntilIdle(page: Page): Promise<void> {
  let lastLoadAt = Date.now();
  while (Date.now() - lastLoadAt < IDLE_MS) {
    await page.waitForTimeout(50);
    if (await page.evaluate(() => window.isLoading())) lastLoadAt = Date.now();
  }
}

/** Adds a number to the file name if this run has already used it, because a component may be rendered repeatedly. */
function findUniquePath(file: string, usedPaths: Set<string>): string {
  const { dir, name, ext } = path.parse(path.resolve(file));
  let candidate = path.join(dir, name + ext);
  for (let i = 2; usedPaths.has(candidate); i++) candidate = path.join(dir, `${name}-${i}${ext}`);
  usedPaths.add(candidate);
  return candidate;
}

async function main(args: string[]): Promise<void> {
  if (args.includes('--help')) {
    console.log(HELP);
    return;
  }
  // `--game` has other options.
  if (args[0] === '--game') return takeScreenshots(args.slice(1));
  const { values, positionals } = parseArgs({
    args,
    allowPositionals: true,
    options: {
      size: { type: 'string', default: '640x1136' },
      zoom: { type: 'string', default: '1' },
      out: { type: 'string' },
    },
  });
  const [width, height] = values.size.split('x').map(Number);
  const requests = parseRequests(positionals);
  await buildContent();
  const script = await bundlePage();
  const browser = await openBrowser();
  try {
    const page = await browser.newPage({
      viewport: { width, height },
      deviceScaleFactor: Number(values.zoom),
    });
    page.on('console', (message) => {
      if (message.type() === 'error') console.error(message.text());
    });
    page.on('pageerror', (error) => console.error(error.message));
    await serve(page, script);
    await page.goto(HOST);
    await page.addScriptTag({ url: '/page.js', type: 'module' });
    const usedPaths = new Set<string>();
    for (const request of requests) {
      const result = await page.evaluate((previewRequest) => window.drawPreview(previewRequest), request);
      if ('error' in result) throw new Error(result.error);
      await waitUntilIdle(page);
      const defaultPath = path.join(CACHE_DIR, 'preview', `${result.pkg}-${result.name}.png`);
      const file = findUniquePath(values.out ?? defaultPath, usedPaths);
      fs.mkdirSync(path.dirname(file), { recursive: true });
      if ('image' in result) {
        const [, base64] = result.image.split(',');
        fs.writeFileSync(file, Buffer.from(base64, 'base64'));
      } else {
        // The stage is always 640 logical pixels wide.
        const scale = width / 640;
        const [drawnWidth, drawnHeight] = result.size;
        await page.screenshot({
          path: file,
          // Skips the fade-in of the stage.
          animations: 'disabled',
          clip: {
            x: 0,
            y: 0,
            width: Math.min(width, drawnWidth * scale),
            height: Math.min(height, drawnHeight * scale),
          },
        });
      }
      console.log(file);
    }
  } finally {
    await browser.close();
  }
}

checkOptions(HELP);
main(parseArguments()).catch((error: Error) => {
  console.error(error instanceof ContentError ? `The content has errors:\n${error.message}` : error.message);
  process.exitCode = 1;
});
