// Plays the built game in a real browser on a server of its own: presses are true pointer events.

import fs from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import os from 'node:os';
import path from 'node:path';
import type { Browser, Page } from 'playwright-core';
import { expect, TestRunner } from 'vitest';
import type { TransactionContext } from '../server/net/requestContext';
import { type GameServer, startServer } from '../server/server';
import { readSettings } from '../server/settings';
import { StaticFiles } from '../server/web/files';
import type { Cell } from '../src/base/ids';
import type { StageObject, TestHandle } from '../src/login/environment/testHandle';
import { openBrowser } from '../tools/browser';
import {
  clickObject,
  findClickPoint,
  findObject,
  getVisibleObjects,
  MAX_ATTEMPTS,
  pause,
} from '../tools/pointer';

const LONG_PRESS_MS = 800;
/** What a browser says of requests that find no server. */
const LOST = /net::ERR_|network error/i;
/** The game's word that the result of a battle is late. On a slow machine that is no fault. */
const SLOW_MACHINE = /服务器战斗结算等待\d+毫秒无响应/;
/** Offers that greet the player come this soon after the lobby. */
const GREETING_MS = 400;
const PICTURES = path.resolve('.cache/plays');

/** A phone whose screen has just as many pixels as the game has units. */
const PHONE = { width: 320, height: 568 };
/** Half as wide and high. Its pixels are small, too: larger ones are drawn with smoothing, which takes most of the time. */
const SMALL = { width: 160, height: 284 };
const isPhone = (width: number): boolean => width < 600;

interface PlayerOptions {
  /** Names his pictures. Tests that run side by side must say it: there nobody knows which of them asks. */
  name?: string;
  width?: number;
  height?: number;
  /** Further parameters of the page's address. */
  query?: string;
  /** The server lets in only pages of this version. */
  version?: string;
  /** Where the page lies when it isn't the server's own. */
  home?: string;
  /** Called before the page opens. */
  prepare?: (page: Page, server: GameServer) => Promise<void>;
  /** Whether the browser gets the page from before an update; "pictures" if the update has changed nothing else. */
  isOld?: () => Age;
  /** What the page may report. */
  expected?: RegExp;
  /** For tests about drawing: every frame is drawn, in fewer pixels, not only what is kept as a picture. */
  draws?: boolean;
}

declare const gameTest: TestHandle;

/** All tests of a process share it, and it ends with the process. Each has a window of its own, which knows nothing of the others. */
let browser: Promise<Browser> | undefined;
const sharedBrowser = (): Promise<Browser> =>
  (browser ??= openBrowser(false).then((opened) =>
    opened.once('disconnected', () => {
      browser = undefined;
    }),
  ));

/** Every frame is drawn, but there are fewer of them: without a graphics card they keep five cores busy. */
const FRAME_MS = 100;
function drawSlowly(ms: number): void {
  const next = requestAnimationFrame;
  Object.assign(globalThis, {
    isDrawing: true,
    requestAnimationFrame: (draw: FrameRequestCallback) => setTimeout(() => next(draw), ms),
  });
}

/** The version of the built page. */
export const { version: TODAY } = readSettings({});

type Age = boolean | 'pictures';

