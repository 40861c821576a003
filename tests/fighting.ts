// What every player does in a battle.

import { PaidCards } from '../src/data/cells';
import { rowsOf } from '../src/data/tables';
import type { Player } from './player';

const CARD = /\/B_BattleRoguelikeItem$/;
const PRIVILEGE_CARD = 1;
/** After so many looks at a clock that doesn't move, a battle stands still. */
const STANDS_STILL = 200;

/** Stamina of a new player. */
export const afterOneBattle = (): string => {
  const [{ staminaToplimit: full }] = rowsOf('staminaSetting');
  return `${full - rowsOf('chapterSetting')[1].cost}/${full}`;
};

/** Takes the middle one of the offered cards, if there are any. */
async function pickCard(player: Player): Promise<boolean> {
  const cards = (await player.tree()).filter(({ path }) => CARD.test(path));
  if (cards.length > 0) await player.pressAt(cards[Math.floor(cards.length / 2)]);
  return cards.length > 0;
}
/** The first cards are offered as soon as the battle has begun, and count when all of them lie there. */
export async function enterBattle(player: Player): Promise<void> {
  await player.press('btn_fight');
  await player.find('comp_titleCopy/txt_time');
  while (!(await pickCard(player))) await player.pause(100);
  while (await pickCard(player)) await player.pause(100);
  await player.find('B_BattleCardComp/comp_bar');
}
/** However long it takes: as long as its clock goes on, the battle does. */
async function fight(player: Player): Promise<void> {
  let time: string | null | undefined;
  for (let still = 0; still < STANDS_STILL; still++) {
    const seen = await player.tree();
    if (seen.some(({ path }) => path.startsWith('BattleResultMain'))) return;
    await pickCard(player);
    const now = seen.find(({ path }) => path.endsWith('comp_titleCopy/txt_time'))?.text;
    if (now !== time) still = 0;
    time = now;
    await player.pause(200);
  }
  throw new Error(`the battle stands still at ${time}`);
}

/** With this card battles go three times as fast. */
const buyHurry = (player: Player): void =>
  player.change((context) =>
    context.player.set(PaidCards.at(PRIVILEGE_CARD), {
      endTime: context.now + 3_600_000,
      lastTakeRewardTime: 0,
    }),
  );
/** From the lobby to the result. */
export async function winFirstLevel(player: Player): Promise<void> {
  buyHurry(player);
  await enterBattle(player);
  for (let presses = 0; presses < 2; presses++) await player.press('btn_speed');
  await fight(player);
}
