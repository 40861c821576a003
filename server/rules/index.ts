// The rules of all features.

import type { RawRule } from '../game';
import { logError } from '../log';
import type { TransactionContext } from '../net/requestContext';
import type { AllRules, Rules } from '../net/rules';
import type { Player } from '../player/player';
import { adventureRules, unlockOutposts } from './adventure';
import { cardRules } from './battle/cards';
import { cancelOutdatedBattle } from './battle/currentBattle';
import { levelRules } from './battle/levels';
import { resultRules } from './battle/results';
import { towerRules } from './battle/tower';
import { castleRules } from './castle';
import { chatRules } from './chat';
import { cheatRules } from './cheats';
import { applyElapsedTime } from './common/dailyReset';
import { updatePower } from './common/strength';
import { loadTables } from './common/tables';
import { equipmentRules } from './equipment';
import { friendRules } from './friends';
import { gemRules } from './gems';
import { guestRules } from './guests';
import { grantHeadFrames } from './headFrames';
import { handbookRules, heroRules } from './heroes';
import { lotteryRules } from './lottery';
import { mailRules } from './mail';
import { materialRawRules, materialRules } from './materials';
import { medalRules } from './medals';
import { mineRules, updateMine } from './mine';
import { paymentRules } from './payments';
import { rankRules } from './ranks';
import { researchRules } from './research';
import { shopRules } from './shop';
import { signRules, updateSignPhase } from './sign';
import { soldierRules } from './soldiers';
import { staminaRules } from './stamina';
import { systemRules } from './system';
import { tacticsRules } from './tactics';
import { taskRules } from './tasks';
import { userRules } from './user';
import { startWeeklyActivity } from './weekly';

export { confirmOrder } from './payments';

/** Called before a player's changes are saved. Updates derived values. */
export function beforeSave(player: Player): void {
  try {
    player.recompute(() => updatePower(player));
  } catch (error) {
    // If a hero is corrupt, keep the old power, so that the request still succeeds.
    logError('power', error, `player ${player.uid}`);
  }
}

/** Request names of any of the rules in a union. `R extends R` distributes over its members. */
type RequestsOf<R> = R extends R ? keyof R : never;
/** Names of requests that more than one file handles. */
type DuplicateRequests<All> = All extends [infer R, ...infer More]
  ? (keyof R & RequestsOf<More[number]>) | DuplicateRequests<More>
  : never;
type MergedRules<All> = All extends [infer R, ...infer More] ? R & MergedRules<More> : unknown;

/** Merges the rules of all files. Doesn't compile if two files handle the same request. */
const mergeRules = <const All extends Rules[]>(
  ...all: [DuplicateRequests<All>] extends [never]
    ? All
    : { [I in keyof All]: `two rules for ${DuplicateRequests<All>}` }
) => Object.assign({}, ...all) as MergedRules<All>;

export const rules = mergeRules(
  userRules,
  mailRules,
  materialRules,
  staminaRules,
  taskRules,
  signRules,
  shopRules,
  levelRules,
  resultRules,
  towerRules,
  cardRules,
  adventureRules,
  chatRules,
  friendRules,
  gemRules,
  lotteryRules,
  mineRules,
  paymentRules,
  rankRules,
  soldierRules,
  tacticsRules,
  heroRules,
  handbookRules,
  castleRules,
  cheatRules,
  equipmentRules,
  guestRules,
  medalRules,
  researchRules,
) satisfies AllRules;
export const rawRules: Record<string, RawRule> = { ...systemRules, ...materialRawRules };

/** Called before every request. Applies everything that time has changed. */
export function beforeRequest(context: TransactionContext): void {
  loadTables();
  if (applyElapsedTime(context)) updateSignPhase(context);
  unlockOutposts(context);
  updateMine(context);
  startWeeklyActivity(context);
  grantHeadFrames(context);
  cancelOutdatedBattle(context);
}
