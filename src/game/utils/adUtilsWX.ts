// Unused so far: for mini-games whose host brings no callbacks. It shows rewarded videos and
// banners by the interface that the game finds there.

import { SystemPanels } from '../../framework/panels/systemPanels';
import { showTip } from './tips';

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
type Succeeded = (() => void) | null;
type Failed = ((reason: string) => void) | null;

const GIVEN_UP = 'giveUpHalfway';
const ERROR_TIP_MS = 1500;
const BANNER_SECONDS = 60;
const BANNER_SHARE = 0.3;
const BANNER_WIDTH = 300;
const BANNER_HEIGHT = 100;
const NEXT_BANNER_MS = 30_000;

const miniGame = (): MiniGame | undefined => (globalThis as { wx?: MiniGame }).wx;

/** Shows rewarded videos, one at a time. */
class RewardAd {
  private readonly _ad: VideoAd;
  private _isShowing = false;

  constructor(game: MiniGame, adUnitId: string) {
    this._ad = game.createRewardedVideoAd({ adUnitId });
    this._ad.onError(({ errMsg, errCode }) => {
      const code = errCode === undefined ? '' : `errCode:${errCode},`;
      setTimeout(() => showTip(`${code}${errMsg}`), ERROR_TIP_MS);
    });
  }

  show(succeeded: () => void, failed: (reason: string) => void): void {
    if (this._isShowing) {
      failed('广告正在播放中,请稍后再试!');
      return;
    }
    this._isShowing = true;
    const end = (): void => {
      this._isShowing = false;
      this._ad.offClose(onClose);
    };
    const onClose = (result?: { isEnded?: boolean }): void => {
      end();
      if (!result || result.isEnded) succeeded();
      else failed(GIVEN_UP);
    };
    this._ad.onClose(onClose);
    this._ad
      .show()
      .catch(() => this._ad.load().then(() => this._ad.show()))
      .catch(() => {
        end();
        failed('play failed!');
      });
  }
}

/** Shows a banner, which comes back by itself after an error. */
class Banner {
  private _ad: BannerAd | null = null;
  private _isWanted = false;
  private _isLoaded = false;

  constructor(
    private readonly _game: MiniGame,
    private readonly _adUnitId: string,
  ) {
    this.create();
  }
  set isWanted(isWanted: boolean) {
    this._isWanted = isWanted;
    if (!isWanted) this._ad?.hide();
    else if (this._isLoaded) this._ad?.show();
  }

  private create(): void {
    const { windowWidth, windowHeight } = this._game.getSystemInfoSync();
    const width = Math.max(Math.floor(BANNER_SHARE * windowWidth), BANNER_WIDTH);
    const leftOf = (own: number): number => Math.floor((windowWidth - own) / 2);
    const ad = this._game.createBannerAd({
      adUnitId: this._adUnitId,
      adIntervals: BANNER_SECONDS,
      style: { left: leftOf(width), top: windowHeight - BANNER_HEIGHT, width },
    });
    this._ad = ad;
    ad.onResize(() => {
      ad.style.left = leftOf(ad.style.realWidth ?? width);
      ad.style.top = windowHeight - ad.style.realHeight;
    });
    ad.onLoad(() => {
      this._isLoaded = true;
      if (this._isWanted) ad.show();
    });
    ad.onError(() => {
      if (this._ad !== ad) return;
      ad.destroy();
      this._ad = null;
      this._isWanted = this._isLoaded = false;
      setTimeout(() => this.create(), NEXT_BANNER_MS);
    });
  }
}

let video: RewardAd | null = null;
let banner: Banner | null = null;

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
    if (game && unitId) video ??= new RewardAd(game, unitId);
  },
  initBannerAd(unitId: string): void {
    const game = miniGame();
    if (game && unitId) banner ??= new Banner(game, unitId);
  },

  advert(succeeded: Succeeded, failed: Failed = null, receiver: unknown = null, _place = 0): void {
    if (!video) {
      const reason = '目前没有广告~';
      showTip(reason);
      failed?.call(receiver, reason);
      return;
    }
    SystemPanels.showLoading(AdUtilsWX.LOADING_KEY, -1);
    video.show(
      () => {
        SystemPanels.closeLoading(AdUtilsWX.LOADING_KEY);
        succeeded?.call(receiver);
      },
      (reason) => {
        SystemPanels.closeLoading(AdUtilsWX.LOADING_KEY);
        failed?.call(receiver, reason);
      },
    );
  },
  showBannerAd(): void {
    if (banner) banner.isWanted = true;
  },
  hideBannerAd(): void {
    if (banner) banner.isWanted = false;
  },
};

export const AdPlayHelperWX = {
  playAd(succeeded: Succeeded, failed: Failed = null, place = 0): void {
    if (!AdUtilsWX.isAdSupported) {
      const reason = '当前不支持视频播放!';
      showTip(reason);
      failed?.(reason);
      return;
    }
    const onFailed = (reason: string): void => {
      showTip(reason === GIVEN_UP ? '中途退出将无法获得奖励哦~' : `播放视频失败~${reason}`);
      failed?.(reason);
    };
    AdUtilsWX.advert(succeeded, onFailed, null, place);
  },
  showBanner(isShown: boolean): void {
    if (!AdUtilsWX.isAdSupported) return;
    if (isShown) AdUtilsWX.showBannerAd();
    else AdUtilsWX.hideBannerAd();
  },
};
