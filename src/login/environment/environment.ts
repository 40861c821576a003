// Settings that differ between deployments: URLs, the identity of the platform, and its SDK. The rest of the client
// reads them through `HostEnvironment`.

import { getTimer } from '../../base/getTimer';
import { PointerType } from '../../engine/display/pointer';
import { FloatTipsManager } from '../../framework/panels/floatTips';
import { LayerManager } from '../../framework/panels/layerManager';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { ZoneUtils } from '../../projectCore/net/zoneUtils';
import { type Host, HostEnvironment, type PlatformOrder } from '../../projectCore/starter/environment';
import gzipWorker from '../../projectCore/worker/gzipWorker?worker&url';
import { UserInfo } from '../../protocol/records/userInfo';
import { showReloadDialog } from './pageDialog';
import { reloadForVersion, watchForUpdates } from './pageUpdate';

/** Functions of the platform's SDK. */
export interface PlatformSdk {
  /** `onShared` is called after the player has shared the game. */
  config(appId: number, onShared: () => void): void;
  reportServer(record: Record<string, string>): void;
  reportUserInfo(record: Record<string, string>): void;
  checkChat(chatMessage: Record<string, unknown>, callback: (response: { code: number }) => void): void;
  gamePay(order: PlatformOrder): void;
  firstClick(): void;
}
declare global {
  /** Empty if the page isn't on a platform: see `setupEnvironment`. */
  var QZN_SDK: Partial<PlatformSdk>;
}

const APP_ID = 10001;
const TEXT_CHECK_COOLDOWN_MS = 1000;
const CHAT_TYPE = 4;

const ReportType = { CREATED: 1, LEVEL_UP: 2, ENTERED: 3 } as const;

let lastCheckMsgTime = Number.NEGATIVE_INFINITY;

/** Returns the URLs of the servers: settings of the build, or by default the origin of the page. */
function getServerAddresses(): Partial<Host> {
  const env = import.meta.env;
  const isSecure = location.protocol === 'https:';
  return {
    websocketProtocol: env.VITE_SOCKET_PROTOCOL ?? (isSecure ? 'wss' : 'ws'),
    gatewayHost: env.VITE_GATEWAY_HOST ?? location.host,
    webProtocol: env.VITE_WEB_PROTOCOL ?? (isSecure ? 'https' : 'http'),
    webHost: env.VITE_WEB_HOST ?? location.host,
    webRelativePath: env.VITE_WEB_PATH ?? 'api',
    useHashedUrl: env.VITE_HASHED_RES === '1',
    resNameSalt: env.VITE_RES_SALT,
    cdnList: env.VITE_CDN ? env.VITE_CDN.split(',') : null,
    workerPath: env.VITE_GZIP_WORKER === '1' ? gzipWorker : null,
    webPrivacyFullPath: env.VITE_PRIVACY_URL ?? 'res/login/documents.json',
  };
}

/**
 * Returns the platform's login parameters from the URL of the page. The host can provide some of them as a variable.
 */
function getPlatformParams(): Record<string, string> {
  return {
    ...HostEnvironment.getVar('platformParams'),
    ...UrlUtils.getUrlParamObj(),
  };
}

/** Reports the data of the player to the platform. `type` is a value of `ReportType`. */
export function reportUserInfo(type: number): void {
  const { nickName, userUID, subZoneId, createTime, vipLevel } = UserInfo;
  const serverName = ZoneUtils.safeGetZoneName(subZoneId);
  // Available as soon as the main code runs.
  const { level = 1, power = 0 } = HostEnvironment.callFunc('funcGetRoleStrength') ?? {};
  console.log(`上报, 战力：${power}`);
  const player = {
    serverId: String(subZoneId),
    serverName,
    roleId: String(userUID),
    rolerevival: '',
    roleLevel: String(level),
    roleName: nickName ?? '',
    rolePower: String(power),
    roleVip: String(vipLevel),
    roleCreatetime: String(createTime),
  };
  if (type === ReportType.ENTERED) {
    QZN_SDK.reportServer?.(player);
    return;
  }
  // The other reports have the same data under different names.
  QZN_SDK.reportUserInfo?.({
    Rolerevival: player.rolerevival,
    RoleLevel: player.roleLevel,
    ZoneId: player.serverId,
    ZoneName: player.serverName,
    RoleName: player.roleName,
    RoleId: player.roleId,
    // Despite its name, this tells whether the player is new.
    RoleCTime: type === ReportType.CREATED ? '1' : '-1',
    RoleCE: player.rolePower,
    CreateTime: player.roleCreatetime,
    RoleVip: player.roleVip,
  });
}

/**
 * Checks a chat message with the platform's filter. Calls back with 0 if it is allowed, or else with -1. Ignores repeated
 * taps during the cooldown: it only shows a tip then, because the first tap already sends the text.
 */
