import { UserInfo } from '../../protocol/records/userInfo';
import { AppEnvironment, HostEnvironment, type ShortcutState } from '../starter/environment';

const call = HostEnvironment.callFunc;
let isFastBootEnabled: boolean | null = null;

/** Features of the publishing platform. A feature is unavailable if the host doesn't provide its callback. */
export const PlatformUtils = {
  /** Shows a rewarded ad. Calls `onFailure` if the platform has none. `index` is its placement in the game. */
  async playAd(onSuccess: () => void, onFailure: () => void, index = 0): Promise<void> {
    try {
      // Also catches errors of an asynchronous callback.
      await HostEnvironment.getVar('funcPlayRewardAd')!(onSuccess, onFailure, index);
    } catch (error) {
      console.error('no ad', error);
      onFailure();
    }
  },
  share(param: unknown, message: string, image: string, onSuccess: () => void, onFailure: () => void): void {
    call('funcShareGame', param, message, image, onSuccess, onFailure);
  },
  reloadGame(): void {
    call('funcReloadGame');
  },
  curCanPay(): boolean {
    return !call('funcCheckDisablePay');
  },
  /** Whether the main code loads while the title screen is visible. The platform is only called once. */
  useFastBoot(): boolean {
    isFastBootEnabled ??= Boolean(call('funcUseFastBoot'));
    return isFastBootEnabled;
  },
  /** Opens the platform's customer service ("kefu"). */
  openKefu(): void {
    call('funcOpenKefu');
  },
  needShowKefu(): boolean {
    return Boolean(call('funcNeedShowKefu'));
  },
  /** Lets the platform show its own notice. The game always passes 0. */
  tryShowNotice(value: number): void {
    call('funcTryShowNotice', value);
  },
  getGameVersion(): string {
    return AppEnvironment.getGameVersion();
  },
  /** Truthy if the player must accept the legal documents before the start, despite the name of the callback. */
  needShowPrivacy(): unknown {
    return call('funcHidePrivacyPolicy');
  },
  /** Adds a shortcut to the game on the home screen of the phone. */
  addDesktop(onSuccess: () => void, onFailure: () => void): unknown {
    return call('funcAddShortcut', onSuccess, onFailure);
  },
  checkAddDesktop(onSuccess: (state: ShortcutState) => void, onFailure: () => void): unknown {
    return call('funcCheckShortcut', onSuccess, onFailure);
  },
  recorderShare(param: unknown): unknown {
    return call('funcRecorderShare', param);
  },

  // All below is unused so far, meant for platforms with more features than the game uses.
  shareCustom(param: unknown): void {
    call('funcShareGameCustom', param);
  },
  recorderStart(): unknown {
    return call('funcRecorderStart');
  },
  recorderStop(param: unknown): unknown {
    return call('funcRecorderStop', param);
  },
  getUserInfo(callback: (info: unknown) => void): void {
    call('funcGetPlatformUserInfo', callback);
  },
  tryShowNoticeOnce(value: number): void {
    call('funcTryShowNoticeOnce', value);
  },
  autoAgreePrivacy(): boolean {
    return Boolean(call('funcAutoAgreePrivacy'));
  },
  reportStat(stat: Record<string, unknown>): void {
    call('funcReportStat', { ip: UserInfo.ip, ...stat });
  },
  getUserAgreementPath(): string | null {
    return HostEnvironment.getVar('webUserAgreementFullPath');
  },
};
