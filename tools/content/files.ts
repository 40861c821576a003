// Renders the images that the game loads by path. Each module in content/art/files exports a list of them.

import path from 'node:path';
import type { SvgImage } from '../../content/jsx/elements';
import { encode } from './atlas';
import { DEFAULT_PIXEL_RATIO, rasterize } from './images';
import { loadModules } from './modules';
import { CONTENT_DIR, writeRes } from './paths';
import { ContentErrors } from './report';
import { listInputFiles } from './stepFiles';

export async function buildFiles(): Promise<void> {
  const errors = new ContentErrors();
  const modules = await loadModules<{ default: SvgImage[] }>(
    listInputFiles(path.join(CONTENT_DIR, 'art/files'), /\.tsx?$/),
  );
  const images = new Map<string, SvgImage>();
  for (const [source, { default: list }] of modules) {
    for (const image of list) {
      const at = { fileName: source, lineNumber: 1 };
      if (!image.file) errors.add('an image has no file path', at);
      else if (images.has(image.file)) errors.add(`duplicate image ${image.file}`, at);
      else images.set(image.file, image);
    }
  }
  errors.throwIfAny();
  await Promise.all(
    [...images].map(async ([file, image]) => {
      // `tile` keeps transparent margins: code that loads images by path relies on their full size.
      writeRes(file, await encode(await rasterize({ ...image, tile: true }), file));
      if (image.regions) writeRes(file.replace(/\.\w+$/, '.json'), formatAtlas(image));
    }),
  );
}

function formatAtlas({ regions, pixelRatio = DEFAULT_PIXEL_RATIO }: SvgImage): string {
  const frames = Object.entries(regions!).map(([name, box]) => {
    const [x, y, w, h] = box.map((length) => length * pixelRatio);
    return [name, { x, y, w, h }];
  });
  return JSON.stringify({ meta: { scale: pixelRatio }, frames: Object.fromEntries(frames) });
}

/** Writes the list of named resources that the client reads at startup. It is empty, because all are loaded by path. */
export async function buildResourceList(): Promise<void> {
  writeRes('resource/default.res.json', JSON.stringify({ resources: [], groups: [] }));
}
