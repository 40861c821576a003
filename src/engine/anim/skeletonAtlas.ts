import { Rectangle, type Texture } from 'pixi.js';
import { createSubTexture } from '../display/textures';
import { readAtlasText } from './atlasText';

/** Names of the pictures that an atlas text cuts its pieces from. */
export function atlasPages(text: string): string[] {
  return readAtlasText(text).map((page) => page.file);
}

/** The pieces by name. A picture that is missing (null) leaves its pieces out. */
export function cutAtlas(text: string, picture: (file: string) => Texture | null): Map<string, Texture> {
  const pieces = new Map<string, Texture>();
  for (const { file, regions } of readAtlasText(text)) {
    const source = picture(file)?.source;
    if (!source) continue;
    for (const [name, rect] of Object.entries(regions)) {
      pieces.set(name, createSubTexture({ source, frame: new Rectangle(...rect) }));
    }
  }
  return pieces;
}
