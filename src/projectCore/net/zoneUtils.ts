// Account login, server version, zones and notice.

import { DateUtil } from '../../base/dateUtil';
import { reportError } from '../../base/report';
import { NetManager } from '../../framework/net/netManager';
import { UserInfo } from '../../protocol/records/userInfo';
import { RandomNameUtils } from '../config/randomNames';
import { AppEnvironment, HostEnvironment } from '../starter/environment';
import { HttpUtils } from './httpUtils';

export interface ZoneInfo {
  zoneId: number;
  zoneName: string;
  /** Below 0 hidden, 0 maintenance, above open. */
  zoneStatus: number;
  /** Below 0 every device, 1 iOS, 0 the others. */
  zoneType: number;
  masterZoneId?: number;
  /** Opening time in ms. */
  startTime: number;
  zoneVersion?: string;
}
export interface MyZoneInfo {
  zoneId: number;
  zoneName?: string;
  zoneStatus?: number;
  onlineTime?: number;
}

const MAX_OWN_ZONES = 100;
const ZONES_PER_GROUP = 50;
const RETRY_MS = 1000;
/** The platform's login has expired: another try would end the same. */
const LOGIN_EXPIRED = -10001;

function addPlatform(request: Record<string, unknown>): void {
  if (AppEnvironment.platformType) request._platformType_ = AppEnvironment.platformType;
  const { _superLoginKey_, _superLoginPlatformKey_, _superLoginPlatformType_ } = UserInfo;
  if (!_superLoginKey_ || !_superLoginPlatformKey_) return;
  Object.assign(request, { _superLoginKey_, _superLoginPlatformKey_ });
  if (_superLoginPlatformType_) request._platformType_ = _superLoginPlatformType_;
}

export class ZoneUtils {
  static zoneList: ZoneInfo[] | null = null;
  static tmpZoneList: ZoneInfo[] | null = null;
  static mineZones: MyZoneInfo[] | null = null;
  static lastZoneId = 0;
  static serverNotice: any = null;
  static splitZone = false;
  static enableCertCheck = true;
  static weakCertCheckZones = '';
  /** Resolves as soon as page and server have the same rules. */
  private static _versionMatched = Promise.resolve();
  /** Resolves `_versionMatched`; null when that is done. */
  private static _resolveVersionMatched: (() => void) | null = null;

  static loginToServer(succeeded: () => void, failed: (code: number, message: string) => void): void {
    const request: Record<string, unknown> = {
      ...HostEnvironment.callFunc('funcGetLoginInfo'),
      version: UserInfo.version,
    };
    if (UserInfo.subZoneId > 0) request.subZoneId = String(UserInfo.subZoneId);
    if (UserInfo.nickName) request.nickname = UserInfo.nickName;
    addPlatform(request);
    ZoneUtils.sendLogin('user/login.do', request, (answer) => {
      if (answer.result === LOGIN_EXPIRED) {
        HostEnvironment.callFunc('funcLoginExpired');
        return;
      }
      if (answer.result !== 0) {
        RandomNameUtils.setOffered(answer.names ?? []);
        failed(answer.result, answer.message);
        return;
      }
      for (const key of ['subZoneId', 'masterZoneId', 'userId', 'userUID'] as const) {
        if (answer[key] !== undefined) UserInfo[key] = Number(answer[key]);
      }
      if (answer.registTime !== undefined) UserInfo.createTime = Number(answer.registTime);
      UserInfo.loginParam = answer;
      NetManager.instance.markLogin();
      succeeded();
    });
  }

  static updateZoneInfo(loginInfo: Record<string, unknown>, done: () => void): void {
    addPlatform(loginInfo);
    ZoneUtils.sendLogin('zone/getMine.do', loginInfo, (mine) => {
      if (!mine.zoneResult) {
        reportError(`no zones: ${mine.result}, ${mine.message}`);
        setTimeout(() => ZoneUtils.updateZoneInfo(loginInfo, done), RETRY_MS);
        return;
      }
      HostEnvironment.callFunc('funcGetMineZoneInfo', mine);
      const { lastZoneId = 0, mineZones = [] } = mine.zoneResult;
      HttpUtils.send('zone/get.do', { startZoneId: 1, endZoneId: lastZoneId }, ({ zoneInfos = [] }) => {
        ZoneUtils.lastZoneId = lastZoneId;
        ZoneUtils.mineZones = mineZones.slice(0, MAX_OWN_ZONES);
        ZoneUtils.zoneList = (zoneInfos as ZoneInfo[]).sort((a, b) => a.zoneId - b.zoneId);
        ZoneUtils.updateAvailableZones();
        done();
      });
    });
  }

