import { afterEach, expect, it } from 'vitest';
import { grant } from '../server/rules/common/materials';
import { Items, Level, Outposts, Teams, Tower } from '../src/data/cells';
import { Item } from '../src/data/items';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

const HEROES = [104, 203, 304, 403, 503];
async function begin(mainLevel: number): Promise<void> {
  player = await Player.start();
  await player.findLobby();
  player.change((context) => {
    context.player.set(Level.passed, mainLevel);
    for (const id of HEROES) grant(context, `6:${id}:1`);
  });
  await player.press('group_menu', 5.5 / 6);
}

it('an outpost is raised and gets its heroes', async () => {
  await begin(20);
  player.change((context) => {
    grant(context, '1:1:100000');
    grant(context, '2:14:1000');
  });
  await player.press('comp_fmc/btn_entry');
  await player.press('AdventureBuildingsMain/btn_oneKey');
  await expect
    .poll(() => player.data(Outposts.at(4)))
    .toMatchObject({ sendTaskHero: { 1: expect.any(Number), 2: expect.any(Number) } });
});

it('the tower: five heroes, five cards, then the battle; one ticket lets in until the run is over', async () => {
  await begin(20);
  player.change((context) => {
    context.player.set(Items.at(Item.towerTicket), 1);
    context.player.set(Teams.at(0), {
      formationId: 0,
      formationName: '',
      heroIdList: [...HEROES, 0, 0, 0],
      skillList: [],
      battleForce: 0,
    });
  });
  await player.press('comp_zz/btn_entry');
  await player.press('M_CampaignCellComp/txt_layer');
  const choose = async (title: string, count: number): Promise<void> => {
    await expect.poll(async () => (await player.find('txt_title')).text).toContain(title);
    const cards = (await player.tree()).filter(({ path }) => path.endsWith('RoguelikeChooseItem'));
    for (const card of cards.slice(0, count)) await player.pressAt(card);
    await player.press('ChallengeAbyssMain/btn_ok');
  };
  await choose('(0/5)', 5);
  for (let pick = 0; pick < 5; pick++) {
    if (pick % 3 === 0) {
      await player.press('ChallengeAbyssMain/btn_quite');
      await player.press('M_CampaignCellComp/txt_layer');
      await choose('(5/5)', 0);
    }
    // The server judges the battle before only now: the choice of cards begins anew.
    if (pick === 4) {
      player.change((context) => context.player.set(Tower.top, 2));
      await choose('(5/5)', 0);
    }
    await choose(`升级 (${pick}/5)`, 1);
  }
  await player.find('comp_titleCopy/txt_time');
});
