const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';
const CODES = Uint8Array.from(ALPHABET, (char) => char.charCodeAt(0));
/** Character code of "=". */
const PAD = 61;
/** Value of characters outside the alphabet, which are skipped. */
const SKIP = 255;
/** 6-bit value of each character code. */
const VALUES = new Uint8Array(128).fill(SKIP);
for (let value = 0; value < CODES.length; value++) VALUES[CODES[value]] = value;
const decoder = new TextDecoder();

/** Converts bytes to Base64 texts and back. */
export const Base64 = {
  /** Returns null if the text is empty or its length isn't a multiple of 4. Other errors are skipped, see `decode`. */
  base64DecodeBinary(text: string): Uint8Array | null {
    const isComplete = text.length > 0 && text.length % 4 === 0;
    return isComplete ? decode(text) : null;
  },
  base64EncodeBinary(bytes: Uint8Array): string {
    const text = new Uint8Array(Math.ceil(bytes.length / 3) * 4);
    let length = 0;
    // Each group of three bytes becomes four characters with 6 bits each.
    for (let i = 0; i < bytes.length; i += 3) {
      const remainingBytes = bytes.length - i;
      const group =
        (bytes[i] << 16) |
        ((remainingBytes > 1 ? bytes[i + 1] : 0) << 8) |
        (remainingBytes > 2 ? bytes[i + 2] : 0);
      text[length++] = CODES[group >> 18];
      text[length++] = CODES[(group >> 12) & 63];
      text[length++] = remainingBytes > 1 ? CODES[(group >> 6) & 63] : PAD;
      text[length++] = remainingBytes > 2 ? CODES[group & 63] : PAD;
    }
    return decoder.decode(text);
  },

  // All below is unused so far, meant for texts whose characters represent bytes.
  base64encodeStr(text: string): string {
    return Base64.base64EncodeBinary(Uint8Array.from(text, (char) => char.charCodeAt(0) & 255));
  },

  base64decodeStr(text: string): string {
    return Array.from(decode(text), (byte) => String.fromCharCode(byte)).join('');
  },
};

/**
 * Decodes Base64. Skips characters outside the alphabet. A "=" after two or three characters of a group ends the text.
 */
function decode(text: string): Uint8Array {
  const bytes = new Uint8Array(Math.ceil((text.length * 3) / 4));
  let byteCount = 0;
  /** Bits that don't fill a byte yet: the last `bitCount` bits of `bits`. */
  let bits = 0;
  let bitCount = 0;
  for (let i = 0; i < text.length; i++) {
    const code = text.charCodeAt(i);
    // After two characters of a group, 4 bits are left, after three characters 2 bits.
    if (code === PAD && (bitCount === 4 || bitCount === 2)) break;
    const value = code < 128 ? VALUES[code] : SKIP;
    if (value === SKIP) continue;
    bits = (bits << 6) | value;
    bitCount += 6;
    if (bitCount < 8) continue;
    bitCount -= 8;
    bytes[byteCount++] = (bits >> bitCount) & 255;
  }
  return bytes.subarray(0, byteCount);
}
