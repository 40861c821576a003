import { beforeAll, expect, it } from 'vitest';
import { ByteReader, ByteWriter } from '../../base/bytes';
import { type Bounded, type BoundedFields, bool, flag, id, safeInteger, TypeCode } from '../fieldTypes';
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
const randomInt = (below: number): number => {
  seed = (seed * 48271) % 2147483647;
  return seed % below;
};
const randomText = (): string => ['', 'a', '爪印王国', '"{}|#:'][randomInt(4)] + randomInt(1000);

/** Sets the members of a record to random values of the same types. */
function fillRandomly<T extends object>(object: T): T {
  const members = object as Record<string, unknown>;
  for (const [key, value] of Object.entries(members)) {
    if (key.startsWith('_')) continue;
    if (typeof value === 'number') members[key] = randomInt(1e6);
    else if (typeof value === 'string') members[key] = randomText();
    else if (value instanceof UserInfoData) fillRandomly(value);
  }
  return object;
}

const createRecord: Record<string, () => unknown> = {
  'app.projectCore.info.UserInfoData': () => fillRandomly(new UserInfoData()),
  'app.projectCore.info.GZipInfoData': () =>
    new GZipInfoData().setJsonStr(JSON.stringify({ a: randomText() })),
  'app.projectCore.info.UserGenericData.instance': () => {
    UserGenericData.instance.initData({ 5: { 7: JSON.stringify([randomInt(9)]) } });
    return UserGenericData.instance;
  },
  'genlib.services.rank.GenUserRankData': () => fillRandomly(new GenUserRankData()),
  'genlib.services.chat.ChatInfoItem': () => {
    const item = fillRandomly(new ChatInfoItem());
    if (randomInt(2)) item.senderInfo = fillRandomly(new UserInfoData());
    return item;
  },
  'genlib.services.arena.ArenaBattleLog': () => fillRandomly(new ArenaBattleLog()),
};

function randomValue([name, code, depth, ref]: SchemaField): unknown {
  if (depth > 0) return Array.from({ length: randomInt(4) }, () => randomValue([name, code, depth - 1, ref]));
  if (code === 0) return randomInt(2) === 1;
  if (code === 3) return randomInt(2 ** 31 - 1) * (randomInt(2) ? 1 : -1);
  if (code === 4) return randomInt(1e9) * 1234.5;
  if (code === 7) return randomText();
  if (code === 8) return createRecord[ref!]();
  return randomRecord(schema.t[ref!]);
}
const randomRecord = (fields: SchemaField[] = []): Record<string, unknown> =>
  Object.fromEntries(fields.map((field) => [field[0], randomValue(field)]));

/** Converts records to plain objects. Blocks are compared by their text, not by their compressed bytes. */
const toPlain = (value: unknown): unknown =>
  JSON.parse(
    JSON.stringify(value, (_key, item) => (item instanceof GZipInfoData ? item.getJsonStr() : item)),
  );

const requests = [...Object.values(gameProtocol), ...Object.values(genericProtocol)].flatMap(
  ({ id, request }) => (request ? [{ id, fields: request as BoundedFields }] : []),
);
const encodeRequest = (id: string, values: object): ByteReader => {
  const writer = new ByteWriter();
  parser.write(id, writer, values);
  // A Buffer inside a larger one, as sockets return it.
  return new ByteReader(Buffer.from(writer.toBytes()));
};
/** Creates an entry at the upper limit of its type, or `excess` above it. */
function createEntry({ code, max }: Bounded<unknown>, excess: number): unknown {
  if (code === TypeCode.BOOL) return true;
  if (code === TypeCode.TEXT) return '爪'.repeat(max + excess);
  // The quotes take two bytes.
  if (code === TypeCode.CLASS) return new GZipInfoData().setJsonStr(`"${'0'.repeat(max - 2 + excess)}"`);
  return max + excess;
}
const createValueAtLimit = (type: Bounded<unknown>, excess = 0, length = type.maxLength): unknown =>
  type.depth > 0 ? Array(length).fill(createEntry(type, excess)) : createEntry(type, excess);

