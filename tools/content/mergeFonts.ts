// One TrueType font from many that hold the glyphs of the same font in slices. Its tables are plain and partly those of
// the first slice: whoever makes subsets of it writes them anew.

import * as fontkit from 'fontkit';

type Tables = Map<string, Buffer>;

function tablesOf(font: Buffer): Tables {
  const count = font.readUInt16BE(4);
  return new Map(
    Array.from({ length: count }, (_, i) => {
      const at = 12 + i * 16;
      const from = font.readUInt32BE(at + 8);
      return [font.toString('latin1', at, at + 4), font.subarray(from, from + font.readUInt32BE(at + 12))];
    }),
  );
}

const MORE_COMPONENTS = 0x20;
/**
 * Glyphs may be put together from others. So many bytes follow the number of such a part: its place, as words or bytes,
 * and one, two or four numbers of its scale.
 */
const componentSize = (flags: number): number =>
  (flags & 0x01 ? 4 : 2) + (flags & 0x08 ? 2 : flags & 0x40 ? 4 : flags & 0x80 ? 8 : 0);

/** Raises the numbers by which a glyph names its parts: in the merged font other glyphs come before them. */
function offsetComponents(glyph: Buffer, by: number): Buffer {
  if (glyph.length === 0 || glyph.readInt16BE(0) >= 0) return glyph;
  const moved = Buffer.from(glyph);
  let flags = MORE_COMPONENTS;
  for (let at = 10; flags & MORE_COMPONENTS; at += 4 + componentSize(flags)) {
    flags = moved.readUInt16BE(at);
    moved.writeUInt16BE(moved.readUInt16BE(at + 2) + by, at + 2);
  }
  return moved;
}

const encodeUint32 = (...values: number[]): Buffer => {
  const data = Buffer.alloc(values.length * 4);
  for (const [i, value] of values.entries()) data.writeUInt32BE(value, i * 4);
  return data;
};

/** `fonts` are uncompressed. */
export function mergeFonts(fonts: Buffer[]): Buffer {
  const glyphs: Buffer[] = [];
  const metrics: Buffer[] = [];
  const codes = new Map<number, number>();
  const limits = Buffer.alloc(26);
  for (const font of fonts) {
    const tables = tablesOf(font);
    const [head, maxp, hhea, hmtx, loca, glyf] = ['head', 'maxp', 'hhea', 'hmtx', 'loca', 'glyf'].map(
      (name) => tables.get(name)!,
    );
    const first = glyphs.length;
    const long = head.readInt16BE(50) === 1;
    const place = (i: number): number => (long ? loca.readUInt32BE(i * 4) : loca.readUInt16BE(i * 2) * 2);
    const wide = hhea.readUInt16BE(34);
    for (let i = 0; i < maxp.readUInt16BE(4); i++) {
      glyphs.push(offsetComponents(glyf.subarray(place(i), place(i + 1)), first));
      const advance = hmtx.subarray(Math.min(i, wide - 1) * 4).subarray(0, 2);
      const side = i < wide ? i * 4 + 2 : wide * 4 + (i - wide) * 2;
      metrics.push(Buffer.concat([advance, hmtx.subarray(side, side + 2)]));
    }
    for (let at = 0; at < limits.length; at += 2)
      limits.writeUInt16BE(Math.max(limits.readUInt16BE(at), maxp.readUInt16BE(at + 6)), at);
    const read = fontkit.create(font) as fontkit.Font;
    for (const code of read.characterSet) codes.set(code, first + read.glyphForCodePoint(code).id);
  }

  const tables = tablesOf(fonts[0]);
  for (const name of ['GSUB', 'GPOS', 'GDEF', 'vhea', 'vmtx', 'DSIG']) tables.delete(name);
  const [head, hhea] = ['head', 'hhea'].map((name) => Buffer.from(tables.get(name)!));
  head.writeInt16BE(1, 50);
  hhea.writeUInt16BE(glyphs.length, 34);
  const count = Buffer.alloc(2);
  count.writeUInt16BE(glyphs.length);
  let end = 0;
  const padded = glyphs.map((glyph) => Buffer.concat([glyph, Buffer.alloc(-glyph.length & 3)]));
  const groups = [...codes].sort(([a], [b]) => a - b).flatMap(([code, glyph]) => [code, code, glyph]);
  tables
    .set('head', head)
    .set('hhea', hhea)
    .set('maxp', Buffer.concat([encodeUint32(0x10000), count, limits]))
    .set('hmtx', Buffer.concat(metrics))
    .set('loca', encodeUint32(0, ...padded.map((glyph) => (end += glyph.length))))
    .set('glyf', Buffer.concat(padded))
    // One sub-table for all of Unicode, of the kind that lists ranges.
    .set('cmap', encodeUint32(1, 0x3000a, 12, 12 << 16, 16 + codes.size * 12, 0, codes.size, ...groups))
    .set('post', Buffer.concat([encodeUint32(0x30000), Buffer.alloc(28)]));
  return write(tables);
}

function write(tables: Tables): Buffer {
  let at = 12 + tables.size * 16;
  const rows: Buffer[] = [];
  const data: Buffer[] = [];
  for (const [name, table] of [...tables].sort(([a], [b]) => (a < b ? -1 : 1))) {
    rows.push(Buffer.from(name, 'latin1'), encodeUint32(0, at, table.length));
    data.push(table, Buffer.alloc(-table.length & 3));
    at += table.length + (-table.length & 3);
  }
  const head = Buffer.alloc(12);
  head.writeUInt32BE(0x10000, 0);
  head.writeUInt16BE(tables.size, 4);
  return Buffer.concat([head, ...rows, ...data]);
}
