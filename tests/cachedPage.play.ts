import { afterEach, expect, it } from 'vitest';
import { Level } from '../src/data/cells';
import { winFirstLevel } from './fighting';
import { Player, TODAY } from './player';

let player: Player;
afterEach(() => player.stop());

it('an old page from the cache becomes today’s, which wins', async () => {
  let isOld = true;
  player = await Player.start({ isOld: () => isOld });
  const { page } = player;
  await player.findLobby();
  const address = page.url();
  await page.goto('about:blank');
  isOld = false;
  await player.restartServer(undefined, TODAY);
  await page.goto(address);
  await page.getByText('游戏更新中').waitFor();
  await page.waitForEvent('load');
  await player.press('btn_startGame');
  await player.findLobby();
  await winFirstLevel(player);
  await player.press('btn_yes');
  expect(player.data(Level.passed)).toBe(1);
});
