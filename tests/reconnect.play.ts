import fs from 'node:fs';
import { afterEach, expect, it } from 'vitest';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('a player returns to the lobby after a server restart', async () => {
  player = await Player.start();
  const screensBefore = await player.waitForLobby();
  await player.restartServer();
  await player.click('btn_confirm');
  expect(await player.waitForLobby()).toEqual(screensBefore);
});

it('a player is found again after the server has temporarily used other save data', async () => {
  player = await Player.start();
  const getAccount = async (): Promise<string> => {
    await player.waitForLobby();
    const { game } = player.server;
    return game.player(game.onlineUids[0])!.account;
  };
  const accountBefore = await getAccount();
  const { dataDir } = player.server.game.settings;
  await player.restartServer({ whileStopped: async () => fs.renameSync(dataDir, `${dataDir}-old`) });
  await player.page.reload();
  expect(await getAccount()).not.toBe(accountBefore);
  await player.restartServer({
    async whileStopped() {
      fs.rmSync(dataDir, { recursive: true });
      fs.renameSync(`${dataDir}-old`, dataDir);
    },
  });
  await player.page.reload();
  await player.click('btn_startGame');
  expect(await getAccount()).toBe(accountBefore);
});

it('the client waits for a server that stops before or after the login', async () => {
  player = await Player.start();
  const lobbyScreens = await player.waitForLobby();
  const { page } = player;
  await page.reload();
  await player.find('btn_startGame');
  await player.restartServer({
    async whileStopped() {
      await player.click('btn_startGame');
      expect(await page.locator('.page-dialog').textContent()).toContain('连接不上服务器');
      expect(player.takeErrors()).toContain('timed out at connection');
    },
  });
  expect(await player.waitForLobby()).toEqual(lobbyScreens);

  // The server stops while files are loading. They must be requested again.
  await page.reload();
  const loadingStarted = page.waitForEvent('console', (message) => message.text().includes('正在加载'));
  await player.click('btn_startGame');
  await loadingStarted;
  await player.restartServer({ whileStopped: () => page.waitForTimeout(3000) });
  await player.click('btn_confirm');
  expect(await player.waitForLobby()).toEqual(lobbyScreens);
});
