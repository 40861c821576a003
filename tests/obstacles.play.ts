import { afterEach, expect, it, vi } from 'vitest';
import type { PlayerRow } from '../server/player/store';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('whoever meets only taken names is asked for one, a closed zone sends to an open one', async () => {
  let restore = (): void => {};
  player = await Player.start({
    async prepare(_page, { game }) {
      const everybody = vi.spyOn(game.store, 'findByName').mockReturnValue({} as PlayerRow);
      restore = () => everybody.mockRestore();
    },
  });
  const { page } = player;
  const taken = (await player.find('txt_inputName')).text;
  await player.press('btn_change');
  await expect.poll(async () => (await player.find('txt_inputName')).text).not.toBe(taken);
  restore();
  await player.press('btn_startGame');
  await player.find('LobbyMain');
  player.errors.length = 0;

  await page.reload();
  const choose = async (zone: string): Promise<void> => {
    await player.press('btn_changeZone');
    await player.find('gp_list1');
    await player.pressAt((await player.tree()).find(({ text }) => text === zone)!);
    await expect.poll(async () => (await player.find('txt_zoneName')).text).toBe(zone);
    await player.press('btn_startGame');
  };
  await choose('云端灯塔');
  await player.keepPicture('closed');
  await choose('铃兰溪谷');
  await player.find('LobbyMain');
});
