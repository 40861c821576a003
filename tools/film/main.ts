// Films the screens of the running game in their telling states, and lays the pictures on contact sheets. With --every
// it films what moves when a screen opens, or after its last press: a row of moments, so many ms apart.

import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { parseArgs } from 'node:util';
import type { Browser, Page } from 'playwright-core';
import { build, type Rolldown } from 'vite';
import { type GameServer, startServer } from '../../server/server';
import { moduleTable } from '../../src/game/framework/moduleTable';
import { openBrowser } from '../browser';
import { buildContent } from '../content/build';
import { CACHE, ROOT, UNOPENED_DIR } from '../content/paths';
import { list } from '../content/trace';
import { clickObject, findObject, pause } from '../pointer';
import { createPlayer, type PlayerName } from './players';
import { scenesOf, unopenedNames } from './scenes';
import { type Shot, writeSheet } from './sheet';

const SIZES = '640x1136,390x844,1280x800';
const FRAME_MS = 60;
const PICTURES_PER_SHEET = 8;
/** Pictures of one motion, all on one sheet. */
const MOMENTS = 32;
/** Offers follow each other when the lobby opens. */
const POPUPS_AT_START = 3;
const ACCOUNT_KEY = 'host_account_';

interface Take {
  name: string;
  module: string;
  index: number;
  player: PlayerName;
  press: string[];
  ms: number;
}

function takesOf(wanted: string[]): Take[] {
  const known: string[] = [...moduleTable.map(({ name }) => name), ...unopenedNames];
  const unknown = wanted.find((name) => !known.includes(name));
  if (unknown) throw new Error(`no module "${unknown}"; there is ${known.join(', ')}`);
  return (wanted.length > 0 ? wanted : known).flatMap((module) =>
    scenesOf(module).map(({ name = '', player = 'late', press = [], ms = 0 }, index) => ({
      name: [module, player === 'late' ? '' : player, name].filter(Boolean).join(' '),
      module,
      index,
      player,
      press,
      ms,
    })),
  );
}

type Files = Map<string, string | Uint8Array>;
/** The page from its sources, with the film's own part beside it. */
export async function bundle(): Promise<Files> {
  const built = (await build({
    root: ROOT,
    logLevel: 'warn',
    build: {
      write: false,
      minify: false,
      rolldownOptions: {
        input: { index: path.join(ROOT, 'index.html'), film: path.join(import.meta.dirname, 'page.ts') },
        output: { entryFileNames: 'js/[name].js' },
      },
    },
  })) as Rolldown.RolldownOutput;
  const unopened = list(path.join(ROOT, UNOPENED_DIR), /\.\w+$/).map((name) => `${UNOPENED_DIR}/${name}`);
  return new Map<string, string | Uint8Array>([
    ...built.output.map(
      (file) => [`/${file.fileName}`, file.type === 'chunk' ? file.code : file.source] as const,
    ),
    ...unopened.map((name) => [`/${name}`, fs.readFileSync(path.join(ROOT, name))] as const),
  ]);
}

const MIME_TYPES: Record<string, string> = {
  html: 'text/html',
  js: 'text/javascript',
  css: 'text/css',
  json: 'application/json',
  png: 'image/png',
  webp: 'image/webp',
  bin: 'application/octet-stream',
};

export function serve(files: Files, dataDir: string): Promise<GameServer> {
  return startServer({ port: 0, dataDir, developer: true }, (request, response) => {
    const name = request.url!.split('?')[0].replace(/\/$/, '/index.html');
    const file = files.get(name);
    // Browsers also ask for a page's icon.
    if (file === undefined) response.writeHead(name === '/favicon.ico' ? 204 : 404).end();
    else response.writeHead(200, { 'Content-Type': MIME_TYPES[name.split('.').at(-1)!] }).end(file);
  });
}

async function press(page: Page, name: string): Promise<void> {
  if (name.startsWith('text=')) await page.click(name);
  else await clickObject(page, await findObject(page, name));
  await page.evaluate(() => window.film?.rest());
}

