// Starts the client as in a browser, from the page's entry point to the lobby. screens/start.txt lists what it loads,
// sends and shows. After an intended change: npx vitest run tools/film/start.test.ts -u, and review the difference.

import path from 'node:path';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { Clock } from '../../server/clock';
import { setQuiet } from '../../server/log';
import { protocol } from '../../server/net/rules';
import { createTestGame } from '../../server/testing/game';
import { click, visibleObjectsIn } from '../../server/testing/screens';
import { WebRoutes } from '../../server/web/routes';
import { ByteReader } from '../../src/base/bytes';
import { RandomUtil } from '../../src/base/randomUtil';
import { type Frame, FrameKind } from '../../src/base/wire';
import type { Node } from '../../src/engine/display/node';
import { UIInput } from '../../src/engine/ui/uiInput';
import { UIObject } from '../../src/engine/ui/uiObject';
import { FloatTipsManager } from '../../src/framework/panels/floatTips';
import { LayerManager } from '../../src/framework/panels/layerManager';
import type { PlatformKit } from '../../src/login/environment/environment';
import { readRequest } from '../../src/protocol/codec/readRequest';
import type { Message } from '../../src/protocol/fieldTypes';
import { playerSetups } from './players';
import { openPage } from './testing/page';
import { describeScreen } from './testing/screenText';

const START = Date.parse('2026-12-23T02:00Z');
/** The first file that the game loads in the background, after the lobby has opened. */
const FIRST_BACKGROUND_FILE = 'res/ui/screens.bin';
const KEEP_ALIVE_LINES = ['sends alive', 'sends serverAlive'];
const ERROR_LOG = 'client/log/error.do';

/** Private member of `WebRoutes`. */
interface ZoneChooser {
  chooseZone(id: unknown): { zoneStatus: number } | undefined;
}

let game: ReturnType<typeof createTestGame>;
let page: ReturnType<typeof openPage>;
let uid: number;
const log: string[] = [];

function describeWebRequest(route: string, body: string): string {
  // The stack traces of errors change with the code.
  if (route === ERROR_LOG) return `reports ${JSON.parse(JSON.parse(body).content).title}`;
  return `${route} ${body.replace(/guest-\w+/, 'GUEST').replace(/(?<="(token|sign)":")\w+/, '…')}`;
}
const messagesById = new Map(
  Object.entries<Message>(protocol).map(([name, message]) => [message.id, { name, ...message }]),
);
function describeFrame({ kind, id, body, channel }: Frame): string {
  const message = messagesById.get(id);
  if (kind === FrameKind.WEB) return describeWebRequest(id, String(Buffer.from(body)));
  if (!message) return id;
  const request = readRequest(message.request ?? [], new ByteReader(body));
  return `${message.name} ${JSON.stringify(request)}${channel ? ` on channel ${channel}` : ''}`;
}

beforeAll(() => {
  setQuiet(true);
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
  const random = new RandomUtil(16807, 0, 2147483647, 1);
  vi.spyOn(Math, 'random').mockImplementation(() => random.nextFloat());
  const tips = FloatTipsManager.instance;
  for (const name of ['addFloatTips', 'addCustomTips'] as const)
    vi.spyOn(tips, name).mockImplementation((text: unknown) => void log.push(`says ${text}`));
  game = createTestGame();
  let isInBackground = false;
  page = openPage(game, {
    onRequest: (route, body) => log.push(`posts ${describeWebRequest(route, body)}`),
    onFrame(frame) {
      const line = `sends ${describeFrame(frame)}`;
      // Their number changes with the duration of the steps.
      if (!KEEP_ALIVE_LINES.includes(line) || !log.includes(line)) log.push(line);
    },
    onFile(file, exists) {
      isInBackground ||= file === FIRST_BACKGROUND_FILE;
      if (!isInBackground || !exists) log.push(`${exists ? 'loads' : 'misses'} ${file}`);
    },
  });
  const account = page.accounts.createGuest();
  page.storage.set('host_account_', JSON.stringify(account));
  uid = game.game.store.createPlayer(account.username, 1, '山风', START);
  game.game.runForPlayer(uid, 'test', playerSetups.middle);
});
afterAll(() => {
  game.close();
  setQuiet(false);
});

