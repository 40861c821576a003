// Finds, installs and starts the browser for tests and previews.

import { spawnSync } from 'node:child_process';
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { type Browser, chromium } from 'playwright-core';

const EXECUTABLE_NAMES = [
  // The headless shell needs 10 % less CPU time than the full browser.
  'chromium-headless-shell',
  'chrome-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
  'microsoft-edge',
];
/** Paths on Windows and macOS, relative to the program folders of the system and the user. */
const INSTALL_PATHS = [
  'Google/Chrome/Application/chrome.exe',
  'Chromium/Application/chrome.exe',
  'Microsoft/Edge/Application/msedge.exe',
  ...['Google Chrome', 'Chromium', 'Microsoft Edge'].map((name) => `${name}.app/Contents/MacOS/${name}`),
];

/** Returns the path of a browser, or null. CHROMIUM replaces the search. */
function findInstalledBrowser(): string | null {
  const { CHROMIUM, PATH = '', LOCALAPPDATA = '' } = process.env;
  if (CHROMIUM) return fs.existsSync(CHROMIUM) ? CHROMIUM : null;
  const systemFolders = ['/Applications', 'C:/Program Files', 'C:/Program Files (x86)'];
  const programFolders = [...systemFolders, LOCALAPPDATA, path.join(os.homedir(), 'Applications')];
  const candidates = [
    ...PATH.split(path.delimiter).flatMap((folder) =>
      EXECUTABLE_NAMES.map((name) => path.join(folder, name)),
    ),
    ...programFolders.flatMap((folder) => INSTALL_PATHS.map((name) => path.join(folder, name))),
    '/snap/bin/chromium',
  ];
  return candidates.find((file) => fs.existsSync(file)) ?? null;
}

/** Returns the path of a browser. Installs one as root on Debian. Throws if there is none. */
export function findOrInstallBrowser(): string {
  const installedBrowser = findInstalledBrowser();
  if (installedBrowser) return installedBrowser;
  const mayInstall = process.platform === 'linux' && process.getuid?.() === 0 && !process.env.CHROMIUM;
  if (mayInstall && spawnSync('apt-get', ['--version']).status === 0) {
    console.log('installing chromium …');
    // Ignore failures here: the error below tells the user what to do.
    const aptGet = (...args: string[]) =>
      spawnSync('apt-get', args, { env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } });
    aptGet('update');
    for (const name of ['chromium-headless-shell', 'chromium']) {
      aptGet('install', '-y', '--no-install-recommends', name);
      const browserPath = findInstalledBrowser();
      if (browserPath) return browserPath;
    }
  }
  throw new Error('No browser found. Install Chromium or Google Chrome, or set CHROMIUM to its path.');
}

/** Includes the features that Playwright disables, because this flag replaces Playwright's. */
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
  // Suggestions of the address bar cost two seconds of CPU time per window.
  'WebUIOmniboxAimPopup',
  'WebUIOmniboxPopup',
];
const BROWSER_FLAGS = [
  `--disable-features=${DISABLED_FEATURES.join()}`,
  '--disable-quic',
  '--no-first-run',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-sync',
  '--use-gl=angle',
  '--use-angle=swiftshader',
  '--enable-unsafe-swiftshader',
  '--ignore-gpu-blocklist',
  // Faster with software rendering.
  '--disable-gpu-compositing',
];

/** Disables compiler and GC threads, which cost more than they gain if several pages share the CPU. */
const SINGLE_THREAD_FLAG = '--js-flags=--single-threaded';

/**
 * Skips the draw calls and texture uploads of the page, until a test sets the global `isDrawing` to take a screenshot. It
 * must then reset the WebGL context, so that the game uploads its textures again. Images aren't decoded until
 * `isDrawing` is set.
 */
function drawOnDemand(): void {
  const names = ['clear', 'drawArrays', 'drawElements', 'texImage2D', 'texSubImage2D'] as const;
  for (const { prototype } of [WebGLRenderingContext, WebGL2RenderingContext])
    for (const name of names) {
      const draw = prototype[name] as (this: unknown, ...args: unknown[]) => void;
      prototype[name] = function (...args: unknown[]) {
        if ('isDrawing' in globalThis) draw.apply(this, args);
      };
    }
  Object.assign(globalThis, {
    // Unlike bitmaps, image elements are decoded when they are drawn.
    async createImageBitmap(data: Blob) {
      const image = new Image();
      const loaded = new Promise((resolve, reject) => {
        image.onload = resolve;
        image.onerror = () => reject(new Error('The image could not be decoded.'));
      });
      image.src = URL.createObjectURL(data);
      await loaded.finally(() => URL.revokeObjectURL(image.src));
      return image;
    },
  });
}

/** Long enough for a busy machine. */
const TIMEOUT_MS = 180_000;

/** Starts the browser. Without `shouldDraw`, pages skip rendering and compression, to save most of the CPU time. */
export async function openBrowser(shouldDraw = true): Promise<Browser> {
  const args = shouldDraw ? BROWSER_FLAGS : [...BROWSER_FLAGS, SINGLE_THREAD_FLAG];
  const executablePath = findOrInstallBrowser();
  const browser = await chromium.launch({ executablePath, args, timeout: TIMEOUT_MS });
  browser.on('context', (context) => {
    context.setDefaultTimeout(TIMEOUT_MS);
    if (shouldDraw) return;
    void context.addInitScript(drawOnDemand);
    // Compressing files for a single visitor takes longer than sending them uncompressed.
    void context.setExtraHTTPHeaders({ 'Accept-Encoding': 'identity' });
  });
  return browser;
}
