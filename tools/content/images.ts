// Renders SVG drawings to PNG. The results are cached by hash.

import fs from 'node:fs';
import path from 'node:path';
import sharp from 'sharp';
import type { SvgImage } from '../../content/jsx/elements';
import { CACHE_DIR, hashOf, writeFile } from './paths';
import { createSemaphore } from './semaphore';

/** Returns the number of image pixels per logical pixel. */
export const pixelRatioOf = ({ pixelRatio = 2 }: SvgImage): number => pixelRatio;
const pixelSizeOf = ({ size }: SvgImage, scale: number): number[] =>
  size.map((length) => Math.round(length * scale));

/** Part of the cache keys. Increase it after a change of the output. */
const CACHE_VERSION = '3';

type PixelSize = { width: number; height: number };
type Box = PixelSize & { left: number; top: number };

/** Rendered image. The box contains its visible pixels, in pixels of the full image. */
export interface Raster extends Box {
  hash: string;
  image: SvgImage;
  /** Reads the content of the box from the cache. */
  readPng(): Buffer;
}

export function hashImage(image: SvgImage): string {
  const { svg, size, nineSlice, tile, pixelRatio, file } = image;
  return hashOf(CACHE_VERSION, svg, JSON.stringify([size, nineSlice, tile, pixelRatio, file]));
}

/** Returns an SVG document that renders the drawing, or only `drawnPart` of it in output pixels, at the given scale. */
function createSvgDocument({ svg, size }: SvgImage, scale: number, drawnPart?: Box): Buffer {
  const [width, height] = size;
  const isDocument = svg.trimStart().startsWith('<svg');
  const markup = isDocument
    ? svg
    : `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="0 0 ${width} ${height}">${svg}</svg>`;
  const fullSize = { width: width * scale, height: height * scale };
  return Buffer.from(markup.replace(/<svg\b[^>]*>/, (tag) => setOutputSize(tag, fullSize, drawnPart)));
}

/** Sets the width and height in the opening tag of an SVG document. Crops it to `drawnPart`, if there is one. */
function setOutputSize(tag: string, fullSize: PixelSize, drawnPart?: Box): string {
  const { width, height } = drawnPart ?? fullSize;
  const sizedTag = tag
    .replace(/\s(width|height)="[^"]*"/g, '')
    .replace('<svg', `<svg width="${width}" height="${height}"`);
  if (!drawnPart) return sizedTag;
  return sizedTag.replace(
    /viewBox="([^"]+)"/,
    (_attribute, viewBox: string) => `viewBox="${cropViewBox(viewBox, fullSize, drawnPart)}"`,
  );
}

/** Crops a `viewBox`, such as "0 0 32 32", to a part that is given in pixels of the full image. */
function cropViewBox(viewBox: string, fullSize: PixelSize, part: Box): string {
  const [x, y, width, height] = viewBox.split(/[\s,]+/).map(Number);
  const unitsPerPixelX = width / fullSize.width;
  const unitsPerPixelY = height / fullSize.height;
  const croppedBox = [
    x + part.left * unitsPerPixelX,
    y + part.top * unitsPerPixelY,
    part.width * unitsPerPixelX,
    part.height * unitsPerPixelY,
  ];
  return croppedBox.join(' ');
}

/** Like `replace` with a callback, but the callback can return a promise. It handles all matches in parallel. */
async function replaceAsync(
  text: string,
  pattern: RegExp,
  createReplacement: (match: RegExpExecArray) => Promise<string>,
): Promise<string> {
  const replacements = await Promise.all([...text.matchAll(pattern)].map(createReplacement));
  // `replace` finds the same matches in the same order.
  return text.replace(pattern, () => replacements.shift()!);
}

