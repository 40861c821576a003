// Widths of letters, measured once for all sizes.

import { cssFont, fontSettings, isLetterReady } from './fonts';

/** Scripts whose letters stand side by side; anything else (emoji, joined scripts) is drawn in one go. */
const UNJOINED_SCRIPTS =
  '\\u0020-\\u007e\\u00a1-\\u024f\\u0370-\\u03ff\\u0400-\\u04ff\\u2000-\\u206f\\u20a0-\\u20bf\\u2190-\\u22ff\\u2460-\\u25ff\\u3000-\\u9fff\\uac00-\\ud7af\\uff00-\\uffef';
const CLUSTER = new RegExp(
  `[${UNJOINED_SCRIPTS}][\\u0300-\\u036f\\ufe00-\\ufe0f]*|[^${UNJOINED_SCRIPTS}]{1,16}`,
  'gu',
);

function clustersOf(text: string): string[] {
  return text.match(CLUSTER) ?? [];
}

/** Size at which is measured: large enough that no rounding shows. */
const REFERENCE_SIZE = 100;
const LATIN = /^[A-Za-z.,'-]$/;
const FULL_WIDTH = /^[\u3000-\u9fff]$/;

interface FontMetrics {
  css: string;
  letters: Map<string, number>;
  /** How much closer two letters stand than their widths say. */
  pairs: Map<string, number>;
}

const metricsByFont = new Map<string, FontMetrics>();
let context: CanvasRenderingContext2D | null | undefined;
let currentFont = '';

function measure(text: string, font: string): number {
  if (context === undefined) {
    context = typeof document === 'undefined' ? null : document.createElement('canvas').getContext('2d');
  }
  // Without a canvas (tests, server) letters count half a square, Chinese a whole one.
  if (!context)
    return [...text].reduce(
      (sum, char) => sum + (char.charCodeAt(0) > 255 ? REFERENCE_SIZE : REFERENCE_SIZE / 2),
      0,
    );
  if (font !== currentFont) context.font = currentFont = font;
  return context.measureText(text).width;
}

/** Moves from letter to letter: `step` gets each one and its distance from the start. Returns the whole width. */
export function measureText(
  text: string,
  font: string | undefined,
  size: number,
  weight: number,
  step?: (cluster: string, x: number) => void,
): number {
  const name = `${font || fontSettings.defaultFont} ${weight}`;
  let widths = metricsByFont.get(name);
  if (!widths) {
    widths = { css: cssFont(font, REFERENCE_SIZE, weight), letters: new Map(), pairs: new Map() };
    metricsByFont.set(name, widths);
  }
  const share = size / REFERENCE_SIZE;
  let x = 0;
  let last = '';
  for (const cluster of clustersOf(text)) {
    let width = widths.letters.get(cluster);
    if (width === undefined) {
      // A font that is still to come has other widths. Chinese letters are square in all, also where a device has none.
      const isReady = isLetterReady(font, weight, cluster);
      width = !isReady && FULL_WIDTH.test(cluster) ? REFERENCE_SIZE : measure(cluster, widths.css);
      if (isReady) widths.letters.set(cluster, width);
    }
    if (LATIN.test(cluster) && LATIN.test(last)) x += kerningOf(last + cluster, widths) * share;
    step?.(cluster, x);
    x += width * share;
    last = cluster;
  }
  return x;
}

function kerningOf(pair: string, { css: font, letters, pairs }: FontMetrics): number {
  const known = pairs.get(pair);
  if (known !== undefined) return known;
  const both = (letters.get(pair[0]) ?? Number.NaN) + (letters.get(pair[1]) ?? Number.NaN);
  if (Number.isNaN(both)) return 0;
  const less = measure(pair, font) - both;
  pairs.set(pair, less);
  return less;
}
