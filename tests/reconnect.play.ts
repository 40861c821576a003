import fs from 'node:fs';
import { afterEach, expect, it } from 'vitest';
import { Player, TODAY } from './player';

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

it.each([
  { place: 'in the lobby', button: 'btn_confirm' },
  { place: 'on the title', button: 'btn_startGame' },
])('after an update a page that is open $place loads itself anew', async ({ place, button }) => {
  let isOld = true;
  player = await Player.start({ isOld: () => isOld });
  const before = await player.findLobby();
  if (place === 'on the title') {
    await player.page.reload();
    await player.find(button);
  }
  const loaded = player.page.waitForEvent('load');
  isOld = false;
  await player.restartServer(undefined, TODAY);
  await player.press(button);
  await loaded;
  await player.press('btn_startGame');
  expect(await player.findLobby()).toEqual(before);
});

it.each(['on the way to the lobby', 'in the lobby'])(
  'a page %s that doesn’t fit goes on when the update is taken back',
  async (place) => {
    const isInLobby = place === 'in the lobby';
    player = await Player.start({ isOld: () => false, version: isInLobby ? TODAY : 'tomorrow' });
    const { page } = player;
    const window = page.getByText('游戏更新中');
    if (isInLobby) {
      await player.findLobby();
      await player.restartServer(undefined, 'tomorrow');
      await player.press('btn_confirm');
    }
    // The server stands beside the page of today.
    await window.waitFor();
    await page.getByText('重新启动后就能进入').waitFor();
    await player.restartServer(undefined, TODAY);
    await window.waitFor({ state: 'detached' });
    await player.findLobby();
  },
);

it('a web space that hands out the old page once more is asked again', async () => {
  let pages = 0;
  // The first two times that the page is loaded, it is the old one. When the page itself asks, it gets the new one.
  player = await Player.start({ isOld: () => [0, 3].includes(pages++), version: TODAY });
  await player.findLobby();
  expect(pages).toBeGreaterThan(6);
});

it('after an update of pictures an open page begins anew, but not before its battle is over', async () => {
  let age: false | 'pictures' = 'pictures';
  player = await Player.start({ isOld: () => age });
  const { page } = player;
  let loads = 0;
  page.on('load', () => loads++);
  await player.press('btn_fight');
  await player.press('B_BattleRoguelikeItem');
  age = false;
  await player.restartServer();
  await player.press('btn_confirm');
  await player.pause(4000);
  expect(loads).toBe(0);
  const loaded = page.waitForEvent('load');
  for (const name of ['btn_pause', 'btn_quit', 'BattleResultMain/btn_yes']) await player.press(name);
  await loaded;
  await player.press('btn_startGame');
  await player.findLobby();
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
    expect(player.errors.splice(0).join()).toContain('stands still at connection');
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
