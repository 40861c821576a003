import type { ItemName } from '../ui/itemNames';

export type { ItemName };

/** Address of a picture, a clip, a font or a sound that a screen file names. */
export const itemUrl = (name: ItemName): string => `ui://${name}`;
