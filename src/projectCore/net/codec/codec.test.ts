import { beforeAll, expect, it } from 'vitest';
import { ByteReader, ByteWriter } from '../../../base/bytes';
import { GZipInfoData } from '../../info/gzipInfoData';
import { UserGenericData } from '../../info/userGenericData';
import { UserInfoData } from '../../info/userInfoData';
import { ArenaBattleLog } from '../../protos/arenaBattleLog';
import { ChatInfoItem } from '../../protos/chatInfoItem';
import { GenUserRankData } from '../../protos/genUserRankData';
import { schema } from '../../protos/messages';
import { registerRecords } from '../../protos/registerRecords';
import type { SchemaField } from '../../protos/schema';
import { ProtoCfgParser } from './protoCfgParser';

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

it('every message comes back as it was written, in both directions', () => {
  for (const [id, entry] of Object.entries(schema.p)) {
    const request = sampleAll(entry.r);
    const up = new ByteWriter();
    parser.write(id, up, request);
    expect(plain(parser.readRequest(id, new ByteReader(up.toBytes()))), id).toEqual(plain(request));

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
  for (const [id, entry] of Object.entries(schema.p)) {
    const request = new ByteWriter();
    parser.write(id, request, sampleAll(entry.r));
    const body = request.toBytes();
    const lengths = [body.length + 1, ...(body.length > 0 ? [body.length - 1] : [])];
    for (const length of lengths) {
      const wrong = new Uint8Array(length);
      wrong.set(body.subarray(0, length));
      expect(() => parser.readRequest(id, new ByteReader(wrong)), id).toThrow();
    }
    if (entry.w.length < 2) continue;
    const writer = new ByteWriter();
    parser.writeReply(id, writer, { ...sampleAll(entry.w), result: 0 });
    const bytes = writer.toBytes();
    expect(() => parser.read(id, new ByteReader(bytes.subarray(0, bytes.length - 1))), id).toThrow();
  }
  const huge = new ByteWriter().writeInt(2 ** 31 - 1).toBytes();
  expect(() => parser.readRequest('g_2_1', new ByteReader(huge))).toThrow(RangeError);
  expect(() => new GZipInfoData().readFromBytes(new ByteReader(huge))).toThrow('ba too long!');
});
