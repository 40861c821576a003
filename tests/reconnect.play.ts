import { afterEach, expect, it } from 'vitest';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('a player in the lobby is back there after the server was restarted', async () => {
  player = await Player.start();
  const before = await player.findLobby();
  await player.restartServer();
  await player.press('btn_confirm');
  expect(await player.findLobby()).toEqual(before);
});