  /** A platform's login may be good for one use only. It isn't spent on a page that must be loaded anew. */
  private static sendLogin(address: string, login: object, callback: (answer: any) => void): void {
    void ZoneUtils._versionMatched.then(() => HttpUtils.send(address, login, callback));
  }

  static getServerVersion(callback: (version: string, message?: string) => void): void {
    HttpUtils.send('user/version.do', { version: UserInfo.version }, (answer) => {
      if (answer.splitZone === '1' && !ZoneUtils.splitZone) {
        ZoneUtils.splitZone = true;
        ZoneUtils.updateAvailableZones();
      }
      ZoneUtils.enableCertCheck = answer.enableCertCheck === '1';
      ZoneUtils.weakCertCheckZones = answer.weakCertCheckZones;
      callback(answer.version, answer.message);
    });
  }

  /**
   * With every connection the page asks for the server's version, which stands for its rules, tables and messages.
   * After an update of these it is another one: `funcReloadGame` then loads the newest page
   * (`src/login/environment/pageUpdate.ts`). With other rules than the server's all battles would be refused.
   */
  static checkClientVersion(): void {
    // Who waits since an earlier connection goes on when this one fits.
    if (!ZoneUtils._resolveVersionMatched)
      ZoneUtils._versionMatched = new Promise((go) => {
        ZoneUtils._resolveVersionMatched = go;
      });
    ZoneUtils.getServerVersion((version, message) => {
      if ((version ?? UserInfo.version) === UserInfo.version) {
        ZoneUtils._resolveVersionMatched?.();
        ZoneUtils._resolveVersionMatched = null;
      } else HostEnvironment.callFunc('funcReloadGame', version, ZoneUtils._versionMatched, message);
    });
  }

  static getServerNotice(callback: (notice: any) => void): void {
    HttpUtils.send('notice/get.do', {}, (answer) => {
      ZoneUtils.serverNotice = answer.notice ? JSON.parse(answer.notice) : answer;
      callback(ZoneUtils.serverNotice);
    });
  }

  static getAvailableZoneList(): ZoneInfo[] {
    return ZoneUtils.tmpZoneList ?? [];
  }
  static getMyZoneList(): MyZoneInfo[] {
    return ZoneUtils.mineZones ?? [];
  }
  /** The newest zone that is shown; -1 when there is none. */
  static getLastZoneId(): number {
    for (let id = ZoneUtils.lastZoneId; id > 0; id--) {
      if ((ZoneUtils.getZoneInfo(id)?.zoneStatus ?? -1) >= 0) return id;
    }
    return -1;
  }
  static getZoneInfo(id: number): ZoneInfo | undefined {
    return ZoneUtils.zoneList?.find((zone) => zone.zoneId === id);
  }
  static getMyZoneInfo(id: number): MyZoneInfo | undefined {
    return ZoneUtils.mineZones?.find((zone) => zone.zoneId === id);
  }
  /** So that a long list can be looked through: 1-50, 51-100 … */
  static groupZones(zones: ZoneInfo[]): { label: string; zones: ZoneInfo[] }[] {
    return Array.from({ length: Math.ceil(zones.length / ZONES_PER_GROUP) }, (_, i) => ({
      label: `${i * ZONES_PER_GROUP + 1}-${(i + 1) * ZONES_PER_GROUP}`,
      zones: zones.slice(i * ZONES_PER_GROUP, (i + 1) * ZONES_PER_GROUP).sort((a, b) => a.zoneId - b.zoneId),
    }));
  }
  static safeGetZoneName(id: number): string {
    const zone = ZoneUtils.getZoneInfo(id);
    if (!zone) reportError(`找不到区服信息:${id}`);
    return String(zone?.zoneName ?? id);
  }

  /** Two builds of the main part may be online at once; the player's zone decides. */
  static usesBuildA(): boolean {
    const version = ZoneUtils.getZoneInfo(UserInfo.subZoneId)?.zoneVersion;
    return version === undefined || version === null || version.toLowerCase().includes('a');
  }

  /** Phones of one kind may have zones of their own. */
  private static updateAvailableZones(): void {
    const device = AppEnvironment.getOsName() === 'ios' ? 1 : 0;
    ZoneUtils.tmpZoneList =
      ZoneUtils.zoneList?.filter(
        (zone) => !ZoneUtils.splitZone || zone.zoneType < 0 || zone.zoneType === device,
      ) ?? null;
  }

  // Unused so far: for merged zones, and events that are counted from a zone's first day.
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
