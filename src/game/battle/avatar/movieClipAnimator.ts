import { reportError } from '../../../base/report';
import { AnimatorBase } from '../../../engine/anim/animator';
import { type FrameClip, FrameClipNode, frameClipDuration } from '../../../engine/anim/frameClipNode';
import type { BlendMode } from '../../../engine/display/node';
import { AssetManager, type AssetWrapper } from '../../../framework/assets/assetManager';

/** A clip as avatar files describe it. */
export interface ClipDescription {
  atlasPath: string;
  frames: { texName: string; a?: number; b?: number; c?: number; d?: number; tx?: number; ty?: number }[];
  frameRate?: number;
  anchorMiddle?: boolean;
  blendMode?: BlendMode;
}

/** Plays animations that are drawn frame by frame; their pictures come when they are first played. */
export class MovieClipAnimator extends AnimatorBase {
  readonly node = new FrameClipNode();
  private readonly _clips = new Map<string, ClipDescription>();
  /** The file that describes the clips has been read, or never will be. */
  private _ready = false;
  private readonly _atlases = new Map<string, AssetWrapper>();
  /** Grows with each clip that is shown: an atlas that arrives for an earlier one is not shown. */
  private _version = 0;

  /** All clips of a file. */
  addClips(clips: Record<string, ClipDescription>): void {
    this._ready = true;
    const byAtlas = new Map<string, Record<string, ClipDescription>>();
    for (const [name, clip] of Object.entries(clips))
      byAtlas.set(clip.atlasPath, { ...byAtlas.get(clip.atlasPath), [name]: clip });
    for (const [atlasPath, own] of byAtlas) this.addClip(atlasPath, own);
  }
  /** The clips of an atlas come together or, when one of them is there already, not at all. */
  addClip(atlasPath: string, clips: Record<string, ClipDescription>): void {
    const known = Object.keys(clips).find((name) => this._clips.has(name));
    if ([...this._clips.values()].some((clip) => clip.atlasPath === atlasPath))
      reportError(`mc atlasPath existed!${atlasPath}`);
    else if (known !== undefined) reportError(`mc anim existed!${known}`);
    else {
      for (const [name, clip] of Object.entries(clips)) this._clips.set(name, clip);
      if (this._animName !== null && Object.hasOwn(clips, this._animName)) this.resetAnim(this._animName);
    }
  }

  override resetAnim(name: string): this {
    super.resetAnim(name);
    const clip = this._clips.get(name);
    if (!clip) {
      if (this._clips.size > 0) reportError(`can't find anim:${name}`);
      this._totalTime = 0;
      return this;
    }
    this._totalTime = frameClipDuration(clip as unknown as FrameClip);
    this.show(clip);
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
    // Until the file with the clips is read the animator waits. After that, a clip that is missing ends at once.
    if (!this._playing || !this._ready) return this;
    const ended = this.advance(dt);
    this.node.show(Math.floor(this._time));
    if (ended) this.finish();
    return this;
  }

  override dispose(): void {
    if (this.hasDisposed()) return;
    this._version++;
    super.dispose();
    for (const wrapper of this._atlases.values()) wrapper.dispose();
    this._atlases.clear();
    this.node.destroy();
  }

  private show(clip: ClipDescription): void {
    const version = ++this._version;
    const { atlasPath } = clip;
    this.node.clip = null;
    const apply = (): void => {
      if (version !== this._version) return;
      let atlas = this._atlases.get(atlasPath);
      if (!atlas) {
        atlas = AssetManager.instance.getAssetWrapper(atlasPath);
        this._atlases.set(atlasPath, atlas);
      }
      this.node.clip = {
        ...clip,
        frames: clip.frames.map(({ texName, ...place }) => ({
          ...place,
          texture: atlas.getTexture(texName),
        })),
      };
      this.node.show(Math.floor(this._time));
    };
    if (this._atlases.has(atlasPath)) apply();
    else AssetManager.instance.loadAsset(atlasPath, apply, null, 'atlas');
  }
}
