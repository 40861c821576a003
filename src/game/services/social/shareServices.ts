// Rewards for sharing the game, adding it to the home screen, and opening it from the host platform's side bar.

import type { StoredValueType } from '../../../base/ids';
import { FeatureId } from '../../../data/features';
import { PlatformPack } from '../../../data/products';
import { PlayerValues } from '../../../data/storedValues';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import { serviceOf } from '../../registry/serviceMgr';
import { PlatformUtils } from '../../utils/platformUtils';
import {
  createRewardHandler,
  FeatureService,
  type RewardCallback,
  type RewardResultCallback,
} from '../featureService';
import type { GiftActivityService } from '../offers/giftActivityService';

/** Daily reward for sharing the game. */
export class DailyShareService extends FeatureService {
  declare readonly eventTypes: FeatureService['eventTypes'] & { DailyShare_UPDATA_INFO: null };
  override getModuleId(): FeatureId {
    return FeatureId.DailyShare;
  }
  /** Type of the stored values that belong to no feature. */
  override getGenDataType(): StoredValueType {
    return PlayerValues.type;
  }
  protected override onStoredValueChanged(id: number): void {
    if (id === PlayerValues.shareCount.id) this.fire('DailyShare_UPDATA_INFO');
  }
  protected override onNextDay(): void {
    this.fire('DailyShare_UPDATA_INFO');
  }
  get todayShareCount(): number {
    return this.read(PlayerValues.shareCount);
  }
  /** Claims the reward for sharing. */
  getReward(callback: RewardCallback = null): void {
    ProtoSendHelper.instance.TakeDailyShareReward(
      createRewardHandler('TakeDailyShareReward error', callback),
    );
  }
}

/** One-time reward for adding the game to the home screen. Despite the name, nothing is shared. */
export class DesktopShareService extends ServiceBaseWithReconnect {
  readonly activityId = PlatformPack.desktopShortcut;

  override getModuleId(): FeatureId {
    return FeatureId.DesktopShare;
  }
  private get giftActivityService(): GiftActivityService {
    return serviceOf('GiftActivityService');
  }
  /** Returns how often the reward can still be claimed, which is 0 after the first time. */
  getAddCount(packId = PlatformPack.desktopShortcut): number {
    return this.giftActivityService.getRemainingPurchases(packId);
  }
  /** Claims the reward, which is a free pack. */
  getReward(packId = PlatformPack.desktopShortcut, callback: RewardResultCallback = null): void {
    this.giftActivityService.buyFreeGift(packId, callback, /* isPurchase */ false);
  }
}

/** Daily reward for opening the game from the host platform's side bar, here called "entry". */
export class EntryRewardService extends ServiceBaseWithReconnect {
  readonly activityId = PlatformPack.sidebar;

  override getModuleId(): FeatureId {
    return FeatureId.EntryReward;
  }
  canOpenModule(): boolean {
    const sideBar = PlatformUtils.getShowEntryReward();
    return (
      Boolean(sideBar?.isOpen || sideBar?.hasReward) &&
      !serviceOf('GiftActivityService').hasBuyActivityGiftFull(PlatformPack.sidebar)
    );
  }
}
