import { afterEach, expect, it } from 'vitest';
import { give } from '../server/rules/ground/materials';
import { Camps, Level } from '../src/data/cells';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

const BOOKS = '2:105:10';
const camp = (id: number): unknown => player.data(Camps.at(id));

it('a camp is raised while there are books for it; then the player learns where to find more', async () => {
  player = await Player.start();
  await player.findLobby();
  player.change((turn) => {
    turn.player.set(Level.passed, 8);
    give(turn, `${BOOKS}#1:1:9999`);
  });
  // What a level unlocks comes with the next answer of the server.
  await player.find('mc_sd');
  await player.press('group_menu', 4.5 / 6);
  await player.press('M_CastleItem/txt_lv');
  await player.press('CastleUpgradeMain/btn_lv_up');
  await expect.poll(() => camp(5)).toMatchObject({ campLevel: 2 });
  await player.press('CastleUpgradeMain/btn_lv_up');
  expect((await player.find('ItemWayMain/txt_name')).text).toBe('法师手册');
});
