const decoder = new TextDecoder();

export const StringUtils = {
  readUTFFromBin(bytes: Uint8Array, length = bytes.length): string {
    return decoder.decode(bytes.subarray(0, length));
  },

  /** Returns the display length, in which wide characters count as 2. */
  getStringReallyLength(text: string): number {
    let length = 0;
    for (const char of text) length += char.codePointAt(0)! > 255 ? 2 : 1;
    return length;
  },

  isEmpty(text: string | null | undefined): boolean {
    return text === null || text === undefined || text === '';
  },

  // All below is unused so far, meant for coloured lines in the browser console.
  /** Returns the arguments for `console.log`. */
  getLogColor(text: string, color = '#4b4fc4'): [string, string] {
    return [`%c${text}`, `color:${color}`];
  },
};
