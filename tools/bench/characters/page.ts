// Animates the same parts as characters of the engine, and as plain sprites of the renderer. Measures the script time
// from the first update to the last draw call.

import { Container, Rectangle, Sprite, Texture } from 'pixi.js';
import { Skeleton } from '../../../src/engine/anim/skeleton';
import { SkeletonAnimator } from '../../../src/engine/anim/skeletonAnimator';
import type { SkeletonFile } from '../../../src/engine/anim/skeletonFormat';
import { Stage } from '../../../src/engine/display/stage';
import { startStage } from '../../../src/engine/start';
import { median } from '../result';

interface CharactersResult {
  characters: number;
  parts: number;
  /** Median script time per frame in ms. */
  engineMs: number;
  spritesMs: number;
}

const FRAME_MS = 1000 / 60;
const PART_SIZE = 32;

const textures = new Map<string, Texture>();

/** Creates a texture with a coloured circle for each part of the skeleton. */
function createTextures(slots: string[]): void {
  const canvas = document.createElement('canvas');
  canvas.width = PART_SIZE * slots.length;
  canvas.height = PART_SIZE;
  const context = canvas.getContext('2d')!;
  slots.forEach((_slot, i) => {
    context.fillStyle = `hsl(${i * 36} 80% 60%)`;
    context.beginPath();
    context.arc((i + 0.5) * PART_SIZE, PART_SIZE / 2, PART_SIZE / 2 - 2, 0, Math.PI * 2);
    context.fill();
  });
  const { source } = Texture.from(canvas);
  slots.forEach((slot, i) => {
    textures.set(slot, new Texture({ source, frame: new Rectangle(i * PART_SIZE, 0, PART_SIZE, PART_SIZE) }));
  });
}

/** Characters that are measured together. */
interface AnimatedGroup {
  root: Container;
  /** Updates all characters for the frame with this number. */
  showFrame(frame: number): void;
}

// Arbitrary positions that spread the characters over the stage.
const getX = (i: number, frame: number): number => 40 + ((i * 37 + frame) % 560);
const getY = (i: number): number => 120 + ((i * 61) % 900);

function createCharacters(file: SkeletonFile, count: number): AnimatedGroup {
  const skeleton = new Skeleton('bench', file, (name) => textures.get(name) ?? null);
  const root = new Container();
  const characters = Array.from({ length: count }, (_, i) => {
    const animator = new SkeletonAnimator();
    animator.setSkeleton(skeleton);
    // The characters start at different times of the animation, so that they don't move in step.
    const startMs = (i * 53) % 480;
    animator.resetAnim('run').play(/* loop */ true, startMs);
    animator.node.scaleX = animator.node.scaleY = 0.6;
    animator.node.y = getY(i);
    root.addChild(animator.node.view);
    return animator;
  });
  return {
    root,
    showFrame(frame) {
      characters.forEach((animator, i) => {
        animator.node.x = getX(i, frame);
        animator.tick(FRAME_MS);
      });
    },
  };
}

/** Baseline: a container per character, and a sprite per part. */
function createSprites(count: number): AnimatedGroup {
  const root = new Container();
  const characters = Array.from({ length: count }, (_, i) => {
    const character = root.addChild(new Container());
    character.scale.set(0.6);
    character.y = getY(i);
    for (const texture of textures.values()) {
      const sprite = character.addChild(new Sprite(texture));
      sprite.pivot.set(12, 18);
    }
    return character;
  });
  return {
    root,
    showFrame(frame) {
      characters.forEach((character, i) => {
        character.x = getX(i, frame);
        const swing = Math.sin((frame + i) / 5);
        character.children.forEach((sprite, index) => {
          sprite.x = swing * index;
          sprite.y = -index * 8;
          sprite.rotation = swing * 0.2;
        });
      });
    },
  };
}

async function measure(file: SkeletonFile, count: number, frames: number): Promise<CharactersResult> {
  const stage = new Stage();
  await startStage(stage, document.body);
  // The loop below calls the renderer itself.
  stage.render = () => {};
  createTextures(file.slots.map((slot) => slot.name));
  const engine = { ...createCharacters(file, count), times: [] as number[] };
  const sprites = { ...createSprites(count), times: [] as number[] };
  // Alternate, so that other load on the host affects both.
  for (let frame = 0; frame < frames; frame++) {
    for (const { root, showFrame, times } of [engine, sprites]) {
      await new Promise(requestAnimationFrame);
      const start = performance.now();
      showFrame(frame);
      stage.renderer.render(root);
      const elapsed = performance.now() - start;
      // Skip the first frames, in which code is still compiled.
      if (frame >= frames / 4) times.push(elapsed);
    }
  }
  return {
    characters: count,
    parts: textures.size,
    engineMs: median(engine.times),
    spritesMs: median(sprites.times),
  };
}

declare global {
  interface Window {
    measureCharacters: typeof measure;
  }
}
window.measureCharacters = measure;
