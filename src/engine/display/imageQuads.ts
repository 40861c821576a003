// Computes the quads of an image: nine slices, tiles, and the filled part of progress bars and radial cooldowns.

import type { Texture } from 'pixi.js';
import { WHITE } from '../render/quadColor';
import type { Quads } from '../render/quadView';

export interface ImageAsset {
  texture: Texture;
  /** Untrimmed logical size. */
  width: number;
  height: number;
  /** Insets in logical pixels: left, right, top, bottom. */
  nineSlice?: [number, number, number, number];
  tile?: boolean;
}

export interface FillPart {
  method: 'horizontal' | 'vertical' | 'radial';
  /** Filled fraction, 0 to 1. */
  amount: number;
  from?: 'start' | 'end';
  clockwise?: boolean;
}

/** A section of an image along one axis, in logical pixels and as a fraction of the texture. */
interface SliceSpan {
  start: number;
  end: number;
  textureStart: number;
  textureEnd: number;
}

const FULL_TURN = Math.PI * 2;
/** Spans that are shorter, because of rounding errors, aren't drawn. */
const MIN_SPAN_LENGTH = 1e-6;

/** Splits an axis of an image: into the three parts of a nine-slice, into tiles, or not at all. */
function computeSpans(
  length: number,
  textureLength: number,
  insets: [number, number] | undefined,
  tile = false,
): SliceSpan[] {
  if (length <= 0) return [];
  if (insets) return computeNineSliceSpans(length, textureLength, insets);
  if (!tile) return [{ start: 0, end: length, textureStart: 0, textureEnd: 1 }];
  const tiles: SliceSpan[] = [];
  for (let start = 0; start < length; start += textureLength) {
    const end = Math.min(length, start + textureLength);
    tiles.push({ start, end, textureStart: 0, textureEnd: (end - start) / textureLength });
  }
  return tiles;
}

/** Returns the corner at the start, the stretched centre, and the corner at the end. */
function computeNineSliceSpans(
  length: number,
  textureLength: number,
  [startInset, endInset]: [number, number],
): SliceSpan[] {
  // Shrinks the corners if both together are larger than the image.
  const cornerScale = Math.min(1, length / (startInset + endInset || 1));
  const centerStart = startInset * cornerScale;
  const centerEnd = length - endInset * cornerScale;
  const textureCenterStart = startInset / textureLength;
  const textureCenterEnd = 1 - endInset / textureLength;
  const spans: SliceSpan[] = [
    { start: 0, end: centerStart, textureStart: 0, textureEnd: textureCenterStart },
    { start: centerStart, end: centerEnd, textureStart: textureCenterStart, textureEnd: textureCenterEnd },
    { start: centerEnd, end: length, textureStart: textureCenterEnd, textureEnd: 1 },
  ];
  return spans.filter(({ start, end }) => end - start > MIN_SPAN_LENGTH);
}

/** Clips spans to the range from `low` to `high`. */
function clipSpans(spans: SliceSpan[], low: number, high: number): SliceSpan[] {
  const clippedSpans: SliceSpan[] = [];
  for (const span of spans) {
    const start = Math.max(span.start, low);
    const end = Math.min(span.end, high);
    if (end - start <= MIN_SPAN_LENGTH) continue;
    const toTexture = (position: number): number => {
      const fraction = (position - span.start) / (span.end - span.start);
      return span.textureStart + fraction * (span.textureEnd - span.textureStart);
    };
    clippedSpans.push({ start, end, textureStart: toTexture(start), textureEnd: toTexture(end) });
  }
  return clippedSpans;
}

/** Returns the filled part of a progress bar along its axis: its start and end in logical pixels. */
function getFilledRange(
  length: number,
  fill: FillPart,
  amount: number,
  isMirrored: boolean,
): [number, number] {
  // Mirrored images fill from the same side as others.
  const fillsFromEnd = (fill.from === 'end') !== isMirrored;
  const start = fillsFromEnd ? length * (1 - amount) : 0;
  return [start, start + length * amount];
}

interface QuadVertices {
  positions: number[];
  uvs: number[];
}
/** Takes the position in logical pixels, and texture coordinates from 0 to 1 within the trimmed texture. */
type AddVertex = (x: number, y: number, u: number, v: number) => void;

interface Point {
  x: number;
  y: number;
}
interface Area extends Point {
  width: number;
  height: number;
}

/** Returns the part of an image that its texture covers. Trimmed textures lack transparent edges. */
function getTextureArea({ orig, trim }: Texture, width: number, height: number): Area {
  if (!trim) return { x: 0, y: 0, width, height };
  return {
    x: (trim.x / orig.width) * width,
    y: (trim.y / orig.height) * height,
    width: (trim.width / orig.width) * width,
    height: (trim.height / orig.height) * height,
  };
}

