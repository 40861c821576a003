// The open fonts of the game, in files by who shows a letter first: the title, the lobby, battles, then all other words
// of the game. What players write to each other may need any letter; those are cut as the font packages cut them.

import fs from 'node:fs';
import path from 'node:path';
import * as fontkit from 'fontkit';
import subsetFont from 'subset-font';
import { getZones } from '../../server/content';
import {
  type CodeRange,
  encodeRanges,
  type FontFamily,
  parseCssRanges,
  type StartupFonts,
} from '../../src/engine/text/fontTable';
import { mergeFonts } from './mergeFonts';
import { CACHE, hashOf, matchFiles, ROOT, writeRes } from './paths';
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

/** Where the words of each group stand. The last one takes the letters that are left. */
const GROUPS: { name: string; sources: string; isHeading?: false }[] = [
  {
    // The panel of a lost connection belongs to it: while that is shown no font can be loaded.
    name: 'title',
    sources: `content/screens/login/titleScreen.tsx content/screens/Confirm.tsx
      src/login/cmd/*.ts src/projectCore/boot/*.ts`,
  },
  { name: 'names', sources: 'content/words/names.ts' },
  {
    name: 'lobby',
    sources: `content/screens/lobby/* content/screens/challenge/* content/screens/Lobby.tsx
      content/screens/Challenge.tsx src/game/comp/starChest.ts src/game/module/lobby/* src/game/module/challenge/*`,
  },
  // What guests say in the lobby, the first task, and the windows in which one chooses another zone or name.
  {
    name: 'talk',
    isHeading: false,
    sources: `content/tables/guests.ts content/screens/login/zones.tsx src/data/nameValidation.ts src/data/taskTypes.ts
      src/login/panels/nickname* src/login/panels/zone* src/login/panels/select*`,
  },
  {
    name: 'battle',
    sources: `content/screens/battle/* content/screens/common/* content/screens/Battle*.tsx content/screens/Guide.tsx
      content/tables/cards.ts content/tables/guide.ts content/tables/modules.ts content/world/heroes.ts
      content/battle/** src/game/battle/** src/game/guide/** src/game/module/cards/*
      src/game/module/battleResult/* src/game/module/rogueSkill/*`,
  },
  { name: 'game', sources: 'content/** src/data/** src/game/** src/login/**' },
];

interface Face {
  family: string;
  weight: string;
  file: string;
  ranges: CodeRange[];
}

function parseFontFaces(sheet: string): Face[] {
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
      ranges: parseCssRanges(value('unicode-range') || 'U+0-10FFFF').sort(([a], [b]) => a - b),
    };
  });
}

/** By group, ascending; each letter stands in one of them. */
function lettersOfGame(isHeading: boolean): Map<string, number[]> {
  const files = ['content', 'src/data', 'src/game', 'src/login', 'src/projectCore/boot']
    .flatMap((folder) => filesIn(path.join(ROOT, folder), /^(?!ui\/|words\/badWords).*\.tsx?$/))
    .map((file) => path.relative(ROOT, file).replaceAll(path.sep, '/'));
  const known = new Set<number>();
  const groups = new Map<string, number[]>();
  for (const { name, sources } of GROUPS.filter((group) => !isHeading || group.isHeading !== false)) {
    const own = matchFiles(files, sources).map((file) => path.join(ROOT, file));
    noteRead(...own);
    const texts = own.map((file) => fs.readFileSync(file, 'utf8').replace(/^\s*(\/\/|\*|\/\*).*$/gm, ''));
    if (name === 'title') {
      texts.push(...getZones().map(({ zoneName }) => zoneName));
      for (let code = 32; code < 127; code++) texts.push(String.fromCharCode(code));
    }
    const letters = new Set([...texts.join('')].map((char) => char.codePointAt(0)!));
    groups.set(
      name,
      [...letters].filter((code) => code >= 32 && !known.has(code)).sort((a, b) => a - b),
    );
    for (const code of letters) known.add(code);
  }
  return groups;
}

const rangesOf = (codes: number[]): CodeRange[] => {
  const ranges: CodeRange[] = [];
  for (const code of codes) {
    const last = ranges.at(-1);
    if (last?.[1] === code - 1) last[1] = code;
    else ranges.push([code, code]);
  }
  return ranges;
};

export async function buildFonts(): Promise<void> {
  const [ofBody, ofHeadings] = [false, true].map(lettersOfGame);
  const first: StartupFonts = { fonts: [], families: [] };
  const others: FontFamily[] = [];
  /** Headings take each letter from the first of their families that has it. */
  const headings = new Set<number>();
  for (const { sheet, whole } of SHEETS) {
    const faces = parseFontFaces(sheet);
    const [{ family, weight }] = faces;
    const add = (to: FontFamily[], ranges: CodeRange[], name: string, data: Buffer): void => {
      writeRes(`font/${name}`, data);
      let entry = to.find((each) => each.family === family);
      if (!entry) to.push((entry = { family, slices: [] }));
      const range = encodeRanges(ranges);
      const slice = entry.slices.find((each) => each.range === range);
      if (slice) slice.files[weight] = name;
      else entry.slices.push({ range, files: { [weight]: name } });
    };
    const source = whole ? path.join(MODULES, whole) : await buildMergedFont(sheet, faces);
    // Letters that the file lacks stand in another slice of the package.
    const known = new Set((fontkit.create(fs.readFileSync(source)) as fontkit.Font).characterSet);
    const isHeading = weight === '400';
    for (const [group, letters] of isHeading ? ofHeadings : ofBody) {
      const codes = letters.filter((code) => known.has(code) && !(isHeading && headings.has(code)));
      if (codes.length === 0) continue;
      const data = await subset(source, codes);
      // On the title nothing is written in the thinnest one.
      if (group !== 'title' || weight === '500')
        add(first.families, rangesOf(codes), `${family.replaceAll(' ', '')}-${group}-${weight}.woff2`, data);
      else {
        const chars = String.fromCodePoint(...codes);
        first.fonts.push({ family, weight: Number(weight), chars, data: data.toString('base64') });
      }
    }
    if (isHeading) for (const code of known) headings.add(code);
    for (const { ranges, file } of faces) add(others, ranges, path.basename(file), fs.readFileSync(file));
  }
  writeRes('font/first.json', JSON.stringify(first));
  writeRes('font/others.json', JSON.stringify(others));
}

function cachePath(key: string): string {
  const folder = path.join(CACHE, 'fonts');
  fs.mkdirSync(folder, { recursive: true });
  return path.join(folder, key);
}

/** One file of all letters, for a package that has them only in slices. */
async function buildMergedFont(sheet: string, faces: Face[]): Promise<string> {
  const file = cachePath(hashOf(sheet, 'whole'));
  if (fs.existsSync(file)) return file;
  const options = { keepAllGlyphs: true, targetFormat: 'sfnt' } as const;
  const parts = faces.map((face) => subsetFont(fs.readFileSync(face.file), undefined, options));
  fs.writeFileSync(file, mergeFonts(await Promise.all(parts)));
  return file;
}

async function subset(file: string, codes: number[]): Promise<Buffer> {
  const done = cachePath(hashOf(file, codes.join()));
  if (fs.existsSync(done)) return fs.readFileSync(done);
  const data = await subsetFont(fs.readFileSync(file), String.fromCodePoint(...codes), {
    targetFormat: 'woff2',
  });
  fs.writeFileSync(done, data);
  return data;
}