function checkText(text: string, callback: (code: number, text?: string) => void): void {
  if (!UserInfo.clientCfg.chatCheck) {
    setTimeout(() => callback(0, text));
    return;
  }
  const now = getTimer();
  if (now < lastCheckMsgTime + TEXT_CHECK_COOLDOWN_MS) {
    FloatTipsManager.instance.addCustomTips('操作太频繁啦,请稍后再试');
    return;
  }
  lastCheckMsgTime = now;
  const { nickName, userUID, subZoneId } = UserInfo;
  const chatMessage = {
    sendRoleName: nickName ?? '',
    sendRoleId: String(userUID),
    sendServerId: String(subZoneId),
    toRoleName: '',
    toRoleId: '',
    content: text,
    type: CHAT_TYPE,
  };
  try {
    QZN_SDK.checkChat!(chatMessage, ({ code }) => {
      const isAllowed = code === 1;
      if (isAllowed) callback(0, text);
      else callback(-1);
    });
  } catch (error) {
    console.error('检测屏蔽字 抛出异常!', error);
    callback(-1);
  }
}

/** Stores who invited this player, and notifies the platform at the next click. */
function recordInvitation(): void {
  const inviter = Number(UrlUtils.getUrlParam('inviteusername'));
  // `!(…)` is also true for NaN.
  if (!(inviter > 0) || inviter === UserInfo.userUID) return;
  HostEnvironment.callFunc('funcRecordInvitation', inviter);
  LayerManager.instance.stage.once(PointerType.DOWN, () => QZN_SDK.firstClick?.());
}

/** Storage key of the session. Contains the page parameters, because another account may log in in the same tab. */
const getSessionStorageKey = (): string => `session_${JSON.stringify(getPlatformParams())}`;

/**
 * Restores the session after a reload, because the platform may accept the parameters of the page only once. Browsers can
 * deny storage to embedded pages.
 */
function restoreSession(): void {
  try {
    UserInfo.sessionKey = sessionStorage.getItem(getSessionStorageKey()) ?? '';
  } catch (error) {
    console.warn('no stored session', error);
  }
}
function storeSession(response: { sessionInfo?: string; extInfo?: string | { uid?: string } }): void {
  if (response.sessionInfo) {
    UserInfo.sessionKey = response.sessionInfo;
    try {
      sessionStorage.setItem(getSessionStorageKey(), response.sessionInfo);
    } catch (error) {
      console.warn('session not stored', error);
    }
  }
  if (!response.extInfo) return;
  // Some platforms send the record as JSON text.
  if (typeof response.extInfo === 'string')
    response.extInfo = JSON.parse(response.extInfo) as { uid?: string };
  UserInfo.platformId = response.extInfo.uid ?? '';
  if (UserInfo.platformLoginData) UserInfo.platformLoginData.uid = response.extInfo.uid;
}

/** Sets the variables and callbacks that `HostEnvironment` reads, for the website of the game. */
export function setupEnvironment(): void {
  const globals = globalThis as Record<string, unknown>;
  globalThis.QZN_SDK ??= {};
  globals[HostEnvironment.js_var_name] ??= {};
  const hostVars: Partial<Host> = {
    gameVersion: '1.0.11',
    gameName: '爪印王国',
    platform: 'orvaH5',
    ...getServerAddresses(),
    funcInitUserInfo(done: () => void) {
      const params = getPlatformParams();
      UserInfo.platformLoginData = params;
      UserInfo.platformId = params.username ?? '';
      UserInfo.channel = params.channel_name ?? '';
      UserInfo.token = params.token ?? '';
      restoreSession();
      done();
    },
    funcSuperLogin: null,
    funcWaitPlatformLogin: null,
    funcGetLoginInfo() {
      const params = getPlatformParams();
      const channel = params.channel_name ?? '';
      return { ...params, channel, extra: JSON.stringify({ channel }), sessionKey: UserInfo.sessionKey };
    },
    funcGetMineZoneInfo: storeSession,
    funcMainBootEnd() {
      reportUserInfo(ReportType.ENTERED);
      recordInvitation();
    },
    funcRoleFirstCreate: () => reportUserInfo(ReportType.CREATED),
    funcRoleUpgrade: () => reportUserInfo(ReportType.LEVEL_UP),
    funcFinishSelectZone() {},
    funcReloadGame(version, versionMatched, message) {
      if (version && versionMatched) reloadForVersion(version, versionMatched, message);
      else UrlUtils.refresh();
    },
    funcLoginExpired: () => showReloadDialog('登录已过期', '请关闭页面，\n重新进入游戏。'),
    funcUseFastBoot: () => true,
    async funcPlatformPay(order: PlatformOrder) {
      try {
        // Also catches errors of an asynchronous function. Some platforms reject when the player cancels, so the text below
        // reports no failure.
        await QZN_SDK.gamePay!(order);
      } catch (error) {
        console.error(error);
        FloatTipsManager.instance.addCustomTips('支付未完成，请稍后再试');
      }
    },
    // The website has no ads, so players get the reward immediately.
    funcPlayRewardAd: (onSuccess: () => void) => void setTimeout(onSuccess),
    funcDisableShare: () => true,
    funcCheckMsgValid: (text: string, _scene: number, callback: (code: number, text?: string) => void) =>
      checkText(text, callback),
    funcShareGame() {},
  };
  Object.assign(globals[HostEnvironment.js_var_name] as object, hostVars);
  UserInfo.version = HostEnvironment.getVar('rulesVersion') ?? '';
  watchForUpdates();
  QZN_SDK.config?.(APP_ID, () => {});
}
