import { getTimer } from '../../base/getTimer';
import type { Node } from '../../engine/display/node';
import { MusicConst } from '../../framework/sounds/musicConst';
import { ImagePathUtils } from '../utils/imagePathUtils';
import { showPlainTip } from '../utils/tips';
import { AnimAvatarWrapper } from './animAvatarWrapper';

const MAX_QUALITY = 6;
const MERGE_WINDOW_MS = 350;
let last = { quality: 0, at: Number.NEGATIVE_INFINITY };

/** Plays notes, which climb higher the better something is. Of several things at once only the best is heard. */
export function playRewardSound(quality: number): void {
  const at = getTimer();
  if (at - last.at < MERGE_WINDOW_MS && quality <= last.quality) return;
  last = { quality, at };
  MusicConst.playSound(MusicConst.getMusicPath(`reward${Math.min(quality, MAX_QUALITY)}`));
}

/** Plays the simplest notes and shows a short tip, for steps that are taken often. */
export function showSuccessTip(text: string): void {
  playRewardSound(1);
  showPlainTip(text);
}

/** Falling paper and a title over good news. They begin with a burst and go on quietly. */
export class Fanfare {
  private _title: AnimAvatarWrapper | null = null;

  constructor(private readonly _place: { displayObject: Node }) {}
  /** Shows the title with this name. Quality 0 makes no sound. */
  play(name: string, quality: number): void {
    this.clear();
    if (quality > 0) playRewardSound(quality);
    const path = ImagePathUtils.getAniSpinePath('jiesuan', 'duanzao');
    const title = new AnimAvatarWrapper().setAnimAvatar('spn', path, name);
    title.playAnim(name, false, () => title.playAnim(`${name}_loop`, true));
    this._title = title;
    this._place.displayObject.addChild(title);
  }
  clear(): void {
    this._title?.destroy();
    this._title = null;
  }
}
