// Updates that wait: for the end of a battle, or for a web space that still hands out the page of before.

import { afterEach, expect, it } from 'vitest';
import { Player, TODAY } from './player';

let player: Player;
afterEach(() => player.stop());

it('after an update of pictures an open page begins anew, but not before its battle is over', async () => {
  let age: false | 'pictures' = 'pictures';
  player = await Player.start({ isOld: () => age });
  const { page } = player;
  let loads = 0;
  page.on('load', () => loads++);
  await player.findLobby();
  await player.press('btn_fight');
  await player.press('B_BattleRoguelikeItem');
  age = false;
  await player.restartServer();
  await player.press('btn_confirm');
  await player.pause(4000);
  expect(loads).toBe(0);
  const loaded = page.waitForEvent('load');
  for (const name of ['btn_pause', 'btn_quit', 'BattleResultMain/btn_yes']) await player.press(name);
  await loaded;
  await player.press('btn_startGame');
  await player.findLobby();
});

it('a web space that hands out the old page once more is asked again', async () => {
  let pages = 0;
  // The first two times that the page is loaded, it is the old one. When the page itself asks, it gets the new one.
  player = await Player.start({ isOld: () => [0, 3].includes(pages++), version: TODAY });
  await player.findLobby();
  expect(pages).toBeGreaterThan(6);
});
