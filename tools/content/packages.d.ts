declare module 'subset-font' {
  export default function subsetFont(
    font: Buffer,
    text: string | undefined,
    options?: { keepAllGlyphs?: boolean; targetFormat?: 'woff2' | 'woff' | 'sfnt' },
  ): Promise<Buffer>;
}

declare module 'maxrects-packer/dist/maxrects-packer.mjs' {
  export * from 'maxrects-packer';
}
