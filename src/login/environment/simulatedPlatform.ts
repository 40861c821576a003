// Simulates a publishing platform for servers without one: account, rewarded ads, payments, sharing, shortcuts and a text
// filter ("check"). URL parameters disable them: "?ads=off&pay=off&share=off&shortcut=off&check=off&privacy=off".
// "?platform=douyinwx" simulates that platform. "?debug=1" shows the frame rate and the debug panel, and makes Shift+C
// open a prompt for server commands.

import { FloatTipsManager } from '../../framework/panels/floatTips';
import { LocalStorage } from '../../framework/utils/localStorage';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { fetchWithStallTimeout } from '../../page/fetchFile';
import { HostEnvironment, type PlatformOrder } from '../../projectCore/starter/environment';
import { UserInfo } from '../../protocol/records/userInfo';
import type { PlatformSdk } from './environment';
import { openPageDialog } from './pageDialog';

type Account = { username: string; token: string };
/** `isOpen`: whether the server is public. */
type GuestReply = Account & { isOpen: boolean };

/** True if the server is public. Payments are disabled and ads are skipped then, because they can't be verified. */
let isPublicServer = false;

const RETRY_DELAY_MS = 2000;
const ACCOUNT_KEY = 'host_account';
const SHORTCUT_KEY = 'host_shortcut';
const AD_SECONDS = 5;
const SHORT_AD_SECONDS = 1;

const { updateVar } = HostEnvironment;

/** Whether a feature is simulated. `param` is the URL parameter that can turn it off. */
const isFeatureEnabled = (param: string): boolean => UrlUtils.getUrlParam(param) !== 'off';

async function postToPlatform<T>(path: string, body: object): Promise<T> {
  const protocol = HostEnvironment.getVar('webProtocol');
  const host = HostEnvironment.getVar('webHost');
  const { response, chunks } = await fetchWithStallTimeout(`${protocol}://${host}/host/${path}`, {
    method: 'POST',
    body: JSON.stringify(body),
    // Also sends the cookie with the account if another server hosts the page.
    credentials: 'include',
  });
  if (!response.ok) throw new Error(`host ${path}: ${response.status}`);
  return JSON.parse(await new Blob(chunks).text());
}

/**
 * Returns the guest account of this browser. "?guest=name" selects another one with separate progress. All accounts are
 * stored, the latest first, because servers with other save data have other accounts at the same URL. The server
 * replaces an unknown account by the one in its cookie, or by a new one, which takes no space until its first login.
 */
async function fetchGuestAccount(): Promise<Account> {
  const guest = UrlUtils.getUrlParam('guest') ?? '';
  const key = `${ACCOUNT_KEY}_${guest}`;
  const storedText = LocalStorage.getLocalString(key);
  // Earlier versions stored a single account instead of a list.
  const accounts = [JSON.parse(storedText || '[]') as Account | Account[]].flat();
  let response: GuestReply | null = null;
  for (const storedAccount of accounts) {
    response = await postToPlatform<GuestReply>('guest', { ...storedAccount, guest });
    const isKnown = response.username === storedAccount.username;
    if (isKnown) break;
  }
  response ??= await postToPlatform<GuestReply>('guest', { guest });
  // Another tab has changed the stored accounts during the requests.
  if (LocalStorage.getLocalString(key) !== storedText) return fetchGuestAccount();
  const { isOpen: isPublic, ...account } = response;
  isPublicServer = isPublic;
  const otherAccounts = accounts.filter(({ username }) => username !== account.username);
  LocalStorage.setLocalString(key, JSON.stringify([account, ...otherAccounts]));
  LocalStorage.onDenied(() =>
    openPageDialog(
      '无法保存',
      '浏览器不允许保存数据。\n刷新或关闭页面后，\n现在的角色和进度都找不回来。\n请退出无痕模式，\n或允许本网站保存数据。',
      [{ text: '知道了', isConfirmation: true, isPrimary: true }],
    ),
  );
  return account;
}

/** Retries until the server returns an account. */
async function requireGuestAccount(): Promise<Account> {
  for (;;) {
    try {
      return await fetchGuestAccount();
    } catch (error) {
      console.warn('no account yet', error);
      await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
    }
  }
}

function playAd(onSuccess: () => void, onFailure: () => void): void {
  if (isPublicServer) onSuccess();
  else if (isFeatureEnabled('ads')) showCountdown(onSuccess, onFailure);
  else {
    FloatTipsManager.instance.addCustomTips('当前不支持视频播放!');
    onFailure();
  }
}

