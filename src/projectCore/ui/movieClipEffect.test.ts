import { Texture } from 'pixi.js';
import { expect, it, vi } from 'vitest';
import { Node } from '../../engine/display/node';
import { AssetManager } from '../../framework/assets/assetManager';
import { AtlasSheet } from '../../framework/assets/atlasSheet';
import { ReplaceSpritePosition } from './alignment';
import { ImageContainer } from './imageContainer';
import { MovieClipEffect } from './movieClipEffect';

const frame = (): Texture => new Texture({ source: Texture.WHITE.source });
AssetManager.instance.put(
  'resource/assets/fx/fx.json',
  'atlas',
  new AtlasSheet(new Map(['star2', 'star1', 'moon1'].map((name) => [`${name}.png`, frame()]))),
);

it('plays the frames of its name once and tells the end; its clip serves the next effect', () => {
  const effect = new MovieClipEffect('fx', 'star');
  expect(effect.visible).toBe(false);
  const ended = vi.fn();
  effect.playWithCallBack(false, ended);
  const clip = effect.movieClip!;
  expect([effect.visible, clip.frameCount]).toEqual([true, 2]);
  clip.tick(1000);
  expect([effect.visible, ended.mock.calls.length]).toEqual([false, 1]);
  effect.destroy();
  expect(new MovieClipEffect('fx', 'star').movieClip).toBe(clip);
  expect(new MovieClipEffect('fx', 'sun').movieClip).toBeNull();
});

it('takes the place of the picture of one of its frames', () => {
  const parent = new Node();
  const image = parent.addChild(new ImageContainer());
  image.x = 40;
  expect(ReplaceSpritePosition.replaceImgToMovieClip(image)).toBeNull();
  image.source = 'fx_json.moon1.png';
  const effect = ReplaceSpritePosition.replaceImgToMovieClip(image, false)!;
  expect(parent.children).toEqual([effect]);
  expect([effect.x, effect.movieClip!.frameCount]).toEqual([40, 1]);
});