export async function enter(
  browser: Browser,
  server: GameServer,
  player: PlayerName,
  size: string,
): Promise<Page> {
  const [width, height, deviceScaleFactor = 1] = size.split(/[x@]/).map(Number);
  const page = await browser.newPage({ viewport: { width, height }, deviceScaleFactor });
  const account = await createPlayer(server, player);
  await page.addInitScript(
    ([key, value, ms]) => {
      localStorage.setItem(key, value);
      // Without a graphics card every frame is dear, and a picture needs only few.
      const ask = window.requestAnimationFrame.bind(window);
      window.requestAnimationFrame = (draw) => window.setTimeout(() => ask(draw), ms);
    },
    [ACCOUNT_KEY, account, FRAME_MS] as const,
  );
  page.on('pageerror', (error) => console.error(`${player}: ${error.message}`));
  page.on('console', (message) => {
    if (message.type() === 'error')
      console.error(`${player}: ${message.text().split('\n')[0]} ${message.location().url}`);
  });
  await page.goto(`http://localhost:${server.port}/?test=1&ads=short&privacy=off`);
  await press(page, 'btn_startGame');
  await findObject(page, 'comp_bottom');
  await page.addScriptTag({ url: '/js/film.js', type: 'module' });
  await page.waitForFunction(() => 'film' in window);
  for (let i = 0; i < POPUPS_AT_START; i++) {
    await page.evaluate(() => window.film.rest());
    await page.evaluate(() => window.film.clear());
  }
  return page;
}

async function takeScreenshot(
  page: Page,
  { name, module, index, press: names, ms }: Take,
  folder: string,
): Promise<void> {
  try {
    const texts = await page.evaluate(([module, index]) => window.film.show(module, index), [
      module,
      index,
    ] as const);
    for (const text of texts) console.error(`${name}: ${text}`);
    for (const each of names) await press(page, each);
    await pause(page, ms);
  } catch (error) {
    console.error(`${name}: ${(error as Error).message.split('\n')[0]}`);
  }
  await page.screenshot({ path: path.join(folder, `${name}.png`) });
}

/** What is pressed last, or the opening itself, starts the motion. */
async function shootMoments(
  page: Page,
  { name, module, index, press: names }: Take,
  every: number,
  folder: string,
): Promise<Shot[]> {
  const open = () =>
    page.evaluate(([module, index]) => window.film.open(module, index), [module, index] as const);
  await page.evaluate(() => window.film.clear());
  const last = names.at(-1);
  if (last) {
    await open();
    await page.evaluate(() => window.film.rest());
    for (const each of names.slice(0, -1)) await press(page, each);
  }
  const button = last && (await findObject(page, last));
  await page.evaluate(() => window.film.pauseClock());
  if (button) await clickObject(page, button);
  else await open();
  const shots: Shot[] = [];
  for (let i = 1; i <= MOMENTS; i++) {
    await page.evaluate((ms) => window.film.step(ms), every);
    const shot = { name: `${name} ${i * every}`, file: path.join(folder, `${name} ${i * every}.png`) };
    await page.screenshot({ path: shot.file });
    shots.push(shot);
  }
  await page.evaluate(() => window.film.resumeClock());
  return shots;
}

/** Films one size of screen in a browser of its own: all pages of one browser are drawn one after the other. */
async function filmSize(
  files: Files,
  takes: Take[],
  size: string,
  out: string,
  every: number,
): Promise<void> {
  const folder = path.join(out, size);
  fs.mkdirSync(folder, { recursive: true });
  const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'film-'));
  const server = await serve(files, dataDir);
  const browser = await openBrowser();
  try {
    const players = new Set(takes.map(({ player }) => player));
    await Promise.all(
      [...players].map(async (player) => {
        const page = await enter(browser, server, player, size);
        for (const take of takes) {
          if (take.player !== player) continue;
          if (every === 0) await takeScreenshot(page, take, folder);
          else {
            const file = path.join(out, `${size}-${take.name}.png`);
            await writeSheet(await shootMoments(page, take, every, folder), file, MOMENTS / 4);
            console.log(file);
          }
        }
        // Not closed: that would halt the pages beside it.
        await page.goto(`http://localhost:${server.port}/res/icon.png`);
      }),
    );
  } finally {
    await browser.close();
    await server.close();
    fs.rmSync(dataDir, { recursive: true, force: true });
  }
  if (every > 0) return;
  const shots = takes.map(({ name }): Shot => ({ name, file: path.join(folder, `${name}.png`) }));
  for (let from = 0; from < shots.length; from += PICTURES_PER_SHEET) {
    const number = String(from / PICTURES_PER_SHEET + 1).padStart(2, '0');
    const file = path.join(out, `${size}-${number}.png`);
    await writeSheet(shots.slice(from, from + PICTURES_PER_SHEET), file);
    console.log(file);
  }
}

export async function film(args: string[]): Promise<void> {
  const { values, positionals } = parseArgs({
    args,
    allowPositionals: true,
    options: {
      size: { type: 'string', default: SIZES },
      out: { type: 'string', default: path.join(CACHE, 'film') },
      every: { type: 'string', default: '0' },
    },
  });
  const out = path.resolve(values.out);
  const takes = takesOf(positionals);
  await buildContent();
  const files = await bundle();
  await Promise.all(
    values.size.split(',').map((size) => filmSize(files, takes, size, out, Number(values.every))),
  );
}
