// The open fonts of the game: a table of slices, and the letters of the first screens in one file. Without that
// the login would fetch dozens of slices for a few words.

import fs from 'node:fs';
import path from 'node:path';
import subsetFont from 'subset-font';
import { type FirstFont, type FontFamily, parseRange } from '../../src/engine/text/fontTable';
import { CACHE, hashOf, ROOT, writeRes } from './paths';
import { filesIn, noteRead } from './trace';

const MODULES = path.join(ROOT, 'node_modules');

/** Style sheets of the font packages; `whole` is one file with all letters, where a package has it. */
const SHEETS: { sheet: string; whole?: string }[] = [
  { sheet: '@fontsource/lilita-one/400.css' },
  { sheet: '@chinese-fonts/mksjh/dist/MaokenAssortedSans1.30/result.css' },
  ...[500, 700, 900].map((weight) => ({
    sheet: `@fontsource/noto-sans-sc/${weight}.css`,
    whole: `@fontsource/noto-sans-sc/files/noto-sans-sc-chinese-simplified-${weight}-normal.woff2`,
  })),
];

interface Face {
  family: string;
  weight: string;
  file: string;
  range: string;
}

function facesOf(sheet: string): Face[] {
  const file = path.join(MODULES, sheet);
  const css = fs.readFileSync(file, 'utf8').replace(/\/\*[\s\S]*?\*\//g, '');
  return [...css.matchAll(/@font-face\s*\{([^}]*)\}/g)].map(([, body]) => {
    const value = (name: string): string =>
      new RegExp(`${name}\\s*:\\s*([^;]+)`).exec(body)?.[1].trim() ?? '';
    const url = /url\(["']?([^"')]+\.woff2)["']?\)/.exec(body)?.[1] ?? '';
    return {
      family: value('font-family').replace(/["']/g, ''),
      weight: value('font-weight') || '400',
      file: path.resolve(path.dirname(file), url),
      range: (value('unicode-range') || 'U+0-10FFFF').replace(/U\+|\s/gi, '').toLowerCase(),
    };
  });
}

/** Letters that the screens before the lobby may show, and the panel of a lost connection: then no file can come. */
function firstLetters(): number[] {
  const within = (folder: string, pattern: RegExp): string[] => filesIn(path.join(ROOT, folder), pattern);
  const sources = [
    ...within('src/login', /^(?!ui\/).*\.ts$/),
    ...within('src/projectCore/boot', /\.ts$/),
    ...within('content/screens', /^(Login|Confirm|login\/.*)\.tsx$/),
    // Names of the zones, the notice.
    ...within('server', /^content\.ts$/),
  ];
  noteRead(...sources);
  const texts = sources
    .map((file) => fs.readFileSync(file, 'utf8').replace(/^\s*(\/\/|\*|\/\*).*$/gm, ''))
    .join('');
  const codes = new Set<number>();
  for (const char of texts) if (char >= ' ') codes.add(char.codePointAt(0)!);
  for (let code = 32; code < 127; code++) codes.add(code);
  return [...codes].sort((a, b) => a - b);
}

export async function buildFonts(): Promise<void> {
  const letters = firstLetters();
  const families = new Map<string, FontFamily>();
  const first: FirstFont[] = [];
  const take = async (face: Face, file: string, codes: number[]): Promise<void> => {
    if (codes.length === 0) return;
    const data = (await subset(file, codes)).toString('base64');
    first.push({
      family: face.family,
      weight: Number(face.weight),
      chars: String.fromCodePoint(...codes),
      data,
    });
  };
  for (const { sheet, whole } of SHEETS) {
    const faces = facesOf(sheet);
    for (const face of faces) {
      const { family, weight, file, range } = face;
      const name = path.basename(file);
      writeRes(`font/${name}`, fs.readFileSync(file));
      let entry = families.get(family);
      if (!entry) families.set(family, (entry = { family, slices: [] }));
      const slice = entry.slices.find((each) => each.range === range);
      if (slice) slice.files[weight] = name;
      else entry.slices.push({ range, files: { [weight]: name } });
      const ranges = parseRange(range);
      if (!whole)
        await take(
          face,
          file,
          letters.filter((code) => ranges.some(([from, to]) => code >= from && code <= to)),
        );
    }
    if (whole) await take(faces[0], path.join(MODULES, whole), letters);
  }
  writeRes('font/slices.json', JSON.stringify([...families.values()]));
  writeRes('font/first.json', JSON.stringify(first));
}

async function subset(file: string, codes: number[]): Promise<Buffer> {
  const cached = path.join(CACHE, 'fonts', hashOf(file, codes.join()));
  if (fs.existsSync(cached)) return fs.readFileSync(cached);
  const data = await subsetFont(fs.readFileSync(file), String.fromCodePoint(...codes), {
    targetFormat: 'woff2',
  });
  fs.mkdirSync(path.dirname(cached), { recursive: true });
  fs.writeFileSync(cached, data);
  return data;
}
