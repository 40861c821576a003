// Stamina comes back with time up to a limit, and is the measure of the player's experience.

import { hasCard } from '../../../src/data/bonuses';
import { Stamina } from '../../../src/data/cells';
import { BuyStaminaData } from '../../../src/data/featureData';
import { Item } from '../../../src/data/items';
import { CardType } from '../../../src/data/products';
import { settingsOf } from '../../../src/data/tables';
import type { Deal, Turn } from '../../net/turn';
import { countTask, TaskType } from './counters';
import { addExperience } from './experience';
import { refill, takeFrom } from './pots';

function potOf({ player, now }: Turn) {
  const more = hasCard(player, CardType.privilege, now)
    ? settingsOf('monthlyCardExtraSetting').monthlyCardPrivilege1
    : 0;
  return {
    item: Item.stamina,
    since: Stamina.recoverTime,
    period: BuyStaminaData.restoreMs,
    limit: BuyStaminaData.basicCfg.staminaToplimit + more,
  };
}
export const recoverStamina = (turn: Turn): void => refill(turn, potOf(turn));

/** Refuses when there is not enough. */
export function spendStamina(turn: Deal, count: number): void {
  if (count <= 0) return;
  takeFrom(turn, potOf(turn), count);
  countTask(turn, TaskType.spendStamina, count);
  addExperience(turn, count);
}
