import type { Picture, SkeletonFile } from '../../src/engine/anim/skeletonFormat';
import { clipOf } from '../characters/skeleton';
import type { EffectDesign } from './types';

/** Returns channels for pieces that the effect doesn't have. */
export const strayMotions = ({ path, pieces, clips }: EffectDesign): string[] =>
  Object.entries(clips).flatMap(([name, { channels, attachments }]) =>
    Object.keys({ ...channels, ...attachments })
      .filter((piece) => piece !== 'all' && !pieces.some(({ slot }) => slot === piece))
      .map((piece) => `clip "${name}" of ${path} moves "${piece}", which is no piece of it`),
  );

export function effectSkeleton(
  { pieces, clips }: EffectDesign,
  pictures: Record<string, Picture>,
): SkeletonFile {
  const names = new Set(['all', ...pieces.map(({ slot }) => slot)]);
  return {
    bones: [
      { name: 'all' },
      ...pieces.map(({ slot, x, y, parent = 'all' }) => ({
        name: slot,
        parent,
        ...(x ? { x } : {}),
        ...(y ? { y } : {}),
      })),
    ],
    slots: pieces.map(({ slot, glow, hidden }) => ({
      name: slot,
      bone: slot,
      ...(glow && { glow }),
      ...(hidden && { picture: '' }),
    })),
    skins: { default: pictures },
    clips: Object.fromEntries(Object.entries(clips).map(([name, motion]) => [name, clipOf(motion, names)])),
  };
}
