// How a player begins, and what every new day, week and month brings, also after days away.

import { DAY_MS, DateUtil } from '../../../src/base/dateUtil';
import type { Cell } from '../../../src/base/ids';
import { TeamMaxHeroNum } from '../../../src/data/careers';
import {
  Buffs,
  daily,
  Equips,
  FirstPay,
  Global,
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
  Slots,
  Soldiers,
  Stamina,
  Teams,
  timed,
  Weekly,
} from '../../../src/data/cells';
import { EquipData, WORN } from '../../../src/data/equipData';
import { all, diamonds, gold, Item, item } from '../../../src/data/items';
import { PermitsGroup } from '../../../src/data/products';
import { numbersOf, rowsOf, settingsOf } from '../../../src/data/tables';
import { THIS_MONTH, TODAY } from '../../../src/data/taskTypes';
import type { Deal, Turn } from '../../net/turn';
import type { Player } from '../../player/player';
import { clearCounters, countTask, TaskType } from './counters';
import { researchMs } from './economy';
import { removeOldMails, sendMail } from './mail';
import { countOf, give, parse } from './materials';
import { Offer, offerPack } from './offers';
import { leaveDay } from './periods';
import { forgetOldCounts } from './purchases';
import { stockShops } from './shops';
import { recoverStamina } from './stamina';
import { updatePower } from './strength';

const WELCOME = '亲爱的城主，森林里的伙伴们等你很久了！这是大家凑出来的见面礼，请收下。\n\n——小屋管家 团子';
const WELCOME_GIFT = all(diamonds(100), item(Item.recruitTicket, 2), gold(2000));

/** Since when something grows or rests, or when it was taken: times that are never ahead. */
const SINCE: Cell<number>[] = [
  Stamina.recoverTime,
  Mine.recoverTime,
  Soldiers.refreshTime,
  Sign.lastTime,
  FirstPay.payTime,
];
/** The same in stored records, by name; and how far ahead the end of an offer may be that keeps the next one away. */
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
  if (day > 0 && day < DateUtil.getLocalDayStartTime(player.created)) prolong(player, day, today);
  if (today !== day) beginDay(turn, day);
  comeBack();
  recoverStamina(turn);
  return today !== day;
}

function beginGame(turn: Deal): void {
  const { player, now } = turn;
  const row = settingsOf('initializeSetting');
  player.set(Stamina.recoverTime, now);
  give(turn, row.initItems);
  const team = numbersOf(row.initTeam);
  player.set(Teams.at(0), {
    ...player.get(Teams.at(0)),
    heroIdList: Array.from({ length: TeamMaxHeroNum }, (_, slot) => team[slot] ?? 0),
  });
  player.set(Global.team, 0);
  for (const { type, initEquip } of rowsOf('equipBasicSetting')) {
    if (!(initEquip > 0) || !EquipData.getStrengthenCfg(type, 1)) continue;
    const gId = player.freeId(Equips);
    player.set(Equips.at(gId), { mId: initEquip, wearState: WORN });
    player.set(Slots.at(type), { equipmentId: gId, equipmentType: type, equipmentLevel: 1 });
  }
  updatePower(player);
  sendMail(player, now, '欢迎来到爪印王国', WELCOME, WELCOME_GIFT);
}

/**
 * What a clock that was ahead has written down counts as now: else the player would wait for that date. What was won up
 * to a date keeps it.
 */
function turnBack({ player, now }: Turn): void {
  const pull = (cell: Cell<number>, most: number): void => {
    if (player.get(cell) > most) player.set(cell, most);
  };
  for (const cell of SINCE) pull(cell, now);
  pull(Weekly.endTime, DateUtil.getNextWeekZeroTime(now));
  for (const branch of [1, 2])
    pull(
      Research.finishTime(branch),
      Math.ceil(now + researchMs(player, player.get(Research.running(branch)))),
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

/** What was won before the player's first day, under a clock of long ago, lasts as long from now on. */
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

/** Leaves alone what was never used. */
function clear(player: Player, cell: Cell<unknown>): void {
  if (player.has(cell)) player.set(cell, cell.missing());
}
