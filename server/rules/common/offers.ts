// Packs that are offered for a day: consolation for the beaten, more fuel for those who play on.

import { DAY_MS } from '../../../src/base/dateUtil';
import { PushGifts } from '../../../src/data/cells';
import { ModuleId } from '../../../src/data/features';
import type { Turn } from '../../net/turn';
import { isOpen } from './modules';

export const Offer = { BEATEN: 1, ONWARD: 2 } as const;
const PAUSE_DAYS = 3;

/** Nobody is offered the same again for some days. */
export function offerPack({ player, now }: Turn, packageId: number): void {
  const { packageEndTime } = player.get(PushGifts.at(packageId)) ?? { packageEndTime: 0 };
  if (!isOpen(player, ModuleId.PushGift) || now < packageEndTime + (PAUSE_DAYS - 1) * DAY_MS) return;
  player.set(PushGifts.at(packageId), { packageId, packageEndTime: now + DAY_MS });
}