/** Returns the outermost components of the stage, from back to front. */
function findComponents(node: Node): UIObject[] {
  if (!node.visible) return [];
  return node.owner instanceof UIObject ? [node.owner] : node.children.flatMap(findComponents);
}
const getComponents = (): UIObject[] => findComponents(LayerManager.instance.stage);
const findObject = (isWanted: (object: UIObject) => boolean): UIObject =>
  getComponents()
    .flatMap((component) => [...visibleObjectsIn(component)])
    .findLast(isWanted)!;

let lastLines: string[] = [];
/** Logs an action and its effects: requests, messages, and lines that weren't visible before. */
async function step(name: string, act: () => unknown, frames = 30): Promise<void> {
  log.push('', `# ${name}`);
  await act();
  await page.runFrames(frames);
  const lines = getComponents()
    .flatMap(describeScreen)
    // The button has an animated highlight, and hints appear letter by letter.
    .map((line) =>
      line
        .replace(/\((btn_startGame: 进入游戏), img_shine\[transparent\]\)/, '$1')
        .replace(/(sp_tips\S*): [^,]+/, '$1'),
    );
  if (page.dialog) lines.push(`dialog: ${page.dialog.text}`);
  log.push(...lines.filter((line) => !lastLines.includes(line)));
  lastLines = lines;
}
const tap = (name: string): Promise<void> =>
  step(`taps ${name}`, () => click(findObject((object) => object.name === name)));
/** Taps the row of a list that contains this text. */
const choose = (text: string): Promise<void> =>
  step(`chooses ${text}`, () => click(findObject((object) => object.text === text).parent!));
const submitName = (name: string): Promise<void> =>
  step(
    `enters ${name}`,
    () => {
      findObject((object) => object instanceof UIInput).text = name;
      click(findObject((object) => object.name === 'btn_startGame'));
    },
    60,
  );
/** Logs what the client reports to the publishing platform. */
function watchPlatform(): void {
  const { QZN_SDK: kit } = globalThis as unknown as { QZN_SDK: PlatformKit };
  for (const name of ['reportServer', 'reportUserInfo', 'firstClick'] as const)
    vi.spyOn(kit, name).mockImplementation(
      (record?: object) => void log.push(`${name} ${JSON.stringify(record)}`),
    );
}
const goBack = (): Promise<void> => step('goes back', () => page.pressBack());
/** Taps a button of the page's own dialog. */
const answer = (text: string): Promise<void> =>
  step(`answers ${text}`, () =>
    page
      .dialog!.querySelectorAll('button')
      .find(({ textContent }) => textContent === text)!
      .click(),
  );

it('a returning player reaches the lobby, pays, and reconnects', async () => {
  await step('opens the page', () => import('../../src/main').then(watchPlatform));
  for (const button of ['btn_notice', 'btn_agreement0', 'btn_agreement1', 'btn_tips']) {
    await tap(button);
    await tap('btn_close');
  }
  await tap('btn_changeZone');
  await choose('云端灯塔');
  for (const button of ['btn_startGame', 'btn_disagree', 'btn_startGame', 'btn_agree']) await tap(button);

  const findByName = vi.spyOn(game.game.store, 'findByName').mockReturnValue({} as never);
  await tap('btn_changeZone');
  await choose('铃兰溪谷');
  await tap('btn_startGame');
  await tap('btn_change');
  await submitName('a_b');
  await submitName('微信');
  findByName.mockRestore();
  const chooseZone = vi.spyOn(WebRoutes.prototype as never as ZoneChooser, 'chooseZone');
  chooseZone.mockReturnValueOnce({ zoneStatus: 0 });
  await submitName('小树');

  await tap('btn_changeZone');
  await choose('最近登录');
  await choose('暖阳林地');
  // The login is retried every second.
  for (let i = 0; i < 3; i++) chooseZone.mockReturnValueOnce(undefined);
  await tap('btn_startGame');
  await step('waits for the lobby', () => {}, 200);
  await tap('btn_pay');
  await goBack();
  await tap('btn_pay');
  await answer('¥6');
  await tap('btn_confirm');
  await tap('btn_add');
  await tap('comp_ad');
  await step('watches the ad', () => {}, 200);
  await answer('领取奖励');
  for (let i = 0; i < 4; i++) await goBack();

  await step('loses the connection', () => page.loseConnection());
  await tap('btn_confirm');
  await step('logs in on another device', () => game.game.connect(uid, { send() {}, close() {} }));
  await tap('btn_confirm');
  await step('waits', () => {}, 200);
  await expect(`${log.join('\n').trim()}\n`).toMatchFileSnapshot(
    path.resolve(import.meta.dirname, 'screens/start.txt'),
  );
});
