import { afterEach, expect, it } from 'vitest';
import { Level } from '../src/data/storedValues';
import { winFirstLevel } from './battleHelpers';
import { Player, RULES_VERSION } from './player';

let player: Player;
afterEach(() => player.stop());

it('an outdated page at the first visit reloads, and its battles are accepted', async () => {
  let isOutdated = true;
  player = await Player.start({ isOutdated: () => isOutdated, version: RULES_VERSION });
  const { page } = player;
  await page.getByText('游戏更新中').waitFor();
  const reload = page.waitForEvent('load');
  isOutdated = false;
  await reload;
  await player.waitForLobby();
  await winFirstLevel(player);
  await player.click('btn_yes');
  expect(player.getData(Level.lastWonLevel)).toBe(1);
});
