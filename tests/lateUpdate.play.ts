import { afterEach, expect, it } from 'vitest';
import { Player, RULES_VERSION } from './player';

let player: Player;
afterEach(() => player.stop());

it('after an update of images, an open page reloads only when its battle is over', async () => {
  let outdated: false | 'images' = 'images';
  // Without rendering, the first click after the restart can be lost.
  player = await Player.start({ isOutdated: () => outdated, rendersFrames: true });
  const { page } = player;
  let loadCount = 0;
  page.on('load', () => loadCount++);
  await player.waitForLobby();
  await player.click('btn_fight');
  await player.click('B_BattleRoguelikeItem');
  outdated = false;
  await player.restartServer();
  await player.click('btn_confirm');
  await player.pause(4000);
  expect(loadCount).toBe(0);
  const reload = page.waitForEvent('load');
  for (const name of ['btn_pause', 'btn_quit', 'BattleResultMain/btn_yes']) await player.click(name);
  await reload;
  await player.click('btn_startGame');
  await player.waitForLobby();
});

it('an outdated page reloads again if the host serves the old page a second time', async () => {
  let requestCount = 0;
  // The browser's first two page loads are requests 0 and 3. The others are update checks by the page itself.
  player = await Player.start({
    isOutdated: () => [0, 3].includes(requestCount++),
    version: RULES_VERSION,
  });
  await player.waitForLobby();
  expect(requestCount).toBeGreaterThan(6);
});
