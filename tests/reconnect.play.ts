import fs from 'node:fs';
import { afterEach, expect, it } from 'vitest';
import type { SeenObject } from '../src/login/environment/testHandle';
import { pointOf } from '../tools/pointer';
import { afterOneBattle, enterBattle } from './fighting';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('a player in the lobby is back there after the server was restarted', async () => {
  player = await Player.start();
  const before = await player.findLobby();
  await player.restartServer();
  await player.press('btn_confirm');
  expect(await player.findLobby()).toEqual(before);
});

it('whoever plays on other save data for once finds the old player again', async () => {
  player = await Player.start();
  const who = async (): Promise<string> => {
    await player.findLobby();
    const { game } = player.server;
    return game.player(game.onlineUids[0])!.account;
  };
  const before = await who();
  const { dataDir } = player.server.game.settings;
  await player.restartServer(async () => fs.renameSync(dataDir, `${dataDir}-old`));
  await player.page.reload();
  expect(await who()).not.toBe(before);
  await player.restartServer(async () => {
    fs.rmSync(dataDir, { recursive: true });
    fs.renameSync(`${dataDir}-old`, dataDir);
  });
  await player.page.reload();
  await player.press('btn_startGame');
  expect(await who()).toBe(before);
});

it('a server that went away before the login or after it is waited for', async () => {
  player = await Player.start();
  const lobby = await player.findLobby();
  const { page } = player;
  await page.reload();
  await player.find('btn_startGame');
  await player.restartServer(async () => {
    await player.press('btn_startGame');
    expect(await page.locator('.host-panel').textContent()).toContain('连接不上服务器');
    expect(player.takeErrors()).toContain('stands still at connection');
  });
  expect(await player.findLobby()).toEqual(lobby);

  // Half of the files are still on their way when the server goes away. None may be missing in the end.
  await page.reload();
  const loading = page.waitForEvent('console', (line) => line.text().includes('正在加载'));
  await player.press('btn_startGame');
  await loading;
  await player.restartServer(() => page.waitForTimeout(3000));
  await player.press('btn_confirm');
  expect(await player.findLobby()).toEqual(lobby);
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
  await enterBattle(player);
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
