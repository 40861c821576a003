/*
 * Plays through the hero, handbook and chapter menus with a player whose progress is written
 * straight into the server's data. The tests then click as a player would and compare what the
 * server has stored, mostly by polling, because a click returns before its effect has arrived
 * there.
 */
import { afterEach, expect, it } from 'vitest';
import { grant } from '../server/rules/common/materials';
import { Handbook, Level, Teams } from '../src/data/storedValues';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('a hero is dragged from the list into the team, and its details open', async () => {
  player = await Player.start();
  await player.waitForLobby();
  player.changeData((context) => {
    context.player.set(Level.lastWonLevel, 20);
    grant(context, '6:102:1');
  });
  // Wait until the client shows the newly unlocked features.
  await player.find('mc_sd');
  await player.openLobbyPage('HeroRootMain');
  // The number in the slot's name is the index in `heroIdList`, counted from 0: `comp_hero5` fills
  // the sixth entry, where 102 is expected below.
  await player.drag('list_hero/M_HeroBoxComp', 'comp_hero5');
  await expect
    .poll(() => player.getData(Teams.byId(0)))
    .toMatchObject({ heroIdList: [101, 301, 201, 501, 0, 102, 0, 0] });
  await player.click('comp_hero5');
  await player.find('btn_star_up');
});

it('a hero is added to a slot of the team, and adds points in the handbook', async () => {
  player = await Player.start();
  await player.waitForLobby();
  player.changeData((context) => {
    context.player.set(Level.lastWonLevel, 20);
    // Starts 2 points short of the 20 expected below, so a single click on the new hero's cell
    // must bring exactly those 2 before the reward is claimed.
    context.player.set(Handbook.score, 18);
    grant(context, '6:102:1');
  });
  // Wait until the client shows the newly unlocked features.
  await player.find('mc_sd');
  await player.openLobbyPage('HeroRootMain');
  await player.click('list_hero/M_HeroBoxComp');
  await player.click('btn_up_role');
  await player.click('HeroFormationMain/comp_hero7');
  await expect
    .poll(() => player.getData(Teams.byId(0)))
    .toMatchObject({ heroIdList: [101, 301, 201, 501, 0, 0, 0, 102] });

  await player.click('btn_handbook');
  await player.find('HandbookMain/txt_total');
  await player.clickObject(
    (await player.listObjects()).find(({ path }) => path.endsWith('M_HandbookHeroCell'))!,
  );
  await expect.poll(() => player.getData(Handbook.score)).toBe(20);
  await player.click('btn_get1');
  await player.find('GetAwardMain/list_reward');
});

it('a chapter rewards its stars and its completion, and an earlier level can be selected', async () => {
  player = await Player.start();
  await player.waitForLobby();
  player.changeData((context) => {
    context.player.set(Level.lastWonLevel, 12);
    // Every one of the 12 won levels gets 2 stars, 24 in all. The list must be as long as the
    // number of levels won.
    context.player.set(Level.stars, Array(12).fill(2));
  });
  await player.click('btn_copy_reward');
  await player.click('btn_l');
  await player.click('btn_onekey');
  await player.click('GetAwardMain/list_reward/CC_ItemB');
  await player.click('ChapterRewardMain/btn_reward');
  await player.click('GetAwardMain/img_bg', 0.03);
  expect(player.getData(Level.claimedChapterRewards)).toEqual([1]);
  // A single press of `btn_onekey` has to claim all 20, not just the first.
  expect(player.getData(Level.claimedStarRewards(0))).toHaveLength(20);
  await player.click('btn_jumplast');
  await expect.poll(async () => (await player.find('txt_level')).text).toBe('d1g');
});
