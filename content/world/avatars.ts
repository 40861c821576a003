// All animated drawings, for the avatar build.

import adventure from '../effects/adventure';
import battle from '../effects/battle';
import lobby from '../effects/lobby';
import screen from '../effects/screen';
import type { FrameDesign } from '../effects/types';
import { getDesign } from '../figures/roster';
import { barGuestSetting } from '../tables/guests';

export { picture } from '../art/svg';
export { effectSkeleton, strayMotions } from '../effects/skeleton';
export { CASTLES, HOUSES } from '../figures/houses';
export { drawingsOf, skeletonOf } from '../figures/skeleton';
export { roleFigures } from './figures';

export const guestFigures = barGuestSetting.map(({ ani }) => getDesign(ani));

export const battleEffects = battle.effects;
export const screenEffects = [screen, lobby, adventure].flatMap(({ effects }) => effects);
export const framedEffects: FrameDesign[] = [battle, screen, lobby, adventure].flatMap(
  ({ frames }) => frames,
);
