// Merges subsets of a TrueType font into one font. It is only an input for subsetting, which rewrites its tables: most
// of them are copied from the first subset.

import * as fontkit from 'fontkit';

// Byte offsets and table names are those of the OpenType specification: "maxp" has the number of glyphs, "glyf" their
// outlines, "loca" the offsets of the outlines, "hhea" and "hmtx" the widths, "cmap" the glyph of each character.

/** Position in "head" of the format of "loca": 0 for halved 16-bit offsets, 1 for 32-bit offsets. */
const HEAD_LOCA_FORMAT = 50;
/** Position in "hhea" of the number of glyphs that have a width in "hmtx". */
const HHEA_WIDTH_COUNT = 34;
/** Position in "maxp" of the number of glyphs. */
const MAXP_GLYPH_COUNT = 4;
/** Position in "maxp" of the limits of all glyphs, such as the maximum number of points, and their length in bytes. */
const MAXP_LIMITS = 6;
const MAXP_LIMITS_SIZE = 26;

/** Flags of a component in a composite glyph. */
const HAS_16_BIT_OFFSETS = 0x01;
const HAS_SCALE = 0x08;
const MORE_COMPONENTS = 0x20;
const HAS_SCALE_PER_AXIS = 0x40;
const HAS_MATRIX = 0x80;

/** Tables by their names of four characters. */
type Tables = Map<string, Buffer>;

/** Glyphs of the merged font, in the order of their IDs. */
interface MergedGlyphs {
  outlines: Buffer[];
  /** Width and left side bearing of each glyph. */
  metrics: Buffer[];
  idsByCodePoint: Map<number, number>;
  /** Largest value of each limit in the "maxp" tables. */
  limits: Buffer;
}

/** Merges uncompressed TrueType fonts. */
export function mergeFonts(fonts: Buffer[]): Buffer {
  const merged: MergedGlyphs = {
    outlines: [],
    metrics: [],
    idsByCodePoint: new Map(),
    limits: Buffer.alloc(MAXP_LIMITS_SIZE),
  };
  for (const font of fonts) addGlyphs(merged, font);
  const tables = parseTables(fonts[0]);
  // These tables refer to glyph IDs of the first subset, or aren't needed.
  for (const name of ['GSUB', 'GPOS', 'GDEF', 'vhea', 'vmtx', 'DSIG']) tables.delete(name);
  replaceGlyphTables(tables, merged);
  return serialize(tables);
}

/** Reads the tables of a font file. Its header has 12 bytes, and 16 more for each table. */
function parseTables(font: Buffer): Tables {
  const tables: Tables = new Map();
  const count = font.readUInt16BE(4);
  for (let i = 0; i < count; i++) {
    const entry = 12 + i * 16;
    const name = font.toString('latin1', entry, entry + 4);
    const start = font.readUInt32BE(entry + 8);
    const length = font.readUInt32BE(entry + 12);
    tables.set(name, font.subarray(start, start + length));
  }
  return tables;
}

/** Adds the glyphs of a font after those of the previous ones. */
function addGlyphs({ outlines, metrics, idsByCodePoint, limits }: MergedGlyphs, font: Buffer): void {
  const tables = parseTables(font);
  const [head, maxp, hhea, hmtx, loca, glyf] = ['head', 'maxp', 'hhea', 'hmtx', 'loca', 'glyf'].map(
    (name) => tables.get(name)!,
  );
  const firstId = outlines.length;
  const hasLongOffsets = head.readInt16BE(HEAD_LOCA_FORMAT) === 1;
  const outlineOffsetOf = (id: number): number =>
    hasLongOffsets ? loca.readUInt32BE(id * 4) : loca.readUInt16BE(id * 2) * 2;
  const widthCount = hhea.readUInt16BE(HHEA_WIDTH_COUNT);
  const glyphCount = maxp.readUInt16BE(MAXP_GLYPH_COUNT);
  for (let id = 0; id < glyphCount; id++) {
    const outline = glyf.subarray(outlineOffsetOf(id), outlineOffsetOf(id + 1));
    outlines.push(offsetComponents(outline, firstId));
    // "hmtx" lists width and bearing of the first glyphs, then only the bearings of those that repeat the last width.
    const widthOffset = Math.min(id, widthCount - 1) * 4;
    const bearingOffset = id < widthCount ? id * 4 + 2 : widthCount * 4 + (id - widthCount) * 2;
    metrics.push(
      Buffer.concat([
        hmtx.subarray(widthOffset, widthOffset + 2),
        hmtx.subarray(bearingOffset, bearingOffset + 2),
      ]),
    );
  }
  for (let offset = 0; offset < MAXP_LIMITS_SIZE; offset += 2) {
    const limit = maxp.readUInt16BE(MAXP_LIMITS + offset);
    limits.writeUInt16BE(Math.max(limits.readUInt16BE(offset), limit), offset);
  }
  const parsedFont = fontkit.create(font) as fontkit.Font;
  for (const codePoint of parsedFont.characterSet)
    idsByCodePoint.set(codePoint, firstId + parsedFont.glyphForCodePoint(codePoint).id);
}

