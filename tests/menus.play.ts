import { afterEach, expect, it } from 'vitest';
import { grant } from '../server/rules/common/materials';
import { Handbook, Level, Teams } from '../src/data/cells';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('a hero is lifted out of the list into the team, and looked at closely', async () => {
  player = await Player.start();
  await player.findLobby();
  player.change((context) => {
    context.player.set(Level.passed, 20);
    grant(context, '6:102:1');
  });
  // What a level unlocks comes with the next answer of the server.
  await player.find('mc_sd');
  await player.press('group_menu', 1.5 / 6);
  await player.drag('list_hero/M_HeroBoxComp', 'comp_hero5');
  await expect
    .poll(() => player.data(Teams.at(0)))
    .toMatchObject({ heroIdList: [101, 301, 201, 501, 0, 102, 0, 0] });
  await player.press('comp_hero5');
  await player.find('btn_star_up');
});

it('a hero is sent to a place of the team, and scores in the book of heroes', async () => {
  player = await Player.start();
  await player.findLobby();
  player.change((context) => {
    context.player.set(Level.passed, 20);
    context.player.set(Handbook.score, 18);
    grant(context, '6:102:1');
  });
  // What a level unlocks comes with the next answer of the server.
  await player.find('mc_sd');
  await player.press('group_menu', 1.5 / 6);
  await player.press('list_hero/M_HeroBoxComp');
  await player.press('btn_up_role');
  await player.press('HeroFormationMain/comp_hero7');
  await expect
    .poll(() => player.data(Teams.at(0)))
    .toMatchObject({ heroIdList: [101, 301, 201, 501, 0, 0, 0, 102] });

  await player.press('btn_handbook');
  await player.find('HandbookMain/txt_total');
  await player.pressAt((await player.tree()).find(({ path }) => path.endsWith('M_HandbookHeroCell'))!);
  await expect.poll(() => player.data(Handbook.score)).toBe(20);
  await player.press('btn_get1');
  await player.find('GetAwardMain/list_reward');
});

it('a chapter pays for its stars and for its end, and leads back to a level', async () => {
  player = await Player.start();
  await player.findLobby();
  player.change((context) => {
    context.player.set(Level.passed, 12);
    context.player.set(Level.stars, Array(12).fill(2));
  });
  await player.press('btn_copy_reward');
  await player.press('btn_l');
  await player.press('btn_onekey');
  await player.press('GetAwardMain/list_reward/CC_ItemB');
  await player.press('ChapterRewardMain/btn_reward');
  await player.press('GetAwardMain/img_bg', 0.03);
  expect(player.data(Level.chapters)).toEqual([1]);
  expect(player.data(Level.claimed(0))).toHaveLength(20);
  await player.press('btn_jumplast');
  await expect.poll(async () => (await player.find('txt_level')).text).toBe('d1g');
});
