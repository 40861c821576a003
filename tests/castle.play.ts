import { afterEach, expect, it } from 'vitest';
import { grant } from '../server/rules/common/materials';
import { gold, item } from '../src/data/items';
import { Camps, Level, Research } from '../src/data/storedValues';
import { rowsOf } from '../src/data/tables';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

/** Simulates a slow network, on which the screens load later than the lobby. */
const SCREENS_DELAY_MS = 3000;
const BOOK_ID = 105;
const RESEARCH_ID = 101;
const getCamp = (id: number): unknown => player.getData(Camps.byId(id));

it('a camp is upgraded until books are missing, then a dialog shows where to get more', async () => {
  player = await Player.start();
  await player.waitForLobby();
  player.changeData((context) => {
    context.player.set(Level.lastWonLevel, 8);
    grant(context, `${item(BOOK_ID, 10)}#${gold(9999)}`);
  });
  // Wait until the client shows the newly unlocked features.
  await player.find('mc_sd');
  await player.openLobbyPage('CastleMain');
  await player.click('M_CastleItem/txt_lv');
  await player.click('CastleUpgradeMain/btn_lv_up');
  await expect.poll(() => getCamp(5)).toMatchObject({ campLevel: 2 });
  await player.click('CastleUpgradeMain/btn_lv_up');
  expect((await player.find('ItemWayMain/txt_name')).text).toBe(
    rowsOf('basicItems').find(({ id }) => id === BOOK_ID)!.name,
  );
});

it('a returning player is notified of research that finished in the meantime', async () => {
  player = await Player.start();
  await player.waitForLobby();
  const { game } = player.server;
  const [uid] = game.onlineUids;
  await player.page.route(/screens\.bin/, async (route) => {
    await player.page.waitForTimeout(SCREENS_DELAY_MS);
    await route.continue();
  });
  await player.page.reload();
  await player.find('btn_startGame');
  // Not before the reload, because the old page would announce the research.
  game.runForPlayer(uid, 'play', ({ player: playerData, now }) => {
    playerData.set(Research.running(1), RESEARCH_ID);
    playerData.set(Research.finishTime(1), now);
  });
  await player.click('btn_startGame');
  expect((await player.find('FurnaceSuccMain/lbl_name')).text).toBe(
    rowsOf('forgeSetting').find(({ id }) => id === RESEARCH_ID)!.name,
  );
});
