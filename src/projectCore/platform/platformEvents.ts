import { DAY_MS, DateUtil } from '../../base/dateUtil';
import { NetManager } from '../../framework/net/netManager';
import { LocalStorage } from '../../framework/utils/localStorage';
import { UserInfo } from '../../protocol/records/userInfo';
import { AppEnvironment, HostEnvironment } from '../starter/environment';

const REPORT_PATH = 'client/douyin/actionReport.do';
/** Stored for events that were sent. With another value, all of them would be sent again. */
const SENT_VALUE = 'over';
/** Days after the first week on which return visits are reported. In the first week, all are. */
const LATER_REPORT_DAYS = [14, 28, 30];

function postOnce(name: string, properties?: object): void {
  if (AppEnvironment.platformType !== 'douyinwx') return;
  const key = `${name}_${UserInfo.userUID}`;
  if (LocalStorage.getLocalString(key) === SENT_VALUE) return;
  PlatformEventUtills.postEvent({
    event_type: name,
    context: { ad: { callback: HostEnvironment.getVar('clickid') } },
    ...(properties ? { properties } : {}),
    timestamp: DateUtil.getServerTimeInMs(),
  });
  // Stored even if the request fails, because a lost event is better than one that is counted twice.
  LocalStorage.setLocalString(key, SENT_VALUE);
}

/** Reports milestones of players who came through an ad, each once. */
export const PlatformEventUtills = {
  postDouyinEventActive(): void {
    postOnce('active');
  },
  postDouyinEventActiveRegister(): void {
    postOnce('active_register');
  },
  /** Reports a return visit. The day of registration is day 1. */
  postDouyinEventRetention(): void {
    const start = DateUtil.getLocalDayStartTime(UserInfo.createTime);
    const day = Math.round((DateUtil.getLocalDayStartTime() - start) / DAY_MS) + 1;
    const isInFirstWeek = day >= 1 && day <= 7;
    if (!isInFirstWeek && !LATER_REPORT_DAYS.includes(day)) return;
    postOnce(day === 2 ? 'next_day_open' : `retention_${day}d`);
  },
  postDouyinEventPay(price: number): void {
    postOnce('active_pay', { product_price: price });
  },
  /** Reports the first victory in an early level, as the ad platform's event `game_addiction`. */
  postDouyinEventImportance(): void {
    postOnce('game_addiction');
  },
  /** Sends an event through the socket if it is open, else by HTTP. */
  postEvent(event: object): void {
    const net = NetManager.instance;
    try {
      if (net.connected) net.sendHttpLoginMsg(REPORT_PATH, event, (_ok, response) => console.log(response));
      else net.sendHttpRequestJSON(REPORT_PATH, event);
    } catch (error) {
      console.error(error);
    }
  },
};
