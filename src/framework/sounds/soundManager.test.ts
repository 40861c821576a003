import { afterAll, beforeAll, expect, it, vi } from 'vitest';

interface FakeSound {
  name: string;
  volume: number;
  /** Seconds. */
  duration: number;
  play: (options: object) => { on(): void; stop(): void };
  destroy(): void;
}
const log: string[] = [];
let fireUserInput = (): void => {};
/** Name of the sound that can't be loaded. */
let failingName = '';
let lastSound: FakeSound | undefined;
const audioContext = vi.hoisted(() => ({
  state: 'running',
  suspend: async () => {},
  resume: async () => {},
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
      const play = () => {
        log.push(`${name} plays`);
        lastSound = sound;
        return { on: () => {}, stop };
      };
      const duration = name === 'fanfare' ? 4 : 0.1;
      const sound: FakeSound = { name, volume: 1, duration, play, destroy: stop };
      loaded(name === failingName ? new Error('lost') : null, sound);
    },
  },
}));

beforeAll(() => {
  vi.useFakeTimers();
  vi.stubGlobal('addEventListener', (_type: string, listener: () => void) => {
    fireUserInput = listener;
  });
  vi.stubGlobal('fetch', async (name: string) => new Response(name));
});
afterAll(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('starts the last requested lastSound at the first user input, and skips sounds that are late', async () => {
  const { SoundManager } = await import('./soundManager');
  const sounds = new SoundManager();
  sounds.playMusic('menu');
  sounds.playMusic('battle');
  const late = sounds.playSound('click');
  sounds.playSound('fire', 0, 0);
  sounds.playSound('fanfare');
  await vi.advanceTimersByTimeAsync(1000);
  expect(log).toEqual([]);
  fireUserInput();
  await vi.advanceTimersByTimeAsync(1000);
  expect([...log].sort()).toEqual(['battle plays', 'fanfare plays', 'fire plays', 'menu stops']);
  expect(late.hasDisposed()).toBe(true);
  log.length = 0;
  sounds.playSound('click');
  await vi.advanceTimersByTimeAsync(10);
  sounds.stopSound('fire');
  expect(log).toEqual(['click plays', 'fire stops']);
  log.length = 0;
  sounds.playMusic('home');
  await vi.advanceTimersByTimeAsync(300);
  expect(log).toEqual(['home plays']);
  await vi.advanceTimersByTimeAsync(300);
  sounds.stopAllMusic();
  await vi.advanceTimersByTimeAsync(100);
  expect(log).toEqual(['home plays', 'battle stops', 'home stops']);

  log.length = 0;
  audioContext.state = 'suspended';
  sounds.playSound('click');
  await vi.advanceTimersByTimeAsync(10);
  expect(log).toEqual([]);
});

it('restores the volume of the previous lastSound if the next track fails, and retries that track', async () => {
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
  expect(lastSound?.volume).toBe(0.5);
  failingName = '';
  await vi.advanceTimersByTimeAsync(5000);
  expect(lastSound).toMatchObject({ name: 'home', volume: 0.5 });
});
