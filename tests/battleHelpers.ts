import { PaidCards } from '../src/data/storedValues';
import { rowsOf } from '../src/data/tables';
import type { Player } from './player';

const CARD_PATH = /\/B_BattleRoguelikeItem$/;
const TRIPLE_SPEED_CARD = 1;
/** Checks without progress of the battle clock until the test fails. */
const MAX_STALLED_CHECKS = 200;

/** Returns the stamina display of a new player after one battle, for example "25/30". */
export const staminaAfterOneBattle = (): string => {
  const [{ staminaToplimit: maxStamina }] = rowsOf('staminaSetting');
  return `${maxStamina - rowsOf('chapterSetting')[1].cost}/${maxStamina}`;
};

/** Picks the middle one of the offered cards. Returns false if none are offered. */
async function pickCard(player: Player): Promise<boolean> {
  const cards = (await player.listObjects()).filter(({ path }) => CARD_PATH.test(path));
  if (cards.length > 0) await player.clickObject(cards[Math.floor(cards.length / 2)]);
  return cards.length > 0;
}
/** Starts a battle and picks the first cards, which are offered immediately. */
export async function enterBattle(player: Player): Promise<void> {
  await player.click('btn_fight');
  await player.find('B_BattleRoguelikeItem');
  while (await pickCard(player)) await player.pause(100);
  await player.find('B_BattleCardComp/comp_bar');
}
/** Picks cards until the result is displayed. Has no time limit while the battle clock advances. */
async function playUntilResult(player: Player): Promise<void> {
  let time: string | null | undefined;
  for (let stalledChecks = 0; stalledChecks < MAX_STALLED_CHECKS; stalledChecks++) {
    const objects = await player.listObjects();
    if (objects.some(({ path }) => path.startsWith('BattleResultMain'))) return;
    await pickCard(player);
    const currentTime = objects.find(({ path }) => path.endsWith('comp_titleCopy/txt_time'))?.text;
    if (currentTime !== time) stalledChecks = 0;
    time = currentTime;
    await player.pause(200);
  }
  throw new Error(`the battle has stopped at ${time}`);
}

/** Grants the paid card that unlocks triple battle speed. */
const grantTripleSpeed = (player: Player): void =>
  player.changeData((context) =>
    context.player.set(PaidCards.byId(TRIPLE_SPEED_CARD), {
      endTime: context.now + 3_600_000,
      lastTakeRewardTime: 0,
    }),
  );
/** Plays the first level at triple speed, from the lobby to the result. */
export async function winFirstLevel(player: Player): Promise<void> {
  grantTripleSpeed(player);
  await enterBattle(player);
  for (let clicks = 0; clicks < 2; clicks++) await player.click('btn_speed');
  await playUntilResult(player);
}
