import { afterAll, beforeAll, expect, it, vi } from 'vitest';

interface PlayOptions {
  loop: boolean;
  volume?: number;
  speed?: number;
}
interface FakeSound {
  name: string;
  volume: number;
  /** Seconds. */
  duration: number;
  play: (options: PlayOptions) => object;
  destroy(): void;
}
const log: string[] = [];
/** Listeners of the page, by event type. */
const pageListeners: Record<string, () => void> = {};
/** Name of the sound that can't be loaded. */
let failingName = '';
let lastSound: FakeSound | undefined;
let lastInstance: { volume: number; stop(): void; on(type: string, listener: () => void): void } | undefined;
let endLastSound = (): void => {};
const audioContext = vi.hoisted(() => ({
  state: 'running',
  async suspend() {
    this.state = 'suspended';
  },
  async resume() {
    this.state = 'running';
  },
}));

vi.mock('@pixi/sound', () => ({
  sound: { context: { audioContext } },
  Sound: {
    from({
      source,
      loaded,
    }: {
      source: ArrayBuffer;
      loaded: (error: Error | null, sound: FakeSound) => void;
    }) {
      const name = new TextDecoder().decode(source);
      const stop = () => void log.push(`${name} stops`);
      const play = ({ loop, volume = 1, speed = 1 }: PlayOptions) => {
        log.push(`${name} plays${loop ? ' in a loop' : ''}${speed === 1 ? '' : `, speed ${speed}`}`);
        lastSound = sound;
        lastInstance = {
          volume,
          stop,
          on: (_type, listener) => {
            endLastSound = listener;
          },
        };
        return lastInstance;
      };
      const duration = name === 'fanfare' ? 4 : 0.1;
      const sound: FakeSound = { name, volume: 1, duration, play, destroy: stop };
      loaded(name === failingName ? new Error('lost') : null, sound);
    },
  },
}));

beforeAll(() => {
  vi.useFakeTimers();
  vi.stubGlobal('addEventListener', (type: string, listener: () => void) => {
    pageListeners[type] = listener;
  });
  vi.stubGlobal('fetch', async (name: string) => new Response(name));
});
afterAll(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('starts the last requested music at the first user input, and skips sounds that are late', async () => {
  const { SoundManager } = await import('./soundManager');
  const sounds = new SoundManager();
  sounds.playMusic('menu');
  sounds.playMusic('battle');
  const late = sounds.playSound('click');
  sounds.playSound('fire', 0, 0);
  sounds.playSound('fanfare');
  await vi.advanceTimersByTimeAsync(1000);
  expect(log).toEqual([]);
  pageListeners.pointerup();
  await vi.advanceTimersByTimeAsync(1000);
  // The other music isn't even loaded.
  expect([...log].sort()).toEqual(['battle plays in a loop', 'fanfare plays', 'fire plays in a loop']);
  expect(late.hasDisposed()).toBe(true);
  log.length = 0;
  sounds.playSound('click');
  await vi.advanceTimersByTimeAsync(10);
  sounds.stopSound('fire');
  expect(log).toEqual(['click plays', 'fire stops']);
  log.length = 0;
  sounds.playMusic('home');
  await vi.advanceTimersByTimeAsync(300);
  expect(log).toEqual(['home plays in a loop']);
  await vi.advanceTimersByTimeAsync(300);
  sounds.stopAllMusic();
  await vi.advanceTimersByTimeAsync(100);
  expect(log).toEqual(['home plays in a loop', 'battle stops', 'home stops']);

  log.length = 0;
  vi.stubGlobal('document', { hidden: true });
  pageListeners.visibilitychange();
  sounds.playSound('click');
  await vi.advanceTimersByTimeAsync(10);
  expect(log).toEqual([]);
  vi.stubGlobal('document', { hidden: false });
  pageListeners.pageshow();
  const channel = sounds.playSound('click');
  await vi.advanceTimersByTimeAsync(10);
  expect([...log, channel.hasDisposed()]).toEqual(['click plays', false]);
  endLastSound();
  expect(channel.hasDisposed()).toBe(true);
});

it('restores the volume of the previous track if the next one fails, until that one is requested again', async () => {
  const { SoundManager } = await import('./soundManager');
  const sounds = new SoundManager();
  sounds.playMusic('battle');
  await vi.advanceTimersByTimeAsync(1000);
  sounds.fadeMusic(0.2, 100);
  await vi.advanceTimersByTimeAsync(200);
  // The player's setting applies to the lowered volume, too.
  sounds.musicVolume = 1;
  expect(lastSound?.volume).toBeCloseTo(0.2);
  sounds.musicVolume = 0.5;
  failingName = 'home';
  sounds.playMusic('home');
  await vi.advanceTimersByTimeAsync(5000);
  expect(lastSound).toMatchObject({ name: 'battle', volume: 0.5 });
  failingName = '';
  sounds.playMusic('home');
  await vi.advanceTimersByTimeAsync(5000);
  expect(lastSound).toMatchObject({ name: 'home', volume: 0.5 });
});

it('plays with the settings of the player, which also change what is playing', async () => {
  const { MusicConst } = await import('./musicConst');
  log.length = 0;
  const pass = async (): Promise<string[]> => {
    await vi.advanceTimersByTimeAsync(1000);
    return log.splice(0);
  };
  // Both are muted until the settings arrive.
  MusicConst.updateBgPath('menu');
  MusicConst.playMusic('menu');
  expect([MusicConst.playSound('click'), ...(await pass())]).toEqual([null]);
  MusicConst.isMusicClosed = false;
  expect(await pass()).toEqual(['res/sound/menu.mp3 plays in a loop']);
  MusicConst.musicVolume = 0.8;
  expect(lastSound?.volume).toBe(0.8);
  MusicConst.isSoundClosed = false;
  MusicConst.soundVolume = 0.3;
  failingName = 'horn';
  MusicConst.playSound('horn');
  MusicConst.playSound('fire', /* loop */ true, /* speed */ 2);
  expect([...(await pass()), lastInstance?.volume]).toEqual(['fire plays in a loop, speed 2', 0.3]);
  MusicConst.soundVolume = 0.4;
  expect(lastInstance?.volume).toBe(0.4);
  // Battles play the same sound again and again, so a lost one isn't requested each time, but only after a while.
  await vi.advanceTimersByTimeAsync(1000);
  failingName = '';
  MusicConst.playSound('horn');
  expect(await pass()).toEqual([]);
  await vi.advanceTimersByTimeAsync(10_000);
  MusicConst.playSound('horn');
  expect(await pass()).toEqual(['horn plays']);
  MusicConst.isMusicClosed = true;
  expect(await pass()).toEqual(['res/sound/menu.mp3 stops']);
});
