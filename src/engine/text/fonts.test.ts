import { afterEach, expect, it, vi } from 'vitest';
import { ensureFonts, setRemainingFonts, setStartupFonts, whenFontsArrive } from './fonts';
import { measureText } from './measure';

afterEach(() => vi.unstubAllGlobals());

it('a letter waits for the first of its fonts, though a later one is there', async () => {
  const fetched: string[] = [];
  class FontFace {
    load = async (): Promise<this> => this;
  }
  const read: Parameters<typeof setStartupFonts>[1] = async (file, face) =>
    face(new Uint8Array(fetched.push(file)));
  const narrow = { measureText: () => ({ width: 60 }) };
  vi.stubGlobal('document', { fonts: new Set(), createElement: () => ({ getContext: () => narrow }) });
  vi.stubGlobal('FontFace', FontFace);
  const arrived = (): Promise<void> => new Promise((done) => whenFontsArrive(() => done(), false));
  const family = (name: string, file: string) => ({
    family: name,
    slices: [{ range: (0x52cb).toString(36), files: { 400: file, 500: file, 700: file } }],
  });
  await setStartupFonts({ fonts: [], families: [] }, read, () => {});
  setRemainingFonts([family('MaokenAssortedSans', 'round'), family('Noto Sans SC', 'plain')]);

  expect(ensureFonts('body', 500, '勋')).toBe(false);
  // A device without such letters has narrow boxes for them: its bubbles would be too short.
  expect(measureText('勋', 'body', 20, 500)).toBe(20);
  await arrived();
  expect(ensureFonts('body', 500, '勋')).toBe(true);
  expect(ensureFonts('display', 400, '勋')).toBe(false);
  await arrived();
  expect(ensureFonts('display', 400, '勋')).toBe(true);
  expect(fetched).toEqual(['plain', 'round']);
});

it('a device font takes the place of letters only when their file stays away', () => {
  vi.useFakeTimers();
  const heard: boolean[] = [];
  const wait = () => whenFontsArrive((late) => heard.push(late), true);
  wait();
  vi.advanceTimersByTime(2900);
  setRemainingFonts([]);
  // These files have come, and their letters are in others.
  wait();
  vi.advanceTimersByTime(2900);
  expect(heard).toEqual([false]);
  vi.advanceTimersByTime(100);
  expect(heard).toEqual([false, true]);
  vi.useRealTimers();
});
