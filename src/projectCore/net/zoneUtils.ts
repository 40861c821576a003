import { DateUtil } from '../../base/dateUtil';
import { reportError } from '../../base/report';
import { NetManager } from '../../framework/net/netManager';
import { UserInfo } from '../../protocol/records/userInfo';
import type { LoginReply, MyZoneInfo, Notice, WebReplies, ZoneInfo } from '../../protocol/webReplies';
import { RandomNameUtils } from '../config/randomNames';
import { AppEnvironment, HostEnvironment } from '../starter/environment';
import { HttpUtils } from './httpUtils';

const MAX_OWN_ZONES = 100;
const ZONES_PER_GROUP = 50;
const RETRY_MS = 1000;
/** Result code for an expired platform login. A retry would fail, too. */
const LOGIN_EXPIRED = -10001;

/** Adds the platform, and the keys of a "super login", which logs in to another account. */
function addPlatform(request: Record<string, unknown>): void {
  if (AppEnvironment.platformType) request._platformType_ = AppEnvironment.platformType;
  const { _superLoginKey_, _superLoginPlatformKey_, _superLoginPlatformType_ } = UserInfo;
  if (!_superLoginKey_ || !_superLoginPlatformKey_) return;
  Object.assign(request, { _superLoginKey_, _superLoginPlatformKey_ });
  if (_superLoginPlatformType_) request._platformType_ = _superLoginPlatformType_;
}

/** Account login, server version, zones and notice. */
export class ZoneUtils {
  static zoneList: ZoneInfo[] | null = null;
  /** Zones that are available on this type of device. */
  static tmpZoneList: ZoneInfo[] | null = null;
  /** Zones in which the account has a player. */
  static mineZones: MyZoneInfo[] | null = null;
  static lastZoneId = 0;
  static serverNotice: Notice | null = null;
  /** Whether zones can be limited to iOS or to other devices. */
  static splitZone = false;
  static enableCertCheck = true;
  static weakCertCheckZones = '';
  /** Resolves when page and server have the same version. Logins wait for it. */
  private static _versionMatched = Promise.resolve();
  /** Resolves `_versionMatched`. Null if it is already resolved. */
  private static _resolveVersionMatched: (() => void) | null = null;

  static loginToServer(onSuccess: () => void, onFailure: (code: number, message: string) => void): void {
    const request: Record<string, unknown> = {
      ...HostEnvironment.callFunc('funcGetLoginInfo'),
      version: UserInfo.version,
    };
    if (UserInfo.subZoneId > 0) request.subZoneId = String(UserInfo.subZoneId);
    if (UserInfo.nickName) request.nickname = UserInfo.nickName;
    addPlatform(request);
    ZoneUtils.sendLogin('user/login.do', request, (response) => {
      if (response.result === LOGIN_EXPIRED) {
        HostEnvironment.callFunc('funcLoginExpired');
        return;
      }
      if (response.result !== 0) {
        // If the nickname can't be used, the server suggests others.
        RandomNameUtils.setOfferedNames(response.names ?? []);
        onFailure(response.result, response.message);
        return;
      }
      ZoneUtils.storeLogin(response);
      NetManager.instance.markLogin();
      onSuccess();
    });
  }
  private static storeLogin(response: LoginReply): void {
    for (const key of ['subZoneId', 'masterZoneId', 'userId', 'userUID'] as const) {
      if (response[key] !== undefined) UserInfo[key] = Number(response[key]);
    }
    if (response.registTime !== undefined) UserInfo.createTime = Number(response.registTime);
    UserInfo.loginParam = response;
    const zoneId = UserInfo.subZoneId;
    // The list was loaded before the player's first visit to this zone.
    if (!ZoneUtils.getMyZoneInfo(zoneId))
      ZoneUtils.mineZones?.push({ zoneId, onlineTime: DateUtil.getServerTimeInMs() });
  }

  static updateZoneInfo(loginInfo: Record<string, unknown>, done: () => void): void {
    addPlatform(loginInfo);
    ZoneUtils.sendLogin('zone/getMine.do', loginInfo, (response) => {
      if (!response.zoneResult) {
        reportError(`no zones: ${response.result}, ${response.message}`);
        setTimeout(() => ZoneUtils.updateZoneInfo(loginInfo, done), RETRY_MS);
        return;
      }
      HostEnvironment.callFunc('funcGetMineZoneInfo', response);
      const { lastZoneId = 0, mineZones = [] } = response.zoneResult;
      HttpUtils.send('zone/get.do', { startZoneId: 1, endZoneId: lastZoneId }, ({ zoneInfos = [] }) => {
        ZoneUtils.lastZoneId = lastZoneId;
        ZoneUtils.mineZones = mineZones.slice(0, MAX_OWN_ZONES);
        ZoneUtils.zoneList = zoneInfos.sort((a, b) => a.zoneId - b.zoneId);
        ZoneUtils.updateAvailableZones();
        done();
      });
    });
  }

  /**
   * Sends the login when page and server have the same version. A platform's login may be valid only once, and would be
   * lost if the page reloads.
   */
  private static sendLogin<P extends keyof WebReplies>(
    address: P,
    login: object,
    callback: (response: WebReplies[P]) => void,
  ): void {
    void ZoneUtils._versionMatched.then(() => HttpUtils.send(address, login, callback));
  }

