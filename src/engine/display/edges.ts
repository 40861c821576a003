/**
 * Positions within an object, as fractions of its width or height. For alignment, they are the part of the free space
 * that is before the content.
 */
export const EDGE_FRACTION = { left: 0, top: 0, center: 0.5, middle: 0.5, right: 1, bottom: 1 };
export type EdgeName = keyof typeof EDGE_FRACTION;
