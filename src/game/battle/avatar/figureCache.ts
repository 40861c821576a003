// Loads figures that move piece by piece: a skeleton, and an atlas with the pictures of its pieces. Each is loaded once
// and shared by all avatars that wear it; some that nobody wears any more stay ready.

import type { Texture } from 'pixi.js';
import { getTimer } from '../../../base/getTimer';
import { Skeleton } from '../../../engine/anim/skeleton';
import { atlasPages, cutAtlas } from '../../../engine/anim/skeletonAtlas';
import type { HighResFile, SkeletonFile } from '../../../engine/anim/skeletonFormat';
import { AssetManager, type AssetWrapper } from '../../../framework/assets/assetManager';

/** When loaded pictures take more than this, those go that nobody has worn for `UNUSED_MS`. */
const MAX_BYTES = 40 << 20;
const UNUSED_MS = 15_000;

interface Atlas {
  pieces: Map<string, Texture>;
  pages: AssetWrapper<Texture | null>[];
}
interface Figure {
  skeleton: Skeleton;
  texturePath: string;
  /** How many avatars show this figure now. */
  refCount: number;
  freeSince: number;
}
type Waiting<T> = ((value: T) => void)[];

/** Values that are made at their first request. One whose files didn't all come is made anew for the next request. */
class SharedLoader<T> {
  readonly ready = new Map<string, T>();
  private readonly _waiting = new Map<string, Waiting<T>>();

  get(
    key: string,
    make: (done: (value: T, isWhole: boolean) => void) => void,
    callback: (value: T) => void,
  ): void {
    if (this.ready.has(key)) {
      callback(this.ready.get(key)!);
      return;
    }
    const waiting = this._waiting.get(key);
    if (waiting) {
      waiting.push(callback);
      return;
    }
    this._waiting.set(key, [callback]);
    make((value, isWhole) => {
      if (isWhole) this.ready.set(key, value);
      const callbacks = this._waiting.get(key) ?? [];
      this._waiting.delete(key);
      for (const call of callbacks) call(value);
    });
  }
}

const atlases = new SharedLoader<Atlas>();
const figures = new SharedLoader<Figure | null>();
const assets = AssetManager.instance;

function load<T>(
  path: string,
  kind: 'json' | 'text' | 'image',
  done: (file: AssetWrapper<T | null>) => void,
): void {
  assets.loadAsset(path, () => done(assets.getAssetWrapper(path)), null, kind);
}

function loadAtlas(path: string, done: (atlas: Atlas, isWhole: boolean) => void): void {
  load<string>(path, 'text', (file) => {
    const text = file.data;
    file.dispose();
    const folder = path.slice(0, path.lastIndexOf('/') + 1);
    const names = text ? atlasPages(text) : [];
    const pages = new Map<string, AssetWrapper<Texture | null>>();
    const end = (): void => {
      const pieces = text ? cutAtlas(text, (name) => pages.get(name)?.data ?? null) : new Map();
      const atlas = { pieces, pages: [...pages.values()] };
      const isWhole = text !== null && atlas.pages.every((page) => page.data);
      done(atlas, isWhole);
      if (!isWhole) release(atlas);
    };
    if (names.length === 0) end();
    for (const name of names) {
      load<Texture>(folder + name, 'image', (page) => {
        pages.set(name, page);
        if (pages.size === names.length) end();
      });
    }
  });
}
function loadSkeleton(path: string, done: (data: SkeletonFile | null) => void): void {
  load<SkeletonFile | HighResFile>(path, 'json', (file) => {
    const { data } = file;
    file.dispose();
    if (data && 'like' in data)
      loadSkeleton(data.like, (coarser) => done(coarser && { ...coarser, skins: data.skins }));
    else done(data);
  });
}
function release({ pages }: Atlas): void {
  for (const page of pages) {
    page.markNotCache();
    page.dispose();
  }
}

const bytesOf = ({ pages }: Atlas): number => pages.reduce((sum, page) => sum + page.getSize(), 0);
/** Drops pictures that nobody needs, with their figures, the longest free ones first. */
function evictUnused(): void {
  let bytes = [...atlases.ready.values()].reduce((sum, atlas) => sum + bytesOf(atlas), 0);
  if (bytes <= MAX_BYTES) return;
  /** For each atlas, since when nobody wears any of its figures. */
  const freeSince = new Map<string, number>();
  for (const figure of figures.ready.values()) {
    if (!figure) continue;
    const since = figure.refCount > 0 ? Number.POSITIVE_INFINITY : figure.freeSince;
    freeSince.set(figure.texturePath, Math.max(since, freeSince.get(figure.texturePath) ?? 0));
  }
  const before = getTimer() - UNUSED_MS;
  const old = [...freeSince].filter(([, since]) => since < before).sort((a, b) => a[1] - b[1]);
  for (const [texturePath] of old) {
    if (bytes <= MAX_BYTES) return;
    for (const [path, figure] of figures.ready)
      if (figure?.texturePath === texturePath) figures.ready.delete(path);
    const atlas = atlases.ready.get(texturePath)!;
    atlases.ready.delete(texturePath);
    bytes -= bytesOf(atlas);
    release(atlas);
  }
}

export const FigureCache = {
  /**
   * Calls back at once when the skeleton is there already, and with null when its files can't be loaded. Whoever gets
   * one returns it with `release`.
   */
  load(skeletonPath: string, texturePath: string, callback: (skeleton: Skeleton | null) => void): void {
    figures.get(
      skeletonPath,
      (done) =>
        atlases.get(
          texturePath,
          (ready) => loadAtlas(texturePath, ready),
          ({ pieces }) =>
            loadSkeleton(skeletonPath, (data) => {
              const skeleton =
                data && new Skeleton(skeletonPath, data, (region) => pieces.get(region) ?? null);
              done(
                skeleton && { skeleton, texturePath, refCount: 0, freeSince: 0 },
                skeleton !== null && atlases.ready.has(texturePath),
              );
            }),
        ),
      (figure) => {
        if (figure) figure.refCount++;
        callback(figure?.skeleton ?? null);
      },
    );
  },
  release(skeleton: Skeleton | null): void {
    const figure = figures.ready.get(skeleton?.name ?? '');
    if (figure?.skeleton !== skeleton || --figure!.refCount > 0) return;
    figure!.freeSince = getTimer();
    evictUnused();
  },
};
