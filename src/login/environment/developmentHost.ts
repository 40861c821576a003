// What a publishing platform gives a game, for play on one's own machine: an account, rewarded videos, payments,
// sharing, shortcuts and a text check. Each can be switched off in the address:
// "?ads=off&pay=off&share=off&shortcut=off&check=off&privacy=off". "?platform=douyinwx" shows the game as it is there,
// "?debug=1" frames a second, the debug panel and, with Shift+C, a way to give the server commands.

import { FloatTipsManager } from '../../framework/panels/floatTips';
import { LocalStorage } from '../../framework/utils/localStorage';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { fetchWithStallTimeout } from '../../page/fetchFile';
import { HostEnvironment } from '../../projectCore/starter/environment';
import { UserInfo } from '../../protocol/records/userInfo';
import type { PlatformKit } from './environment';
import { openHostPanel } from './hostPanel';

interface Account {
  username: string;
  token: string;
}
/** The server is open to strangers: nobody can vouch for payments and videos then, and there are none. */
let isOpen = false;

const ACCOUNT_KEY = 'host_account';
const SHORTCUT_KEY = 'host_shortcut';
const AD_SECONDS = 5;
const SHORT_AD_SECONDS = 1;

const isOn = (name: string): boolean => UrlUtils.getUrlParam(name) !== 'off';

async function post<T>(path: string, body: object): Promise<T> {
  const [protocol, host] = (['webProtocol', 'webHost'] as const).map((name) => HostEnvironment.getVar(name));
  const init = { method: 'POST', body: JSON.stringify(body) };
  const { response, parts } = await fetchWithStallTimeout(`${protocol}://${host}/host/${path}`, init);
  if (!response.ok) throw new Error(`host ${path}: ${response.status}`);
  return JSON.parse(await new Blob(parts).text());
}

/**
 * The guest of this browser. "?guest=name" plays as another one, each with its own progress. Other save data on the
 * same address know other accounts: all are kept, the last one first.
 */
async function findAccount(): Promise<Account> {
  const key = `${ACCOUNT_KEY}_${UrlUtils.getUrlParam('guest') ?? ''}`;
  const stored = LocalStorage.getLocalString(key);
  const accounts = [JSON.parse(stored || '[]') as Account | Account[]].flat();
  let answer!: Account & { isOpen: boolean };
  for (const known of accounts.length > 0 ? accounts : [null]) {
    answer = await post('guest', known ?? {});
    if (answer.username === known?.username) break;
  }
  // Another tab has stored its accounts meanwhile.
  if (LocalStorage.getLocalString(key) !== stored) return findAccount();
  const { isOpen: open, ...account } = answer;
  isOpen = open;
  const others = accounts.filter(({ username }) => username !== account.username);
  LocalStorage.setLocalString(key, JSON.stringify([account, ...others]));
  LocalStorage.onDenied(() =>
    openHostPanel(
      '无法保存',
      '浏览器不允许保存数据。\n刷新或关闭页面后，\n现在的角色和进度都找不回来。\n请退出无痕模式，\n或允许本网站保存数据。',
      [{ text: '知道了', value: true, main: true }],
    ),
  );
  return account;
}

function playAd(succeeded: () => void, failed: () => void): void {
  let left = UrlUtils.getUrlParam('ads') === 'short' ? SHORT_AD_SECONDS : AD_SECONDS;
  const text = (): string => `${left} 秒后可领取奖励`;
  const panel = openHostPanel('激励视频', text(), [{ text: '放弃奖励', value: false }]);
  const clock = setInterval(() => {
    left--;
    panel.setText(left > 0 ? text() : '感谢观看！');
    if (left > 0) return;
    clearInterval(clock);
    panel.setButtons([{ text: '领取奖励', value: true, main: true }]);
  }, 1000);
  void panel.choice.then((watched) => {
    clearInterval(clock);
    if (watched) succeeded();
    else failed();
  });
}

async function pay(order: Record<string, unknown>): Promise<void> {
  const price = Number(order.price ?? 0);
  const panel = openHostPanel('确认支付', `${order.productName ?? '商品'}\n（本机试玩，不会真的扣款）`, [
    { text: '取消', value: false },
    { text: `¥${price}`, value: true, pay: true },
  ]);
  if (await panel.choice) await post('pay', { order: order.orderId, sign: order.sign });
}

