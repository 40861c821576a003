import { PlatformTypeEnum } from '../../base/platforms';
import { LayerManager } from '../../framework/panels/layerManager';
import { SystemPanels } from '../../framework/panels/systemPanels';
import { PlatformUtils as Platform } from '../../projectCore/platform/platformUtils';
import { AppEnvironment, HostEnvironment } from '../../projectCore/starter/environment';
import { serviceOf } from '../registry/serviceMgr';

/** Features that offer a rewarded ad. */
export const AdTypeEnum = {
  SHOP: 0,
  CAVE_HOE: 1,
  CAVE_BOOM: 2,
  CAVE_DRILL: 3,
  LOBBY_SD: 4,
  ACT_DAY: 5,
  ACT_WEEK: 6,
  ACT_MONTH: 7,
  BATTLE_REFRESH_ROGUE: 8,
  BATTLE_RESULT_DOUBLE: 9,
  LOTTERY_FREE: 10,
  ACT_WEEKLY_GIFT: 11,
  ACT_WEEKLY_CAVE: 12,
  STAMINA_BUY: 13,
  FURNACE: 14,
} as const;

/** Type of the tasks that count watched ads. */
const WATCH_AD_TASK = 5;
/** Key of the loading indicator while an ad is loading. */
const AD_KEY = 'ad_award_douyin';
/** Timeout for a response of the platform. No ad takes this long. */
const AD_TIMEOUT_MS = 120_000;
type Callback = (() => void) | null;

/** Functions of the platform that hosts the game, with those that the title screen uses. */
export const PlatformUtils = {
  ...Platform,

  /** Path of the last screen recording. */
  recorderPath: '',

  /** Shows a rewarded ad, then calls `onSuccess`. Skips the ad if the player has bought the ad-free card. */
  playOrSkipAd(onSuccess: Callback, onFailure: Callback = null, adType = 0): void {
    const giveReward = (): void => {
      onSuccess?.();
      serviceOf('TaskService').addTaskProgress(WATCH_AD_TASK);
    };
    if (serviceOf('ShopService').hasBoughtAdFreeGift) {
      giveReward();
      return;
    }
    let hasEnded = false;
    const finishOnce = (callback: Callback) => (): void => {
      if (hasEnded) return;
      hasEnded = true;
      clearTimeout(timeout);
      SystemPanels.closeLoading(AD_KEY);
      callback?.();
    };
    const timeout = setTimeout(finishOnce(onFailure), AD_TIMEOUT_MS);
    SystemPanels.showLoading(AD_KEY, SystemPanels.NO_TIMEOUT);
    void Platform.playAd(finishOnce(giveReward), finishOnce(onFailure), adType);
  },
  getShowEntryReward: (): { isOpen: boolean; hasReward: boolean } | null =>
    HostEnvironment.callFunc('funcGetShowEntryReward') ?? null,
  tryShowEntryReward: (): void => {
    HostEnvironment.callFunc('funcTryShowEntryReward');
  },
  reportValidUser: (): void => {
    HostEnvironment.callFunc('reportValidUser');
  },
  /** Returns true if players pay in the platform's own coins. Pay buttons have a second version for them. */
  isIOSDouyin: (): boolean =>
    AppEnvironment.platformType === PlatformTypeEnum.douyin && AppEnvironment.getOsName() === 'ios',

  // All below is unused so far, meant for platforms with regional prices, and layouts for some aspect ratios.
  /** Returns the aspect ratio of the stage, height by width. */
  getLogicRatio: (): number => LayerManager.instance.logicHeight / LayerManager.instance.logicWidth,
  /** Returns 0 on the platform with regional prices, because these aren't known yet. */
  getPriceByArea(price: number): number {
    if (AppEnvironment.platformType !== PlatformTypeEnum.orvaH5) return price;
    console.log(`当前地区：${new URLSearchParams(location.search).get('area')}`);
    return 0;
  },
};
