import { afterEach, expect, it } from 'vitest';
import { Level } from '../src/data/cells';
import { buyHurry, enterBattle, fight } from './fighting';
import { Player, TODAY } from './player';

let player: Player;
afterEach(() => player.stop());

it.each(['at the first visit', 'from the cache'])(
  'an old page %s becomes today’s, which wins',
  async (place) => {
    let isOld = true;
    const isFirst = place === 'at the first visit';
    player = await Player.start({ isOld: () => isOld, version: isFirst ? TODAY : undefined });
    const { page } = player;
    if (!isFirst) {
      await player.findLobby();
      const address = page.url();
      await page.goto('about:blank');
      isOld = false;
      await player.restartServer(undefined, TODAY);
      await page.goto(address);
    }
    await page.getByText('游戏更新中').waitFor();
    const loaded = page.waitForEvent('load');
    isOld = false;
    await loaded;
    if (!isFirst) await player.press('btn_startGame');
    await player.findLobby();
    buyHurry(player);
    await enterBattle(player);
    for (let presses = 0; presses < 2; presses++) await player.press('btn_speed');
    await fight(player);
    await player.press('btn_yes');
    expect(player.data(Level.passed)).toBe(1);
  },
);

it('a web space that hands out the old page once more is asked again', async () => {
  let pages = 0;
  // The first two times that the page is loaded, it is the old one. When the page itself asks, it gets the new one.
  player = await Player.start({ isOld: () => [0, 3].includes(pages++), version: TODAY });
  await player.findLobby();
  expect(pages).toBeGreaterThan(6);
});
