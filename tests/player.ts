// Runs the built game in a real browser, with a separate server for each test. Clicks are real pointer events.

import fs from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import os from 'node:os';
import path from 'node:path';
import type { Browser, Page } from 'playwright-core';
import { expect, TestRunner } from 'vitest';
import type { TransactionContext } from '../server/net/requestContext';
import { type RunningServer, startServer } from '../server/server';
import { readSettings } from '../server/settings';
import { StaticFiles } from '../server/web/files';
import type { StoredValue } from '../src/base/ids';
import type { StageObject, TestApi } from '../src/login/environment/testApi';
import { openBrowser } from '../tools/browser';
import {
  clickObject,
  findClickPoint,
  findObject,
  getVisibleObjects,
  MAX_ATTEMPTS,
  sleep,
} from '../tools/pointer';

const LONG_PRESS_MS = 800;
/** Console errors of requests while the server is stopped. */
const NETWORK_ERROR = /net::ERR_|network error/i;
/** Warning that the server verifies a battle slowly. Ignored, because test machines are busy. */
const LATE_BATTLE_RESULT = /服务器战斗结算等待\d+毫秒无响应/;
/** Pages of the lobby, in the order of the menu buttons. */
export const LOBBY_PAGES = [
  'ShopMain',
  'HeroRootMain',
  'RoleRootMain',
  'ChallengeMain',
  'CastleMain',
  'AdventureMain',
] as const;
/** Delay until the lobby has opened its dialogs with offers. */
const OFFERS_DELAY_MS = 400;
const SCREENSHOT_DIR = path.resolve('.cache/plays');

/** Has as many device pixels as the stage has units, because the pixel ratio is 2. */
const PHONE = { width: 320, height: 568 };
/** For tests that render: a quarter of the pixels. The ratio stays 2, because a lower one adds slow antialiasing. */
const SMALL_PHONE = { width: 160, height: 284 };
const isPhoneWidth = (width: number): boolean => width < 600;

interface PlayerOptions {
  /** Prefix of screenshot files, by default the title of the test. Required in concurrent tests, which have no current one. */
  name?: string;
  width?: number;
  height?: number;
  /** Additional query parameters of the page. */
  query?: string;
  /** Rules version that the server requires of clients. By default it accepts all. */
  version?: string;
  /** URL of the page, if another server hosts it. */
  clientUrl?: string;
  /** Called before the page is loaded. */
  prepare?: (page: Page, server: RunningServer) => Promise<void>;
  /** Called for each request of the page. True serves the page of an older version. */
  isOutdated?: () => Outdated;
  /** Console errors that don't fail the test. */
  expectedErrors?: RegExp;
  /** Renders every frame, at a low resolution. By default only screenshots are rendered, to save CPU time. */
  rendersFrames?: boolean;
}

declare const gameTest: TestApi;

/** Shared by all tests of a process. Each test has a separate browser context, without the others' cookies and cache. */
let sharedBrowser: Promise<Browser> | undefined;
async function openSharedBrowser(): Promise<Browser> {
  const browser = await openBrowser(false);
  // The next test opens another one.
  browser.once('disconnected', () => {
    sharedBrowser = undefined;
  });
  return browser;
}

/** Delay between frames. At the full rate, tests that render would keep five cores busy. */
const FRAME_DELAY_MS = 100;
function limitFrameRate(ms: number): void {
  const requestFrame = requestAnimationFrame;
  globalThis.requestAnimationFrame = (callback) => Number(setTimeout(() => requestFrame(callback), ms));
}

/** Renders all frames from now on, in a page that has skipped them so far. See `openBrowser`. */
async function startDrawing(): Promise<void> {
  const canvas = document.querySelector<HTMLCanvasElement>('.stage canvas');
  if ('isDrawing' in globalThis || !canvas) return;
  Object.assign(globalThis, { isDrawing: true });
  // The game uploads its textures again after the context was lost.
  const extension = canvas.getContext('webgl')!.getExtension('WEBGL_lose_context');
  // Null while the context is already lost.
  if (!extension) return;
  const restored = new Promise((resolve) =>
    canvas.addEventListener('webglcontextrestored', resolve, { once: true }),
  );
  // The context can't be restored before all listeners know that it is lost.
  canvas.addEventListener('webglcontextlost', () => setTimeout(() => extension.restoreContext()), {
    once: true,
  });
  extension.loseContext();
  await restored;
  gameTest.draw();
}

