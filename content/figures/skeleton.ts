// A figure as data for the skeleton player: bones, pieces and the clips that it can play.

import type { Bone, Clip, Key, Picture, SkeletonFile } from '../../src/engine/anim/skeletonFormat';
import { outlined } from '../art/svg';
import { CLIPS } from './clips';
import { piecesOf, REST_POSES } from './figurePieces';
import type { FigureDesign, Clip as Motion } from './types';

/** A drawing for the atlas, around the point on which the piece turns. */
interface PieceDrawing {
  name: string;
  svg: string;
}

/** Height of the hips, on which the torso turns. What stands on the ground doesn't follow it. */
const HIPS = -7;
const isGrounded = (slot: string): boolean => slot.startsWith('foot') || /^m[A-Z]/.test(slot);

export function shadowOf(figure: FigureDesign): string {
  const [rx, ry] = figure.kind === 'cavalry' ? [32, 8] : [21, 6.4];
  return `<ellipse cy="1" rx="${rx}" ry="${ry}" fill="#1d1030" opacity=".34"/>`;
}

export function drawingsOf(figure: FigureDesign, line: number): PieceDrawing[] {
  return [
    { name: 'shadow', svg: shadowOf(figure) },
    ...piecesOf(figure).map(({ slot, svg }) => ({ name: slot, svg: outlined(svg, line) })),
  ];
}

/** `pictures` says where the drawings lie in the atlas. */
export function skeletonOf(figure: FigureDesign, pictures: Record<string, Picture>): SkeletonFile {
  const pieces = piecesOf(figure);
  const rest = REST_POSES[figure.kind];
  const bones: Bone[] = [
    { name: 'shadow' },
    { name: 'all' },
    { name: 'torso', parent: 'all', y: HIPS },
    ...pieces.map(({ slot, x, y, parent }): Bone => {
      const { x: dx = 0, y: dy = 0, r } = rest[slot] ?? {};
      const own = { name: slot, ...(r ? { r } : {}) };
      // What hangs on another piece turns on the same point.
      if (parent) return { ...own, parent, x: dx, y: dy };
      return isGrounded(slot)
        ? { ...own, parent: 'all', x: x + dx, y: y + dy }
        : { ...own, parent: 'torso', x: x + dx, y: y + dy - HIPS };
    }),
  ];
  const names = new Set(bones.map((bone) => bone.name));
  return {
    bones,
    slots: [
      { name: 'shadow', bone: 'shadow', ground: true },
      ...pieces.map(({ slot, hidden }) => ({ name: slot, bone: slot, ...(hidden ? { picture: '' } : {}) })),
    ],
    skins: { default: pictures },
    clips: Object.fromEntries(Object.entries(CLIPS).map(([name, motion]) => [name, clipOf(motion, names)])),
  };
}

/** The part of a clip that this figure's pieces can play. */
export function clipOf({ ms, channels, shows }: Motion, pieces: Set<string>): Clip {
  const own = <T>(record: Record<string, T>): [string, T][] =>
    Object.entries(record).filter(([piece]) => pieces.has(piece));
  const pictures = own(shows ?? {});
  return {
    ms,
    channels: Object.fromEntries(own(channels).map(([piece, keys]) => [piece, keys.map(keyOf)])),
    ...(pictures.length > 0 ? { pictures: Object.fromEntries(pictures) } : {}),
  };
}

function keyOf([time, { s, ...pose }, ease]: Motion['channels'][string][number]): Key {
  const change = s === undefined ? pose : { ...pose, sx: s, sy: s };
  return ease ? [time, change, ease] : [time, change];
}
