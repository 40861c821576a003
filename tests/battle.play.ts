import { afterEach, expect, it } from 'vitest';
import { Level, PaidCards } from '../src/data/cells';
import { rowsOf } from '../src/data/tables';
import type { SeenObject } from '../src/login/environment/testHandle';
import { pointOf } from '../tools/pointer';
import { Player, TODAY } from './player';

let player: Player;
afterEach(() => player.stop());

const CARD = /\/B_BattleRoguelikeItem$/;
const PRIVILEGE_CARD = 1;
/** Stamina of a new player. */
const afterOneBattle = (): string => {
  const [{ staminaToplimit: full }] = rowsOf('staminaSetting');
  return `${full - rowsOf('chapterSetting')[1].cost}/${full}`;
};
/** After so many looks at a clock that doesn't move, a battle stands still. */
const STANDS_STILL = 200;
const numberOf = async (name: string): Promise<number> =>
  Number.parseInt((await player.find(name)).text!, 10);

/** Sounds between these lengths are fanfares: those of the field are shorter, music is longer. */
const FANFARE_SECONDS = 4;
const MUSIC_SECONDS = 20;
/** The lengths of all sounds that begin from now on. */
async function listen(): Promise<() => Promise<number[]>> {
  const heard = await player.page.evaluateHandle(() => {
    const lengths: number[] = [];
    const { start } = AudioBufferSourceNode.prototype;
    AudioBufferSourceNode.prototype.start = function (...when) {
      lengths.push(this.buffer?.duration ?? 0);
      start.apply(this, when);
    };
    return lengths;
  });
  return async () => (await heard.jsonValue()).filter((length) => length < MUSIC_SECONDS);
}

/** Takes the middle one of the offered cards, if there are any. */
async function pickCard(): Promise<boolean> {
  const cards = (await player.tree()).filter(({ path }) => CARD.test(path));
  if (cards.length > 0) await player.pressAt(cards[Math.floor(cards.length / 2)]);
  return cards.length > 0;
}
/** The first cards are offered as soon as the battle has begun, and count when all of them lie there. */
async function enterBattle(): Promise<void> {
  await player.press('btn_fight');
  await player.find('comp_titleCopy/txt_time');
  while (!(await pickCard())) await player.pause(100);
  while (await pickCard()) await player.pause(100);
  await player.find('B_BattleCardComp/comp_bar');
}
/** However long it takes: as long as its clock goes on, the battle does. */
async function fight(): Promise<void> {
  let time: string | null | undefined;
  for (let still = 0; still < STANDS_STILL; still++) {
    const seen = await player.tree();
    if (seen.some(({ path }) => path.startsWith('BattleResultMain'))) return;
    await pickCard();
    const now = seen.find(({ path }) => path.endsWith('comp_titleCopy/txt_time'))?.text;
    if (now !== time) still = 0;
    time = now;
    await player.pause(200);
  }
  throw new Error(`the battle stands still at ${time}`);
}

/** With this card battles go three times as fast. */
const buyHurry = (): void =>
  player.change((turn) =>
    turn.player.set(PaidCards.at(PRIVILEGE_CARD), { endTime: turn.now + 3_600_000, lastTakeRewardTime: 0 }),
  );

it('a new player wins the first level, is paid, and finds the second one open', async () => {
  player = await Player.start();
  await player.findLobby();
  buyHurry();
  const gold = await numberOf('comp_money1/txt_num');
  const heard = await listen();
  await enterBattle();
  for (let presses = 0; presses < 2; presses++) await player.press('btn_speed');
  await fight();
  await player.keepPicture('result');
  expect(Math.max(...(await heard()))).toBeGreaterThan(FANFARE_SECONDS);
  expect((await player.find('txt_time')).text).toMatch(/^0\d:\d\d$/);
  await player.press('btn_yes');
  expect((await player.find('txt_level')).text).toBe('d2g');
  expect(await numberOf('comp_money1/txt_num')).toBeGreaterThan(gold);
  expect(player.data(Level.passed)).toBe(1);
});

it.each(['at the first visit', 'from the cache'])(
  'an old page %s becomes today’s, which wins',
  async (place) => {
    let isOld = true;
    const isFirst = place === 'at the first visit';
    player = await Player.start({ isOld: () => isOld, version: isFirst ? TODAY : undefined });
    const { page } = player;
    if (!isFirst) {
      await player.findLobby();
      const address = page.url();
      await page.goto('about:blank');
      isOld = false;
      await player.restartServer(undefined, TODAY);
      await page.goto(address);
    }
    await page.getByText('游戏更新中').waitFor();
    const loaded = page.waitForEvent('load');
    isOld = false;
    await loaded;
    if (!isFirst) await player.press('btn_startGame');
    await player.findLobby();
    buyHurry();
    await enterBattle();
    for (let presses = 0; presses < 2; presses++) await player.press('btn_speed');
    await fight();
    await player.press('btn_yes');
    expect(player.data(Level.passed)).toBe(1);
  },
);

