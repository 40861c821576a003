// Variables and callbacks of the host page, and a few global settings of the client.

/** A build of the main code. */
export interface MainVersion {
  js: string[];
  verFile: string;
  res?: string;
}
/** Result of the platform's text filter. Code 0 accepts the text. */
type TextCheck = (code: number, text?: string) => void;
type VoidCallback = () => void;

/** Whether the phone's home screen has a shortcut to the game, and whether it leads to an old version. */
export interface ShortcutState {
  status: { exist?: boolean; needUpdate?: boolean };
}
/** Order for a product, which the player pays through the platform. */
export interface PlatformOrder {
  orderId: number;
  /** Price in yuan. */
  price: number;
  productName: string;
  /** ID of the product. */
  billId: number;
}
/** Variables and callbacks that the host page can provide. A missing callback disables its feature. */
export interface Host {
  gameVersion: string;
  gameName: string;
  platform: string;
  platformParams: Record<string, string>;
  /** ID of the ad click that brought the player. */
  clickid: string;

  // Parts of the socket's URL: "wss", "game.example:443" and "websocket".
  websocketProtocol: string;
  gatewayHost: string;
  websocketPath: string;
  // Parts of the URL for HTTP requests: "https", "game.example" and "api".
  webProtocol: string;
  webHost: string;
  webRelativePath: string;
  // Complete URLs: the server configuration, and the legal documents.
  webCfgFullPath: string;
  webPrivacyFullPath: string;
  webUserAgreementFullPath: string;

  /** Changes with the battle rules, tables and messages of the page. */
  rulesVersion: string;
  /** Changes with every file of the page. */
  buildVersion: string;
  /** Builds of the title screen and of the main code, each with its resource list and its version file. */
  loginVersion: { res?: string; verFile?: string };
  mainVersion: MainVersion[];
  /** Files of the installed application. */
  pkgFiles: [path: string, version: string][];
  /** Whether file names are hashes of their paths, and the salt for them: see `hashedName`. */
  useHashedUrl: boolean;
  resNameSalt: string;
  cdnList: string | string[] | null;
  workerPath: string | null;
  workerRequires: string[];

  // Callbacks for the steps of the start, in the order in which they are called.
  funcLoginBootInit: VoidCallback;
  /** Called before the client reads the URL for HTTP requests. */
  funcBeforeNetSet: VoidCallback;
  funcInitUserInfo(done: VoidCallback): void;
  funcSuperLogin: VoidCallback | null;
  funcWaitPlatformLogin: ((done: VoidCallback) => void) | null;
  funcGetLoginInfo(): Record<string, unknown>;
  /** Stores the platform's session, which arrives with the list of the player's zones. */
  funcGetMineZoneInfo(response: { sessionInfo?: string; extInfo?: string | { uid?: string } }): void;
  funcFinishSelectZone: VoidCallback;
  funcRoleFirstCreate: VoidCallback;
  funcRoleUpgrade: VoidCallback;
  funcLoginBootEnd: VoidCallback;
  funcMainBootInit: VoidCallback;
  funcMainBootEnd: VoidCallback;
  funcUseFastBoot(): boolean;
  /**
   * Reloads the page. With the server's `version`, it waits for a page of that version, or until `versionMatched`
   * resolves because the server is back at the version of this page.
   */
  funcReloadGame(version?: string, versionMatched?: Promise<void>, message?: string): void;
  funcLoginExpired: VoidCallback;

  // Callbacks for features of the platform.
  funcGetPlatformUserInfo(done: (info: unknown) => void): void;
  funcHidePrivacyPolicy(): boolean;
  funcAutoAgreePrivacy(): boolean;
  funcCheckMsgValid(text: string, kind: number, done: TextCheck): void;
  funcTryShowNotice(value: number): void;
  funcTryShowNoticeOnce(value: number): void;
  funcReportStat(record: Record<string, unknown>): void;
  /** Called when the player has passed the first levels. */
  reportValidUser: VoidCallback;
  // "Kefu" is customer service.
  funcNeedShowKefu(): boolean;
  funcOpenKefu: VoidCallback;

