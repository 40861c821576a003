import { beforeAll, expect, it } from 'vitest';
import { ByteReader, ByteWriter } from '../../base/bytes';
import { type Bounded, type BoundedFields, TypeCode } from '../fieldTypes';
import { gameProtocol, genericProtocol, schema } from '../messages';
import { ArenaBattleLog } from '../records/arenaBattleLog';
import { ChatInfoItem } from '../records/chatInfoItem';
import { GenUserRankData } from '../records/genUserRankData';
import { GZipInfoData } from '../records/gzipInfoData';
import { registerRecords } from '../records/registerRecords';
import { UserGenericData } from '../records/userGenericData';
import { UserInfoData } from '../records/userInfoData';
import type { SchemaField } from '../schema';
import { ProtoCfgParser } from './protoCfgParser';
import { readRequest } from './readRequest';

const parser = ProtoCfgParser.instance;
beforeAll(() => {
  registerRecords();
  parser.buildFromString(JSON.stringify(schema));
});

let seed = 1;
const random = (below: number): number => {
  seed = (seed * 48271) % 2147483647;
  return seed % below;
};
const word = (): string => ['', 'a', '爪印王国', '"{}|#:'][random(4)] + random(1000);

/** Fills a record class with random values of its members' kinds. */
function filled<T extends object>(object: T): T {
  const own = object as Record<string, unknown>;
  for (const [key, value] of Object.entries(own)) {
    if (key.startsWith('_')) continue;
    if (typeof value === 'number') own[key] = random(1e6);
    else if (typeof value === 'string') own[key] = word();
    else if (value instanceof UserInfoData) filled(value);
  }
  return object;
}

const classes: Record<string, () => unknown> = {
  'app.projectCore.info.UserInfoData': () => filled(new UserInfoData()),
  'app.projectCore.info.GZipInfoData': () => new GZipInfoData().setJsonStr(JSON.stringify({ a: word() })),
  'app.projectCore.info.UserGenericData.instance': () => {
    UserGenericData.instance.initData({ 5: { 7: JSON.stringify([random(9)]) } });
    return UserGenericData.instance;
  },
  'genlib.services.rank.GenUserRankData': () => filled(new GenUserRankData()),
  'genlib.services.chat.ChatInfoItem': () => {
    const item = filled(new ChatInfoItem());
    if (random(2)) item.senderInfo = filled(new UserInfoData());
    return item;
  },
  'genlib.services.arena.ArenaBattleLog': () => filled(new ArenaBattleLog()),
};

function sample([name, code, depth, ref]: SchemaField): unknown {
  if (depth > 0) return Array.from({ length: random(4) }, () => sample([name, code, depth - 1, ref]));
  if (code === 0) return random(2) === 1;
  if (code === 3) return random(2 ** 31 - 1) * (random(2) ? 1 : -1);
  if (code === 4) return random(1e9) * 1234.5;
  if (code === 7) return word();
  if (code === 8) return classes[ref!]();
  return sampleAll(schema.t[ref!]);
}
const sampleAll = (fields: SchemaField[] = []): Record<string, unknown> =>
  Object.fromEntries(fields.map((field) => [field[0], sample(field)]));

/** Blocks compare by their text, whichever form they hold. */
const plain = (value: unknown): unknown =>
  JSON.parse(
    JSON.stringify(value, (_key, each) => (each instanceof GZipInfoData ? each.getJsonStr() : each)),
  );

const requests = [...Object.values(gameProtocol), ...Object.values(genericProtocol)].flatMap(
  ({ id, request }) => (request ? [{ id, fields: request as BoundedFields }] : []),
);
const sent = (id: string, values: object): ByteReader => {
  const writer = new ByteWriter();
  parser.write(id, writer, values);
  // A part of a larger block, as a socket hands it over.
  return new ByteReader(Buffer.from(writer.toBytes()));
};
/** One entry that is as large as it may be, or by one too large. */
function entryOf({ code, max }: Bounded<unknown>, more: number): unknown {
  if (code === TypeCode.BOOL) return true;
  if (code === TypeCode.TEXT) return '爪'.repeat(max + more);
  // Two bytes are the quotes.
  if (code === TypeCode.CLASS) return new GZipInfoData().setJsonStr(`"${'0'.repeat(max - 2 + more)}"`);
  return max + more;
}
const limitsOf = (type: Bounded<unknown>, more = 0, entries = type.entries): unknown =>
  type.depth > 0 ? Array(entries).fill(entryOf(type, more)) : entryOf(type, more);

it('a request carries each field up to its limit, and nothing beyond', () => {
  for (const { id, fields } of requests) {
    const full = Object.fromEntries(fields.map(([name, type]) => [name, limitsOf(type)]));
    expect(plain(readRequest(fields, sent(id, full))), id).toEqual(plain(full));
    for (const [name, type] of fields) {
      const isNumber = type.code === TypeCode.INT || type.code === TypeCode.DOUBLE;
      const beyond = [
        ...(type.code === TypeCode.BOOL ? [] : [limitsOf(type, 1)]),
        ...(isNumber && type.depth === 0 ? [type.min - 1] : []),
        ...(type.code === TypeCode.DOUBLE && type.depth === 0 ? [0.5, Number.NaN] : []),
        ...(type.entries ? [limitsOf(type, 0, type.entries + 1)] : []),
      ];
      for (const value of beyond)
        expect(() => readRequest(fields, sent(id, { ...full, [name]: value })), `${id} ${name}`).toThrow(
          RangeError,
        );
    }
  }
});

it('every reply comes back as it was written', () => {
  for (const [id, entry] of Object.entries(schema.p)) {
    const reply = { ...sampleAll(entry.w), result: 0 };
    const down = new ByteWriter();
    parser.writeReply(id, down, reply);
    const reader = new ByteReader(down.toBytes());
    expect(plain(parser.read(id, reader)), id).toEqual(plain(reply));
    expect(reader.bytesAvailable).toBe(0);
  }
});

it('a refusal holds only its result', () => {
  const writer = new ByteWriter();
  parser.writeReply('_32_2', writer, { result: -5 });
  expect(parser.read('_32_2', new ByteReader(writer.toBytes()))).toEqual({ result: -5 });
});

it('cut, overlong and damaged bodies give an error, not a wrong record or a crash', () => {
  for (const { id, fields } of requests) {
    const { bytes } = sent(id, Object.fromEntries(fields.map(([name, type]) => [name, limitsOf(type)])));
    for (const length of [bytes.length - 1, bytes.length + 1]) {
      const wrong = new Uint8Array(length);
      wrong.set(bytes.subarray(0, length));
      expect(() => readRequest(fields, new ByteReader(wrong)), id).toThrow(RangeError);
    }
  }
  for (const [id, entry] of Object.entries(schema.p)) {
    if (entry.w.length < 2) continue;
    const writer = new ByteWriter();
    parser.writeReply(id, writer, { ...sampleAll(entry.w), result: 0 });
    const bytes = writer.toBytes();
    expect(() => parser.read(id, new ByteReader(bytes.subarray(0, bytes.length - 1))), id).toThrow();
  }
  const huge = new ByteWriter().writeInt(2 ** 31 - 1).toBytes();
  expect(() => new GZipInfoData().readFromBytes(new ByteReader(huge))).toThrow('ba too long!');
});
