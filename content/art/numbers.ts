// Damage numbers and words, as named parts of a single image.

import type { Picture } from '#screen/elements';
import { burst } from './effects';
import { lettering, letterPath } from './lettering';
import { draw, picture, place } from './svg';

interface NumberStyle {
  size: number;
  fill: [string, string];
  rim: string;
}

const NUMBER_STYLES = {
  normal: { size: 25, fill: ['#ffffff', '#ffe9b0'], rim: '#2b1a3c' },
  hurt: { size: 22, fill: ['#ffd9d0', '#ff5a4a'], rim: '#5b0f22' },
  critical: { size: 34, fill: ['#fff2a0', '#ff8a1f'], rim: '#7a1626' },
  hurtBadly: { size: 30, fill: ['#ffd0e0', '#ff2f5a'], rim: '#5b0f22' },
  heal: { size: 26, fill: ['#ffffff', '#a8ff84'], rim: '#0b4a1c' },
  miss: { size: 22, fill: ['#ffffff', '#c3d0f2'], rim: '#2b1a3c' },
  ownMiss: { size: 22, fill: ['#ffffff', '#8fe0ff'], rim: '#123a86' },
  block: { size: 22, fill: ['#fff6c8', '#ffc94a'], rim: '#5a3422' },
} satisfies Record<string, NumberStyle>;

const outlineWidthOf = ({ size }: NumberStyle): number => size * 0.21;

/** Characters are centred, so the farthest point is half of the width. */
const widthOf = (char: string, size: number): number => {
  const numbers = letterPath(char, size)
    .match(/-?\d+(\.\d+)?/g)!
    .map(Number);
  return 2 * Math.max(...numbers.filter((_, i) => i % 2 === 0));
};

interface Glyph {
  name: string;
  width: number;
  height: number;
  /** Centred on (0, 0). */
  drawing: string;
}

function drawGlyph(name: string, text: string, style: NumberStyle): Glyph {
  const rim = outlineWidthOf(style);
  const drawing = draw((paint) => {
    const [top, bottom] = style.fill;
    return lettering(text, {
      size: style.size,
      fill: paint(top, bottom),
      outlineColor: style.rim,
      outlineWidth: rim,
    });
  });
  const textWidth = text.length > 1 ? text.length * style.size * 1.06 : widthOf(text, style.size * 1.06);
  return {
    name,
    width: Math.ceil(textWidth + rim + 1),
    height: Math.ceil(style.size + rim + 4),
    drawing,
  };
}

const digits = (prefix: string, dotName: string, style: NumberStyle): Glyph[] => [
  ...Array.from({ length: 10 }, (_, value) => drawGlyph(`${prefix}${value}`, String(value), style)),
  drawGlyph(dotName, '.', style),
  drawGlyph(`${prefix}万`, '万', style),
];
/** Flash in front of a critical hit's number. */
const flash = (name: string, core: string, rim: string): Glyph => ({
  name,
  width: 36,
  height: 38,
  drawing: burst(16, core, rim),
});

const GLYPHS: Glyph[] = [
  ...digits('battleatk', 'battleatk', NUMBER_STYLES.normal),
  ...digits('backup', 'backupdot', NUMBER_STYLES.hurt),
  flash('enemycri#', '#ffffff', '#ffd04a'),
  ...digits('enemycri', 'enemycridot', NUMBER_STYLES.critical),
  flash('critical#', '#ffffff', '#ff5a7a'),
  ...digits('critical', 'criticaldot', NUMBER_STYLES.hurtBadly),
  ...digits('battlecure', 'battlecuredot', NUMBER_STYLES.heal),
  drawGlyph('battlemiss0', '闪避', NUMBER_STYLES.miss),
  drawGlyph('battlemiss1', '闪避', NUMBER_STYLES.ownMiss),
  drawGlyph('battledefense0', '格挡', NUMBER_STYLES.miss),
  drawGlyph('battledefense1', '格挡', NUMBER_STYLES.block),
];

const IMAGE_WIDTH = 320;
const GAP = 2;

export function battleNumbers(file: string): Picture {
  const parts: NonNullable<Picture['parts']> = {};
  let [x, y, rowHeight] = [0, 0, 0];
  let markup = '';
  for (const { name, width, height, drawing } of GLYPHS) {
    // Start a new row.
    if (x + width > IMAGE_WIDTH) [x, y, rowHeight] = [0, y + rowHeight + GAP, 0];
    parts[`${name}.png`] = [x, y, width, height];
    markup += place(drawing, { x: x + width / 2, y: y + height / 2 });
    x += width + GAP;
    rowHeight = Math.max(rowHeight, height);
  }
  return { ...picture(IMAGE_WIDTH, y + rowHeight, markup, { file }), parts };
}
