// A figure as data for the skeleton player: bones, pieces and the clips that it can play.

import type { Bone, Clip, Key, Picture, SkeletonFile } from '../../src/engine/anim/skeletonFormat';
import { outlined } from '../art/svg';
import { CLIPS } from './clips';
import { piecesOf, REST } from './puppet';
import type { FigureDesign } from './types';

/** A drawing for the atlas, around the point on which the piece turns. */
export interface PieceDrawing {
  name: string;
  svg: string;
}

/** The hips: what stands on the ground does not follow them. */
const HIPS = -7;
const stands = (slot: string): boolean => slot.startsWith('foot') || /^m[A-Z]/.test(slot);

export function drawingsOf(figure: FigureDesign, line: number): PieceDrawing[] {
  const [rx, ry] = figure.kind === 'cavalry' ? [32, 8] : [21, 6.4];
  const shadow = `<ellipse cy="1" rx="${rx}" ry="${ry}" fill="#1d1030" opacity=".34"/>`;
  return [
    { name: 'shadow', svg: shadow },
    ...piecesOf(figure).map(({ slot, svg }) => ({ name: slot, svg: outlined(svg, line) })),
  ];
}

/** `pictures` says where the drawings lie in the atlas. */
export function skeletonOf(figure: FigureDesign, pictures: Record<string, Picture>): SkeletonFile {
  const pieces = piecesOf(figure);
  const rest = REST[figure.kind];
  const bones: Bone[] = [
    { name: 'shadow' },
    { name: 'all' },
    { name: 'torso', parent: 'all', y: HIPS },
    ...pieces.map(({ slot, x, y, parent }): Bone => {
      const { x: dx = 0, y: dy = 0, r } = rest[slot] ?? {};
      const own = { name: slot, ...(r ? { r } : {}) };
      // What hangs on another piece turns on the same point.
      if (parent) return { ...own, parent, x: dx, y: dy };
      return stands(slot)
        ? { ...own, parent: 'all', x: x + dx, y: y + dy }
        : { ...own, parent: 'torso', x: x + dx, y: y + dy - HIPS };
    }),
  ];
  const names = new Set(bones.map((bone) => bone.name));
  const clips = Object.entries(CLIPS).map(([name, { ms, channels }]): [string, Clip] => {
    const own = Object.entries(channels).filter(([bone]) => names.has(bone));
    return [name, { ms, channels: Object.fromEntries(own.map(([bone, keys]) => [bone, keys.map(keyOf)])) }];
  });
  return {
    bones,
    slots: [
      { name: 'shadow', bone: 'shadow', ground: true },
      ...pieces.map(({ slot }) => ({ name: slot, bone: slot })),
    ],
    skins: { default: pictures },
    clips: Object.fromEntries(clips),
  };
}

function keyOf([time, { s, ...pose }]: (typeof CLIPS)[string]['channels'][string][number]): Key {
  return [time, s === undefined ? pose : { ...pose, sx: s, sy: s }];
}
