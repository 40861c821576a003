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

/** Matches links to images, "image:hash:package", and to other items, "ui://" with the IDs of package and item. */
const LINK_PATTERN = /image:(\w+):\w+|ui:\/\/\w+/g;

/** Returns the hashes of an item's own images. */
function imagesOf(item: UnpackedItem): string[] {
  if (item.type === 'image') return [item.hash];
  if (item.type === 'clip') return item.frames;
  if (item.type === 'font') return item.glyphs.map(({ sprite }) => sprite);
  return [];
}

/** Returns a function that finds the hashes of all images that a package displays. */
export function createDisplayedImageFinder(screenPackages: ScreenPackage[]): (name: string) => Set<string> {
  const itemsByUrl = new Map<string, UnpackedItem>();
  for (const { id, items } of screenPackages)
    for (const item of items) itemsByUrl.set(`ui://${id}${item.id}`, item);
  return (packageName) => {
    const hashes = new Set<string>();
    const items = new Set(screenPackages.find(({ name }) => name === packageName)?.items);
    // The loop also visits the items that it adds.
    for (const item of items) {
      for (const hash of imagesOf(item)) hashes.add(hash);
      for (const [link, hash] of JSON.stringify(item).matchAll(LINK_PATTERN)) {
        const linkedItem = itemsByUrl.get(link);
        if (hash) hashes.add(hash);
        else if (linkedItem) items.add(linkedItem);
      }
    }
    return hashes;
  };
}
