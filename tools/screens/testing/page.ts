// A page without a browser: the client starts as in a browser, with the files of `res/` and a server in the same
// process. Time passes only in `runFrames`.

import { EventEmitter } from 'node:events';
import fs from 'node:fs';
import { vi } from 'vitest';
import { Accounts } from '../../../server/accounts';
import { Connection } from '../../../server/net/connection';
import type { Platform } from '../../../server/platform';
import { confirmOrder } from '../../../server/rules';
import type { TestGame } from '../../../server/testing/game';
import { createPlatformRoutes } from '../../../server/web/platformRoutes';
import { WebRoutes } from '../../../server/web/routes';
import { EnterFrameDispatcher } from '../../../src/base/enterFrameDispatcher';
import { type Frame, readFrame } from '../../../src/base/socketFrames';
import { LayerManager } from '../../../src/framework/panels/layerManager';
import { getVersionUrlInfo } from '../../../src/framework/utils/urlVersion';
import type { PlatformSdk } from '../../../src/login/environment/environment';
import type { Host } from '../../../src/projectCore/starter/environment';

const ORIGIN = 'http://game.example';
const CLIENT_ADDRESS = '10.0.0.1';
const LATENCY_MS = 10;
const FRAME_MS = 32;
/** Values of `WebSocket.readyState`. */
const WebSocketState = { CONNECTING: 0, OPEN: 1, CLOSED: 3 };

/** An element of the dialogs that the page shows in front of the game. */
class PageElement {
  readonly style = {};
  readonly classList = { contains: (name: string) => this.className.split(' ').includes(name) };
  className = '';
  textContent = '';
  value = '';
  onclick = (): void => {};
  private _parent: PageElement | null = null;
  private _children: PageElement[] = [];
  private readonly _listeners = new Map<string, () => void>();

  constructor(private readonly _tag: string) {}
  append(...children: PageElement[]): void {
    for (const child of children) child._parent = this;
    this._children.push(...children);
  }
  replaceChildren(...children: PageElement[]): void {
    this._children = [];
    this.append(...children);
  }
  remove(): void {
    const siblings = this._parent?._children;
    siblings?.splice(siblings.indexOf(this), 1);
  }
  click(): void {
    this.onclick();
  }
  addEventListener(type: string, listener: () => void): void {
    this._listeners.set(type, listener);
  }
  fire(type: string): void {
    this._listeners.get(type)?.();
  }
  getContext(): null {
    return null;
  }
  /** Supports selectors of the form `tag.class[value=…]`. */
  querySelectorAll(selector: string): PageElement[] {
    const [, tag, className, value] = /^(\w*)(?:\.([\w-]+))?(?:\[value=(\w+)\])?$/.exec(selector) ?? [];
    if (!tag && !className) return [];
    return this._children.flatMap((child) => {
      const isMatch =
        (!tag || child._tag === tag) &&
        (!className || child.classList.contains(className)) &&
        (!value || child.value === value);
      return [...(isMatch ? [child] : []), ...child.querySelectorAll(selector)];
    });
  }
  querySelector(selector: string): PageElement | null {
    return this.querySelectorAll(selector)[0] ?? null;
  }
  get text(): string {
    return [this.textContent, ...this._children.map(({ text }) => text)].filter(Boolean).join(' | ');
  }
}

/** WebSocket of the page. The other end is a connection of the server in the same process. */
class PageSocket {
  readyState: number = WebSocketState.CONNECTING;
  onopen = (): void => {};
  onclose = (): void => {};
  onmessage = (_message: { data: ArrayBuffer }): void => {};
  private readonly _serverSide = Object.assign(new EventEmitter(), {
    OPEN: WebSocketState.OPEN,
    readyState: WebSocketState.OPEN as number,
    bufferedAmount: 0,
    isPaused: false,
    ping: () => this._serverSide.emit('pong'),
    pause() {},
    resume() {},
    send: (data: Uint8Array) => {
      const copy = new Uint8Array(data);
      setTimeout(() => this.onmessage({ data: copy.buffer }), LATENCY_MS);
    },
    close: () => this.close(),
    terminate: () => this.close(),
  });

