import { getTimer } from '../../../base/getTimer';
import type { SoundChannel } from '../../../framework/assets/soundManager';
import { MusicConst } from '../../../login/utils/musicConst';

/** All sounds of the field within this time; more would only be noise. */
const WINDOW_MS = 120;
const MOST = 4;

/** Many equal blows at once are heard as one. */
class SoundGate {
  private readonly _last = new Map<string, number>();
  private _recent: number[] = [];

  /** Null when it was heard less than `gap` ms ago, or too much else sounds. Important sounds always have room. */
  play(path: string, gap: number, important = false): SoundChannel | null {
    const now = getTimer();
    this._recent = this._recent.filter((time) => now - time < WINDOW_MS);
    if (now - (this._last.get(path) ?? Number.NEGATIVE_INFINITY) < gap) return null;
    if (!important && this._recent.length >= MOST) return null;
    this._last.set(path, now);
    this._recent.push(now);
    return MusicConst.playSound(path);
  }
}

/** Blows and what they do are heard together. */
export const fieldSounds = new SoundGate();
