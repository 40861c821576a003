// Reads and writes the properties of UI objects that state bindings and transitions change, by their names in packages.

import type { StateBinding, TransitionStep } from './format';

type PropName = StateBinding['prop'] | TransitionStep['prop'];

interface PropAccessor {
  get(object: any): unknown;
  set(object: any, value: any): void;
}

const accessorOf = (name: string): PropAccessor => ({
  get: (object) => object[name],
  set: (object, value) => {
    object[name] = value;
  },
});
/** Combines several members under one name. Values may omit some of them. */
const combineAccessors = (...names: string[]): PropAccessor => ({
  get: (object) =>
    Object.fromEntries(names.map((name) => [name, ACCESSORS[name]?.get(object) ?? object[name]])),
  set: (object, value) => {
    for (const name of names) {
      if (value[name] === undefined) continue;
      if (ACCESSORS[name]) ACCESSORS[name].set(object, value[name]);
      else object[name] = value[name];
    }
  },
});

const ACCESSORS: Record<string, PropAccessor> = {
  xy: { get: (object) => [object.x, object.y], set: (object, [x, y]) => object.setXY(x, y) },
  size: {
    get: (object) => [object.width, object.height],
    set: (object, [width, height]) => object.setSize(width, height),
  },
  scale: { get: (object) => [object.scaleX, object.scaleY], set: (object, [x, y]) => object.setScale(x, y) },
  pivot: { get: (object) => [object.pivotX, object.pivotY], set: (object, [x, y]) => object.setPivot(x, y) },
  appearance: combineAccessors('alpha', 'rotation', 'grayed', 'scale'),
  clip: combineAccessors('frame', 'playing'),
};

export function readProp(object: object, prop: PropName): unknown {
  return (ACCESSORS[prop] ?? accessorOf(prop)).get(object);
}

export function writeProp(object: object, prop: PropName, value: unknown): void {
  (ACCESSORS[prop] ?? accessorOf(prop)).set(object, value);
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

function interpolateColors(from: string, to: string, progress: number): string {
  const channel = (index: number): string => {
    const [a, b] = [from, to].map((color) => Number.parseInt(color.slice(index, index + 2), 16));
    return Math.round(a + (b - a) * progress)
      .toString(16)
      .padStart(2, '0');
  };
  return `#${channel(1)}${channel(3)}${channel(5)}`;
}
