// Figures that stand still, for backgrounds, cards and portraits.

import { FLOATS_PER_BONE, Rig } from '../../src/engine/anim/rig';
import { outlined } from '../art/svg';
import { piecesOf } from './figurePieces';
import { shadowOf, skeletonOf } from './skeleton';
import type { FigureDesign } from './types';

interface PoseOptions {
  clip?: string;
  /** 0 to 1 */
  time?: number;
  shadow?: boolean;
  /** Only these pieces, for portraits. */
  only?: string[];
  /** Width of the ink line. */
  line?: number;
}

/** One moment of a clip, the feet at (0, 0). */
export function drawPose(figure: FigureDesign, options: PoseOptions = {}): string {
  const { clip = 'idle', time = 0.2, shadow = true, only, line = 1.5 } = options;
  const { bones, slots, skins, clips } = skeletonOf(figure, {});
  const rig = new Rig({ bones, slots, skins, clips });
  const poses = new Float64Array(rig.boneCount * FLOATS_PER_BONE);
  rig.pose(clips[clip], time, poses);

  // The last entry that has started by `time` decides, so entries must be in ascending order.
  // Before the first one, the picture from the slot applies. An empty name hides the piece, and
  // `??` keeps it because it is not null.
  const shown = (slot: string): boolean => {
    const rest = slots.find(({ name }) => name === slot)?.picture ?? slot;
    const changed = clips[clip].pictures?.[slot]?.findLast(([from]) => from <= time)?.[1];
    return (changed ?? rest) !== '' && (!only || only.includes(slot));
  };
  const posed = (slot: string, drawing: string): string => {
    // Each bone owns a run of `FLOATS_PER_BONE` numbers: six for the matrix, then the opacity.
    const at = rig.indexOf(slot) * FLOATS_PER_BONE;
    const matrix = [...poses.subarray(at, at + 6)].map((value) => Number(value.toFixed(4)));
    const opacity = poses[at + 6];
    return `<g transform="matrix(${matrix.join(' ')})"${opacity < 1 ? ` opacity="${opacity}"` : ''}>${drawing}</g>`;
  };
  const pieces = piecesOf(figure)
    .filter(({ slot }) => shown(slot))
    .map(({ slot, svg }) => posed(slot, outlined(svg, line)));
  // The shadow comes first, so that it lies below the pieces. `only` doesn't remove it, just
  // `shadow: false` does.
  return (shadow ? posed('shadow', shadowOf(figure)) : '') + pieces.join('');
}
