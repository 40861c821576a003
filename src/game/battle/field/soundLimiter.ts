import { getTimer } from '../../../base/getTimer';
import { MusicConst } from '../../../framework/sounds/musicConst';
import type { SoundChannel } from '../../../framework/sounds/soundManager';

/** Random interval between common sounds. A constant one would sound like a beat. */
const COMMON_INTERVAL_MS = { min: 120, max: 320 };
/** Minimum interval between sounds of the same file. */
const SAME_FILE_INTERVAL_MS = 300;
/** Time without common sounds after an important one. */
const IMPORTANT_INTERVAL_MS = 350;
/** Common sounds vary in pitch: each play of a file uses the next rate. */
const PLAYBACK_RATES = [1, 0.93, 1.07];

export interface SoundOptions {
  /** Minimum interval in ms between sounds of this file. */
  minIntervalMs?: number;
  isImportant?: boolean;
}

/** Limits the number of sounds, so that single hits and important events stay audible. */
class SoundLimiter {
  private readonly _recentPlays = new Map<string, { time: number; count: number }>();
  /** Time from which the next common sound may be played. */
  private _nextCommonTime = Number.NEGATIVE_INFINITY;

  /** Plays a sound. Returns null if it is too early for it. */
  play(
    path: string,
    { minIntervalMs = SAME_FILE_INTERVAL_MS, isImportant = false }: SoundOptions = {},
  ): SoundChannel | null {
    const now = getTimer();
    const lastPlay = this._recentPlays.get(path) ?? { time: Number.NEGATIVE_INFINITY, count: 0 };
    if (now - lastPlay.time < minIntervalMs) return null;
    if (!isImportant && now < this._nextCommonTime) return null;
    this._recentPlays.set(path, { time: now, count: lastPlay.count + 1 });
    const { min, max } = COMMON_INTERVAL_MS;
    const intervalMs = isImportant ? IMPORTANT_INTERVAL_MS : min + (max - min) * Math.random();
    this._nextCommonTime = Math.max(this._nextCommonTime, now + intervalMs);
    const playbackRate = isImportant ? 1 : PLAYBACK_RATES[lastPlay.count % PLAYBACK_RATES.length];
    return MusicConst.playSound(path, /* loop */ false, playbackRate);
  }
}

/** Shared by the sounds of skills and of battle events. */
export const battleSoundLimiter = new SoundLimiter();
