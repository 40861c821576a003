import { getTimer } from '../../base/getTimer';

export interface ClientCfg {
  /** Table patches to load at the start. */
  cfgPatch?: string[];
  useVersionB?: boolean;
  /** Names and chat lines are checked by the platform. */
  chatCheck?: boolean | number | string;
  [key: string]: unknown;
}

/** JSON, or pairs "a=1&b=2"; a part that is no pair is left out. */
function readCfg(text: string): ClientCfg {
  try {
    return JSON.parse(text) ?? {};
  } catch {
    const pairs = text.split('&').map((part) => part.split('='));
    return Object.fromEntries(pairs.filter((pair) => pair.length === 2));
  }
}

/** Account and login state of the one player of this client. */
export class UserInfo {
  static userUID = 0;
  static userId = 0;
  static subZoneId = 0;
  static masterZoneId = 0;
  static createTime = 0;
  static nickName: string | null = null;
  static defaultNickName = '';
  /** Version of the battle rules, tables and messages that this page has. */
  static version = '';
  static platformLoginData: Record<string, any> | null = null;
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
  static cannotLoginPmt = '';
  static isFirstLogin: unknown;
  static ip = '';
  /** When set, the socket goes here instead of the gateway. */
  static serverIp = '';
  static serverPort = 0;
  /** Host names that are cut out of error reports. */
  static cdnHosts: string[] | null = null;
  static _superLoginKey_ = '';
  static _superLoginPlatformKey_ = '';
  static _superLoginPlatformType_ = '';
  private static _clientCfg: ClientCfg = {};
  private static _loginParam: Record<string, any> | null = null;

  /**
   * Key under which the device keeps what belongs to this player. The number alone won't do: after a change of the save
   * data the same address has other players with the same numbers.
   */
  static get ownKey(): string {
    return `${UserInfo.platformId}_${UserInfo.userUID}`;
  }

  /** The whole answer of the login. */
  static get loginParam(): Record<string, any> | null {
    return UserInfo._loginParam;
  }
  static set loginParam(answer: Record<string, any> | null) {
    UserInfo._loginParam = answer;
    UserInfo.isFirstLogin = answer?.isFirstLogin;
    UserInfo.ip = answer?.ip ?? '';
  }

  static get clientCfg(): ClientCfg {
    return UserInfo._clientCfg;
  }
  static set clientCfg(value: ClientCfg | string | null) {
    if (typeof value === 'string') UserInfo._clientCfg = readCfg(value);
    else if (typeof value === 'object') UserInfo._clientCfg = value ?? {};
  }

  // Unused so far: for rules about who may play, and how long.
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
