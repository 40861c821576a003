// Starts the client as in a browser, from the page's entry point, and logs what it loads, sends and shows.

import { afterAll, vi } from 'vitest';
import { Clock } from '../../../server/clock';
import { setQuiet } from '../../../server/log';
import { protocol } from '../../../server/net/requestHandler';
import { createTestGame } from '../../../server/testing/game';
import { click, visibleObjectsIn } from '../../../server/testing/screens';
import { ByteReader } from '../../../src/base/bytes';
import { RandomUtil } from '../../../src/base/randomUtil';
import { type Frame, FrameKind } from '../../../src/base/socketFrames';
import { FeatureId } from '../../../src/data/features';
import { UIComponent } from '../../../src/engine/ui/uiComponent';
import type { UIObject } from '../../../src/engine/ui/uiObject';
import { FloatTipsManager } from '../../../src/framework/panels/floatTips';
import { LayerManager } from '../../../src/framework/panels/layerManager';
import { PanelManager } from '../../../src/framework/panels/panelManager';
import { MusicConst } from '../../../src/framework/sounds/musicConst';
import { ImagePathUtils } from '../../../src/game/utils/imagePathUtils';
import type { PlatformSdk } from '../../../src/login/environment/environment';
import { readRequest } from '../../../src/protocol/codec/readRequest';
import type { Message } from '../../../src/protocol/fieldTypes';
import { openPage, type PageEvents, type PagePlatform } from './page';
import { describeScreen, findComponents } from './screenText';

export const START = Date.parse('2026-12-23T02:00Z');
/** The first file that the game loads in the background, after the lobby has opened. */
const FIRST_BACKGROUND_FILE = 'res/ui/screens.bin';
const KEEP_ALIVE_LINES = ['sends alive', 'sends serverAlive'];
const ERROR_LOG = 'client/log/error.do';

