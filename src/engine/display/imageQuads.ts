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

interface Area {
  x: number;
  y: number;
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
 * Adds the sector of an image from the top to `endAngle`, in radians. Directions of -1 mirror the angles: `directionX`
 * turns them anticlockwise, and `directionY` starts at the bottom.
 */
function addSector(
  addVertex: AddVertex,
  { x: left, y: top, width, height }: Area,
  [centerX, centerY]: [number, number],
  [directionX, directionY]: [number, number],
  endAngle: number,
): void {
  const [right, bottom] = [left + width, top + height];
  const addPoint = (x: number, y: number): void => addVertex(x, y, (x - left) / width, (y - top) / height);
  /** Adds the point of the border in the direction of `angle`. */
  const addEdge = (angle: number): void => {
    const dx = Math.sin(angle) * directionX;
    const dy = -Math.cos(angle) * directionY;
    const distance = Math.min(getRayLength(centerX, dx, left, right), getRayLength(centerY, dy, top, bottom));
    addPoint(centerX + dx * distance, centerY + dy * distance);
  };
  const getAngle = (x: number, y: number): number => {
    const angle = Math.atan2((x - centerX) * directionX, (centerY - y) * directionY);
    return (angle + Math.PI * 2) % (Math.PI * 2);
  };
  // The outline consists of the start, the corners of the image within the filled angle, and the end.
  const cornerAngles = [
    getAngle(left, top),
    getAngle(left, bottom),
    getAngle(right, top),
    getAngle(right, bottom),
  ];
  const filledCorners = cornerAngles.filter((angle) => angle < endAngle).sort((a, b) => a - b);
  const angles = [0, ...filledCorners, endAngle];
  for (let i = 1; i < angles.length; i++) {
    // A triangle, drawn as a quad with two equal corners.
    addPoint(centerX, centerY);
    addEdge(angles[i - 1]);
    addEdge(angles[i]);
    addEdge(angles[i]);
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
    // `addVertex` mirrors the result, so that mirrored images fill in the same direction as others.
    const directionX = (partialFill.clockwise === false ? -1 : 1) * (flipX ? -1 : 1);
    const directionY = flipY ? -1 : 1;
    addSector(addVertex, area, [width / 2, height / 2], [directionX, directionY], amount * Math.PI * 2);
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
