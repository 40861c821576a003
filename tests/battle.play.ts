import { afterEach, expect, it } from 'vitest';
import { Cell } from '../server/rules/ground/cells';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

const CARD = /\/M?B?_?BattleRoguelikeItem$/;
const numberOf = async (name: string): Promise<number> =>
  Number.parseInt((await player.find(name)).text!, 10);

/** Takes one of the offered cards whenever there are some, until the battle is over. */
async function fight(timeout: number): Promise<void> {
  for (const end = Date.now() + timeout; Date.now() < end; ) {
    const seen = await player.tree();
    if (seen.some(({ path }) => path.startsWith('BattleResultMain'))) return;
    const cards = seen.filter(({ path }) => CARD.test(path));
    if (cards.length > 0) await player.pressAt(cards[Math.floor(cards.length / 2)]);
    await player.page.waitForTimeout(300);
  }
  throw new Error('the battle did not end');
}

it('a new player wins the first level, is paid, and finds the second one open', async () => {
  player = await Player.start();
  await player.findLobby();
  const gold = await numberOf('comp_money1/txt_num');
  await player.press('btn_fight');
  await fight(360_000);
  await player.keepPicture('result');
  expect((await player.find('txt_time')).text).toMatch(/^0\d:\d\d$/);
  await player.press('btn_yes');
  expect((await player.find('txt_level')).text).toBe('d2g');
  expect(await numberOf('comp_money1/txt_num')).toBeGreaterThan(gold);
  expect(player.data(Cell.LEVEL, 1)).toBe(1);
}, 420_000);

it('whoever leaves in the middle of a battle comes back to a clean lobby', async () => {
  player = await Player.start();
  await player.findLobby();
  await player.press('btn_fight');
  await player.find('comp_titleCopy/txt_time');
  await player.page.reload();
  await player.press('btn_startGame');
  expect((await player.find('txt_level')).text).toBe('d1g');
  expect((await player.find('comp_money3/txt_num')).text).toBe('55/60');
});
