// Draws laid-out text on a canvas: the outline of all letters first, then the letters.

import { cssFont } from './fonts';
import type { Line, Piece } from './layout';

export interface PaintStyle {
  font?: string;
  weight: number;
  color: string;
  gradient?: [string, string];
  outline?: { width: number; color: string };
  drop: number;
  letterSpacing: number;
  underline: boolean;
}

/** Baseline below the top of a line, as a share of the font size: Chinese letters then stand in the middle. */
const BASELINE = 0.87;

export interface PaintLine {
  line: Line;
  x: number;
  y: number;
}

export function paintText(g: CanvasRenderingContext2D, lines: PaintLine[], style: PaintStyle): void {
  g.textBaseline = 'alphabetic';
  g.lineJoin = 'round';
  const each = (draw: (piece: Piece, x: number, y: number, top: number) => void): void => {
    for (const { line, x, y } of lines) {
      const baseline = y + line.size * BASELINE;
      for (const piece of line.pieces) {
        if (piece.image) continue;
        g.font = cssFont(style.font, piece.size, piece.style.weight ?? style.weight);
        draw(piece, x + piece.x, baseline, baseline - piece.size * BASELINE);
      }
    }
  };
  const letters = (piece: Piece, x: number, y: number, method: 'fillText' | 'strokeText'): void => {
    if (style.letterSpacing === 0) {
      g[method](piece.text, x, y);
      return;
    }
    for (const char of piece.text) {
      g[method](char, x, y);
      x += g.measureText(char).width + style.letterSpacing;
    }
  };

  const { outline } = style;
  if (outline) {
    g.strokeStyle = outline.color;
    g.lineWidth = outline.width;
    if (style.drop) each((piece, x, y) => letters(piece, x, y + style.drop, 'strokeText'));
    each((piece, x, y) => letters(piece, x, y, 'strokeText'));
  }
  each((piece, x, y, top) => {
    g.fillStyle = piece.style.color ?? fillOf(g, style, top, piece.size);
    letters(piece, x, y, 'fillText');
    if (style.underline || piece.style.underline) {
      g.fillRect(x, y + piece.size * 0.12, piece.width, Math.max(1, piece.size / 16));
    }
  });
}

function fillOf(
  g: CanvasRenderingContext2D,
  style: PaintStyle,
  top: number,
  size: number,
): string | CanvasGradient {
  if (!style.gradient) return style.color;
  const fill = g.createLinearGradient(0, top + size * 0.1, 0, top + size * 0.95);
  fill.addColorStop(0, style.gradient[0]);
  fill.addColorStop(1, style.gradient[1]);
  return fill;
}
