// How a player begins, and what every new day, week and month brings, also after days away.

import { all, diamonds, gold, Item, item } from '../../../content/world/items';
import { THIS_MONTH, TODAY } from '../../../content/world/taskTypes';
import { DateUtil } from '../../../src/base/dateUtil';
import { EquipData } from '../../../src/game/data/equipData';
import { numbersOf, rowsOf, settingsOf } from '../../../src/game/data/tables';
import type { Turn } from '../../net/turn';
import type { Player } from '../../player/player';
import { Cell, Global, MATERIAL_CELLS } from './cells';
import { clearCounters, countTask, TaskType } from './counters';
import { removeOldMails, sendMail } from './mail';
import { countOf, give, parse } from './materials';
import { Offer, offerPack } from './offers';
import { stockShops } from './shops';
import { recoverStamina } from './stamina';
import { updatePower } from './strength';

const WELCOME = '亲爱的城主，森林里的伙伴们等你很久了！这是大家凑出来的见面礼，请收下。\n\n——小屋管家 团子';
const WELCOME_GIFT = all(diamonds(100), item(Item.recruitTicket, 2), gold(2000));
const TEAM_SIZE = 8;
const EQUIP = MATERIAL_CELLS[10];

/** Run before every request: what time has brought since the last one. True when a new day has begun. */
export function passTime(turn: Turn): boolean {
  const { player, now } = turn;
  if (player.profile.day === undefined) beginGame(turn);
  const today = DateUtil.getLocalDayStartTime(now);
  const last = player.profile.day ?? 0;
  const isNewDay = today > last;
  if (isNewDay) {
    player.profile.day = today;
    beginDay(turn, last);
  }
  recoverStamina(turn);
  return isNewDay;
}

function beginGame(turn: Turn): void {
  const { player, now } = turn;
  const row = settingsOf('initializeSetting');
  player.set(Cell.STAMINA, 2, now);
  give(turn, row.initItems);
  const team = numbersOf(row.initTeam);
  player.set(Cell.TEAM, 0, {
    formationId: 0,
    formationName: '',
    heroIdList: Array.from({ length: TEAM_SIZE }, (_, slot) => team[slot] ?? 0),
    skillList: [],
    battleForce: 0,
  });
  player.set(Cell.GLOBAL, Global.TEAM, 0);
  for (const { type, initEquip } of rowsOf('equipBasicSetting')) {
    if (!(initEquip > 0) || !EquipData.getStrengthenCfg(type, 1)) continue;
    const gId = player.freeId(EQUIP);
    player.set(EQUIP, gId, { mId: initEquip, wearState: 1 });
    player.set(Cell.SLOT, type, { equipmentId: gId, equipmentType: type, equipmentLevel: 1 });
  }
  updatePower(player);
  sendMail(player, now, '欢迎来到爪印王国', WELCOME, WELCOME_GIFT);
}

function beginDay(turn: Turn, last: number): void {
  const { player, now } = turn;
  const newWeek = last < DateUtil.getCurWeekZeroTime(now);
  const newMonth = last < DateUtil.getCurMonthZeroTime(now);
  clearCounters(player, TODAY);
  if (newMonth) {
    clearCounters(player, THIS_MONTH);
    clear(player, Cell.PASS, 1, {});
  }
  clear(player, Cell.GLOBAL, Global.SHARES, 0);
  clear(player, Cell.STAMINA, 3, 0);
  clear(player, Cell.STAMINA, 4, 0);
  clear(player, Cell.MINE, 4, [0, 0, 0]);
  clear(player, Cell.RESEARCH, 3, 0);
  clear(player, Cell.CLAIMED_TASK, 1, []);
  clear(player, Cell.LEVEL, 2, 0);
  clear(player, Cell.LEVEL, 6, 0);
  clear(player, Cell.MEDAL, 2, []);
  if (player.has(Cell.MEDAL, 1)) player.set(Cell.MEDAL, 4, player.get(Cell.MEDAL, 1, 0));
  clear(player, Cell.FRIEND, 1, 0);
  clear(player, Cell.FRIEND, 2, 0);
  for (const pool of player.ids(Cell.LOTTERY))
    player.set(Cell.LOTTERY, pool, {
      ...player.get(Cell.LOTTERY, pool, {}),
      drawCount: 0,
      freeDrawCount: 0,
    });
  stockShops(player, true, newWeek, newMonth);
  removeOldMails(player, now);
  const { item, challengeTimes } = settingsOf('constantSetting');
  for (const { materialType, materialId, count } of parse(item, challengeTimes))
    give(turn, `${materialType}:${materialId}:${count - countOf(player, materialType, materialId)}`);
  countTask(turn, TaskType.login);
  offerPack(turn, Offer.ONWARD);
}

/** Leaves alone what was never used. */
function clear(player: Player, type: number, id: number, value: unknown): void {
  if (player.has(type, id)) player.set(type, id, value);
}
