// The request handlers of all features.

import type { BinaryHandler } from '../game';
import { logError } from '../log';
import type { TransactionContext } from '../net/requestContext';
import type { AllHandlers, RequestHandlers } from '../net/requestHandler';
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

/** Request names of any of the handler maps in a union. `R extends R` distributes over its members. */
type RequestsOf<R> = R extends R ? keyof R : never;
/** Names of requests that more than one file handles. */
type DuplicateRequests<All> = All extends [infer R, ...infer More]
  ? (keyof R & RequestsOf<More[number]>) | DuplicateRequests<More>
  : never;
type MergedHandlers<All> = All extends [infer R, ...infer More] ? R & MergedHandlers<More> : unknown;

/** Merges the request handlers of all files. Doesn't compile if two files handle the same request. */
const mergeHandlers = <const All extends RequestHandlers[]>(
  ...all: [DuplicateRequests<All>] extends [never]
    ? All
    : { [I in keyof All]: `two handlers for ${DuplicateRequests<All>}` }
) => Object.assign({}, ...all) as MergedHandlers<All>;

export const requestHandlers = mergeHandlers(
  userHandlers,
  mailHandlers,
  materialHandlers,
  staminaHandlers,
  taskHandlers,
  signInHandlers,
  shopHandlers,
  levelHandlers,
  battleResultHandlers,
  towerHandlers,
  cardHandlers,
  adventureHandlers,
  chatHandlers,
  friendHandlers,
  gemHandlers,
  lotteryHandlers,
  mineHandlers,
  paymentHandlers,
  rankingHandlers,
  soldierHandlers,
  tacticsHandlers,
  heroHandlers,
  handbookHandlers,
  castleHandlers,
  cheatHandlers,
  equipmentHandlers,
  guestHandlers,
  medalHandlers,
  researchHandlers,
) satisfies AllHandlers;
export const binaryHandlers: Record<string, BinaryHandler> = { ...systemHandlers, ...materialBinaryHandlers };

/** Called before every request. Applies everything that time has changed. */
export function beforeRequest(context: TransactionContext): void {
  if (applyElapsedTime(context)) updateSignInWeek(context);
  unlockOutposts(context);
  updateMine(context);
  startWeeklyActivity(context);
  grantProfileFrames(context);
}
