// The game's fonts come in slices of characters. A text asks for its slices before it is drawn and is drawn once
// more when they have arrived.

import { reportError } from '../../framework/base/report';

export const FONT_STACKS: Record<string, string> = {
  /** Headings, buttons, numbers. */
  display: "'Lilita One','MaokenAssortedSans','Noto Sans SC',sans-serif",
  body: "'Noto Sans SC',sans-serif",
};

export const fontSettings = { defaultFont: 'body' };

export function fontStack(font: string | undefined): string {
  const name = font || fontSettings.defaultFont;
  return FONT_STACKS[name] ?? `'${name.replace(/['"\\;]/g, '')}',${FONT_STACKS.body}`;
}

export function cssFont(font: string | undefined, size: number, weight: number): string {
  // Display fonts have one weight; a made-up bold would smear them.
  return `${font === 'display' ? 400 : weight} ${size}px ${fontStack(font)}`;
}

const known = new Map<string, Set<string>>();
const waiting = new Set<() => void>();
let loads = 0;

/**
 * True when all characters can be drawn now; else they are fetched and `redraw` is called once, together with all
 * other texts that waited.
 */
export function fontsReady(
  font: string | undefined,
  weight: number,
  text: string,
  redraw: () => void,
): boolean {
  if (typeof document === 'undefined' || !document.fonts) return true;
  const css = cssFont(font, 20, weight);
  let chars = known.get(css);
  if (!chars) known.set(css, (chars = new Set()));
  let missing = '';
  for (const char of new Set(text)) if (!chars.has(char) && char > ' ') missing += char;
  if (!missing) return true;
  const done = () => {
    for (const char of missing) chars.add(char);
  };
  if (document.fonts.check(css, missing)) {
    done();
    return true;
  }
  waiting.add(redraw);
  loads++;
  document.fonts
    .load(css, missing)
    .catch((error) => reportError(`font ${css}: no file for "${missing.slice(0, 20)}"`, error))
    .then(() => {
      done();
      if (--loads > 0) return;
      const calls = [...waiting];
      waiting.clear();
      for (const call of calls) call();
    });
  return false;
}