  constructor(private readonly _onFrame: (frame: Frame) => void) {}
  /** Passes the other end to the server. Without this call, the socket never opens. */
  connect(acceptConnection: (serverSide: object) => void): void {
    acceptConnection(this._serverSide);
    setTimeout(() => {
      this.readyState = WebSocketState.OPEN;
      this.onopen();
    }, LATENCY_MS);
  }
  send(data: Uint8Array): void {
    this._onFrame(readFrame(data));
    const copy = Buffer.from(data);
    setTimeout(() => this._serverSide.emit('message', copy, true), LATENCY_MS);
  }
  close(): void {
    if (this.readyState === WebSocketState.CLOSED) return;
    this.readyState = WebSocketState.CLOSED;
    this._serverSide.readyState = WebSocketState.CLOSED;
    setTimeout(() => {
      this._serverSide.emit('close');
      this.onclose();
    }, LATENCY_MS);
  }
}

/** Creates a response without a real stream, whose timing would depend on the load of the machine. */
function createResponse(data: Buffer | null) {
  const chunks = data ? [new Uint8Array(data)] : [];
  const read = async () => ({ done: chunks.length === 0, value: chunks.shift() });
  return {
    ok: data !== null,
    status: data ? 200 : 404,
    text: async () => String(data),
    body: { getReader: () => ({ read }) },
  };
}

/**
 * Returns the content of a file, or null if it doesn't exist. `path` can contain a version, as in "res/12~config.data".
 * Only paths in "resource/" are relative to "res/".
 */
function readFile(path: string): Buffer | null {
  const file = path.startsWith('resource/') ? `res/${path}` : getVersionUrlInfo(path).url;
  return fs.existsSync(file) ? fs.readFileSync(file) : null;
}

export interface PageEvents {
  onRequest(path: string, body: string): void;
  onFile(path: string, exists: boolean): void;
  onFrame(frame: Frame): void;
  onSocket(url: string): void;
}

/** A publishing platform that embeds the page of the game. Without `server`, the page simulates it. */
export interface PagePlatform {
  server?: Platform;
  sdk: PlatformSdk;
  /** Query string of the page. */
  search: string;
  variables: Partial<Host>;
  /** Content of additional files by path. */
  files: Record<string, object>;
}

/**
 * Defines the globals of a browser, and connects them to `game`. Without a platform, the page offers guest accounts.
 */
