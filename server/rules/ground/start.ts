// How a player begins, and what every new day, week and month brings, also after days away.

import { THIS_MONTH, TODAY } from '../../../content/world/taskTypes';
import { DateUtil } from '../../../src/framework/base/dateUtil';
import { ShopData } from '../../../src/game/data/activityData';
import { EquipData } from '../../../src/game/data/equipData';
import { numbersOf, rowsOf, settingsOf } from '../../../src/game/data/tables';
import type { Turn } from '../../net/turn';
import type { Player } from '../../player/player';
import { Cell, Global, MATERIAL_CELLS } from './cells';
import { clearCounters, countTask, TaskType } from './counters';
import { countOf, give, parse } from './materials';
import { recoverStamina } from './stamina';

const TEAM_SIZE = 8;
const EQUIP = MATERIAL_CELLS[10];
/** How often goods may be bought anew. */
const EVERY_WEEK = 2;
const EVERY_MONTH = 3;

/** Purchases of goods by shop. */
export interface ShopCell {
  shopId: number;
  shopItemList: number[];
  shopItemBuyInfoMap: Record<string, { shopItemId: number; buyNum: number; buyTime: number }>;
}

/** Run before every request: what time has brought since the last one. */
export function passTime(turn: Turn): void {
  const { player, now } = turn;
  if (player.profile.day === undefined) beginGame(turn);
  const today = DateUtil.getLocalDayStartTime(now);
  const last = player.profile.day ?? 0;
  if (today > last) {
    player.profile.day = today;
    beginDay(turn, last);
  }
  recoverStamina(turn);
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
  clear(player, Cell.FRIEND, 1, 0);
  clear(player, Cell.FRIEND, 2, 0);
  for (const pool of player.ids(Cell.LOTTERY))
    player.set(Cell.LOTTERY, pool, {
      ...player.get(Cell.LOTTERY, pool, {}),
      drawCount: 0,
      freeDrawCount: 0,
    });
  for (const shop of player.ids(Cell.SHOP)) restock(player, shop, newWeek, newMonth);
  const { item, challengeTimes } = settingsOf('constantSetting');
  for (const { materialType, materialId, count } of parse(item, challengeTimes))
    give(turn, `${materialType}:${materialId}:${count - countOf(player, materialType, materialId)}`);
  countTask(turn, TaskType.login);
}

/** Leaves alone what was never used. */
function clear(player: Player, type: number, id: number, value: unknown): void {
  if (player.has(type, id)) player.set(type, id, value);
}

function restock(player: Player, shop: number, newWeek: boolean, newMonth: boolean): void {
  const cell = player.get<ShopCell | null>(Cell.SHOP, shop, null)!;
  const kept = Object.entries(cell.shopItemBuyInfoMap).filter(([id]) => {
    const period = ShopData.getShopItemConfigById(id)?.buyType;
    return (period === EVERY_WEEK && !newWeek) || (period === EVERY_MONTH && !newMonth);
  });
  player.set(Cell.SHOP, shop, { ...cell, shopItemBuyInfoMap: Object.fromEntries(kept) });
}
