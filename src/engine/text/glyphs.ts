// Glyph cache, shared by all texts. Glyphs are drawn in white, and tinted with the colour of the text. Outlines are
// separate glyphs below them.

import { CanvasSource, Texture } from 'pixi.js';
import { scheduleRedraw } from '../render/redraw';

export interface Glyph {
  texture: Texture;
  /** Offset from the start of the glyph on the baseline, in screen pixels. */
  left: number;
  top: number;
  width: number;
  height: number;
  /** Texture coordinates. */
  uvs: [left: number, top: number, right: number, bottom: number];
}

export interface GlyphStyle {
  /** CSS font, with its size in screen pixels. */
  font: string;
  /** Line width of an outline glyph. 0: the glyph itself. */
  outlineWidth: number;
  /** Colours from top to bottom, instead of white. */
  gradient?: [string, string];
  /** Top and bottom of the gradient, relative to the baseline. */
  gradientSpan?: [number, number];
}

/** Width of all atlas pages, and height of all but the first, in pixels. */
const PAGE_SIZE = 1024;
/** The first page is smaller, because it is uploaded while the title screen is loading. */
const FIRST_PAGE_HEIGHT = 512;
const GLYPH_GAP = 1;
/** Side of a white square at the top left of each page, for `getWhiteGlyph`. */
const WHITE_SQUARE_SIZE = 4;
/** Larger glyphs are clipped. Leaves space for the white pixels at the top of a page. */
const MAX_GLYPH_HEIGHT = PAGE_SIZE - 16;
/** A page takes 4 MB of RAM and 4 MB of GPU memory. */
const MAX_PAGES = 10;
/** Width of the outline below the glyph's edge. Avoids gaps, but hardly shows through transparent text. */
const OUTLINE_OVERLAP = 1.5;

/** A row of glyphs with similar heights. */
interface Row {
  y: number;
  height: number;
  /** Start of the free space. */
  x: number;
}

/** A texture that contains many glyphs, arranged in rows. */
class AtlasPage {
  readonly context: CanvasRenderingContext2D;
  readonly texture: Texture;
  dirty = false;
  /** Small glyphs fit next to the white square. */
  private readonly _rows: Row[] = [{ y: GLYPH_GAP, height: WHITE_SQUARE_SIZE, x: 2 * WHITE_SQUARE_SIZE }];
  /** Top of the next row. */
  private _bottom = 2 * WHITE_SQUARE_SIZE;

  constructor(readonly height: number) {
    const canvas = document.createElement('canvas');
    canvas.width = PAGE_SIZE;
    canvas.height = height;
    // Keeps the canvas in RAM, because it is uploaded to the GPU repeatedly.
    this.context = canvas.getContext('2d', { willReadFrequently: true })!;
    this.context.lineJoin = 'round';
    this.context.fillStyle = '#fff';
    this.context.fillRect(0, 0, WHITE_SQUARE_SIZE, WHITE_SQUARE_SIZE);
    this.texture = new Texture({ source: new CanvasSource({ resource: canvas }) });
  }

  /** Reserves space for a glyph. Returns null if the page is full. */
  allocate(width: number, height: number): { x: number; y: number } | null {
    // Small glyphs would waste the space of a much higher row.
    let row = this._rows.find(
      (candidate) =>
        candidate.height >= height &&
        candidate.height <= height * 1.3 + 4 &&
        candidate.x + width + GLYPH_GAP <= PAGE_SIZE,
    );
    if (!row) {
      if (this._bottom + height + GLYPH_GAP > this.height) return null;
      row = { y: this._bottom, height, x: GLYPH_GAP };
      this._rows.push(row);
      this._bottom += height + GLYPH_GAP;
    }
    const position = { x: row.x, y: row.y };
    row.x += width + GLYPH_GAP;
    return position;
  }
}

let atlasPages: AtlasPage[] = [];
const glyphSets = new Map<string, GlyphSet>();
/** All glyphs are evicted when there are more pages. */
let pageLimit = MAX_PAGES;
let isUploadScheduled = false;
/** Redraws all texts on the stage, because fonts have loaded, or glyphs were evicted. */
export let redrawTexts = (): void => {};

export function setTextRedraw(redraw: () => void): void {
  redrawTexts = redraw;
}

/** Glyphs with the same style. */
class GlyphSet {
  private readonly _glyphs = new Map<string, Glyph | null>();

  constructor(private readonly _style: GlyphStyle) {}

  /** Returns null for whitespace. */
  getGlyph(char: string): Glyph | null {
    let glyph = this._glyphs.get(char);
    if (glyph === undefined) {
      glyph = char.trim() === '' ? null : rasterizeGlyph(char, this._style);
      this._glyphs.set(char, glyph);
    }
    return glyph;
  }
}

