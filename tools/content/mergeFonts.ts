// Merges subsets of a TrueType font into one font. It is only an input for subsetting, which rewrites its tables: most
// of them are copied from the first subset.

import * as fontkit from 'fontkit';

// Byte offsets and table names are those of the OpenType specification: "maxp" has the number of glyphs, "glyf" their
// outlines, "loca" the offsets of the outlines, "hhea" and "hmtx" the widths, "cmap" the glyph of each character.

/** Tables by their names of four characters. */
type Tables = Map<string, Buffer>;

/** Reads the tables of a font file. Its header has 12 bytes, and 16 more for each table. */
function tablesOf(font: Buffer): Tables {
  const count = font.readUInt16BE(4);
  return new Map(
    Array.from({ length: count }, (_, i) => {
      const offset = 12 + i * 16;
      const start = font.readUInt32BE(offset + 8);
      return [
        font.toString('latin1', offset, offset + 4),
        font.subarray(start, start + font.readUInt32BE(offset + 12)),
      ];
    }),
  );
}

/** Flag of a component that is followed by another one. */
const MORE_COMPONENTS = 0x20;
/** Bytes of a component's scale factors by flag: one for both axes, one for each, or a matrix of four. */
const SCALE_SIZES: [flag: number, size: number][] = [
  [0x08, 2],
  [0x40, 4],
  [0x80, 8],
];
/** Returns the byte length after a component's glyph ID: its offset (16 or 8 bit) and its scale. */
function getComponentSize(flags: number): number {
  const [, scaleSize] = SCALE_SIZES.find(([flag]) => flags & flag) ?? [0, 0];
  return (flags & 0x01 ? 4 : 2) + scaleSize;
}

/** Adds an offset to the glyph IDs in a composite glyph, because other subsets come first in the merged font. */
function offsetComponents(glyph: Buffer, idOffset: number): Buffer {
  // Composite glyphs have a negative number of contours.
  if (glyph.length === 0 || glyph.readInt16BE(0) >= 0) return glyph;
  const copy = Buffer.from(glyph);
  let flags = MORE_COMPONENTS;
  for (let offset = 10; flags & MORE_COMPONENTS; offset += 4 + getComponentSize(flags)) {
    flags = copy.readUInt16BE(offset);
    copy.writeUInt16BE(copy.readUInt16BE(offset + 2) + idOffset, offset + 2);
  }
  return copy;
}

const encodeUint32 = (...values: number[]): Buffer => {
  const data = Buffer.alloc(values.length * 4);
  for (const [i, value] of values.entries()) data.writeUInt32BE(value, i * 4);
  return data;
};

/** Merges uncompressed TrueType fonts. */
export function mergeFonts(fonts: Buffer[]): Buffer {
  const glyphs: Buffer[] = [];
  /** Width and left side bearing of each glyph. */
  const metrics: Buffer[] = [];
  const glyphIdByCode = new Map<number, number>();
  /** Largest values of each "maxp" field after the number of glyphs, such as the maximum number of points. */
  const maxima = Buffer.alloc(26);
  for (const font of fonts) {
    const tables = tablesOf(font);
    const [head, maxp, hhea, hmtx, loca, glyf] = ['head', 'maxp', 'hhea', 'hmtx', 'loca', 'glyf'].map(
      (name) => tables.get(name)!,
    );
    const firstGlyph = glyphs.length;
    const hasLongOffsets = head.readInt16BE(50) === 1;
    const glyphOffset = (i: number): number =>
      hasLongOffsets ? loca.readUInt32BE(i * 4) : loca.readUInt16BE(i * 2) * 2;
    const metricCount = hhea.readUInt16BE(34);
    for (let i = 0; i < maxp.readUInt16BE(4); i++) {
      glyphs.push(offsetComponents(glyf.subarray(glyphOffset(i), glyphOffset(i + 1)), firstGlyph));
      // Glyphs beyond `metricCount` have the width of the last entry, and only store their bearing.
      const advance = hmtx.subarray(Math.min(i, metricCount - 1) * 4).subarray(0, 2);
      const bearingOffset = i < metricCount ? i * 4 + 2 : metricCount * 4 + (i - metricCount) * 2;
      metrics.push(Buffer.concat([advance, hmtx.subarray(bearingOffset, bearingOffset + 2)]));
    }
    for (let offset = 0; offset < maxima.length; offset += 2)
      maxima.writeUInt16BE(Math.max(maxima.readUInt16BE(offset), maxp.readUInt16BE(offset + 6)), offset);
    const parsedFont = fontkit.create(font) as fontkit.Font;
    for (const code of parsedFont.characterSet)
      glyphIdByCode.set(code, firstGlyph + parsedFont.glyphForCodePoint(code).id);
  }

  const tables = tablesOf(fonts[0]);
  // These tables refer to glyph IDs of the first subset, or aren't needed.
  for (const name of ['GSUB', 'GPOS', 'GDEF', 'vhea', 'vmtx', 'DSIG']) tables.delete(name);
  const [head, hhea] = ['head', 'hhea'].map((name) => Buffer.from(tables.get(name)!));
  head.writeInt16BE(1, 50); // "loca" has 32-bit offsets.
  hhea.writeUInt16BE(glyphs.length, 34);
  const count = Buffer.alloc(2);
  count.writeUInt16BE(glyphs.length);
  let endOffset = 0;
  const paddedGlyphs = glyphs.map((glyph) => Buffer.concat([glyph, Buffer.alloc(-glyph.length & 3)]));
  const mappings = [...glyphIdByCode]
    .sort(([a], [b]) => a - b)
    .flatMap(([code, glyph]) => [code, code, glyph]);
  tables
    .set('head', head)
    .set('hhea', hhea)
    .set('maxp', Buffer.concat([encodeUint32(0x10000), count, maxima]))
    .set('hmtx', Buffer.concat(metrics))
    .set('loca', encodeUint32(0, ...paddedGlyphs.map((glyph) => (endOffset += glyph.length))))
    .set('glyf', Buffer.concat(paddedGlyphs))
    // A single subtable in format 12, which maps ranges of all Unicode characters.
    .set(
      'cmap',
      encodeUint32(
        1,
        0x3000a,
        12,
        12 << 16,
        16 + glyphIdByCode.size * 12,
        0,
        glyphIdByCode.size,
        ...mappings,
      ),
    )
    .set('post', Buffer.concat([encodeUint32(0x30000), Buffer.alloc(28)]));
  return serialize(tables);
}

/** Writes the tables to a font file, with a directory of names and offsets at the start. */
function serialize(tables: Tables): Buffer {
  let offset = 12 + tables.size * 16;
  const directory: Buffer[] = [];
  const data: Buffer[] = [];
  for (const [name, table] of [...tables].sort(([a], [b]) => (a < b ? -1 : 1))) {
    directory.push(Buffer.from(name, 'latin1'), encodeUint32(0, offset, table.length));
    // Pad to a multiple of 4 bytes.
    data.push(table, Buffer.alloc(-table.length & 3));
    offset += table.length + (-table.length & 3);
  }
  const head = Buffer.alloc(12);
  head.writeUInt32BE(0x10000, 0);
  head.writeUInt16BE(tables.size, 4);
  return Buffer.concat([head, ...directory, ...data]);
}
