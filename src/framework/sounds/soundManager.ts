import type { IMediaInstance, Sound } from '@pixi/sound';
import { getTimer } from '../../base/getTimer';
import { reportOnce } from '../../base/report';
import { AssetManager, MISSING_RETRY_MS } from '../assets/assetManager';
import { readAsset } from '../assets/readAsset';

/** Safari requests a lost script only after a `fetch`. Vite adds a link for each script that is imported. */
function fetchLostScripts(): void {
  for (const { href } of document.querySelectorAll<HTMLLinkElement>('link[rel=modulepreload]'))
    fetch(href).catch(() => {});
}
/**
 * The sound library, loaded at the first user input because audio is blocked until then. If that fails, the next input
 * tries again.
 */
const soundLibrary = new Promise<typeof import('@pixi/sound')>((resolve) => {
  const loadLibrary = (): void => {
    void import('@pixi/sound').then(resolve, fetchLostScripts);
  };
  for (const type of ['pointerup', 'keydown']) globalThis.addEventListener?.(type, loadLibrary, true);
});
/**
 * Suspended while the page is hidden, and resumed after calls, a locked screen or other apps. The library itself only
 * does so from the second click on, because the first one loads it.
 */
let audioContext: AudioContext | undefined;
void soundLibrary.then(({ sound }) => {
  audioContext = (sound.context as { audioContext?: AudioContext }).audioContext;
  const updateAudioContext = (): void => {
    if (document.hidden) void audioContext?.suspend();
    else if (audioContext && audioContext.state !== 'running') void audioContext.resume();
  };
  for (const type of ['pointerup', 'pageshow', 'visibilitychange'])
    addEventListener(type, updateAudioContext, true);
});
/** Sounds are skipped if loading takes longer than this, or than their own duration. */
const MAX_START_DELAY_MS = 400;
/** Sounds are skipped while audio is suspended, because all of them would play together when it resumes. */
const isAudioSuspended = (): boolean => audioContext !== undefined && audioContext.state !== 'running';
const FADE_STEP_MS = 40;
/** Volume factor of music that isn't lowered. */
const FULL_VOLUME = 1;

/** Returns null if the sound can't be loaded, also after all retries of `readAsset`. */
async function loadSound(path: string): Promise<Sound | null> {
  const { Sound } = await soundLibrary;
  const decodeSound = ({ buffer }: Uint8Array<ArrayBuffer>): Promise<Sound> =>
    new Promise((resolve, reject) => {
      const onLoaded = (error: Error | null, sound?: Sound): void => {
        if (error) reject(error);
        else resolve(sound!);
      };
      Sound.from({ source: buffer, preload: true, loaded: onLoaded });
    });
  return readAsset(AssetManager.instance.resolveUrl(path), decodeSound).catch((error) => {
    reportOnce(`sound "${path}" can't be played: ${error.message}`);
    return null;
  });
}

/** A sound that is playing or still loading. */
export class SoundChannel {
  private _instance: IMediaInstance | null = null;
  private _isDisposed = false;

  attach(instance: IMediaInstance): void {
    if (this._isDisposed) {
      instance.stop();
      return;
    }
    this._instance = instance;
    instance.on('end', () => {
      this._isDisposed = true;
      this._instance = null;
    });
  }
  set volume(value: number) {
    if (this._instance) this._instance.volume = value;
  }
  hasDisposed(): boolean {
    return this._isDisposed;
  }
  dispose(): void {
    if (this._isDisposed) return;
    this._isDisposed = true;
    this._instance?.stop();
    this._instance = null;
  }
}

/** `volumeFactor` is the track's fraction of the music volume. */
interface MusicTrack {
  path: string;
  sound: Sound;
  volumeFactor: number;
  fadeTimer?: ReturnType<typeof setInterval>;
}

/**
 * Plays music and sounds. Browsers block audio before the first user input, so music that was requested earlier starts
 * then.
 */
export class SoundManager {
  static readonly instance = new SoundManager();
  private readonly _sounds = new Map<string, Promise<Sound | null>>();
  private readonly _playingChannels = new Map<string, Set<SoundChannel>>();
  private _music: MusicTrack | null = null;
  /** Path of the music that replaces `_music` as soon as it has loaded. */
  private _nextMusicPath: string | null = null;
  private _musicVolume = 0.5;
  private _soundVolume = 0.5;

  /** Volume from 0 to 1. */
  get musicVolume(): number {
    return this._musicVolume;
  }
  set musicVolume(value: number) {
    this._musicVolume = value;
    if (this._music) this._music.sound.volume = value * this._music.volumeFactor;
  }
  get soundVolume(): number {
    return this._soundVolume;
  }
  set soundVolume(value: number) {
    if (value === this._soundVolume) return;
    this._soundVolume = value;
    for (const channels of this._playingChannels.values())
      for (const channel of channels) channel.volume = value;
  }

