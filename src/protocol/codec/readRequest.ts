// The server's side of `ProtoCfgParser.write`. What lies beyond the limits of its field throws a RangeError before it
// costs anything.

import type { ByteReader } from '../../base/bytes';
import { type Bounded, type BoundedFields, type RecordOf, TypeCode } from '../fieldTypes';
import { GZipInfoData } from '../records/gzipInfoData';

export function readRequest<F extends BoundedFields>(fields: F, reader: ByteReader): RecordOf<F> {
  const record = Object.fromEntries(fields.map(([name, type]) => [name, readField(name, type, reader)]));
  if (reader.bytesAvailable > 0) throw new RangeError(`${reader.bytesAvailable} bytes too many`);
  return record as RecordOf<F>;
}

function readField(name: string, type: Bounded<unknown>, reader: ByteReader): unknown {
  if (type.depth === 0) return readFieldValue(name, type, reader);
  const length = checkRange(`entries of ${name}`, reader.readInt(), 0, type.entries!);
  return Array.from({ length }, () => readFieldValue(name, type, reader));
}

function readFieldValue(name: string, { code, min, max }: Bounded<unknown>, reader: ByteReader): unknown {
  if (code === TypeCode.BOOL) return reader.readBoolean();
  if (code === TypeCode.INT) return checkRange(name, reader.readInt(), min, max);
  if (code === TypeCode.DOUBLE) return checkRange(name, reader.readDouble(), min, max);
  if (code === TypeCode.TEXT) {
    const text = reader.readUTF();
    checkRange(`letters of ${name}`, text.length, min, max);
    return text;
  }
  const block = reader.readBytes(checkRange(`bytes of ${name}`, reader.readInt(), min, max)).slice();
  if (block.length > 0) {
    // The last four bytes tell the length of the text; the unpacking cuts off what is longer.
    const unpacked = new DataView(block.buffer).getUint32(block.length - 4, true);
    checkRange(`unpacked bytes of ${name}`, unpacked, min, max);
  }
  return new GZipInfoData().setBa(block);
}

function checkRange(what: string, value: number, min: number, max: number): number {
  if (!Number.isInteger(value) || value < min || value > max)
    throw new RangeError(`${value} ${what}, not ${min} to ${max}`);
  return value;
}
