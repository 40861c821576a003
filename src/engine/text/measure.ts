// Measures text. Character widths are measured once per font, and scaled to the font size.

import { cssFont, fontSettings, fontsVersion } from './fonts';

/** Scripts whose characters can be drawn separately. Others (emoji, joined scripts) are drawn in clusters. */
const UNJOINED_SCRIPTS =
  '\\u0020-\\u007e\\u00a1-\\u024f\\u0370-\\u03ff\\u0400-\\u04ff\\u2000-\\u206f\\u20a0-\\u20bf\\u2190-\\u22ff\\u2460-\\u25ff\\u3000-\\u9fff\\uac00-\\ud7af\\uff00-\\uffef';
const CLUSTER_PATTERN = new RegExp(
  `[${UNJOINED_SCRIPTS}][\\u0300-\\u036f\\ufe00-\\ufe0f]*|[^${UNJOINED_SCRIPTS}]{1,16}`,
  'gu',
);

/** Splits "hi👍🏽" into "h", "i" and "👍🏽". */
function clustersOf(text: string): string[] {
  return text.match(CLUSTER_PATTERN) ?? [];
}

/** Font size for measuring, large enough to avoid rounding errors. */
const REFERENCE_SIZE = 100;
const LATIN_PATTERN = /^[A-Za-z.,'-]$/;
/** Chinese characters are square in all fonts. */
const SQUARE_PATTERN = /^[\u4e00-\u9fff]$/;

interface FontMetrics {
  /** CSS font in the reference size. */
  css: string;
  clusterWidths: Map<string, number>;
  /** Kerning by letter pair. */
  kernings: Map<string, number>;
}

const metricsByFont = new Map<string, FontMetrics>();
/** Value of `fontsVersion()` for these metrics. */
let metricsVersion = 0;
/** Created for the first text. Null without a browser (tests, server). */
let context: CanvasRenderingContext2D | null | undefined;
let currentFont = '';

/** Returns the width of a text in a CSS font, without the cache. */
function measureRaw(text: string, font: string): number {
  if (context === undefined) {
    context = typeof document === 'undefined' ? null : document.createElement('canvas').getContext('2d');
  }
  if (!context) return estimateWidth(text);
  if (font !== currentFont) {
    context.font = font;
    currentFont = font;
  }
  return context.measureText(text).width;
}

/** Estimates Chinese characters as square, and others as half as wide. */
function estimateWidth(text: string): number {
  let width = 0;
  for (const char of text) width += char.charCodeAt(0) > 255 ? REFERENCE_SIZE : REFERENCE_SIZE / 2;
  return width;
}

/** Returns the width of a text. Calls `onCluster` with each character cluster and its offset. */
export function measureText(
  text: string,
  font: string | undefined,
  size: number,
  weight: number,
  onCluster?: (cluster: string, x: number) => void,
): number {
  // Device fonts, with other widths, replace fonts until they have loaded.
  if (metricsVersion !== fontsVersion()) metricsByFont.clear();
  metricsVersion = fontsVersion();
  const key = `${font || fontSettings.defaultFont} ${weight}`;
  let metrics = metricsByFont.get(key);
  if (!metrics) {
    metrics = { css: cssFont(font, REFERENCE_SIZE, weight), clusterWidths: new Map(), kernings: new Map() };
    metricsByFont.set(key, metrics);
  }
  const scale = size / REFERENCE_SIZE;
  let x = 0;
  let previousCluster = '';
  let previousWidth = 0;
  for (const cluster of clustersOf(text)) {
    let width = metrics.clusterWidths.get(cluster);
    if (width === undefined) {
      width = SQUARE_PATTERN.test(cluster) ? REFERENCE_SIZE : measureRaw(cluster, metrics.css);
      metrics.clusterWidths.set(cluster, width);
    }
    if (LATIN_PATTERN.test(cluster) && LATIN_PATTERN.test(previousCluster))
      x += getKerning(previousCluster + cluster, previousWidth + width, metrics) * scale;
    onCluster?.(cluster, x);
    x += width * scale;
    previousCluster = cluster;
    previousWidth = width;
  }
  return x;
}

/** Returns the kerning of a pair of letters, such as "AV": its width minus `widthWithoutKerning`. */
function getKerning(pair: string, widthWithoutKerning: number, { css, kernings }: FontMetrics): number {
  let kerning = kernings.get(pair);
  if (kerning === undefined) {
    kerning = measureRaw(pair, css) - widthWithoutKerning;
    kernings.set(pair, kerning);
  }
  return kerning;
}
