// Draws components with the game's own UI runtime, clips of figures and effects as rows of pictures, and skills as they
// are seen on the field, and prints the path of each picture. The running game is filmed by ../film/main.ts.

import fs from 'node:fs';
import path from 'node:path';
import { parseArgs } from 'node:util';
import * as esbuild from 'esbuild';
import type { Page, Route } from 'playwright-core';
import { openBrowser } from '../browser';
import { applySettings, checkOptions } from '../cliArguments';
import { buildContent } from '../content/build';
import { CACHE, ROOT } from '../content/paths';
import { ContentError } from '../content/report';
import { film } from '../film/main';
import type { Order } from './page';

const HELP = `npm run preview -- COMPONENT [page or child=value …] [COMPONENT …]    draws components: ConfirmMain c1=1
npm run preview -- FIGURE [clip=NAME]      draws clips of a figure or an effect: jidi clip=JD_baozha
npm run preview -- SKILL …                 draws skills on the field, by their numbers: 1023 9006
  --size 720x1656    of the screen, default 640x1136
  --zoom 2           larger pictures
  --out FILE         where the picture is written
npm run preview -- --film [SCREEN …]       films screens of the running game; without names all of them
  --size 640x1136,390x844@3  sizes of the screen, and pixels to the point; default three
  --every MS         films what moves when a screen opens or after its last press
  --out FOLDER       where the pictures are written`;
const HOST = 'http://preview';
const HTML = '<!doctype html><link rel="stylesheet" href="/src/page/page.css"><div id="game"></div>';
/** Opening motions are over by then. */
const MOTION_MS = 400;

function readOrders(args: string[]): Order[] {
  const orders: Order[] = [];
  for (const each of args) {
    const at = each.indexOf('=');
    if (at < 0) orders.push({ name: each, values: [] });
    else if (orders.length > 0) orders.at(-1)!.values.push([each.slice(0, at), each.slice(at + 1)]);
  }
  if (orders.length === 0)
    throw new Error('name the component to draw, for example: npm run preview -- ConfirmMain c1=1');
  return orders;
}

async function bundlePage(): Promise<string> {
  const { outputFiles } = await esbuild.build({
    entryPoints: [path.join(import.meta.dirname, 'page.ts')],
    bundle: true,
    format: 'esm',
    write: false,
    define: { LOCAL_HOST: 'true' },
  });
  return outputFiles[0].text;
}

/** Answers the page from the disk. `rest` ends when nothing has been asked for during a moment. */
async function serve(page: Page, script: string): Promise<{ rest(): Promise<void> }> {
  let last = Date.now();
  const answer = async (route: Route): Promise<void> => {
    last = Date.now();
    const name = decodeURIComponent(new URL(route.request().url()).pathname);
    if (name === '/') await route.fulfill({ body: HTML, contentType: 'text/html; charset=utf-8' });
    else if (name === '/page.js') await route.fulfill({ body: script, contentType: 'text/javascript' });
    else if (fs.existsSync(path.join(ROOT, name))) await route.fulfill({ path: path.join(ROOT, name) });
    else await route.fulfill({ status: 404 });
  };
  await page.route(`${HOST}/**`, answer);
  return {
    async rest() {
      while (Date.now() - last < MOTION_MS) await page.waitForTimeout(50);
    },
  };
}

/** A path that isn't taken yet: one component may be drawn on several pages, and all of them to one name. */
function freshName(file: string, taken: Set<string>): string {
  const { dir, name, ext } = path.parse(path.resolve(file));
  let fresh = path.join(dir, name + ext);
  for (let i = 2; taken.has(fresh); i++) fresh = path.join(dir, `${name}-${i}${ext}`);
  taken.add(fresh);
  return fresh;
}

async function main(args: string[]): Promise<void> {
  if (args.includes('--help')) {
    console.log(HELP);
    return;
  }
  if (args[0] === '--film') return film(args.slice(1));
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
  const orders = readOrders(positionals);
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
    const files = await serve(page, script);
    await page.goto(HOST);
    await page.addScriptTag({ url: '/page.js', type: 'module' });
    const taken = new Set<string>();
    for (const order of orders) {
      const drawn = await page.evaluate((each) => window.drawPreview(each), order);
      if ('error' in drawn) throw new Error(drawn.error);
      await files.rest();
      const scale = width / 640;
      const file = freshName(
        values.out ?? path.join(CACHE, 'preview', `${drawn.pkg}-${drawn.name}.png`),
        taken,
      );
      fs.mkdirSync(path.dirname(file), { recursive: true });
      if ('picture' in drawn) fs.writeFileSync(file, Buffer.from(drawn.picture.split(',')[1], 'base64'));
      else
        await page.screenshot({
          path: file,
          // The stage fades in: to its end.
          animations: 'disabled',
          clip: {
            x: 0,
            y: 0,
            width: Math.min(width, drawn.size[0] * scale),
            height: Math.min(height, drawn.size[1] * scale),
          },
        });
      console.log(file);
    }
  } finally {
    await browser.close();
  }
}

checkOptions(HELP);
main(applySettings()).catch((error) => {
  console.error(error instanceof ContentError ? `The content has faults:\n${error.message}` : error.message);
  process.exitCode = 1;
});
