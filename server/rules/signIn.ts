import { DateUtil } from '../../src/base/dateUtil';
import { SIGN_IN_DAYS_PER_WEEK, SignInData } from '../../src/data/featureData';
import { FeatureId } from '../../src/data/features';
import { SignIn } from '../../src/data/storedValues';
import type { RequestContext } from '../net/requestContext';
import { throwRequestError } from '../net/requestHandler';
import { grant } from './common/materials';
import { requireFeature } from './common/modules';

/**
 * Starts the next week of rewards on a new day, not right after the seventh reward. The last week repeats.
 */
export function updateSignInWeek({ player }: RequestContext): void {
  const week = 1 + Math.floor(player.get(SignIn.weeklyRewardDays) / SIGN_IN_DAYS_PER_WEEK);
  const lastWeek = SignInData.dailySignCfgs.at(-1)!.stage;
  if (week > 1) player.set(SignIn.weekNumber, Math.min(week, lastWeek));
}

export const signInHandlers = requireFeature(FeatureId.SignIn, {
  UserSign(context) {
    const { player, now } = context;
    if (DateUtil.checkSameDay(player.get(SignIn.lastTime), now)) throwRequestError('signed in today');
    const count = player.get(SignIn.weeklyRewardDays);
    const week = player.get(SignIn.weekNumber);
    const row =
      SignInData.getDailySignCfgsByPhase(week)[count % SIGN_IN_DAYS_PER_WEEK] ??
      throwRequestError(`no day ${count}`);
    player.set(SignIn.weeklyRewardDays, count + 1);
    player.set(SignIn.lastTime, now);
    player.set(SignIn.totalDays, player.get(SignIn.totalDays) + 1);
    return { reward: grant(context, row.reward) };
  },

  TakeSignAddUpReward(context, { rewardId }) {
    const { player } = context;
    const cycle = player.get(SignIn.cycleNumber);
    const rows = SignInData.getTotalSignCfgsByPhase(cycle);
    const row = rows.find(({ id }) => id === rewardId) ?? throwRequestError(`no reward ${rewardId}`);
    const claimedIds = player.get(SignIn.claimedTotalDaysRewards);
    if (claimedIds.includes(rewardId) || player.get(SignIn.totalDays) < row.addSignUpDays)
      throwRequestError(`reward ${rewardId} can't be claimed`);
    const allClaimedIds = [...claimedIds, rewardId];
    player.set(SignIn.claimedTotalDaysRewards, allClaimedIds);
    const nextRows = SignInData.getTotalSignCfgsByPhase(cycle + 1);
    if (nextRows.length > 0 && rows.every(({ id }) => allClaimedIds.includes(id)))
      player.set(SignIn.cycleNumber, cycle + 1);
    return { reward: grant(context, row.reward) };
  },
});
