// The server's side of `ProtoCfgParser.write`. What lies beyond the limits of its field throws a RangeError before it
// costs anything.

import type { ByteReader } from '../../base/bytes';
import { GZipInfoData } from '../records/gzipInfoData';
import { type Bounded, type BoundedFields, Code, type RecordOf } from '../words';

export function readRequest<F extends BoundedFields>(fields: F, reader: ByteReader): RecordOf<F> {
  const record = Object.fromEntries(fields.map(([name, type]) => [name, readField(name, type, reader)]));
  if (reader.bytesAvailable > 0) throw new RangeError(`${reader.bytesAvailable} bytes too many`);
  return record as RecordOf<F>;
}

function readField(name: string, type: Bounded<unknown>, reader: ByteReader): unknown {
  if (type.depth === 0) return readOne(name, type, reader);
  const length = within(`entries of ${name}`, reader.readInt(), 0, type.entries!);
  return Array.from({ length }, () => readOne(name, type, reader));
}

function readOne(name: string, { code, least, most }: Bounded<unknown>, reader: ByteReader): unknown {
  if (code === Code.BOOL) return reader.readBoolean();
  if (code === Code.INT) return within(name, reader.readInt(), least, most);
  if (code === Code.DOUBLE) return within(name, reader.readDouble(), least, most);
  if (code === Code.TEXT) {
    const text = reader.readUTF();
    within(`letters of ${name}`, text.length, least, most);
    return text;
  }
  const block = reader.readBytes(within(`bytes of ${name}`, reader.readInt(), least, most)).slice();
  if (block.length > 0) {
    // The last four bytes tell the length of the text; the unpacking cuts off what is longer.
    const unpacked = new DataView(block.buffer).getUint32(block.length - 4, true);
    within(`unpacked bytes of ${name}`, unpacked, least, most);
  }
  return new GZipInfoData().setBa(block);
}

function within(what: string, value: number, least: number, most: number): number {
  if (!Number.isInteger(value) || value < least || value > most)
    throw new RangeError(`${value} ${what}, not ${least} to ${most}`);
  return value;
}
