// Converts a character to the skeletal animation format: bones, pieces and clips.

import type { Bone, Clip, Key, Picture, SkeletonFile } from '../../src/engine/anim/skeletonFormat';
import { addOutline } from '../art/svg';
import { piecesOf, REST_POSES } from './characterPieces';
import { CLIPS } from './clips';
import type { CharacterDesign, Clip as Motion } from './types';

/** Drawing for the atlas, relative to the piece's pivot. */
interface PieceDrawing {
  name: string;
  svg: string;
}

/** Height of the hips, the pivot of the torso. Pieces on the ground don't move with it. */
const HIPS_Y = -7;
/** True for feet and for the pieces of the mount, whose names start with "m". */
const isGrounded = (slot: string): boolean => slot.startsWith('foot') || /^m[A-Z]/.test(slot);

/** Shadow on the ground, which is wider for riders. */
export function shadowOf(character: CharacterDesign): string {
  const [radiusX, radiusY] = character.kind === 'cavalry' ? [32, 8] : [21, 6.4];
  return `<ellipse cy="1" rx="${radiusX}" ry="${radiusY}" fill="#1d1030" opacity=".34"/>`;
}

/** Returns the shadow and all pieces as drawings with an outline. */
export function drawingsOf(character: CharacterDesign, outlineWidth: number): PieceDrawing[] {
  return [
    { name: 'shadow', svg: shadowOf(character) },
    ...piecesOf(character).map(({ slot, svg }) => ({ name: slot, svg: addOutline(svg, outlineWidth) })),
  ];
}

/** Creates the skeleton. `pictures` contains the atlas position of each drawing. */
export function skeletonOf(character: CharacterDesign, pictures: Record<string, Picture>): SkeletonFile {
  const pieces = piecesOf(character);
  const restPose = REST_POSES[character.kind];
  const bones: Bone[] = [
    { name: 'shadow' },
    { name: 'all' },
    { name: 'torso', parent: 'all', y: HIPS_Y },
    ...pieces.map(({ slot, x, y, parent }): Bone => {
      const { x: dx = 0, y: dy = 0, r: rotation } = restPose[slot] ?? {};
      const common = { name: slot, ...(rotation ? { r: rotation } : {}) };
      // Pieces with a parent have the same pivot as the parent.
      if (parent) return { ...common, parent, x: dx, y: dy };
      return isGrounded(slot)
        ? { ...common, parent: 'all', x: x + dx, y: y + dy }
        : { ...common, parent: 'torso', x: x + dx, y: y + dy - HIPS_Y };
    }),
  ];
  const boneNames = new Set(bones.map((bone) => bone.name));
  return {
    bones,
    slots: [
      { name: 'shadow', bone: 'shadow', ground: true },
      ...pieces.map(({ slot, hidden }) => ({ name: slot, bone: slot, ...(hidden ? { picture: '' } : {}) })), // "" hides the slot.
    ],
    skins: { default: pictures },
    clips: Object.fromEntries(
      Object.entries(CLIPS).map(([name, motion]) => [name, clipOf(motion, boneNames)]),
    ),
  };
}

/** Converts a clip, without the channels of pieces that the character doesn't have. */
export function clipOf({ ms, channels, attachments }: Motion, pieces: Set<string>): Clip {
  const existingPieces = <T>(record: Record<string, T>): [string, T][] =>
    Object.entries(record).filter(([piece]) => pieces.has(piece));
  const pictures = existingPieces(attachments ?? {});
  return {
    ms,
    channels: Object.fromEntries(existingPieces(channels).map(([piece, keys]) => [piece, keys.map(keyOf)])),
    ...(pictures.length > 0 ? { pictures: Object.fromEntries(pictures) } : {}),
  };
}

/** Converts a keyframe. The animation format has no uniform scale `s`, only `sx` and `sy`. */
function keyOf([time, { s: scale, ...pose }, ease]: Motion['channels'][string][number]): Key {
  const values = scale === undefined ? pose : { ...pose, sx: scale, sy: scale };
  return ease ? [time, values, ease] : [time, values];
}
