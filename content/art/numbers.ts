// Damage numbers and words, as named regions of a single image.

import type { SvgImage } from '#screen/elements';
import { burst } from './effects';
import { glyphPath, outlinedText } from './outlinedText';
import { draw, svgImage, transform } from './svg';

interface NumberStyle {
  size: number;
  fill: [string, string];
  outlineColor: string;
}

/** Styles by type of number. Damage to the player's roles is red. */
const NUMBER_STYLES = {
  normal: { size: 25, fill: ['#ffffff', '#ffe9b0'], outlineColor: '#2b1a3c' },
  ownNormal: { size: 22, fill: ['#ffd9d0', '#ff5a4a'], outlineColor: '#5b0f22' },
  critical: { size: 34, fill: ['#fff2a0', '#ff8a1f'], outlineColor: '#7a1626' },
  ownCritical: { size: 30, fill: ['#ffd0e0', '#ff2f5a'], outlineColor: '#5b0f22' },
  heal: { size: 26, fill: ['#ffffff', '#a8ff84'], outlineColor: '#0b4a1c' },
  miss: { size: 22, fill: ['#ffffff', '#c3d0f2'], outlineColor: '#2b1a3c' },
  ownMiss: { size: 22, fill: ['#ffffff', '#8fe0ff'], outlineColor: '#123a86' },
  block: { size: 22, fill: ['#fff6c8', '#ffc94a'], outlineColor: '#5a3422' },
} satisfies Record<string, NumberStyle>;

const outlineWidthOf = ({ size }: NumberStyle): number => size * 0.21;

/** Measures the path of a character. It is centred, so the largest x coordinate is half of the width. */
const widthOf = (char: string, size: number): number => {
  // Coordinates of the path: x and y alternate.
  const coordinates = glyphPath(char, size)
    .match(/-?\d+(\.\d+)?/g)!
    .map(Number);
  return 2 * Math.max(...coordinates.filter((_, i) => i % 2 === 0));
};

interface Glyph {
  name: string;
  width: number;
  height: number;
  /** Centred on (0, 0). */
  drawing: string;
}

function drawGlyph(name: string, text: string, style: NumberStyle): Glyph {
  const outlineWidth = outlineWidthOf(style);
  const drawing = draw((defs) => {
    const [top, bottom] = style.fill;
    return outlinedText(text, {
      size: style.size,
      fill: defs.gradient(top, bottom),
      outlineColor: style.outlineColor,
      outlineWidth,
    });
  });
  const textWidth = text.length > 1 ? text.length * style.size * 1.06 : widthOf(text, style.size * 1.06);
  return {
    name,
    width: Math.ceil(textWidth + outlineWidth + 1),
    height: Math.ceil(style.size + outlineWidth + 4),
    drawing,
  };
}

/** Draws the digits, the decimal point, and 万, which stands for 10,000. */
const drawDigits = (prefix: string, dotName: string, style: NumberStyle): Glyph[] => [
  ...Array.from({ length: 10 }, (_, value) => drawGlyph(`${prefix}${value}`, String(value), style)),
  drawGlyph(dotName, '.', style),
  drawGlyph(`${prefix}万`, '万', style),
];
/** Flash in front of a critical hit's number. */
const drawFlash = (name: string, coreColor: string, edgeColor: string): Glyph => ({
  name,
  width: 36,
  height: 38,
  drawing: burst(16, coreColor, edgeColor),
});

/**
 * Parts of the image. `game/battle/hud/damageNumbers.ts` composes numbers from them by these names. The styles say what
 * the numbers are for, because "enemycri" is any critical hit, and "backup" and "critical" are hits on the player's roles.
 */
const GLYPHS: Glyph[] = [
  ...drawDigits('battleatk', 'battleatk', NUMBER_STYLES.normal),
  ...drawDigits('backup', 'backupdot', NUMBER_STYLES.ownNormal),
  drawFlash('enemycri#', '#ffffff', '#ffd04a'),
  ...drawDigits('enemycri', 'enemycridot', NUMBER_STYLES.critical),
  drawFlash('critical#', '#ffffff', '#ff5a7a'),
  ...drawDigits('critical', 'criticaldot', NUMBER_STYLES.ownCritical),
  ...drawDigits('battlecure', 'battlecuredot', NUMBER_STYLES.heal),
  drawGlyph('battlemiss0', '闪避', NUMBER_STYLES.miss),
  drawGlyph('battlemiss1', '闪避', NUMBER_STYLES.ownMiss),
  drawGlyph('battledefense0', '格挡', NUMBER_STYLES.miss),
  drawGlyph('battledefense1', '格挡', NUMBER_STYLES.block),
];

const IMAGE_WIDTH = 320;
/** Distance between the regions, so that scaled images don't show pixels of their neighbours. */
const GAP_PX = 2;

/** Packs all images into rows of a single image. */
export function battleNumbers(file: string): SvgImage {
  const regions: NonNullable<SvgImage['regions']> = {};
  let x = 0;
  let y = 0;
  let rowHeight = 0;
  let markup = '';
  for (const { name, width, height, drawing } of GLYPHS) {
    if (x + width > IMAGE_WIDTH) {
      // Start a new row.
      x = 0;
      y += rowHeight + GAP_PX;
      rowHeight = 0;
    }
    regions[`${name}.png`] = [x, y, width, height];
    markup += transform(drawing, { x: x + width / 2, y: y + height / 2 });
    x += width + GAP_PX;
    rowHeight = Math.max(rowHeight, height);
  }
  return { ...svgImage(IMAGE_WIDTH, y + rowHeight, markup, { file }), regions };
}
