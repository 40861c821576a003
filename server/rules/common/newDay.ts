// What a new day, week or month brings, also after days away, and what becomes of stored times when the clock is set.

import { DAY_MS, DateUtil } from '../../../src/base/dateUtil';
import type { Cell } from '../../../src/base/ids';
import {
  Buffs,
  Claimed,
  daily,
  FirstPay,
  LevelGifts,
  Mails,
  Medal,
  Mine,
  Outposts,
  PaidCards,
  Passes,
  Pools,
  PushGifts,
  Research,
  Shops,
  Sign,
  Soldiers,
  Stamina,
  timed,
  Weekly,
} from '../../../src/data/cells';
import { researchMs } from '../../../src/data/economy';
import { ModuleId } from '../../../src/data/features';
import { PermitsGroup } from '../../../src/data/products';
import { ResearchBranch } from '../../../src/data/research';
import type { DailyTaskSettingRow } from '../../../src/data/rows';
import { rowsOf, settingsOf } from '../../../src/data/tables';
import { THIS_MONTH, TODAY } from '../../../src/data/taskTypes';
import type { Deal, Turn } from '../../net/turn';
import type { Player } from '../../player/player';
import { clearCounters, counterOf, countTask, TaskType } from './counters';
import { removeOldMails, sendUntaken } from './mail';
import { countOf, give, joinRewards, parse } from './materials';
import { isOpen } from './modules';
import { beginGame } from './newPlayer';
import { Offer, offerPack } from './offers';
import { takeMissedRewards } from './paidCards';
import { leaveDay } from './periods';
import { forgetOldCounts } from './purchases';
import { stockShops } from './shops';
import { recoverStamina } from './stamina';

/** Times at which something has begun or was taken: they never lie in the future. */
const SINCE: Cell<number>[] = [
  Stamina.recoverTime,
  Mine.recoverTime,
  Soldiers.refreshTime,
  Sign.lastTime,
  FirstPay.payTime,
];
/**
 * Records that hold times, too, and by field how many ms each may lie in the future. `packageEndTime` is the end of a
 * pushed offer, which lasts a day and keeps the same offer from coming again.
 */
const RECORDS = [Outposts, PaidCards, Shops, PushGifts];
const MOST_AHEAD: Record<string, number> = {
  lastTakeRewardTime: 0,
  buyTime: 0,
  packageEndTime: DAY_MS,
};

/** Run before every request: what time has brought since the last one. True when a new day has begun. */
export function passTime(turn: Deal): boolean {
  const { player, now } = turn;
  if (player.profile.day === undefined) beginGame(turn);
  const today = DateUtil.getLocalDayStartTime(now);
  const { day = 0 } = player.profile;
  const comeBack = leaveDay(turn, today);
  player.profile.day = today;
  if (now < player.lastTurn) turnBack(turn);
  player.lastTurn = now;
  const firstDay = DateUtil.getLocalDayStartTime(player.created);
  if (day > 0 && day < firstDay && firstDay <= today) prolong(player, day, today);
  if (today !== day) beginDay(turn, day);
  comeBack();
  recoverStamina(turn);
  return today !== day;
}

/**
 * Called when the clock may have been ahead, and was set back. Times that it has written down too far in the future
 * become the latest that are possible now: else the player would wait for that date. What the player owns until a date
 * keeps that date.
 */
function turnBack({ player, now }: Turn): void {
  const pull = (cell: Cell<number>, most: number): void => {
    if (player.get(cell) > most) player.set(cell, most);
  };
  for (const cell of SINCE) pull(cell, now);
  pull(Weekly.endTime, DateUtil.getNextWeekZeroTime(now));
  for (const branch of Object.values(ResearchBranch))
    pull(
      Research.finishTime(branch),
      Math.ceil(now + researchMs(player, player.get(Research.running(branch)), now)),
    );
  const { ended = [] } = player.profile;
  player.profile.ended = ended.filter(({ expiredTime }) => expiredTime <= now);
  for (const { type, mId, expiredTime } of ended) {
    const cells = timed[type]!;
    if (expiredTime > now && !player.all(cells).some(([, each]) => each.mId === mId))
      player.set(cells.at(player.freeId(cells)), { mId, expiredTime });
  }
  for (const cells of RECORDS)
    for (const [id, record] of player.all<object | null>(cells)) {
      const text = JSON.stringify(record, (name, value) =>
        name in MOST_AHEAD ? Math.min(value, now + MOST_AHEAD[name]) : value,
      );
      player.set<object | null>(cells.at(id), JSON.parse(text));
    }
}

/**
 * Called when the player's last day lies before the one on which he began: the clock was behind then, and has been set
 * right. What he owned on that day lasts as long from now on as it would have lasted from then.
 */
function prolong(player: Player, from: number, to: number): void {
  for (const cells of [PaidCards, Buffs, LevelGifts, Mails])
    for (const [id, record] of player.all<object | null>(cells)) {
      const text = JSON.stringify(record, (name, value) =>
        /^(endTime|expiredTime|et)$/.test(name) && value > from && value < to ? value + to - from : value,
      );
      player.set<object | null>(cells.at(id), JSON.parse(text));
    }
}

function beginDay(turn: Deal, last: number): void {
  const { player, now } = turn;
  endDay(turn, last);
  const newWeek = last < DateUtil.getCurWeekZeroTime(now);
  const newMonth = last < DateUtil.getCurMonthZeroTime(now);
  clearCounters(player, TODAY);
  if (newMonth) {
    clearCounters(player, THIS_MONTH);
    clear(player, Passes.at(PermitsGroup.Physical));
  }
  for (const cell of daily) clear(player, cell);
  if (player.has(Medal.level)) player.set(Medal.past, player.get(Medal.level));
  for (const [id, pool] of player.all(Pools))
    player.set(Pools.at(id), { ...pool, drawCount: 0, freeDrawCount: 0 });
  stockShops(player, true, newWeek, newMonth);
  removeOldMails(player, now);
  forgetOldCounts(player, now);
  const { item, challengeTimes } = settingsOf('constantSetting');
  for (const { materialType, materialId, count } of parse(item, challengeTimes))
    give(turn, `${materialType}:${materialId}:${count - countOf(player, materialType, materialId)}`);
  countTask(turn, TaskType.login);
  offerPack(turn, Offer.ONWARD);
}

/** What was done or paid for, and not taken in its day, comes by letter. To have come is not enough, as for signing in. */
function endDay(turn: Turn, last: number): void {
  const { player, now } = turn;
  const taken = player.get(Claimed.daily);
  const isReached = ({ id, type, demand }: DailyTaskSettingRow): boolean =>
    type !== TODAY + TaskType.login && counterOf(player, type) >= demand && !taken.includes(id);
  const tasks = isOpen(player, ModuleId.Task) ? rowsOf('dailyTaskSetting').filter(isReached) : [];
  const reward = joinRewards(...tasks.map((task) => task.reward), ...takeMissedRewards(player, last, now));
  sendUntaken(turn, last, '每日奖励', '这是你之前还没有领取的每日奖励。', reward);
}

/** Leaves alone what was never used. */
function clear(player: Player, cell: Cell<unknown>): void {
  if (player.has(cell)) player.set(cell, cell.missing());
}
