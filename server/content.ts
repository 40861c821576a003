// The zones (game worlds) of this server, and its announcement.

import { DAY_MS, DateUtil, HOUR_MS } from '../src/base/dateUtil';
import type { ZoneInfo } from '../src/protocol/webReplies';
import { Clock } from './clock';
import type { Store } from './player/store';

/** Midnight before the server's first start. The start times of zones are relative to it. */
let launchedAt = 0;
const ZoneStatus = { maintenance: 0, available: 1, busy: 2 } as const;
/** `ageDays` is the number of days between the opening of the zone and the server's first start. */
const ZONES = [
  { zoneId: 1, zoneName: '暖阳林地', zoneStatus: ZoneStatus.available, ageDays: 30 },
  { zoneId: 2, zoneName: '铃兰溪谷', zoneStatus: ZoneStatus.available, ageDays: 20 },
  { zoneId: 3, zoneName: '云端灯塔', zoneStatus: ZoneStatus.maintenance, ageDays: 10 },
  { zoneId: 4, zoneName: '星光海湾', zoneStatus: ZoneStatus.busy, ageDays: 0 },
];
/** Midnight of 1 October 2026 in China, for save data of earlier versions, which don't store the date. */
const DEFAULT_LAUNCH_TIME = Date.UTC(2026, 9, 1) - 8 * HOUR_MS;

export function initZones(store: Store): void {
  const initialLaunchTime = store.hasPlayers
    ? DEFAULT_LAUNCH_TIME
    : DateUtil.getLocalDayStartTime(Clock.now());
  launchedAt = store.getSharedValue<number>('zones', 'launchedAt') ?? initialLaunchTime;
  store.saveSharedValue('zones', 'launchedAt', launchedAt);
}

/** Returns all zones in ascending order of their IDs. */
export const getZones = (): ZoneInfo[] =>
  ZONES.map(({ ageDays, ...zone }) => ({
    ...zone,
    zoneType: -1,
    masterZoneId: 0,
    // Never in the future, even if the clock was ahead at the server's first start.
    startTime: Clock.clampToNow(launchedAt) - ageDays * DAY_MS,
  }));

export const NOTICE = {
  title: '开服公告',
  notice: `<font color="#8a4b1f" size="26"><b>亲爱的城主：</b></font>

欢迎来到<font color="#d9542b">爪印王国</font>！森林深处的魔物正在逼近你的大屋，快召集伙伴，守住最后的灯火。

<font color="#8a4b1f"><b>【本次更新】</b></font>
1. 主线关卡开放，每一关都有三颗星等你点亮。
2. 深渊之塔开放，选卡组队，看看你能爬多高。
3. 每日签到与任务奖励全面提升。

<font color="#8a4b1f"><b>【温馨提示】</b></font>
适度游戏益脑，沉迷游戏伤身。合理安排时间，享受健康生活。`,
};
