// The zones of this server and what it tells the players.

import { DAY_MS, DateUtil } from '../src/base/dateUtil';
import { Clock } from './clock';
import type { Store } from './player/store';

export interface Zone {
  zoneId: number;
  zoneName: string;
  /** Below 0 hidden, 0 maintenance, above 0 open. */
  zoneStatus: number;
  /** Below 0: every device. */
  zoneType: number;
  masterZoneId: number;
  startTime: number;
}

/** Midnight before the first start with this save data; zones and offers count from it. */
let foundedAt = 0;
const zone = (zoneId: number, zoneName: string, zoneStatus: number, age: number) => ({
  zoneId,
  zoneName,
  zoneStatus,
  zoneType: -1,
  masterZoneId: 0,
  /** Days before the first start. */
  age,
});
const ZONES = [
  zone(1, '暖阳林地', 1, 30),
  zone(2, '铃兰溪谷', 1, 20),
  zone(3, '云端灯塔', 0, 10),
  zone(4, '星光海湾', 2, 0),
];
/** For save data that don't tell when they were founded. */
const DEFAULT_FOUNDED_AT = Date.UTC(2026, 9, 1) - 8 * 3_600_000;

export function initZones(store: Store): void {
  const first = store.hasPlayers ? DEFAULT_FOUNDED_AT : DateUtil.getLocalDayStartTime(Clock.now());
  foundedAt = store.shared<number>('zones', 'founded') ?? first;
  store.saveShared('zones', 'founded', foundedAt);
}

/** Ascending by id. */
export const getZones = (): Zone[] =>
  ZONES.map(({ age, ...each }) => ({ ...each, startTime: Clock.clampToNow(foundedAt) - age * DAY_MS }));

export const NOTICE = {
  title: '开服公告',
  notice: `<font color="#8a4b1f" size="26"><b>亲爱的城主：</b></font>

欢迎来到<font color="#d9542b">爪印王国</font>！森林深处的魔物正在逼近你的大屋，快召集伙伴，守住最后的灯火。

<font color="#8a4b1f"><b>【本次更新】</b></font>
1. 主线战役开放，每一关都有三颗星等你点亮。
2. 深渊之塔开放，选卡组队，看看你能爬多高。
3. 每日签到与任务奖励全面提升。

<font color="#8a4b1f"><b>【温馨提示】</b></font>
适度游戏益脑，沉迷游戏伤身。合理安排时间，享受健康生活。`,
};
