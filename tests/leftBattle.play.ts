/*
 * Drives a real page through battles that are broken off, and checks that neither the battle nor
 * its result is lost or paid twice. Reloads, swallowed messages and server restarts interrupt the
 * play. Each test puts its own player into the shared `player`, which the drag helper also uses,
 * so the helper works only after `Player.start`.
 */
import { afterEach, expect, it } from 'vitest';
import type { StageObject } from '../src/login/environment/testHandle';
import { findClickPoint } from '../tools/pointer';
import { afterOneBattle, enterBattle } from './fighting';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('a battle and its open result survive a reload, and are paid once', async () => {
  player = await Player.start();
  await player.findLobby();
  await player.press('btn_fight');
  // The order matters: the first reload hits the running battle, known by its clock, and quitting
  // it then brings up the result. The second reload hits that open result.
  for (const name of ['comp_titleCopy/txt_time', 'BattleResultMain/btn_yes']) {
    await player.find(name);
    await player.page.reload();
    await player.press('btn_startGame');
    await player.find(name);
    if (name.startsWith('comp')) for (const button of ['btn_pause', 'btn_quit']) await player.press(button);
  }
  await player.press('BattleResultMain/btn_yes');
  expect((await player.find('txt_level')).text).toBe('d1g');
  expect((await player.find('comp_money3/txt_num')).text).toBe(afterOneBattle());
});

it('a result that was on its way when the page was loaded anew is seen in the lobby, once', async () => {
  let isDead = false;
  player = await Player.start({
    prepare: (page) =>
      page.routeWebSocket(/websocket/, (socket) => {
        const server = socket.connectToServer();
        // Only messages from the page are dropped. Playwright still passes on the server's answers
        // by itself, so the socket stays open and the page notices no break.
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
    // Set only after the reload, so the old page can't send its result late.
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
  const send = async (type: 'touchStart' | 'touchMove', card: StageObject) => {
    const [x, y] = await findClickPoint(page, card);
    await touch.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x, y }] });
  };
  await send('touchStart', hero);
  // Passing over both cards means that at least one isn't the hero's own, wherever he stands.
  for (const card of [cards[0], cards[1]]) await send('touchMove', card);
  // A cancelled touch must carry no points, unlike the start and the moves.
  await touch.send('Input.dispatchTouchEvent', { type: 'touchCancel', touchPoints: [] });
  await player.pause(500);
  expect((await levels()).map(({ text }) => text)).toEqual(cards.map(({ text }) => text));
}

it('a battle stands while the server is away and can be left then, and its result stays', async () => {
  player = await Player.start();
  await player.findLobby();
  await enterBattle(player);
  await dragInVain();
  await player.restartServer();
  await player.find('btn_confirm');
  const time = (await player.find('comp_titleCopy/txt_time')).text;
  await player.page.waitForTimeout(1500);
  // The clock is read twice while the message is still unconfirmed, so a battle that ran on behind
  // it would show here.
  expect((await player.find('comp_titleCopy/txt_time')).text).toBe(time);
  await player.press('btn_confirm');
  await player.findLobby();
  await player.press('btn_pause');
  await player.press('btn_quit');
  await player.find('BattleResultMain/btn_yes');
  // This second restart comes while the result is open, which must be there again after the new
  // login.
  await player.restartServer();
  await player.press('btn_confirm');
  await player.findLobby();
  await player.press('BattleResultMain/btn_yes');
  expect((await player.find('txt_level')).text).toBe('d1g');
  expect((await player.find('comp_money3/txt_num')).text).toBe(afterOneBattle());
});
