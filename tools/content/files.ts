// Renders the images that the game loads by path. Each module in content/art/files exports a list of them.

import path from 'node:path';
import type { SvgImage } from '../../content/jsx/elements';
import { encode } from './atlas';
import { pixelRatioOf, rasterize } from './images';
import { loadModules } from './modules';
import { CONTENT_DIR, writeRes } from './paths';
import { ContentErrors } from './report';
import { listInputFiles } from './stepFiles';

/** Build step: writes all images, with a JSON file for those that have named regions. */
export async function buildFiles(): Promise<void> {
  const errors = new ContentErrors();
  const modules = await loadModules<{ default: SvgImage[] }>(
    listInputFiles(path.join(CONTENT_DIR, 'art/files'), /\.tsx?$/),
  );
  const images = new Map<string, SvgImage>();
  for (const [fileName, { default: moduleImages }] of modules) {
    const source = { fileName, lineNumber: 1 };
    for (const image of moduleImages) {
      if (!image.file) errors.add('an image has no file path', source);
      else if (images.has(image.file)) errors.add(`duplicate image ${image.file}`, source);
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

/** Describes the named regions of an image, in pixels. */
function formatAtlas(image: SvgImage): string {
  const scale = pixelRatioOf(image);
  const frames: Record<string, object> = {};
  for (const [name, box] of Object.entries(image.regions!)) {
    const [x, y, w, h] = box.map((length) => length * scale);
    frames[name] = { x, y, w, h };
  }
  return JSON.stringify({ meta: { scale }, frames });
}

/** Writes the list of named resources that the client reads at startup. It is empty, because all are loaded by path. */
export async function buildResourceList(): Promise<void> {
  writeRes('resource/default.res.json', JSON.stringify({ resources: [], groups: [] }));
}
