import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../base/report';
import { Stage } from '../display/stage';
import { TextNode } from '../display/textNode';
import { flushRedraws } from '../render/redraw';
import { ensureFonts, setRemainingFonts, setStartupFonts } from './fonts';
import { encodeRanges, type FontFamily } from './fontTable';
import { getGlyphSet } from './glyphs';
import { measureText } from './measure';
import { typeset } from './typeset';

// Only the layout of texts is tested, not their glyphs.
vi.mock('./typeset', () => ({ typeset: vi.fn(() => []) }));

/** Width of all characters that are measured on the canvas. */
let charWidth = 40;
class FontFace {
  load = async (): Promise<this> => this;
}
beforeEach(() => {
  const context = { measureText: () => ({ width: charWidth }) };
  vi.stubGlobal('document', { fonts: new Set(), createElement: () => ({ getContext: () => context }) });
  vi.stubGlobal('FontFace', FontFace);
});
afterEach(() => vi.unstubAllGlobals());

/** Creates a family with a single file for all weights. */
const createFamily = (family: string, file: string, chars: string): FontFamily => ({
  family,
  subsets: [
    {
      range: encodeRanges([...chars].map((char) => [char.charCodeAt(0), char.charCodeAt(0)])),
      files: { 400: file, 500: file, 700: file },
    },
  ],
});

it('waits for the preferred font of a character, even if another one has loaded', async () => {
  const fetched: string[] = [];
  const fetcher: Parameters<typeof setStartupFonts>[1] = async (file, createFace) =>
    createFace(new Uint8Array(fetched.push(file)));
  const requestFonts = vi.fn();
  const startupFamily = createFamily('Startup', 'other', ' ★');
  await setStartupFonts({ fonts: [], families: [startupFamily] }, fetcher, requestFonts);
  expect([ensureFonts('body', 500, '★'), requestFonts.mock.calls.length]).toEqual([false, 1]);
  setRemainingFonts([
    createFamily('MaokenAssortedSans', 'round', ' ★'),
    createFamily('Noto Sans SC', 'plain', ' ★'),
  ]);

  expect(ensureFonts('body', 500, ' ★')).toBe(false);
  // Devices without Chinese fonts draw narrow boxes, so that measured widths would be too small.
  expect([...' 勋'].map((char) => measureText(char, 'body', 20, 500))).toEqual([8, 20]);
  const [text, measuredText] = [0, 1].map(() => new TextNode({ font: 'body', weight: 500 }));
  text.text = measuredText.text = '★';
  text.onResized = vi.fn();
  await expect.poll(() => ensureFonts('body', 500, '★')).toBe(true);
  charWidth = 60;
  // Texts are laid out again before they request their fonts again.
  expect([...' ★'].map((char) => measureText(char, 'body', 20, 500))).toEqual([12, 12]);
  // The texts were measured before another one loaded their font.
  expect(measuredText.textWidth).toBe(12);
  new Stage().addChild(text);
  flushRedraws();
  expect(text.width).toBe(12);
  expect(text.onResized).toHaveBeenCalledOnce();
  expect(ensureFonts('display', 400, '★')).toBe(false);
  await expect.poll(() => ensureFonts('display', 400, '★')).toBe(true);
  expect(fetched).toEqual(['plain', 'round']);
  text.destroy();
});

it('draws late texts in device fonts until all files have arrived or are lost', async () => {
  const report = vi.fn();
  setErrorSink(report);
  vi.useFakeTimers();
  const loads: { resolve: (face: never) => void; reject: (error: Error) => void }[] = [];
  const fetcher = () => new Promise<never>((resolve, reject) => loads.push({ resolve, reject }));
  const families = ['☆', '◇'].map((char) => createFamily('Noto Sans SC', char, char));
  await setStartupFonts({ fonts: [], families }, fetcher, () => {});
  // No text waits for a font any more, so that the timeout of the emoji doesn't affect later texts.
  expect(ensureFonts('body', 500, '😀')).toBe(false);
  setRemainingFonts([]);
  await vi.advanceTimersByTimeAsync(3000);
  const text = new Stage().addChild(new TextNode());
  text.text = '☆◇';
  flushRedraws();
  /** Returns how often the text was drawn, and whether its glyphs are still cached. */
  const pass = async (ms: number): Promise<[number, boolean]> => {
    vi.mocked(typeset).mockClear();
    const glyphs = getGlyphSet({ font: '', outlineWidth: 0 });
    await vi.advanceTimersByTimeAsync(ms);
    flushRedraws();
    return [vi.mocked(typeset).mock.calls.length, getGlyphSet({ font: '', outlineWidth: 0 }) === glyphs];
  };
  expect(await pass(2900)).toEqual([0, true]);
  expect(await pass(100)).toEqual([1, true]);
  loads[0].resolve(new FontFace() as never);
  expect(await pass(10_000)).toEqual([0, true]);
  loads[1].reject(new Error('lost'));
  expect(await pass(0)).toEqual([1, false]);
  expect(report).toHaveBeenCalledOnce();
  vi.useRealTimers();
  setErrorSink(null);
});
