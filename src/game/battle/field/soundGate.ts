import { getTimer } from '../../../base/getTimer';
import type { SoundChannel } from '../../../framework/assets/soundManager';
import { MusicConst } from '../../../login/utils/musicConst';

/** ms from one common sound to the next, and to the next of its kind. */
const COMMON_MS = 130;
const SAME_MS = 300;
/** What matters is heard alone for so long. */
const ALONE_MS = 350;
/** Common sounds come a little higher and lower, in turn. */
const SPEEDS = [1, 0.93, 1.07];

export interface Weight {
  /** ms between two of a kind. */
  gap?: number;
  important?: boolean;
}

/** In any tumult single blows are heard, and what matters stands out. */
class SoundGate {
  private readonly _last = new Map<string, number>();
  /** From then on there is room for common sounds. */
  private _free = Number.NEGATIVE_INFINITY;
  private _turn = 0;

  /** Null when it has no room now. */
  play(path: string, { gap = SAME_MS, important = false }: Weight = {}): SoundChannel | null {
    const now = getTimer();
    if (now - (this._last.get(path) ?? Number.NEGATIVE_INFINITY) < gap) return null;
    if (!important && now < this._free) return null;
    this._last.set(path, now);
    this._free = Math.max(this._free, now + (important ? ALONE_MS : COMMON_MS));
    return MusicConst.playSound(path, false, important ? 1 : SPEEDS[this._turn++ % SPEEDS.length]);
  }
}

/** Blows and what they do are heard together. */
export const fieldSounds = new SoundGate();
