import { afterEach, expect, it } from 'vitest';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it.each([
  ['a small phone', 360, 640],
  ['a long phone', 390, 844],
  ['a desktop', 1280, 800],
])('a player who comes back finds the zone and the start on %s', async (_name, width, height) => {
  player = await Player.start({ width, height });
  await player.findLobby();
  await player.page.reload();
  const start = await player.find('btn_startGame');
  expect(start.x).toBeGreaterThan(0);
  expect(start.x + start.width).toBeLessThan(640);
  expect((await player.find('txt_zoneName')).text).toMatch(/./);
});
