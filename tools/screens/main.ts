// npm run preview -- --game: captures screenshots of all screens in the running game, and combines them to contact
// sheets. `--every` captures an animation instead, with that interval in ms.

import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { parseArgs } from 'node:util';
import type { Browser, Page } from 'playwright-core';
import { build, type Rolldown } from 'vite';
import { type RunningServer, startServer } from '../../server/server';
import { CONTENT_TYPES } from '../../server/web/files';
import { getVersionUrlInfo } from '../../src/framework/utils/urlVersion';
import { screenTable } from '../../src/game/registry/screenTable';
import { openBrowser } from '../browser';
import { buildContent } from '../content/build';
import { CACHE_DIR, ROOT_DIR, UNSHIPPED_DIR } from '../content/paths';
import { listFiles } from '../content/stepFiles';
import { clickObject, findObject, sleep } from '../pointer';
import { createPlayer, type PlayerStage } from './players';
import { screenVariantsOf, unshippedNames } from './screenVariants';
import { type Screenshot, writeContactSheet } from './sheet';

const DEFAULT_SIZES = '640x1136,390x844,1280x800';
/** Delay before each animation frame of the game. */
const FRAME_DELAY_MS = 60;
const SHOTS_PER_SHEET = 8;
/** Frames that `--every` captures. */
const FRAMES_PER_ANIMATION = 32;
/** Maximum number of offers that open one after the other when the lobby opens. */
const POPUPS_AT_START = 3;
/** Key in the browser's local storage under which the game keeps its account. */
const ACCOUNT_KEY = 'host_account_';

/** A screen variant to capture, with defaults for absent properties. */
interface ScreenCapture {
  /** File name of the screenshot. */
  name: string;
  /** Screen that the variant opens. */
  module: string;
  /** Index of the variant in `screenVariantsOf(module)`. */
  index: number;
  /** Progress of the player who opens the screen. */
  player: PlayerStage;
  /** Objects to click after the screen has opened. */
  clicks: string[];
  /** Delay before the screenshot. */
  delayMs: number;
}

/** Returns all variants of the requested screens, or of all screens if none are requested. */
function listCaptures(requested: string[]): ScreenCapture[] {
  const modules: string[] = [...screenTable.map(({ name }) => name), ...unshippedNames];
  const unknownName = requested.find((name) => !modules.includes(name));
  if (unknownName) throw new Error(`Unknown screen "${unknownName}". Available: ${modules.join(', ')}`);
  return (requested.length > 0 ? requested : modules).flatMap((module) =>
    screenVariantsOf(module).map(
      ({ name = '', player = 'endgame', clicks = [], delayMs = 0 }, index): ScreenCapture => ({
        name: [module, player === 'endgame' ? '' : player, name].filter(Boolean).join(' '),
        module,
        index,
        player,
        clicks,
        delayMs,
      }),
    ),
  );
}

/** Content by URL path. */
type Files = Map<string, string | Uint8Array>;
/**
 * Builds the page, and the script `page.ts`, which is added to it. Returns them with the generated files that aren't
 * shipped.
 */
export async function bundlePage(): Promise<Files> {
  const result = (await build({
    root: ROOT_DIR,
    logLevel: 'warn',
    build: {
      write: false,
      minify: false,
      rolldownOptions: {
        input: {
          index: path.join(ROOT_DIR, 'index.html'),
          screenPreview: path.join(import.meta.dirname, 'page.ts'),
        },
        output: { entryFileNames: 'js/[name].js' },
      },
    },
  })) as Rolldown.RolldownOutput;
  const files: Files = new Map();
  for (const file of result.output)
    files.set(`/${file.fileName}`, file.type === 'chunk' ? file.code : file.source);
  for (const name of listFiles(path.join(ROOT_DIR, UNSHIPPED_DIR), /\.\w+$/))
    files.set(`/${UNSHIPPED_DIR}/${name}`, fs.readFileSync(path.join(ROOT_DIR, UNSHIPPED_DIR, name)));
  return files;
}

