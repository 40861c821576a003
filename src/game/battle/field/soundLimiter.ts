import { getTimer } from '../../../base/getTimer';
import { MusicConst } from '../../../framework/sounds/musicConst';
import type { SoundChannel } from '../../../framework/sounds/soundManager';

/** ms from one common sound to the next, drawn anew each time: an even beat would be heard as one. */
const COMMON_INTERVAL_MS = { least: 120, most: 320 };
/** ms from one sound to the next of its kind. */
const SAME_INTERVAL_MS = 300;
/** What matters is heard alone for so long. */
const SOLO_MS = 350;
/** Each common sound comes a little higher and lower, in turn. */
const PLAYBACK_RATES = [1, 0.93, 1.07];

export interface SoundOptions {
  /** ms between two of a kind. */
  gap?: number;
  important?: boolean;
}

/** In any tumult single blows are heard, and what matters stands out. */
class SoundLimiter {
  private readonly _last = new Map<string, { at: number; turn: number }>();
  /** The time from which on there is room for common sounds. */
  private _free = Number.NEGATIVE_INFINITY;

  /** Null when there is no room for the sound now. */
  play(path: string, { gap = SAME_INTERVAL_MS, important = false }: SoundOptions = {}): SoundChannel | null {
    const now = getTimer();
    const last = this._last.get(path) ?? { at: Number.NEGATIVE_INFINITY, turn: 0 };
    if (now - last.at < gap || (!important && now < this._free)) return null;
    this._last.set(path, { at: now, turn: last.turn + 1 });
    const { least, most } = COMMON_INTERVAL_MS;
    const room = important ? SOLO_MS : least + (most - least) * Math.random();
    this._free = Math.max(this._free, now + room);
    return MusicConst.playSound(
      path,
      false,
      important ? 1 : PLAYBACK_RATES[last.turn % PLAYBACK_RATES.length],
    );
  }
}

/** Blows and what they do are heard together. */
export const fieldSounds = new SoundLimiter();
