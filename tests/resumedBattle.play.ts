import { afterEach, expect, it } from 'vitest';
import type { StageObject } from '../src/login/environment/testApi';
import { findClickPoint } from '../tools/pointer';
import { enterBattle, staminaAfterOneBattle } from './battleHelpers';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('a battle and its result dialog survive a reload, and cost stamina only once', async () => {
  player = await Player.start();
  await player.waitForLobby();
  await player.click('btn_fight');
  const reloadWhileVisible = async (name: string): Promise<void> => {
    await player.find(name);
    await player.page.reload();
    await player.click('btn_startGame');
    await player.find(name);
  };
  await reloadWhileVisible('comp_titleCopy/txt_time');
  for (const name of ['btn_pause', 'btn_quit']) await player.click(name);
  await reloadWhileVisible('BattleResultMain/btn_yes');
  await player.click('BattleResultMain/btn_yes');
  expect((await player.find('txt_level')).text).toBe('d1g');
  expect((await player.find('comp_money3/txt_num')).text).toBe(staminaAfterOneBattle());
});

it('a result that wasn’t sent before a reload is shown in the lobby, once', async () => {
  let isServerSilent = false;
  player = await Player.start({
    prepare: (page) =>
      page.routeWebSocket(/websocket/, (socket) => {
        const server = socket.connectToServer();
        socket.onMessage((message) => {
          if (!isServerSilent) server.send(message);
        });
      }),
  });
  await player.waitForLobby();
  await player.click('btn_fight');
  await player.find('comp_titleCopy/txt_time');
  isServerSilent = true;
  for (const name of ['btn_pause', 'btn_quit']) await player.click(name);
  await player.pause(500);
  for (const showsResult of [true, false]) {
    await player.page.reload();
    isServerSilent = false;
    await player.click('btn_startGame');
    if (showsResult) await player.click('BattleResultMain/btn_yes');
    else expect(await player.waitForLobby()).toEqual(['LobbyMain']);
  }
});

/** Drags a hero to another card, and cancels the touch, as phones do for an incoming call. */
async function cancelDrag(): Promise<void> {
  const { page } = player;
  const getLevelTexts = async () =>
    (await player.listObjects()).filter(({ path }) => path.endsWith('comp_level/txt_lv'));
  // The hero appears one tick after the card was picked.
  await expect.poll(async () => (await getLevelTexts()).some(({ text }) => text !== '?')).toBe(true);
  const cards = await getLevelTexts();
  const heroLevel = cards.find(({ text }) => text !== '?')!;
  const devTools = await page.context().newCDPSession(page);
  const sendTouch = async (type: 'touchStart' | 'touchMove', card: StageObject) => {
    const [x, y] = await findClickPoint(page, card);
    await devTools.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x, y }] });
  };
  await sendTouch('touchStart', heroLevel);
  for (const card of [cards[0], cards[1]]) await sendTouch('touchMove', card);
  await devTools.send('Input.dispatchTouchEvent', { type: 'touchCancel', touchPoints: [] });
  await player.pause(500);
  expect((await getLevelTexts()).map(({ text }) => text)).toEqual(cards.map(({ text }) => text));
}

it('a battle pauses while the server is down, can be quit, and keeps its result', async () => {
  player = await Player.start();
  await player.waitForLobby();
  await enterBattle(player);
  await cancelDrag();
  await player.restartServer();
  await player.find('btn_confirm');
  const timeBefore = (await player.find('comp_titleCopy/txt_time')).text;
  await player.page.waitForTimeout(1500);
  expect((await player.find('comp_titleCopy/txt_time')).text).toBe(timeBefore);
  await player.click('btn_confirm');
  await player.waitForLobby();
  await player.click('btn_pause');
  await player.click('btn_quit');
  await player.find('BattleResultMain/btn_yes');
  await player.restartServer();
  await player.click('btn_confirm');
  await player.waitForLobby();
  await player.click('BattleResultMain/btn_yes');
  expect((await player.find('txt_level')).text).toBe('d1g');
  expect((await player.find('comp_money3/txt_num')).text).toBe(staminaAfterOneBattle());
});
