// For short effects whose frames are in an atlas. Their clips are pooled, because they are shown often.

import { Node } from '../../engine/display/node';
import { AssetManager, type AssetWrapper } from '../../framework/assets/assetManager';
import type { AtlasSheet } from '../../framework/assets/atlasSheet';
import { UIUtils } from '../../framework/panels/uiUtils';
import { AppMovieClip } from './appMovieClip';

const pool = new Map<string, AppMovieClip[]>();

/** Unused clips, by atlas URL and frame prefix. */
export const MovieClipPool = {
  fromPool: (key: string): AppMovieClip | null => pool.get(key)?.pop() ?? null,
  toPool(key: string, clip: AppMovieClip): void {
    clip.removeFromParent();
    clip.stop();
    const clips = pool.get(key);
    if (clips) clips.push(clip);
    else pool.set(key, [clip]);
  },
};

/** Hidden until it is played. If its atlas is still loading, the animation starts afterwards. */
export class MovieClipEffect extends Node {
  private _atlas: AssetWrapper<AtlasSheet | null> | null = null;
  private _clip: AppMovieClip | null = null;
  /** Key of `_clip` in the pool. */
  private _clipKey = '';
  /** True from `play` to `stop`, also while the atlas is loading or the clip is paused. */
  private _isStarted = false;
  private _isLooping = false;
  /** Counted from 1. */
  private _startFrame = 1;
  private _frameRate = 12;
  private _onEnd: (() => void) | null = null;
  private _pathHandler: ((path: string) => string) | null = null;

  /**
   * Shows the frames of an atlas whose names start with `_prefix`. The path of the atlas follows from its name, `_sheet`,
   * unless `fullPath` is set. `_needsCentering` moves the pivot to the centre once the size is known.
   */
  constructor(
    private readonly _sheet: string,
    private readonly _prefix = '',
    private _needsCentering = false,
    readonly fullPath: string | null = null,
  ) {
    super();
    this.visible = false;
    this.touchChildren = false;
    this.tryInitEffect();
  }

  get movieClip(): AppMovieClip | null {
    return this._clip;
  }
  set frameRate(rate: number) {
    this._frameRate = rate;
    if (this._clip && rate > 0) this._clip.frameRate = rate;
  }
  setStartFrame(frame: number): void {
    this._startFrame = frame;
  }
  /** Sets a function that maps the path of the atlas. Call `tryInitEffect` to apply it. */
  setPathHandler(handler: ((path: string) => string) | null): void {
    this._pathHandler = handler;
  }

  play(loop = false): void {
    this.playWithCallBack(loop);
  }
  playWithCallBack(loop: boolean, callback: (() => void) | null = null, thisArg: unknown = null): void {
    this._onEnd = callback && (() => callback.call(thisArg));
    this._isLooping = loop;
    this._isStarted = true;
    this.visible = true;
    this.startClip();
  }
  stop(): void {
    this._isStarted = false;
    this.visible = false;
    this._clip?.stop();
  }
  pause(): void {
    if (this._clip) this._clip.playing = false;
  }
  resume(): void {
    if (this._clip) this._clip.playing = this._isStarted;
  }

  tryInitEffect(): void {
    this.tryFreeEffect();
    const path = this.fullPath ?? `resource/assets/${this._sheet}/${this._sheet}.json`;
    const url = this._pathHandler?.(path) ?? path;
    const assets = AssetManager.instance;
    const onLoaded = (): void => {
      // After several calls, the atlas that loads first is used.
      if (!this.destroyed && !this._atlas) this.useAtlas(url, assets.getAssetWrapper(url));
    };
    assets.loadAsset(url, onLoaded, /* thisArg */ null, 'atlas');
  }
  tryFreeEffect(): void {
    this._atlas?.dispose();
    this._atlas = null;
    this._clip?.stop();
  }
  override destroy(): void {
    if (this.destroyed) return;
    this.tryFreeEffect();
    if (this._clip) MovieClipPool.toPool(this._clipKey, this._clip);
    this._clip = null;
    super.destroy();
  }

  private useAtlas(url: string, atlas: AssetWrapper<AtlasSheet | null>): void {
    this._atlas = atlas;
    const clip = this._clip ?? this.createClip(`${url}_${this._prefix}`, atlas.data);
    if (!clip) return;
    this._clip = clip;
    clip.frameData = atlas.data;
    this.width = clip.width;
    this.height = clip.height;
    if (this._needsCentering) {
      this._needsCentering = false;
      UIUtils.applyPivotToCenterWithPos(this);
    }
    this.startClip();
  }
  private createClip(key: string, sheet: AtlasSheet | null): AppMovieClip | null {
    const names = sheet?.names.filter((name) => name.startsWith(this._prefix)) ?? [];
    if (names.length === 0) return null;
    this._clipKey = key;
    names.sort((a, b) => a.localeCompare(b, undefined, { numeric: true })); // "star2" before "star10".
    const images = names.map((texture) => ({ texture }));
    return this.addChild(MovieClipPool.fromPool(key) ?? new AppMovieClip(images, sheet, this._frameRate));
  }
  private startClip(): void {
    if (!this._clip || !this._isStarted) return;
    if (this._frameRate > 0) this._clip.frameRate = this._frameRate;
    const onEnd = (): void => {
      this.stop();
      this._onEnd?.();
    };
    const playCount = this._isLooping ? 0 : 1; // 0: endlessly.
    this._clip.play(playCount, this._startFrame - 1, onEnd);
  }
}
