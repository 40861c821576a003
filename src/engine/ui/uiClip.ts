import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { ClipNode } from '../display/clipNode';
import type { UIClipData } from './format';
import { UIObject } from './uiObject';
import { UIPackage } from './uiPackage';

/** A clip node that advances automatically while it is on the stage. */
class RunningClip extends ClipNode implements IFrameListener {
  override onAddToStage(): void {
    EnterFrameDispatcher.instance.on(this);
  }
  override onRemoveFromStage(): void {
    EnterFrameDispatcher.instance.off(this);
  }
  onEnterFrame(elapsed: number): void {
    this.tick(elapsed);
  }
}

/** UI object that plays a frame animation. */
export class UIClip extends UIObject {
  declare readonly node: ClipNode;

  protected override createNode(): ClipNode {
    return new RunningClip();
  }

  override setup(data: UIClipData): void {
    super.setup(data);
    this.setSource(data.src);
    this.node.frame = data.frame ?? 0;
    this.node.playing = data.playing !== false;
  }

  setSource(url: string): void {
    const packageItem = UIPackage.find(url);
    // A missing clip gets an empty list of frames, because it would wait for them forever.
    if (!packageItem) this.node.setFrames([], 1);
    packageItem?.pkg.clip(packageItem.item, (frames, rate) => {
      if (!this.isDisposed) this.node.setFrames(frames, rate);
    });
  }

  get frame(): number {
    return this.node.frame;
  }
  set frame(value: number) {
    this.node.frame = value;
  }
  get playing(): boolean {
    return this.node.playing;
  }
  set playing(value: boolean) {
    this.node.playing = value;
  }

  /** Plays the clip `times` times, endlessly if 0, then calls `onEnd`. */
  play(times = 0, from = 0, onEnd: (() => void) | null = null): void {
    this.node.play(times, from, onEnd);
  }

  /** Does nothing, because clips never receive touches. */
  protected override applyTouchable(): void {}

  protected override handleSizeChanged(): void {
    this.node.setSize(this.width, this.height);
  }
}
