// The browser that tests and previews run in.

import { spawnSync } from 'node:child_process';
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { type Browser, chromium } from 'playwright-core';

const EXECUTABLES = [
  // Without a window it takes a tenth less of the processor.
  'chromium-headless-shell',
  'chrome-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
  'microsoft-edge',
];
/** Where Windows and macOS keep them, below the folders for programs of all users and of one. */
const INSTALL_PATHS = [
  'Google/Chrome/Application/chrome.exe',
  'Chromium/Application/chrome.exe',
  'Microsoft/Edge/Application/msedge.exe',
  ...['Google Chrome', 'Chromium', 'Microsoft Edge'].map((name) => `${name}.app/Contents/MacOS/${name}`),
];

function find(): string | null {
  const { CHROMIUM, PATH = '', LOCALAPPDATA = '' } = process.env;
  if (CHROMIUM) return fs.existsSync(CHROMIUM) ? CHROMIUM : null;
  const shared = ['/Applications', 'C:/Program Files', 'C:/Program Files (x86)'];
  const programs = [...shared, LOCALAPPDATA, path.join(os.homedir(), 'Applications')];
  return (
    [
      ...PATH.split(path.delimiter).flatMap((folder) => EXECUTABLES.map((name) => path.join(folder, name))),
      ...programs.flatMap((folder) => INSTALL_PATHS.map((name) => path.join(folder, name))),
      '/snap/bin/chromium',
    ].find((file) => fs.existsSync(file)) ?? null
  );
}

/** Path of a browser; installs Debian's where that is allowed, else says in one sentence what to do. */
export function findBrowser(): string {
  const found = find();
  if (found) return found;
  const mayInstall = process.platform === 'linux' && process.getuid?.() === 0 && !process.env.CHROMIUM;
  if (mayInstall && spawnSync('apt-get', ['--version']).status === 0) {
    console.log('installing chromium …');
    // Where it fails, the sentence below says what to do.
    const apt = (...words: string[]) =>
      spawnSync('apt-get', words, { env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } });
    apt('update');
    for (const name of ['chromium-headless-shell', 'chromium']) {
      apt('install', '-y', '--no-install-recommends', name);
      const installed = find();
      if (installed) return installed;
    }
  }
  throw new Error('Install Chromium or Google Chrome, or set CHROMIUM to the path of one.');
}

/** Of two such lists only the last one counts: this one holds what Playwright turns off for tests, too. */
const DISABLED_FEATURES = [
  'AimEnabled',
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsFirstBalancedModeAutoEnable',
  'HttpsUpgrades',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PaintHolding',
  'PreconnectToSearch',
  'TcpPortRandomizationWin',
  // Lists below the address bar, which nobody sees: each window takes two seconds of the processor for them.
  'WebUIOmniboxAimPopup',
  'WebUIOmniboxPopup',
];
const BROWSER_FLAGS = [
  `--disable-features=${DISABLED_FEATURES}`,
  '--disable-quic',
  '--no-first-run',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--use-gl=angle',
  '--use-angle=swiftshader',
  '--enable-unsafe-swiftshader',
  '--ignore-gpu-blocklist',
  // Without a graphics card this is one detour less.
  '--disable-gpu-compositing',
];

/** Threads that compile and clean up cost more than they bring where several pages share the processor. */
const ONE_THREAD = '--js-flags=--single-threaded';

/** All that comes before it is done. Whoever wants to look says so to the page, by "isDrawing". */
function drawOnDemand(): void {
  for (const { prototype } of [WebGLRenderingContext, WebGL2RenderingContext])
    for (const name of ['clear', 'drawArrays', 'drawElements'] as const) {
      const draw: (this: unknown, ...how: number[]) => void = prototype[name];
      prototype[name] = function (...how: number[]) {
        if ('isDrawing' in globalThis) draw.apply(this, how);
      };
    }
}

/** A busy machine may need much longer than a quiet one. */
const TIMEOUT_MS = 180_000;

/** Without a graphics card drawing is most of the work: tests spare it where nobody looks. */
export async function openBrowser(draws = true): Promise<Browser> {
  const args = draws ? BROWSER_FLAGS : [...BROWSER_FLAGS, ONE_THREAD];
  const browser = await chromium.launch({ executablePath: findBrowser(), args });
  browser.on('context', (context) => {
    context.setDefaultTimeout(TIMEOUT_MS);
    if (!draws) void context.addInitScript(drawOnDemand);
  });
  return browser;
}
