// Registry of the record classes to which the schema refers by a dotted path.

import type { ByteReader } from '../../base/bytes';

interface Readable {
  readFromBytes(reader: ByteReader): unknown;
}
type Decoder = (reader: ByteReader) => unknown;

const decoders = new Map<string, Decoder>();

/** Registers a record class, or an object that decodes the record itself. */
export function registerClassPath(path: string, target: (new () => Readable) | Readable): void {
  if ('readFromBytes' in target) {
    // The decoded value is what the object returns, or else the object itself.
    const singleton = target as Readable;
    decoders.set(path, (reader) => singleton.readFromBytes(reader) ?? singleton);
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
