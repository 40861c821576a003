// Packs images into texture atlases. Unchanged pages are cached.

import fs from 'node:fs';
import path from 'node:path';
// Import the .mjs file directly: the package's main file isn't marked as an ES module.
import { MaxRectsPacker } from 'maxrects-packer/dist/maxrects-packer.mjs';
import sharp, { type Sharp } from 'sharp';
import type { AtlasData, SpriteData } from '../../src/engine/ui/format';
import { limitConcurrency, pixelRatioOf, type Raster } from './images';
import { CACHE_DIR, hashOf, ROOT_DIR, writeFile, writeOutput } from './paths';

const MAX_PAGE_SIZE = 2048;
/** Padding around each image, so that texture filtering doesn't blend in neighbours. */
const PADDING = 2;
/** Part of the padding that repeats the border pixels, so that scaling doesn't mix in transparent ones. */
const REPEATED_PIXELS = 1;
/** Parts of the cache keys. Increase them after a change of the output. */
const PAGE_CACHE_VERSION = '5';
const IMAGE_CACHE_VERSION = '6';

export interface PackedImages {
  /** One per page. */
  atlases: AtlasData[];
  /** Regions by image hash. */
  sprites: Map<string, SpriteData>;
}

export interface AtlasPage {
  width: number;
  height: number;
  /** Texture pixels per logical pixel. */
  pixelRatio: number;
  /** Top left corners of the images, by image hash. */
  placements: { hash: string; x: number; y: number }[];
}

/**
 * Packs images into texture pages. Each group of `groupOf` gets separate pages, which are named after it. Images with a
 * file name get a page for themselves.
 */
export async function packAtlas(
  name: string,
  rasters: Raster[],
  { groupOf = () => 'atlas', folder }: { groupOf?: (hash: string) => string; folder: string },
): Promise<PackedImages> {
  const atlases: AtlasData[] = [];
  const sprites = new Map<string, SpriteData>();
  const rastersByHash = new Map(rasters.map((raster) => [raster.hash, raster]));
  const addSprite = (raster: Raster, atlas: number, x: number, y: number): void => {
    const { hash, left, top, width, height } = raster;
    const scale = pixelRatioOf(raster.image);
    const offset: [number, number] = [left / scale, top / scale];
    sprites.set(hash, {
      atlas,
      rect: [x, y, width, height],
      size: raster.image.size,
      ...(left > 0 || top > 0 ? { offset } : {}),
    });
  };
  const writeFileTo = (file: string, data: Buffer): void =>
    writeOutput(path.join(ROOT_DIR, folder, file), data);

  // Images with a file name.
  for (const raster of rastersByHash.values()) {
    const { file } = raster.image;
    if (!file) continue;
    writeFileTo(file, await encode(raster, file));
    addSprite(raster, atlases.length, 0, 0);
    atlases.push({ file: `${folder}/${file}`, scale: pixelRatioOf(raster.image) });
  }
  // All other images, sorted so that the output doesn't depend on their order.
  const packedRasters = [...rastersByHash.values()]
    .filter((raster) => !raster.image.file)
    .sort((a, b) => (a.hash < b.hash ? -1 : 1));
  const groups = new Set(packedRasters.map(({ hash }) => groupOf(hash)));
  for (const group of groups) {
    const groupRasters = packedRasters.filter(({ hash }) => groupOf(hash) === group);
    for (const page of packPages(groupRasters)) {
      const file = `ui/skin/${name}_${group}${atlases.length}.webp`;
      writeFileTo(file, await drawPage(page, rastersByHash));
      for (const { hash, x, y } of page.placements) addSprite(rastersByHash.get(hash)!, atlases.length, x, y);
      atlases.push({ file: `${folder}/${file}`, scale: page.pixelRatio });
    }
  }
  return { atlases, sprites };
}

/** Assigns each image to a page and position. Images of different pixel ratios are on separate pages. */
export function packPages(rasters: Raster[]): AtlasPage[] {
  const pages: AtlasPage[] = [];
  const pixelRatios = new Set(rasters.map(({ image }) => pixelRatioOf(image)));
  for (const pixelRatio of pixelRatios) {
    const packer = new MaxRectsPacker(MAX_PAGE_SIZE, MAX_PAGE_SIZE, PADDING * 2, {
      smart: true,
      // The size needn't be a power of two.
      pot: false,
      square: false,
      allowRotation: false,
      border: PADDING,
    });
    for (const { image, width, height, hash } of rasters)
      if (pixelRatioOf(image) === pixelRatio) packer.add(width, height, hash);
    for (const bin of packer.bins) {
      const placements = bin.rects.map((rect) => ({ hash: rect.data as string, x: rect.x, y: rect.y }));
      pages.push({ width: bin.width, height: bin.height, pixelRatio, placements });
    }
  }
  return pages;
}

/** Returns an atlas page as WebP file. */
export const drawPage = (page: AtlasPage, rastersByHash: Map<string, Raster>): Promise<Buffer> =>
  limitConcurrency(() => composePage(page, rastersByHash));

async function composePage(page: AtlasPage, rastersByHash: Map<string, Raster>): Promise<Buffer> {
  const file = path.join(CACHE_DIR, 'atlas', `${hashOf(PAGE_CACHE_VERSION, JSON.stringify(page))}.webp`);
  if (fs.existsSync(file)) return fs.readFileSync(file);
  const inputs = await Promise.all(
    page.placements.map(async ({ hash, x, y }) => {
      const { data, info } = await sharp(rastersByHash.get(hash)!.readPng())
        .extend({
          top: REPEATED_PIXELS,
          bottom: REPEATED_PIXELS,
          left: REPEATED_PIXELS,
          right: REPEATED_PIXELS,
          extendWith: 'copy',
        })
        .raw()
        .toBuffer({ resolveWithObject: true });
      return { input: data, raw: info, left: x - REPEATED_PIXELS, top: y - REPEATED_PIXELS };
    }),
  );
  const { width, height } = page;
  const data = await sharp({
    create: { width, height, channels: 4, background: { r: 0, g: 0, b: 0, alpha: 0 } },
  })
    .composite(inputs)
    // With `nearLossless`, a lower `quality` only simplifies colours more, for smaller files.
    .webp({ nearLossless: true, quality: 1, effort: 4 })
    .toBuffer();
  writeFile(file, data);
  return data;
}

/** Encodes an image in the format of the file name's extension. */
export const encode = (raster: Raster, file: string): Promise<Buffer> =>
  limitConcurrency(() => compress(raster, file));

function setFormat(image: Sharp, file: string): Sharp {
  if (/\.jpe?g$/.test(file))
    return image.flatten({ background: '#ffffff' }).jpeg({ quality: 70, mozjpeg: true });
  // A palette reduces drawings to a third of their size, without visible loss.
  if (/\.png$/.test(file)) return image.png({ compressionLevel: 9, palette: true, quality: 100 });
  return image.webp({ quality: 86, alphaQuality: 100, effort: 5 });
}

async function compress(raster: Raster, file: string): Promise<Buffer> {
  const cacheFile = path.join(
    CACHE_DIR,
    'atlas',
    `${raster.hash}-${IMAGE_CACHE_VERSION}${path.extname(file)}`,
  );
  if (fs.existsSync(cacheFile)) return fs.readFileSync(cacheFile);
  const data = await setFormat(sharp(raster.readPng()), file).toBuffer();
  writeFile(cacheFile, data);
  return data;
}