/** Matches the images of `embedAsImage`: other attributes, scale, and the SVG in Base64. */
const EMBEDDED_DRAWINGS = /<image\b([^>]*) data-scale="([^"]+)" href="data:image\/svg\+xml;base64,([^"]+)"/g;

/** Replaces the images of `embedAsImage` by PNG, in the resolution in which they are displayed. */
async function rasterizeEmbedded(image: SvgImage, scale: number): Promise<SvgImage> {
  const svg = await replaceAsync(image.svg, EMBEDDED_DRAWINGS, async ([, attributes, imageScale, data]) => {
    // At a density of 72, one unit of the SVG is one pixel.
    const density = 72 * scale * Number(imageScale);
    const png = await sharp(Buffer.from(data, 'base64'), { density }).png({ compressionLevel: 1 }).toBuffer();
    return `<image${attributes} href="data:image/png;base64,${png.toString('base64')}"`;
  });
  return { ...image, svg };
}

/** Renders at most one image per thread at a time. */
export const limitConcurrency = createSemaphore(Number(process.env.UV_THREADPOOL_SIZE ?? 4));

/** Renders an image, or returns the cached result. */
export const rasterize = (image: SvgImage): Promise<Raster> =>
  limitConcurrency(async () => {
    const hash = hashImage(image);
    const pngFile = path.join(CACHE_DIR, 'pictures', `${hash}.png`);
    const boxFile = path.join(CACHE_DIR, 'pictures', `${hash}.json`);
    if (!fs.existsSync(boxFile)) {
      const { png, box } = await render(image);
      writeFile(pngFile, png);
      // Written last, because its existence shows that both are complete.
      writeFile(boxFile, JSON.stringify(box));
    }
    const box: Box = JSON.parse(fs.readFileSync(boxFile, 'utf8'));
    return { hash, image, ...box, readPng: () => fs.readFileSync(pngFile) };
  });

/** Renders an image without its transparent margins. Nine-slice and tiled images keep them. */
async function render(image: SvgImage): Promise<{ png: Buffer; box: Box }> {
  const keepsMargins = image.nineSlice || image.tile;
  const scale = pixelRatioOf(image);
  const drawing = await rasterizeEmbedded(image, scale);
  const drawnPart = keepsMargins ? undefined : await estimateBox(drawing, scale);
  const { data, info } = await renderPixels(createSvgDocument(drawing, scale, drawnPart));
  const { left, top, width, height } = keepsMargins
    ? { left: 0, top: 0, width: info.width, height: info.height }
    : findOpaqueBounds(data, info);
  const visiblePixels = sharp(data, { raw: info }).extract({ left, top, width, height });
  return {
    png: await visiblePixels.png({ compressionLevel: 6 }).toBuffer(),
    box: { left: left + (drawnPart?.left ?? 0), top: top + (drawnPart?.top ?? 0), width, height },
  };
}

/** True if visible pixels touch the edge, where the drawing is probably clipped. */
export function touchesEdge({ image, left, top, width, height }: Raster): boolean {
  const [imageWidth, imageHeight] = pixelSizeOf(image, pixelRatioOf(image));
  // `findOpaqueBounds` returns one pixel for empty drawings.
  const isEmpty = width === 1 && height === 1;
  return !isEmpty && (left === 0 || top === 0 || left + width >= imageWidth || top + height >= imageHeight);
}

/** Renders an SVG document to RGBA pixels. */
function renderPixels(svg: Buffer) {
  return sharp(svg, { limitInputPixels: false, unlimited: true })
    .ensureAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true });
}

const PROBE_DOWNSCALE = 6;
/** Smaller images aren't worth a small copy. */
const MIN_PROBED_SIZE = 4 * PROBE_DOWNSCALE;
/** Margin in pixels of the small copy, because blurred shadows extend beyond what it shows. */
const PROBE_MARGIN = 5;

/** Returns width / height of an SVG document, or undefined for drawings without a `viewBox` of their own. */
function findAspectRatio(svg: string): number | undefined {
  const [, viewBox] = /^\s*<svg\b[^>]*viewBox="([^"]+)"/.exec(svg) ?? [];
  if (!viewBox) return undefined;
  const [, , width, height] = viewBox.split(/[\s,]+/).map(Number);
  return width / height;
}

/**
 * Estimates the bounding box of a drawing from a small copy, so that only this part is rendered in full size. Returns
 * undefined if the whole image must be rendered.
 */
async function estimateBox(image: SvgImage, scale: number): Promise<Box | undefined> {
  const [width, height] = pixelSizeOf(image, scale);
  if (Math.min(width, height) < MIN_PROBED_SIZE) return undefined;
  // A document with another aspect ratio is centred in the image, which `cropViewBox` can't crop.
  const aspectRatio = findAspectRatio(image.svg) ?? width / height;
  if (Math.abs(aspectRatio - width / height) > 0.01) return undefined;

  const { data, info } = await renderPixels(createSvgDocument(image, scale / PROBE_DOWNSCALE));
  const probeBox = findOpaqueBounds(data, info);
  // Convert coordinates of the small copy to the full size, with the margin and within the image.
  const toStart = (position: number): number => Math.max(0, (position - PROBE_MARGIN) * PROBE_DOWNSCALE);
  const toEnd = (position: number, max: number): number =>
    Math.min(max, (position + PROBE_MARGIN) * PROBE_DOWNSCALE);
  const [left, top] = [toStart(probeBox.left), toStart(probeBox.top)];
  const right = toEnd(probeBox.left + probeBox.width, width);
  const bottom = toEnd(probeBox.top + probeBox.height, height);
  return { left, top, width: right - left, height: bottom - top };
}

/** Returns the bounding box of all pixels that aren't fully transparent. */
function findOpaqueBounds(data: Buffer, { width, height }: PixelSize): Box {
  let left = width;
  let right = -1;
  let top = height;
  let bottom = -1;
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      if (data[(y * width + x) * 4 + 3] === 0) continue;
      left = Math.min(left, x);
      right = Math.max(right, x);
      top = Math.min(top, y);
      bottom = y;
    }
  }
  // Empty drawings keep one pixel, because images can't have the size 0.
  if (right < 0) return { left: 0, top: 0, width: 1, height: 1 };
  return { left, top, width: right - left + 1, height: bottom - top + 1 };
}
