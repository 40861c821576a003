import { getTimer } from '../../base/getTimer';
import type { Node } from '../../engine/display/node';
import { MusicConst } from '../../framework/sounds/musicConst';
import { ImagePathUtils } from '../utils/imagePathUtils';
import { showPlainToast } from '../utils/toasts';
import { AnimAvatarWrapper } from './animAvatarWrapper';

const MAX_QUALITY = 6;
const MERGE_WINDOW_MS = 350;
let lastSound = { quality: 0, time: Number.NEGATIVE_INFINITY };

/** Pass this as the quality of a `SuccessTitle` without a sound. */
export const NO_SOUND = 0;

/** Plays a sound that is higher for better qualities. Only the best of several simultaneous rewards is audible. */
export function playRewardSound(quality: number): void {
  const time = getTimer();
  if (time - lastSound.time < MERGE_WINDOW_MS && quality <= lastSound.quality) return;
  lastSound = { quality, time };
  MusicConst.playSound(MusicConst.getMusicPath(`reward${Math.min(quality, MAX_QUALITY)}`));
}

/** Plays the sound of the lowest quality and shows a toast, for frequent actions. */
export function showSuccessToast(text: string): void {
  playRewardSound(1);
  showPlainToast(text);
}

/** Shows confetti and a title for good news. A burst is followed by a quiet loop. */
export class SuccessTitle {
  private _title: AnimAvatarWrapper | null = null;

  constructor(private readonly _parent: { displayObject: Node }) {}
  /** Shows the title with this name, and plays the sound of a quality. */
  play(name: string, quality: number): void {
    this.clear();
    if (quality !== NO_SOUND) playRewardSound(quality);
    const path = ImagePathUtils.getAniSpinePath('jiesuan', 'duanzao');
    const title = new AnimAvatarWrapper().setAnimAvatar('spn', path, name);
    title.playOnce(name, () => title.loopAnim(`${name}_loop`));
    this._title = title;
    this._parent.displayObject.addChild(title);
  }
  clear(): void {
    this._title?.destroy();
    this._title = null;
  }
}