  /** Plays music from its start, in a loop. When it has loaded, it replaces the previous track within `fadeMs`. */
  playMusic(path: string, _start = 0, _loops = 0, fadeMs = 500): void {
    if (this._music?.path === path) {
      // Keeps the track if another one is loading, and restores its volume if it was lowered.
      this._nextMusicPath = null;
      this.fadeMusic(FULL_VOLUME, fadeMs);
    } else if (this._nextMusicPath !== path) {
      this._nextMusicPath = path;
      void this.startNextMusic(path, fadeMs);
    }
  }
  private async startNextMusic(path: string, fadeMs: number): Promise<void> {
    await soundLibrary;
    // Several tracks may be requested before the first user input. Only the last one is worth its 700 kB.
    if (this._nextMusicPath !== path) return;
    const sound = await loadSound(path);
    // Another track was requested meanwhile, or an earlier request for this one was faster.
    if (this._nextMusicPath !== path) {
      sound?.destroy();
      return;
    }
    this._nextMusicPath = null;
    if (sound) {
      this.stopMusic(fadeMs);
      sound.volume = 0;
      sound.play({ loop: true });
      this._music = { path, sound, volumeFactor: 0 };
    }
    // If loading failed, the previous track continues, at full volume even if it was lowered.
    this.fadeMusic(FULL_VOLUME, fadeMs);
  }
  stopAllMusic(): void {
    this._nextMusicPath = null;
    this.stopMusic(/* fadeMs */ 0);
  }
  private stopMusic(fadeMs: number): void {
    const track = this._music;
    this._music = null;
    if (track) this.fadeTrack(track, 0, fadeMs);
  }
  /** Fades the music to a fraction of its volume. */
  fadeMusic(volumeFactor: number, fadeMs: number): void {
    if (this._music) this.fadeTrack(this._music, volumeFactor, fadeMs);
  }
  private fadeTrack(track: MusicTrack, volumeFactor: number, fadeMs: number): void {
    clearInterval(track.fadeTimer);
    const step = ((volumeFactor - track.volumeFactor) * FADE_STEP_MS) / Math.max(fadeMs, FADE_STEP_MS);
    track.fadeTimer = setInterval(() => {
      const isFinished = Math.abs(volumeFactor - track.volumeFactor) <= Math.abs(step);
      track.volumeFactor = isFinished ? volumeFactor : track.volumeFactor + step;
      track.sound.volume = this._musicVolume * track.volumeFactor;
      if (!isFinished) return;
      clearInterval(track.fadeTimer);
      // Frees stopped music, because it takes much memory.
      if (track !== this._music) track.sound.destroy();
    }, FADE_STEP_MS);
  }

  /** Plays a sound. With `loops` 0 it repeats until it is stopped; `speed` 2 is an octave higher. */
  playSound(path: string, _start = 0, loops = 1, speed = 1): SoundChannel {
    const channel = new SoundChannel();
    const channels = this._playingChannels.get(path) ?? new Set();
    this._playingChannels.set(path, channels);
    for (const oldChannel of channels) if (oldChannel.hasDisposed()) channels.delete(oldChannel);
    channels.add(channel);
    const isLoop = loops === 0;
    const requestedAt = getTimer();
    void this.load(path).then(async (sound) => {
      if (!sound) {
        channel.dispose();
        return;
      }
      const isLate = getTimer() - requestedAt > Math.max(MAX_START_DELAY_MS, sound.duration * 1000);
      // Loops are useful even if they start late.
      const isSkipped = !isLoop && (isLate || isAudioSuspended());
      if (isSkipped) channel.dispose();
      else if (!channel.hasDisposed())
        channel.attach(await sound.play({ loop: isLoop, volume: this._soundVolume, speed }));
    });
    return channel;
  }

  /** Preloads a sound, so that it starts without delay. */
  load(path: string): Promise<Sound | null> {
    const knownSound = this._sounds.get(path);
    if (knownSound) return knownSound;
    const pendingSound = loadSound(path);
    this._sounds.set(path, pendingSound);
    // A failed sound is only retried later, because battles play the same sounds several times per second.
    void pendingSound.then((sound) => {
      if (!sound) setTimeout(() => this._sounds.delete(path), MISSING_RETRY_MS);
    });
    return pendingSound;
  }

  // All below is unused so far, meant for screens that stop sounds early.
  stopSound(path: string): void {
    for (const channel of this._playingChannels.get(path) ?? []) channel.dispose();
    this._playingChannels.delete(path);
  }
  stopAllSound(): void {
    for (const path of [...this._playingChannels.keys()]) this.stopSound(path);
  }
}
