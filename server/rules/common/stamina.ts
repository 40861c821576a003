// Stamina regenerates over time up to a limit. Spending it gives experience.

import { hasPaidCard } from '../../../src/data/bonuses';
import { BuyStaminaData } from '../../../src/data/featureData';
import { Item } from '../../../src/data/items';
import { PaidCardType } from '../../../src/data/products';
import { Stamina } from '../../../src/data/storedValues';
import { settingsOf } from '../../../src/data/tables';
import type { RequestContext, TransactionContext } from '../../net/requestContext';
import { addTaskProgress, TaskType } from './counters';
import { addExperience } from './experience';
import { regenerate, spendRegeneratingItem } from './regeneration';

function getStaminaRegeneration({ player, now }: RequestContext) {
  const extraLimit = hasPaidCard(player, PaidCardType.privilege, now)
    ? settingsOf('monthlyCardExtraSetting').monthlyCardPrivilege1
    : 0;
  return {
    item: Item.stamina,
    storedStartTime: Stamina.recoverTime,
    period: BuyStaminaData.restoreMs,
    limit: BuyStaminaData.basicCfg.staminaToplimit + extraLimit,
  };
}
export const recoverStamina = (context: RequestContext): void =>
  regenerate(context, getStaminaRegeneration(context));

/** Takes stamina. Throws if the player doesn't have enough. */
export function spendStamina(context: TransactionContext, count: number): void {
  if (count <= 0) return;
  spendRegeneratingItem(context, getStaminaRegeneration(context), count);
  addTaskProgress(context, TaskType.spendStamina, count);
  addExperience(context, count);
}
