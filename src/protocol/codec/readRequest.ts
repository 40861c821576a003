// Decodes a request on the server. Throws a RangeError if a value exceeds the limits of its field, before it takes
// memory or time.

import type { ByteReader } from '../../base/bytes';
import { type Bounded, type BoundedFields, type RecordOf, TypeCode } from '../fieldTypes';
import { GZipInfoData } from '../records/gzipInfoData';

export function readRequest<F extends BoundedFields>(fields: F, reader: ByteReader): RecordOf<F> {
  const record = Object.fromEntries(fields.map(([name, type]) => [name, readField(name, type, reader)]));
  if (reader.bytesAvailable > 0) throw new RangeError(`${reader.bytesAvailable} unexpected bytes at the end`);
  return record as RecordOf<F>;
}

function readField(name: string, type: Bounded<unknown>, reader: ByteReader): unknown {
  const isList = type.depth > 0;
  if (!isList) return readFieldValue(name, type, reader);
  const length = checkRange(`entries of ${name}`, reader.readInt(), 0, type.maxLength!);
  return Array.from({ length }, () => readFieldValue(name, type, reader));
}

function readFieldValue(name: string, { code, min, max }: Bounded<unknown>, reader: ByteReader): unknown {
  if (code === TypeCode.BOOL) return reader.readBoolean();
  if (code === TypeCode.INT) return checkRange(name, reader.readInt(), min, max);
  if (code === TypeCode.DOUBLE) return checkRange(name, reader.readDouble(), min, max);
  if (code === TypeCode.TEXT) {
    const text = reader.readUTF();
    checkRange(`characters of ${name}`, text.length, min, max);
    return text;
  }
  // The only other type in requests is a compressed text.
  return readCompressedText(name, min, max, reader);
}

function readCompressedText(name: string, min: number, max: number, reader: ByteReader): GZipInfoData {
  const length = checkRange(`bytes of ${name}`, reader.readInt(), min, max);
  const block = reader.readBytes(length).slice();
  if (length > 0) {
    // The last four bytes of gzip data are the size of the text. Decompression never exceeds it.
    const textSize = new DataView(block.buffer).getUint32(length - 4, /* littleEndian */ true);
    checkRange(`uncompressed bytes of ${name}`, textSize, min, max);
  }
  return new GZipInfoData().setBa(block);
}

/** Returns `value`, or throws if it isn't an integer from `min` to `max`. */
function checkRange(description: string, value: number, min: number, max: number): number {
  if (!Number.isInteger(value) || value < min || value > max)
    throw new RangeError(`${value} ${description}, expected ${min} to ${max}`);
  return value;
}
