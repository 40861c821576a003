// All animated drawings, for the avatar build.

import { getDesign } from '../characters/designs';
import adventure from '../effects/adventure';
import battle from '../effects/battle';
import lobby from '../effects/lobby';
import screen from '../effects/screen';
import type { FrameAnimation } from '../effects/types';
import { barGuestSetting } from '../tables/guests';

export { svgImage } from '../art/svg';
export { CASTLES, HOUSES } from '../characters/houses';
export { drawingsOf, skeletonOf } from '../characters/skeleton';
export { effectSkeleton, findUnmatchedChannels } from '../effects/skeleton';
export { roleCharacters } from './characters';

export const guestCharacters = barGuestSetting.map(({ ani }) => getDesign(ani));

export const battleEffects = battle.effects;
export const screenEffects = [screen, lobby, adventure].flatMap(({ effects }) => effects);
export const frameAnimations: FrameAnimation[] = [battle, screen, lobby, adventure].flatMap(
  ({ frames }) => frames,
);
