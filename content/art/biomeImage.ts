// Landscape of a biome, for the popups of its chapter and levels.

import type { SvgImage } from '#screen/elements';
import type { Biome } from './biomes/biome';
import { mix } from './color';
import { outlinedText } from './outlinedText';
import { draw, svgImage, transform } from './svg';

const WIDTH = 552;
const HEIGHT = 210;
const HORIZON_Y = 112;
/** Narrow images omit this many pixels at the left, to keep the important part visible. */
const NARROW_OFFSET = 24;

const drawBiome = ({ groundColors: [far, , near], landscape }: Biome): string =>
  draw((defs) => {
    const { skyColors, hillColors, sunColor, objects } = landscape;
    const glowGradient = defs.radialGradient([
      [0, sunColor, 0.9],
      [0.25, sunColor, 0.45],
      [1, sunColor, 0],
    ]);
    // Short, because most coordinates are relative to it.
    const h = HORIZON_Y;
    return `
      <rect width="${WIDTH}" height="${HEIGHT}" fill="${defs.gradient(...skyColors)}"/>
      <circle cx="236" cy="40" r="130" fill="${glowGradient}"/><circle cx="236" cy="40" r="17" fill="${mix(sunColor, '#ffffff', 0.6)}"/>
      <path d="M0 ${h - 18} Q70 ${h - 66} 150 ${h - 24} Q230 ${h - 74} 330 ${h - 26} Q430 ${h - 70} 552 ${h - 28} V${h + 40} H0Z" fill="${hillColors[0]}"/>
      <path d="M0 ${h + 2} Q110 ${h - 40} 230 ${h - 2} Q360 ${h - 44} 552 ${h - 4} V${h + 40} H0Z" fill="${hillColors[1]}"/>
      <path d="M0 ${h + 14} Q150 ${h - 12} 300 ${h + 8} Q430 ${h - 10} 552 ${h + 10} V${HEIGHT} H0Z" fill="${defs.gradient(far, near)}"/>
      ${objects.map(([drawing, x, y, s]) => transform(drawing, { x, y, scale: s })).join('')}`;
  });

const NAME_SIZE = 30;
/** Draws the name of a place in the bottom left corner. */
const drawName = (name: string): string =>
  transform(outlinedText(name, { size: NAME_SIZE }), {
    x: 20 + (name.length * NAME_SIZE) / 2,
    y: HEIGHT - 30,
  });

interface ImageOptions {
  /** Name of the place, drawn into the image. */
  name?: string;
  width?: number;
  height?: number;
  pixelRatio?: number;
}
export const biomeImage = (
  biome: Biome,
  file: string,
  { name = '', width = WIDTH, height = HEIGHT, pixelRatio = 1.5 }: ImageOptions = {},
): SvgImage =>
  svgImage(
    width,
    height,
    draw((defs) => {
      const clipPath = defs.clipPath(`<rect width="${width}" height="${height}" rx="20"/>`);
      const x = width < WIDTH ? -NARROW_OFFSET : 0;
      return `<g clip-path="${clipPath}">${transform(drawBiome(biome), { x, y: height - HEIGHT })}</g>${name && drawName(name)}`;
    }),
    { pixelRatio, file },
  );
