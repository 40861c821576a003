// Letters painted once and used by all texts. White ones take the colour of the text that shows them; the outline is a
// picture of its own below the letter.

import { CanvasSource, Texture } from 'pixi.js';
import { scheduleRedraw } from '../display/redraw';

export interface Glyph {
  texture: Texture;
  /** In pixels of the screen, from the point on the baseline where the letter begins. */
  left: number;
  top: number;
  width: number;
  height: number;
  /** Where it lies in the texture. */
  uvs: [left: number, top: number, right: number, bottom: number];
}

export interface GlyphStyle {
  /** CSS font at its size on the screen. */
  font: string;
  /** Width of the outline's line; 0 for the letter itself. */
  outline: number;
  /** Colours from top to bottom, instead of white. */
  gradient?: [string, string];
  /** Its height above and below the baseline. */
  span?: [number, number];
}

const PAGE_SIZE = 1024;
/** The first page goes to the graphics card while somebody waits for the title, whose letters have room in it. */
const FIRST_PAGE_HEIGHT = 512;
const GAP = 1;
/** A page takes 4 MB here and as much on the graphics card. */
const MAX_PAGES = 10;
/** How far the outline reaches under the letter: no gap shows, and little of it when the letter fades. */
const OUTLINE_OVERLAP = 1.5;

interface Row {
  y: number;
  height: number;
  x: number;
}

class AtlasPage {
  readonly g: CanvasRenderingContext2D;
  readonly texture: Texture;
  dirty = false;
  private readonly _rows: Row[] = [];
  private _bottom = GAP;

  constructor(readonly height: number) {
    const canvas = document.createElement('canvas');
    canvas.width = PAGE_SIZE;
    canvas.height = height;
    // Kept in the memory from which it is sent to the graphics card.
    this.g = canvas.getContext('2d', { willReadFrequently: true })!;
    this.g.lineJoin = 'round';
    this.g.fillStyle = '#fff';
    this.g.fillRect(0, 0, 4, 4);
    this._rows.push({ y: GAP, height: 4, x: 8 });
    this._bottom = 8;
    this.texture = new Texture({ source: new CanvasSource({ resource: canvas }) });
  }

  place(width: number, height: number): { x: number; y: number } | null {
    let row = this._rows.find(
      (each) => each.height >= height && each.height <= height * 1.3 + 4 && each.x + width + GAP <= PAGE_SIZE,
    );
    if (!row) {
      if (this._bottom + height + GAP > this.height) return null;
      row = { y: this._bottom, height, x: GAP };
      this._rows.push(row);
      this._bottom += height + GAP;
    }
    const place = { x: row.x, y: row.y };
    row.x += width + GAP;
    return place;
  }
}

let atlasPages: AtlasPage[] = [];
const glyphSets = new Map<string, GlyphSet>();
let pageLimit = MAX_PAGES;
let isUploadScheduled = false;
const dropListeners = new Set<() => void>();

/** Called when all letters have been dropped and must be asked for again. */
export function onGlyphsDropped(callback: () => void): void {
  dropListeners.add(callback);
}

/** Letters of one look. */
export class GlyphSet {
  private readonly _glyphs = new Map<string, Glyph | null>();

  constructor(private readonly _look: GlyphStyle) {}

  /**
   * Null for what leaves no mark. While a device font draws a letter, `version` tells it from the later one.
   */
  glyph(letter: string, version: number): Glyph | null {
    const key = version > 0 ? `${letter} ${version}` : letter;
    let glyph = this._glyphs.get(key);
    if (glyph === undefined) {
      glyph = letter.trim() === '' ? null : rasterizeGlyph(letter, this._look);
      this._glyphs.set(key, glyph);
    }
    return glyph;
  }
}

export function glyphSetFor(look: GlyphStyle): GlyphSet {
  const key = `${look.font}|${look.outline}|${look.gradient ?? ''}`;
  let face = glyphSets.get(key);
  if (!face) glyphSets.set(key, (face = new GlyphSet(look)));
  return face;
}

/** A white surface, for lines. */
export function whiteGlyph(): Glyph {
  const page = atlasPages[0] ?? newPage();
  const [x, y] = [2 / PAGE_SIZE, 2 / page.height];
  return { texture: page.texture, left: 0, top: 0, width: 0, height: 0, uvs: [x, y, x, y] };
}

function newPage(): AtlasPage {
  const page = new AtlasPage(atlasPages.length === 0 ? FIRST_PAGE_HEIGHT : PAGE_SIZE);
  atlasPages.push(page);
  return page;
}

function rasterizeGlyph(letter: string, { font, outline, gradient, span }: GlyphStyle): Glyph {
  let page = atlasPages.at(-1) ?? newPage();
  page.g.font = font;
  const box = page.g.measureText(letter);
  const margin = outline / 2 + 1;
  const left = -Math.ceil(box.actualBoundingBoxLeft + margin);
  const top = -Math.ceil(box.actualBoundingBoxAscent + margin);
  const width = Math.min(PAGE_SIZE - 2 * GAP, Math.ceil(box.actualBoundingBoxRight + margin) - left);
  const height = Math.min(PAGE_SIZE - 16, Math.ceil(box.actualBoundingBoxDescent + margin) - top);
  let place = page.place(width, height);
  if (!place) {
    page = newPage();
    page.g.font = font;
    place = page.place(width, height)!;
  }
  const { x, y } = place;
  const { g } = page;
  g.save();
  g.beginPath();
  g.rect(x, y, width, height);
  g.clip();
  g.translate(x - left, y - top);
  if (outline > 0) {
    g.strokeStyle = '#fff';
    g.lineWidth = outline;
    g.strokeText(letter, 0, 0);
    g.globalCompositeOperation = 'destination-out';
    g.fillText(letter, 0, 0);
    g.globalCompositeOperation = 'source-over';
    g.lineWidth = Math.min(outline, OUTLINE_OVERLAP * 2);
    g.strokeText(letter, 0, 0);
  } else {
    if (gradient && span) {
      const fill = g.createLinearGradient(0, span[0], 0, span[1]);
      fill.addColorStop(0, gradient[0]);
      fill.addColorStop(1, gradient[1]);
      g.fillStyle = fill;
    }
    g.fillText(letter, 0, 0);
  }
  g.restore();
  page.dirty = true;
  send();
  const [across, down] = [PAGE_SIZE, page.height];
  const uvs: Glyph['uvs'] = [x / across, y / down, (x + width) / across, (y + height) / down];
  return { texture: page.texture, left, top, width, height, uvs };
}

/** New letters go to the graphics card together, when all texts are painted. */
function send(): void {
  if (isUploadScheduled) return;
  isUploadScheduled = true;
  scheduleRedraw(() => {
    isUploadScheduled = false;
    if (atlasPages.length > pageLimit) {
      dropGlyphs();
      return;
    }
    for (const page of atlasPages) {
      if (!page.dirty) continue;
      page.dirty = false;
      page.texture.source.update();
    }
  });
}

/** Starts anew: most letters of texts that were shown long ago are not needed any more. */
export function dropGlyphs(): void {
  const old = atlasPages;
  atlasPages = [];
  glyphSets.clear();
  for (const callback of dropListeners) callback();
  scheduleRedraw(() => {
    // What is on the screen now must fit with room to spare, or every new text would start anew.
    pageLimit = Math.max(MAX_PAGES, atlasPages.length * 2);
    for (const page of old) page.texture.destroy(true);
  });
}
