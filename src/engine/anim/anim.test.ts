import { Texture } from 'pixi.js';
import { describe, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../base/report';
import { ClipNode } from '../display/clipNode';
import { type AtlasPage, readAtlasText, writeAtlasText } from './atlasText';
import { type FrameClip, FrameClipNode, frameClipDuration } from './frameClipNode';
import { Skeleton } from './skeleton';
import { SkeletonAnimator } from './skeletonAnimator';
import type { SkeletonFile } from './skeletonFormat';

/** A body at (10, 0), with an arm 5 to its right. */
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
      body: { region: 'body', bounds: [0, 0, 2, 2] },
      arm: { region: 'arm', bounds: [0, 0, 4, 2] },
    },
  },
  clips: {
    turn: { ms: 500, channels: { body: [[1, { r: 90, sx: 2, a: 0 }]], arm: [[0.5, { y: 6 }]] } },
    rest: { ms: 300, channels: { elsewhere: [[0, { x: 9 }]] } },
  },
};
const createSkeleton = (): Skeleton => new Skeleton('test', FILE, () => Texture.WHITE);

/** Top left corners of body and arm. */
function getCorners(animator: SkeletonAnimator): number[] {
  const { positions } = animator.node.view.meshes[0];
  return [0, 1, 8, 9].map((i) => Math.round(positions[i] * 100) / 100 + 0);
}

describe('skeletons', () => {
  it('combines parent transforms, rest pose and eased keyframes', () => {
    const animator = new SkeletonAnimator().setSkeleton(createSkeleton()).resetAnim('turn');
    expect(getCorners(animator)).toEqual([10, 0, 15, 0]);
    // At the end, the arm is rotated below the body, at twice the distance.
    expect(getCorners(animator.gotoAndStop(500))).toEqual([10, 0, 10, 10]);
    expect(animator.node.view.meshes[0].alpha).toBeCloseTo(0);
    // Easing is symmetric: at half of the time it is halfway, at a quarter less than that.
    const [quarter, half] = [125, 250].map((time) => animator.gotoAndStop(time).node.view.meshes[0].alpha);
    expect(half).toBeCloseTo(0.5, 1);
    expect(quarter).toBeGreaterThan(0.8);
    expect(getCorners(animator.resetAnim('rest'))).toEqual([10, 0, 15, 0]);
  });

  it('collapses hidden slots to a point', () => {
    const animator = new SkeletonAnimator().setSkeleton(createSkeleton()).resetAnim('rest');
    animator.setSlotVisible('arm', false);
    expect(getCorners(animator)).toEqual([10, 0, 0, 0]);
    animator.setSlotVisible('arm', true);
    expect(getCorners(animator)).toEqual([10, 0, 15, 0]);
  });

  it('blends a new clip from the current pose', () => {
    const animator = new SkeletonAnimator().setSkeleton(createSkeleton()).resetAnim('turn').gotoAndStop(500);
    animator.fadeTo('rest', 100);
    expect(getCorners(animator)).toEqual([10, 0, 10, 10]);
    expect(getCorners(animator.tick(50))).toEqual([10, 0, 12.5, 5]);
    expect(getCorners(animator.tick(50))).toEqual([10, 0, 15, 0]);
    // A new character doesn't blend from the pose of the previous one.
    animator.resetAnim('turn').gotoAndStop(500).fadeTo('rest', 100);
    expect(getCorners(animator.setSkeleton(createSkeleton()))).toEqual([10, 0, 15, 0]);
  });

  it('draws the rest pose again if the same skeleton is set again', () => {
    const skeleton = createSkeleton();
    const animator = new SkeletonAnimator().setSkeleton(skeleton).setSkeleton(skeleton);
    expect(getCorners(animator)).toEqual([10, 0, 15, 0]);
  });
});

