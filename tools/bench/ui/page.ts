// Builds the same screen again and again, and, for comparison, as many bare objects of the renderer.

import { Container, Sprite, Texture } from 'pixi.js';
import { Stage } from '../../../src/engine/display/stage';
import { setTextureLoader } from '../../../src/engine/display/textures';
import { startStage } from '../../../src/engine/start';
import { UIFactory } from '../../../src/engine/ui/uiFactory';
import { UIPackage } from '../../../src/engine/ui/uiPackage';
import { benchPackage, OBJECTS, PKG } from './screen';

export interface ScreenResult {
  objects: number;
  /** Ms, the middle of all rounds: until the screen is built, and until its first picture is drawn. */
  build: number;
  firstPicture: number;
  /** Building bare sprites in containers, as many. */
  bare: number;
}

const middle = (values: number[]): number => [...values].sort((a, b) => a - b)[values.length >> 1];

async function measure(rounds: number): Promise<ScreenResult> {
  const stage = new Stage();
  await startStage(stage, document.body);
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = 64;
  canvas.getContext('2d')!.fillRect(0, 0, 64, 64);
  const page = Texture.from(canvas);
  setTextureLoader((_url, callback) => callback(page));
  UIPackage.addPackage(benchPackage);
  const times = { build: [] as number[], firstPicture: [] as number[], bare: [] as number[] };
  for (let round = 0; round < rounds; round++) {
    await new Promise(requestAnimationFrame);
    const start = performance.now();
    const screen = UIFactory.createObject(PKG, 'Main')!;
    const built = performance.now();
    stage.addChild(screen.node);
    stage.render();
    const drawn = performance.now();
    screen.dispose();
    const bareStart = performance.now();
    const root = new Container();
    for (let i = 0; i < OBJECTS; i++) root.addChild(new Container()).addChild(new Sprite(page));
    const bareEnd = performance.now();
    root.destroy({ children: true });
    // The first rounds still compile.
    if (round < rounds / 4) continue;
    times.build.push(built - start);
    times.firstPicture.push(drawn - built);
    times.bare.push(bareEnd - bareStart);
  }
  return {
    objects: OBJECTS,
    build: middle(times.build),
    firstPicture: middle(times.firstPicture),
    bare: middle(times.bare),
  };
}

declare global {
  interface Window {
    measureScreens: typeof measure;
  }
}
window.measureScreens = measure;
