// Items that regenerate over time up to a limit, such as stamina and pickaxes.

import type { StoredValue } from '../../../src/base/ids';
import { MaterialType } from '../../../src/data/materialType';
import { Items } from '../../../src/data/storedValues';
import type { RequestContext, TransactionContext } from '../../net/requestContext';
import { pay } from './materials';

interface RegeneratingItem {
  item: number;
  /** Start of the current regeneration period. */
  storedStartTime: StoredValue<number>;
  /** Time in ms until one item is restored. */
  period: number;
  limit: number;
}

/** Adds the items that were restored since the last call, up to the limit. */
export function regenerate(
  { player, now }: RequestContext,
  { item, storedStartTime, period, limit }: RegeneratingItem,
): void {
  const startTime = player.get(storedStartTime);
  const regenerated = Math.floor((now - startTime) / period);
  const count = player.get(Items.byId(item));
  const missingCount = limit - count;
  // The start time stays while nothing is missing, so a higher limit is filled immediately.
  if (regenerated <= 0 || missingCount <= 0) return;
  player.set(Items.byId(item), count + Math.min(regenerated, missingCount));
  player.set(
    storedStartTime,
    regenerated >= missingCount ? now : Math.round(startTime + regenerated * period),
  );
}

/** Takes items. Throws if the player doesn't have enough. */
export function spendRegeneratingItem(
  context: TransactionContext,
  { item, storedStartTime, limit }: RegeneratingItem,
  count: number,
): void {
  const { player, now } = context;
  const wasFull = player.get(Items.byId(item)) >= limit;
  pay(context, `${MaterialType.ITEM}:${item}:${count}`);
  // Regeneration starts when the count drops below the limit.
  if (wasFull && player.get(Items.byId(item)) < limit) player.set(storedStartTime, now);
}
