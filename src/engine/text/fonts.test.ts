import { afterEach, expect, it, vi } from 'vitest';
import { flushRedraws } from '../display/redraw';
import { Stage } from '../display/stage';
import { TextNode } from '../display/textNode';
import {
  ensureFonts,
  redrawAfterFontLoad,
  setRemainingFonts,
  setStartupFonts,
  usesDeviceFonts,
} from './fonts';
import { encodeRanges } from './fontTable';
import { measureText } from './measure';

// Only the layout of texts is tested, not their glyphs.
vi.mock('./typeset', () => ({ typeset: () => [] }));
afterEach(() => vi.unstubAllGlobals());

it('waits for the preferred font of a character, even if another one has loaded', async () => {
  const fetched: string[] = [];
  class FontFace {
    load = async (): Promise<this> => this;
  }
  const fetcher: Parameters<typeof setStartupFonts>[1] = async (file, createFace) =>
    createFace(new Uint8Array(fetched.push(file)));
  let width = 40;
  const context = { measureText: () => ({ width }) };
  vi.stubGlobal('document', { fonts: new Set(), createElement: () => ({ getContext: () => context }) });
  vi.stubGlobal('FontFace', FontFace);
  const waitForFonts = (): Promise<void> => new Promise((done) => redrawAfterFontLoad(done));
  const range = encodeRanges([...' ★'].map((char) => [char.charCodeAt(0), char.charCodeAt(0)]));
  const createFamily = (name: string, file: string) => ({
    family: name,
    subsets: [{ range, files: { 400: file, 500: file, 700: file } }],
  });
  const requestFonts = vi.fn();
  await setStartupFonts({ fonts: [], families: [createFamily('Startup', 'other')] }, fetcher, requestFonts);
  expect([ensureFonts('body', 500, '★'), requestFonts.mock.calls.length]).toEqual([false, 1]);
  setRemainingFonts([createFamily('MaokenAssortedSans', 'round'), createFamily('Noto Sans SC', 'plain')]);

  expect(ensureFonts('body', 500, ' ★')).toBe(false);
  // Devices without Chinese fonts draw narrow boxes, so that measured widths would be too small.
  expect([...' 勋'].map((char) => measureText(char, 'body', 20, 500))).toEqual([8, 20]);
  const [text, measuredText] = [0, 1].map(() => new TextNode({ font: 'body', weight: 500 }));
  text.text = measuredText.text = '★';
  text.onResized = vi.fn();
  await waitForFonts();
  width = 60;
  // Texts are laid out again before they request their fonts again.
  expect([...' ★'].map((char) => measureText(char, 'body', 20, 500))).toEqual([12, 12]);
  expect(ensureFonts('body', 500, '★')).toBe(true);
  // The texts were measured before another one loaded their font.
  expect(measuredText.textWidth).toBe(12);
  new Stage().addChild(text);
  flushRedraws();
  expect(text.width).toBe(12);
  expect(text.onResized).toHaveBeenCalledOnce();
  expect(ensureFonts('display', 400, '★')).toBe(false);
  await waitForFonts();
  expect(ensureFonts('display', 400, '★')).toBe(true);
  expect(fetched).toEqual(['plain', 'round']);
});

it('falls back to a device font only after a timeout', () => {
  vi.useFakeTimers();
  const calls: boolean[] = [];
  const wait = () => redrawAfterFontLoad(() => calls.push(usesDeviceFonts()));
  wait();
  vi.advanceTimersByTime(2900);
  setRemainingFonts([]);
  // Loaded fonts restart the timeout for texts that are still incomplete.
  wait();
  vi.advanceTimersByTime(2900);
  expect(calls).toEqual([false]);
  vi.advanceTimersByTime(100);
  expect(calls).toEqual([false, true]);
  vi.useRealTimers();
});
