import { ImageNode } from '../../../engine/display/imageNode';
import { Node } from '../../../engine/display/node';
import type { AssetWrapper } from '../../../framework/assets/assetManager';

/** Texture names of special characters. Others consist of `prefix` and the character. */
export type GlyphMap = { prefix?: string } & Record<string, string | undefined>;

/** Text made of textures from an atlas. Several texts can share a pool of glyphs. */
export class TextureText extends Node {
  totalWidth = 0;
  totalHeight = 0;
  private _text = '';
  private _glyphs: { name: string; image: ImageNode }[] = [];

  constructor(
    private readonly _atlas: AssetWrapper,
    private readonly _pool: Map<string, ImageNode[]> = new Map(),
  ) {
    super();
  }

  /** Alignment: 0 is left or top, 1 is centred, 2 is right or bottom. */
  updateText(text: string, glyphs: GlyphMap, spacing = 0, horizontal = 0, vertical = 0): void {
    this.clear();
    this._text = text;
    for (const char of text) {
      const name = glyphs[char] ?? (glyphs.prefix ?? '') + char;
      const texture = this._atlas.getTexture(`${name}.png`);
      if (!texture) continue;
      const image = this._pool.get(name)?.pop() ?? new ImageNode();
      const { width, height } = texture.orig;
      image.picture = { texture, width, height };
      image.setSize(width, height);
      this._glyphs.push({ name, image: this.addChild(image) });
    }
    const widths = this._glyphs.map(({ image }) => image.picture!.width);
    const heights = this._glyphs.map(({ image }) => image.picture!.height);
    this.totalWidth =
      widths.reduce((sum, width) => sum + width, 0) + Math.max(0, widths.length - 1) * spacing;
    this.totalHeight = vertical === 0 ? 0 : Math.max(0, ...heights);
    let x = horizontal === 0 ? 0 : horizontal === 1 ? -(this.totalWidth >> 1) : -this.totalWidth;
    this._glyphs.forEach(({ image }, i) => {
      image.x = x;
      image.y = vertical === 0 ? 0 : vertical === 1 ? -(heights[i] >> 1) : this.totalHeight - heights[i];
      x += widths[i] + spacing;
    });
  }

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

  // All below is unused so far, kept for reading the displayed text.
  getTxt(): string {
    return this._text;
  }
}
