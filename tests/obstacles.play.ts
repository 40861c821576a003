import { afterEach, expect, it } from 'vitest';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('a taken name is asked for again, a closed zone sends to an open one', async () => {
  player = await Player.start();
  const { page } = player;
  // Both players are given the same name by chance.
  await page.addInitScript(() => {
    Object.assign(window, { luck: 0.5 });
    Math.random = () => (window as unknown as { luck: number }).luck;
  });
  await page.reload();
  const address = page.url();
  await page.goto(`${address}&guest=first`);
  await player.findLobby();
  await page.goto(`${address}&guest=second`);
  const taken = (await player.find('txt_inputName')).text;
  const bringLuck = (luck: number) => page.evaluate((value) => Object.assign(window, { luck: value }), luck);
  await bringLuck(0.3);
  await player.press('btn_change');
  await expect.poll(async () => (await player.find('txt_inputName')).text).not.toBe(taken);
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
  await bringLuck(0.7);
  await choose('铃兰溪谷');
  await player.find('LobbyMain');
});
