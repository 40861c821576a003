import { afterEach, expect, it } from 'vitest';
import { Level } from '../src/data/cells';
import { winFirstLevel } from './fighting';
import { Player, TODAY } from './player';

let player: Player;
afterEach(() => player.stop());

it('an old page at the first visit becomes today’s, which wins', async () => {
  let isOld = true;
  player = await Player.start({ isOld: () => isOld, version: TODAY });
  const { page } = player;
  await page.getByText('游戏更新中').waitFor();
  const loaded = page.waitForEvent('load');
  isOld = false;
  await loaded;
  await player.findLobby();
  await winFirstLevel(player);
  await player.press('btn_yes');
  expect(player.data(Level.passed)).toBe(1);
});
