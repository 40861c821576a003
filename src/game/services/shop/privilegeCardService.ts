import { DateUtil } from '../../../base/dateUtil';
import type { AppEvent } from '../../../base/events';
import type { StoredValueType } from '../../../base/ids';
import { getCardEconomyBonuses, hasPaidCard } from '../../../data/bonuses';
import { FeatureId } from '../../../data/features';
import { PaidCardType, ProductKind } from '../../../data/products';
import { PayData } from '../../../data/shopData';
import { PaidCards } from '../../../data/storedValues';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { getUserGenData, serviceOf } from '../../registry/serviceMgr';
import { onTimePassed } from '../../utils/timers';
import { createRewardHandler, FeatureService, type RewardCallback } from '../featureService';
import { isFeatureUnlocked } from '../moduleOpenService';

/** State of a card's daily reward: `UNLOCK` means claimable, `GET_END` claimed or expired. `LOCK` is unused. */
export const MonthCardState = { LOCK: 0, UNLOCK: 1, GET_END: 2 } as const;
export type MonthCardState = (typeof MonthCardState)[keyof typeof MonthCardState];

export interface PrivilegeCardInfo {
  monthCardType: number;
  /** Expiry time, or 0 if the card was never bought. */
  endTime: number;
  lastTakeRewardTime: number;
  awardStatus: MonthCardState;
}

/** Manages the two monthly cards, which grant bonuses and a daily reward until they expire. */
export class PrivilegeCardService extends FeatureService {
  declare readonly eventTypes: FeatureService['eventTypes'] & {
    MONTHLY_CARD_INFO_INIT: null;
    MONTHLY_CARD_INFO_UPDATE: null;
    MONTHLY_CARD_BUY_SUCCESS: { billId: number };
  };
  override getModuleId(): FeatureId {
    return FeatureId.PrivilegeCardService;
  }
  override getGenDataType(): StoredValueType {
    return PaidCards.type;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    serviceOf('BillService').on('BE_USER_PAY_SUCCESS', this.onPaid, this);
    serviceOf('BattleEventService').on('BE_OPEN_BUY_PRIVILEGE_CARD', this.openBuyCardModule, this);
    const getEndTimes = (): number[] =>
      Object.values(PaidCardType).map((cardType) => this.getInfoByType(cardType).endTime);
    onTimePassed(getEndTimes, () => this.fire('MONTHLY_CARD_INFO_INIT'));
    this.fire('MONTHLY_CARD_INFO_INIT');
  }
  protected override onStoredValueChanged(): void {
    this.fire('MONTHLY_CARD_INFO_INIT');
  }
  protected override onNextDay(): void {
    this.fire('MONTHLY_CARD_INFO_INIT');
  }
  private onPaid({ data }: AppEvent<{ billId: number }>): void {
    const { billId } = data;
    const isCard = Object.values(PaidCardType).some(
      (cardType) => PayData.getOneProductCfg(ProductKind.card, cardType)?.id === billId,
    );
    if (!isCard) return;
    this.fire('MONTHLY_CARD_INFO_INIT');
    this.fire('MONTHLY_CARD_BUY_SUCCESS', { billId });
  }

  getInfoByType(cardType: number): PrivilegeCardInfo {
    const { endTime, lastTakeRewardTime, rewardsLeft } = this.read(PaidCards.byId(cardType));
    const now = DateUtil.getServerTimeInMs();
    // A card can still be valid on the day after its last reward, so the date alone isn't enough.
    const hasNoRewardsLeft = rewardsLeft === 0;
    const isClaimed = now >= endTime || hasNoRewardsLeft || DateUtil.checkSameDay(lastTakeRewardTime, now);
    return {
      monthCardType: cardType,
      endTime,
      lastTakeRewardTime,
      awardStatus: isClaimed ? MonthCardState.GET_END : MonthCardState.UNLOCK,
    };
  }
  checkCardActived(cardType: number): boolean {
    return hasPaidCard(getUserGenData(), cardType, DateUtil.getServerTimeInMs());
  }
  checkCardHaveReward(cardType: number): boolean {
    return (
      isFeatureUnlocked(FeatureId.Shop) && this.getInfoByType(cardType).awardStatus === MonthCardState.UNLOCK
    );
  }
  getCardBuffValue(cardType: number, effect: number): number {
    return getCardEconomyBonuses(cardType)[effect] ?? 0;
  }

  gainReward(cardType: number, callback: RewardCallback = null): void {
    ProtoSendHelper.instance.TakeMonthCardDailyReward(
      cardType,
      createRewardHandler(`card${cardType}领取每日奖励失败`, (result, reward) => {
        this.fire('MONTHLY_CARD_INFO_UPDATE');
        callback?.(result, reward);
      }),
    );
  }
  openBuyCardModule(): void {
    GameModuleMgr.me.openModule(FeatureId.PrivilegeCard);
  }
}
