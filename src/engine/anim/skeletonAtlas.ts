import { Rectangle, type Texture } from 'pixi.js';
import { createSubTexture } from '../display/textures';
import { readAtlasText } from './atlasText';

/** Returns the image files of an atlas. */
export function getAtlasPages(text: string): string[] {
  return readAtlasText(text).map((page) => page.file);
}

/** Returns the textures of all regions by name. Regions are left out if `findImage` returns null for their file. */
export function parseAtlas(text: string, findImage: (file: string) => Texture | null): Map<string, Texture> {
  const textures = new Map<string, Texture>();
  for (const { file, regions } of readAtlasText(text)) {
    const source = findImage(file)?.source;
    if (!source) continue;
    for (const [name, rect] of Object.entries(regions)) {
      textures.set(name, createSubTexture({ source, frame: new Rectangle(...rect) }));
    }
  }
  return textures;
}