/** Starts a game server that serves the page from memory. */
export function serve(files: Files, dataDir: string): Promise<RunningServer> {
  return startServer({ port: 0, dataDir, isDeveloperMode: true }, (request, response) => {
    const { pathname } = new URL(request.url!, 'http://localhost');
    const name = getVersionUrlInfo(pathname).url.replace(/\/$/, '/index.html');
    const file = files.get(name);
    // Browsers request this icon automatically.
    if (file === undefined) response.writeHead(name === '/favicon.ico' ? 204 : 404).end();
    else
      response
        .writeHead(200, { 'Content-Type': CONTENT_TYPES[path.extname(name)] ?? 'application/octet-stream' })
        .end(file);
  });
}

/** Clicks a game object, or an HTML element if the name starts with "text=". Waits until the result has loaded. */
async function click(page: Page, name: string): Promise<void> {
  if (name.startsWith('text=')) await page.click(name);
  else await clickObject(page, await findObject(page, name));
  await page.evaluate(() => window.screenPreview?.waitUntilIdle());
}

/**
 * Opens the game in a new page, logs in, and closes the offers that appear in the lobby. `size` has the form "640x1136"
 * or "390x844@3", with a pixel ratio.
 */
export async function openGame(
  browser: Browser,
  server: RunningServer,
  player: PlayerStage,
  size: string,
): Promise<Page> {
  const [width, height, deviceScaleFactor = 1] = size.split(/[x@]/).map(Number);
  const page = await browser.newPage({ viewport: { width, height }, deviceScaleFactor });
  const account = await createPlayer(server, player);
  await page.addInitScript(
    ({ accountKey, account, frameDelayMs }) => {
      localStorage.setItem(accountKey, account);
      // Reduce the frame rate, because software rendering is slow.
      const requestFrame = window.requestAnimationFrame.bind(window);
      window.requestAnimationFrame = (callback) =>
        window.setTimeout(() => requestFrame(callback), frameDelayMs);
    },
    { accountKey: ACCOUNT_KEY, account, frameDelayMs: FRAME_DELAY_MS },
  );
  page.on('pageerror', (error) => console.error(`${player}: ${error.message}`));
  page.on('console', (message) => {
    if (message.type() === 'error')
      console.error(`${player}: ${message.text().split('\n')[0]} ${message.location().url}`);
  });
  await page.goto(`http://localhost:${server.port}/?test=1&ads=short&privacy=off`);
  await click(page, 'btn_startGame');
  const findLobby = () => findObject(page, 'comp_bottom');
  await findLobby().catch(async (error: Error) => {
    // A busy machine can lose the connection, and the game asks the player before it reconnects. The error lists all
    // visible objects.
    const isAskedToReconnect = error.message.includes('ConfirmMain/btn_confirm');
    if (!isAskedToReconnect) throw error;
    await click(page, 'ConfirmMain/btn_confirm');
    await findLobby();
  });
  await page.addScriptTag({ url: '/js/screenPreview.js', type: 'module' });
  await page.waitForFunction(() => 'screenPreview' in window);
  // Each offer opens after the previous one was closed.
  for (let i = 0; i < POPUPS_AT_START; i++) {
    await page.evaluate(() => window.screenPreview.waitUntilIdle());
    await page.evaluate(() => window.screenPreview.clear());
  }
  return page;
}

/** Opens a screen variant, performs its clicks, and captures a screenshot. Prints layout errors and failures, and continues. */
async function takeScreenshot(
  page: Page,
  { name, module, index, clicks: targets, delayMs }: ScreenCapture,
  folder: string,
): Promise<void> {
  try {
    const layoutErrors = await page.evaluate(
      ({ module, index }) => window.screenPreview.show(module, index),
      { module, index },
    );
    for (const error of layoutErrors) console.error(`${name}: ${error}`);
    for (const target of targets) await click(page, target);
    await sleep(page, delayMs);
  } catch (error) {
    console.error(`${name}: ${(error as Error).message.split('\n')[0]}`);
  }
  await page.screenshot({ path: path.join(folder, `${name}.png`) });
}

