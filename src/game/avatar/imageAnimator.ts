import { AnimatorBase } from '../../engine/anim/animator';
import { Node } from '../../engine/display/node';
import { UIDynamicImage } from '../../engine/ui/uiDynamicImage';
import { UIPackage } from '../../engine/ui/uiPackage';
import { type ItemName, itemUrl } from '../utils/itemUrl';

const IMAGE_SIZE = 56;
const FLASH_MS = 200;
const MAX_FLASH_ALPHA = 180; // Of 255.

/** Returns the URL of the image with this name in the battle's package, or the path itself. */
function getImageUrl(path: string): string {
  const name = path.slice(path.lastIndexOf('/') + 1).replace(/\.[^.]*$/, '');
  return UIPackage.getByName('BattleCore')?.getItemByName(name)
    ? itemUrl(`BattleCore/${name}` as ItemName)
    : path;
}

/** Shows a still image that can flash. It has no clips, so the end callback is never called. */
export class ImageAnimator extends AnimatorBase {
  readonly node = new Node();
  private readonly _loader = new UIDynamicImage();
  /** Time since the start of the flash, or -1. */
  private _flashElapsedMs = -1;

  constructor(path: string) {
    super();
    this._loader.fit = 'contain';
    this.node.addChild(this._loader.node);
    this.setSize(IMAGE_SIZE, IMAGE_SIZE);
    this._loader.url = getImageUrl(path);
  }

  override setSize(width: number, height: number): this {
    this._loader.setSize(width, height);
    this._loader.setXY(-width / 2, -height / 2);
    return this;
  }
  /** Images have no clips, so they are always `idle`. */
  override play(loop?: boolean | null, startTime?: number | null, speed?: number | null): this {
    this._animName ??= 'idle';
    return super.play(loop, startTime, speed);
  }
  override tick(dt: number): this {
    if (this._flashElapsedMs < 0) return this;
    this._flashElapsedMs += dt * this.playSpeed;
    // Rises to 1 in the first half of the flash, and falls to 0 in the second.
    const strength = Math.max(0, 1 - Math.abs((2 * this._flashElapsedMs) / FLASH_MS - 1));
    const alpha = Math.round(MAX_FLASH_ALPHA * strength);
    this.node.setMixedColor(alpha * 0x1000000 + 0xffffff); // ARGB
    if (this._flashElapsedMs >= FLASH_MS) this._flashElapsedMs = -1;
    return this;
  }
  /** Starts a white flash for any colour except 0, which ends it. */
  override setMixedColor(color: number): this {
    this._flashElapsedMs = color === 0 ? -1 : 0;
    if (color === 0) this.node.setMixedColor(0);
    return this;
  }
  override dispose(): void {
    if (this.hasDisposed()) return;
    super.dispose();
    this._loader.dispose();
    this.node.destroy();
  }
}