const kit: PlatformKit = {
  config() {},
  reportServer() {},
  reportUserInfo() {},
  firstClick() {},
  checkChat({ content }, callback) {
    setTimeout(() => callback({ code: String(content).includes('微信') ? 0 : 1 }));
  },
  gamePay(order) {
    pay(order as Record<string, unknown>).catch((error) => console.error('payment', error));
  },
};

/** Must run before `setupEnvironment`, which uses the kit. */
export function installKit(): void {
  (globalThis as Record<string, any>).QZN_SDK = kit;
}

/** Must run after `setupEnvironment`: it replaces some of what that offers. */
export function installHost(): void {
  const offer = HostEnvironment.updateVar;
  offer('funcInitUserInfo', fetchAccountBefore(HostEnvironment.getVar('funcInitUserInfo')!));
  offer('funcPlayRewardAd', (ok: () => void, fail: () => void) => {
    // There are no videos: the reward comes at once.
    if (isOpen) ok();
    else if (isOn('ads')) playAd(ok, fail);
    else {
      FloatTipsManager.instance.addCustomTips('当前不支持视频播放!');
      fail();
    }
  });
  offer('funcCheckDisablePay', () => isOpen || !isOn('pay'));
  offer('funcHidePrivacyPolicy', () => isOn('privacy'));
  offer('funcAutoAgreePrivacy', () => true);
  const platform = UrlUtils.getUrlParam('platform');
  if (platform) offer('platform', platform);
  if (isOn('check')) UserInfo.clientCfg = { chatCheck: 1 };
  if (UrlUtils.getUrlParam('debug')) {
    offer('funcMainBootInit', async () => {
      const { CheckServerCMDCommand, ShowStatCommand } = await import('../../projectCore/boot/spareCommands');
      for (const Command of [ShowStatCommand, CheckServerCMDCommand]) new Command().execute();
    });
  }
  offerSideBar();
  if (isOn('share')) {
    offer('funcDisableShare', () => false);
    offer(
      'funcShareGame',
      (_param: unknown, message: string, _image: string, ok: () => void, fail: () => void) => {
        const panel = openHostPanel('分享给好友', message || '一起来守护爪印王国吧！', [
          { text: '取消', value: false },
          { text: '分享', value: true, main: true },
        ]);
        void panel.choice.then((shared) => (shared ? ok() : fail()));
      },
    );
  }
  if (isOn('shortcut')) {
    offer('funcCheckShortcut', (ok: (state: object) => void) =>
      ok({ status: { exist: LocalStorage.getLocalString(SHORTCUT_KEY) === '1', needUpdate: false } }),
    );
    offer('funcAddShortcut', (ok: () => void) => {
      LocalStorage.setLocalString(SHORTCUT_KEY, '1');
      ok();
    });
  }
}

/** Whoever comes in by the platform's side bar finds a gift. */
function offerSideBar(): void {
  let cameByIt = false;
  HostEnvironment.updateVar('funcGetShowEntryReward', () => ({ isOpen: true, hasReward: cameByIt }));
  HostEnvironment.updateVar('funcTryShowEntryReward', () => {
    const panel = openHostPanel('侧边栏', '从这里进入游戏，即可领取奖励。', [
      { text: '进入游戏', value: true, main: true },
    ]);
    void panel.choice.then(() => (cameByIt = true));
  });
}

/** Before `init` an account is fetched from the server, as often as it takes. */
function fetchAccountBefore(init: (done: () => void) => void): (done: () => void) => void {
  // Asked at once, so that it comes while the title is drawn.
  let asked: Promise<Account> | null = findAccount();
  asked.catch(() => {});
  const attempt = (done: () => void): void => {
    const coming = asked ?? findAccount();
    asked = null;
    coming.then(
      (account) => {
        HostEnvironment.updateVar('platformParams', { ...account });
        init(done);
      },
      (error) => {
        console.warn('no account yet', error);
        setTimeout(() => attempt(done), 2000);
      },
    );
  };
  return attempt;
}
