import { UserInfo } from '../../protocol/records/userInfo';
import { AppEnvironment } from '../starter/environment';
import { postLog } from './loggers';

const BEHAVIOR_LOG = 2;

/** Sends log entries with the player's IDs to the server. */
export const WebLogger = {
  logBehavior(action: string, data: object): void {
    WebLogger.sendLog(BEHAVIOR_LOG, action, data);
  },
  sendLog(logType: number, action: string, data: object): void {
    const { userUID, userId, channel = '' } = UserInfo;
    postLog('client/log/behavior.do', { logType, action, userUID, userId, data, channel });
  },
};

/** Platform account of this visit. Stays the same until the page closes, so that all events belong together. */
let account = '';

/** Reports startup steps and player actions for statistics. */
export const LogHelper = {
  /** Identifies this visit of the page. Ten random digits, unless the host page provides an ID. */
  uuid: String((globalThis as { logUUID?: unknown }).logUUID ?? String(Math.random()).slice(2, 12)),

  logEvent(action: string, value: unknown, parameter: unknown): void {
    account ||= UserInfo.platformId;
    WebLogger.logBehavior(action, {
      value,
      parameter,
      subZoneId: UserInfo.subZoneId,
      platform: AppEnvironment.platformType,
      uuid: LogHelper.uuid,
      account,
      os: AppEnvironment.getOsName(),
      ...(UserInfo.isFirstLogin === true ? { isFirstLogin: true } : {}),
    });
  },
  logBoot(step: string): void {
    if (step) LogHelper.logEvent('boot_cmd', 1, { [step]: 1 });
  },

  // All below is unused so far, meant for statistics of activities.
  logAct(actId: number, param?: unknown): void {
    LogHelper.logEvent('act_log', 1, param === undefined ? { actId } : { actId, param });
  },
};

// All below is unused so far, meant for console output that can be switched off.
/** Writes to the browser console. */
export const LogUtil = {
  /** Enables `d`. */
  open: false,
  d(text: string, _ignored?: unknown, show = true): void {
    if (LogUtil.open && show) console.log(text);
  },
  w(text: string, _ignored?: unknown): void {
    console.warn(text);
  },
  e(text: string, _ignored?: unknown): void {
    console.error(text);
  },
};
