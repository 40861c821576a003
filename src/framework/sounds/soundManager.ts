// Music and sounds. Browsers play nothing before the first touch: music that was asked for until then begins with it.

import type { IMediaInstance, Sound } from '@pixi/sound';
import { getTimer } from '../../base/getTimer';
import { reportOnce } from '../../base/report';
import { AssetManager, MISSING_RETRY_MS } from '../assets/assetManager';
import { readAsset } from '../assets/readAsset';

const LIBRARY_RETRY_MS = 3000;
/** The sound library is not needed, and must not start, before the page may play anything. */
const soundLibrary = new Promise<typeof import('@pixi/sound')>((resolve) => {
  const start = (): void => {
    import('@pixi/sound').then(resolve).catch(() => setTimeout(start, LIBRARY_RETRY_MS));
  };
  for (const type of ['pointerup', 'keydown'])
    globalThis.addEventListener?.(type, start, { once: true, capture: true });
});
/** Calls, a locked screen and other apps interrupt the page's sound; some phones give it back only when asked. The
 * library itself silences a hidden page only after a second press. */
let audioContext: AudioContext | undefined;
void soundLibrary.then(({ sound }) => {
  ({ audioContext } = sound.context as { audioContext?: AudioContext });
  const follow = (): void => {
    if (document.hidden) void audioContext?.suspend();
    else if (audioContext && audioContext.state !== 'running') void audioContext.resume();
  };
  for (const type of ['pointerup', 'pageshow', 'visibilitychange']) addEventListener(type, follow, true);
});
/** A sound that can't begin within this time, or its own length, has lost its moment. */
const MAX_START_DELAY_MS = 400;
/** A silenced page would keep all sounds, and play them together when it is heard again. */
const isSilenced = (): boolean => audioContext !== undefined && audioContext.state !== 'running';
/** Music that did not come is asked for again after a pause; the next one is twice as long. */
const MUSIC_RETRY_MS = 5000;
const FADE_STEP_MS = 40;

async function loadSound(path: string): Promise<Sound | null> {
  const { Sound } = await soundLibrary;
  const read = ({ buffer }: Uint8Array<ArrayBuffer>): Promise<Sound> =>
    new Promise((resolve, reject) => {
      const loaded = (error: Error | null, sound?: Sound): void => (error ? reject(error) : resolve(sound!));
      Sound.from({ source: buffer, preload: true, loaded });
    });
  return readAsset(AssetManager.instance.resolveUrl(path), read).catch((error) => {
    reportOnce(`sound "${path}" can't be played: ${error.message}`);
    return null;
  });
}

/** One sound that is playing, or still loading. */
export class SoundChannel {
  private _instance: IMediaInstance | null = null;
  private _disposed = false;

  attach(instance: IMediaInstance): void {
    if (this._disposed) {
      instance.stop();
      return;
    }
    this._instance = instance;
    instance.on('end', () => {
      this._disposed = true;
      this._instance = null;
    });
  }
  set volume(value: number) {
    if (this._instance) this._instance.volume = value;
  }
  hasDisposed(): boolean {
    return this._disposed;
  }
  dispose(): void {
    if (this._disposed) return;
    this._disposed = true;
    this._instance?.stop();
    this._instance = null;
  }
}

/** A piece of music that sounds, and how much of the music's volume it has. */
interface MusicTrack {
  path: string;
  sound: Sound;
  share: number;
  timer?: ReturnType<typeof setInterval>;
}

export class SoundManager {
  static readonly instance = new SoundManager();
  private readonly _sounds = new Map<string, Promise<Sound | null>>();
  private readonly _playing = new Map<string, Set<SoundChannel>>();
  /** The piece that was asked for last; its file may still be on its way. */
  private _wanted: string | null = null;
  private _music: MusicTrack | null = null;
  private _musicVolume = 0.5;
  private _soundVolume = 0.5;

