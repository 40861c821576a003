// Finds the images that the components of a package display, including those in nested components.

import type { ScreenElement } from '../../content/screen/elements';
import type { ClipItem, ComponentItem, FontItem, ImageItem, SoundItem } from '../../src/engine/ui/format';

type Glyph = FontItem['glyphs'][number];
/** An item whose images, frames or glyphs aren't packed into an atlas yet. It contains their hashes instead. */
export type UnpackedItem =
  | (Pick<ImageItem, 'type' | 'id' | 'name'> & { hash: string })
  | (Omit<ClipItem, 'frames'> & { frames: string[] })
  | (Omit<FontItem, 'glyphs'> & { glyphs: (Omit<Glyph, 'sprite'> & { sprite: string })[] })
  | SoundItem
  | ComponentItem;

/** A package before its images are packed. Components refer to images as "image:hash:package". */
export interface ScreenPackage {
  name: string;
  id: string;
  /** The <Package> element. */
  element: ScreenElement<'package'>;
  items: UnpackedItem[];
}

const LINK_PATTERN = /image:(\w+):\w+|ui:\/\/(\w{8})(\w+)/g;

/** Returns a function that finds the hashes of all images that a package displays. */
export function createDisplayedImageFinder(screenPackages: ScreenPackage[]): (name: string) => Set<string> {
  const items = new Map(screenPackages.flatMap(({ id, items }) => items.map((item) => [id + item.id, item])));
  return (name) => {
    const hashes = new Set<string>();
    const seen = new Set<UnpackedItem>();
    const visit = (item: UnpackedItem | undefined): void => {
      if (!item || seen.has(item)) return;
      seen.add(item);
      if (item.type === 'image') hashes.add(item.hash);
      else if (item.type === 'clip') for (const frame of item.frames) hashes.add(frame);
      else if (item.type === 'font') for (const { sprite } of item.glyphs) hashes.add(sprite);
      for (const [, hash, pkg, id] of JSON.stringify(item).matchAll(LINK_PATTERN)) {
        if (hash) hashes.add(hash);
        else visit(items.get(pkg + id));
      }
    };
    for (const item of screenPackages.find((screenPackage) => screenPackage.name === name)?.items ?? [])
      visit(item);
    return hashes;
  };
}
