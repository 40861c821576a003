import fs from 'node:fs';
import path from 'node:path';
import { expect, it } from 'vitest';
import { CONTENT_DIR, ROOT_DIR } from './paths';
import { listFiles } from './stepFiles';

/** Optional fonts that only a device or publishing platform provides. */
const OPTIONAL_FILES = ['res/defaultFont.ttf', 'res/font/mkwtyt.ttf'];

it('every file, sound and package that the code loads by name exists', () => {
  const src = path.join(ROOT_DIR, 'src');
  const texts = listFiles(src, /(?<!test)\.ts$/).map((file) => fs.readFileSync(path.join(src, file), 'utf8'));
  const matchAll = (pattern: RegExp): string[] =>
    texts.flatMap((text) => [...text.matchAll(pattern)].map(([, name]) => name));
  // JSON files of avatars are bundled in another file.
  const files = matchAll(/'(res\/[^']*\.(?!json)\w+)'/g).filter((file) => !OPTIONAL_FILES.includes(file));
  const packages = matchAll(/PACKAGES?\w* = \[?([^\]\n;]+)/g).flatMap(
    (names) => names.match(/(?<=')\w+/g) ?? [],
  );
  expect([files.length > 10, packages.length > 3]).toEqual([true, true]);
  const sounds = matchAll(/getMusicPath\('(\w+)'\)/g).map((name) => `res/sound/${name}.mp3`);
  const missing = [
    ...[...files, ...sounds].filter((file) => !fs.existsSync(path.join(ROOT_DIR, file))),
    ...packages.filter((name) => !fs.existsSync(path.join(CONTENT_DIR, 'screens', `${name}.tsx`))),
  ];
  expect(missing).toEqual([]);
});
