// The request handlers of all features.

import type { BinaryHandler } from '../game';
import { logError } from '../log';
import type { TransactionContext } from '../net/requestContext';
import type { AllHandlers } from '../net/requestHandler';
import type { Player } from '../player/player';
import { adventureHandlers, unlockOutposts } from './adventure';
import { cardHandlers } from './battle/cards';
import { levelHandlers } from './battle/levels';
import { battleResultHandlers } from './battle/results';
import { towerHandlers, updateShownFloor } from './battle/tower';
import { castleHandlers } from './castle';
import { chatHandlers } from './chat';
import { cheatHandlers } from './cheats';
import { applyElapsedTime } from './common/dailyReset';
import { updateScores } from './common/strength';
import { equipmentHandlers } from './equipment';
import { friendHandlers } from './friends';
import { gemHandlers } from './gems';
import { guestHandlers } from './guests';
import { handbookHandlers, heroHandlers } from './heroes';
import { lotteryHandlers } from './lottery';
import { mailHandlers } from './mail';
import { materialBinaryHandlers, materialHandlers } from './materials';
import { medalHandlers } from './medals';
import { mineHandlers, updateMine } from './mine';
import { paymentHandlers } from './payments';
import { grantProfileFrames } from './profileFrames';
import { rankingHandlers } from './rankings';
import { researchHandlers } from './research';
import { shopHandlers } from './shop';
import { signInHandlers, updateSignInWeek } from './signIn';
import { soldierHandlers } from './soldiers';
import { staminaHandlers } from './stamina';
import { systemHandlers } from './system';
import { tacticsHandlers } from './tactics';
import { taskHandlers } from './tasks';
import { userHandlers } from './user';
import { startWeeklyActivity } from './weekly';

export { confirmOrder } from './payments';

/** Updates values that depend on other ones and on the rules. Called after loading and before saving a player. */
export function updateDerivedValues(player: Player): void {
  try {
    player.recompute(() => {
      updateShownFloor(player);
      updateScores(player);
    });
  } catch (error) {
    // If a hero is corrupt, keep the old values, so that the request still succeeds.
    logError('derived values', error, `player ${player.uid}`);
  }
}

export const requestHandlers = {
  ...userHandlers,
  ...mailHandlers,
  ...materialHandlers,
  ...staminaHandlers,
  ...taskHandlers,
  ...signInHandlers,
  ...shopHandlers,
  ...levelHandlers,
  ...battleResultHandlers,
  ...towerHandlers,
  ...cardHandlers,
  ...adventureHandlers,
  ...chatHandlers,
  ...friendHandlers,
  ...gemHandlers,
  ...lotteryHandlers,
  ...mineHandlers,
  ...paymentHandlers,
  ...rankingHandlers,
  ...soldierHandlers,
  ...tacticsHandlers,
  ...heroHandlers,
  ...handbookHandlers,
  ...castleHandlers,
  ...cheatHandlers,
  ...equipmentHandlers,
  ...guestHandlers,
  ...medalHandlers,
  ...researchHandlers,
} satisfies AllHandlers;
export const binaryHandlers: Record<string, BinaryHandler> = { ...systemHandlers, ...materialBinaryHandlers };

/** Called before every request. Applies everything that time has changed. */
export function beforeRequest(context: TransactionContext): void {
  const isNewDay = applyElapsedTime(context);
  if (isNewDay) updateSignInWeek(context);
  unlockOutposts(context);
  updateMine(context);
  startWeeklyActivity(context);
  grantProfileFrames(context);
}
