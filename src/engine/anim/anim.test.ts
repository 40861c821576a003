import { Texture } from 'pixi.js';
import { describe, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../base/report';
import { ClipNode } from '../display/clipNode';
import { type AtlasPage, readAtlasText, writeAtlasText } from './atlasText';
import { type FrameClip, FrameClipNode, frameClipDuration } from './frameClipNode';
import { Skeleton } from './skeleton';
import { SkeletonAnimator } from './skeletonAnimator';
import type { SkeletonFile } from './skeletonFormat';

/** An arm on a body: the body stands at (10, 0), the arm hangs 5 to its right. */
const FILE: SkeletonFile = {
  bones: [
    { name: 'body', x: 10 },
    { name: 'arm', parent: 'body', x: 5 },
  ],
  slots: [
    { name: 'body', bone: 'body' },
    { name: 'arm', bone: 'arm' },
  ],
  skins: {
    default: {
      body: { region: 'body', box: [0, 0, 2, 2] },
      arm: { region: 'arm', box: [0, 0, 4, 2] },
    },
  },
  clips: {
    turn: { ms: 500, channels: { body: [[1, { r: 90, sx: 2, a: 0 }]], arm: [[0.5, { y: 6 }]] } },
    rest: { ms: 300, channels: { elsewhere: [[0, { x: 9 }]] } },
  },
};
const skeleton = (): Skeleton => new Skeleton('test', FILE, () => Texture.WHITE);

/** Upper left corners of body and arm. */
function corners(animator: SkeletonAnimator): number[] {
  const { positions } = animator.node.view.parts[0];
  return [0, 1, 8, 9].map((i) => Math.round(positions[i] * 100) / 100 + 0);
}

describe('figures', () => {
  it('bones carry each other, keys add to the rest pose and ease in and out', () => {
    const animator = new SkeletonAnimator().setSkeleton(skeleton()).resetAnim('turn');
    expect(corners(animator)).toEqual([10, 0, 15, 0]);
    // At the end the arm hangs twice as far from the body, below it.
    expect(corners(animator.gotoAndStop(500))).toEqual([10, 0, 10, 10]);
    expect(animator.node.view.parts[0].alpha).toBeCloseTo(0);
    // Halfway in time is halfway in motion, a quarter is less.
    const [quarter, half] = [125, 250].map((time) => animator.gotoAndStop(time).node.view.parts[0].alpha);
    expect(half).toBeCloseTo(0.5, 1);
    expect(quarter).toBeGreaterThan(0.8);
    expect(corners(animator.resetAnim('rest'))).toEqual([10, 0, 15, 0]);
  });

  it('a hidden slot has no area', () => {
    const animator = new SkeletonAnimator().setSkeleton(skeleton()).resetAnim('rest');
    animator.setSlotVisible('arm', false);
    expect(corners(animator)).toEqual([10, 0, 0, 0]);
    animator.setSlotVisible('arm', true);
    expect(corners(animator)).toEqual([10, 0, 15, 0]);
  });

  it('a clip takes over from the pose before it', () => {
    const animator = new SkeletonAnimator().setSkeleton(skeleton()).resetAnim('turn').gotoAndStop(500);
    animator.fadeTo('rest', 100);
    expect(corners(animator)).toEqual([10, 0, 10, 10]);
    expect(corners(animator.tick(50))).toEqual([10, 0, 12.5, 5]);
    expect(corners(animator.tick(50))).toEqual([10, 0, 15, 0]);
  });
});

describe('time', () => {
  it.each<[string, boolean, number, number[], number, number]>([
    ['once: stops on its last moment', false, 1, [200, 200, 200, 200], 499, 1],
    ['once backwards', false, -1, [200, 200, 200], -499, 1],
    ['again and again', true, 1, [450, 100], 50, 0],
    ['at double speed', false, 2, [100], 200, 0],
  ])('%s', (_title, loop, speed, ticks, time, ends) => {
    const end = vi.fn();
    const animator = new SkeletonAnimator().setSkeleton(skeleton()).resetAnim('turn').play(loop, 0, speed);
    animator.setPlayCallback(end);
    for (const dt of ticks) animator.tick(dt);
    expect([animator.time, end.mock.calls.length]).toEqual([time, ends]);
  });

  it('what was asked for before the files came starts with them', () => {
    const animator = new SkeletonAnimator().resetAnim('turn').play(false);
    animator.tick(400);
    animator.setSkeleton(skeleton());
    expect([animator.time, animator.totalTime]).toEqual([0, 500]);
  });

  it.each<[string, Skeleton | null, number]>([
    ['an unknown clip', skeleton(), 1],
    ['a figure without files', null, 0],
  ])('%s still reports its end', (_title, found, lines) => {
    const errors = vi.fn();
    setErrorSink(errors);
    const end = vi.fn();
    for (let i = 0; i < 2; i++) {
      const animator = new SkeletonAnimator().setSkeleton(found).resetAnim('fly').play(false);
      animator.setPlayCallback(end).tick(16);
    }
    setErrorSink(null);
    expect([end.mock.calls.length, errors.mock.calls.length]).toEqual([2, lines]);
  });
});

it('a clip whose pictures come late plays then; one without any ends', () => {
  const end = vi.fn();
  const clip = new ClipNode();
  clip.play(1, 0, end);
  clip.tick(500);
  clip.setFrames([{ texture: Texture.WHITE }, { texture: Texture.WHITE }], 10);
  clip.tick(150);
  expect([clip.frame, end.mock.calls.length]).toEqual([1, 0]);
  clip.tick(50);
  expect(end).toHaveBeenCalledTimes(1);
  clip.setFrames([], 10);
  clip.play(1, 0, end);
  clip.tick(16);
  expect(end).toHaveBeenCalledTimes(2);
});

describe('frame clips', () => {
  const clip = (count: number, frameRate?: number): FrameClip => ({
    frames: Array.from({ length: count }, (_, i) => ({ texture: null, tx: i + 1 })),
    frameRate,
  });

  it.each([
    [6, 12, 75, 0],
    [6, 12, 76, 1],
    [6, 0, 159, 2],
    [6, 12, 499, 5],
    [6, 12, 500, 0],
    [6, 12, -1, 5],
    [0, 12, 10, -1],
  ])('%i frames at %i a second show at %i ms frame %i', (count, rate, time, frame) => {
    const node = new FrameClipNode();
    node.clip = clip(count, rate);
    node.show(time);
    expect(node.view.children[0].x).toBe(frame + 1);
  });

  it('last as long as their frames', () => expect(frameClipDuration(clip(7, 30))).toBe(233));
});

it('an atlas text names each picture between two line breaks', () => {
  const pages: AtlasPage[] = [
    { file: 'a.png', regions: { 'fox-head': [1, 2, 30, 40] } },
    { file: 'b.png', regions: {} },
  ];
  const text = writeAtlasText(pages);
  expect(text.match(/(?<=\n)[^\n]+\.png(?=\n)/g)).toEqual(['a.png', 'b.png']);
  expect(readAtlasText(text)).toEqual(pages);
});

it('a flash mixes its colour into the figure, but not into what lies on the ground', () => {
  const slots = [
    { name: 'body', bone: 'body', ground: true as const },
    { name: 'arm', bone: 'arm' },
  ];
  const flat = new Skeleton('flat', { ...FILE, slots }, () => Texture.WHITE);
  const { node } = new SkeletonAnimator().setSkeleton(flat).setMixedColor(0x80ff2010);
  expect(node.view.parts).toMatchObject([{ mix: 0x801020ff, unmixed: 4, attributeSize: 8 }]);
});
