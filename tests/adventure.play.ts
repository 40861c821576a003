import { afterEach, expect, it } from 'vitest';
import { grant } from '../server/rules/common/materials';
import { Item } from '../src/data/items';
import { Items, Level, Outposts, Teams, Tower } from '../src/data/storedValues';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

const HERO_IDS = [104, 203, 304, 403, 503];
async function startWithLevel(level: number): Promise<void> {
  player = await Player.start();
  await player.waitForLobby();
  player.changeData((context) => {
    context.player.set(Level.lastWonLevel, level);
    for (const id of HERO_IDS) grant(context, `6:${id}:1`);
  });
  await player.openLobbyPage('AdventureMain');
}

it('an outpost is built, and heroes are assigned to it automatically', async () => {
  await startWithLevel(20);
  player.changeData((context) => {
    grant(context, '1:1:100000');
    grant(context, '2:14:1000');
  });
  await player.click('comp_fmc/btn_entry');
  await player.click('AdventureBuildingsMain/btn_oneKey');
  await expect
    .poll(() => player.getData(Outposts.byId(4)))
    .toMatchObject({ sendTaskHero: { 1: expect.any(Number), 2: expect.any(Number) } });
});

it('a tower run starts after picking five heroes and five cards, and can be interrupted without a second ticket', async () => {
  await startWithLevel(20);
  player.changeData((context) => {
    context.player.set(Items.byId(Item.towerTicket), 1);
    context.player.set(Teams.byId(0), {
      formationId: 0,
      formationName: '',
      heroIdList: [...HERO_IDS, 0, 0, 0],
      skillList: [],
      battleForce: 0,
    });
  });
  await player.click('comp_zz/btn_entry');
  await player.click('M_CampaignCellComp/txt_layer');
  const pickCards = async (expectedTitle: string, cardCount: number): Promise<void> => {
    await expect.poll(async () => (await player.find('txt_title')).text).toContain(expectedTitle);
    const cards = (await player.listObjects()).filter(({ path }) => path.endsWith('RoguelikeChooseItem'));
    for (const card of cards.slice(0, cardCount)) await player.clickObject(card);
    await player.click('ChallengeAbyssMain/btn_ok');
  };
  await pickCards('(0/5)', 5);
  for (let pick = 0; pick < 5; pick++) {
    if (pick % 3 === 0) {
      await player.click('ChallengeAbyssMain/btn_quite');
      await player.click('M_CampaignCellComp/txt_layer');
      await pickCards('(5/5)', 0);
    }
    // An earlier battle is verified late and changes the record, so the dialog starts again with the heroes.
    if (pick === 4) {
      player.changeData((context) => context.player.set(Tower.highestFloor, 2));
      await pickCards('(5/5)', 0);
    }
    await pickCards(`升级 (${pick}/5)`, 1);
  }
  await player.find('comp_titleCopy/txt_time');
});
