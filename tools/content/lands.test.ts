import sharp from 'sharp';
import { expect, it } from 'vitest';
import { battlefield } from '../../content/art/battlefield';
import { LANDS } from '../../content/art/lands';
import type { Land } from '../../content/art/lands/land';
import { INK, picture } from '../../content/art/svg';

const LANES = { x: 30, y: 250, width: 580, height: 620 };
/** Before the enemy's house, where many battles end. */
const SIEGE = { x: 100, y: 150, width: 440, height: 60 };
/** Lines of figures against the ground. */
const LEAST_CONTRAST = { lanes: 3.5, siege: 2.4 };
/** Between its darkest and its lightest places, of 100. */
const MOST_UNREST = 18;

const linear = (byte: number): number => {
  const value = byte / 255;
  return value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
};
const luminance = (red: number, green: number, blue: number): number =>
  0.2126 * linear(red) + 0.7152 * linear(green) + 0.0722 * linear(blue);
const ink = luminance(
  ...(INK.match(/\w\w/g)!.map((pair) => Number.parseInt(pair, 16)) as [number, number, number]),
);

/** The luminance of each place, the dark ones first. */
async function lightsOf(land: Land, { x, y, width, height }: typeof LANES): Promise<number[]> {
  const { svg } = picture(width, height, battlefield(land), { from: [x, y] });
  const pixels = await sharp(Buffer.from(svg)).removeAlpha().raw().toBuffer();
  return Array.from({ length: pixels.length / 3 }, (_, i) =>
    luminance(pixels[3 * i], pixels[3 * i + 1], pixels[3 * i + 2]),
  ).sort((a, b) => a - b);
}
const at = (lights: number[], share: number): number => lights[Math.floor(share * lights.length)];
const contrast = (light: number): number => (light + 0.05) / (ink + 0.05);

it.each(Object.entries(LANDS))('figures stand out from the ground of "%s"', async (_name, land) => {
  const lanes = await lightsOf(land, LANES);
  const [dark, light] = [at(lanes, 0.02), at(lanes, 0.98)];
  expect(contrast(dark)).toBeGreaterThan(LEAST_CONTRAST.lanes);
  expect(116 * (Math.cbrt(light) - Math.cbrt(dark))).toBeLessThan(MOST_UNREST);
  expect(contrast(at(await lightsOf(land, SIEGE), 0.5))).toBeGreaterThan(LEAST_CONTRAST.siege);
});
