// Stamina and picks come back one by one as time passes, up to a limit: such a store is called a pot.

import type { Cell } from '../../../src/base/ids';
import { Items } from '../../../src/data/cells';
import { MaterialType } from '../../../src/data/materialType';
import type { RequestContext, TransactionContext } from '../../net/requestContext';
import { pay } from './materials';

interface RegeneratingItem {
  item: number;
  /** The moment from which on the next one is waited for. */
  since: Cell<number>;
  /** ms until one has come back. */
  period: number;
  limit: number;
}

export function regenerate(
  { player, now }: RequestContext,
  { item, since, period, limit }: RegeneratingItem,
): void {
  const last = player.get(since);
  const grown = Math.floor((now - last) / period);
  const count = player.get(Items.at(item));
  const missing = limit - count;
  if (grown <= 0 || missing <= 0) return;
  player.set(Items.at(item), count + Math.min(grown, missing));
  player.set(since, grown >= missing ? now : Math.round(last + grown * period));
}

/** Takes so many out, or refuses when there are fewer. */
export function spendRegeneratingItem(
  context: TransactionContext,
  { item, since, limit }: RegeneratingItem,
  count: number,
): void {
  const { player, now } = context;
  const wasFull = player.get(Items.at(item)) >= limit;
  pay(context, `${MaterialType.ITEM}:${item}:${count}`);
  // Whoever takes from a full pot waits from this moment on.
  if (wasFull && player.get(Items.at(item)) < limit) player.set(since, now);
}
