import { afterAll, beforeAll, expect, it, vi } from 'vitest';

interface FakeSound {
  name: string;
  volume: number;
  /** In seconds. */
  duration: number;
  play: (options: object) => { on(): void; stop(): void };
  destroy(): void;
}
const log: string[] = [];
let touch = (): void => {};
/** What does not come, and what was played last. */
let lost = '';
let music: FakeSound | undefined;
const context = vi.hoisted(() => ({ state: 'running', suspend: async () => {}, resume: async () => {} }));

vi.mock('@pixi/sound', () => ({
  sound: { context: { audioContext: context } },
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
        music = sound;
        return { on: () => {}, stop };
      };
      const duration = name === 'fanfare' ? 4 : 0.1;
      const sound: FakeSound = { name, volume: 1, duration, play, destroy: stop };
      loaded(name === lost ? new Error('lost') : null, sound);
    },
  },
}));

beforeAll(() => {
  vi.useFakeTimers();
  vi.stubGlobal('addEventListener', (_type: string, listener: () => void) => {
    touch = listener;
  });
  vi.stubGlobal('fetch', async (name: string) => new Response(name));
});
afterAll(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('the music asked for last begins with the first touch, sounds that missed their moment do not', async () => {
  const { SoundManager } = await import('./soundManager');
  const sounds = new SoundManager();
  sounds.playMusic('menu');
  sounds.playMusic('battle');
  const late = sounds.playSound('click');
  sounds.playSound('fire', 0, 0);
  sounds.playSound('fanfare');
  await vi.advanceTimersByTimeAsync(1000);
  expect(log).toEqual([]);
  touch();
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
  context.state = 'suspended';
  sounds.playSound('click');
  await vi.advanceTimersByTimeAsync(10);
  expect(log).toEqual([]);
});

it('music that does not come leaves the one before as loud as it was, and is asked for again', async () => {
  const { SoundManager } = await import('./soundManager');
  const sounds = new SoundManager();
  sounds.playMusic('battle');
  await vi.advanceTimersByTimeAsync(1000);
  sounds.fadeMusic(0.2, 100);
  lost = 'home';
  sounds.playMusic('home');
  await vi.advanceTimersByTimeAsync(5000);
  expect(music?.volume).toBe(0.5);
  lost = '';
  await vi.advanceTimersByTimeAsync(5000);
  expect(music).toMatchObject({ name: 'home', volume: 0.5 });
});
