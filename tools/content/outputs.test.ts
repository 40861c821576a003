// Builds a tiny game, testing/content, without the cache, and compares all output files with testing/outputs.txt. After
// an intended change: npx vitest run tools/content/outputs.test.ts -u, and review the difference.

import fs from 'node:fs';
import path from 'node:path';
import * as fontkit from 'fontkit';
import sharp from 'sharp';
import subsetFont from 'subset-font';
import { afterAll, expect, it, vi } from 'vitest';
import { ByteReader } from '../../src/base/bytes';
import { ObjectUtils } from '../../src/base/objectUtils';
import { decodeRanges, type StartupFonts } from '../../src/engine/text/fontTable';
import { buildAvatars } from './avatars';
import { buildBattle, buildLoginTexts, buildTables } from './data';
import { buildFiles } from './files';
import { mergeFonts } from './mergeFonts';
import { CACHE_DIR, RES_DIR, ROOT_DIR } from './paths';
import { buildSounds } from './sounds';
import { buildUI } from './ui';

/** Content by path, relative to the project. */
const outputs = vi.hoisted(() => new Map<string, Buffer>());
vi.mock('./paths', async (load) => {
  const paths = await load<typeof import('./paths')>();
  const writeOutput = (file: string, data: string | Uint8Array): void =>
    void outputs.set(path.relative(paths.ROOT_DIR, file).replaceAll('\\', '/'), Buffer.from(data as string));
  return {
    ...paths,
    CONTENT_DIR: path.join(import.meta.dirname, 'testing/content'),
    CACHE_DIR: path.join(paths.CACHE_DIR, 'test-outputs'),
    writeOutput,
    writeRes: (file: string, data: string | Uint8Array) => writeOutput(path.join(paths.RES_DIR, file), data),
  };
});
afterAll(() => fs.rmSync(CACHE_DIR, { recursive: true, force: true }));

const LINE_LENGTH = 130;
/** Prints a value as JSON, with one line for each part that fits. */
function print(value: unknown, indent = ''): string {
  const text = JSON.stringify(value);
  if (text.length + indent.length <= LINE_LENGTH || typeof value !== 'object' || value === null) return text;
  const inner = `${indent}  `;
  const parts = Array.isArray(value)
    ? value.map((item) => `- ${print(item, inner)}`)
    : Object.entries(value).map(([key, item]) => `${key}: ${print(item, inner)}`);
  return parts.map((part) => `\n${inner}${part}`).join('');
}

const MAX_COLUMNS = 16;
/** Draws an image as text. Each digit is the sum of its colours: red (1), green (2) and blue (4). */
async function drawAsText(image: Buffer): Promise<string> {
  const { data, info } = await sharp(image).ensureAlpha().raw().toBuffer({ resolveWithObject: true });
  const cellWidth = Math.max(2, Math.ceil(info.width / MAX_COLUMNS));
  const cellHeight = 2 * cellWidth;
  const { isPalette } = await sharp(image).metadata();
  const lines = [`${info.width}x${info.height}${isPalette ? ' with a palette' : ''}`];
  for (let y = cellWidth; y < info.height; y += cellHeight) {
    let line = '';
    for (let x = cellWidth >> 1; x < info.width; x += cellWidth) {
      const [red, green, blue, alpha] = data.subarray((y * info.width + x) * 4);
      line += alpha < 128 ? '.' : Number(red > 127) + 2 * Number(green > 127) + 4 * Number(blue > 127);
    }
    lines.push(line);
  }
  return lines.join('\n  ');
}

function readPackages(data: Uint8Array): unknown[] {
  const reader = new ByteReader(data);
  return Array.from({ length: reader.readShort() }, () => [
    reader.readUTF(),
    JSON.parse(String(Buffer.from(reader.readBytes(reader.readInt())))),
  ]);
}

async function describeOutput(file: string, data: Buffer): Promise<string> {
  if (/\.(webp|png|jpg)$/.test(file)) return drawAsText(data);
  if (file.endsWith('.mp3')) return `${data.length} bytes, ${data.toString('hex', 0, 80)}`;
  if (/(screens|pkg)\.bin$/.test(file)) return print(readPackages(ObjectUtils.ungzip(data)));
  const text = /\.(bin|data)$/.test(file) ? ObjectUtils.ungzip(data, { to: 'string' }) : String(data);
  return /\.(json|data)$/.test(file) ? print(JSON.parse(text)) : text;
}

it('builds the same files as before', async () => {
  await Promise.all([
    buildUI(),
    buildFiles(),
    buildAvatars(),
    buildBattle(),
    buildLoginTexts(),
    buildSounds(),
  ]);
  const texts = await Promise.all(
    [...outputs]
      .sort(([a], [b]) => (a < b ? -1 : 1))
      .map(async ([file, data]) => `# ${file}\n${await describeOutput(file, data)}`),
  );
  await expect(`${texts.join('\n\n')}\n`).toMatchFileSnapshot(
    path.join(ROOT_DIR, 'tools/content/testing/outputs.txt'),
  );
});

