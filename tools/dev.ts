// The game with live reload: a changed source of code or content is on the screen a moment later.

import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import fs from 'node:fs';
import path from 'node:path';
import { createServer } from 'vite';
import { isPublic, LOCALHOST, readSettings, type Settings } from '../server/settings';
import { checkStart, writeAddressFile } from '../server/startChecks';
import { applySettingsOrExit } from './cliArguments';
import { buildContent, buildInProcess } from './content/build';
import { ROOT } from './content/paths';
import { ContentError } from './content/report';
import { buildScreens } from './content/screens';

const DEBOUNCE_MS = 40;
/** What the server runs. */
const SERVER_FILES = /^(server|src\/(base|protocol|data|battle)|content\/words)\/(?!.*\.test\.)/;

const printError = (error: unknown): string[] => {
  console.error(error instanceof ContentError ? error.message : error);
  return [];
};

applySettingsOrExit();
let settings: Settings;
try {
  settings = readSettings();
  await checkStart(settings);
} catch (error) {
  console.error((error as Error).message);
  process.exit(1);
}
await buildContent().catch(printError);

let server: ChildProcess | undefined;
/** Where the game's server listens, from its first start on. The server of the page passes requests on to it. */
const address = new URL('http://localhost');
/** Starts the game's server anew: a process of its own, with the rules as they are now. */
async function startServer(): Promise<void> {
  if (server?.connected) {
    server.disconnect();
    await once(server, 'exit');
  }
  server = fork('server/main.ts', {
    // Strangers may look at an open game, but not cheat.
    env: { ...process.env, PORT: address.port || '0', DEVELOPER: isPublic(settings) ? '' : '1' },
    stdio: ['ignore', 'pipe', 'inherit', 'ipc'],
  });
  const [said] = await Promise.race([once(server.stdout!, 'data'), once(server, 'exit')]);
  if (said instanceof Buffer) [address.href] = said.toString().split('\n');
  else console.error('The server begins anew after the next change.');
}
await startServer();
/** Requests wait for this while the game's server starts anew. */
let ready = Promise.resolve();
const proxyOptions = { target: address, bypass: () => ready.then(() => null) };
const host = settings.host ?? LOCALHOST;
const vite = await createServer({
  appType: 'spa',
  server: {
    host,
    port: settings.port,
    strictPort: true,
    proxy: { '^/(res|resource|api|host)/': proxyOptions, '/websocket': { ...proxyOptions, ws: true } },
    watch: { ignored: (file) => /^(res|data|\.cache)\b/.test(path.relative(ROOT, file)) },
  },
});
await vite.listen();
const { local, network } = vite.resolvedUrls!;
const addresses = [...local, ...network].map((each) => each.replace(LOCALHOST, 'localhost'));
writeAddressFile(settings, addresses[0]);
console.log(addresses.join('\n'));

let timer: NodeJS.Timeout | undefined;
// Reads icons and fonts ahead, so that the first change needn't wait for them.
let building: Promise<unknown> = buildScreens().catch(() => {});
let isServerOutdated = false;
const rebuild = async (): Promise<void> => {
  const start = performance.now();
  const built = await buildInProcess().catch(printError);
  if (isServerOutdated) {
    isServerOutdated = false;
    built.push('server');
    ready = startServer();
    await ready;
  }
  if (built.length === 0) return;
  vite.ws.send({ type: 'full-reload' });
  console.log(`${built.join(', ')}: ${Math.round(performance.now() - start)} ms`);
};
// Some content reads code too: the letters of the first screens, the columns of tables.
for (const folder of ['content', 'server', 'src']) {
  fs.watch(folder, { recursive: true }, (_event, name) => {
    isServerOutdated ||= SERVER_FILES.test(`${folder}/${String(name).replaceAll(path.sep, '/')}`);
    clearTimeout(timer);
    timer = setTimeout(() => {
      building = building.then(rebuild);
    }, DEBOUNCE_MS);
  });
}
