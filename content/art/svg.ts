// Small tools for drawings in SVG. A drawing is markup around its own origin; `picture` frames it for an atlas.

import type { Picture } from '#screen/elements';

/** Outline of everything that fights or can be tapped. */
export const INK = '#2b1a3c';

let count = 0;
const newId = (): string => `i${count++}`;

/** [place 0 to 1, colour, opacity] */
export type Stop = [number, string, number?];

const stopTags = (stops: Stop[]): string =>
  stops
    .map(
      ([at, color, alpha]) =>
        `<stop offset="${at}" stop-color="${color}"${alpha === undefined ? '' : ` stop-opacity="${alpha}"`}/>`,
    )
    .join('');

/** Makes paints for one drawing; each call gives the text for a fill or stroke. */
export interface DefsBuilder {
  /** A gradient from top to bottom, or towards (x2, y2). */
  (top: string, bottom: string, x2?: number, y2?: number): string;
  linear(stops: Stop[], x1?: number, y1?: number, x2?: number, y2?: number): string;
  radial(stops: Stop[], cx?: number, cy?: number, r?: number): string;
  clip(shape: string): string;
  filter(markup: string): string;
}

/** A drawing with paints of its own. */
export function draw(body: (paint: DefsBuilder) => string): string {
  const defs: string[] = [];
  const add = (make: (id: string) => string): string => {
    const id = newId();
    defs.push(make(id));
    return `url(#${id})`;
  };
  const linear: DefsBuilder['linear'] = (stops, x1 = 0, y1 = 0, x2 = 0, y2 = 1) =>
    add(
      (id) =>
        `<linearGradient id="${id}" x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}">${stopTags(stops)}</linearGradient>`,
    );
  const paint = ((top, bottom, x2 = 0, y2 = 1) =>
    linear(
      [
        [0, top],
        [1, bottom],
      ],
      0,
      0,
      x2,
      y2,
    )) as DefsBuilder;
  paint.linear = linear;
  paint.radial = (stops, cx = 0.5, cy = 0.5, r = 0.5) =>
    add(
      (id) => `<radialGradient id="${id}" cx="${cx}" cy="${cy}" r="${r}">${stopTags(stops)}</radialGradient>`,
    );
  paint.clip = (shape) => add((id) => `<clipPath id="${id}">${shape}</clipPath>`);
  paint.filter = (markup) =>
    add(
      (id) =>
        `<filter id="${id}" x="-100%" y="-60%" width="300%" height="220%" color-interpolation-filters="sRGB">${markup}</filter>`,
    );
  const markup = body(paint);
  return defs.length > 0 ? `<defs>${defs.join('')}</defs>${markup}` : markup;
}

export interface Placement {
  x?: number;
  y?: number;
  r?: number;
  s?: number;
  sx?: number;
  sy?: number;
  opacity?: number;
}

export function place(
  markup: string,
  { x = 0, y = 0, r = 0, s = 1, sx = s, sy = s, opacity }: Placement,
): string {
  const turn = r ? ` rotate(${r})` : '';
  const scale = sx !== 1 || sy !== 1 ? ` scale(${sx} ${sy})` : '';
  return `<g transform="translate(${x} ${y})${turn}${scale}"${opacity === undefined ? '' : ` opacity="${opacity}"`}>${markup}</g>`;
}

/** Draws an even line of the given width around everything in the markup. */
export function outlined(markup: string, width = 1.5, color = INK): string {
  return draw((paint) => {
    const filter = paint.filter(`
      <feGaussianBlur in="SourceAlpha" stdDeviation="${(width / 1.28).toFixed(2)}"/>
      <feComponentTransfer><feFuncA type="linear" slope="19" intercept="-1.4"/></feComponentTransfer>
      <feComposite in2="SourceAlpha" operator="over" result="grown"/>
      <feFlood flood-color="${color}"/>
      <feComposite in2="grown" operator="in" result="line"/>
      <feMerge><feMergeNode in="line"/><feMergeNode in="SourceGraphic"/></feMerge>`);
    return `<g filter="${filter}">${markup}</g>`;
  });
}

/** Numbers the ids anew, so that the same drawing is always the same text and the build finds it in its cache. */
function renumber(markup: string): string {
  const ids = new Map<string, string>();
  return markup.replace(/(id="|url\(#|href="#)([\w-]+)/g, (_all, before: string, id: string) => {
    if (!ids.has(id)) ids.set(id, `a${ids.size}`);
    return before + ids.get(id);
  });
}

/**
 * A part that is drawn on a canvas of its own. Soft edges cost by the size of their canvas, so a crowd of figures on a
 * large view takes many seconds without this. `scale` is the size at which the part is placed.
 */
export function embedAsImage(
  markup: string,
  [x, y, width, height]: [number, number, number, number],
  scale = 1,
): string {
  const { svg } = picture(width, height, markup, { from: [x, y] });
  const sized = svg.replace('<svg', `<svg width="${width}" height="${height}"`);
  const data = Buffer.from(sized).toString('base64');
  return `<image x="${x}" y="${y}" width="${width}" height="${height}" data-scale="${scale}" href="data:image/svg+xml;base64,${data}"/>`;
}

type PictureOptions = Pick<Picture, 'nine' | 'tile' | 'density' | 'file'> & {
  /** The part of the drawing that is shown; by default from its origin. */
  from?: [number, number];
};

export function picture(
  width: number,
  height: number,
  markup: string,
  options: PictureOptions = {},
): Picture {
  const { from = [0, 0], ...rest } = options;
  const inner = renumber(markup);
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="${from[0]} ${from[1]} ${width} ${height}">${inner}</svg>`;
  return { kind: 'picture', size: [width, height], svg, ...rest };
}

/** Random numbers from 0 to 1 that are the same at every build. */
export function randomFrom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 4294967296;
  };
}
