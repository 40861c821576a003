// Helpers for SVG drawings. A drawing is markup around its own origin. `svgImage` turns it into an image of a certain
// size.

import type { SvgImage } from '#screen/elements';

/** Outline colour of roles and buttons. */
export const OUTLINE_COLOR = '#2b1a3c';

let idCount = 0;
const createId = (): string => `i${idCount++}`;

/** Gradient stop: position from 0 to 1, colour, opacity. */
export type GradientStop = [number, string, number?];

const stopTags = (stops: GradientStop[]): string =>
  stops
    .map(
      ([offset, color, alpha]) =>
        `<stop offset="${offset}" stop-color="${color}"${alpha === undefined ? '' : ` stop-opacity="${alpha}"`}/>`,
    )
    .join('');

/** Adds definitions to a drawing. Each method returns the value for an attribute, such as `fill` or `clip-path`. */
export interface DefsBuilder {
  /** Two colours from top to bottom, or from the top left corner to `end`. Positions are from 0 to 1. */
  gradient(top: string, bottom: string, options?: { end?: [x: number, y: number] }): string;
  /** Any number of colours from top to bottom. */
  verticalGradient(stops: GradientStop[]): string;
  /** Gradient from left to right. */
  horizontalGradient(stops: GradientStop[]): string;
  radialGradient(
    stops: GradientStop[],
    options?: { center?: [x: number, y: number]; radius?: number },
  ): string;
  /** Clip path that shows only what is inside the shapes. */
  clipPath(shapes: string): string;
  /** Filter with the given primitives. */
  filter(primitives: string): string;
}

/** Creates a drawing. The markup can use gradients, clip paths and filters of `defs`. */
export function draw(createMarkup: (defs: DefsBuilder) => string): string {
  const elements: string[] = [];
  const addDefinition = (createElement: (id: string) => string): string => {
    const id = createId();
    elements.push(createElement(id));
    return `url(#${id})`;
  };
  const addLinearGradient = (stops: GradientStop[], [x, y]: [number, number]): string =>
    addDefinition(
      (id) =>
        `<linearGradient id="${id}" x1="0" y1="0" x2="${x}" y2="${y}">${stopTags(stops)}</linearGradient>`,
    );
  const markup = createMarkup({
    gradient(top, bottom, { end: [x, y] = [0, 1] } = {}) {
      const stops: GradientStop[] = [
        [0, top],
        [1, bottom],
      ];
      return addLinearGradient(stops, [x, y]);
    },
    verticalGradient: (stops) => addLinearGradient(stops, [0, 1]),
    horizontalGradient: (stops) => addLinearGradient(stops, [1, 0]),
    radialGradient: (stops, { center: [x, y] = [0.5, 0.5], radius = 0.5 } = {}) =>
      addDefinition(
        (id) =>
          `<radialGradient id="${id}" cx="${x}" cy="${y}" r="${radius}">${stopTags(stops)}</radialGradient>`,
      ),
    clipPath: (shapes) => addDefinition((id) => `<clipPath id="${id}">${shapes}</clipPath>`),
    // The region is larger than the drawing, so that outlines aren't clipped.
    filter: (primitives) =>
      addDefinition(
        (id) =>
          `<filter id="${id}" x="-100%" y="-60%" width="300%" height="220%" color-interpolation-filters="sRGB">${primitives}</filter>`,
      ),
  });
  return elements.length > 0 ? `<defs>${elements.join('')}</defs>${markup}` : markup;
}

export interface Transform {
  x?: number;
  y?: number;
  /** Rotation in degrees. */
  rotation?: number;
  /** Scale in both directions, unless `scaleX` or `scaleY` is set. */
  scale?: number;
  scaleX?: number;
  scaleY?: number;
  opacity?: number;
}

/** Moves, rotates and scales a drawing. */
export function transform(
  markup: string,
  { x = 0, y = 0, rotation = 0, scale = 1, scaleX = scale, scaleY = scale, opacity }: Transform,
): string {
  const rotateText = rotation ? ` rotate(${rotation})` : '';
  const scaleText = scaleX !== 1 || scaleY !== 1 ? ` scale(${scaleX} ${scaleY})` : '';
  return `<g transform="translate(${x} ${y})${rotateText}${scaleText}"${opacity === undefined ? '' : ` opacity="${opacity}"`}>${markup}</g>`;
}

/** Adds an outline of the given width around the markup. */
export function addOutline(markup: string, width = 1.5, color = OUTLINE_COLOR): string {
  return draw((defs) => {
    // The blur spreads the shape, and the steep slope turns the soft edge into a sharp one. The new edge is where the
    // alpha was 10 %, which is 1.28 standard deviations outside of the shape.
    const filter = defs.filter(`
      <feGaussianBlur in="SourceAlpha" stdDeviation="${(width / 1.28).toFixed(2)}"/>
      <feComponentTransfer><feFuncA type="linear" slope="19" intercept="-1.4"/></feComponentTransfer>
      <feComposite in2="SourceAlpha" operator="over" result="grown"/>
      <feFlood flood-color="${color}"/>
      <feComposite in2="grown" operator="in" result="line"/>
      <feMerge><feMergeNode in="line"/><feMergeNode in="SourceGraphic"/></feMerge>`);
    return `<g filter="${filter}">${markup}</g>`;
  });
}

/** Replaces all IDs by numbered ones, so that equal drawings have equal markup, which the build's cache requires. */
function renumberIds(markup: string): string {
  const ids = new Map<string, string>();
  return markup.replace(/(id="|url\(#|href="#)([\w-]+)/g, (_all, prefix: string, id: string) => {
    if (!ids.has(id)) ids.set(id, `a${ids.size}`);
    return prefix + ids.get(id);
  });
}

/**
 * Embeds markup as a separate image. The cost of soft edges grows with their canvas, so that many characters on a large
 * image would take many seconds without this. `scale` is the scale at which the image is placed.
 */
export function embedAsImage(
  markup: string,
  [x, y, width, height]: [number, number, number, number],
  scale = 1,
): string {
  const { svg } = svgImage(width, height, markup, { topLeft: [x, y] });
  const sizedSvg = svg.replace('<svg', `<svg width="${width}" height="${height}"`);
  const data = Buffer.from(sizedSvg).toString('base64');
  return `<image x="${x}" y="${y}" width="${width}" height="${height}" data-scale="${scale}" href="data:image/svg+xml;base64,${data}"/>`;
}

type SvgImageOptions = Pick<SvgImage, 'nineSlice' | 'tile' | 'pixelRatio' | 'file'> & {
  /** Top left corner of the visible part, by default the origin. */
  topLeft?: [number, number];
};

/** Turns a drawing into an image of the given size. */
export function svgImage(
  width: number,
  height: number,
  markup: string,
  options: SvgImageOptions = {},
): SvgImage {
  const { topLeft = [0, 0], ...imageOptions } = options;
  const body = renumberIds(markup);
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="${topLeft[0]} ${topLeft[1]} ${width} ${height}">${body}</svg>`;
  return { kind: 'svgImage', size: [width, height], svg, ...imageOptions };
}

/** Returns a generator of random numbers from 0 to 1, which are the same in every build. */
export function createSeededRandom(seed: number): () => number {
  // Linear congruential generator with a modulus of 2 ** 32.
  let state = seed;
  return () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 4294967296;
  };
}
