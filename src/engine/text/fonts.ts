// Loads fonts in subsets of characters. Texts request their subsets before they are drawn, and are redrawn when the
// subsets have loaded.

import { reportError, reportOnce } from '../../base/report';
import { isBitmapFont } from './bitmapFont';
import { decodeRanges, type FontFamily, type StartupFonts } from './fontTable';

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
  ranges: [number, number][];
  /** File name by weight. */
  files: Record<string, string>;
  /** Loading state by weight. */
  state: Map<number, 'loading' | 'ready'>;
}

/** Font files by family. Each subset contains some of the family's characters. */
const subsetsByFamily = new Map<string, FontSubset[]>();
/** Characters by family and weight that have loaded, or that no file contains. */
const loadedChars = new Map<string, Set<string>>();
/** `hasTimedOut` is true if the fonts haven't loaded in time, so that a device font must replace them for now. */
type RedrawCallback = (hasTimedOut: boolean) => void;
/** Called when font files have loaded. */
const redrawQueue = new Set<RedrawCallback>();
/** The callbacks of `redrawQueue` that are also called after `FONT_TIMEOUT_MS`. */
const timedRedraws = new Set<RedrawCallback>();
let fallbackTimer: ReturnType<typeof setTimeout> | undefined;
/** Incremented whenever a font file has loaded. */
let currentFontsVersion = 0;
/** Fetches a font file, and resolves with the result of `createFace`. */
let fetchFont: (
  file: string,
  createFace: (data: Uint8Array<ArrayBuffer>) => Promise<FontFace>,
) => Promise<FontFace>;
/** Requests the table of rare characters, which most players never see. Null after it has loaded. */
let requestRemainingFonts: (() => void) | null = null;
/** Number of font files that are loading. */
let pendingLoads = 0;

function getLoadedChars(family: string, weight: number): Set<string> {
  const key = `${family} ${weight}`;
  let chars = loadedChars.get(key);
  if (!chars) loadedChars.set(key, (chars = new Set()));
  return chars;
}

/** `requestRemaining` is called when a character is in none of these fonts. */
export async function setStartupFonts(
  { fonts, families }: StartupFonts,
  fetcher: typeof fetchFont,
  requestRemaining: () => void,
): Promise<void> {
  fetchFont = fetcher;
  await Promise.all(
    fonts.map(async ({ family, weight, chars, data }) => {
      // Browsers prefer the face that was added last. The range limits it to its own characters.
      const unicodeRange = [...chars].map((char) => `U+${char.codePointAt(0)!.toString(16)}`).join(',');
      const face = new FontFace(family, `url(data:font/woff2;base64,${data})`, {
        weight: String(weight),
        unicodeRange,
      });
      document.fonts.add(await face.load());
      for (const char of chars) getLoadedChars(family, weight).add(char);
    }),
  );
  addFontFiles(families);
  requestRemainingFonts = requestRemaining;
}
export function setRemainingFonts(families: FontFamily[]): void {
  addFontFiles(families);
  requestRemainingFonts = null;
}

/** Registers font files by family, then redraws the texts that were waiting for them. */
function addFontFiles(families: FontFamily[]): void {
  for (const { family, subsets } of families) {
    const newSubsets = subsets.map(({ range, files }) => ({
      ranges: decodeRanges(range),
      files,
      state: new Map(),
    }));
    subsetsByFamily.set(family, [...(subsetsByFamily.get(family) ?? []), ...newSubsets]);
  }
  currentFontsVersion++;
  flushRedrawQueue();
}

/**
 * Cached results of `isCharDrawable`: characters by font name and weight that can be drawn. A font name stands for several
 * families.
 */
const drawableChars = new Map<string, Set<string>>();

function getDrawableChars(font: string | undefined, weight: number): Set<string> {
  const key = `${font || fontSettings.defaultFont} ${weight}`;
  let chars = drawableChars.get(key);
  if (!chars) drawableChars.set(key, (chars = new Set()));
  return chars;
}

/** True if the character's final font has loaded. Never starts loading it. False for clusters of characters. */
export function isCharReady(font: string | undefined, weight: number, char: string): boolean {
  const drawable = getDrawableChars(font, weight);
  if (drawable.has(char)) return true;
  // The font may have loaded since the last call of `ensureFonts`.
  if ([...char].length > 1 || !isCharDrawable(...getFaces(font, weight), char, /* canLoad */ false))
    return false;
  drawable.add(char);
  return true;
}

/** Returns the families of a font name, and the weight of each. */
function getFaces(font: string | undefined, weight: number): [families: string[], weights: number[]] {
  const families = familiesOf(font);
  const mainWeight = weightOf(families, weight);
  // Display fonts have only the weight 400. Characters that they lack are drawn in the body font, which has no such
  // weight.
  return [
    families,
    families.map((family) =>
      family === BODY_FAMILY && families.length > 1 ? REGULAR_BODY_WEIGHT : mainWeight,
    ),
  ];
}

