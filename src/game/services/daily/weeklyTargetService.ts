import type { StoredValueType } from '../../../base/ids';
import { WeeklyTargetData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { ProductKind } from '../../../data/products';
import type { PackRow, ShopProductRow, WeeklyTargetRewardRow } from '../../../data/rows';
import { ActivityData, PayData } from '../../../data/shopData';
import { WeeklyTarget } from '../../../data/storedValues';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf } from '../../registry/serviceMgr';
import { FeatureService } from '../featureService';

/** Event of the week: actions score points, and each target score earns a reward. Restarts after the last target. */
export class WeeklyTargetService extends FeatureService {
  declare readonly eventTypes: FeatureService['eventTypes'] & { ACT_INFO_CHANGE: null };
  private _lastScore = 0;

  override getModuleId(): FeatureId {
    return FeatureId.WeeklyTarget;
  }
  override getGenDataType(): StoredValueType {
    return WeeklyTarget.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    this._lastScore = this.score;
  }
  protected override onStoredValueChanged(id: number): void {
    if (id === WeeklyTarget.targetId.id) this._lastScore = 0;
    if (this.activityId === 0) return;
    // The last target ends the round. Show it as reached now, because the score of the next round arrives after this.
    if (id === WeeklyTarget.round.id && this.round > 0)
      this.showScore(this.getTargetTasks(this.activityId).at(-1)?.demand ?? 0);
    if (id === WeeklyTarget.score.id) this.showScore(this.score);
    this.fire('ACT_INFO_CHANGE');
  }
  /** Animates the score if it has increased. */
  private showScore(currScore: number): void {
    const oldScore = this._lastScore;
    this._lastScore = currScore;
    // A new week or round has reset the score.
    if (currScore <= oldScore) return;
    const task = this.getTargetTasks(this.activityId).find(
      ({ demand: requiredScore }) => requiredScore > oldScore,
    );
    if (task) GameModuleMgr.me.openModule(FeatureId.WeeklyTargetScore, { oldScore, currScore, task });
  }

  /** Kind of this week's event, a `WeeklyTargetKind`, or 0. The `actId` in tables is the ID of its row instead. */
  get activityId(): number {
    return this.read(WeeklyTarget.targetId);
  }
  get endTime(): number {
    return this.read(WeeklyTarget.endTime);
  }
  get round(): number {
    return this.read(WeeklyTarget.round);
  }
  get score(): number {
    return this.read(WeeklyTarget.score);
  }
  get roundLimit(): number {
    return WeeklyTargetData.getBasicCfgByType(this.activityId)?.round ?? 0;
  }
  canOpenModule(): boolean {
    return this.activityId !== 0;
  }

  /** Returns a new array with the targets of an event, sorted by required score. */
  getTargetTasks(eventKind: number): WeeklyTargetRewardRow[] {
    const eventRow = WeeklyTargetData.getBasicCfgByType(eventKind);
    return eventRow
      ? WeeklyTargetData.getRewardCfgsByActId(eventRow.id).sort((a, b) => a.demand - b.demand)
      : [];
  }
  /** Targets of this week's event, unreached ones first. */
  get currTargetTaskCfgs(): WeeklyTargetRewardRow[] {
    const getSortKey = ({ demand: requiredScore }: WeeklyTargetRewardRow): number =>
      Number(requiredScore <= this.score);
    return this.getTargetTasks(this.activityId).sort((a, b) => getSortKey(a) - getSortKey(b));
  }
  getTargetGiftCfgs(eventKind: number): PackRow[] {
    return ActivityData.getActCfgByActId(eventKind) ?? [];
  }
  /** Packs of this week's event, sold-out ones last. */
  get currTargetGiftCfgs(): PackRow[] {
    const getSortKey = ({ id }: PackRow): number => Number(this.getGiftSurplusBuyCount(id) === 0);
    return [...this.getTargetGiftCfgs(this.activityId)].sort(
      (a, b) => getSortKey(a) - getSortKey(b) || a.id - b.id,
    );
  }
  getPayConfig(packId: number): ShopProductRow | undefined {
    return PayData.getOneProductCfg(ProductKind.pack, packId);
  }
  getGiftSurplusBuyCount(packId: number): number {
    return serviceOf('GiftActivityService').getRemainingPurchases(packId);
  }
  get haveFreeGift(): boolean {
    return this.getTargetGiftCfgs(this.activityId).some(
      ({ id, typeParameter: priceInYuan }) => priceInYuan <= 0 && this.getGiftSurplusBuyCount(id) > 0,
    );
  }

  // All below is unused so far, meant for screens that show the points of a hero or an ore.
  get rewardIndex(): number {
    return this.read(WeeklyTarget.rewardCount);
  }
  getScoreByHeroId(heroId: number): number {
    return WeeklyTargetData.getHeroPoints(heroId);
  }
  getScoreByMineReward(materialType: number, id: number): number {
    return WeeklyTargetData.getOrePoints(materialType, id);
  }
}
