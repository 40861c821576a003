import { Rectangle, type Texture } from 'pixi.js';
import { createSubTexture } from '../../engine/display/textures';

/** Position of a frame in the atlas. The offsets and the source size describe the image before its border was trimmed. */
interface FlatFrame {
  x: number;
  y: number;
  w: number;
  h: number;
  offX?: number;
  offY?: number;
  sourceW?: number;
  sourceH?: number;
}
/** The same data in the other format. */
interface NestedFrame {
  frame: { x: number; y: number; w: number; h: number };
  spriteSourceSize?: { x: number; y: number };
  sourceSize?: { w: number; h: number };
}
export interface AtlasFile {
  frames: Record<string, FlatFrame | NestedFrame>;
  /** Logical width of the image, here or next to `meta.image`. Without it, frames are measured in image pixels. */
  width?: number | string;
  /** `scale` is the number of image pixels per logical pixel. */
  meta?: { scale?: number; image?: string; width?: number | string };
}

/** Texture atlas: named frames of one image. */
export class AtlasSheet {
  constructor(private readonly _textures: Map<string, Texture>) {}

  getTexture(name: string): Texture | null {
    return this._textures.get(name) ?? null;
  }
  get names(): string[] {
    return [...this._textures.keys()];
  }
  destroy(): void {
    for (const texture of this._textures.values()) texture.destroy();
    this._textures.clear();
  }
}

function toFlatFrame(data: FlatFrame | NestedFrame): FlatFrame {
  if (!('frame' in data)) return data;
  const { frame, spriteSourceSize, sourceSize } = data;
  return {
    ...frame,
    offX: spriteSourceSize?.x,
    offY: spriteSourceSize?.y,
    sourceW: sourceSize?.w,
    sourceH: sourceSize?.h,
  };
}

export function parseAtlas(file: AtlasFile, atlasTexture: Texture): AtlasSheet {
  const textures = new Map<string, Texture>();
  const { source } = atlasTexture;
  const { width } = file.meta?.image ? file.meta : file;
  /** Units of the frames per logical pixel. */
  const scale = width ? 1 : file.meta?.scale || 1;
  source.resolution = width ? source.pixelWidth / Number(width) : scale;
  // Applies the new size to the texture of the whole image.
  atlasTexture.update();
  for (const [name, data] of Object.entries(file.frames)) {
    const { x, y, w, h, offX = 0, offY = 0, sourceW = w, sourceH = h } = toFlatFrame(data);
    textures.set(
      name,
      createSubTexture({
        source,
        frame: new Rectangle(x / scale, y / scale, w / scale, h / scale),
        orig: new Rectangle(0, 0, sourceW / scale, sourceH / scale),
        trim: new Rectangle(offX / scale, offY / scale, w / scale, h / scale),
      }),
    );
  }
  return new AtlasSheet(textures);
}
