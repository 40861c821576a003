import { DateUtil } from '../../../base/dateUtil';
import type { StoredValueType } from '../../../base/ids';
import { SIGN_IN_DAYS_PER_WEEK, SignInData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import type { SignInRewardRow, TotalSignInRewardRow } from '../../../data/rows';
import { SignIn } from '../../../data/storedValues';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { createRewardHandler, FeatureService, type RewardCallback } from '../featureService';

/** Rewards for the total number of days are shown in groups of this size. */
const GROUP_SIZE = 5;

/**
 * Rewards the player for signing in. Each day of a week has a reward, and the total number of days has others, which come in
 * cycles. Some names call both a week and a cycle a phase.
 */
export class SignInService extends FeatureService {
  declare readonly eventTypes: FeatureService['eventTypes'] & { SIGN_INFO_CHANGE: null };
  override getModuleId(): FeatureId {
    return FeatureId.SignIn;
  }
  override getGenDataType(): StoredValueType {
    return SignIn.type;
  }
  protected override onStoredValueChanged(): void {
    this.fire('SIGN_INFO_CHANGE');
  }
  protected override onNextDay(): void {
    this.fire('SIGN_INFO_CHANGE');
  }

  /** Number of the current week, because each week has other rewards. */
  get dailySignPhase(): number {
    return this.read(SignIn.weekNumber);
  }
  get lastSignTime(): number {
    return this.read(SignIn.lastTime);
  }
  get totalSignDay(): number {
    return this.read(SignIn.totalDays);
  }
  /** Number of the current cycle of rewards for the total number of days. */
  get totalSignPhase(): number {
    return this.read(SignIn.cycleNumber);
  }
  /** IDs of the claimed rewards for a number of signed days. */
  get totalSignRewardIds(): readonly number[] {
    return this.read(SignIn.claimedTotalDaysRewards);
  }
  /** True if the player has signed in today. */
  get todayIsSign(): boolean {
    return DateUtil.checkSameDay(this.lastSignTime, DateUtil.getServerTimeInMs());
  }
  /** Number of signed days in this week. A full week is shown until midnight. */
  get dailySignDay(): number {
    const signedDays = this.read(SignIn.weeklyRewardDays) % SIGN_IN_DAYS_PER_WEEK;
    return signedDays === 0 && this.todayIsSign ? SIGN_IN_DAYS_PER_WEEK : signedDays;
  }
  /** Returns whether a day of this week is signed. */
  checkDayIsSign(day: number): boolean {
    return this.dailySignDay >= day;
  }
  get dailySignConfigs(): SignInRewardRow[] {
    return SignInData.getDailySignCfgsByPhase(this.dailySignPhase);
  }
  /** Group of rewards to show: the one with the first unclaimed reward, or the last group. */
  get totalSignConfigs(): TotalSignInRewardRow[] {
    const rows = SignInData.getTotalSignCfgsByPhase(this.totalSignPhase);
    const claimedIds = this.totalSignRewardIds;
    const firstUnclaimedIndex = rows.findIndex(({ id }) => !claimedIds.includes(id));
    const index = firstUnclaimedIndex < 0 ? rows.length - 1 : firstUnclaimedIndex;
    const start = Math.floor(index / GROUP_SIZE) * GROUP_SIZE;
    return rows.slice(start, start + GROUP_SIZE);
  }
  /** True if the player hasn't signed in today, or has earned a reward for the total number of days. */
  get haveReward(): boolean {
    const claimedIds = this.totalSignRewardIds;
    const signedDays = this.totalSignDay;
    return (
      !this.todayIsSign ||
      this.totalSignConfigs.some(
        ({ id, addSignUpDays }) => addSignUpDays <= signedDays && !claimedIds.includes(id),
      )
    );
  }

  reqSign(callback: RewardCallback = null): void {
    ProtoSendHelper.instance.UserSign(createRewardHandler('reqSign error', callback));
  }
  /** Claims the reward for a number of signed days. */
  getReward(id: number, callback: RewardCallback = null): void {
    ProtoSendHelper.instance.TakeSignAddUpReward(
      id,
      createRewardHandler('TakeSignAddUpReward error', callback),
    );
  }
}