it('whoever leaves in the middle of a battle comes back to a clean lobby', async () => {
  player = await Player.start();
  await player.findLobby();
  await player.press('btn_fight');
  await player.find('comp_titleCopy/txt_time');
  await player.page.reload();
  await player.press('btn_startGame');
  expect((await player.find('txt_level')).text).toBe('d1g');
  expect((await player.find('comp_money3/txt_num')).text).toBe(afterOneBattle());
});

it('a result that was on its way when the page was loaded anew is seen in the lobby, once', async () => {
  let isDead = false;
  player = await Player.start({
    prepare: (page) =>
      page.routeWebSocket(/websocket/, (socket) => {
        const server = socket.connectToServer();
        socket.onMessage((message) => isDead || server.send(message));
      }),
  });
  await player.findLobby();
  await player.press('btn_fight');
  await player.find('comp_titleCopy/txt_time');
  isDead = true;
  for (const name of ['btn_pause', 'btn_quit']) await player.press(name);
  await player.pause(500);
  for (const isSeen of [true, false]) {
    await player.page.reload();
    isDead = false;
    await player.press('btn_startGame');
    if (isSeen) await player.press('BattleResultMain/btn_yes');
    else expect(await player.findLobby()).toEqual(['LobbyMain']);
  }
});

/** A finger drags the first hero to another card, and the system cuts it off: a call, a swipe of its own. */
async function dragInVain(): Promise<void> {
  const { page } = player;
  const levels = async () => (await player.tree()).filter(({ path }) => path.endsWith('comp_level/txt_lv'));
  // The hero of a card comes one tick after it was taken.
  await expect.poll(async () => (await levels()).some(({ text }) => text !== '?')).toBe(true);
  const cards = await levels();
  const hero = cards.find(({ text }) => text !== '?')!;
  const touch = await page.context().newCDPSession(page);
  const send = async (type: 'touchStart' | 'touchMove', card: SeenObject) => {
    const [x, y] = await pointOf(page, card);
    await touch.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x, y }] });
  };
  await send('touchStart', hero);
  for (const card of [cards[0], cards[1]]) await send('touchMove', card);
  await touch.send('Input.dispatchTouchEvent', { type: 'touchCancel', touchPoints: [] });
  await player.pause(500);
  expect((await levels()).map(({ text }) => text)).toEqual(cards.map(({ text }) => text));
}

it('a battle stands while the server is away and can be left then, and its result stays', async () => {
  player = await Player.start();
  await player.findLobby();
  await enterBattle();
  await dragInVain();
  await player.restartServer();
  await player.find('btn_confirm');
  const time = (await player.find('comp_titleCopy/txt_time')).text;
  await player.page.waitForTimeout(1500);
  expect((await player.find('comp_titleCopy/txt_time')).text).toBe(time);
  await player.press('btn_confirm');
  await player.findLobby();
  await player.press('btn_pause');
  await player.press('btn_quit');
  await player.find('BattleResultMain/btn_yes');
  await player.restartServer();
  await player.press('btn_confirm');
  await player.findLobby();
  await player.press('BattleResultMain/btn_yes');
  expect((await player.find('txt_level')).text).toBe('d1g');
  expect((await player.find('comp_money3/txt_num')).text).toBe(afterOneBattle());
});

/** "Back" of the phone, so many times in a row: to look into the page in between would count as a touch. */
async function goBack(times: number): Promise<void> {
  for (let time = 0; time < times; time++) await player.page.goBack();
}

it('"back" takes away what lies on top, and neither the lobby nor a battle', async () => {
  player = await Player.start();
  await player.findLobby();
  for (const name of ['comp_head', 'btn_gxh']) await player.press(name);
  await player.find('PlayerChicMain');
  await goBack(2);
  await expect.poll(() => player.findLobby()).toEqual(['LobbyMain']);
  await goBack(1);
  await enterBattle();
  await goBack(1);
  await player.find('btn_goOn');
  await goBack(2);
  await player.find('btn_goOn');
  await goBack(3);
  await player.press('btn_pause');
  await player.find('btn_goOn');
});

it('battles fight themselves one after the other, and go the same way when they are repeated', async () => {
  const compared: string[] = [];
  player = await Player.start({
    query: 'debug=1',
    prepare: async (page) => {
      page.on(
        'console',
        (message) => void (message.text().includes('verify') && compared.push(message.text())),
      );
    },
  });
  await player.findLobby();
  for (const name of ['btn_gm', 'btn_battles', 'frameData/btn', 'ai/btn']) await player.press(name);
  await player.press('speedFight', 0.99);
  await player.press('btn_autoBattle');
  await expect.poll(() => compared[0]).toContain('success');
  for (const name of ['AutoBattleMain', 'comp_titleCopy/txt_time']) await player.find(name);
});
