import type { UIObject } from '../../../engine/ui/uiObject';
import { Tween } from '../../../framework/utils/tween';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { TILE_SIZE } from './tiles';

const DRILL_END_Y = 700;
const DRILL_MS = 700;
const HOLE_DURATION_MS = 200;
/** The explosion is drawn at half its size. */
const BLAST_SCALE = 2;

/** Plays the animations of the tools over the field. */
export class ToolEffects {
  private readonly _clips = new Set<AnimAvatarWrapper>();

  constructor(private readonly _container: UIObject) {}

  dig(x: number, y: number, done: () => void): void {
    this.play('gaozi', x, y, done); // Pickaxe.
  }
  blast(x: number, y: number, done: () => void): void {
    const blast = this.play('zhadan', x, y, done); // Bomb.
    blast.scaleX = blast.scaleY = BLAST_SCALE;
  }
  /** Moves the drill down through the whole column, and returns its clip. */
  drill(x: number, y: number, done: () => void): AnimAvatarWrapper {
    const hole = this.play('didong', x, y + TILE_SIZE / 4); // In the lower half of the cell.
    Tween.get(hole)
      .wait(HOLE_DURATION_MS)
      .call(() => this.remove(hole));
    const drill = this.play('zuantou', x, 0); // From the top of the field.
    Tween.get(drill)
      .to({ y: DRILL_END_Y }, DRILL_MS)
      .call(() => {
        this.remove(drill);
        done();
      });
    return drill;
  }
  dispose(): void {
    for (const clip of this._clips) this.remove(clip);
  }

  /** Plays a clip once and calls `onEnd`. Without `onEnd` the clip stays until it is removed. */
  private play(name: string, x: number, y: number, onEnd: (() => void) | null = null): AnimAvatarWrapper {
    const clip = new AnimAvatarWrapper().setAnimAvatar('mc', ImagePathUtils.getAniMcPath(name), name);
    clip.x = x;
    clip.y = y;
    this._container.displayObject.addChild(clip);
    this._clips.add(clip);
    if (onEnd)
      clip.playOnce(name, () => {
        this.remove(clip);
        onEnd();
      });
    return clip;
  }
  private remove(clip: AnimAvatarWrapper): void {
    Tween.removeTweens(clip);
    this._clips.delete(clip);
    clip.destroy();
  }
}
