/*
 * Checks two ways out of a dead end before the lobby: another name when the first is taken, and
 * another zone when the chosen one is closed.
 */
import { afterEach, expect, it, vi } from 'vitest';
import type { PlayerRow } from '../server/player/store';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('a new player can change a taken name, and a player in a closed zone can switch to an open one', async () => {
  let restoreNames = (): void => {};
  player = await Player.start({
    async prepare(_page, { game }) {
      // Any row counts as a match, so every name seems taken until the mock is removed.
      const findByName = vi.spyOn(game.store, 'findByName').mockReturnValue({} as PlayerRow);
      restoreNames = () => findByName.mockRestore();
    },
  });
  const { page } = player;
  const takenName = (await player.find('txt_inputName')).text;
  await player.click('btn_change');
  await expect.poll(async () => (await player.find('txt_inputName')).text).not.toBe(takenName);
  // Must come before the start, or the new name would be refused too.
  restoreNames();
  await player.click('btn_startGame');
  await player.find('LobbyMain');
  player.errors.length = 0;

  await page.reload();
  const enterZone = async (zone: string): Promise<void> => {
    await player.click('btn_changeZone');
    await player.find('gp_list1');
    await player.clickObject((await player.listObjects()).find(({ text }) => text === zone)!);
    await expect.poll(async () => (await player.find('txt_zoneName')).text).toBe(zone);
    await player.click('btn_startGame');
  };
  // This zone is closed: the next call finds `btn_changeZone` only if the start has not led into
  // the lobby.
  await enterZone('云端灯塔');
  await player.saveScreenshot('closed');
  await enterZone('铃兰溪谷');
  await player.find('LobbyMain');
});
