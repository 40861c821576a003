// The properties of UI objects under the names that packages use: pages of controllers and transitions change them.

import type { GearData, TransitionStep } from './format';

type PropName = GearData['prop'] | TransitionStep['prop'];

interface PropAccessor {
  get(object: any): unknown;
  set(object: any, value: any): void;
}

const member = (name: string): PropAccessor => ({
  get: (object) => object[name],
  set: (object, value) => {
    object[name] = value;
  },
});
/** Several members under one name; a value may leave some of them out. */
const members = (...names: string[]): PropAccessor => ({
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
  xy: { get: (o) => [o.x, o.y], set: (o, [x, y]) => o.setXY(x, y) },
  size: { get: (o) => [o.width, o.height], set: (o, [width, height]) => o.setSize(width, height) },
  scale: { get: (o) => [o.scaleX, o.scaleY], set: (o, [x, y]) => o.setScale(x, y) },
  pivot: { get: (o) => [o.pivotX, o.pivotY], set: (o, [x, y]) => o.setPivot(x, y) },
  look: members('alpha', 'rotation', 'grayed', 'scale'),
  clip: members('frame', 'playing'),
};

export function readProp(object: object, prop: PropName): unknown {
  return (ACCESSORS[prop] ?? member(prop)).get(object);
}

export function writeProp(object: object, prop: PropName, value: unknown): void {
  (ACCESSORS[prop] ?? member(prop)).set(object, value);
}

const COLOR = /^#[0-9a-f]{6}$/i;

/** Between two values of the same form. What has nothing between, such as a text, is at its end at once. */
export function interpolateValues(from: unknown, to: unknown, share: number): unknown {
  if (typeof from === 'number' && typeof to === 'number') return from + (to - from) * share;
  if (Array.isArray(from) && Array.isArray(to))
    return to.map((value, i) => interpolateValues(from[i], value, share));
  if (typeof from === 'string' && typeof to === 'string') {
    return COLOR.test(from) && COLOR.test(to) ? interpolateColors(from, to, share) : to;
  }
  if (typeof from !== 'object' || typeof to !== 'object' || !from || !to) return to;
  return Object.fromEntries(
    Object.entries(to).map(([key, value]) => [
      key,
      interpolateValues((from as Record<string, unknown>)[key], value, share),
    ]),
  );
}

function interpolateColors(from: string, to: string, share: number): string {
  const channel = (at: number): string => {
    const [a, b] = [from, to].map((color) => Number.parseInt(color.slice(at, at + 2), 16));
    return Math.round(a + (b - a) * share)
      .toString(16)
      .padStart(2, '0');
  };
  return `#${channel(1)}${channel(3)}${channel(5)}`;
}
