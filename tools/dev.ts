// npm run dev: the game with live reload of code, content and server.

import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';
import path from 'node:path';
import { createServer } from 'vite';
import { isPublic, LOCALHOST, readSettings, type Settings } from '../server/settings';
import { checkStart, writeAddressFile } from '../server/startChecks';
import { applySettingsOrExit } from './cliArguments';
import { buildContent, buildInProcess } from './content/build';
import { ROOT_DIR } from './content/paths';
import { printError } from './content/report';
import { buildScreens } from './content/screens';

/**
 * Delay of the rebuild after the last change. Vite reports deleted files, such as an editor's temporary ones, only after
 * 100 ms.
 */
const DEBOUNCE_MS = 150;
/** Files that the server has loaded: it restarts when one changes. */
const SERVER_FILES =
  /^(server|src\/(base|protocol|data|battle)|content\/(battle|loginTexts|tables|world))\/(?!.*\.test\.)/;

applySettingsOrExit();
let settings: Settings;
try {
  settings = readSettings();
  await checkStart(settings);
} catch (error) {
  console.error((error as Error).message);
  process.exit(1);
}

/** Called when the game has started. Changes that were saved before are built then. */
let finishStart!: () => void;
const startPromise = new Promise<void>((resolve) => {
  finishStart = resolve;
});
/** Resolves after the last build, so that only one runs at a time. */
let lastBuild = startPromise;
let debounceTimer: NodeJS.Timeout | undefined;
/** True if a file of the server has changed since its last start. */
let isServerOutdated = false;
function onFileChange(file: string): void {
  const name = path.relative(ROOT_DIR, file).replaceAll(path.sep, '/');
  // Rebuild after changes of code, too: the content build reads it for fonts and table types.
  if (!/^(content|server|src)\//.test(name)) return;
  isServerOutdated ||= SERVER_FILES.test(name);
  clearTimeout(debounceTimer);
  debounceTimer = setTimeout(() => {
    lastBuild = lastBuild.then(rebuild).catch(printError);
  }, DEBOUNCE_MS);
}

let server: ChildProcess | undefined;
/** URL of the game server, the proxy target. The game server chooses its port at the first start. */
const serverUrl = new URL('http://localhost');
/** Restarts the game server in a new process, which loads the current code. */
async function startServer(): Promise<void> {
  if (server?.connected) {
    server.disconnect();
    await once(server, 'exit');
  }
  server = fork('server/main.ts', {
    // Cheats are only allowed if no other host can connect.
    env: { ...process.env, PORT: serverUrl.port || '0', DEVELOPER: isPublic(settings) ? '' : '1' },
  });
  const [urlOrExitCode] = await Promise.race([once(server, 'message'), once(server, 'exit')]);
  if (typeof urlOrExitCode === 'string') serverUrl.href = urlOrExitCode;
  else console.error('The server failed to start. It restarts after the next change.');
}
/** The proxy holds requests until the game server has restarted. */
let serverReady = Promise.resolve();
/** If the server has failed, `false` replies 404. Otherwise the proxy's errors would hide the server's own one. */
const checkServer = (): Promise<false | null> => serverReady.then(() => (server?.connected ? null : false));
const proxyOptions = { target: serverUrl, bypass: checkServer };
const host = settings.host ?? LOCALHOST;
const vite = await createServer({
  appType: 'spa',
  plugins: [{ name: 'rebuild', watchChange: onFileChange }],
  server: {
    host,
    port: settings.port,
    strictPort: true,
    proxy: { '^/(res|resource|api|host)/': proxyOptions, '/websocket': { ...proxyOptions, ws: true } },
    watch: { ignored: (file) => /^(res|data|\.cache)\b/.test(path.relative(ROOT_DIR, file)) },
  },
});
await buildContent().catch(printError);
try {
  // First reserve the port: a second `npm run dev` during the build then ends here, and doesn't lock the save data.
  await vite.listen();
} catch (error) {
  console.error((error as Error).message);
  process.exit(1);
}
serverReady = startServer();
await serverReady;
const { local, network } = vite.resolvedUrls!;
const urls = [...local, ...network].map((url) => url.replace(LOCALHOST, 'localhost'));
writeAddressFile(settings, urls[0]);
console.log(urls.join('\n'));

/** Builds the changed content, restarts the server if needed, and reloads open pages. */
async function rebuild(): Promise<void> {
  const start = performance.now();
  const { changedSteps: changes, error } = await buildInProcess();
  if (error) printError(error);
  if (isServerOutdated) {
    isServerOutdated = false;
    changes.push('server');
    serverReady = startServer();
    await serverReady;
  }
  if (changes.length === 0) return;
  vite.ws.send({ type: 'full-reload' });
  console.log(`${changes.join(', ')}: ${Math.round(performance.now() - start)} ms`);
}
// Warm up the caches of icons and fonts, so that the first rebuild is fast.
await buildScreens().catch(() => {});
finishStart();
