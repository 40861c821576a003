// Figures by their files. Data and pictures are loaded once and shared by all who wear them.

import type { Texture } from 'pixi.js';
import { Skeleton } from '../../../../engine/anim/skeleton';
import { atlasPages, cutAtlas } from '../../../../engine/anim/skeletonAtlas';
import type { SkeletonFile } from '../../../../engine/anim/skeletonFormat';
import { AssetManager } from '../../../../framework/assets/assetManager';

type Pieces = Map<string, Texture>;
type Waiting<T> = ((value: T) => void)[];

/** A value that is made once, at the first request; what is not whole is made anew for the next one. */
class Shared<T> {
  private readonly _ready = new Map<string, T>();
  private readonly _waiting = new Map<string, Waiting<T>>();

  has(key: string): boolean {
    return this._ready.has(key);
  }
  get(
    key: string,
    make: (done: (value: T, isWhole: boolean) => void) => void,
    callback: (value: T) => void,
  ): void {
    if (this._ready.has(key)) {
      callback(this._ready.get(key)!);
      return;
    }
    const waiting = this._waiting.get(key);
    if (waiting) {
      waiting.push(callback);
      return;
    }
    this._waiting.set(key, [callback]);
    make((value, isWhole) => {
      if (isWhole) this._ready.set(key, value);
      const callbacks = this._waiting.get(key) ?? [];
      this._waiting.delete(key);
      for (const call of callbacks) call(value);
    });
  }
}

const atlases = new Shared<Pieces>();
const skeletons = new Shared<Skeleton | null>();
const assets = AssetManager.instance;

/** The wrapper is kept: what is shared may be needed again. */
function load(path: string, kind: 'json' | 'text' | 'image', done: (data: any) => void): void {
  assets.loadAsset(path, () => done(assets.getAssetWrapper(path).data), null, kind);
}

function loadAtlas(path: string, done: (pieces: Pieces, isWhole: boolean) => void): void {
  load(path, 'text', (text: string | null) => {
    const folder = path.slice(0, path.lastIndexOf('/') + 1);
    const pages = text ? atlasPages(text) : [];
    const pictures = new Map<string, Texture>();
    let left = pages.length;
    const end = (): void => {
      const pieces = text ? cutAtlas(text, (file) => pictures.get(file) ?? null) : new Map();
      done(pieces, text !== null && pictures.size === pages.length);
    };
    if (left === 0) end();
    for (const page of pages) {
      load(folder + page, 'image', (texture: Texture | null) => {
        if (texture) pictures.set(page, texture);
        if (--left === 0) end();
      });
    }
  });
}

export const FigureStore = {
  /** Null when its files can't be loaded. Calls back at once when the figure is there. */
  load(skeletonPath: string, texturePath: string, callback: (skeleton: Skeleton | null) => void): void {
    skeletons.get(
      skeletonPath,
      (done) =>
        atlases.get(
          texturePath,
          (ready) => loadAtlas(texturePath, ready),
          (pieces) =>
            load(skeletonPath, 'json', (file: SkeletonFile | null) =>
              done(
                file && new Skeleton(skeletonPath, file, (region) => pieces.get(region) ?? null),
                file !== null && atlases.has(texturePath),
              ),
            ),
        ),
      callback,
    );
  },
};
