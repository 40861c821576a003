import type { SkeletonFile, SkinImage, Slot } from '../../src/engine/anim/skeletonFormat';
import { clipOf } from '../characters/skeleton';
import type { EffectDefinition } from './types';

/** Returns channels for parts that the effect doesn't have. */
export const findUnmatchedChannels = ({ path, parts, clips }: EffectDefinition): string[] =>
  Object.entries(clips).flatMap(([name, { channels, attachments }]) =>
    Object.keys({ ...channels, ...attachments })
      .filter((part) => part !== 'root' && !parts.some(({ slot }) => slot === part))
      .map((part) => `clip "${name}" of ${path} animates "${part}", which it doesn't contain`),
  );

export function effectSkeleton(
  { parts, clips }: EffectDefinition,
  images: Record<string, SkinImage>,
): SkeletonFile {
  const names = new Set(['root', ...parts.map(({ slot }) => slot)]);
  return {
    bones: [
      { name: 'root' },
      ...parts.map(({ slot, x, y, parent = 'root' }) => ({
        name: slot,
        parent,
        ...(x ? { x } : {}),
        ...(y ? { y } : {}),
      })),
    ],
    slots: parts.map(
      ({ slot, additive, hidden }): Slot => ({
        name: slot,
        bone: slot,
        additive,
        ...(hidden && { image: '' }),
      }),
    ),
    skins: { default: images },
    clips: Object.fromEntries(Object.entries(clips).map(([name, clip]) => [name, clipOf(clip, names)])),
  };
}