/** Returns how far a ray gets on one axis until it leaves the range from `low` to `high`. */
function getRayLength(start: number, direction: number, low: number, high: number): number {
  if (direction === 0) return Infinity;
  return ((direction > 0 ? high : low) - start) / direction;
}

/**
 * Adds the part of an image between `startAngle` and `startAngle + sweep`. Angles are in radians, and run clockwise from
 * the top. A negative sweep runs anticlockwise. The centre must be within the area.
 */
function addSector(
  addVertex: AddVertex,
  { x: left, y: top, width, height }: Area,
  center: Point,
  { startAngle, sweep }: { startAngle: number; sweep: number },
): void {
  const [right, bottom] = [left + width, top + height];
  const getBorderPoint = (angle: number): Point => {
    const [dx, dy] = [Math.sin(angle), -Math.cos(angle)];
    const distance = Math.min(
      getRayLength(center.x, dx, left, right),
      getRayLength(center.y, dy, top, bottom),
    );
    return { x: center.x + dx * distance, y: center.y + dy * distance };
  };
  /** Returns the angle between the start and a point, in the direction of the sweep. */
  const getTurn = ({ x, y }: Point): number => {
    const angle = Math.atan2(x - center.x, center.y - y);
    return ((angle - startAngle) * Math.sign(sweep) + FULL_TURN * 2) % FULL_TURN;
  };
  const corners: Point[] = [
    { x: left, y: top },
    { x: right, y: top },
    { x: right, y: bottom },
    { x: left, y: bottom },
  ];
  const border = [
    getBorderPoint(startAngle),
    ...corners.filter((corner) => getTurn(corner) < Math.abs(sweep)).sort((a, b) => getTurn(a) - getTurn(b)),
    getBorderPoint(startAngle + sweep),
  ];
  for (let i = 1; i < border.length; i++) {
    // A triangle, drawn as a quad with two equal corners.
    for (const { x, y } of [center, border[i - 1], border[i], border[i]])
      addVertex(x, y, (x - left) / width, (y - top) / height);
  }
}

/** Returns the vertices of an image with the given size. `flip` mirrors it, and `fill` shows only a part of it. */
export function buildImageQuads(
  image: ImageAsset,
  width: number,
  height: number,
  [flipX, flipY]: [boolean, boolean],
  fill: FillPart | null,
): QuadVertices {
  const { texture, nineSlice, tile } = image;
  const { x0: u0, y0: v0, x2: u1, y2: v1 } = texture.uvs;
  const vertices: QuadVertices = { positions: [], uvs: [] };
  const addVertex: AddVertex = (x, y, u, v) => {
    vertices.positions.push(flipX ? width - x : x, flipY ? height - y : y);
    vertices.uvs.push(u0 + (u1 - u0) * u, v0 + (v1 - v0) * v);
  };
  const area = getTextureArea(texture, width, height);
  const amount = Math.max(0, Math.min(1, fill?.amount ?? 1));
  const partialFill = amount < 1 ? fill : null;

  if (partialFill?.method === 'radial') {
    // Mirrored here, too, because `addVertex` mirrors the result, but all images fill in the same direction.
    const startAngle = flipY ? Math.PI : 0;
    const isClockwise = (partialFill.clockwise !== false) === (flipX === flipY);
    const sweep = amount * FULL_TURN * (isClockwise ? 1 : -1);
    addSector(addVertex, area, { x: width / 2, y: height / 2 }, { startAngle, sweep });
    return vertices;
  }

  const { x, y } = area;
  let columns = computeSpans(area.width, image.width, nineSlice && [nineSlice[0], nineSlice[1]], tile);
  let rows = computeSpans(area.height, image.height, nineSlice && [nineSlice[2], nineSlice[3]], tile);
  if (partialFill?.method === 'horizontal') {
    const [start, end] = getFilledRange(width, partialFill, amount, flipX);
    columns = clipSpans(columns, start - x, end - x);
  } else if (partialFill) {
    const [start, end] = getFilledRange(height, partialFill, amount, flipY);
    rows = clipSpans(rows, start - y, end - y);
  }
  for (const row of rows) {
    for (const column of columns) {
      addVertex(x + column.start, y + row.start, column.textureStart, row.textureStart);
      addVertex(x + column.end, y + row.start, column.textureEnd, row.textureStart);
      addVertex(x + column.end, y + row.end, column.textureEnd, row.textureEnd);
      addVertex(x + column.start, y + row.end, column.textureStart, row.textureEnd);
    }
  }
  return vertices;
}

/** Returns a quad with the whole texture, or no quads if it is missing or empty. */
export function createFullQuad(texture: Texture | null | undefined): Quads[] {
  const { width, height } = texture?.orig ?? { width: 0, height: 0 };
  if (!texture || width === 0 || height === 0) return [];
  const corners = buildImageQuads({ texture, width, height }, width, height, [false, false], /* fill */ null);
  return [{ texture, ...WHITE, ...corners }];
}
