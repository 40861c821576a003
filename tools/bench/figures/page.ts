// Moves the same pieces twice: as figures of the engine, and as bare sprites of the renderer. Only the script's time
// counts, from the first moved piece to the last drawing command.

import { Container, Rectangle, Sprite, Texture } from 'pixi.js';
import { Skeleton } from '../../../src/engine/anim/skeleton';
import { SkeletonAnimator } from '../../../src/engine/anim/skeletonAnimator';
import type { SkeletonFile } from '../../../src/engine/anim/skeletonFormat';
import { Stage } from '../../../src/engine/display/stage';
import { startStage } from '../../../src/engine/start';

export interface FiguresResult {
  figures: number;
  pieces: number;
  /** Ms of script for a frame, the middle of all. */
  engineMs: number;
  spritesMs: number;
}

const FRAME = 1000 / 60;
const SIZE = 32;

const pieces = new Map<string, Texture>();

function drawPieces(slots: string[]): void {
  const canvas = document.createElement('canvas');
  canvas.width = SIZE * slots.length;
  canvas.height = SIZE;
  const g = canvas.getContext('2d')!;
  slots.forEach((_slot, i) => {
    g.fillStyle = `hsl(${i * 36} 80% 60%)`;
    g.beginPath();
    g.arc((i + 0.5) * SIZE, SIZE / 2, SIZE / 2 - 2, 0, Math.PI * 2);
    g.fill();
  });
  const { source } = Texture.from(canvas);
  slots.forEach((slot, i) => {
    pieces.set(slot, new Texture({ source, frame: new Rectangle(i * SIZE, 0, SIZE, SIZE) }));
  });
}

interface Runner {
  root: Container;
  move(frame: number): void;
}

const placeX = (i: number, frame: number): number => 40 + ((i * 37 + frame) % 560);
const placeY = (i: number): number => 120 + ((i * 61) % 900);

function engineFigures(file: SkeletonFile, count: number): Runner {
  const skeleton = new Skeleton('bench', file, (name) => pieces.get(name) ?? null);
  const root = new Container();
  const all = Array.from({ length: count }, (_, i) => {
    const animator = new SkeletonAnimator();
    animator.setSkeleton(skeleton);
    animator.resetAnim('run').play(true, (i * 53) % 480);
    animator.node.scaleX = animator.node.scaleY = 0.6;
    animator.node.y = placeY(i);
    root.addChild(animator.node.view);
    return animator;
  });
  return {
    root,
    move(frame) {
      all.forEach((animator, i) => {
        animator.node.x = placeX(i, frame);
        animator.tick(FRAME);
      });
    },
  };
}

/** What anybody would write: a container for a figure, a sprite for a piece. */
function bareSprites(count: number): Runner {
  const root = new Container();
  const all = Array.from({ length: count }, (_, i) => {
    const figure = root.addChild(new Container());
    figure.scale.set(0.6);
    figure.y = placeY(i);
    for (const texture of pieces.values()) {
      const sprite = figure.addChild(new Sprite(texture));
      sprite.pivot.set(12, 18);
    }
    return figure;
  });
  return {
    root,
    move(frame) {
      all.forEach((figure, i) => {
        figure.x = placeX(i, frame);
        const swing = Math.sin((frame + i) / 5);
        figure.children.forEach((sprite, k) => {
          sprite.x = swing * k;
          sprite.y = -k * 8;
          sprite.rotation = swing * 0.2;
        });
      });
    },
  };
}

async function measure(file: SkeletonFile, count: number, frames: number): Promise<FiguresResult> {
  const stage = new Stage();
  await startStage(stage, document.body);
  // The runners draw themselves.
  stage.render = () => {};
  drawPieces(file.slots.map((slot) => slot.name));
  const runners = [engineFigures(file, count), bareSprites(count)];
  const times: number[][] = [[], []];
  // In turn, so that a busy machine slows down both.
  for (let frame = 0; frame < frames; frame++) {
    for (const [i, { root, move }] of runners.entries()) {
      await new Promise(requestAnimationFrame);
      const start = performance.now();
      move(frame);
      stage.renderer.render(root);
      const passed = performance.now() - start;
      if (frame >= frames / 4) times[i].push(passed);
    }
  }
  const [engine, bare] = times.map((list) => list.sort((a, b) => a - b)[list.length >> 1]);
  return { figures: count, pieces: pieces.size, engineMs: engine, spritesMs: bare };
}

declare global {
  interface Window {
    measureFigures: typeof measure;
  }
}
window.measureFigures = measure;
