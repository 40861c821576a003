import { gunzipSync, gzipSync } from 'fflate';
import { Base64 } from './base64';

const encoder = new TextEncoder();
const decoder = new TextDecoder();

export const GzipUtils = {
  /** Throws when the input is not Base64 of gzip data. */
  decompressStr2Str(text: string | null): string {
    if (!text) return '';
    const bytes = Base64.base64DecodeBinary(text);
    if (!bytes) throw new Error('not Base64 of gzip data');
    return gunzipText(bytes);
  },
  /** The same text always gives the same result. */
  compressStr2Str(text: string | null): string {
    return text ? Base64.base64EncodeBinary(gzipText(text)) : '';
  },
};

export function gzipText(text: string): Uint8Array {
  return gzipSync(encoder.encode(text), { mtime: 0 });
}

export function gunzipText(bytes: Uint8Array): string {
  return decoder.decode(gunzipSync(bytes));
}
