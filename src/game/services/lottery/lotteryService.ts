import { BonusItem, type BonusWrapper } from '../../../base/bonus';
import type { StoredValueType } from '../../../base/ids';
import { LotteryData, LotteryType } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import type { LotteryPoolRow } from '../../../data/rows';
import { LotteryPools, type StoredPool } from '../../../data/storedValues';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import { ServiceMgr, serviceOf } from '../../registry/serviceMgr';
import { createRewardHandler, FeatureService, type RewardCallback } from '../featureService';
import { isFeatureUnlocked } from '../moduleOpenService';

/** A pool with the costs of one draw and of ten. The player pays with tickets (`item`) or diamonds (`money`). */
export interface LotteryInfo extends StoredPool {
  lotteryType: number;
  cfg: LotteryPoolRow;
  itemCost1: BonusItem;
  itemCost10: BonusItem;
  moneyCost1: BonusItem;
  moneyCost10: BonusItem;
  itemCost1Enough: boolean;
  itemCost10Enough: boolean;
  moneyCost1Enough: boolean;
  moneyCost10Enough: boolean;
  /** Number of draws left today. */
  remainingDraws: number;
  /** True if a rewarded ad can pay for a draw. */
  canAdLottery: boolean;
  /** True if the player has a ticket. Diamonds don't count, because badges depend on this. */
  canLottery: boolean;
}
const canPay = ({ materialType, materialId, count }: BonusItem): boolean =>
  ServiceMgr.me.getMaterialCount(materialType, materialId) >= count;

/** Draws heroes and gems. */
export class LotteryService extends FeatureService {
  declare readonly eventTypes: FeatureService['eventTypes'] & { LOTTERY_INFO_UPGRADE: null };
  /** Heroes owned before the last draw. The results screen marks all others as new. */
  ownerIds: number[] = [];
  /** Pool of the last draw. */
  lotteryType: number = LotteryType.Normal;
  /** True while a draw is pending. */
  isLottery = false;

  override getModuleId(): FeatureId {
    return FeatureId.Lottery;
  }
  override getGenDataType(): StoredValueType {
    return LotteryPools.type;
  }
  protected override onStoredValueChanged(): void {
    this.fire('LOTTERY_INFO_UPGRADE');
  }

  getLotteryInfo(lotteryType: number): LotteryInfo | null {
    const cfg = LotteryData.idlotteryConfig(lotteryType);
    if (!cfg) return null;
    const storedPool = this.read(LotteryPools.byId(lotteryType));
    const remainingDraws = cfg.limitTimes - storedPool.drawCount;
    const parseCost = (text: string): BonusItem => BonusItem.parseFromString(text)!;
    // The table has two costs for each currency: for one draw, and for ten.
    const [itemCost1, itemCost10] = [parseCost(cfg.cost1), parseCost(cfg.cost2)];
    const [moneyCost1, moneyCost10] = [parseCost(cfg.price1), parseCost(cfg.price2)];
    return {
      lotteryType,
      ...storedPool,
      cfg,
      itemCost1,
      itemCost10,
      moneyCost1,
      moneyCost10,
      itemCost1Enough: canPay(itemCost1),
      itemCost10Enough: canPay(itemCost10),
      moneyCost1Enough: canPay(moneyCost1),
      moneyCost10Enough: canPay(moneyCost10),
      remainingDraws,
      // `adv` limits the draws per day that are paid with a rewarded ad, and `freeDrawCount` counts them.
      canAdLottery: remainingDraws > 0 && cfg.adv > storedPool.freeDrawCount,
      canLottery: remainingDraws > 0 && canPay(itemCost1),
    };
  }
  private canDraw(lotteryType: number): boolean {
    const info = this.getLotteryInfo(lotteryType);
    return info !== null && (info.canAdLottery || info.canLottery);
  }
  get isShowRed(): boolean {
    return (
      this.canDraw(LotteryType.Normal) ||
      (isFeatureUnlocked(FeatureId.LotteryTreasure) && this.canDraw(LotteryType.Treasure))
    );
  }

  /** Draws once or ten times. Does nothing while a draw is pending, even from another screen. */
  lottery(
    lotteryType: number,
    count: number,
    isPaidByAd: boolean,
    callback: ((reward: BonusWrapper) => void) | null = null,
  ): void {
    if (this.isLottery) return;
    this.isLottery = true;
    this.ownerIds = [...serviceOf('HeroService').ownedHeroMaterails];
    const handleReply = createRewardHandler('Lottery error', (_result, reward) => {
      this.lotteryType = lotteryType;
      callback?.(reward);
    });
    ProtoSendHelper.instance.Lottery(lotteryType, count, Number(isPaidByAd), (reply) => {
      this.isLottery = false;
      handleReply(reply);
    });
  }
  /** Draws from the last pool again. Used by the results screen. */
  lotteryAgain(count: number, callback: RewardCallback = null): void {
    this.lottery(this.lotteryType, count, /* isPaidByAd */ false, (reward) => {
      callback?.(/* result */ 0, reward);
      PopupModuleMgr.me.showAnnouncement(FeatureId.LotteryShow, reward);
    });
  }
}
