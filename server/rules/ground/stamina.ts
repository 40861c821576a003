// Stamina comes back with time up to a limit, and is the measure of the player's experience.

import { Items, Stamina } from '../../../src/data/cells';
import { BuyStaminaData } from '../../../src/data/featureData';
import { Item } from '../../../src/data/items';
import { MaterialType } from '../../../src/data/materialType';
import { CardType } from '../../../src/data/products';
import { settingsOf } from '../../../src/data/tables';
import type { Turn } from '../../net/turn';
import { countTask, TaskType } from './counters';
import { addExperience } from './experience';
import { countOf, pay } from './materials';
import { hasCard } from './modules';

const UNITS: Record<number, number> = { 1: 1000, 2: 60_000 };
const HOUR_MS = 3_600_000;

function staminaLimit({ player, now }: Turn): number {
  const more = hasCard(player, CardType.privilege, now)
    ? settingsOf('monthlyCardExtraSetting').monthlyCardPrivilege1
    : 0;
  return BuyStaminaData.basicCfg.staminaToplimit + more;
}

export function recoverStamina(turn: Turn): void {
  const { player, now } = turn;
  const { restoreTime, timeUnit } = BuyStaminaData.basicCfg;
  const period = restoreTime * (UNITS[timeUnit] ?? HOUR_MS);
  const last = player.get(Stamina.recoverTime);
  const points = Math.floor((now - last) / period);
  const count = countOf(player, MaterialType.ITEM, Item.stamina);
  const missing = staminaLimit(turn) - count;
  if (points <= 0 || missing <= 0) return;
  player.set(Items.at(Item.stamina), count + Math.min(points, missing));
  player.set(Stamina.recoverTime, points >= missing ? now : last + points * period);
}

/** Refuses when there is not enough. */
export function spendStamina(turn: Turn, count: number): void {
  const { player, now } = turn;
  if (count <= 0) return;
  const limit = staminaLimit(turn);
  const full = countOf(player, MaterialType.ITEM, Item.stamina) >= limit;
  pay(turn, `${MaterialType.ITEM}:${Item.stamina}:${count}`);
  // Whoever spends from a full pot waits from this moment on.
  if (full && countOf(player, MaterialType.ITEM, Item.stamina) < limit) player.set(Stamina.recoverTime, now);
  countTask(turn, TaskType.spendStamina, count);
  addExperience(turn, count);
}
