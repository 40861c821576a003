import { DateUtil } from '../../src/base/dateUtil';
import { Sign } from '../../src/data/cells';
import { SIGN_WEEK, SignInData } from '../../src/data/featureData';
import { ModuleId } from '../../src/data/features';
import type { RequestContext } from '../net/requestContext';
import { refuse } from '../net/rules';
import { grant } from './common/materials';
import { requireFeature } from './common/modules';

/**
 * Starts the next week of rewards on a new day, not right after the seventh reward. The last week repeats.
 */
export function updateSignPhase({ player }: RequestContext): void {
  const phase = 1 + Math.floor(player.get(Sign.count) / SIGN_WEEK);
  const lastPhase = SignInData.dailySignCfgs.at(-1)!.stage;
  if (phase > 1) player.set(Sign.phase, Math.min(phase, lastPhase));
}

export const signRules = requireFeature(ModuleId.SignIn, {
  UserSign(context) {
    const { player, now } = context;
    if (DateUtil.checkSameDay(player.get(Sign.lastTime), now)) refuse('signed in today');
    const count = player.get(Sign.count);
    const phase = player.get(Sign.phase);
    const row = SignInData.getDailySignCfgsByPhase(phase)[count % SIGN_WEEK] ?? refuse(`no day ${count}`);
    player.set(Sign.count, count + 1);
    player.set(Sign.lastTime, now);
    player.set(Sign.total, player.get(Sign.total) + 1);
    return { reward: grant(context, row.reward) };
  },

  TakeSignAddUpReward(context, { rewardId }) {
    const { player } = context;
    const phase = player.get(Sign.totalPhase);
    const rows = SignInData.getTotalSignCfgsByPhase(phase);
    const row = rows.find(({ id }) => id === rewardId) ?? refuse(`no reward ${rewardId}`);
    const claimed = player.get(Sign.claimed);
    if (claimed.includes(rewardId) || player.get(Sign.total) < row.addSignUpDays)
      refuse(`reward ${rewardId} can't be claimed`);
    const allClaimed = [...claimed, rewardId];
    player.set(Sign.claimed, allClaimed);
    const nextRows = SignInData.getTotalSignCfgsByPhase(phase + 1);
    if (nextRows.length > 0 && rows.every(({ id }) => allClaimed.includes(id)))
      player.set(Sign.totalPhase, phase + 1);
    return { reward: grant(context, row.reward) };
  },
});
