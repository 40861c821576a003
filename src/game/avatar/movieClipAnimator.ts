import { reportError } from '../../base/report';
import { AnimatorBase } from '../../engine/anim/animator';
import { FrameClipNode, frameClipDuration } from '../../engine/anim/frameClipNode';
import type { BlendMode } from '../../engine/display/node';
import { AssetManager, type AssetWrapper } from '../../framework/assets/assetManager';

/** Clip as defined in avatar files. `a` to `ty` are the transformation matrix of a frame. */
export interface ClipDescription {
  atlasPath: string;
  frames: { texName: string; a?: number; b?: number; c?: number; d?: number; tx?: number; ty?: number }[];
  frameRate?: number;
  anchorMiddle?: boolean;
  blendMode?: BlendMode;
}

/** Plays frame-by-frame animations. Loads the atlas of a clip when it is first shown. */
export class MovieClipAnimator extends AnimatorBase {
  readonly node = new FrameClipNode();
  private readonly _clips = new Map<string, ClipDescription>();
  /** True after the clip definitions have loaded, or failed to load. */
  private _isReady = false;
  private readonly _atlases = new Map<string, AssetWrapper>();
  /** Incremented for each shown clip, to ignore atlases that arrive late for an earlier one. */
  private _showCount = 0;

  /** Adds all clips of a file. */
  addClips(clips: Record<string, ClipDescription>): void {
    this._isReady = true;
    const atlasPaths = new Set(Object.values(clips).map(({ atlasPath }) => atlasPath));
    for (const atlasPath of atlasPaths) {
      const atlasClips = Object.entries(clips).filter(([, clip]) => clip.atlasPath === atlasPath);
      this.addClip(atlasPath, Object.fromEntries(atlasClips));
    }
  }
  /** Adds the clips of an atlas. Adds none if the atlas or one of the clips exists already. */
  addClip(atlasPath: string, clips: Record<string, ClipDescription>): void {
    if ([...this._clips.values()].some((clip) => clip.atlasPath === atlasPath)) {
      reportError(`mc atlasPath existed!${atlasPath}`);
      return;
    }
    const existingName = Object.keys(clips).find((name) => this._clips.has(name));
    if (existingName !== undefined) {
      reportError(`mc anim existed!${existingName}`);
      return;
    }
    for (const [name, clip] of Object.entries(clips)) this._clips.set(name, clip);
    // Show the clip that was requested while the file was loading.
    if (this._animName !== null && Object.hasOwn(clips, this._animName)) this.resetAnim(this._animName);
  }

  override resetAnim(name: string): this {
    super.resetAnim(name);
    const clip = this._clips.get(name);
    if (!clip) {
      // Without any clips, the file is still loading.
      if (this._clips.size > 0) reportError(`can't find anim:${name}`);
      this._totalTime = 0;
      return this;
    }
    this._totalTime = frameClipDuration(clip);
    this.showClip(clip);
    return this;
  }
  override fadeTo(name: string): this {
    return this.resetAnim(name);
  }
  override play(loop?: boolean | null, startTime?: number | null, speed?: number | null): this {
    super.play(loop, startTime, speed);
    this.node.show(Math.floor(this._time));
    return this;
  }
  override gotoAndStop(time: number): this {
    super.gotoAndStop(time);
    this.node.show(Math.floor(time));
    return this;
  }

  override tick(dt: number): this {
    // Wait for the clip definitions. After that, missing clips end immediately.
    if (!this._isPlaying || !this._isReady) return this;
    const hasEnded = this.advance(dt);
    this.node.show(Math.floor(this._time));
    if (hasEnded) this.finish();
    return this;
  }

  override dispose(): void {
    if (this.hasDisposed()) return;
    this._showCount++; // Ignores an atlas that is still loading.
    super.dispose();
    for (const wrapper of this._atlases.values()) wrapper.dispose();
    this._atlases.clear();
    this.node.destroy();
  }

  /** Shows nothing until the atlas of the clip has loaded. */
  private showClip(clip: ClipDescription): void {
    const showCount = ++this._showCount;
    const { atlasPath } = clip;
    this.node.clip = null;
    const apply = (): void => {
      if (showCount !== this._showCount) return;
      let atlas = this._atlases.get(atlasPath);
      if (!atlas) {
        atlas = AssetManager.instance.getAssetWrapper(atlasPath);
        this._atlases.set(atlasPath, atlas);
      }
      this.node.clip = {
        ...clip,
        frames: clip.frames.map(({ texName, ...transform }) => ({
          ...transform,
          texture: atlas.getTexture(texName),
        })),
      };
      this.node.show(Math.floor(this._time));
    };
    if (this._atlases.has(atlasPath)) apply();
    else AssetManager.instance.loadAsset(atlasPath, apply, /* thisArg */ null, 'atlas');
  }
}
