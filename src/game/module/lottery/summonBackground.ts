// All below is unused so far, meant for a separate background behind the pages for drawing, which use the frame of
// other features.

import { SummonBinder, SummonMain } from '../../ui/Summon';

export function createSummonBackground(): SummonMain | null {
  SummonBinder.bindAll();
  return SummonMain.createInstance();
}
