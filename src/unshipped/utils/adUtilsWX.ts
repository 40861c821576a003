// For mini-games whose host page provides no callbacks for ads. Shows rewarded ads and banners through the platform's
// global API.

import { SystemPanels } from '../../framework/panels/systemPanels';
import { showToast } from '../../game/utils/toasts';

interface AdError {
  errMsg: string;
  errCode?: number;
}
interface VideoAd {
  load(): Promise<unknown>;
  show(): Promise<unknown>;
  onError(listener: (error: AdError) => void): void;
  onClose(listener: (result?: { isEnded?: boolean }) => void): void;
  offClose(listener: (result?: { isEnded?: boolean }) => void): void;
}
interface BannerAd {
  readonly style: { left: number; top: number; width: number; realWidth?: number; realHeight: number };
  show(): unknown;
  hide(): void;
  destroy(): void;
  onLoad(listener: () => void): void;
  onError(listener: (error: AdError) => void): void;
  onResize(listener: () => void): void;
}
interface MiniGame {
  createRewardedVideoAd(options: { adUnitId: string }): VideoAd;
  createBannerAd(options: {
    adUnitId: string;
    adIntervals: number;
    style: { left: number; top: number; width: number };
  }): BannerAd;
  getSystemInfoSync(): { windowWidth: number; windowHeight: number };
}
type SuccessCallback = (() => void) | null;
type FailureCallback = ((reason: string) => void) | null;

const CANCELLED = 'giveUpHalfway';
const ERROR_TOAST_DELAY_MS = 1500;
const BANNER_INTERVAL_S = 60;
const BANNER_WIDTH_FRACTION = 0.3;
const MIN_BANNER_WIDTH = 300;
const BANNER_HEIGHT = 100;
const BANNER_RETRY_DELAY_MS = 30_000;

const miniGame = (): MiniGame | undefined => (globalThis as { wx?: MiniGame }).wx;

/** Shows rewarded ads, one at a time. */
class RewardAd {
  private readonly _ad: VideoAd;
  private _isShowing = false;

  constructor(game: MiniGame, adUnitId: string) {
    this._ad = game.createRewardedVideoAd({ adUnitId });
    this._ad.onError(({ errMsg, errCode }) => {
      const code = errCode === undefined ? '' : `errCode:${errCode},`;
      setTimeout(() => showToast(`${code}${errMsg}`), ERROR_TOAST_DELAY_MS);
    });
  }

  show(onSuccess: () => void, onFailure: (reason: string) => void): void {
    if (this._isShowing) {
      onFailure('广告正在播放中,请稍后再试!');
      return;
    }
    this._isShowing = true;
    const finish = (): void => {
      this._isShowing = false;
      this._ad.offClose(onClose);
    };
    const onClose = (result?: { isEnded?: boolean }): void => {
      finish();
      // Older versions of the platform pass no result, because their ads can't be closed early.
      if (!result || result.isEnded) onSuccess();
      else onFailure(CANCELLED);
    };
    this._ad.onClose(onClose);
    this._ad
      .show()
      .catch(() => this._ad.load().then(() => this._ad.show()))
      .catch(() => {
        finish();
        onFailure('play failed!');
      });
  }
}

/** Shows a banner. An error hides it until `visible` is set again, and recreates it after `BANNER_RETRY_DELAY_MS`. */
class Banner {
  private _ad: BannerAd | null = null;
  private _isVisible = false;
  private _isLoaded = false;

  constructor(
    private readonly _game: MiniGame,
    private readonly _adUnitId: string,
  ) {
    this.create();
  }
  set visible(isVisible: boolean) {
    this._isVisible = isVisible;
    if (!isVisible) this._ad?.hide();
    else if (this._isLoaded) this._ad?.show();
  }

  private create(): void {
    const { windowWidth, windowHeight } = this._game.getSystemInfoSync();
    const width = Math.max(Math.floor(BANNER_WIDTH_FRACTION * windowWidth), MIN_BANNER_WIDTH);
    const getCenteredX = (adWidth: number): number => Math.floor((windowWidth - adWidth) / 2);
    const ad = this._game.createBannerAd({
      adUnitId: this._adUnitId,
      adIntervals: BANNER_INTERVAL_S,
      style: { left: getCenteredX(width), top: windowHeight - BANNER_HEIGHT, width },
    });
    this._ad = ad;
    ad.onResize(() => {
      ad.style.left = getCenteredX(ad.style.realWidth ?? width);
      ad.style.top = windowHeight - ad.style.realHeight;
    });
    ad.onLoad(() => {
      this._isLoaded = true;
      if (this._isVisible) ad.show();
    });
    ad.onError(() => {
      if (this._ad !== ad) return;
      ad.destroy();
      this._ad = null;
      this._isVisible = this._isLoaded = false;
      setTimeout(() => this.create(), BANNER_RETRY_DELAY_MS);
    });
  }
}

let rewardAd: RewardAd | null = null;
let bannerAd: Banner | null = null;

export const AdUtilsWX = {
  LOADING_KEY: 'AdUtilsWX_LOADING',

  get isAdSupported(): boolean {
    return Boolean(miniGame());
  },
  initAd(rewardUnitId: string, bannerUnitId: string): void {
    AdUtilsWX.initRewardAd(rewardUnitId);
    AdUtilsWX.initBannerAd(bannerUnitId);
  },
  initRewardAd(unitId: string): void {
    const game = miniGame();
    if (game && unitId) rewardAd ??= new RewardAd(game, unitId);
  },
  initBannerAd(unitId: string): void {
    const game = miniGame();
    if (game && unitId) bannerAd ??= new Banner(game, unitId);
  },

  advert(
    onSuccess: SuccessCallback,
    onFailure: FailureCallback = null,
    thisArg: unknown = null,
    _adType = 0,
  ): void {
    if (!rewardAd) {
      const reason = '目前没有广告~';
      showToast(reason);
      onFailure?.call(thisArg, reason);
      return;
    }
    SystemPanels.showLoading(AdUtilsWX.LOADING_KEY, SystemPanels.NO_TIMEOUT);
    rewardAd.show(
      () => {
        SystemPanels.closeLoading(AdUtilsWX.LOADING_KEY);
        onSuccess?.call(thisArg);
      },
      (reason) => {
        SystemPanels.closeLoading(AdUtilsWX.LOADING_KEY);
        onFailure?.call(thisArg, reason);
      },
    );
  },
  showBannerAd(): void {
    if (bannerAd) bannerAd.visible = true;
  },
  hideBannerAd(): void {
    if (bannerAd) bannerAd.visible = false;
  },
};

export const AdPlayHelperWX = {
  playAd(onSuccess: SuccessCallback, onFailure: FailureCallback = null, adType = 0): void {
    if (!AdUtilsWX.isAdSupported) {
      const reason = '当前不支持视频播放!';
      showToast(reason);
      onFailure?.(reason);
      return;
    }
    const onFailed = (reason: string): void => {
      showToast(reason === CANCELLED ? '中途退出将无法获得奖励哦~' : `播放视频失败~${reason}`);
      onFailure?.(reason);
    };
    AdUtilsWX.advert(onSuccess, onFailed, null, adType);
  },
  showBanner(isShown: boolean): void {
    if (!AdUtilsWX.isAdSupported) return;
    if (isShown) AdUtilsWX.showBannerAd();
    else AdUtilsWX.hideBannerAd();
  },
};
