const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';
const VALUES = new Map([...ALPHABET].map((char, value) => [char, value]));

export const Base64 = {
  base64EncodeBinary(bytes: Uint8Array): string {
    let text = '';
    for (let i = 0; i < bytes.length; i += 3) {
      const left = bytes.length - i;
      const group = (bytes[i] << 16) | ((bytes[i + 1] ?? 0) << 8) | (bytes[i + 2] ?? 0);
      text += ALPHABET[group >> 18] + ALPHABET[(group >> 12) & 63];
      text += left > 1 ? ALPHABET[(group >> 6) & 63] : '=';
      text += left > 2 ? ALPHABET[group & 63] : '=';
    }
    return text;
  },

  /** Null for an empty text and for a length that is no multiple of 4. */
  base64DecodeBinary(text: string): Uint8Array | null {
    return text.length === 0 || text.length % 4 !== 0 ? null : decode(text);
  },

  /** Texts whose characters stand for bytes. */
  base64encodeStr(text: string): string {
    return Base64.base64EncodeBinary(Uint8Array.from(text, (char) => char.charCodeAt(0) & 255));
  },

  base64decodeStr(text: string): string {
    return Array.from(decode(text), (byte) => String.fromCharCode(byte)).join('');
  },
};

/** Characters outside the alphabet are skipped; "=" ends the text. */
function decode(text: string): Uint8Array {
  const bytes = new Uint8Array(Math.ceil((text.length * 3) / 4));
  let count = 0;
  let bits = 0;
  let held = 0;
  for (const char of text) {
    if (char === '=') break;
    const value = VALUES.get(char);
    if (value === undefined) continue;
    bits = (bits << 6) | value;
    held += 6;
    if (held < 8) continue;
    held -= 8;
    bytes[count++] = (bits >> held) & 255;
  }
  return bytes.subarray(0, count);
}
