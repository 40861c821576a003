import { execFile } from 'node:child_process';
import fs from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import os from 'node:os';
import path from 'node:path';
import { promisify } from 'node:util';
import { expect, it } from 'vitest';
import { Player } from './player';

const CONTENT_TYPES: Record<string, string> = {
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.css': 'text/css',
};
/** Time to load the game, also on a busy machine. */
const START_TIMEOUT_MS = 60_000;

it('the page preloads the same files in the same order as before', async () => {
  const head = fs.readFileSync('dist/index.html', 'utf8').split('</head>')[0];
  const batches = head.split(/(?=<template)/).map((batch) => {
    const links = (batch.match(/<(template|link rel="preload")[^>]*>/g) ?? [])
      // The bundler names the other scripts.
      .filter((link) => !link.includes('as="script"') || /\/(main|deferredModules)-/.test(link))
      .map((link) => link.replace(/-[\w-]{8}(?=\.js)/, '').replace(/\b\w{6}~|(?<=\?v=)\w+/, ''));
    // Within a batch, the order depends on the sizes of the files.
    return links.sort().join('\n');
  });
  await expect(`${batches.join('\n\n')}\n`).toMatchFileSnapshot(path.resolve('tests/preloads.txt'));
});

it('the published client runs from a static file server without requesting missing files', async () => {
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'published-'));
  const missingFiles: string[] = [];
  const requestedUrls: string[] = [];
  let mainRequestCount = 0;
  const fileServer = createServer(({ url }, response) => {
    const [name] = url!.split('?');
    const file = path.join(folder, name.replace(/^\/paw\//, '') || 'index.html');
    if (name.includes('/main-')) mainRequestCount++;
    // Preloading the main script fails once. The files after it must still load.
    if (name.includes('/main-') && mainRequestCount === 1) response.writeHead(503).end();
    else if (name.startsWith('/paw/') && fs.existsSync(file))
      response
        .setHeader('Content-Type', CONTENT_TYPES[path.extname(file)] ?? '')
        .setHeader('Access-Control-Allow-Origin', '*')
        .end(fs.readFileSync(file));
    else {
      missingFiles.push(name);
      response.writeHead(404).end();
    }
  });
  await new Promise<void>((resolve) => fileServer.listen(0, resolve));
  const clientUrl = `http://localhost:${(fileServer.address() as AddressInfo).port}/paw`;
  // The same server, but browsers treat it as another one.
  const cdnUrl = clientUrl.replace('localhost', '127.0.0.1');
  const publish = (port: number, ...options: string[]) =>
    promisify(execFile)(process.execPath, [
      ...['--import', 'tsx', 'tools/publish.ts', `http://localhost:${port}`, '--out', folder],
      ...options,
    ]);
  const findAssetsOutside = (url: string): string[] =>
    requestedUrls.filter((requested) => requested.includes('/res') && !requested.startsWith(url));
  const player = await Player.start({
    clientUrl,
    expectedErrors: /503|main-/,
    async prepare(page, { port }) {
      page.on('request', (request) => void requestedUrls.push(request.url()));
      await publish(port);
    },
  });
  // Some versions of Chromium don't request the script again. Then the page reloads, and shows the title screen.
  const countButtons = async (name: RegExp): Promise<number> =>
    (await player.listObjects()).filter(({ path }) => name.test(path)).length;
  await expect.poll(() => countButtons(/btn_(fight|startGame)$/), { timeout: START_TIMEOUT_MS }).toBe(1);
  if ((await countButtons(/btn_startGame$/)) > 0) await player.click('btn_startGame');
  await player.waitForLobby();
  await player.click('btn_fight');
  await player.find('comp_titleCopy/txt_time');
  // Files that are queued for preloading are listed in `template` elements.
  await expect.poll(() => player.page.locator('template').count()).toBe(0);
  expect(findAssetsOutside(clientUrl)).toEqual([]);

  // Safari deletes what the page has stored after a week without a visit. The server's cookie restores the account.
  const { game } = player.server;
  const { account } = game.player(game.onlineUids[0])!;
  const pageUrl = player.page.url();
  await player.page.evaluate(() => localStorage.clear());
  // Publishing empties the folder, from which the open page would still download files in the background.
  await player.page.goto('about:blank');
  // The next visit loads the assets from a CDN.
  await publish(player.server.port, '--cdn', cdnUrl);
  requestedUrls.length = 0;
  await player.page.goto(pageUrl);
  await player.find('btn_startGame');
  expect(await player.page.evaluate(() => localStorage.host_account_)).toContain(account);
  await player.stop();
  fileServer.close();
  fs.rmSync(folder, { recursive: true });
  expect(missingFiles).toEqual([]);
  expect(findAssetsOutside(cdnUrl)).toEqual([]);
});
