// Loads fonts in subsets of characters. Texts request their subsets before they are drawn, and are redrawn when the
// subsets have loaded. The font table comes in three parts: embedded fonts with the characters of the title screen, files
// with the common characters, and files with rare ones, whose list loads only when a text needs it.

import { reportError, reportOnce } from '../../base/report';
import { isBitmapFont } from './bitmapFont';
import { type CodeRange, decodeRanges, type FontFamily, type StartupFonts } from './fontTable';
import { evictGlyphs, redrawTexts } from './glyphs';

const BODY_FAMILY = 'Noto Sans SC';
const REGULAR_BODY_WEIGHT = 500;
/** Font families by font name. The first one that contains a character is used. */
const FONT_STACKS: Record<string, string[]> = {
  /** Headings, buttons, numbers. */
  display: ['Lilita One', 'MaokenAssortedSans', BODY_FAMILY],
  body: [BODY_FAMILY],
};
export const fontSettings = { defaultFont: 'body' };

function familiesOf(font: string | undefined): string[] {
  const name = font || fontSettings.defaultFont;
  if (!FONT_STACKS[name] && !isBitmapFont(name)) reportOnce(`unknown font "${name}"`);
  return FONT_STACKS[name] ?? FONT_STACKS.body;
}

export function cssFont(font: string | undefined, size: number, weight: number): string {
  const families = familiesOf(font);
  const names = families.map((family) => `'${family}'`).join(',');
  return `${weightOf(families, weight)} ${size}px ${names},sans-serif`;
}

/** Returns the nearest available weight. Display fonts have only one, because synthetic bold would blur them. */
function weightOf(families: string[], weight: number): number {
  if (families.length > 1) return 400;
  if (weight >= 800) return 900;
  return weight >= 600 ? 700 : REGULAR_BODY_WEIGHT;
}

interface FontSubset {
  ranges: CodeRange[];
  /** File name by weight. */
  files: Record<string, string>;
  /** Loading state by weight. */
  state: Map<number, 'loading' | 'ready'>;
}

/** Time after which texts are drawn in device fonts if their own fonts haven't loaded. */
const FONT_TIMEOUT_MS = 3000;

// Known fonts.
/** Font files by family. Each subset contains some of the family's characters. */
const subsetsByFamily = new Map<string, FontSubset[]>();
/** Requests the table of rare characters, which most players never see. Null after it has loaded. */
let requestRemainingFonts: (() => void) | null = () => {};

// Loading.
/** Fetches a font file, and resolves with the result of `decode`. */
let fetchFont: (
  file: string,
  decode: (data: Uint8Array<ArrayBuffer>) => Promise<FontFace>,
) => Promise<FontFace>;
/** Number of font files that are loading. */
let pendingLoads = 0;
/** Incremented whenever a font file has loaded. */
let currentFontsVersion = 0;

// Texts.
/** Characters that can be drawn, by font name and weight. A font name stands for several families. */
const drawableChars = new Map<string, Set<string>>();
/** Runs while texts wait for fonts. */
let timeout: ReturnType<typeof setTimeout> | undefined;
/** True after the timeout, until no file is loading any more. */
let usesDeviceFonts = false;

/** `requestRemaining` is called when a character is in none of these fonts. */
export async function setStartupFonts(
  { fonts, families }: StartupFonts,
  fetcher: typeof fetchFont,
  requestRemaining: () => void,
): Promise<void> {
  fetchFont = fetcher;
  await Promise.all(
    fonts.map(async ({ family, weight, chars, data }) => {
      const ranges = [...chars].map((char): CodeRange => [char.codePointAt(0)!, char.codePointAt(0)!]);
      addFace(await createFace(family, weight, ranges, `url(data:font/woff2;base64,${data})`));
      // Registered like a subset that has loaded, so that `ensureFonts` finds its characters.
      addSubsets(family, [{ ranges, files: {}, state: new Map([[weight, 'ready']]) }]);
    }),
  );
  requestRemainingFonts = requestRemaining;
  addFontFiles(families);
}
export function setRemainingFonts(families: FontFamily[]): void {
  requestRemainingFonts = null;
  addFontFiles(families);
}

