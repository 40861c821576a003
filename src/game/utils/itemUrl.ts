import type { ItemName } from '../ui/itemNames';

export type { ItemName };

/** Returns the URL of an image, clip, font or sound in a UI package. */
export const itemUrl = (name: ItemName): string => `ui://${name}`;
