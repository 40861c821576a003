import { afterEach, expect, it } from 'vitest';
import { grant } from '../server/rules/common/materials';
import { Camps, Level, Research } from '../src/data/cells';
import { gold, item } from '../src/data/items';
import { rowsOf } from '../src/data/tables';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

/** On a slow network the other screens come this long after the lobby. */
const SLOW_MS = 3000;
const BOOK = 105;
const RESEARCH = 101;
const camp = (id: number): unknown => player.data(Camps.at(id));

it('a camp is raised while there are books for it; then the player learns where to find more', async () => {
  player = await Player.start();
  await player.findLobby();
  player.change((context) => {
    context.player.set(Level.passed, 8);
    grant(context, `${item(BOOK, 10)}#${gold(9999)}`);
  });
  // What a level unlocks comes with the next answer of the server.
  await player.find('mc_sd');
  await player.press('group_menu', 4.5 / 6);
  await player.press('M_CastleItem/txt_lv');
  await player.press('CastleUpgradeMain/btn_lv_up');
  await expect.poll(() => camp(5)).toMatchObject({ campLevel: 2 });
  await player.press('CastleUpgradeMain/btn_lv_up');
  expect((await player.find('ItemWayMain/txt_name')).text).toBe(
    rowsOf('basicItems').find(({ id }) => id === BOOK)!.name,
  );
});

it('whoever comes back is told of research that has ended meanwhile', async () => {
  player = await Player.start();
  await player.findLobby();
  player.change(({ player: own, now }) => {
    own.set(Research.running(1), RESEARCH);
    own.set(Research.finishTime(1), now + 2000);
  });
  await player.page.route(/screens\.bin/, async (route) => {
    await player.page.waitForTimeout(SLOW_MS);
    await route.continue();
  });
  await player.page.reload();
  await player.press('btn_startGame');
  expect((await player.find('FurnaceSuccMain/lbl_name')).text).toBe(
    rowsOf('forgeSetting').find(({ id }) => id === RESEARCH)!.name,
  );
});