/** Shows a countdown instead of an ad. The player can cancel it, but then gets no reward. */
function showCountdown(onSuccess: () => void, onFailure: () => void): void {
  let remainingSeconds = UrlUtils.getUrlParam('ads') === 'short' ? SHORT_AD_SECONDS : AD_SECONDS;
  const getText = (): string => `${remainingSeconds}秒后可领取奖励`;
  const dialog = openPageDialog('观看视频', getText(), [{ text: '放弃奖励', isConfirmation: false }]);
  const timer = setInterval(() => {
    remainingSeconds--;
    dialog.setText(remainingSeconds > 0 ? getText() : '感谢观看！');
    if (remainingSeconds > 0) return;
    clearInterval(timer);
    dialog.setButtons([{ text: '领取奖励', isConfirmation: true, isPrimary: true }]);
  }, 1000);
  void dialog.choice.then((hasWatched) => {
    clearInterval(timer);
    if (hasWatched) onSuccess();
    else onFailure();
  });
}

async function pay({ orderId, price, productName }: PlatformOrder): Promise<void> {
  const dialog = openPageDialog('确认支付', `${productName}\n（本机试玩，不会真的扣款）`, [
    { text: '取消', isConfirmation: false },
    { text: `￥${price}`, isConfirmation: true, isPayment: true },
  ]);
  if (await dialog.choice) await postToPlatform('pay', { orderId, price });
}

const platformSdk: PlatformSdk = {
  config() {},
  reportServer() {},
  reportUserInfo() {},
  firstClick() {},
  /** Rejects messages that contain "微信", to try out the filter. The code 1 means that a message is allowed. */
  checkChat({ content }, callback) {
    setTimeout(() => callback({ code: String(content).includes('微信') ? 0 : 1 }));
  },
  gamePay: pay,
};

/** Must run before `setupEnvironment`, which uses the SDK. */
export function installPlatformSdk(): void {
  globalThis.QZN_SDK = platformSdk;
}

/** Must run after `setupEnvironment`, because it replaces some of its callbacks. */
export function simulatePlatform(): void {
  simulateAccount();
  updateVar('funcPlayRewardAd', playAd);
  updateVar('funcCheckDisablePay', () => isPublicServer || !isFeatureEnabled('pay'));
  // Despite its name, true makes the player accept the legal documents.
  updateVar('funcHidePrivacyPolicy', () => isFeatureEnabled('privacy'));
  updateVar('funcAutoAgreePrivacy', () => true);
  const platform = UrlUtils.getUrlParam('platform');
  if (platform) updateVar('platform', platform);
  // Enables `checkChat`, which validates messages before they are sent.
  if (isFeatureEnabled('check')) UserInfo.clientCfg = { chatCheck: 1 };
  if (UrlUtils.getUrlParam('debug')) updateVar('funcMainBootInit', startDebugTools);
  simulateSideBar();
  if (isFeatureEnabled('share')) simulateSharing();
  if (isFeatureEnabled('shortcut')) simulateShortcut();
}

/** Requests the account immediately, so that it arrives while the title screen loads. */
function simulateAccount(): void {
  const initUserInfo = HostEnvironment.getVar('funcInitUserInfo')!;
  const accountRequest = requireGuestAccount();
  updateVar('funcInitUserInfo', async (done) => {
    updateVar('platformParams', await accountRequest);
    initUserInfo(done);
  });
}

async function startDebugTools(): Promise<void> {
  const { CheckServerCMDCommand, ShowStatCommand } = await import('../../projectCore/boot/optionalCommands');
  new ShowStatCommand().execute();
  new CheckServerCMDCommand().execute();
}

/** Simulates the reward for players who open the game through the platform's side bar. */
function simulateSideBar(): void {
  let openedBySideBar = false;
  updateVar('funcGetShowEntryReward', () => ({ isOpen: true, hasReward: openedBySideBar }));
  updateVar('funcTryShowEntryReward', () => {
    const dialog = openPageDialog('侧边栏', '从这里进入游戏，即可领取奖励。', [
      { text: '进入游戏', isConfirmation: true, isPrimary: true },
    ]);
    void dialog.choice.then(() => {
      openedBySideBar = true;
    });
  });
}

function simulateSharing(): void {
  updateVar('funcDisableShare', () => false);
  updateVar('funcShareGame', async (_param, message, _image, onSuccess, onFailure) => {
    const dialog = openPageDialog('分享给好友', message || '一起来守护爪印王国吧！', [
      { text: '取消', isConfirmation: false },
      { text: '分享', isConfirmation: true, isPrimary: true },
    ]);
    const hasShared = await dialog.choice;
    if (hasShared) onSuccess();
    else onFailure();
  });
}

function simulateShortcut(): void {
  updateVar('funcCheckShortcut', (onSuccess) => {
    const exist = LocalStorage.getLocalString(SHORTCUT_KEY) === '1';
    onSuccess({ status: { exist, needUpdate: false } });
  });
  updateVar('funcAddShortcut', (onSuccess) => {
    LocalStorage.setLocalString(SHORTCUT_KEY, '1');
    onSuccess();
  });
}