  funcCheckDisablePay(): boolean;
  funcBeforeUserCharge(request: { billId: number; canPay: boolean }): void;
  funcPlatformPay(order: PlatformOrder): void;
  funcUserChargeSucc(billId: number, orderId: number, tolvOrderId: string, useProduct: number): void;
  funcPlayRewardAd(onSuccess: VoidCallback, onFailure: VoidCallback, placement: number): void;

  funcDisableShare(): boolean;
  funcShareGame(
    param: unknown,
    message: string,
    image: string,
    onSuccess: VoidCallback,
    onFailure: VoidCallback,
  ): void;
  funcShareGameCustom(param: unknown): void;
  funcCheckShortcut(onSuccess: (state: ShortcutState) => void, onFailure: VoidCallback): void;
  funcAddShortcut(onSuccess: VoidCallback, onFailure: VoidCallback): void;
  /** Reward for opening the game from the platform's sidebar. */
  funcGetShowEntryReward(): { isOpen: boolean; hasReward: boolean };
  funcTryShowEntryReward: VoidCallback;
  funcRecorderStart(): unknown;
  funcRecorderStop(param: unknown): unknown;
  funcRecorderShare(param: unknown): unknown;

  // Callbacks that the game provides for the host.
  funcGetRoleStrength(): { level: number; power: number };
  funcRecordInvitation(inviter: number): void;
  funcIsFighting(): boolean;
}
type HostFunction = {
  [K in keyof Host]-?: Host[K] extends ((...args: never[]) => unknown) | null ? K : never;
}[keyof Host];
type Callback<K extends HostFunction> = NonNullable<Host[K]>;

/** Access to the variables and callbacks of the host page. */
export const HostEnvironment = {
  js_var_name: 'game_js_vars',

  /** Returns null if the host or the variable is missing. */
  getVar<K extends keyof Host>(name: K): Host[K] | null {
    return getHostVars()?.[name] ?? null;
  },
  /** Calls a callback of the host. Returns null if it is missing or throws. */
  callFunc<K extends HostFunction>(
    name: K,
    ...values: Parameters<Callback<K>>
  ): ReturnType<Callback<K>> | null {
    const callback = getHostVars()?.[name] as
      | ((...values: unknown[]) => ReturnType<Callback<K>>)
      | null
      | undefined;
    if (!callback) return null;
    try {
      return callback(...values) ?? null;
    } catch (error) {
      console.error(`host callback ${name}`, error);
      return null;
    }
  },
  updateVar<K extends keyof Host>(name: K, value: Host[K]): void {
    const vars = getHostVars();
    if (vars) vars[name] = value;
  },
};

const globals = globalThis as Record<string, unknown>;
const getHostVars = () => globals[HostEnvironment.js_var_name] as Partial<Host> | undefined;

function detectOs(): string {
  const { userAgent } = navigator;
  if (/iOS|iPhone|iPad/.test(userAgent)) return 'ios';
  return /Android/.test(userAgent) ? 'android' : 'pc';
}
let osName = '';

/** Global settings of the client. */
export const AppEnvironment = {
  platformType: null as string | null,
  STAGE_DESIGN_WIDTH: 640,
  STAGE_DESIGN_HEIGHT: 1136,
  FRAME_RATE: 30,
  // Options for loading and caching files: see `AssetPolicy`.
  reloadWhenFail: true,
  enableResAutoRelease: true,
  fastRelease: false,

  getOsName(): string {
    osName ||= detectOs();
    return osName;
  },
  getGameVersion(): string {
    return HostEnvironment.getVar('gameVersion') || '0.0.0';
  },

  // All below is unused so far, meant for scripts of the page that hosts the game.
  getGameName(): string {
    return HostEnvironment.getVar('gameName') || '游戏名称';
  },
  isCurrentWechat(): boolean {
    return /MicroMessenger/i.test(navigator.userAgent) || 'wx' in globalThis;
  },
};

/** Calls a hook that the host page can define. A hook that throws aborts the start. */
export function callPageHook(name: 'beforeAppStart' | 'beforeInitEngine' | 'afterInitEngine'): void {
  const hook = globals[name];
  if (typeof hook === 'function') hook();
}