describe('playback', () => {
  it.each<[string, boolean, number, number[], number, number]>([
    ['without loop: stops at the last frame', false, 1, [200, 200, 200, 200], 499, 1],
    ['without loop, backwards', false, -1, [200, 200, 200], -499, 1],
    ['loop', true, 1, [450, 100], 50, 0],
    ['double speed', false, 2, [100], 200, 0],
  ])('%s', (_title, loop, speed, ticks, time, endCount) => {
    const onEnd = vi.fn();
    const animator = new SkeletonAnimator()
      .setSkeleton(createSkeleton())
      .resetAnim('turn')
      .play(loop, 0, speed);
    animator.setPlayCallback(onEnd);
    for (const ms of ticks) animator.tick(ms);
    expect([animator.time, onEnd.mock.calls.length]).toEqual([time, endCount]);
  });

  it('starts a requested clip when the skeleton has loaded', () => {
    const animator = new SkeletonAnimator().resetAnim('turn').play(false);
    animator.tick(400);
    animator.setSkeleton(createSkeleton());
    expect([animator.time, animator.totalTime]).toEqual([0, 500]);
  });

  it.each<[string, Skeleton | null, number]>([
    ['a clip that does not exist', createSkeleton(), 1],
    ['a clip of a missing skeleton', null, 0],
  ])('calls the end callback for %s', (_title, skeleton, errorCount) => {
    const errors = vi.fn();
    setErrorSink(errors);
    const onEnd = vi.fn();
    for (let i = 0; i < 2; i++) {
      const animator = new SkeletonAnimator().setSkeleton(skeleton).resetAnim('fly').play(false);
      animator.setPlayCallback(onEnd).tick(16);
    }
    setErrorSink(null);
    expect([onEnd.mock.calls.length, errors.mock.calls.length]).toEqual([2, errorCount]);
  });
});

it('starts a frame clip when its images have loaded, and ends an empty one immediately', () => {
  const onEnd = vi.fn();
  const clip = new ClipNode();
  clip.play(1, 0, onEnd);
  clip.tick(500);
  clip.setFrames([{ texture: Texture.WHITE }, { texture: Texture.WHITE }], 10);
  clip.tick(150);
  expect([clip.frame, onEnd.mock.calls.length]).toEqual([1, 0]);
  clip.tick(50);
  expect(onEnd).toHaveBeenCalledTimes(1);
  clip.setFrames([], 10);
  clip.play(1, 0, onEnd);
  clip.tick(16);
  expect(onEnd).toHaveBeenCalledTimes(2);
});

describe('frame clips', () => {
  const createClip = (frameCount: number, frameRate?: number): FrameClip => ({
    frames: Array.from({ length: frameCount }, (_, i) => ({ texture: null, tx: i + 1 })),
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
  ])('a clip of %i frames at %i per second shows, at %i ms, frame %i', (frameCount, rate, time, frame) => {
    const node = new FrameClipNode();
    node.clip = createClip(frameCount, rate);
    node.show(time);
    expect(node.view.children[0].x).toBe(frame + 1);
  });

  it('calculates the duration', () => expect(frameClipDuration(createClip(7, 30))).toBe(233));
});

it('writes a line break before and after each file name of an atlas', () => {
  const pages: AtlasPage[] = [
    { file: 'a.png', regions: { 'fox-head': [1, 2, 30, 40] } },
    { file: 'b.png', regions: {} },
  ];
  const text = writeAtlasText(pages);
  expect(text.match(/(?<=\n)[^\n]+\.png(?=\n)/g)).toEqual(['a.png', 'b.png']);
  expect(readAtlasText(text)).toEqual(pages);
});

it('blends a colour into the character, but not into its slots on the ground', () => {
  const slots = [
    { name: 'body', bone: 'body', ground: true as const },
    { name: 'arm', bone: 'arm' },
  ];
  const withGround = new Skeleton('flat', { ...FILE, slots }, () => Texture.WHITE);
  const { node } = new SkeletonAnimator().setSkeleton(withGround).setMixedColor(0x80ff2010);
  expect(node.view.meshes).toMatchObject([
    { mixedColor: 0x801020ff, unmixedVertexCount: 4, attributeSize: 8 },
  ]);
});
