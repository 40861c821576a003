// All rules of the game, by feature.

import type { RawRule } from '../game';
import { logError } from '../log';
import type { AllRules, Rules } from '../net/rules';
import type { Deal } from '../net/turn';
import type { Player } from '../player/player';
import { adventureRules, openOutposts } from './adventure';
import { cardRules } from './battle/cards';
import { levelRules } from './battle/levels';
import { endCutOff } from './battle/open';
import { resultRules } from './battle/results';
import { towerRules } from './battle/tower';
import { castleRules } from './castle';
import { chatRules } from './chat';
import { cheatRules } from './cheats';
import { passTime } from './common/newDay';
import { updatePower } from './common/strength';
import { loadTables } from './common/tables';
import { equipmentRules } from './equipment';
import { friendRules } from './friends';
import { gemRules } from './gems';
import { guestRules } from './guests';
import { handbookRules, heroRules } from './heroes';
import { giveHonours } from './honours';
import { lotteryRules } from './lottery';
import { mailRules } from './mail';
import { materialRawRules, materialRules } from './materials';
import { medalRules } from './medals';
import { mineRules, openMine } from './mine';
import { paymentRules } from './payments';
import { rankRules } from './ranks';
import { researchRules } from './research';
import { shopRules } from './shop';
import { beginSignWeek, signRules } from './sign';
import { soldierRules } from './soldiers';
import { staminaRules } from './stamina';
import { systemRules } from './system';
import { tacticsRules } from './tactics';
import { taskRules } from './tasks';
import { userRules } from './user';
import { startWeek } from './weekly';

export { confirmOrder } from './payments';

/** Before a player's changes are kept: what follows from them. */
export function beforeKeeping(player: Player): void {
  try {
    updatePower(player);
  } catch (error) {
    // Who has a damaged hero keeps the old number, and can do all else.
    logError('power', error, `player ${player.uid}`);
  }
}

type NamesOf<R> = R extends R ? keyof R : never;
/** Names of requests for which more than one file has a rule. */
type Twice<All> = All extends [infer R, ...infer More]
  ? (keyof R & NamesOf<More[number]>) | Twice<More>
  : never;
type Joined<All> = All extends [infer R, ...infer More] ? R & Joined<More> : unknown;

/** Puts the rules of all files together. It doesn't compile when two files have a rule for the same request. */
const join = <const All extends Rules[]>(
  ...all: [Twice<All>] extends [never] ? All : { [I in keyof All]: `two rules for ${Twice<All>}` }
) => Object.assign({}, ...all) as Joined<All>;

export const rules = join(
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

/** Before every request: what time has brought since the last one. */
export function beforeTurn(turn: Deal): void {
  loadTables();
  if (passTime(turn)) beginSignWeek(turn);
  openOutposts(turn);
  openMine(turn);
  startWeek(turn);
  giveHonours(turn);
  endCutOff(turn);
}
