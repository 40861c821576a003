import { type GzipOptions, gunzipSync, gzipSync } from 'fflate';
import { FrameDivideHelper } from './frameDivide';

type Dict = Record<string, unknown>;

const isObject = (value: unknown): value is Dict => typeof value === 'object' && value !== null;
const encoder = new TextEncoder();
const decoder = new TextDecoder();

/** Decompresses data. Returns bytes by default, or text with `to: 'string'`. */
function ungzip(data: Uint8Array): Uint8Array<ArrayBuffer>;
function ungzip(data: Uint8Array, options: { to: 'string' }): string;
function ungzip(data: Uint8Array, options?: { to: 'string' }): Uint8Array | string;
function ungzip(data: Uint8Array, options?: { to: 'string' }): Uint8Array | string {
  const bytes = gunzipSync(data);
  return options ? decoder.decode(bytes) : bytes;
}

/** Copies, compresses and compares plain objects. */
export const ObjectUtils = {
  /** Returns a 32-bit hash. Folders of published files depend on it, so the factor must stay the same. */
  hashStr(text: string): number {
    let hash = 0;
    for (let i = 0; i < text.length; i++) hash = (Math.imul(hash, 131) + text.charCodeAt(i)) >>> 0;
    return hash;
  },

  /** Returns a deep copy with the same shared and cyclic references. Functions are kept by reference. */
  deepCopy<T>(value: T, copies: Map<unknown, unknown> = new Map()): T {
    if (!isObject(value)) return value;
    const existingCopy = copies.get(value);
    if (existingCopy) return existingCopy as T;
    if (value instanceof Date) return new Date(value.getTime()) as T;
    if (value instanceof RegExp) return new RegExp(value.source, value.flags) as T;
    const copy: Dict = Array.isArray(value) ? [] : Object.create(Object.getPrototypeOf(value));
    copies.set(value, copy);
    for (const key of Object.keys(value)) copy[key] = ObjectUtils.deepCopy((value as Dict)[key], copies);
    return copy as T;
  },

  /** Compresses data. Equal data and options have equal results. */
  gzip(data: Uint8Array | string, options?: GzipOptions): Uint8Array {
    return gzipSync(typeof data === 'string' ? encoder.encode(data) : data, { mtime: 0, ...options });
  },

  ungzip,

  // All below is unused so far, meant for code that compares, merges, clears and compresses plain objects.
  isObjectNullOrEmpty(object: Dict | null | undefined): boolean {
    return !object || ObjectUtils.isObjectEmpty(object);
  },

  isObjectEmpty(object: Dict): boolean {
    return Object.keys(object).length === 0;
  },

  getObjectValueList<T>(object: Record<string, T>): T[] {
    return Object.values(object);
  },

  /** Compares deeply. Numbers may differ by `tolerance`. */
  checkObjectValueEqual(a: unknown, b: unknown, tolerance = 1e-6): boolean {
    if (a === b) return true;
    if (typeof a === 'number' && typeof b === 'number') return Math.abs(a - b) <= tolerance;
    if (!isObject(a) || !isObject(b)) return false;
    const keys = Object.keys(a);
    return (
      keys.length === Object.keys(b).length &&
      keys.every(
        (key) => Object.hasOwn(b, key) && ObjectUtils.checkObjectValueEqual(a[key], b[key], tolerance),
      )
    );
  },

  /** Visits the keys in sorted order and skips null values. */
  orderedFor<T>(object: Record<string, T>, callback: (value: T, key: string) => void): void {
    for (const key of Object.keys(object).sort()) {
      if (object[key] !== null && object[key] !== undefined) callback(object[key], key);
    }
  },

  /** Sets all own members to null, except functions. */
  makeObjectEmpty(object: Dict): void {
    for (const key of Object.keys(object)) {
      if (typeof object[key] === 'function') continue;
      try {
        object[key] = null;
      } catch (error) {
        console.log(`set prop failed!${key}|${(error as Error).stack}`);
      }
    }
  },

  disposeList(list: { dispose(): void }[] | null): void {
    for (const item of list ?? []) item.dispose();
  },

  /** Merges the source into the destination, nested objects included. */
  copyProps(source: Dict, destination: Dict): void {
    for (const key of Object.keys(source)) {
      const value = source[key];
      // Prevents prototype pollution by external data.
      if (typeof value === 'function' || key === '__proto__') continue;
      if (!isObject(value)) {
        destination[key] = value;
        continue;
      }
      const existingValue = Object.hasOwn(destination, key) ? destination[key] : null;
      if (!isObject(existingValue)) destination[key] = Array.isArray(value) ? [] : {};
      ObjectUtils.copyProps(value, destination[key] as Dict);
    }
  },

  gzipAsync(data: Uint8Array | string): Promise<Uint8Array> {
    return FrameDivideHelper.frameDivideCall(() => ObjectUtils.gzip(data));
  },

  ungzipAsync(data: Uint8Array, options?: { to: 'string' }): Promise<Uint8Array | string> {
    return FrameDivideHelper.frameDivideCall(() => ObjectUtils.ungzip(data, options));
  },
};
