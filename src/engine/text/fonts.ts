// The game's fonts come in slices of letters. A text asks for its slices before it is drawn and is drawn once more
// when they have arrived.

import { reportError, reportOnce } from '../../base/report';
import { isBitmapFont } from './bitmapFont';
import { decodeRanges, type FontFamily, type StartupFonts } from './fontTable';

const BODY_FAMILY = 'Noto Sans SC';
/** Families of a font name, the first that has a letter draws it. */
const FONT_STACKS: Record<string, string[]> = {
  /** Headings, buttons, numbers. */
  display: ['Lilita One', 'MaokenAssortedSans', BODY_FAMILY],
  body: [BODY_FAMILY],
};
export const fontSettings = { defaultFont: 'body' };

function familiesOf(font: string | undefined): string[] {
  const name = font || fontSettings.defaultFont;
  if (!FONT_STACKS[name] && !isBitmapFont(name)) reportOnce(`there is no font "${name}"`);
  return FONT_STACKS[name] ?? FONT_STACKS.body;
}

export function cssFont(font: string | undefined, size: number, weight: number): string {
  const families = familiesOf(font);
  const names = families.map((family) => `'${family}'`).join(',');
  return `${weightOf(families, weight)} ${size}px ${names},sans-serif`;
}

/** Display fonts have one weight; a made-up bold would smear them. */
function weightOf(families: string[], weight: number): number {
  return families.length > 1 ? 400 : weight >= 800 ? 900 : weight >= 600 ? 700 : 500;
}

interface Slice {
  ranges: [number, number][];
  /** Per weight: the loading of its file. */
  files: Record<string, string>;
  state: Map<number, 'loading' | 'ready'>;
}

const slicesByFamily = new Map<string, Slice[]>();
/** Letters by family and weight that can be drawn now, or that no file has. */
const readyLetters = new Map<string, Set<string>>();
/** `late`: the files haven't come in time, and a device font must do until then. */
type RedrawCallback = (late: boolean) => void;
/** Called when files have arrived. */
const redrawQueue = new Set<RedrawCallback>();
/** Those of `redrawQueue` that are also called when the files don't come in time; `fallbackTimer` is the timer for that. */
const timedRedraws = new Set<RedrawCallback>();
let fallbackTimer: ReturnType<typeof setTimeout> | undefined;
/** How often files have arrived. */
let latestVersion = 0;
/** Fetches a file until it has become a face. */
let read: (file: string, face: (data: Uint8Array<ArrayBuffer>) => Promise<FontFace>) => Promise<FontFace>;
/** Asks for the files of all other letters, which most players never see. */
let requestRemainingFonts: (() => void) | null = null;
/** Files on their way. */
let pendingLoads = 0;

function readySet(family: string, weight: number): Set<string> {
  const key = `${family} ${weight}`;
  let set = readyLetters.get(key);
  if (!set) readyLetters.set(key, (set = new Set()));
  return set;
}

/** `reader` fetches a file; `rest` is called when a letter stands in none of them. */
export async function setStartupFonts(
  { fonts, families }: StartupFonts,
  reader: typeof read,
  rest: () => void,
): Promise<void> {
  read = reader;
  await Promise.all(
    fonts.map(async ({ family, weight, chars, data }) => {
      // Later faces of the same family are looked at first; the range keeps this one to its letters.
      const unicodeRange = [...chars].map((char) => `U+${char.codePointAt(0)!.toString(16)}`).join(',');
      const face = new FontFace(family, `url(data:font/woff2;base64,${data})`, {
        weight: String(weight),
        unicodeRange,
      });
      document.fonts.add(await face.load());
      for (const char of chars) readySet(family, weight).add(char);
    }),
  );
  addFontFiles(families);
  requestRemainingFonts = rest;
}
export function setRemainingFonts(families: FontFamily[]): void {
  addFontFiles(families);
  requestRemainingFonts = null;
}

function addFontFiles(families: FontFamily[]): void {
  for (const { family, slices: list } of families) {
    const added = list.map(({ range, files }) => ({ ranges: decodeRanges(range), files, state: new Map() }));
    slicesByFamily.set(family, [...(slicesByFamily.get(family) ?? []), ...added]);
  }
  flushRedrawQueue();
}

/** Letters by font name and weight whose own look is there. */
const drawableLetters = new Map<string, Set<string>>();

function drawableSet(font: string | undefined, weight: number): Set<string> {
  const key = `${font || fontSettings.defaultFont} ${weight}`;
  let set = drawableLetters.get(key);
  if (!set) drawableLetters.set(key, (set = new Set()));
  return set;
}