  /** 0 to 1. */
  get musicVolume(): number {
    return this._musicVolume;
  }
  set musicVolume(value: number) {
    this._musicVolume = value;
    if (this._music) this._music.sound.volume = value * this._music.share;
  }
  get soundVolume(): number {
    return this._soundVolume;
  }
  set soundVolume(value: number) {
    if (value === this._soundVolume) return;
    this._soundVolume = value;
    for (const channels of this._playing.values()) for (const channel of channels) channel.volume = value;
  }

  /** One piece at a time, in a loop. When it is there, it takes the place of the one before within `fade` ms. */
  playMusic(path: string, _start = 0, _loops = 0, fade = 500): void {
    if (this._music?.path === path) this.fadeMusic(1, fade);
    if (this._wanted === path) return;
    this._wanted = path;
    if (this._music?.path !== path) void this.fetchMusic(path, fade);
  }
  private async fetchMusic(path: string, fade: number, retry = MUSIC_RETRY_MS): Promise<void> {
    const sound = await loadSound(path);
    if (this._wanted !== path || this._music?.path === path) {
      sound?.destroy();
      return;
    }
    if (sound) {
      this.fadeMusic(0, fade);
      sound.volume = 0;
      sound.play({ loop: true });
      this._music = { path, sound, share: 0 };
    } else
      setTimeout(() => {
        if (this._wanted === path) void this.fetchMusic(path, fade, 2 * retry);
      }, retry);
    // The new piece, or the one before for as long as it must do.
    this.fadeMusic(1, fade);
  }
  /** What sounds now goes to this share of its volume; at 0 it ends. Music takes much memory: it is not kept. */
  fadeMusic(share: number, ms: number): void {
    const piece = this._music;
    if (!piece) return;
    clearInterval(piece.timer);
    if (share === 0) this._music = null;
    const step = ((share - piece.share) * FADE_STEP_MS) / Math.max(ms, FADE_STEP_MS);
    piece.timer = setInterval(() => {
      const left = share - piece.share;
      const arrives = Math.abs(left) <= Math.abs(step);
      piece.share = arrives ? share : piece.share + step;
      if (arrives) clearInterval(piece.timer);
      if (arrives && share === 0) piece.sound.destroy();
      else piece.sound.volume = this._musicVolume * piece.share;
    }, FADE_STEP_MS);
  }
  stopAllMusic(): void {
    this._wanted = null;
    this.fadeMusic(0, 0);
  }

  /** `loops` 0: until it is stopped. `speed` 2 sounds an octave higher. */
  playSound(path: string, _start = 0, loops = 1, speed = 1): SoundChannel {
    const channel = new SoundChannel();
    const playing = this._playing.get(path) ?? new Set();
    this._playing.set(path, playing);
    for (const old of playing) if (old.hasDisposed()) playing.delete(old);
    playing.add(channel);
    const asked = getTimer();
    void this.load(path).then(async (sound) => {
      const late = sound && getTimer() - asked > Math.max(MAX_START_DELAY_MS, sound.duration * 1000);
      if (!sound || (loops > 0 && (late || isSilenced()))) channel.dispose();
      else if (!channel.hasDisposed())
        channel.attach(await sound.play({ loop: loops === 0, volume: this._soundVolume, speed }));
    });
    return channel;
  }

  /** Fetches a sound beforehand, so that it begins at once when it is played. */
  load(path: string): Promise<Sound | null> {
    let loading = this._sounds.get(path);
    if (!loading) {
      loading = loadSound(path);
      this._sounds.set(path, loading);
      // What is missing may be there the next time.
      void loading.then((sound) => sound ?? setTimeout(() => this._sounds.delete(path), MISSING_RETRY_MS));
    }
    return loading;
  }

  // Unused so far: for screens that end sounds before they are over.
  stopSound(path: string): void {
    for (const channel of this._playing.get(path) ?? []) channel.dispose();
    this._playing.delete(path);
  }
  stopAllSound(): void {
    for (const path of [...this._playing.keys()]) this.stopSound(path);
  }
}
