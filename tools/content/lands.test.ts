import sharp from 'sharp';
import { expect, it } from 'vitest';
import { battlefield } from '../../content/art/battlefield';
import { LANDS } from '../../content/art/lands';
import { INK, picture } from '../../content/art/svg';

/** Where one fights. */
const LANES = { x: 30, y: 250, width: 580, height: 620 };
/** Lines of figures against the ground. */
const LEAST_CONTRAST = 3.5;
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

it.each(Object.entries(LANDS))('figures stand out from the ground of "%s"', async (_name, land) => {
  const { x, y, width, height } = LANES;
  const { svg } = picture(width, height, battlefield(land), { from: [x, y] });
  const pixels = await sharp(Buffer.from(svg)).removeAlpha().raw().toBuffer();
  const lights = Array.from({ length: pixels.length / 3 }, (_, i) =>
    luminance(pixels[3 * i], pixels[3 * i + 1], pixels[3 * i + 2]),
  ).sort((a, b) => a - b);
  const [dark, light] = [0.02, 0.98].map((share) => lights[Math.floor(share * lights.length)]);
  expect((dark + 0.05) / (ink + 0.05)).toBeGreaterThan(LEAST_CONTRAST);
  expect(116 * (Math.cbrt(light) - Math.cbrt(dark))).toBeLessThan(MOST_UNREST);
});