/** True when the letter has its own look already and not a device font's; loads nothing. */
export function isLetterReady(font: string | undefined, weight: number, letter: string): boolean {
  return drawableSet(font, weight).has(letter);
}

/** True when all letters have their own look; else their files are fetched, see `whenFontsArrive`. */
export function ensureFonts(font: string | undefined, weight: number, text: string): boolean {
  if (typeof document === 'undefined') return true;
  const known = drawableSet(font, weight);
  let complete = true;
  let families: string[] | null = null;
  let weights: number[] = [];
  for (const char of text) {
    if (known.has(char)) continue;
    if (!families) {
      families = familiesOf(font);
      const used = weightOf(families, weight);
      weights = families.map((family) => (family === BODY_FAMILY && families!.length > 1 ? 500 : used));
    }
    if (char <= ' ' || requestLetter(families, weights, char)) known.add(char);
    else complete = false;
  }
  return complete;
}

/** How long a text stays away for its fonts before a device font draws it. */
const FONT_TIMEOUT_MS = 3000;

/** Calls back when files have arrived, together with all others that wait; if `soon`, also when they stay away. */
export function whenFontsArrive(redraw: RedrawCallback, soon: boolean): void {
  redrawQueue.add(redraw);
  if (!soon) return;
  if (timedRedraws.size === 0) fallbackTimer = setTimeout(useFallbackFonts, FONT_TIMEOUT_MS);
  timedRedraws.add(redraw);
}
function useFallbackFonts(): void {
  clearTimeout(fallbackTimer);
  callRedraws(timedRedraws, true);
}

/** Changes whenever letters may have got another look. */
export function fontsVersion(): number {
  return latestVersion;
}

/** Some letters on the screen still wait for their own look. */
export const areFontsLoading = (): boolean => pendingLoads > 0;

/** Starts loading the file that has the letter; true when there is nothing to wait for. */
function requestLetter(families: string[], weights: number[], char: string): boolean {
  const code = char.codePointAt(0)!;
  const isReady = (family: string, i: number): boolean => readySet(family, weights[i]).has(char);
  // Before the first table is there, all letters wait for it.
  if (slicesByFamily.size === 0) return families.some(isReady);
  for (const [i, family] of families.entries()) {
    if (isReady(family, i)) return true;
    const slice = slicesByFamily
      .get(family)
      ?.find(({ ranges }) => ranges.some(([from, to]) => code >= from && code <= to));
    if (!slice) continue;
    const weight = weights[i];
    const state = slice.state.get(weight);
    if (state === 'ready') readySet(family, weight).add(char);
    else if (!state) load(family, weight, slice);
    return state === 'ready';
  }
  if (requestRemainingFonts) {
    requestRemainingFonts();
    return false;
  }
  readySet(families[0], weights[0]).add(char);
  return true;
}

/** Pauses before a file that did not come is asked for again; they grow. */
const RETRY_DELAY_MS = 1000;
const MAX_RETRY_DELAY_MS = 30_000;
/** After so many failures it is no lost connection any more, and is reported. */
const REPORT_AFTER_FAILURES = 4;

function load(family: string, weight: number, slice: Slice, failures = 0): void {
  slice.state.set(weight, 'loading');
  pendingLoads++;
  const file = slice.files[weight];
  const unicodeRange = slice.ranges
    .map(([from, to]) => `U+${from.toString(16)}-${to.toString(16)}`)
    .join(',');
  read(file, (data) => new FontFace(family, data, { weight: String(weight), unicodeRange }).load())
    .then((loaded) => {
      document.fonts.add(loaded);
      slice.state.set(weight, 'ready');
    })
    .catch((error) => {
      useFallbackFonts();
      if (failures === REPORT_AFTER_FAILURES) reportError(`font ${family}: ${file} can't be loaded`, error);
      const pause = Math.min(RETRY_DELAY_MS * (failures + 1), MAX_RETRY_DELAY_MS);
      setTimeout(() => load(family, weight, slice, failures + 1), pause);
    })
    .then(() => {
      if (--pendingLoads === 0) flushRedrawQueue();
    });
}

function flushRedrawQueue(): void {
  latestVersion++;
  clearTimeout(fallbackTimer);
  timedRedraws.clear();
  callRedraws(redrawQueue, false);
}

function callRedraws(set: Set<RedrawCallback>, late: boolean): void {
  const calls = [...set];
  set.clear();
  for (const call of calls) call(late);
}

// Unused so far: for fonts that the application loads by itself.
/** From now on texts can name the font by its family. */
export function addFamily(family: string): void {
  FONT_STACKS[family] ??= [family, BODY_FAMILY];
}
