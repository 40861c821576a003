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

/** Text made of textures from an atlas. Several texts can share a pool of glyphs. */
export class TextureText extends Node {
  totalWidth = 0;
  /** Height of the highest character, or 0 for texts that are aligned at the top. */
  totalHeight = 0;
  private _text = '';
  private _glyphs: { name: string; image: ImageNode }[] = [];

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
    for (const char of text) {
      const name = glyphs[char] ?? (glyphs.prefix ?? '') + char;
      const texture = this._atlas.getTexture(`${name}.png`);
      if (!texture) continue;
      const image = this._pool.get(name)?.pop() ?? new ImageNode();
      const { width, height } = texture.orig;
      image.image = { texture, width, height };
      image.setSize(width, height);
      this._glyphs.push({ name, image: this.addChild(image) });
    }
    const widths = this._glyphs.map(({ image }) => image.image!.width);
    const heights = this._glyphs.map(({ image }) => image.image!.height);
    this.totalWidth =
      widths.reduce((sum, width) => sum + width, 0) + Math.max(0, widths.length - 1) * spacing;
    this.totalHeight = verticalAlign === Align.START ? 0 : Math.max(0, ...heights);
    let x = 0;
    if (horizontalAlign === Align.CENTER) x = -(this.totalWidth >> 1);
    else if (horizontalAlign !== Align.START) x = -this.totalWidth;
    this._glyphs.forEach(({ image }, i) => {
      image.x = x;
      if (verticalAlign === Align.START) image.y = 0;
      else image.y = verticalAlign === Align.CENTER ? -(heights[i] >> 1) : this.totalHeight - heights[i];
      x += widths[i] + spacing;
    });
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
