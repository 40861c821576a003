// Finds the images that the components of a package display, including those in nested components.

import type { ScreenElement } from '../../content/jsx/elements';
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

/** Returns the hashes of an item's own images. */
function imagesOf(item: UnpackedItem): string[] {
  if (item.type === 'image') return [item.hash];
  if (item.type === 'clip') return item.frames;
  if (item.type === 'font') return item.glyphs.map(({ sprite }) => sprite);
  return [];
}

/** Returns a function that finds the hashes of all images that a package displays. */
export function createDisplayedImageFinder(screenPackages: ScreenPackage[]): (name: string) => Set<string> {
  const itemsById = new Map(
    screenPackages.flatMap(({ id, items }) => items.map((item) => [id + item.id, item])),
  );
  return (packageName) => {
    const hashes = new Set<string>();
    // Items that others refer to are added during the loop.
    const items = new Set(screenPackages.find(({ name }) => name === packageName)?.items);
    for (const item of items) {
      for (const hash of imagesOf(item)) hashes.add(hash);
      for (const [, hash, pkg, id] of JSON.stringify(item).matchAll(LINK_PATTERN)) {
        if (hash) hashes.add(hash);
        else if (itemsById.has(pkg + id)) items.add(itemsById.get(pkg + id)!);
      }
    }
    return hashes;
  };
}