it('reports broken tables, skills, images, animations and tutorial steps', async () => {
  vi.stubEnv('HAS_BROKEN_CONTENT', '1');
  await expect(buildTables()).rejects.toThrow('src/data/rows.ts:');
  const { readFileSync } = fs;
  // The tiny game has few tables.
  const readFile = vi
    .spyOn(fs, 'readFileSync')
    .mockImplementation((file, options) =>
      String(file).endsWith('rows.ts') ? '' : readFileSync(file, options),
    );
  await expect(buildTables()).rejects.toThrow('tables/tutorial.ts:8: guideSetting 1: unknown button');
  readFile.mockRestore();
  await expect(buildBattle()).rejects.toThrow('skills.ts:3: broken skill');
  await expect(buildUI()).rejects.toThrow('tutorial step 1: LobbyMain has no child "btn_missing"');
  await expect(buildFiles()).rejects.toThrowErrorMatchingInlineSnapshot(`
    [Error: tools/content/testing/content/art/files/images.ts:1: an image has no file path
    tools/content/testing/content/art/files/images.ts:1: duplicate image img/icon.png]
  `);
  await expect(buildAvatars()).rejects.toThrowErrorMatchingInlineSnapshot(`
    [Error: the character "ghost": no body
    battle/hit moves no piece
    duplicate avatar ani/spine/guest/guest
    duplicate avatar ani/spine/guest/guest_xl
    ani/glow: the drawing "ray" is clipped by its canvas
    ani/mc/spin: the frame "turn_2" is clipped by its canvas]
  `);
});

it('merged fonts draw the same characters as their subsets', async () => {
  const file = path.join(
    ROOT_DIR,
    'node_modules/@fontsource/lilita-one/files/lilita-one-latin-400-normal.woff2',
  );
  const original = fontkit.create(fs.readFileSync(file)) as fontkit.Font;
  const subsets = ['aeo', 'é1', 'öA'];
  const parts = subsets.map((text) => subsetFont(fs.readFileSync(file), text, { targetFormat: 'sfnt' }));
  const merged = fontkit.create(mergeFonts(await Promise.all(parts))) as fontkit.Font;
  const draw = (font: fontkit.Font): unknown[] =>
    [...subsets.join('')].map((char) => {
      const glyph = font.glyphForCodePoint(char.codePointAt(0)!);
      return [char, glyph.advanceWidth, glyph.path.toSVG()];
    });
  expect(merged.characterSet).toHaveLength(7);
  expect(draw(merged)).toEqual(draw(original));
});

const BODY_FONT = 'Noto Sans SC';
it('the fonts of the game contain all characters in their tables, in every weight', () => {
  const folder = path.join(RES_DIR, 'font');
  const { fonts, families }: StartupFonts = JSON.parse(
    fs.readFileSync(path.join(folder, 'first.json'), 'utf8'),
  );
  const findMissing = (font: Buffer, codes: number[]): number[] => {
    const existing = new Set((fontkit.create(font) as fontkit.Font).characterSet);
    return codes.filter((code) => !existing.has(code));
  };
  const weightOf = (font: Buffer): number => (fontkit.create(font) as fontkit.Font)['OS/2'].usWeightClass;
  /** Characters of the body font by weight. */
  const bodyCodes: Record<string, number[]> = { 500: [], 700: [], 900: [] };
  for (const { family, weight, chars, data } of fonts) {
    const codes = [...chars].map((char) => char.codePointAt(0)!);
    const font = Buffer.from(data, 'base64');
    expect(findMissing(font, codes), family).toEqual([]);
    if (family !== BODY_FONT) continue;
    expect(weightOf(font)).toBe(weight);
    bodyCodes[weight].push(...codes);
  }
  for (const { family, range, files } of families.flatMap(({ family, subsets }) =>
    subsets.map((subset) => ({ family, ...subset })),
  )) {
    const codes = decodeRanges(range).flatMap(([from, to]) =>
      Array.from({ length: to - from + 1 }, (_, i) => from + i),
    );
    for (const [weight, file] of Object.entries(files)) {
      const data = fs.readFileSync(path.join(folder, file));
      expect(findMissing(data, codes), file).toEqual([]);
      if (family !== BODY_FONT) continue;
      expect(weightOf(data), file).toBe(Number(weight));
      bodyCodes[weight].push(...codes);
    }
  }
  const [medium, ...others] = Object.values(bodyCodes).map((codes) => codes.sort((a, b) => a - b));
  expect(others).toEqual([medium, medium]);
  expect(medium).toEqual(expect.arrayContaining([...'Az09%，爪印'].map((char) => char.codePointAt(0))));
});