/** Replaces names and tokens of accounts, because they are random, and order IDs, because they contain the time. */
const hideRandomParts = (text: string): string =>
  text.replace(/guest-[^\W_]+/g, 'GUEST').replace(/(?<="token":"|"orderId":)\w+/g, '…');
function describeWebRequest(route: string, body: string): string {
  // The stack traces of errors change with the code.
  if (route.endsWith(ERROR_LOG)) {
    const target = route.includes('://') ? ` to ${route}` : '';
    return `reports ${JSON.parse(JSON.parse(body).content).title}${target}`;
  }
  return `${route} ${hideRandomParts(body)}`;
}
const messagesById = new Map(
  Object.entries<Message>(protocol).map(([name, message]) => [message.id, { name, ...message }]),
);
function describeFrame({ kind, id, body, channel }: Frame): string {
  if (kind === FrameKind.HTTP) return describeWebRequest(id, String(Buffer.from(body)));
  const message = messagesById.get(id);
  if (!message) return id;
  const request = readRequest(message.request ?? [], new ByteReader(body));
  return `${message.name} ${JSON.stringify(request)}${channel ? ` on channel ${channel}` : ''}`;
}

const getOpenScreens = (): UIObject[] => findComponents(LayerManager.instance.stage);
/** Returns the front object that `isWanted` accepts. `label` describes it in the error if there is none. */
export function getFrontObject(label: string, isWanted: (object: UIObject) => boolean): UIObject {
  const screens = getOpenScreens();
  const object = screens.flatMap((screen) => visibleObjectsIn(screen)).findLast(isWanted);
  if (object) return object;
  const names = screens.map((screen) => screen.constructor.name).join(', ');
  throw new Error(`"${label}" isn't visible. Open screens: ${names || 'none'}`);
}
export const getObject = (name: string): UIObject => getFrontObject(name, (object) => object.name === name);

/** Returns the position and size of a screen on the stage, and the names of its running transitions. */
function describeBounds(screen: UIObject): string {
  const { x, y } = screen.localToGlobal(0, 0);
  const end = screen.localToGlobal(screen.width, screen.height);
  const transitions = screen instanceof UIComponent ? screen.transitions : [];
  const running = transitions.filter(({ playing }) => playing).map(({ name }) => `plays ${name}`);
  const position = `${Math.round(x)},${Math.round(y)}`;
  const size = `${Math.round(end.x - x)}x${Math.round(end.y - y)}`;
  return [`${position} ${size}`, ...running].join(', ');
}

/** Callbacks that a platform can provide. They are logged with their arguments. */
const HOST_CALLBACKS = [
  'funcLoginBootInit',
  'funcBeforeNetSet',
  'funcSuperLogin',
  'funcLoginBootEnd',
  'funcMainBootInit',
  'funcTryShowNotice',
  'funcBeforeUserCharge',
  'funcUserChargeSucc',
] as const;

/** Lets time pass only in `runFrames`, and makes random numbers repeatable. */
function replaceTimeAndChance(): void {
  vi.useFakeTimers({
    now: START,
    toFake: [
      'setTimeout',
      'clearTimeout',
      'setInterval',
      'clearInterval',
      'setImmediate',
      'clearImmediate',
      'Date',
      'performance',
    ],
  });
  Clock.move(START - Clock.now());
  const random = new RandomUtil(
    /* multiplier */ 16807,
    /* increment */ 0,
    /* modulus */ 2147483647,
    /* seed */ 1,
  );
  vi.spyOn(Math, 'random').mockImplementation(() => random.nextFloat());
}

/** Logs sounds, and messages that float over the screens. */
function logFeedback(log: string[]): void {
  const tips = FloatTipsManager.instance;
  for (const name of ['addFloatTips', 'addCustomTips'] as const)
    vi.spyOn(tips, name).mockImplementation((text: unknown) => void log.push(`says ${text}`));
  vi.spyOn(MusicConst, 'playSound').mockImplementation((file) => {
    const line = `plays ${file}`;
    // Every button plays the same sound.
    if (!log.includes(line)) log.push(line);
    return null;
  });
}

/** Logs requests, and the files that are loaded until the lobby has opened. */
function createPageEvents(log: string[]): PageEvents {
  let isInBackground = false;
  return {
    onRequest: (route, body) => log.push(`posts ${describeWebRequest(route, body)}`),
    onFrame(frame) {
      const line = `sends ${describeFrame(frame)}`;
      // The number of keep-alive messages changes with the duration of the steps.
      if (!KEEP_ALIVE_LINES.includes(line) || !log.includes(line)) log.push(line);
    },
    onFile(file, exists) {
      isInBackground ||= file === FIRST_BACKGROUND_FILE;
      if (!isInBackground || !exists) log.push(`${exists ? 'loads' : 'misses'} ${file}`);
    },
    onSocket: (url) => log.push(`connects to ${url}`),
  };
}

/** Adds the API of a publishing platform, which logs its calls. */
function createLoggedPlatform(platform: Omit<PagePlatform, 'sdk'>, log: string[]): PagePlatform {
  const createLogger =
    (name: string) =>
    (...values: unknown[]): void =>
      void log.push(`${name} ${hideRandomParts(JSON.stringify(values).slice(1, -1))}`.trimEnd());
  const logChatCheck = createLogger('checkChat');
  const sdk: PlatformSdk = {
    config: createLogger('config'),
    reportServer: createLogger('reportServer'),
    reportUserInfo: createLogger('reportUserInfo'),
    firstClick: createLogger('firstClick'),
    gamePay: createLogger('gamePay'),
    checkChat(message, callback) {
      logChatCheck(message);
      const isForbidden = String(message.content).includes('微信');
      callback({ code: isForbidden ? 0 : 1 });
    },
  };
  const callbacks = Object.fromEntries(HOST_CALLBACKS.map((name) => [name, createLogger(name)]));
  return { ...platform, sdk, variables: { ...callbacks, ...platform.variables } };
}

/**
 * Creates a page that logs what it does, and its server, which closes after the tests. Call it at the top level, and `open`
 * after the browser's storage was prepared.
 */
export function createLoggedPage(platform?: Omit<PagePlatform, 'sdk'>) {
  setQuiet(true);
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  replaceTimeAndChance();
  const log: string[] = [];
  logFeedback(log);
  const game = createTestGame();
  afterAll(() => game.close());
  const page = openPage(game, createPageEvents(log), platform && createLoggedPlatform(platform, log));
  let mainEntry: unknown;
  Object.defineProperty(globalThis, 'MainEntry', {
    configurable: true,
    get: () => mainEntry,
    set(value) {
      mainEntry = value;
      log.push('loads the main code');
    },
  });

  let lastLines: string[] = [];
  let lastOpacities = '';
  let lastBounds = new Map<UIObject, string>();
  let lastStored = new Map<string, string>();
  /** Logs which screens and masks were closed, opened, moved or resized since the last call. */
  function logBounds(): void {
    // Smaller components are the labels of units in a battle, which move all the time.
    const screens = getOpenScreens().filter(({ width }) => width > 100);
    const bounds = new Map(screens.map((screen) => [screen, describeBounds(screen)]));
    for (const screen of lastBounds.keys())
      if (!bounds.has(screen)) log.push(`hides ${screen.constructor.name}`);
    for (const [screen, text] of bounds)
      if (lastBounds.get(screen) !== text) log.push(`shows ${screen.constructor.name} at ${text}`);
    lastBounds = bounds;
    const opacities = PanelManager.instance.panels
      .flatMap(({ backdrop }) => (backdrop ? backdrop.alpha : []))
      .join(', ');
    if (opacities !== lastOpacities) log.push(`opacity of the backdrops: ${opacities || 'none'}`);
    lastOpacities = opacities;
  }

  /** Logs what the page has stored in the browser since the last call. */
  function logStoredValues(): void {
    for (const [key, value] of page.storage)
      if (lastStored.get(key) !== value) log.push(hideRandomParts(`stores ${key}: ${value}`));
    lastStored = new Map(page.storage);
  }

  /** Logs an action and its effects: requests, messages, and lines that weren't visible before. */
  async function step(name: string, act: () => unknown, frames = 30): Promise<void> {
    log.push('', `# ${name}`);
    await act();
    await page.runFrames(frames);
    logStoredValues();
    logBounds();
    const screenLines = getOpenScreens().flatMap(describeScreen);
    const lines = [...screenLines, `dialog: ${page.dialog?.text ?? 'none'}`];
    log.push(...lines.filter((line) => !lastLines.includes(line)));
    lastLines = lines;
  }
  /** Logs what the client reports to the publishing platform. Without one, the page has its own SDK. */
  function watchPlatform(): void {
    if (platform?.server) return;
    const sdk = QZN_SDK as PlatformSdk;
    for (const name of ['reportServer', 'reportUserInfo', 'firstClick'] as const)
      vi.spyOn(sdk, name).mockImplementation(
        (record?: object) => void log.push(`${name} ${JSON.stringify(record)}`),
      );
  }
  return {
    game,
    page,
    log,
    step,
    open: (): Promise<void> => step('opens the page', () => import('../../../src/main').then(watchPlatform)),
    tap: (name: string, frames?: number): Promise<void> =>
      step(`taps ${name}`, () => click(getObject(name)), frames),
    /** Opens the pack for the first payment from the lobby. */
    tapOffer: (): Promise<void> =>
      step('taps the offer', () =>
        click(getFrontObject('offer', ({ icon }) => icon === ImagePathUtils.getFunIcon(FeatureId.FirstPay))),
      ),
    /** Taps a button of the page's own dialog. */
    answer: (text: string): Promise<void> =>
      step(`answers ${text}`, () => {
        const buttons = page.dialog?.querySelectorAll('button') ?? [];
        const button = buttons.find(({ textContent }) => textContent === text);
        if (!button)
          throw new Error(`No button "${text}" in the page's dialog: ${page.dialog?.text ?? 'none'}`);
        button.click();
      }),
  };
}
