import fs from 'node:fs';
import path from 'node:path';
import { expect, it } from 'vitest';
import { CONTENT, ROOT } from './paths';
import { list } from './trace';

/** They come from a device or a publisher, if at all. */
const ELSEWHERE = ['res/defaultFont.ttf', 'res/font/mkwtyt.ttf'];

it('every file, sound and package that the code loads by its name is there', () => {
  const src = path.join(ROOT, 'src');
  const texts = list(src, /(?<!test)\.ts$/).map((file) => fs.readFileSync(path.join(src, file), 'utf8'));
  const all = (pattern: RegExp): string[] =>
    texts.flatMap((text) => [...text.matchAll(pattern)].map(([, name]) => name));
  // The figures' own files lie in one of these.
  const files = all(/'(res\/[^']*\.(?!json)\w+)'/g).filter((file) => !ELSEWHERE.includes(file));
  const packages = all(/PACKAGES?\w* = \[?([^\]\n;]+)/g).flatMap((names) => names.match(/(?<=')\w+/g) ?? []);
  expect([files.length > 10, packages.length > 3]).toEqual([true, true]);
  const sounds = all(/getMusicPath\('(\w+)'\)/g).map((name) => `res/sound/${name}.mp3`);
  const missing = [
    ...[...files, ...sounds].filter((file) => !fs.existsSync(path.join(ROOT, file))),
    ...packages.filter((name) => !fs.existsSync(path.join(CONTENT, 'screens', `${name}.tsx`))),
  ];
  expect(missing).toEqual([]);
});
