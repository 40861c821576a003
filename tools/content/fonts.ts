// Builds the web fonts. Chinese fonts are too large to load whole, so characters are grouped by where they first
// appear: title, lobby, battle, rest of the game. Names and chat can contain any character: they use the subsets of the
// packages.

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
import { CACHE_DIR, hashOf, matchFiles, ROOT_DIR, writeRes } from './paths';
import { listInputFiles, recordInputFiles } from './stepFiles';

const MODULES = path.join(ROOT_DIR, 'node_modules');

interface FontPackage {
  /** Style sheet of the package, which lists its subsets. */
  cssPath: string;
  /** File with all characters, if the package has one. */
  completeFile?: string;
  /** True if the font is only used in headings. Earlier heading fonts take precedence over later ones. */
  isHeading?: true;
}
const FONT_PACKAGES: FontPackage[] = [
  { cssPath: '@fontsource/lilita-one/400.css', isHeading: true },
  { cssPath: '@chinese-fonts/mksjh/dist/MaokenAssortedSans1.30/result.css', isHeading: true },
  ...[500, 700, 900].map((weight) => ({
    cssPath: `@fontsource/noto-sans-sc/${weight}.css`,
    completeFile: `@fontsource/noto-sans-sc/files/noto-sans-sc-chinese-simplified-${weight}-normal.woff2`,
  })),
];

/** Characters that are loaded together. A character belongs to the first group that needs it. */
interface CharacterGroup {
  name: string;
  /** Patterns of the source files that contain the texts. */
  sources: string;
  /** True if no heading shows these texts. */
  isBodyOnly?: true;
}
const GROUPS: CharacterGroup[] = [
  {
    // Includes the dialog for lost connections, because no font can be loaded while it is open.
    name: 'title',
    sources: `content/screens/login/titleScreen.tsx content/screens/Confirm.tsx
      src/login/cmd/*.ts src/projectCore/boot/*.ts`,
  },
  { name: 'names', sources: 'content/loginTexts/names.ts' },
  {
    name: 'lobby',
    sources: `content/screens/lobby/* content/screens/challenge/* content/screens/Lobby.tsx
      content/screens/Challenge.tsx src/game/comp/starChest.ts src/game/module/lobby/* src/game/module/challenge/*`,
  },
  // Guest dialogue in the lobby, the first task, and the dialogs for zones and names.
  {
    name: 'dialogue',
    isBodyOnly: true,
    sources: `content/tables/guests.ts content/screens/login/servers.tsx src/data/nameValidation.ts src/data/taskTypes.ts
      src/login/panels/nickname* src/login/panels/zone* src/login/panels/select*`,
  },
  {
    name: 'battle',
    sources: `content/screens/battle/* content/screens/common/* content/screens/Battle*.tsx content/screens/Guide.tsx
      content/tables/cards.ts content/tables/tutorial.ts content/tables/modules.ts content/world/heroes.ts
      content/battle/** src/game/battle/** src/game/tutorial/** src/game/module/paidCards/*
      src/game/module/battleResult/* src/game/module/rogueSkill/*`,
  },
  { name: 'game', sources: 'content/** src/data/** src/game/** src/login/**' },
];

/** One "@font-face" of a style sheet: a file that contains a subset of the font. */
interface FontFace {
  family: string;
  weight: string;
  file: string;
  ranges: CodeRange[];
}

