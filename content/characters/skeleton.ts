// Converts a character to the skeletal animation format: bones, parts and clips.

import type { Bone, Clip, Key, SkeletonFile, SkinImage } from '../../src/engine/anim/skeletonFormat';
import { addOutline } from '../art/svg';
import { partsOf, REST_POSES } from './characterParts';
import { CLIPS } from './clips';
import type { Clip as CharacterClip, CharacterDesign } from './types';

/** Drawing for the atlas, relative to the part's pivot. */
interface PartDrawing {
  name: string;
  svg: string;
}

/** Height of the hips, the pivot of the torso. Parts on the ground don't move with it. */
const HIPS_Y = -7;
/** True for feet and for the parts of the mount, whose names start with "mount". */
const isGrounded = (slot: string): boolean => slot.startsWith('foot') || slot.startsWith('mount');

/** Shadow on the ground, which is wider for riders. */
export function shadowOf(character: CharacterDesign): string {
  const [radiusX, radiusY] = character.kind === 'cavalry' ? [32, 8] : [21, 6.4];
  return `<ellipse cy="1" rx="${radiusX}" ry="${radiusY}" fill="#1d1030" opacity=".34"/>`;
}

/** Returns the shadow and all parts as drawings with an outline. */
export function drawingsOf(character: CharacterDesign, outlineWidth: number): PartDrawing[] {
  return [
    { name: 'shadow', svg: shadowOf(character) },
    ...partsOf(character).map(({ slot, svg }) => ({ name: slot, svg: addOutline(svg, outlineWidth) })),
  ];
}

/** Creates the skeleton. `images` contains the atlas position of each drawing. */
export function skeletonOf(character: CharacterDesign, images: Record<string, SkinImage>): SkeletonFile {
  const parts = partsOf(character);
  const restPose = REST_POSES[character.kind];
  const bones: Bone[] = [
    { name: 'shadow' },
    { name: 'root' },
    { name: 'torso', parent: 'root', y: HIPS_Y },
    ...parts.map(({ slot, x, y, parent }): Bone => {
      const { x: dx = 0, y: dy = 0, r: rotation } = restPose[slot] ?? {};
      const common = { name: slot, ...(rotation ? { r: rotation } : {}) };
      // Parts with a parent have the same pivot as the parent.
      if (parent) return { ...common, parent, x: dx, y: dy };
      return isGrounded(slot)
        ? { ...common, parent: 'root', x: x + dx, y: y + dy }
        : { ...common, parent: 'torso', x: x + dx, y: y + dy - HIPS_Y };
    }),
  ];
  const boneNames = new Set(bones.map((bone) => bone.name));
  return {
    bones,
    slots: [
      { name: 'shadow', bone: 'shadow', ground: true },
      ...parts.map(({ slot, hidden }) => ({ name: slot, bone: slot, ...(hidden ? { image: '' } : {}) })), // "" hides the slot.
    ],
    skins: { default: images },
    clips: Object.fromEntries(Object.entries(CLIPS).map(([name, clip]) => [name, clipOf(clip, boneNames)])),
  };
}

/** Converts a clip, without the channels of parts that the character doesn't have. */
export function clipOf({ ms, channels, attachments }: CharacterClip, parts: Set<string>): Clip {
  const existingParts = <T>(record: Record<string, T>): [string, T][] =>
    Object.entries(record).filter(([part]) => parts.has(part));
  const imageChanges = existingParts(attachments ?? {});
  return {
    ms,
    channels: Object.fromEntries(existingParts(channels).map(([part, keys]) => [part, keys.map(keyOf)])),
    ...(imageChanges.length > 0 ? { attachments: Object.fromEntries(imageChanges) } : {}),
  };
}

/** Converts a keyframe. The animation format has no uniform scale `s`, only `sx` and `sy`. */
function keyOf([time, { s: scale, ...pose }, ease]: CharacterClip['channels'][string][number]): Key {
  const values = scale === undefined ? pose : { ...pose, sx: scale, sy: scale };
  return ease ? [time, values, ease] : [time, values];
}
