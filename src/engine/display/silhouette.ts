// White forms of pictures, laid over them to mix a colour in: a hit figure flashes without a filter of its own.

import { CanvasSource, Rectangle, Texture, type TextureSource } from 'pixi.js';

/** The form needs no detail. */
const SHARE = 0.5;

const sources = new WeakMap<TextureSource, TextureSource | null>();
const textures = new WeakMap<Texture, Texture>();

function formOf(source: TextureSource): TextureSource | null {
  const known = sources.get(source);
  if (known !== undefined) return known;
  const picture = source.resource as CanvasImageSource | null;
  let form: TextureSource | null = null;
  if (picture && typeof document !== 'undefined') {
    const canvas = document.createElement('canvas');
    canvas.width = Math.ceil(source.pixelWidth * SHARE);
    canvas.height = Math.ceil(source.pixelHeight * SHARE);
    const g = canvas.getContext('2d')!;
    g.drawImage(picture, 0, 0, canvas.width, canvas.height);
    g.globalCompositeOperation = 'source-in';
    g.fillStyle = '#fff';
    g.fillRect(0, 0, canvas.width, canvas.height);
    form = new CanvasSource({ resource: canvas, resolution: source.resolution * SHARE });
    source.once('destroy', () => form?.destroy());
  }
  sources.set(source, form);
  return form;
}

/** The same part of the white form; null for what has no picture to draw it from. */
export function silhouette(texture: Texture): Texture | null {
  const known = textures.get(texture);
  if (known) return known;
  const source = formOf(texture.source);
  if (!source) return null;
  const { frame, orig, trim, rotate } = texture;
  const copy = (area: Rectangle): Rectangle => new Rectangle(area.x, area.y, area.width, area.height);
  const form = new Texture({
    source,
    frame: copy(frame),
    orig: copy(orig),
    trim: trim ? copy(trim) : undefined,
    rotate,
  });
  textures.set(texture, form);
  return form;
}