/** Captures the animation that the last click starts, or the opening of the screen if there are no clicks. */
async function captureAnimation(
  page: Page,
  { name, module, index, clicks: targets }: ScreenCapture,
  intervalMs: number,
  folder: string,
): Promise<Screenshot[]> {
  const openScreenVariant = () =>
    page.evaluate(({ module, index }) => window.screenPreview.open(module, index), { module, index });
  await page.evaluate(() => window.screenPreview.clear());
  const lastClick = targets.at(-1);
  if (lastClick) {
    await openScreenVariant();
    await page.evaluate(() => window.screenPreview.waitUntilIdle());
    for (const target of targets.slice(0, -1)) await click(page, target);
  }
  const button = lastClick && (await findObject(page, lastClick));
  await page.evaluate(() => window.screenPreview.pauseClock());
  if (button) await clickObject(page, button);
  else await openScreenVariant();
  const screenshots: Screenshot[] = [];
  for (let i = 1; i <= FRAMES_PER_ANIMATION; i++) {
    await page.evaluate((ms) => window.screenPreview.step(ms), intervalMs);
    const frameName = `${name} ${i * intervalMs}`;
    const file = path.join(folder, `${frameName}.png`);
    await page.screenshot({ path: file });
    screenshots.push({ name: frameName, file });
  }
  await page.evaluate(() => window.screenPreview.resumeClock());
  return screenshots;
}

/**
 * Takes all screenshots in one size. Uses a separate browser, because pages of the same browser render sequentially.
 */
async function captureScreens(
  files: Files,
  captures: ScreenCapture[],
  size: string,
  out: string,
  intervalMs: number,
): Promise<void> {
  const folder = path.join(out, size);
  fs.mkdirSync(folder, { recursive: true });
  const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'screens-'));
  const server = await serve(files, dataDir);
  const browser = await openBrowser();
  try {
    const players = new Set(captures.map(({ player }) => player));
    await Promise.all(
      [...players].map(async (player) => {
        const page = await openGame(browser, server, player, size);
        for (const capture of captures) {
          if (capture.player !== player) continue;
          if (intervalMs === 0) {
            await takeScreenshot(page, capture, folder);
            continue;
          }
          const frames = await captureAnimation(page, capture, intervalMs, folder);
          const file = path.join(out, `${size}-${capture.name}.png`);
          await writeContactSheet(frames, file, /* columns */ FRAMES_PER_ANIMATION / 4);
          console.log(file);
        }
        // Don't close the page: this would pause the other pages.
        await page.goto(`http://localhost:${server.port}/res/icon.png`);
      }),
    );
  } finally {
    await browser.close();
    await server.close();
    fs.rmSync(dataDir, { recursive: true, force: true });
  }
  if (intervalMs > 0) return;
  const screenshots = captures.map(
    ({ name }): Screenshot => ({ name, file: path.join(folder, `${name}.png`) }),
  );
  for (let start = 0; start < screenshots.length; start += SHOTS_PER_SHEET) {
    const number = String(start / SHOTS_PER_SHEET + 1).padStart(2, '0');
    const file = path.join(out, `${size}-${number}.png`);
    await writeContactSheet(screenshots.slice(start, start + SHOTS_PER_SHEET), file);
    console.log(file);
  }
}

export async function takeScreenshots(args: string[]): Promise<void> {
  const { values, positionals } = parseArgs({
    args,
    allowPositionals: true,
    options: {
      size: { type: 'string', default: DEFAULT_SIZES },
      out: { type: 'string', default: path.join(CACHE_DIR, 'screenshots') },
      every: { type: 'string', default: '0' },
    },
  });
  const out = path.resolve(values.out);
  const captures = listCaptures(positionals);
  await buildContent();
  const files = await bundlePage();
  await Promise.all(
    values.size.split(',').map((size) => captureScreens(files, captures, size, out, Number(values.every))),
  );
}
