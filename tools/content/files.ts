// Pictures that the game loads by their path. Each module in content/art/files gives a list of them.

import path from 'node:path';
import type { Picture } from '../screen/elements';
import { encode } from './atlas';
import { filesIn, loadModules } from './modules';
import { CONTENT, writeRes } from './paths';
import { rasterize } from './pictures';
import { ContentErrors } from './report';

export async function buildFiles(): Promise<void> {
  const errors = new ContentErrors();
  const modules = await loadModules(filesIn(path.join(CONTENT, 'art/files'), /\.tsx?$/));
  const pictures = new Map<string, Picture>();
  for (const [source, { default: list }] of modules) {
    for (const picture of list as Picture[]) {
      const at = { fileName: source, lineNumber: 1 };
      if (!picture.file) errors.add('a picture without the path of its file', at);
      else if (pictures.has(picture.file)) errors.add(`${picture.file} is drawn twice`, at);
      else pictures.set(picture.file, picture);
    }
  }
  errors.throwIfAny();
  await Promise.all(
    [...pictures].map(async ([file, picture]) =>
      writeRes(file, await encode(await rasterize(picture), file)),
    ),
  );
}