/** Adds an offset to the glyph IDs in a composite glyph, because other subsets come first in the merged font. */
function offsetComponents(glyph: Buffer, idOffset: number): Buffer {
  // Composite glyphs have a negative number of contours.
  if (glyph.length === 0 || glyph.readInt16BE(0) >= 0) return glyph;
  const copy = Buffer.from(glyph);
  // The components follow a header of 10 bytes. Each starts with its flags and glyph ID.
  let offset = 10;
  let flags: number;
  do {
    flags = copy.readUInt16BE(offset);
    copy.writeUInt16BE(copy.readUInt16BE(offset + 2) + idOffset, offset + 2);
    offset += 4 + getPlacementSize(flags);
  } while (flags & MORE_COMPONENTS);
  return copy;
}

/** Returns the byte length of a component's position and scale, which follow its glyph ID. */
function getPlacementSize(flags: number): number {
  const positionSize = flags & HAS_16_BIT_OFFSETS ? 4 : 2;
  if (flags & HAS_SCALE) return positionSize + 2;
  if (flags & HAS_SCALE_PER_AXIS) return positionSize + 4;
  if (flags & HAS_MATRIX) return positionSize + 8;
  return positionSize;
}

/** Replaces the tables of the first subset that describe its glyphs. */
function replaceGlyphTables(
  tables: Tables,
  { outlines, metrics, idsByCodePoint, limits }: MergedGlyphs,
): void {
  const head = Buffer.from(tables.get('head')!);
  head.writeInt16BE(1, HEAD_LOCA_FORMAT);
  const hhea = Buffer.from(tables.get('hhea')!);
  hhea.writeUInt16BE(outlines.length, HHEA_WIDTH_COUNT);
  const glyphCount = Buffer.alloc(2);
  glyphCount.writeUInt16BE(outlines.length);

  const paddedOutlines = outlines.map(padTo4Bytes);
  const outlineOffsets = [0];
  for (const outline of paddedOutlines) outlineOffsets.push(outlineOffsets.at(-1)! + outline.length);

  // Ranges of one character: first code point, last code point, glyph ID.
  const ranges = [...idsByCodePoint].sort(([a], [b]) => a - b).flatMap(([code, id]) => [code, code, id]);
  const characterMap = encodeUint32(
    1, // Version 0 (16 bit), and one subtable.
    0x3000a, // Platform 3 (Windows), encoding 10 (all Unicode characters).
    12, // Position of the subtable.
    12 << 16, // Format 12, which lists ranges.
    16 + idsByCodePoint.size * 12, // Length of the subtable.
    0, // No language.
    idsByCodePoint.size, // Number of ranges.
    ...ranges,
  );
  tables
    .set('head', head)
    .set('hhea', hhea)
    .set('maxp', Buffer.concat([encodeUint32(0x10000), glyphCount, limits]))
    .set('hmtx', Buffer.concat(metrics))
    .set('loca', encodeUint32(...outlineOffsets))
    .set('glyf', Buffer.concat(paddedOutlines))
    .set('cmap', characterMap)
    // Version 3, which has no glyph names.
    .set('post', Buffer.concat([encodeUint32(0x30000), Buffer.alloc(28)]));
}

/** Writes the tables to a font file, with a directory of names and offsets at the start. */
function serialize(tables: Tables): Buffer {
  const header = Buffer.alloc(12);
  header.writeUInt32BE(0x10000, 0);
  header.writeUInt16BE(tables.size, 4);
  const directory: Buffer[] = [];
  const data: Buffer[] = [];
  let offset = header.length + tables.size * 16;
  for (const [name, table] of [...tables].sort(([a], [b]) => (a < b ? -1 : 1))) {
    // The 0 is the checksum, which isn't verified.
    directory.push(Buffer.from(name, 'latin1'), encodeUint32(0, offset, table.length));
    const paddedTable = padTo4Bytes(table);
    data.push(paddedTable);
    offset += paddedTable.length;
  }
  return Buffer.concat([header, ...directory, ...data]);
}

function encodeUint32(...values: number[]): Buffer {
  const data = Buffer.alloc(values.length * 4);
  for (const [i, value] of values.entries()) data.writeUInt32BE(value, i * 4);
  return data;
}

/** Appends zeros until the length is a multiple of 4. */
const padTo4Bytes = (data: Buffer): Buffer => Buffer.concat([data, Buffer.alloc(-data.length & 3)]);
