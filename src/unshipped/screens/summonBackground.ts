// For a separate background behind the pages for drawing, which use the frame of other features.

import { SummonBinder, SummonMain } from '../../game/ui/Summon';

export function createSummonBackground(): SummonMain | null {
  SummonBinder.bindAll();
  return SummonMain.createInstance();
}