it('accepts request fields up to their limits, and rejects larger ones', () => {
  for (const { id, fields } of requests) {
    const valuesAtLimit = Object.fromEntries(fields.map(([name, type]) => [name, createValueAtLimit(type)]));
    expect(toPlain(readRequest(fields, encodeRequest(id, valuesAtLimit))), id).toEqual(
      toPlain(valuesAtLimit),
    );
    for (const [name, type] of fields) {
      const isNumber = type.code === TypeCode.INT || type.code === TypeCode.DOUBLE;
      const invalidValues = [
        ...(type.code === TypeCode.BOOL ? [] : [createValueAtLimit(type, 1)]),
        ...(isNumber && type.depth === 0 ? [type.min - 1] : []),
        ...(type.code === TypeCode.DOUBLE && type.depth === 0 ? [0.5, Number.NaN] : []),
        ...(type.maxLength ? [createValueAtLimit(type, 0, type.maxLength + 1)] : []),
      ];
      for (const value of invalidValues)
        expect(
          () => readRequest(fields, encodeRequest(id, { ...valuesAtLimit, [name]: value })),
          `${id} ${name}`,
        ).toThrow(RangeError);
    }
  }
});

it('limits counts, texts and lists to what players can send', async () => {
  const protocol = { ...gameProtocol, ...genericProtocol };
  const common = [bool, flag, id, safeInteger].map(({ min, max }) => `${min} to ${max}`);
  const lines = Object.entries(protocol).flatMap(([message, { request = [] }]) =>
    (request as BoundedFields).flatMap(([name, { min, max, maxLength }]) => {
      const limits = `${min} to ${max}`;
      if (common.includes(limits) && !maxLength) return [];
      return `${message}.${name}: ${limits}${maxLength ? `, ${maxLength} entries` : ''}`;
    }),
  );
  await expect(`${lines.join('\n')}\n`).toMatchFileSnapshot('limits.txt');
});

it('decodes every reply as it was encoded', () => {
  for (const [id, entry] of Object.entries(schema.p)) {
    const reply = { ...randomRecord(entry.w), result: 0 };
    const writer = new ByteWriter();
    parser.writeReply(id, writer, reply);
    const reader = new ByteReader(writer.toBytes());
    expect(toPlain(parser.read(id, reader)), id).toEqual(toPlain(reply));
    expect(reader.bytesAvailable).toBe(0);
  }
});

it('sends only the result of failed requests', () => {
  const writer = new ByteWriter();
  parser.writeReply('_32_2', writer, { result: -5 });
  expect(parser.read('_32_2', new ByteReader(writer.toBytes()))).toEqual({ result: -5 });
});

it('throws an error for truncated, overlong and corrupt bodies', () => {
  for (const { id, fields } of requests) {
    const { bytes } = encodeRequest(
      id,
      Object.fromEntries(fields.map(([name, type]) => [name, createValueAtLimit(type)])),
    );
    for (const length of [bytes.length - 1, bytes.length + 1]) {
      const invalidBytes = new Uint8Array(length);
      invalidBytes.set(bytes.subarray(0, length));
      expect(() => readRequest(fields, new ByteReader(invalidBytes)), id).toThrow(RangeError);
    }
  }
  for (const [id, entry] of Object.entries(schema.p)) {
    if (entry.w.length < 2) continue;
    const writer = new ByteWriter();
    parser.writeReply(id, writer, { ...randomRecord(entry.w), result: 0 });
    const bytes = writer.toBytes();
    expect(() => parser.read(id, new ByteReader(bytes.subarray(0, bytes.length - 1))), id).toThrow();
  }
  const hugeLength = new ByteWriter().writeInt(2 ** 31 - 1).toBytes();
  expect(() => new GZipInfoData().readFromBytes(new ByteReader(hugeLength))).toThrow('ba too long!');
});
