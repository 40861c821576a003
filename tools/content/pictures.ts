// SVG to pixels, kept by the drawing's hash.

import fs from 'node:fs';
import path from 'node:path';
import sharp from 'sharp';
import type { Picture } from '../../content/screen/elements';
import { CACHE, hashOf, writeFile } from './paths';
import { createSemaphore } from './semaphore';

export const DENSITY = 2;

export interface Raster {
  hash: string;
  picture: Picture;
  /** Texture pixels: the part that has something on it, and where that lay in the whole. */
  width: number;
  height: number;
  left: number;
  top: number;
  png(): Buffer;
}

export function pictureHash(picture: Picture): string {
  const { svg, size, nine, tile, density, file } = picture;
  return hashOf('3', svg, JSON.stringify([size, nine, tile, density, file]));
}

/** The drawing at the given size, or a part of it, as a document of its own. */
function svgOf(picture: Picture, scale: number, part?: Box): Buffer {
  const [width, height] = picture.size;
  const { svg } = picture;
  const markup = svg.trimStart().startsWith('<svg')
    ? svg
    : `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="0 0 ${width} ${height}">${svg}</svg>`;
  const shown = markup.replace(/<svg\b([^>]*)>/, (_all, attributes: string) => {
    const rest = attributes.replace(/\s(width|height)="[^"]*"/g, '');
    if (!part) return `<svg${rest} width="${width * scale}" height="${height * scale}">`;
    const seen = rest.replace(/viewBox="([^"]+)"/, (_box, numbers: string) => {
      const [x, y, w, h] = numbers.split(/[\s,]+/).map(Number);
      const [across, down] = [w / (width * scale), h / (height * scale)];
      return `viewBox="${x + part.left * across} ${y + part.top * down} ${part.width * across} ${part.height * down}"`;
    });
    return `<svg${seen} width="${part.width}" height="${part.height}">`;
  });
  return Buffer.from(shown);
}

const EMBEDDED_DRAWINGS = /<image\b([^>]*) data-scale="([^"]+)" href="data:image\/svg\+xml;base64,([^"]+)"/g;

/** Parts that a drawing puts on a canvas of their own become pixels first. */
async function rasterizeEmbedded(picture: Picture, scale: number): Promise<Picture> {
  const parts = [...picture.svg.matchAll(EMBEDDED_DRAWINGS)];
  if (parts.length === 0) return picture;
  const drawn = await Promise.all(
    parts.map(async ([, , own, data]) => {
      const png = await sharp(Buffer.from(data, 'base64'), { density: 72 * scale * Number(own) })
        .png({ compressionLevel: 1 })
        .toBuffer();
      return png.toString('base64');
    }),
  );
  let next = 0;
  const svg = picture.svg.replace(
    EMBEDDED_DRAWINGS,
    (_all, before: string) => `<image${before} href="data:image/png;base64,${drawn[next++]}"`,
  );
  return { ...picture, svg };
}

/** As many pictures are drawn at a time as there are threads for it. */
export const limitConcurrency = createSemaphore(Number(process.env.UV_THREADPOOL_SIZE ?? 4));

export const rasterize = (picture: Picture): Promise<Raster> => limitConcurrency(() => draw(picture));

async function draw(picture: Picture): Promise<Raster> {
  const hash = pictureHash(picture);
  const file = path.join(CACHE, 'pictures', hash);
  const png = (): Buffer => fs.readFileSync(`${file}.png`);
  if (fs.existsSync(`${file}.json`))
    return { hash, picture, png, ...JSON.parse(fs.readFileSync(`${file}.json`, 'utf8')) };

  const scale = picture.density ?? DENSITY;
  const drawing = await rasterizeEmbedded(picture, scale);
  // Pictures that are cut into nine or repeated count on their full size.
  const whole = picture.nine || picture.tile;
  const part = whole ? undefined : await roughBox(drawing, scale);
  const { data, info } = await pixelsOf(svgOf(drawing, scale, part));
  const used = whole ? { left: 0, top: 0, width: info.width, height: info.height } : usedBox(data, info);
  writeFile(
    `${file}.png`,
    await sharp(data, { raw: info }).extract(used).png({ compressionLevel: 6 }).toBuffer(),
  );
  const box: Box = { ...used, left: used.left + (part?.left ?? 0), top: used.top + (part?.top ?? 0) };
  writeFile(`${file}.json`, JSON.stringify(box));
  return { hash, picture, png, ...box };
}

/** True when a drawing goes on beyond its frame, where it is cut off. */
export function touchesEdge({ picture, left, top, width, height }: Raster): boolean {
  const [right, bottom] = picture.size.map((length) => Math.round(length * (picture.density ?? DENSITY)));
  if (width * height === 1) return false;
  return left === 0 || top === 0 || left + width >= right || top + height >= bottom;
}

type Info = { width: number; height: number };
type Box = { left: number; top: number; width: number; height: number };

function pixelsOf(svg: Buffer) {
  return sharp(svg, { limitInputPixels: false, unlimited: true })
    .ensureAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true });
}

const PROBE_DOWNSCALE = 6;
/** Pixels of the small copy around what it shows: soft shadows inside a shape come from beyond its edge. */
const PROBE_MARGIN = 5;

/** Most drawings fill a small part of their frame. A small copy tells which, so that only that is drawn in full. */
async function roughBox(picture: Picture, scale: number): Promise<Box | undefined> {
  const [width, height] = picture.size.map((length) => Math.round(length * scale));
  const own = /^\s*<svg\b[^>]*viewBox="([^"]+)"/
    .exec(picture.svg)?.[1]
    .split(/[\s,]+/)
    .map(Number);
  // A drawing that doesn't fill its frame evenly can't be cut by numbers.
  if (
    Math.min(width, height) < PROBE_DOWNSCALE * 4 ||
    (own && Math.abs(own[2] / own[3] - width / height) > 0.01)
  )
    return undefined;
  const { data, info } = await pixelsOf(svgOf(picture, scale / PROBE_DOWNSCALE));
  const { left, top, width: w, height: h } = usedBox(data, info);
  const from = (at: number): number => Math.max(0, (at - PROBE_MARGIN) * PROBE_DOWNSCALE);
  const to = (at: number, end: number): number => Math.min(end, (at + PROBE_MARGIN) * PROBE_DOWNSCALE);
  const [x, y] = [from(left), from(top)];
  return { left: x, top: y, width: to(left + w, width) - x, height: to(top + h, height) - y };
}

function usedBox(data: Buffer, { width, height }: Info): Box {
  let left = width;
  let right = -1;
  let top = height;
  let bottom = -1;
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      if (data[(y * width + x) * 4 + 3] === 0) continue;
      if (x < left) left = x;
      if (x > right) right = x;
      if (y < top) top = y;
      bottom = y;
    }
  }
  // An empty drawing keeps one pixel, so that it stays a picture.
  return right < 0
    ? { left: 0, top: 0, width: 1, height: 1 }
    : { left, top, width: right - left + 1, height: bottom - top + 1 };
}
