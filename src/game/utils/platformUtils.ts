import { PlatformTypeEnum } from '../../base/platforms';
import { LayerManager } from '../../framework/panels/layerManager';
import { SystemPanels } from '../../framework/panels/systemPanels';
import { PlatformUtils as Platform } from '../../projectCore/platform/platformUtils';
import { AppEnvironment, HostEnvironment } from '../../projectCore/starter/environment';
import { serviceOf } from '../framework/serviceMgr';

/** Places where a rewarded video is offered. */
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

const TASK_WATCH = 5;
const AD_KEY = 'ad_award_douyin';
/** If the platform has said nothing after this time, its video has failed: none lasts so long. */
const AD_TIMEOUT_MS = 120_000;
type Callback = (() => void) | null;

/** What the screens ask of the platform that shows the game. */
export const PlatformUtils = {
  /** The path of the last recording of the screen. */
  recorderPath: '',

  /** Shows a video, then calls `succeeded`. With the card without advertisements the player gets the reward at once. */
  playOrSkipAd(succeeded: Callback, failed: Callback = null, place = 0): void {
    const done = (): void => {
      succeeded?.();
      serviceOf('TaskService').addTaskProgress(TASK_WATCH);
    };
    if (serviceOf('ShopService').hasBoughtAdFreeGift) {
      done();
      return;
    }
    let isOver = false;
    const end = (callback: Callback) => (): void => {
      if (isOver) return;
      isOver = true;
      clearTimeout(silence);
      SystemPanels.closeLoading(AD_KEY);
      callback?.();
    };
    const silence = setTimeout(end(failed), AD_TIMEOUT_MS);
    SystemPanels.showLoading(AD_KEY, -1);
    if (HostEnvironment.getVar('funcPlayRewardAd')) Platform.playAd(end(done), end(failed), place);
    else end(failed)();
  },
  share: Platform.share,
  addDesktop: Platform.addDesktop,
  checkAddDesktop: Platform.checkAddDesktop,
  recorderShare: Platform.recorderShare,
  getShowEntryReward: (): { isOpen: boolean; hasReward: boolean } | null =>
    HostEnvironment.callFunc('funcGetShowEntryReward') ?? null,
  tryShowEntryReward: (): void => {
    HostEnvironment.callFunc('funcTryShowEntryReward');
  },
  reportValidUser: (): void => {
    HostEnvironment.callFunc('reportValidUser');
  },
  isIOSDouyin: (): boolean =>
    AppEnvironment.platformType === PlatformTypeEnum.douyin && AppEnvironment.getOsName() === 'ios',

  // Unused so far: for platforms that record the screen, or sell by the player's area.
  shareCustom: Platform.shareCustom,
  recorderStart: Platform.recorderStart,
  recorderStop: Platform.recorderStop,
  needShowPrivacy: Platform.needShowPrivacy,
  /** How much higher than wide the stage is. */
  getLogicRatio: (): number => LayerManager.instance.logicHeight / LayerManager.instance.logicWidth,
  /** One platform sells by the player's area, but hasn't told its prices yet. */
  getPriceByArea(price: number): number {
    if (AppEnvironment.platformType !== PlatformTypeEnum.orvaH5) return price;
    console.log(`当前地区：${new URLSearchParams(location.search).get('area')}`);
    return 0;
  },
};
