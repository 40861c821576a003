// What the page and the device say: the host object with values and callbacks, and the few settings of the whole
// client.

/** A build of the main part. */
export interface MainVersion {
  js: string[];
  verFile: string;
  res?: string;
}
/** The platform's answer to a text: with code 0 the text may pass. */
type TextCheck = (code: number, text?: string) => void;
type Act = () => void;

/** What may stand around the page. A callback that is missing means that the feature is not there. */
export interface Host {
  gameVersion: string;
  gameName: string;
  platform: string;
  platformParams: Record<string, string>;
  clickid: string;

  websocketProtocol: string;
  gatewayHost: string;
  websocketPath: string;
  webProtocol: string;
  webHost: string;
  webRelativePath: string;
  webCfgFullPath: string;
  webPrivacyFullPath: string;
  webUserAgreementFullPath: string;

  /** Changes with the battle rules, tables and messages of the page. */
  rulesVersion: string;
  /** Changes with every file that the page loads. */
  buildVersion: string;
  loginVersion: { res?: string; verFile?: string };
  mainVersion: MainVersion[];
  pkgFiles: [path: string, version: string][];
  useHashedUrl: boolean;
  resNameSalt: string;
  cdnList: string | string[] | null;
  workerPath: string | null;
  workerRequires: string[];

  funcLoginBootInit: Act;
  funcBeforeNetSet: Act;
  funcInitUserInfo(done: Act): void;
  funcSuperLogin: Act | null;
  funcWaitPlatformLogin: ((done: Act) => void) | null;
  funcGetLoginInfo(): Record<string, unknown>;
  funcGetMineZoneInfo(answer: { sessionInfo?: string; extInfo?: string | { uid?: string } }): void;
  funcFinishSelectZone: Act;
  funcRoleFirstCreate: Act;
  funcRoleUpgrade: Act;
  funcLoginBootEnd: Act;
  funcMainBootInit: Act;
  funcMainBootEnd: Act;
  funcUseFastBoot(): boolean;
  /**
   * Without values at once. With the server's `version` it waits for a page that has it; `fits` ends the wait when the
   * server is back at the version of this page.
   */
  funcReloadGame(version?: string, fits?: Promise<void>, why?: string): void;
  funcLoginExpired: Act;

  funcGetPlatformUserInfo(done: (info: unknown) => void): void;
  funcHidePrivacyPolicy(): boolean;
  funcAutoAgreePrivacy(): boolean;
  funcCheckMsgValid(text: string, kind: number, done: TextCheck): void;
  funcTryShowNotice(value: number): void;
  funcTryShowNoticeOnce(value: number): void;
  funcReportStat(record: Record<string, unknown>): void;
  reportValidUser: Act;
  funcNeedShowKefu(): boolean;
  funcOpenKefu: Act;

  funcCheckDisablePay(): boolean;
  funcBeforeUserCharge(request: { billId: number; canPay: boolean }): void;
  funcPlatformPay(order: object): void;
  funcUserChargeSucc(billId: number, orderId: number, tolvOrderId: string, useProduct: number): void;
  funcPlayRewardAd(succeeded: Act, failed: Act, place: number): void;

  funcDisableShare(): boolean;
  funcShareGame(param: unknown, message: string, image: string, succeeded: Act, failed: Act): void;
  funcShareGameCustom(param: unknown): void;
  funcCheckShortcut(succeeded: (state: object) => void, failed: Act): void;
  funcAddShortcut(succeeded: Act, failed: Act): void;
  funcGetShowEntryReward(): { isOpen: boolean; hasReward: boolean };
  funcTryShowEntryReward: Act;
  funcRecorderStart(): unknown;
  funcRecorderStop(param: unknown): unknown;
  funcRecorderShare(param: unknown): unknown;

  // What the game tells the host.
  funcGetRoleStrength(): { level: number; power: number };
  funcRecordInvitation(inviter: number): void;
  funcIsFighting(): boolean;
}
type HostFunction = {
  [K in keyof Host]-?: Host[K] extends ((...args: any) => any) | null ? K : never;
}[keyof Host];
type Callback<K extends HostFunction> = NonNullable<Host[K]>;

export const HostEnvironment = {
  js_var_name: 'game_js_vars',

  /** Null when the host or the variable is missing. */
  getVar<K extends keyof Host>(name: K): Host[K] | null {
    return host()?.[name] ?? null;
  },
  /** Null when the host does not offer the callback, or when it fails. */
  callFunc<K extends HostFunction>(
    name: K,
    ...values: Parameters<Callback<K>>
  ): ReturnType<Callback<K>> | null {
    const callback = host()?.[name] as ((...values: unknown[]) => any) | null | undefined;
    if (!callback) return null;
    try {
      return callback(...values) ?? null;
    } catch (error) {
      console.error(`host callback ${name}`, error);
      return null;
    }
  },
  updateVar<K extends keyof Host>(name: K, value: Host[K]): void {
    const vars = host();
    if (vars) vars[name] = value;
  },
};

const page = globalThis as Record<string, any>;
const host = (): Partial<Host> | undefined => page[HostEnvironment.js_var_name];

let osName = '';

export const AppEnvironment = {
  platformType: null as string | null,
  STAGE_DESIGN_WIDTH: 640,
  STAGE_DESIGN_HEIGHT: 1136,
  FRAME_RATE: 30,
  // How files are loaded and let go: see `AssetPolicy`.
  reloadWhenFail: true,
  enableResAutoRelease: true,
  fastRelease: false,

  getOsName(): string {
    if (!osName) {
      const agent = navigator.userAgent;
      osName = /iOS|iPhone|iPad/.test(agent) ? 'ios' : /Android/.test(agent) ? 'android' : 'pc';
    }
    return osName;
  },
  getGameVersion(): string {
    return HostEnvironment.getVar('gameVersion') || '0.0.0';
  },

  // Unused so far: for scripts of the page that hosts the game.
  getGameName(): string {
    return HostEnvironment.getVar('gameName') || '游戏名称';
  },
  isCurrentWechat(): boolean {
    return /MicroMessenger/i.test(navigator.userAgent) || 'wx' in globalThis;
  },
};

/** A hook that the page may define; one that fails ends the start. */
export function callPageHook(name: 'beforeAppStart' | 'beforeInitEngine' | 'afterInitEngine'): void {
  const hook = page[name];
  if (typeof hook === 'function') hook();
}
