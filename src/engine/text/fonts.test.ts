import { afterEach, expect, it, vi } from 'vitest';
import { afterFonts, fontsReady, setOtherFonts } from './fonts';

afterEach(() => vi.unstubAllGlobals());

it('a letter waits for the first of its fonts, though a later one is there', async () => {
  const fetched: string[] = [];
  class FontFace {
    constructor(
      readonly family: string,
      file: string,
    ) {
      fetched.push(file);
    }
    load = async (): Promise<this> => this;
  }
  vi.stubGlobal('document', { fonts: new Set() });
  vi.stubGlobal('FontFace', FontFace);
  const arrived = (): Promise<void> => new Promise((done) => afterFonts(done, false));
  const family = (name: string, file: string) => ({
    family: name,
    slices: [{ range: (0x52cb).toString(36), files: { 400: file, 500: file, 700: file } }],
  });
  setOtherFonts([family('MaokenAssortedSans', 'round'), family('Noto Sans SC', 'plain')]);

  expect(fontsReady('body', 500, '勋')).toBe(false);
  await arrived();
  expect(fontsReady('body', 500, '勋')).toBe(true);
  expect(fontsReady('display', 400, '勋')).toBe(false);
  await arrived();
  expect(fontsReady('display', 400, '勋')).toBe(true);
  expect(fetched).toEqual(['url(plain)', 'url(round)']);
});
