import fs from 'node:fs';
import { afterEach, expect, it } from 'vitest';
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
    expect(player.takeErrors()).toContain('timed out at connection');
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
