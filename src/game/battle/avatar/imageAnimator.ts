import { AnimatorBase } from '../../../engine/anim/animator';
import { Node } from '../../../engine/display/node';
import { UILoader } from '../../../engine/ui/uiLoader';
import { UIPackage } from '../../../engine/ui/uiPackage';
import { type ItemName, itemUrl } from '../../utils/itemUrl';

const SIZE = 56;
const FLASH_MS = 200;
const FLASH_STRENGTH = 180;

/** The picture of this name in the battle's package, or the file itself. */
function addressOf(path: string): string {
  const name = path.slice(path.lastIndexOf('/') + 1).replace(/\.[^.]*$/, '');
  return UIPackage.getByName('BattleCore')?.getItemByName(name)
    ? itemUrl(`BattleCore/${name}` as ItemName)
    : path;
}

/** Shows one still picture. It can flash, but has no clips: nobody is told the end of one. */
export class ImageAnimator extends AnimatorBase {
  readonly node = new Node();
  private readonly _loader = new UILoader();
  private _flash = -1;

  constructor(path: string) {
    super();
    this._loader.fit = 'contain';
    this.node.addChild(this._loader.node);
    this.setSize(SIZE, SIZE);
    this._loader.url = addressOf(path);
  }

  override setSize(width: number, height: number): this {
    this._loader.setSize(width, height);
    this._loader.setXY(-width / 2, -height / 2);
    return this;
  }
  override play(loop?: boolean | null, startTime?: number | null, speed?: number | null): this {
    this._animName ??= 'idle';
    return super.play(loop, startTime, speed);
  }
  override tick(dt: number): this {
    if (this._flash < 0) return this;
    this._flash += dt * this.playSpeed;
    const share = 1 - Math.abs((2 * this._flash) / FLASH_MS - 1);
    if (this._flash >= FLASH_MS) this._flash = -1;
    const alpha = this._flash < 0 ? 0 : Math.round(FLASH_STRENGTH * share);
    this.node.setMixedColor(alpha * 0x1000000 + 0xffffff);
    return this;
  }
  /** Any colour begins a flash, 0 ends it. */
  override setMixedColor(color: number): this {
    this._flash = color === 0 ? -1 : 0;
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
