import { getTimer } from '../../base/getTimer';
import type { LoginReply } from '../webReplies';

export interface ClientCfg {
  /** Table patches to load at startup. */
  cfgPatch?: string[];
  useVersionB?: boolean;
  /** True if the platform checks names and chat messages. */
  chatCheck?: boolean | number | string;
  [key: string]: unknown;
}

/** Parses JSON, or pairs such as "a=1&b=2". Skips invalid pairs. */
function parseCfg(text: string): ClientCfg {
  try {
    return JSON.parse(text) ?? {};
  } catch {
    const pairs = text.split('&').map((part) => part.split('='));
    return Object.fromEntries(pairs.filter((pair) => pair.length === 2));
  }
}

/** Account and login state of the player. */
export class UserInfo {
  /** Player ID. `userId` is the same. */
  static userUID = 0;
  static userId = 0;
  /** Zone of the player. `masterZoneId` is different if it was merged into another one. */
  static subZoneId = 0;
  static masterZoneId = 0;
  static createTime = 0;
  static nickName: string | null = null;
  static defaultNickName = '';
  /** Version of the battle rules, tables and messages in this client. */
  static version = '';
  static platformLoginData: Record<string, string | undefined> | null = null;
  static platformId = '';
  static channel = '';
  static token = '';
  static sessionKey = '';
  static userPhotoPath = '';
  static userPhotoFramePath = '';
  static zone = '';
  static province = '';
  static city = '';
  static vipLevel = 0;
  static canUserLogin = true;
  /** Message for players who can't log in. */
  static cannotLoginPmt = '';
  static isFirstLogin: boolean | undefined;
  static ip = '';
  /** If set, the socket connects to this server instead of the gateway. */
  static serverIp = '';
  static serverPort = 0;
  /** Host names that are removed from error reports. */
  static cdnHosts: string[] | null = null;
  static _superLoginKey_ = '';
  static _superLoginPlatformKey_ = '';
  static _superLoginPlatformType_ = '';
  private static _clientCfg: ClientCfg = {};
  private static _loginParam: LoginReply | null = null;

  /**
   * Key for this player's data in the browser's storage. The user ID isn't enough, because the server assigns the same
   * IDs again after a change of its database.
   */
  static get storageKey(): string {
    return `${UserInfo.platformId}_${UserInfo.userUID}`;
  }

  /** Complete response of the login. */
  static get loginParam(): LoginReply | null {
    return UserInfo._loginParam;
  }
  static set loginParam(response: LoginReply | null) {
    UserInfo._loginParam = response;
    UserInfo.isFirstLogin = response?.isFirstLogin;
    UserInfo.ip = response?.ip ?? '';
  }

  static get clientCfg(): ClientCfg {
    return UserInfo._clientCfg;
  }
  static set clientCfg(value: ClientCfg | string | null) {
    if (typeof value === 'string') UserInfo._clientCfg = parseCfg(value);
    else if (typeof value === 'object') UserInfo._clientCfg = value ?? {};
  }

  // All below is unused so far, meant for age checks and limits of the playing time.
  static isVip = false;
  static isCertification = true;
  static isAdult = true;
  private static _loginServerTime = 0;
  private static _loginTimer = 0;

  static get loginServerTime(): number {
    return UserInfo._loginServerTime;
  }
  static set loginServerTime(value: number) {
    UserInfo._loginServerTime = value;
    UserInfo._loginTimer = getTimer();
  }
  static getLoginTotalTime(): number {
    return getTimer() - UserInfo._loginTimer;
  }
}
