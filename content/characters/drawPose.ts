// Static drawings of characters, for backgrounds, cards and portraits.

import { FLOATS_PER_BONE, Rig } from '../../src/engine/anim/rig';
import { addOutline } from '../art/svg';
import { partsOf } from './characterParts';
import { shadowOf, skeletonOf } from './skeleton';
import type { CharacterDesign } from './types';

interface PoseOptions {
  clip?: string;
  /** Position in the clip, from 0 to 1. */
  time?: number;
  hasShadow?: boolean;
  /** Limits the drawing to these parts. */
  visibleParts?: string[];
  /** Outline width. */
  line?: number;
}

/** Draws a single frame of a clip, with the feet at (0, 0). */
export function drawPose(character: CharacterDesign, options: PoseOptions = {}): string {
  const { clip = 'idle', time = 0.2, hasShadow = true, visibleParts, line = 1.5 } = options;
  const { bones, slots, skins, clips } = skeletonOf(character, {});
  const skeleton = new Rig({ bones, slots, skins, clips });
  const poses = new Float64Array(skeleton.boneCount * FLOATS_PER_BONE);
  skeleton.pose(clips[clip], time, poses);

  const isVisible = (slot: string): boolean => {
    if (visibleParts && !visibleParts.includes(slot)) return false;
    // "" hides the slot, at rest or from a time of the clip on.
    const imageAtRest = slots.find(({ name }) => name === slot)?.image;
    const [, imageInClip] = clips[clip].attachments?.[slot]?.findLast(([start]) => start <= time) ?? [];
    return (imageInClip ?? imageAtRest) !== '';
  };
  const drawPart = (slot: string, drawing: string): string => {
    const offset = skeleton.indexOf(slot) * FLOATS_PER_BONE;
    const matrix = [...poses.subarray(offset, offset + 6)].map((value) => Number(value.toFixed(4)));
    const opacity = poses[offset + 6];
    return `<g transform="matrix(${matrix.join(' ')})"${opacity < 1 ? ` opacity="${opacity}"` : ''}>${drawing}</g>`;
  };
  const parts = partsOf(character)
    .filter(({ slot }) => isVisible(slot))
    .map(({ slot, svg }) => drawPart(slot, addOutline(svg, line)));
  return (hasShadow ? drawPart('shadow', shadowOf(character)) : '') + parts.join('');
}