function parseFontFaces(cssPath: string): FontFace[] {
  const file = path.join(MODULES, cssPath);
  const css = fs.readFileSync(file, 'utf8').replace(/\/\*[\s\S]*?\*\//g, '');
  return [...css.matchAll(/@font-face\s*\{([^}]*)\}/g)].map(([, body]) => {
    const findValue = (property: string): string | undefined =>
      new RegExp(`${property}\\s*:\\s*([^;]+)`).exec(body)?.[1].trim();
    const [, url] = /url\(["']?([^"')]+\.woff2)["']?\)/.exec(body)!;
    return {
      family: findValue('font-family')!.replace(/["']/g, ''),
      weight: findValue('font-weight') ?? '400',
      file: path.resolve(path.dirname(file), url),
      ranges: parseCssRanges(findValue('unicode-range') ?? 'U+0-10FFFF').sort(([a], [b]) => a - b),
    };
  });
}

/** Returns texts of the title screen that aren't in the code: the names of the servers, and any ASCII character. */
function getTitleScreenTexts(): string[] {
  const asciiCharacters = Array.from({ length: 127 - 32 }, (_, i) => String.fromCharCode(32 + i));
  return [...getZones().map(({ zoneName }) => zoneName), ...asciiCharacters];
}

/** Returns all source files that can contain displayed texts, relative to the project. */
function listTextFiles(): string[] {
  // Leave out generated files, and the blocked words, which are never displayed.
  const pattern = /^(?!ui\/|loginTexts\/badWords).*\.tsx?$/;
  return ['content', 'src/data', 'src/game', 'src/login', 'src/projectCore/boot']
    .flatMap((folder) => listInputFiles(path.join(ROOT_DIR, folder), pattern))
    .map((file) => path.relative(ROOT_DIR, file).replaceAll(path.sep, '/'));
}

/** Returns the code points that appear in the source files of a group. */
function readCodePoints({ name, sources }: CharacterGroup, files: string[]): Set<number> {
  const sourceFiles = matchFiles(files, sources).map((file) => path.join(ROOT_DIR, file));
  recordInputFiles(...sourceFiles);
  // Comments don't need any characters.
  const texts = sourceFiles.map((file) =>
    fs.readFileSync(file, 'utf8').replace(/^\s*(\/\/|\*|\/\*).*$/gm, ''),
  );
  if (name === 'title') texts.push(...getTitleScreenTexts());
  return new Set([...texts.join('')].map((char) => char.codePointAt(0)!));
}

/** Returns the sorted code points of each group. Each code point is in one group only. */
function collectCodePoints(groups: CharacterGroup[]): Map<string, number[]> {
  const files = listTextFiles();
  const earlierCodePoints = new Set<number>();
  const codePointsByGroup = new Map<string, number[]>();
  for (const group of groups) {
    // Leave out control characters, such as line breaks.
    const isNew = (codePoint: number): boolean => codePoint >= 32 && !earlierCodePoints.has(codePoint);
    const newCodePoints = [...readCodePoints(group, files)].filter(isNew).sort((a, b) => a - b);
    codePointsByGroup.set(group.name, newCodePoints);
    for (const codePoint of newCodePoints) earlierCodePoints.add(codePoint);
  }
  return codePointsByGroup;
}

/** Combines sorted code points to ranges: 65, 66, 67, 97 becomes [65, 67], [97, 97]. */
function toRanges(codePoints: number[]): CodeRange[] {
  const ranges: CodeRange[] = [];
  for (const codePoint of codePoints) {
    const lastRange = ranges.at(-1);
    if (lastRange?.[1] === codePoint - 1) lastRange[1] = codePoint;
    else ranges.push([codePoint, codePoint]);
  }
  return ranges;
}

/** Font file for some characters. `name` is its file name in the game's font folder. */
interface Subset {
  family: string;
  weight: string;
  ranges: CodeRange[];
  name: string;
  data: Buffer;
}

/** Writes a font file, and adds it to the entry of its family in the list. */
function addSubset(families: FontFamily[], { family, weight, ranges, name, data }: Subset): void {
  writeRes(`font/${name}`, data);
  let entry = families.find((candidate) => candidate.family === family);
  if (!entry) {
    entry = { family, subsets: [] };
    families.push(entry);
  }
  const range = encodeRanges(ranges);
  const subset = entry.subsets.find((candidate) => candidate.range === range);
  if (subset) subset.files[weight] = name;
  else entry.subsets.push({ range, files: { [weight]: name } });
}

/** Font file that startup fonts are created from. */
interface SourceFont {
  family: string;
  weight: string;
  file: string;
  codePoints: number[];
}

/** Returns the complete font of a package. Characters that are missing in it are in other subsets of the package. */
async function loadSourceFont(
  { cssPath, completeFile }: FontPackage,
  faces: FontFace[],
): Promise<SourceFont> {
  const { family, weight } = faces[0];
  const file = completeFile ? path.join(MODULES, completeFile) : await buildMergedFont(cssPath, faces);
  const { characterSet } = fontkit.create(fs.readFileSync(file)) as fontkit.Font;
  return { family, weight, file, codePoints: characterSet };
}

/** Adds a subset of a font for each group of characters. */
async function addStartupSubsets(
  startupFonts: StartupFonts,
  font: SourceFont,
  codePointsByGroup: Map<string, number[]>,
): Promise<void> {
  const { family, weight } = font;
  const availableCodePoints = new Set(font.codePoints);
  for (const [group, groupCodePoints] of codePointsByGroup) {
    const codePoints = groupCodePoints.filter((codePoint) => availableCodePoints.has(codePoint));
    if (codePoints.length === 0) continue;
    const data = await createSubset(font.file, codePoints);
    // The fonts of the title screen are embedded in first.json, except for weight 500, which it doesn't use.
    if (group === 'title' && weight !== '500') {
      const chars = String.fromCodePoint(...codePoints);
      startupFonts.fonts.push({ family, weight: Number(weight), chars, data: data.toString('base64') });
    } else {
      const name = `${family.replaceAll(' ', '')}-${group}-${weight}.woff2`;
      addSubset(startupFonts.families, { family, weight, ranges: toRanges(codePoints), name, data });
    }
  }
}

/**
 * Build step: writes a subset of each font for each group of characters, and the original subsets for all other
 * characters. `first.json` is loaded at startup, `others.json` later.
 */
export async function buildFonts(): Promise<void> {
  const bodyGroups = collectCodePoints(GROUPS);
  const headingGroups = collectCodePoints(GROUPS.filter(({ isBodyOnly }) => !isBodyOnly));
  const startupFonts: StartupFonts = { fonts: [], families: [] };
  const otherFamilies: FontFamily[] = [];
  /** Code points of earlier heading fonts. */
  const headingCodePoints = new Set<number>();
  for (const fontPackage of FONT_PACKAGES) {
    const faces = parseFontFaces(fontPackage.cssPath);
    const font = await loadSourceFont(fontPackage, faces);
    if (fontPackage.isHeading) {
      const codePoints = font.codePoints.filter((codePoint) => !headingCodePoints.has(codePoint));
      for (const codePoint of codePoints) headingCodePoints.add(codePoint);
      await addStartupSubsets(startupFonts, { ...font, codePoints }, headingGroups);
    } else await addStartupSubsets(startupFonts, font, bodyGroups);

    for (const face of faces) {
      const data = fs.readFileSync(face.file);
      addSubset(otherFamilies, { ...face, name: path.basename(face.file), data });
    }
  }
  writeRes('font/first.json', JSON.stringify(startupFonts));
  writeRes('font/others.json', JSON.stringify(otherFamilies));
}

function cachePath(key: string): string {
  const folder = path.join(CACHE_DIR, 'fonts');
  fs.mkdirSync(folder, { recursive: true });
  return path.join(folder, key);
}

/** Merges the subsets of a package that has no complete font file. */
async function buildMergedFont(cssPath: string, faces: FontFace[]): Promise<string> {
  const file = cachePath(hashOf(cssPath, 'whole'));
  if (fs.existsSync(file)) return file;
  const options = { keepAllGlyphs: true, targetFormat: 'sfnt' } as const;
  // Without a text, `subsetFont` only converts the file from WOFF2 to TrueType.
  const subsets = faces.map((face) => subsetFont(fs.readFileSync(face.file), undefined, options));
  fs.writeFileSync(file, mergeFonts(await Promise.all(subsets)));
  return file;
}

/** Returns a WOFF2 file with only these characters. The result is cached. */
async function createSubset(file: string, codes: number[]): Promise<Buffer> {
  const cacheFile = cachePath(hashOf(file, codes.join()));
  if (fs.existsSync(cacheFile)) return fs.readFileSync(cacheFile);
  const data = await subsetFont(fs.readFileSync(file), String.fromCodePoint(...codes), {
    targetFormat: 'woff2',
  });
  fs.writeFileSync(cacheFile, data);
  return data;
}