/** Registers font files by family, and redraws texts that have waited for them. */
function addFontFiles(families: FontFamily[]): void {
  for (const { family, subsets } of families)
    addSubsets(
      family,
      subsets.map(({ range, files }) => ({ ranges: decodeRanges(range), files, state: new Map() })),
    );
  redrawWaitingTexts();
}
function addSubsets(family: string, subsets: FontSubset[]): void {
  subsetsByFamily.set(family, [...(subsetsByFamily.get(family) ?? []), ...subsets]);
}

function createFace(
  family: string,
  weight: number,
  ranges: CodeRange[],
  source: string | BufferSource,
): Promise<FontFace> {
  // Browsers prefer the face that was added last. The range limits it to its own characters.
  const unicodeRange = ranges.map(([from, to]) => `U+${from.toString(16)}-${to.toString(16)}`).join(',');
  return new FontFace(family, source, { weight: String(weight), unicodeRange }).load();
}
function addFace(face: FontFace): void {
  document.fonts.add(face);
  currentFontsVersion++;
}

/**
 * Returns true if the text can be drawn. Otherwise requests its fonts. All texts are redrawn when they have loaded, or
 * after `FONT_TIMEOUT_MS`.
 */
export function ensureFonts(font: string | undefined, weight: number, text: string): boolean {
  // Headless tests and the server have no fonts.
  if (typeof document === 'undefined') return true;
  const key = `${font || fontSettings.defaultFont} ${weight}`;
  let drawable = drawableChars.get(key);
  if (!drawable) {
    drawable = new Set();
    drawableChars.set(key, drawable);
  }
  let isComplete = true;
  for (const char of text) {
    // Spaces have no glyph to wait for.
    if (drawable.has(char) || char <= ' ') continue;
    if (ensureChar(familiesOf(font), weight, char)) drawable.add(char);
    else isComplete = false;
  }
  if (isComplete || usesDeviceFonts) return true;
  timeout ??= setTimeout(() => {
    usesDeviceFonts = true;
    redrawTexts();
  }, FONT_TIMEOUT_MS);
  return false;
}

/** Returns true if the first family that contains the character can draw it. Otherwise loads its subset. */
function ensureChar(families: string[], textWeight: number, char: string): boolean {
  const mainWeight = weightOf(families, textWeight);
  for (const family of families) {
    // Display fonts have only the weight 400. Characters that they lack are drawn in the body font, which has no such
    // weight.
    const weight = family === BODY_FAMILY && families.length > 1 ? REGULAR_BODY_WEIGHT : mainWeight;
    const subset = findSubset(family, weight, char);
    if (!subset) continue;
    if (!subset.state.has(weight)) void loadSubset(family, weight, subset);
    return subset.state.get(weight) === 'ready';
  }
  // Characters that are in no font, such as emoji, are drawn in device fonts when all families are known.
  requestRemainingFonts?.();
  return requestRemainingFonts === null;
}

function findSubset(family: string, weight: number, char: string): FontSubset | undefined {
  const code = char.codePointAt(0)!;
  return subsetsByFamily.get(family)?.find(({ ranges, files, state }) => {
    const hasWeight = files[weight] !== undefined || state.has(weight);
    return hasWeight && ranges.some(([from, to]) => code >= from && code <= to);
  });
}

async function loadSubset(
  family: string,
  weight: number,
  { files, ranges, state }: FontSubset,
): Promise<void> {
  state.set(weight, 'loading');
  pendingLoads++;
  try {
    addFace(await fetchFont(files[weight], (data) => createFace(family, weight, ranges, data)));
  } catch (error) {
    // Device fonts replace the file until the next start.
    reportError(`font ${family}: ${files[weight]} can't be loaded`, error);
  }
  state.set(weight, 'ready');
  pendingLoads--;
  if (pendingLoads > 0) return;
  // The cached glyphs are those of device fonts.
  if (usesDeviceFonts) evictGlyphs();
  usesDeviceFonts = false;
  redrawWaitingTexts();
}

/** Redraws all texts. Those whose fonts are still missing start to wait again. */
function redrawWaitingTexts(): void {
  clearTimeout(timeout);
  timeout = undefined;
  redrawTexts();
}

/** Returns a number that changes whenever characters may look different. */
export function fontsVersion(): number {
  return currentFontsVersion;
}

/** True while font files are loading. */
export const areFontsLoading = (): boolean => pendingLoads > 0;

// All below is unused so far, meant for fonts that the application loads by itself.
/** Registers a family as a font name for texts. */
export function addFamily(family: string): void {
  FONT_STACKS[family] ??= [family, BODY_FAMILY];
}
