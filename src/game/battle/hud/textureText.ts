import { ImageNode } from '../../../engine/display/imageNode';
import { Node } from '../../../engine/display/node';
import type { AssetWrapper } from '../../../framework/assets/assetManager';

/** Texture names of special characters. Others consist of `prefix` and the character. */
export type GlyphMap = { prefix?: string } & Record<string, string | undefined>;

/**
 * Horizontal alignment of a text at its position: left, centre or right. Vertically, `START` and `END` place the text
 * below its position, with all characters aligned at their top or bottom edges.
 */
export const Align = { START: 0, CENTER: 1, END: 2 } as const;

interface Glyph {
  name: string;
  image: ImageNode;
  width: number;
  height: number;
}

/** Returns the x position of the first glyph. */
function getStartX(horizontalAlign: number, totalWidth: number): number {
  if (horizontalAlign === Align.START) return 0;
  return horizontalAlign === Align.CENTER ? -Math.floor(totalWidth / 2) : -totalWidth;
}
function getGlyphY(verticalAlign: number, height: number, totalHeight: number): number {
  if (verticalAlign === Align.START) return 0;
  return verticalAlign === Align.CENTER ? -Math.floor(height / 2) : totalHeight - height;
}

/** Text made of textures from an atlas. Several texts can share a pool of glyphs. */
export class TextureText extends Node {
  totalWidth = 0;
  /** Height of the highest character. 0 for texts that are aligned at the top, which don't need it. */
  totalHeight = 0;
  private _text = '';
  private _glyphs: Glyph[] = [];

  constructor(
    private readonly _atlas: AssetWrapper,
    private readonly _pool: Map<string, ImageNode[]> = new Map(),
  ) {
    super();
  }

  /** `horizontalAlign` and `verticalAlign` are values of `Align`. */
  updateText(
    text: string,
    glyphs: GlyphMap,
    spacing = 0,
    horizontalAlign: number = Align.START,
    verticalAlign: number = Align.START,
  ): void {
    this.clear();
    this._text = text;
    for (const char of text) this.addGlyph(glyphs[char] ?? (glyphs.prefix ?? '') + char);
    this.layout(spacing, horizontalAlign, verticalAlign);
  }
  /** Adds the image of a character. Does nothing if the atlas has no texture with this name. */
  private addGlyph(name: string): void {
    const texture = this._atlas.getTexture(`${name}.png`);
    if (!texture) return;
    const { width, height } = texture.orig;
    const image = this._pool.get(name)?.pop() ?? new ImageNode();
    image.image = { texture, width, height };
    image.setSize(width, height);
    this.addChild(image);
    this._glyphs.push({ name, image, width, height });
  }
  private layout(spacing: number, horizontalAlign: number, verticalAlign: number): void {
    const gapCount = Math.max(0, this._glyphs.length - 1);
    this.totalWidth = gapCount * spacing;
    this.totalHeight = 0;
    for (const { width, height } of this._glyphs) {
      this.totalWidth += width;
      if (verticalAlign !== Align.START) this.totalHeight = Math.max(this.totalHeight, height);
    }
    let x = getStartX(horizontalAlign, this.totalWidth);
    for (const { image, width, height } of this._glyphs) {
      image.x = x;
      image.y = getGlyphY(verticalAlign, height, this.totalHeight);
      x += width + spacing;
    }
  }

  /** Returns all glyphs to the pool. */
  private clear(): void {
    for (const { name, image } of this._glyphs) {
      image.removeFromParent();
      const pool = this._pool.get(name);
      if (pool) pool.push(image);
      else this._pool.set(name, [image]);
    }
    this._glyphs = [];
  }
  override destroy(): void {
    if (!this.destroyed) this.clear();
    super.destroy();
  }

  // All below is unused so far, meant for reading the displayed text.
  getTxt(): string {
    return this._text;
  }
}
