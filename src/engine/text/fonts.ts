// The game's fonts come in slices of letters. A text asks for its slices before it is drawn and is drawn once more
// when they have arrived.

import { reportError, reportOnce } from '../../base/report';
import { isBitmapFont } from './bitmapFont';
import { type FirstFonts, type FontFamily, parseRanges } from './fontTable';

const BODY = 'Noto Sans SC';
/** Families of a font name, the first that has a letter draws it. */
const STACKS: Record<string, string[]> = {
  /** Headings, buttons, numbers. */
  display: ['Lilita One', 'MaokenAssortedSans', BODY],
  body: [BODY],
};
export const fontSettings = { defaultFont: 'body' };

function familiesOf(font: string | undefined): string[] {
  const name = font || fontSettings.defaultFont;
  if (!STACKS[name] && !isBitmapFont(name)) reportOnce(`there is no font "${name}"`);
  return STACKS[name] ?? STACKS.body;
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

const slices = new Map<string, Slice[]>();
/** Letters by family and weight that can be drawn now, or that no file has. */
const ready = new Map<string, Set<string>>();
/** `late`: the files haven't come in time, and a device font must do until then. */
type Redraw = (late: boolean) => void;
/** Called when files have arrived. */
const waiting = new Set<Redraw>();
/** Those of `waiting` that are also called when the files don't come in time; `patience` is the timer for that. */
const impatient = new Set<Redraw>();
let patience: ReturnType<typeof setTimeout> | undefined;
/** How often files have arrived. */
let arrivals = 0;
/** Fetches a file until it has become a face. */
let read: (file: string, face: (data: Uint8Array<ArrayBuffer>) => Promise<FontFace>) => Promise<FontFace>;
/** Asks for the files of all other letters, which most players never see. */
let askForRest: (() => void) | null = null;
/** Files on their way. */
let loads = 0;

function readySet(family: string, weight: number): Set<string> {
  const key = `${family} ${weight}`;
  let set = ready.get(key);
  if (!set) ready.set(key, (set = new Set()));
  return set;
}

/** `reader` fetches a file; `rest` is called when a letter stands in none of them. */
export async function setFirstFonts(
  { fonts, families }: FirstFonts,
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
  askForRest = rest;
}
export function setOtherFonts(families: FontFamily[]): void {
  addFontFiles(families);
  askForRest = null;
}

function addFontFiles(families: FontFamily[]): void {
  for (const { family, slices: list } of families) {
    const added = list.map(({ range, files }) => ({ ranges: parseRanges(range), files, state: new Map() }));
    slices.set(family, [...(slices.get(family) ?? []), ...added]);
  }
  flush();
}

/** Letters by font name and weight whose own look is there. */
const drawable = new Map<string, Set<string>>();

function drawableSet(font: string | undefined, weight: number): Set<string> {
  const key = `${font || fontSettings.defaultFont} ${weight}`;
  let set = drawable.get(key);
  if (!set) drawable.set(key, (set = new Set()));
  return set;
}

/** True when the letter has its own look already and not a device font's; loads nothing. */
export function isLetterReady(font: string | undefined, weight: number, letter: string): boolean {
  return drawableSet(font, weight).has(letter);
}

/** True when all letters have their own look; else their files are fetched, see `afterFonts`. */
export function fontsReady(font: string | undefined, weight: number, text: string): boolean {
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
      weights = families.map((family) => (family === BODY && families!.length > 1 ? 500 : used));
    }
    if (char <= ' ' || fetchLetter(families, weights, char)) known.add(char);
    else complete = false;
  }
  return complete;
}

/** How long a text stays away for its fonts before a device font draws it. */
const PATIENCE_MS = 3000;

/** Calls back when files have arrived, together with all others that wait; if `soon`, also when they stay away. */
export function afterFonts(redraw: Redraw, soon: boolean): void {
  waiting.add(redraw);
  if (!soon) return;
  if (impatient.size === 0) patience = setTimeout(giveUp, PATIENCE_MS);
  impatient.add(redraw);
}
function giveUp(): void {
  clearTimeout(patience);
  callAll(impatient, true);
}

/** Changes whenever letters may have got another look. */
export function fontsVersion(): number {
  return arrivals;
}

/** Some letters on the screen still wait for their own look. */
export const areFontsLoading = (): boolean => loads > 0;

/** Starts loading the file that has the letter; true when there is nothing to wait for. */
function fetchLetter(families: string[], weights: number[], char: string): boolean {
  const code = char.codePointAt(0)!;
  const isReady = (family: string, i: number): boolean => readySet(family, weights[i]).has(char);
  // Before the first table is there, all letters wait for it.
  if (slices.size === 0) return families.some(isReady);
  for (const [i, family] of families.entries()) {
    if (isReady(family, i)) return true;
    const slice = slices
      .get(family)
      ?.find(({ ranges }) => ranges.some(([from, to]) => code >= from && code <= to));
    if (!slice) continue;
    const weight = weights[i];
    const state = slice.state.get(weight);
    if (state === 'ready') readySet(family, weight).add(char);
    else if (!state) load(family, weight, slice);
    return state === 'ready';
  }
  if (askForRest) {
    askForRest();
    return false;
  }
  readySet(families[0], weights[0]).add(char);
  return true;
}

/** Pauses before a file that did not come is asked for again; they grow. */
const RETRY_MS = 1000;
const MOST_PAUSE_MS = 30_000;
/** After so many failures it is no lost connection any more, and is reported. */
const REPORTED = 4;

function load(family: string, weight: number, slice: Slice, failures = 0): void {
  slice.state.set(weight, 'loading');
  loads++;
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
      giveUp();
      if (failures === REPORTED) reportError(`font ${family}: ${file} can't be loaded`, error);
      const pause = Math.min(RETRY_MS * (failures + 1), MOST_PAUSE_MS);
      setTimeout(() => load(family, weight, slice, failures + 1), pause);
    })
    .then(() => {
      if (--loads === 0) flush();
    });
}

function flush(): void {
  arrivals++;
  clearTimeout(patience);
  impatient.clear();
  callAll(waiting, false);
}

function callAll(set: Set<Redraw>, late: boolean): void {
  const calls = [...set];
  set.clear();
  for (const call of calls) call(late);
}

// Nothing in the game uses this yet: for fonts that the application loads by itself.
/** From now on texts can name the font by its family. */
export function addFamily(family: string): void {
  STACKS[family] ??= [family, BODY];
}
