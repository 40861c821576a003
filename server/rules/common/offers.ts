// Packs that are offered for a day, for example after a defeat.

import { DAY_MS } from '../../../src/base/dateUtil';
import { FeatureId } from '../../../src/data/features';
import { PopupOffers } from '../../../src/data/storedValues';
import type { RequestContext } from '../../net/requestContext';
import { isFeatureUnlocked } from './modules';

export const OfferTrigger = { DEFEAT: 1, NEW_DAY: 2 } as const;
const COOLDOWN_DAYS = 3;

/** Offers a pack, unless it was already offered within `COOLDOWN_DAYS`. */
export function offerPack({ player, now }: RequestContext, packageId: number): void {
  if (!isFeatureUnlocked(player, FeatureId.PushGift)) return;
  const lastOffer = player.get(PopupOffers.byId(packageId));
  // The cooldown includes the day of the offer itself.
  if (lastOffer && now < lastOffer.packageEndTime + (COOLDOWN_DAYS - 1) * DAY_MS) return;
  player.set(PopupOffers.byId(packageId), { packageId, packageEndTime: now + DAY_MS });
}