/** Returns true if the fonts of all characters have loaded. Otherwise requests them, see `redrawAfterFontLoad`. */
export function ensureFonts(font: string | undefined, weight: number, text: string): boolean {
  // Headless tests and the server have no fonts.
  if (typeof document === 'undefined') return true;
  const drawable = getDrawableChars(font, weight);
  let isComplete = true;
  let faces: ReturnType<typeof getFaces> | null = null;
  for (const char of text) {
    if (drawable.has(char)) continue;
    // Spaces have no glyph to wait for.
    if (char <= ' ') continue;
    faces ??= getFaces(font, weight);
    if (isCharDrawable(...faces, char, /* canLoad */ true)) drawable.add(char);
    else isComplete = false;
  }
  return isComplete;
}

/** Time after which a text is drawn in a device font if its own fonts haven't loaded. */
const FONT_TIMEOUT_MS = 3000;

/** Calls back once, when font files have loaded. If `withTimeout`, also after `FONT_TIMEOUT_MS` at the latest. */
export function redrawAfterFontLoad(redraw: RedrawCallback, withTimeout: boolean): void {
  redrawQueue.add(redraw);
  if (!withTimeout) return;
  if (timedRedraws.size === 0) fallbackTimer = setTimeout(useFallbackFonts, FONT_TIMEOUT_MS);
  timedRedraws.add(redraw);
}
/** Called after `FONT_TIMEOUT_MS`, or earlier if a download fails. */
function useFallbackFonts(): void {
  clearTimeout(fallbackTimer);
  callRedraws(timedRedraws, /* hasTimedOut */ true);
}

/** Returns a number that changes whenever characters may look different. */
export function fontsVersion(): number {
  return currentFontsVersion;
}

/** True while font files are loading. */
export const areFontsLoading = (): boolean => pendingLoads > 0;

/** Returns true if the character can be drawn. Otherwise `loadIfMissing` starts to load its file. */
function isCharDrawable(
  families: string[],
  weights: number[],
  char: string,
  loadIfMissing: boolean,
): boolean {
  const code = char.codePointAt(0)!;
  const isReady = (family: string, i: number): boolean => getLoadedChars(family, weights[i]).has(char);
  // Until `addFontFiles` is called, only the embedded fonts are available.
  if (subsetsByFamily.size === 0) return families.some(isReady);
  for (const [i, family] of families.entries()) {
    if (isReady(family, i)) return true;
    const subset = subsetsByFamily
      .get(family)
      ?.find(({ ranges }) => ranges.some(([from, to]) => code >= from && code <= to));
    if (!subset) continue;
    const weight = weights[i];
    const state = subset.state.get(weight);
    if (state === 'ready') getLoadedChars(family, weight).add(char);
    else if (!state && loadIfMissing) loadSubset(family, weight, subset);
    return state === 'ready';
  }
  if (requestRemainingFonts) {
    if (loadIfMissing) requestRemainingFonts();
    return false;
  }
  getLoadedChars(families[0], weights[0]).add(char);
  return true;
}

/** Delay before the first retry of a failed download. Grows linearly with each failure. */
const RETRY_DELAY_MS = 1000;
const MAX_RETRY_DELAY_MS = 30_000;
/** Failed retries before an error is reported. Fewer are probably due to a lost connection. */
const REPORT_AFTER_FAILURES = 4;

function loadSubset(family: string, weight: number, subset: FontSubset, failures = 0): void {
  subset.state.set(weight, 'loading');
  pendingLoads++;
  const file = subset.files[weight];
  const unicodeRange = subset.ranges
    .map(([from, to]) => `U+${from.toString(16)}-${to.toString(16)}`)
    .join(',');
  fetchFont(file, (data) => new FontFace(family, data, { weight: String(weight), unicodeRange }).load())
    .then((face) => {
      document.fonts.add(face);
      subset.state.set(weight, 'ready');
      currentFontsVersion++;
    })
    .catch((error) => {
      useFallbackFonts();
      if (failures === REPORT_AFTER_FAILURES) reportError(`font ${family}: ${file} can't be loaded`, error);
      const delay = Math.min(RETRY_DELAY_MS * (failures + 1), MAX_RETRY_DELAY_MS);
      setTimeout(() => loadSubset(family, weight, subset, failures + 1), delay);
    })
    .then(() => {
      if (--pendingLoads === 0) flushRedrawQueue();
    });
}

function flushRedrawQueue(): void {
  clearTimeout(fallbackTimer);
  timedRedraws.clear();
  callRedraws(redrawQueue, /* hasTimedOut */ false);
}

function callRedraws(redrawCallbacks: Set<RedrawCallback>, hasTimedOut: boolean): void {
  const callbacks = [...redrawCallbacks];
  redrawCallbacks.clear();
  for (const callback of callbacks) callback(hasTimedOut);
}

// All below is unused so far, meant for fonts that the application loads by itself.
/** Registers a family as a font name for texts. */
export function addFamily(family: string): void {
  FONT_STACKS[family] ??= [family, BODY_FAMILY];
}
