// Unused so far: for a hall of recruits that has a picture of its own behind its pages; today it is
// a frame like that of other features.

import { SummonBinder, SummonMain } from '../../ui/Summon';

export function createSummonBack(): SummonMain | null {
  SummonBinder.bindAll();
  return SummonMain.createInstance();
}
