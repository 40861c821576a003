// SVG to pixels, kept by the drawing's hash.

import fs from 'node:fs';
import path from 'node:path';
import sharp from 'sharp';
import type { Picture } from '../screen/elements';
import { CACHE, hashOf } from './paths';

export const DENSITY = 2;

export interface Raster {
  hash: string;
  picture: Picture;
  png: Buffer;
  /** Texture pixels: the trimmed rectangle and where it lay. */
  width: number;
  height: number;
  left: number;
  top: number;
}

export function pictureHash(picture: Picture): string {
  const { svg, size, nine, tile, density, file } = picture;
  return hashOf('3', svg, JSON.stringify([size, nine, tile, density, file]));
}

export function svgOf(picture: Picture, scale: number): Buffer {
  const [width, height] = picture.size;
  const markup = picture.svg.trimStart().startsWith('<svg')
    ? picture.svg
    : `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="0 0 ${width} ${height}">${picture.svg}</svg>`;
  // The outer size decides how many pixels are drawn.
  const sized = markup.replace(/<svg\b([^>]*)>/, (_all, attributes: string) => {
    const rest = attributes.replace(/\s(width|height)="[^"]*"/g, '');
    return `<svg${rest} width="${width * scale}" height="${height * scale}">`;
  });
  return Buffer.from(sized);
}

export async function rasterize(picture: Picture): Promise<Raster> {
  const hash = pictureHash(picture);
  const file = path.join(CACHE, 'pictures', hash);
  if (fs.existsSync(`${file}.json`)) {
    return {
      hash,
      picture,
      png: fs.readFileSync(`${file}.png`),
      ...JSON.parse(fs.readFileSync(`${file}.json`, 'utf8')),
    };
  }
  const scale = picture.density ?? DENSITY;
  const { data, info } = await sharp(svgOf(picture, scale), { limitInputPixels: false })
    .ensureAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true });
  // Slices and tiles count on their full size.
  const box = picture.nine || picture.tile ? fullBox(info) : usedBox(data, info);
  const png = await sharp(data, { raw: info }).extract(box).png({ compressionLevel: 6 }).toBuffer();
  fs.mkdirSync(path.dirname(file), { recursive: true });
  fs.writeFileSync(`${file}.png`, png);
  fs.writeFileSync(`${file}.json`, JSON.stringify(box));
  return { hash, picture, png, ...box };
}

type Info = { width: number; height: number };
type Box = { left: number; top: number; width: number; height: number };

function fullBox({ width, height }: Info): Box {
  return { left: 0, top: 0, width, height };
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
