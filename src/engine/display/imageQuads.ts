// Computes the quads of an image: nine slices, tiles, and the filled part of progress bars and radial cooldowns.

import type { Texture } from 'pixi.js';
import { WHITE } from './quadColor';
import type { Quads } from './quadView';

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

/** A section along one axis: its start and end in logical pixels, then in the texture from 0 to 1. */
type SliceSpan = [from: number, to: number, textureFrom: number, textureTo: number];

/** Splits an axis of an image: into the three parts of a nine-slice, into tiles, or not at all. */
function computeSpans(
  length: number,
  textureLength: number,
  insets: [number, number] | undefined,
  tile = false,
): SliceSpan[] {
  if (length <= 0) return [];
  if (insets) {
    const [startInset, endInset] = insets;
    // Shrinks the corners if both together are larger than the image.
    const cornerScale = Math.min(1, length / (startInset + endInset || 1));
    const innerStart = startInset * cornerScale;
    const innerEnd = length - endInset * cornerScale;
    const spans: SliceSpan[] = [
      [0, innerStart, 0, startInset / textureLength],
      [innerStart, innerEnd, startInset / textureLength, 1 - endInset / textureLength],
      [innerEnd, length, 1 - endInset / textureLength, 1],
    ];
    return spans.filter(([from, to]) => to - from > 1e-6);
  }
  if (!tile) return [[0, length, 0, 1]];
  const tiles: SliceSpan[] = [];
  for (let from = 0; from < length; from += textureLength) {
    const to = Math.min(length, from + textureLength);
    tiles.push([from, to, 0, (to - from) / textureLength]);
  }
  return tiles;
}

/** Clips spans to the range from `low` to `high`. */
function clipSpans(list: SliceSpan[], low: number, high: number): SliceSpan[] {
  return list.flatMap(([from, to, textureFrom, textureTo]): SliceSpan[] => {
    const start = Math.max(from, low);
    const end = Math.min(to, high);
    if (end - start <= 1e-6) return [];
    const toTexture = (point: number): number =>
      textureFrom + ((point - from) / (to - from)) * (textureTo - textureFrom);
    return [[start, end, toTexture(start), toTexture(end)]];
  });
}

interface QuadVertices {
  positions: number[];
  uvs: number[];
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
  const { orig, trim } = texture;
  const vertices: QuadVertices = { positions: [], uvs: [] };
  // A trimmed texture covers only a part of the image.
  const area = trim && {
    x: (trim.x / orig.width) * width,
    y: (trim.y / orig.height) * height,
    width: (trim.width / orig.width) * width,
    height: (trim.height / orig.height) * height,
  };
  const { x, y, width: w, height: h } = area || { x: 0, y: 0, width, height };
  const amount = Math.max(0, Math.min(1, fill?.amount ?? 1));
  /** Takes the position in logical pixels, and texture coordinates from 0 to 1 within the trimmed texture. */
  const addVertex = (px: number, py: number, u: number, v: number): void => {
    vertices.positions.push(flipX ? width - px : px, flipY ? height - py : py);
    vertices.uvs.push(u0 + (u1 - u0) * u, v0 + (v1 - v0) * v);
  };

  if (fill?.method === 'radial' && amount < 1) {
    // `addVertex` mirrors the result, so that mirrored images fill in the same direction as others.
    const directionX = (fill.clockwise === false ? -1 : 1) * (flipX ? -1 : 1);
    const directionY = flipY ? -1 : 1;
    const [cx, cy] = [width / 2, height / 2];
    const addCenter = (): void => addVertex(cx, cy, (cx - x) / w, (cy - y) / h);
    /** Adds the border point in the direction of `angle`, in radians from the top. */
    const addEdge = (angle: number): void => {
      const dx = Math.sin(angle) * directionX;
      const dy = -Math.cos(angle) * directionY;
      const distanceX = dx > 0 ? (x + w - cx) / dx : dx < 0 ? (x - cx) / dx : Infinity;
      const distanceY = dy > 0 ? (y + h - cy) / dy : dy < 0 ? (y - cy) / dy : Infinity;
      const distance = Math.min(distanceX, distanceY);
      addVertex(
        cx + dx * distance,
        cy + dy * distance,
        (cx + dx * distance - x) / w,
        (cy + dy * distance - y) / h,
      );
    };
    // The outline consists of the start, the corners of the image within the filled angle, and the end.
    const endAngle = amount * Math.PI * 2;
    const cornerAngles = [x, x + w].flatMap((px) =>
      [y, y + h].map(
        (py) => (Math.atan2((px - cx) * directionX, (cy - py) * directionY) + Math.PI * 2) % (Math.PI * 2),
      ),
    );
    const angles = [0, ...cornerAngles.filter((angle) => angle < endAngle).sort((p, q) => p - q), endAngle];
    for (let i = 1; i < angles.length; i++) {
      // A triangle, drawn as a quad with two equal corners.
      addCenter();
      addEdge(angles[i - 1]);
      addEdge(angles[i]);
      addEdge(angles[i]);
    }
    return vertices;
  }

  let columns = computeSpans(w, image.width, nineSlice && [nineSlice[0], nineSlice[1]], tile);
  let rows = computeSpans(h, image.height, nineSlice && [nineSlice[2], nineSlice[3]], tile);
  if (fill && amount < 1) {
    const isHorizontal = fill.method === 'horizontal';
    const length = isHorizontal ? width : height;
    const offset = isHorizontal ? x : y;
    // Mirrored images fill from the same side as others.
    const fillsFromEnd = (fill.from === 'end') !== (isHorizontal ? flipX : flipY);
    const fillStart = fillsFromEnd ? length * (1 - amount) : 0;
    if (isHorizontal) columns = clipSpans(columns, fillStart - offset, fillStart + length * amount - offset);
    else rows = clipSpans(rows, fillStart - offset, fillStart + length * amount - offset);
  }
  for (const [top, bottom, v, v2] of rows) {
    for (const [left, right, u, u2] of columns) {
      addVertex(x + left, y + top, u, v);
      addVertex(x + right, y + top, u2, v);
      addVertex(x + right, y + bottom, u2, v2);
      addVertex(x + left, y + bottom, u, v2);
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