export function openPage({ game }: TestGame, events: PageEvents, platform?: PagePlatform) {
  if (platform?.server) game.settings.platform = platform.server;
  const accounts = new Accounts(Buffer.alloc(32, 1));
  const web = new WebRoutes(accounts, game, game.settings);
  const host = createPlatformRoutes(accounts, game.settings, (id, amount) => confirmOrder(game, id, amount));
  const body = new PageElement('body');
  const storage = new Map<string, string>();
  /** Cookies of the server, as in the request header. */
  let cookies = '';
  const setCookie = (cookie: string): void => {
    cookies = cookie.split('; ')[0];
  };

  let isOnline = true;
  let dataDelayMs = 0;
  /** Executes a request to the game ("api/…") or to its platform ("host/…"). */
  async function respond(path: string, text: string): Promise<object | null> {
    const [, folder, route] = /^(api|host)\/(.*)/.exec(path) ?? [];
    if (folder === 'api') return web.handle(route, text, CLIENT_ADDRESS, null);
    return host[route]?.(text, cookies, setCookie);
  }
  async function fetch(url: string, { method, body }: RequestInit = {}) {
    const path = url.replace(/^https?:\/\/[^/]*\//, '').split('?')[0];
    const isOtherHost = url.includes('://') && !url.startsWith(ORIGIN);
    const loggedUrl = isOtherHost ? url : path;
    if (method === 'POST') {
      if (!isOnline) throw new TypeError('offline');
      events.onRequest(loggedUrl, String(body));
      const reply = await respond(path, String(body));
      return createResponse(Buffer.from(JSON.stringify(reply)));
    }
    // Files are cached, so they load offline, too.
    const platformFile = platform?.files[path];
    const data = platformFile ? Buffer.from(JSON.stringify(platformFile)) : readFile(path);
    events.onFile(loggedUrl, data !== null);
    if (dataDelayMs > 0 && path.endsWith('.data'))
      await new Promise((resolve) => setTimeout(resolve, dataDelayMs));
    return createResponse(data);
  }

  const sockets: PageSocket[] = [];
  class GameSocket extends PageSocket {
    constructor(url: string) {
      super((frame) => events.onFrame(frame));
      events.onSocket(url);
      sockets.push(this);
      if (isOnline)
        this.connect((serverSide) => new Connection(serverSide as never, game, web, CLIENT_ADDRESS));
    }
  }

  const storageApi = {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => void storage.set(key, value),
  };
  /** Index of the current entry in the history of the page. */
  let historyIndex = 0;
  const backListeners: ((event: { state: number }) => void)[] = [];
  const globals = {
    SIMULATES_PLATFORM: !platform?.server,
    QZN_SDK: platform?.sdk,
    game_js_vars: platform?.variables,
    window: globalThis,
    location: {
      protocol: 'http:',
      host: new URL(ORIGIN).host,
      origin: ORIGIN,
      href: `${ORIGIN}/`,
      search: platform?.search ?? '',
    },
    history: { state: null, pushState: () => historyIndex++ },
    document: {
      body,
      hidden: false,
      activeElement: null,
      fonts: { add() {} },
      createElement: (tag: string) => new PageElement(tag),
      getElementById: () => body,
      querySelector: (selector: string) => body.querySelector(selector),
      querySelectorAll: (selector: string) => body.querySelectorAll(selector),
      addEventListener() {},
    },
    addEventListener(type: string, listener: (typeof backListeners)[0]) {
      if (type === 'popstate') backListeners.push(listener);
    },
    requestAnimationFrame: (callback: () => void) => setTimeout(callback, FRAME_MS),
    localStorage: storageApi,
    sessionStorage: storageApi,
    FontFace: class {
      load = async () => this;
    },
    reloadPage() {},
    createImageBitmap: async () => ({ width: 2048, height: 2048 }),
    WebSocket: GameSocket,
    fetch,
  };
  for (const [name, value] of Object.entries(globals)) vi.stubGlobal(name, value);

  // The dispatcher was created before the test replaced the clock.
  EnterFrameDispatcher.instance.tick(performance.now());
  const { stage } = LayerManager.instance;
  const canvas = new PageElement('canvas');
  Object.assign(stage, { width: 640, height: 1136, canvas });
  vi.spyOn(stage, 'start').mockResolvedValue();
  vi.spyOn(stage, 'upload').mockReturnValue();
  return {
    accounts,
    storage,
    canvas,
    /** The front dialog of the page, or null. */
    get dialog(): PageElement | null {
      return body.querySelectorAll('.page-dialog').at(-1) ?? null;
    },
    async runFrames(count: number): Promise<void> {
      for (let i = 0; i < count; i++) {
        await vi.advanceTimersByTimeAsync(FRAME_MS);
        stage.onFrame(performance.now());
      }
    },
    pressBack(): void {
      historyIndex--;
      for (const listener of backListeners) listener({ state: historyIndex });
    },
    resize(width: number, height: number): void {
      Object.assign(stage, { width, height });
      stage.fire('resize');
    },
    loseConnection(): void {
      for (const socket of sockets) socket.close();
    },
    /** While the page is offline, new connections don't open. */
    setOnline(isOn: boolean): void {
      isOnline = isOn;
    },
    /** Delays the tables and battle files, the largest data of the start. */
    delayData(ms: number): void {
      dataDelayMs = ms;
    },
  };
}