/** Rules version of the built page. */
export const { version: RULES_VERSION } = readSettings({});

/** 'images': the page is outdated only in its image files, so the game may continue until a battle is over. */
type Outdated = boolean | 'images';

const PLATFORM_SCRIPT = '/platform/sdk.js';

/**
 * Serves the page like most static hosts, which let browsers cache it for ten minutes. The page also runs a script of
 * another host, like on publishing platforms. Browsers don't let the page fetch it.
 */
function servePage(isOutdated: () => Outdated) {
  const builtFiles = new StaticFiles([['/', path.resolve('dist')]]);
  return (request: IncomingMessage, response: ServerResponse): void => {
    if (request.url === PLATFORM_SCRIPT) {
      response.removeHeader('Access-Control-Allow-Origin');
      response.end();
      return;
    }
    if (!/^\/(\?|$)/.test(request.url!)) {
      void builtFiles.serve(request, response);
      return;
    }
    const platformUrl = `http://127.0.0.1:${request.socket.localPort}${PLATFORM_SCRIPT}`;
    const page = fs
      .readFileSync('dist/index.html', 'utf8')
      .replace('<body>', `$&<script src="${platformUrl}"></script>`);
    response.writeHead(200, { 'Content-Type': 'text/html', 'Cache-Control': 'max-age=600' });
    const outdated = isOutdated();
    const versionPattern = outdated === 'images' ? /(?<="buildVersion":")\w+/ : RULES_VERSION!;
    response.end(outdated ? page.replace(versionPattern, 'yesterday') : page);
  };
}

export class Player {
  /** Uncaught errors and console errors of the page. */
  readonly errors: string[] = [];
  /** True after the first restart of the server. Network errors are ignored from then on. */
  private _wasServerStopped = false;

  private constructor(
    readonly page: Page,
    public server: RunningServer,
    private readonly _pageHandler: ReturnType<typeof servePage> | undefined,
    private readonly _name: string,
  ) {}

  static async start({
    name = expect.getState().currentTestName ?? 'play',
    query = '',
    clientUrl,
    version,
    isOutdated,
    prepare,
    expectedErrors,
    rendersFrames = false,
    ...size
  }: PlayerOptions = {}): Promise<Player> {
    const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'play-'));
    const isDeveloperMode = !clientUrl;
    const handler = isOutdated && servePage(isOutdated);
    const server = await startServer(
      {
        port: 0,
        dataDir,
        pageOrigin: clientUrl && new URL(clientUrl).origin,
        isDeveloperMode,
        version,
      },
      handler,
    );
    sharedBrowser ??= openSharedBrowser();
    const browser = await sharedBrowser;
    const viewport = { ...(rendersFrames ? SMALL_PHONE : PHONE), ...size };
    const page = await browser.newPage({
      viewport,
      deviceScaleFactor: isPhoneWidth(viewport.width) ? 2 : 1,
    });
    const player = new Player(page, server, handler, name);
    player.recordErrors(expectedErrors);
    await page.addInitScript(limitFrameRate, FRAME_DELAY_MS);
    if (rendersFrames) await page.addInitScript(() => Object.assign(globalThis, { isDrawing: true }));
    await prepare?.(page, server);
    await page.goto(`${clientUrl ?? `http://localhost:${server.port}`}/?test=1&${query}`);
    return player;
  }

  private recordErrors(expectedErrors: RegExp | undefined): void {
    this.page.on('pageerror', (error) => this.errors.push(error.stack ?? error.message));
    this.page.on('console', (message) => {
      const text = message.text();
      const isExpected =
        LATE_BATTLE_RESULT.test(text) ||
        expectedErrors?.test(text) ||
        (this._wasServerStopped && NETWORK_ERROR.test(text));
      if (message.type() === 'error' && !isExpected) this.errors.push(text);
    });
  }

  /** Returns all visible objects of the stage, from back to front. */
  listObjects(): Promise<StageObject[]> {
    return getVisibleObjects(this.page);
  }

  /** Waits on the page's clock, which slows down with the page on a busy machine. */
  pause(ms: number): Promise<void> {
    return sleep(this.page, ms);
  }

  /** Waits until the object is visible and has stopped moving. `name` is the end of its path. */
  find(name: string): Promise<StageObject> {
    return findObject(this.page, name).catch((error) => {
      throw new Error(`${error.message}\n${this.errors.join('\n')}`);
    });
  }
  /** Waits for an object and clicks its centre. `fraction` shifts x: 0 is the left edge, 1 the right one. */
  async click(name: string, fraction?: number): Promise<void> {
    await clickObject(this.page, await this.find(name), fraction);
  }
  clickObject(object: StageObject, fraction?: number): Promise<void> {
    return clickObject(this.page, object, fraction);
  }
  /** Clicks the menu button of a page. All buttons are in one object. */
  async openLobbyPage(page: (typeof LOBBY_PAGES)[number]): Promise<void> {
    await this.click('group_menu', (LOBBY_PAGES.indexOf(page) + 0.5) / LOBBY_PAGES.length);
  }
  /** Drags an object to another one, after a long press. */
  async drag(name: string, targetName: string): Promise<void> {
    const { mouse } = this.page;
    await mouse.move(...(await findClickPoint(this.page, await this.find(name))));
    await mouse.down();
    await this.pause(LONG_PRESS_MS);
    await mouse.move(...(await findClickPoint(this.page, await this.find(targetName))), { steps: 8 });
    await mouse.up();
  }

  /** Changes the player's data on the server, in a transaction. */
  changeData(change: (context: TransactionContext) => void): void {
    this.server.game.runForPlayer(this.server.game.onlineUids[0], 'play', change);
  }
  /** Returns a value of the player's data on the server. */
  getData<T>(storedValue: StoredValue<T>) {
    const { game } = this.server;
    return game.player(game.onlineUids[0])!.get(storedValue);
  }

  /** Waits until the lobby, or a resumed battle, has loaded. Returns the names of the open screens. */
  async waitForLobby(): Promise<string[]> {
    for (let attempt = 0; attempt < MAX_ATTEMPTS; attempt++) {
      const visiblePaths = await this.listObjects().then(
        (objects) => objects.map((object) => object.path),
        () => [],
      );
      const isLoading = visiblePaths.some((path) =>
        /(^|\/)(LoginInterfacePanelSkin|LoadingPanelSkin|btn_confirm)$/.test(path),
      );
      if (visiblePaths.length > 0 && !isLoading) {
        await this.pause(OFFERS_DELAY_MS);
        return visiblePaths.filter((path) => !path.includes('/'));
      }
      await this.page.waitForTimeout(300);
    }
    throw new Error(`the lobby did not open\n${this.errors.join('\n')}`);
  }

  /** Restarts the server with the same data and port. All connections are closed. */
  async restartServer({
    whileStopped,
    version,
  }: {
    whileStopped?: () => Promise<unknown>;
    version?: string;
  } = {}): Promise<void> {
    this._wasServerStopped = true;
    const { port, game } = this.server;
    await this.server.close();
    await whileStopped?.();
    this.server = await startServer({ ...game.settings, port, version }, this._pageHandler);
  }

  /** Returns and clears the errors, so that they don't fail the test. */
  takeErrors(): string {
    return this.errors.splice(0).join('\n');
  }

  /** Saves a screenshot in `.cache/plays`, and returns it. From then on, the page renders every frame. */
  async saveScreenshot(name = 'end'): Promise<Buffer> {
    const file = `${this._name}-${name}`.replace(/[^\p{L}\d]+/gu, '-');
    await this.page.evaluate(startDrawing);
    return this.page.screenshot({ path: path.join(SCREENSHOT_DIR, `${file}.png`) });
  }

  /** Closes the page and the server. Throws if the page has reported an error. */
  async stop(): Promise<void> {
    const hasFailed = this.errors.length > 0 || TestRunner.getCurrentTest()?.result?.state === 'fail';
    if (hasFailed) await this.saveScreenshot().catch(() => {});
    await this.page.close();
    await this.server.close();
    fs.rmSync(this.server.game.settings.dataDir, { recursive: true, force: true });
    if (this.errors.length > 0) throw new Error(`the page reported:\n${this.errors.join('\n')}`);
  }
}