/** Returns the cached glyphs of a style. */
export function getGlyphSet(style: GlyphStyle): GlyphSet {
  const key = `${style.font}|${style.outlineWidth}|${style.gradient ?? ''}`;
  let glyphSet = glyphSets.get(key);
  if (!glyphSet) {
    glyphSet = new GlyphSet(style);
    glyphSets.set(key, glyphSet);
  }
  return glyphSet;
}

/** Returns a white pixel, for drawing lines. */
export function getWhiteGlyph(): Glyph {
  const page = atlasPages[0] ?? addPage();
  const center = WHITE_SQUARE_SIZE / 2;
  const [x, y] = [center / PAGE_SIZE, center / page.height];
  return { texture: page.texture, left: 0, top: 0, width: 0, height: 0, uvs: [x, y, x, y] };
}

function addPage(): AtlasPage {
  const page = new AtlasPage(atlasPages.length === 0 ? FIRST_PAGE_HEIGHT : PAGE_SIZE);
  atlasPages.push(page);
  return page;
}

/** Draws a glyph into an atlas page with enough space, and returns its position there. */
function rasterizeGlyph(char: string, style: GlyphStyle): Glyph {
  const { font, outlineWidth } = style;
  let page = atlasPages.at(-1) ?? addPage();
  page.context.font = font;
  const metrics = page.context.measureText(char);
  const margin = outlineWidth / 2 + 1;
  const left = -Math.ceil(metrics.actualBoundingBoxLeft + margin);
  const top = -Math.ceil(metrics.actualBoundingBoxAscent + margin);
  const width = Math.min(
    PAGE_SIZE - 2 * GLYPH_GAP,
    Math.ceil(metrics.actualBoundingBoxRight + margin) - left,
  );
  const height = Math.min(MAX_GLYPH_HEIGHT, Math.ceil(metrics.actualBoundingBoxDescent + margin) - top);
  let position = page.allocate(width, height);
  if (!position) {
    page = addPage();
    page.context.font = font;
    position = page.allocate(width, height)!;
  }
  const { x, y } = position;
  const { context } = page;
  context.save();
  context.beginPath();
  context.rect(x, y, width, height);
  context.clip();
  context.translate(x - left, y - top);
  if (outlineWidth > 0) paintOutline(context, char, outlineWidth);
  else paintGlyph(context, char, style);
  context.restore();
  page.dirty = true;
  scheduleUpload();
  const uvs: Glyph['uvs'] = [
    x / PAGE_SIZE,
    y / page.height,
    (x + width) / PAGE_SIZE,
    (y + height) / page.height,
  ];
  return { texture: page.texture, left, top, width, height, uvs };
}

/** Paints a thick outline, cuts out the character, and adds a thin line that overlaps the character's edge. */
function paintOutline(context: CanvasRenderingContext2D, char: string, outlineWidth: number): void {
  context.strokeStyle = '#fff';
  context.lineWidth = outlineWidth;
  context.strokeText(char, 0, 0);
  context.globalCompositeOperation = 'destination-out';
  context.fillText(char, 0, 0);
  context.globalCompositeOperation = 'source-over';
  context.lineWidth = Math.min(outlineWidth, OUTLINE_OVERLAP * 2);
  context.strokeText(char, 0, 0);
}

function paintGlyph(
  context: CanvasRenderingContext2D,
  char: string,
  { gradient, gradientSpan }: GlyphStyle,
): void {
  if (gradient && gradientSpan) {
    const gradientFill = context.createLinearGradient(0, gradientSpan[0], 0, gradientSpan[1]);
    gradientFill.addColorStop(0, gradient[0]);
    gradientFill.addColorStop(1, gradient[1]);
    context.fillStyle = gradientFill;
  }
  context.fillText(char, 0, 0);
}

/** Uploads new glyphs to the GPU together, after all texts are painted. */
function scheduleUpload(): void {
  if (isUploadScheduled) return;
  isUploadScheduled = true;
  scheduleRedraw(() => {
    isUploadScheduled = false;
    if (atlasPages.length > pageLimit) {
      evictGlyphs();
      return;
    }
    for (const page of atlasPages) {
      if (!page.dirty) continue;
      page.dirty = false;
      page.texture.source.update();
    }
  });
}

/** Evicts all glyphs. Texts on the stage draw theirs again. */
export function evictGlyphs(): void {
  const oldPages = atlasPages;
  atlasPages = [];
  glyphSets.clear();
  redrawTexts();
  scheduleRedraw(() => {
    // Leaves room for new texts, which would evict all glyphs immediately otherwise.
    pageLimit = Math.max(MAX_PAGES, atlasPages.length * 2);
    for (const page of oldPages) page.texture.destroy(true);
  });
}
