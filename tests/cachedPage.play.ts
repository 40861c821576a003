import { afterEach, expect, it } from 'vitest';
import { Level } from '../src/data/storedValues';
import { winFirstLevel } from './battleHelpers';
import { Player, RULES_VERSION } from './player';

let player: Player;
afterEach(() => player.stop());

it('an outdated page from the browser cache reloads, and its battles are accepted', async () => {
  let isOutdated = true;
  player = await Player.start({ isOutdated: () => isOutdated });
  const { page } = player;
  await player.waitForLobby();
  const url = page.url();
  await page.goto('about:blank');
  isOutdated = false;
  await player.restartServer({ version: RULES_VERSION });
  await page.goto(url);
  await page.getByText('游戏更新中').waitFor();
  await page.waitForEvent('load');
  await player.click('btn_startGame');
  await player.waitForLobby();
  await winFirstLevel(player);
  await player.click('btn_yes');
  expect(player.getData(Level.lastWonLevel)).toBe(1);
});
