import { DateUtil } from '../../../base/dateUtil';
import type { CellType, FeatureId } from '../../../base/ids';
import { Sign } from '../../../data/cells';
import { SIGN_WEEK, SignInData } from '../../../data/featureData';
import { ModuleId } from '../../../data/features';
import type { AddSignUpSettingRow, SignUpSettingRow } from '../../../data/rows';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { FeatureService, onReward, type RewardCallback } from '../featureService';

/** The rewards for the total of days are shown in blocks of this size. */
const BLOCK = 5;

/** Rewards for coming every day: seven in turn, and more for the total of days. */
export class SignInService extends FeatureService {
  declare readonly fires: FeatureService['fires'] & { SIGN_INFO_CHANGE: null };
  override getModuleId(): FeatureId {
    return ModuleId.SignIn;
  }
  override getGenDataType(): CellType {
    return Sign.type;
  }
  protected override onCellChanged(): void {
    this.fire('SIGN_INFO_CHANGE');
  }
  protected override onNextDay(): void {
    this.fire('SIGN_INFO_CHANGE');
  }

  get dailySignPhase(): number {
    return this.read(Sign.phase);
  }
  get lastSignTime(): number {
    return this.read(Sign.lastTime);
  }
  get totalSignDay(): number {
    return this.read(Sign.total);
  }
  get totalSignPhase(): number {
    return this.read(Sign.totalPhase);
  }
  get totalSignRewardIds(): readonly number[] {
    return this.read(Sign.claimed);
  }
  get todayIsSign(): boolean {
    return DateUtil.checkSameDay(this.lastSignTime, DateUtil.getServerTimeInMs());
  }
  /** How many days of this week are signed. A full week is shown until midnight. */
  get dailySignDay(): number {
    const day = this.read(Sign.count) % SIGN_WEEK;
    return day === 0 && this.todayIsSign ? SIGN_WEEK : day;
  }
  checkDayIsSign(day: number): boolean {
    return this.dailySignDay >= day;
  }
  get dailySignConfigs(): SignUpSettingRow[] {
    return SignInData.getDailySignCfgsByPhase(this.dailySignPhase);
  }
  /** The block of rewards to show: the one with the first reward that isn't claimed, else the last one. */
  get totalSignConfigs(): AddSignUpSettingRow[] {
    const rows = SignInData.getTotalSignCfgsByPhase(this.totalSignPhase);
    const claimed = this.totalSignRewardIds;
    const next = rows.findIndex(({ id }) => !claimed.includes(id));
    const at = next < 0 ? rows.length - 1 : next;
    const start = Math.max(0, at - (at % BLOCK));
    return rows.slice(start, start + BLOCK);
  }
  get haveReward(): boolean {
    const claimed = this.totalSignRewardIds;
    const days = this.totalSignDay;
    return (
      !this.todayIsSign ||
      this.totalSignConfigs.some(({ id, addSignUpDays }) => addSignUpDays <= days && !claimed.includes(id))
    );
  }

  reqSign(callback: RewardCallback = null): void {
    ProtoSendHelper.instance.UserSign(onReward('reqSign error', (reward) => callback?.(0, reward)));
  }
  getReward(id: number, callback: RewardCallback = null): void {
    ProtoSendHelper.instance.TakeSignAddUpReward(
      id,
      onReward('TakeSignAddUpReward error', (reward) => callback?.(0, reward)),
    );
  }
}
