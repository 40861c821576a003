// Areas on the stage, which the tutorial highlights and compares.

import type { UIObject } from '../../engine/ui/uiObject';

export interface Point {
  x: number;
  y: number;
}
export interface Rect extends Point {
  width: number;
  height: number;
}

/** Returns the area of an object on the stage. The object can be mirrored. */
export function getStageRect(object: UIObject | Rect): Rect {
  if (!('localToGlobal' in object)) return object;
  const start = object.localToGlobal(0, 0);
  const end = object.localToGlobal(object.width, object.height);
  return {
    x: Math.min(start.x, end.x),
    y: Math.min(start.y, end.y),
    width: Math.abs(end.x - start.x),
    height: Math.abs(end.y - start.y),
  };
}
/** Returns the smallest area that contains both. */
export function uniteRects(a: Rect, b: Rect): Rect {
  const x = Math.min(a.x, b.x);
  const y = Math.min(a.y, b.y);
  const right = Math.max(a.x + a.width, b.x + b.width);
  const bottom = Math.max(a.y + a.height, b.y + b.height);
  return { x, y, width: right - x, height: bottom - y };
}
export const withMargin = ({ x, y, width, height }: Rect, marginPx: number): Rect => ({
  x: x - marginPx,
  y: y - marginPx,
  width: width + 2 * marginPx,
  height: height + 2 * marginPx,
});
export const centerOf = ({ x, y, width, height }: Rect): Point => ({ x: x + width / 2, y: y + height / 2 });
export const containsPoint = (rect: Rect, { x, y }: Point): boolean =>
  x >= rect.x && x <= rect.x + rect.width && y >= rect.y && y <= rect.y + rect.height;
export const closestPointIn = (rect: Rect, { x, y }: Point): Point => ({
  x: Math.max(rect.x, Math.min(x, rect.x + rect.width - 1)),
  y: Math.max(rect.y, Math.min(y, rect.y + rect.height - 1)),
});
