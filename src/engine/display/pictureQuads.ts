// Cuts a picture into the pieces that are drawn: corners and edges of a stretched frame, tiles, the filled part of a
// bar or of a clock.

import type { Texture } from 'pixi.js';
import { WHITE } from './quadColor';
import type { Quads } from './quadView';

export interface ImageAsset {
  texture: Texture;
  /** Untrimmed logical size. */
  width: number;
  height: number;
  /** Insets in logical pixels: left, right, top, bottom. */
  nine?: [number, number, number, number];
  tile?: boolean;
}

export interface FillPart {
  method: 'horizontal' | 'vertical' | 'radial';
  /** 0 to 1. */
  amount: number;
  from?: 'start' | 'end';
  clockwise?: boolean;
}

/** Pieces of a length: where each begins and ends on the screen, and in the picture as shares. */
type SliceSpan = [from: number, to: number, first: number, last: number];

function sliceSpans(
  length: number,
  full: number,
  insets: [number, number] | undefined,
  tile = false,
): SliceSpan[] {
  if (length <= 0) return [];
  if (insets) {
    const [before, after] = insets;
    // A frame that is smaller than its corners squeezes them.
    const squeeze = Math.min(1, length / (before + after || 1));
    const a = before * squeeze;
    const b = length - after * squeeze;
    const all: SliceSpan[] = [
      [0, a, 0, before / full],
      [a, b, before / full, 1 - after / full],
      [b, length, 1 - after / full, 1],
    ];
    return all.filter(([from, to]) => to - from > 1e-6);
  }
  if (!tile) return [[0, length, 0, 1]];
  const tiles: SliceSpan[] = [];
  for (let from = 0; from < length; from += full) {
    const to = Math.min(length, from + full);
    tiles.push([from, to, 0, (to - from) / full]);
  }
  return tiles;
}

/** Keeps what lies between two points. */
function clipSpans(list: SliceSpan[], low: number, high: number): SliceSpan[] {
  return list.flatMap(([from, to, first, last]): SliceSpan[] => {
    const a = Math.max(from, low);
    const b = Math.min(to, high);
    if (b - a <= 1e-6) return [];
    const at = (point: number): number => first + ((point - from) / (to - from)) * (last - first);
    return [[a, b, at(a), at(b)]];
  });
}

export interface QuadVertices {
  positions: number[];
  uvs: number[];
}

export function buildImageQuads(
  picture: ImageAsset,
  width: number,
  height: number,
  [flipX, flipY]: [boolean, boolean],
  fill: FillPart | null,
): QuadVertices {
  const { texture, nine, tile } = picture;
  const { x0: u0, y0: v0, x2: u1, y2: v1 } = texture.uvs;
  const { orig, trim } = texture;
  const out: QuadVertices = { positions: [], uvs: [] };
  // A trimmed picture is drawn on its part of the whole.
  const area = trim && {
    x: (trim.x / orig.width) * width,
    y: (trim.y / orig.height) * height,
    width: (trim.width / orig.width) * width,
    height: (trim.height / orig.height) * height,
  };
  const { x, y, width: w, height: h } = area || { x: 0, y: 0, width, height };
  const amount = Math.max(0, Math.min(1, fill?.amount ?? 1));
  /** `px`, `py` in the picture's place, `u`, `v` as shares of the picture. */
  const corner = (px: number, py: number, u: number, v: number): void => {
    out.positions.push(flipX ? width - px : px, flipY ? height - py : py);
    out.uvs.push(u0 + (u1 - u0) * u, v0 + (v1 - v0) * v);
  };

  if (fill?.method === 'radial' && amount < 1) {
    const turn = fill.clockwise === false ? -1 : 1;
    const [cx, cy] = [width / 2, height / 2];
    const middle = (): void => corner(cx, cy, (cx - x) / w, (cy - y) / h);
    /** On the edge, seen from the middle; angles begin at the top. */
    const edge = (angle: number): void => {
      const dx = Math.sin(angle) * turn;
      const dy = -Math.cos(angle);
      const across = dx > 0 ? (x + w - cx) / dx : dx < 0 ? (x - cx) / dx : Infinity;
      const down = dy > 0 ? (y + h - cy) / dy : dy < 0 ? (y - cy) / dy : Infinity;
      const reach = Math.min(across, down);
      corner(cx + dx * reach, cy + dy * reach, (cx + dx * reach - x) / w, (cy + dy * reach - y) / h);
    };
    const end = amount * Math.PI * 2;
    const bends = [x, x + w].flatMap((px) =>
      [y, y + h].map((py) => (Math.atan2((px - cx) * turn, cy - py) + Math.PI * 2) % (Math.PI * 2)),
    );
    const angles = [0, ...bends.filter((angle) => angle < end).sort((p, q) => p - q), end];
    for (let i = 1; i < angles.length; i++) {
      middle();
      edge(angles[i - 1]);
      edge(angles[i]);
      edge(angles[i]);
    }
    return out;
  }

  let columns = sliceSpans(w, picture.width, nine && [nine[0], nine[1]], tile);
  let rows = sliceSpans(h, picture.height, nine && [nine[2], nine[3]], tile);
  if (fill && amount < 1) {
    const along = fill.method === 'horizontal';
    const length = along ? width : height;
    const start = along ? x : y;
    // It fills from the same side when the picture is mirrored.
    const last = (fill.from === 'end') !== (along ? flipX : flipY);
    const low = last ? length * (1 - amount) : 0;
    if (along) columns = clipSpans(columns, low - start, low + length * amount - start);
    else rows = clipSpans(rows, low - start, low + length * amount - start);
  }
  for (const [top, bottom, v, v2] of rows) {
    for (const [left, right, u, u2] of columns) {
      corner(x + left, y + top, u, v);
      corner(x + right, y + top, u2, v);
      corner(x + right, y + bottom, u2, v2);
      corner(x + left, y + bottom, u, v2);
    }
  }
  return out;
}

/** The picture as it is; nothing for one without a size. */
export function fullQuad(texture: Texture | null | undefined): Quads[] {
  const { width, height } = texture?.orig ?? { width: 0, height: 0 };
  if (!texture || width === 0 || height === 0) return [];
  const corners = buildImageQuads({ texture, width, height }, width, height, [false, false], null);
  return [{ texture, ...WHITE, ...corners }];
}
