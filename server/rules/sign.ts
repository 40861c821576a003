import { DateUtil } from '../../src/base/dateUtil';
import { SignInData } from '../../src/game/data/featureData';
import { ModuleId } from '../../src/game/data/features';
import { type Rules, refuse } from '../net/rules';
import type { Turn } from '../net/turn';
import { Cell } from './ground/cells';
import { give } from './ground/materials';
import { requireOpen } from './ground/modules';

const Sign = { COUNT: 1, STAGE: 2, TIME: 3, DAYS: 4, REWARD_STAGE: 5, REWARDS: 6 } as const;
const DAYS = 7;

/** A new week of gifts begins with a new day, not with the seventh one; the last week comes again and again. */
export function beginSignWeek({ player }: Turn): void {
  const week = 1 + Math.floor(player.get(Cell.SIGN, Sign.COUNT, 0) / DAYS);
  const last = SignInData.dailySignCfgs.at(-1)!.stage;
  if (week > 1) player.set(Cell.SIGN, Sign.STAGE, Math.min(week, last));
}

export const signRules: Rules = {
  UserSign(turn) {
    const { player, now } = turn;
    requireOpen(player, ModuleId.SignIn);
    if (DateUtil.checkSameDay(player.get(Cell.SIGN, Sign.TIME, 0), now)) refuse('signed in today');
    const count = player.get(Cell.SIGN, Sign.COUNT, 0);
    const stage = player.get(Cell.SIGN, Sign.STAGE, 1);
    const row = SignInData.getDailySignCfgsByPhase(stage)[count % DAYS] ?? refuse(`no day ${count}`);
    player.set(Cell.SIGN, Sign.COUNT, count + 1);
    player.set(Cell.SIGN, Sign.TIME, now);
    player.set(Cell.SIGN, Sign.DAYS, player.get(Cell.SIGN, Sign.DAYS, 0) + 1);
    return { reward: give(turn, row.reward) };
  },

  TakeSignAddUpReward(turn, { rewardId }) {
    const { player } = turn;
    const stage = player.get(Cell.SIGN, Sign.REWARD_STAGE, 1);
    const rows = SignInData.getTotalSignCfgsByPhase(stage);
    const row = rows.find(({ id }) => id === rewardId) ?? refuse(`no reward ${rewardId}`);
    const taken = player.get<number[]>(Cell.SIGN, Sign.REWARDS, []);
    if (taken.includes(rewardId) || player.get(Cell.SIGN, Sign.DAYS, 0) < row.addSignUpDays)
      refuse(`reward ${rewardId} can't be taken`);
    const all = [...taken, rewardId];
    player.set(Cell.SIGN, Sign.REWARDS, all);
    const next = SignInData.getTotalSignCfgsByPhase(stage + 1);
    if (next.length > 0 && rows.every(({ id }) => all.includes(id)))
      player.set(Cell.SIGN, Sign.REWARD_STAGE, stage + 1);
    return { reward: give(turn, row.reward) };
  },
};
