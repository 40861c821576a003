import { gunzipSync, gzipSync } from 'fflate';
import { Base64 } from './base64';

const encoder = new TextEncoder();
const decoder = new TextDecoder();

export const GzipUtils = {
  /** Throws an error if the text isn't gzip data in Base64. */
  decompressStr2Str(text: string | null): string {
    if (!text) return '';
    const bytes = Base64.base64DecodeBinary(text);
    if (!bytes) throw new Error('not gzip data in Base64');
    return gunzipText(bytes);
  },
  /** Returns gzip data in Base64. Equal texts have equal results. */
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
