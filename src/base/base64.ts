const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';
const CODES = Uint8Array.from(ALPHABET, (char) => char.charCodeAt(0));
const PAD = 61;
const SKIP = 255;
/** For each character code its six bits. */
const VALUES = new Uint8Array(128).fill(SKIP);
for (let value = 0; value < CODES.length; value++) VALUES[CODES[value]] = value;
const decoder = new TextDecoder();

export const Base64 = {
  /** Null for an empty text and for a length that is no multiple of 4. */
  base64DecodeBinary(text: string): Uint8Array | null {
    return text.length === 0 || text.length % 4 !== 0 ? null : decode(text);
  },
  base64EncodeBinary(bytes: Uint8Array): string {
    const text = new Uint8Array(Math.ceil(bytes.length / 3) * 4);
    let at = 0;
    for (let i = 0; i < bytes.length; i += 3) {
      const left = bytes.length - i;
      const group = (bytes[i] << 16) | ((left > 1 ? bytes[i + 1] : 0) << 8) | (left > 2 ? bytes[i + 2] : 0);
      text[at++] = CODES[group >> 18];
      text[at++] = CODES[(group >> 12) & 63];
      text[at++] = left > 1 ? CODES[(group >> 6) & 63] : PAD;
      text[at++] = left > 2 ? CODES[group & 63] : PAD;
    }
    return decoder.decode(text);
  },

  // Unused so far: for texts whose characters stand for bytes.
  base64encodeStr(text: string): string {
    return Base64.base64EncodeBinary(Uint8Array.from(text, (char) => char.charCodeAt(0) & 255));
  },

  base64decodeStr(text: string): string {
    return Array.from(decode(text), (byte) => String.fromCharCode(byte)).join('');
  },
};

/** Characters outside the alphabet are skipped; "=" behind two or three others of a group ends the text. */
function decode(text: string): Uint8Array {
  const bytes = new Uint8Array(Math.ceil((text.length * 3) / 4));
  let count = 0;
  let bits = 0;
  let held = 0;
  for (let i = 0; i < text.length; i++) {
    const code = text.charCodeAt(i);
    // Two characters of a group leave 4 bits over, three leave 2.
    if (code === PAD && (held === 4 || held === 2)) break;
    const value = code < 128 ? VALUES[code] : SKIP;
    if (value === SKIP) continue;
    bits = (bits << 6) | value;
    held += 6;
    if (held < 8) continue;
    held -= 8;
    bytes[count++] = (bits >> held) & 255;
  }
  return bytes.subarray(0, count);
}
