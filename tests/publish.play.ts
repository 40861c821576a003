import { execFileSync } from 'node:child_process';
import fs from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import os from 'node:os';
import path from 'node:path';
import { expect, it } from 'vitest';
import { Player } from './player';

const TYPES: Record<string, string> = { '.html': 'text/html', '.js': 'text/javascript', '.css': 'text/css' };

it('what is published plays from a plain file server, which is asked for nothing that it doesn’t have', async () => {
  const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'published-'));
  const [missing, asked]: string[][] = [[], []];
  let mainTries = 0;
  const files = createServer(({ url }, response) => {
    const [name] = url!.split('?');
    const file = path.join(folder, name.replace(/^\/paw\//, '') || 'index.html');
    // The main part is lost while it is loaded ahead. The files after it come all the same.
    if (name.includes('/main-') && mainTries++ === 0) response.writeHead(503).end();
    else if (name.startsWith('/paw/') && fs.existsSync(file))
      response.setHeader('Content-Type', TYPES[path.extname(file)] ?? '').end(fs.readFileSync(file));
    else response.writeHead(404).end(void missing.push(name));
  });
  await new Promise<void>((ready) => files.listen(0, ready));
  const home = `http://localhost:${(files.address() as AddressInfo).port}/paw`;
  const player = await Player.start({
    home,
    expected: /503|main-/,
    async prepare(page, { port }) {
      page.on('request', (request) => void asked.push(request.url()));
      const args = ['--import', 'tsx', 'tools/publish.ts', `http://localhost:${port}`, '--out', folder];
      execFileSync(process.execPath, args);
    },
  });
  await player.findLobby();
  await player.press('btn_fight');
  await player.find('comp_titleCopy/txt_time');
  // Files wait in templates for their turn to be loaded ahead.
  await expect.poll(() => player.page.locator('template').count()).toBe(0);
  await player.stop();
  files.close();
  fs.rmSync(folder, { recursive: true });
  expect(missing).toEqual([]);
  expect(asked.filter((url) => url.includes('/res') && !url.startsWith(home))).toEqual([]);
});
