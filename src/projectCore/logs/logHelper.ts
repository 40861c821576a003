import { UserInfo } from '../../protocol/records/userInfo';
import { AppEnvironment } from '../starter/environment';
import { postLog } from './loggers';

const BEHAVIOUR = 2;

export const WebLogger = {
  logBehavior(action: string, data: object): void {
    WebLogger.sendLog(BEHAVIOUR, action, data);
  },
  sendLog(logType: number, action: string, data: object): void {
    const { userUID, userId, channel = '' } = UserInfo;
    postLog('client/log/behavior.do', { logType, action, userUID, userId, data, channel });
  },
};

let account = '';

/** Steps of the start and what players do, for statistics. */
export const LogHelper = {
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

  // Unused so far: for counting what players do in activities.
  logAct(actId: number, param?: unknown): void {
    LogHelper.logEvent('act_log', 1, param === undefined ? { actId } : { actId, param });
  },
};

// Unused so far: for lines in the browser's console that can be switched off.
export const LogUtil = {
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
