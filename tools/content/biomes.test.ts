import sharp from 'sharp';
import { expect, it } from 'vitest';
import { battlefield } from '../../content/art/battlefield';
import { BIOMES } from '../../content/art/biomes';
import type { Biome } from '../../content/art/biomes/biome';
import { OUTLINE_COLOR, svgImage } from '../../content/art/svg';

const LANES = { x: 30, y: 250, width: 580, height: 620 };
/** Area in front of the enemy's house, where many battles end. */
const SIEGE = { x: 100, y: 150, width: 440, height: 60 };
/** Minimum contrast ratio between the outlines of characters and the background. */
const MIN_CONTRAST = { lanes: 3.5, siege: 2.4 };
/** Maximum lightness difference within the lanes, from 0 to 100. */
const MAX_LIGHTNESS_RANGE = 18;

const toLinear = (byte: number): number => {
  const value = byte / 255;
  return value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
};
const luminance = (red: number, green: number, blue: number): number =>
  0.2126 * toLinear(red) + 0.7152 * toLinear(green) + 0.0722 * toLinear(blue);
const outlineLuminance = luminance(
  ...(OUTLINE_COLOR.match(/\w\w/g)!.map((pair) => Number.parseInt(pair, 16)) as [number, number, number]),
);

/** Returns the luminance of all pixels in an area, sorted ascending. */
async function luminancesOf(biome: Biome, { x, y, width, height }: typeof LANES): Promise<number[]> {
  const { svg } = svgImage(width, height, battlefield(biome), { topLeft: [x, y] });
  const pixels = await sharp(Buffer.from(svg)).removeAlpha().raw().toBuffer();
  return Array.from({ length: pixels.length / 3 }, (_, i) =>
    luminance(pixels[3 * i], pixels[3 * i + 1], pixels[3 * i + 2]),
  ).sort((a, b) => a - b);
}
const quantile = (luminances: number[], fraction: number): number =>
  luminances[Math.floor(fraction * luminances.length)];
const contrast = (luminance: number): number => (luminance + 0.05) / (outlineLuminance + 0.05);

it.each(Object.entries(BIOMES))('characters contrast with the background of "%s"', async (_name, biome) => {
  const lanes = await luminancesOf(biome, LANES);
  const [dark, light] = [quantile(lanes, 0.02), quantile(lanes, 0.98)];
  expect(contrast(dark)).toBeGreaterThan(MIN_CONTRAST.lanes);
  expect(116 * (Math.cbrt(light) - Math.cbrt(dark))).toBeLessThan(MAX_LIGHTNESS_RANGE);
  expect(contrast(quantile(await luminancesOf(biome, SIEGE), 0.5))).toBeGreaterThan(MIN_CONTRAST.siege);
});
