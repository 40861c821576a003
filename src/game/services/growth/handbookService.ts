import type { StoredValueType } from '../../../base/ids';
import { type BonusSums, getHandbookBonuses } from '../../../data/bonuses';
import { HandbookData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import type { Prop } from '../../../data/props';
import { AttrData } from '../../../data/roleData';
import type { HandbookRewardRow } from '../../../data/rows';
import { Handbook, PlayerValues } from '../../../data/storedValues';
import { rowsOf } from '../../../data/tables';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { getGlobalGenData, getUserGenData, serviceOf } from '../../registry/serviceMgr';
import {
  createRewardHandler,
  createSuccessHandler,
  FeatureService,
  onDataChange,
  type ResultCallback,
  type RewardCallback,
  withOptimisticValue,
} from '../featureService';

/** Handbook of heroes. New stars score points, and the rewards for these points strengthen all heroes. */
export class HandbookService extends FeatureService {
  declare readonly eventTypes: FeatureService['eventTypes'] & {
    HANDBOOK_REWARD_CHANGE: null;
    HANDBOOK_SCORE_CHANGE: null;
  };
  override getModuleId(): FeatureId {
    return FeatureId.Handbook;
  }
  override getGenDataType(): StoredValueType {
    return Handbook.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    onDataChange((type, id) => {
      if (type === PlayerValues.type && id === PlayerValues.handbookRewardCount.id)
        this.fire('HANDBOOK_REWARD_CHANGE');
    });
  }
  protected override onStoredValueChanged(): void {
    this.fire('HANDBOOK_SCORE_CHANGE');
  }

  get totalScore(): number {
    return this.read(Handbook.score);
  }
  /** Number of claimed rewards. */
  get rewardIndex(): number {
    return getGlobalGenData(PlayerValues.handbookRewardCount);
  }
  /** Next reward. */
  get rewardCfg(): HandbookRewardRow | undefined {
    return HandbookData.rewardCfgs[this.rewardIndex];
  }
  /** `level` is the number of stars that were added to the score. */
  getHandbookInfo(heroId: number): { heroId: number; level: number } {
    return this.read(Handbook.hero(heroId));
  }
  /** Returns whether the hero has stars that weren't added to the score. */
  heroCanGetScore(heroId: number): boolean {
    const hero = serviceOf('HeroService').getHeroInfoById(heroId);
    const { level: countedStars } = this.getHandbookInfo(heroId);
    return hero !== null && countedStars < hero.starCur;
  }
  get handbookTeamAttrMap(): BonusSums {
    return getHandbookBonuses(getUserGenData());
  }
  /** True if the handbook has a badge, because the player can claim a reward or add stars to the score. */
  get showRed(): boolean {
    // The name of a reward is the required score.
    const requiredScore = Number(this.rewardCfg?.name ?? Number.POSITIVE_INFINITY);
    return (
      this.totalScore >= requiredScore ||
      rowsOf('heroBasicSetting').some(({ id }) => this.heroCanGetScore(id))
    );
  }

  /** Adds one star of a hero to the score. */
  reqHeroStarScore(heroId: number, callback: ResultCallback = null): void {
    const { level } = this.getHandbookInfo(heroId);
    const onReply = createSuccessHandler('IllustratedHandbookHeroUpStar error=', callback);
    ProtoSendHelper.instance.IllustratedHandbookHeroUpStar(
      heroId,
      withOptimisticValue(Handbook.hero(heroId), { heroId, level: level + 1 }, onReply),
    );
  }
  reqGetReward(callback: RewardCallback = null): void {
    ProtoSendHelper.instance.IllustratedHandbookTakeTotalStarReward(
      createRewardHandler('IllustratedHandbookTakeTotalStarReward error=', callback),
    );
  }

  // All below is unused so far, meant for screens that show the bonuses of the claimed rewards.
  get allAttrArr(): Prop[] {
    return HandbookData.rewardCfgs
      .slice(0, this.rewardIndex)
      .flatMap(({ propsAdd }) => AttrData.transformProps(propsAdd));
  }
  get attrMap(): Record<number, Prop> {
    return Object.fromEntries(
      Object.entries(this.handbookTeamAttrMap).map(([id, propValue]) => [
        id,
        { propType: Number(id), propValue, targetType: 0 },
      ]),
    );
  }
}
