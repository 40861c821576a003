// Renders the images that the game loads by path. Each module in content/art/files exports a list of them.

import path from 'node:path';
import type { Picture } from '../../content/screen/elements';
import { encode } from './atlas';
import { loadModules } from './modules';
import { CONTENT, writeRes } from './paths';
import { DENSITY, rasterize } from './pictures';
import { ContentErrors } from './report';
import { filesIn } from './trace';

export async function buildFiles(): Promise<void> {
  const errors = new ContentErrors();
  const modules = await loadModules(filesIn(path.join(CONTENT, 'art/files'), /\.tsx?$/));
  const pictures = new Map<string, Picture>();
  for (const [source, { default: list }] of modules) {
    for (const picture of list as Picture[]) {
      const at = { fileName: source, lineNumber: 1 };
      if (!picture.file) errors.add('an image has no file path', at);
      else if (pictures.has(picture.file)) errors.add(`duplicate image ${picture.file}`, at);
      else pictures.set(picture.file, picture);
    }
  }
  errors.throwIfAny();
  await Promise.all(
    [...pictures].map(async ([file, picture]) => {
      // `tile` keeps transparent margins: code that loads images by path relies on their full size.
      writeRes(file, await encode(await rasterize({ ...picture, tile: true }), file));
      if (picture.parts) writeRes(file.replace(/\.\w+$/, '.json'), formatAtlas(picture));
    }),
  );
}

function formatAtlas({ parts, density = DENSITY }: Picture): string {
  const frames = Object.entries(parts!).map(([name, box]) => {
    const [x, y, w, h] = box.map((length) => length * density);
    return [name, { x, y, w, h }];
  });
  return JSON.stringify({ meta: { scale: density }, frames: Object.fromEntries(frames) });
}

/** Writes the list of named resources that the client reads at startup. It is empty, because all are loaded by path. */
export async function buildResourceList(): Promise<void> {
  writeRes('resource/default.res.json', JSON.stringify({ resources: [], groups: [] }));
}