  /** Loads the version that the server requires, and applies the settings that come with it. */
  static getServerVersion(callback: (version: string, message?: string) => void): void {
    HttpUtils.send('user/version.do', { version: UserInfo.version }, (response) => {
      if (response.splitZone === '1' && !ZoneUtils.splitZone) {
        ZoneUtils.splitZone = true;
        ZoneUtils.updateAvailableZones();
      }
      ZoneUtils.enableCertCheck = response.enableCertCheck === '1';
      ZoneUtils.weakCertCheckZones = response.weakCertCheckZones;
      callback(response.version, response.message);
    });
  }

  /**
   * Compares the versions of page and server after every connect. The version identifies the rules, tables and
   * messages: the server would reject all battles of a page with different rules. After an update, `funcReloadGame`
   * loads the new page (`src/login/environment/pageUpdate.ts`).
   */
  static checkClientVersion(): void {
    // Keep a pending promise, because logins from an earlier connection may wait for it.
    const isPending = ZoneUtils._resolveVersionMatched !== null;
    if (!isPending) {
      ZoneUtils._versionMatched = new Promise((resolve) => {
        ZoneUtils._resolveVersionMatched = resolve;
      });
    }
    ZoneUtils.getServerVersion((version, message) => {
      // A server that names no version accepts every page.
      const requiredVersion = version ?? UserInfo.version;
      if (requiredVersion !== UserInfo.version) {
        HostEnvironment.callFunc('funcReloadGame', version, ZoneUtils._versionMatched, message);
        return;
      }
      ZoneUtils._resolveVersionMatched?.();
      ZoneUtils._resolveVersionMatched = null;
    });
  }

  /** Loads the notice that the login screen shows. */
  static getServerNotice(callback: (notice: Notice) => void): void {
    HttpUtils.send('notice/get.do', {}, (response) => {
      const notice: Notice = response.notice ? JSON.parse(response.notice) : response;
      ZoneUtils.serverNotice = notice;
      callback(notice);
    });
  }

  static getAvailableZoneList(): ZoneInfo[] {
    return ZoneUtils.tmpZoneList ?? [];
  }
  static getMyZoneList(): MyZoneInfo[] {
    return ZoneUtils.mineZones ?? [];
  }
  /** Returns the ID of the newest visible zone, or -1. */
  static getLastZoneId(): number {
    for (let id = ZoneUtils.lastZoneId; id > 0; id--) {
      const zone = ZoneUtils.getZoneInfo(id);
      if (zone && zone.zoneStatus >= 0) return id;
    }
    return -1;
  }
  static getZoneInfo(id: number): ZoneInfo | undefined {
    return ZoneUtils.zoneList?.find((zone) => zone.zoneId === id);
  }
  static getMyZoneInfo(id: number): MyZoneInfo | undefined {
    return ZoneUtils.mineZones?.find((zone) => zone.zoneId === id);
  }
  /** Splits a long list into groups: 1-50, 51-100 … */
  static groupZones(zones: ZoneInfo[]): { label: string; zones: ZoneInfo[] }[] {
    const groups = [];
    for (let start = 0; start < zones.length; start += ZONES_PER_GROUP) {
      const end = start + ZONES_PER_GROUP;
      const zonesOfGroup = zones.slice(start, end).sort((a, b) => a.zoneId - b.zoneId);
      groups.push({ label: `${start + 1}-${end}`, zones: zonesOfGroup });
    }
    return groups;
  }
  static safeGetZoneName(id: number): string {
    const zone = ZoneUtils.getZoneInfo(id);
    if (!zone) reportError(`找不到区服信息:${id}`);
    return String(zone?.zoneName ?? id);
  }

  /** Returns true if the player's zone uses build A of the main code. Two builds may be online at the same time. */
  static usesBuildA(): boolean {
    const version = ZoneUtils.getZoneInfo(UserInfo.subZoneId)?.zoneVersion ?? 'a';
    return version.toLowerCase().includes('a');
  }

  /** Selects the zones for this type of device, if the server separates them. */
  private static updateAvailableZones(): void {
    const device = AppEnvironment.getOsName() === 'ios' ? 1 : 0;
    const isAvailable = ({ zoneType }: ZoneInfo): boolean =>
      !ZoneUtils.splitZone || zoneType < 0 || zoneType === device;
    ZoneUtils.tmpZoneList = ZoneUtils.zoneList?.filter(isAvailable) ?? null;
  }

  // All below is unused so far, meant for merged zones, identity checks, and events that start relative to the opening of a zone.
  static getMyFirstZoneId(): number {
    return ZoneUtils.mineZones?.[0]?.zoneId ?? -1;
  }
  static getMasterZoneInfo(id: number): ZoneInfo | undefined {
    return ZoneUtils.getZoneInfo(ZoneUtils.getZoneInfo(id)?.masterZoneId ?? 0);
  }
  static getMergeZoneInfo(id: number): ZoneInfo[] {
    return id ? (ZoneUtils.zoneList ?? []).filter((zone) => zone.masterZoneId === id) : [];
  }

  static getZoneOpenDayStartTime(): number {
    return DateUtil.getLocalDayStartTime(ZoneUtils.openTime());
  }
  static getZoneOpenWeekDay1StartTime(): number {
    return DateUtil.getCurWeekZeroTime(ZoneUtils.openTime());
  }
  static isWeakCertCheckEnable(): boolean {
    const zones = ZoneUtils.weakCertCheckZones;
    if (ZoneUtils.enableCertCheck || !zones) return false;
    return zones === '-1' || zones.split(',').includes(String(UserInfo.subZoneId));
  }

  private static openTime(): number {
    return ZoneUtils.getZoneInfo(UserInfo.masterZoneId)?.startTime ?? DateUtil.getServerTimeInMs();
  }
}
