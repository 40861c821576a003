// The schema names some records by a dotted path. Here each path has the class, or the one object, that reads it.

import type { ByteReader } from '../../base/bytes';

interface Readable {
  readFromBytes(reader: ByteReader): unknown;
}
type Decoder = (reader: ByteReader) => unknown;

const decoders = new Map<string, Decoder>();

export function registerClassPath(path: string, target: (new () => Readable) | Readable): void {
  if ('readFromBytes' in target) {
    // An object, or a class that reads for itself: what it returns counts, else it is the value.
    const own = target as Readable;
    decoders.set(path, (reader) => own.readFromBytes(reader) ?? own);
    return;
  }
  decoders.set(path, (reader) => {
    const value = new target();
    value.readFromBytes(reader);
    return value;
  });
}

export function resolveClassPath(path: string): Decoder {
  const decoder = decoders.get(path);
  if (!decoder) throw new Error(`no class is registered for "${path}"`);
  return decoder;
}
