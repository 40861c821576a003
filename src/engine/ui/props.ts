// Reads and writes the properties of UI objects that state bindings and transitions change, by their names in packages.

import type { StateBinding, TransitionStep, UIClipData, Vec2 } from './format';
import type { UIObject } from './uiObject';

type PropName = StateBinding['prop'] | TransitionStep['prop'];
/** A property, or a member that is part of another one, such as "frame" of "clip". */
type PartName = PropName | keyof UIClipData;

interface PropAccessor {
  get(object: UIObject): unknown;
  set(object: UIObject, value: unknown): void;
}

/** Combines several properties under one name. Values may omit some of them. */
const combineProps = (...names: PartName[]): PropAccessor => ({
  get: (object) => Object.fromEntries(names.map((name) => [name, readProp(object, name)])),
  set: (object, values: Record<string, unknown>) => {
    for (const name of names) if (values[name] !== undefined) writeProp(object, name, values[name]);
  },
});

/** Properties that consist of several members of the object. All others are a member of the same name. */
const ACCESSORS: Partial<Record<PartName, PropAccessor>> = {
  xy: { get: (object) => [object.x, object.y], set: (object, [x, y]: Vec2) => object.setXY(x, y) },
  size: {
    get: (object) => [object.width, object.height],
    set: (object, [width, height]: Vec2) => object.setSize(width, height),
  },
  scale: {
    get: (object) => [object.scaleX, object.scaleY],
    set: (object, [x, y]: Vec2) => object.setScale(x, y),
  },
  pivot: {
    get: (object) => [object.pivotX, object.pivotY],
    set: (object, [x, y]: Vec2) => object.setPivot(x, y),
  },
  appearance: combineProps('alpha', 'rotation', 'grayed', 'scale'),
  clip: combineProps('frame', 'playing'),
};

export function readProp(object: UIObject, prop: PartName): unknown {
  const accessor = ACCESSORS[prop];
  return accessor ? accessor.get(object) : object[prop as keyof UIObject];
}

export function writeProp(object: UIObject, prop: PartName, value: unknown): void {
  const accessor = ACCESSORS[prop];
  if (accessor) accessor.set(object, value);
  else Object.assign(object, { [prop]: value });
}

const COLOR_PATTERN = /^#[0-9a-f]{6}$/i;

/**
 * Interpolates between values of the same type. Values without intermediate steps, such as texts, change immediately.
 */
export function interpolateValues(from: unknown, to: unknown, progress: number): unknown {
  if (typeof from === 'number' && typeof to === 'number') return from + (to - from) * progress;
  if (Array.isArray(from) && Array.isArray(to))
    return to.map((value, i) => interpolateValues(from[i], value, progress));
  if (typeof from === 'string' && typeof to === 'string') {
    return COLOR_PATTERN.test(from) && COLOR_PATTERN.test(to) ? interpolateColors(from, to, progress) : to;
  }
  if (typeof from !== 'object' || typeof to !== 'object' || !from || !to) return to;
  return Object.fromEntries(
    Object.entries(to).map(([key, value]) => [
      key,
      interpolateValues((from as Record<string, unknown>)[key], value, progress),
    ]),
  );
}

/** Interpolates each channel: halfway from "#ff0000" to "#0000ff" is "#800080". */
function interpolateColors(from: string, to: string, progress: number): string {
  const channel = (index: number): string => {
    const [a, b] = [from, to].map((color) => Number.parseInt(color.slice(index, index + 2), 16));
    return Math.round(a + (b - a) * progress)
      .toString(16)
      .padStart(2, '0');
  };
  return `#${channel(1)}${channel(3)}${channel(5)}`;
}