/** Hands out the page as most web spaces do: browsers keep it for ten minutes. */
function handOut(isOld: () => Age) {
  const built = new StaticFiles([['/', path.resolve('dist')]]);
  return (request: IncomingMessage, response: ServerResponse): void => {
    if (!/^\/(\?|$)/.test(request.url!)) {
      void built.serve(request, response);
      return;
    }
    const page = fs.readFileSync('dist/index.html', 'utf8');
    response.writeHead(200, { 'Content-Type': 'text/html', 'Cache-Control': 'max-age=600' });
    const age = isOld();
    const changed = age === 'pictures' ? /(?<="buildVersion":")\w+/ : TODAY!;
    response.end(age ? page.replace(changed, 'yesterday') : page);
  };
}

export class Player {
  /** Errors of the page and of its console. */
  readonly errors: string[] = [];
  /** Whether the server has been away: connections were lost then. */
  private _cut = false;

  private constructor(
    readonly page: Page,
    public server: GameServer,
    private readonly _page: ReturnType<typeof handOut> | undefined,
    private readonly _name: string,
  ) {}

  static async start({
    name = expect.getState().currentTestName ?? 'play',
    query = '',
    home,
    version,
    isOld,
    prepare,
    expected,
    draws = false,
    ...size
  }: PlayerOptions = {}): Promise<Player> {
    const dataDir = fs.mkdtempSync(path.join(os.tmpdir(), 'play-'));
    const developer = !home;
    const handler = isOld && handOut(isOld);
    const server = await startServer(
      { port: 0, dataDir, page: home && new URL(home).origin, developer, version },
      handler,
    );
    const browser = await sharedBrowser();
    const viewport = { ...(draws ? SMALL : PHONE), ...size };
    const page = await browser.newPage({
      viewport,
      deviceScaleFactor: isPhone(viewport.width) ? 2 : 1,
    });
    // Packing files for a single visitor takes longer than sending them.
    await page.setExtraHTTPHeaders({ 'Accept-Encoding': 'identity' });
    const player = new Player(page, server, handler, name);
    page.on('pageerror', (error) => player.errors.push(error.stack ?? error.message));
    page.on('console', (message) => {
      const text = message.text();
      const isExpected = SLOW_MACHINE.test(text) || expected?.test(text) || (player._cut && LOST.test(text));
      if (message.type() === 'error' && !isExpected) player.errors.push(text);
    });
    if (draws) await page.addInitScript(drawSlowly, FRAME_MS);
    await prepare?.(page, server);
    await page.goto(`${home ?? `http://localhost:${server.port}`}/?test=1&${query}`);
    return player;
  }

  tree(): Promise<StageObject[]> {
    return getVisibleObjects(this.page);
  }

  /** Waits by the page's own clock, which is late when the machine has much to do. */
  pause(ms: number): Promise<void> {
    return pause(this.page, ms);
  }

  /** Waits until the object is there, has come in and rests at its place. */
  find(name: string): Promise<StageObject> {
    return findObject(this.page, name).catch((error) => {
      throw new Error(`${error.message}\n${this.errors.join('\n')}`);
    });
  }
  /** Presses an object in its middle, or at another share of its width. */
  async press(name: string, across?: number): Promise<void> {
    await clickObject(this.page, await this.find(name), across);
  }
  pressAt(seen: StageObject, across?: number): Promise<void> {
    return clickObject(this.page, seen, across);
  }
  /** Drags an object to another one, after a long press. */
  async drag(name: string, to: string): Promise<void> {
    const { mouse } = this.page;
    await mouse.move(...(await findClickPoint(this.page, await this.find(name))));
    await mouse.down();
    await this.page.waitForTimeout(LONG_PRESS_MS);
    await mouse.move(...(await findClickPoint(this.page, await this.find(to))), { steps: 8 });
    await mouse.up();
  }

  /** Lets the server change what it has stored for the only player. */
  change(work: (context: TransactionContext) => void): void {
    this.server.game.runForPlayer(this.server.game.onlineUids[0], 'play', work);
  }
  /** What the server has stored for the only player. */
  data<T>(cell: Cell<T>) {
    const { game } = this.server;
    return game.player(game.onlineUids[0])!.get(cell);
  }

  /** Waits until something else than the title is on the screen; answers its outermost objects. */
  async findLobby(): Promise<string[]> {
    for (let looks = 0; looks < MAX_ATTEMPTS; looks++) {
      const paths = await this.tree().then(
        (all) => all.map((object) => object.path),
        () => [],
      );
      const busy = paths.some((path) =>
        /(^|\/)(sp_bar|txt_zoneName|btn_confirm|LoadingPanelSkin)$/.test(path),
      );
      if (paths.length > 0 && !busy) {
        await this.pause(GREETING_MS);
        return paths.filter((path) => !path.includes('/'));
      }
      await this.page.waitForTimeout(100);
    }
    throw new Error(`the lobby did not open\n${this.errors.join('\n')}`);
  }

  /** Everything that was stored is there again; connections are lost. */
  async restartServer(whileAway: () => Promise<unknown> = async () => {}, version?: string): Promise<void> {
    this._cut = true;
    const { port, game } = this.server;
    await this.server.close();
    await whileAway();
    this.server = await startServer({ ...game.settings, port, version }, this._page);
  }

  /** For tests that are about errors. */
  takeErrors(): string {
    return this.errors.splice(0).join('\n');
  }

  /** Keeps what is on the screen in `.cache/plays`, by his name or the test's. From then on the page draws. */
  async keepPicture(name = 'end'): Promise<void> {
    const file = `${this._name}-${name}`.replace(/[^\p{L}\d]+/gu, '-');
    await this.page.evaluate(() => {
      Object.assign(globalThis, { isDrawing: true });
      if ('gameTest' in globalThis) gameTest.draw();
    });
    await this.page.screenshot({ path: path.join(PICTURES, `${file}.png`) });
  }

  /** Fails the test when the page has reported an error. */
  async stop(): Promise<void> {
    const isRed = this.errors.length > 0 || TestRunner.getCurrentTest()?.result?.state === 'fail';
    if (isRed) await this.keepPicture().catch(() => {});
    await this.page.close();
    await this.server.close();
    fs.rmSync(this.server.game.settings.dataDir, { recursive: true, force: true });
    if (this.errors.length > 0) throw new Error(`the page reported:\n${this.errors.join('\n')}`);
  }
}
