import { Texture } from 'pixi.js';
import { expect, it, vi } from 'vitest';
import { Node } from '../../engine/display/node';
import { AssetManager } from '../../framework/assets/assetManager';
import { AtlasSheet } from '../../framework/assets/atlasSheet';
import { ReplaceSpritePosition } from './alignment';
import { ImageContainer } from './imageContainer';
import { MovieClipEffect } from './movieClipEffect';

const createTexture = (): Texture => new Texture({ source: Texture.WHITE.source });
AssetManager.instance.cacheAsset(
  'resource/assets/fx/fx.json',
  'atlas',
  new AtlasSheet(new Map(['star2', 'star1', 'moon1'].map((name) => [`${name}.png`, createTexture()]))),
);

it('plays the frames with its prefix once, calls back, and returns its clip to the pool', () => {
  const effect = new MovieClipEffect('fx', 'star');
  expect(effect.visible).toBe(false);
  const onEnd = vi.fn();
  effect.playWithCallBack(false, onEnd);
  const clip = effect.movieClip!;
  expect([effect.visible, clip.frameCount]).toEqual([true, 2]);
  clip.tick(1000);
  expect([effect.visible, onEnd.mock.calls.length]).toEqual([false, 1]);
  effect.destroy();
  expect(new MovieClipEffect('fx', 'star').movieClip).toBe(clip);
  expect(new MovieClipEffect('fx', 'sun').movieClip).toBeNull();
});

it('replaces the image of a frame', () => {
  const parent = new Node();
  const image = parent.addChild(new ImageContainer());
  image.x = 40;
  expect(ReplaceSpritePosition.replaceImgToMovieClip(image)).toBeNull();
  image.source = 'fx_json.moon1.png';
  const effect = ReplaceSpritePosition.replaceImgToMovieClip(image, false)!;
  expect(parent.children).toEqual([effect]);
  expect([effect.x, effect.movieClip!.frameCount]).toEqual([40, 1]);
});
