// Colour functions. Colours are strings like "#rrggbb".

type Triple = [number, number, number];

function toRgb(hex: string): Triple {
  const digits = hex.length === 4 ? [...hex.slice(1)].map((char) => char + char).join('') : hex.slice(1);
  return [0, 2, 4].map((i) => Number.parseInt(digits.slice(i, i + 2), 16) / 255) as Triple;
}

function toHex(rgb: number[]): string {
  const channel = (value: number): string =>
    Math.round(Math.max(0, Math.min(1, value)) * 255)
      .toString(16)
      .padStart(2, '0');
  return `#${rgb.map(channel).join('')}`;
}

/** Returns the hue in degrees, and saturation and lightness from 0 to 1. */
function toHsl(hex: string): Triple {
  const [r, g, b] = toRgb(hex);
  const max = Math.max(r, g, b);
  const range = max - Math.min(r, g, b);
  const lightness = max - range / 2;
  if (range === 0) return [0, 0, lightness];
  // Hue in steps of 60°: red is 0, green 2 and blue 4.
  let hue = (r - g) / range + 4;
  if (max === r) hue = ((g - b) / range + 6) % 6;
  else if (max === g) hue = (b - r) / range + 2;
  return [hue * 60, range / (1 - Math.abs(2 * lightness - 1)), lightness];
}

function fromHsl(hue: number, saturation: number, lightness: number): string {
  const h = ((hue % 360) + 360) % 360;
  const s = Math.max(0, Math.min(1, saturation));
  const l = Math.max(0, Math.min(1, lightness));
  const channel = (offset: number): number => {
    const position = (offset + h / 30) % 12;
    return l - s * Math.min(l, 1 - l) * Math.max(-1, Math.min(position - 3, 9 - position, 1));
  };
  return toHex([channel(0), channel(8), channel(4)]);
}

/** Rotates the hue, multiplies the saturation, and adds to the lightness. */
export function adjustHsl(hex: string, hue = 0, saturation = 1, lightness = 0): string {
  const [h, s, l] = toHsl(hex);
  return fromHsl(h + hue, s * saturation, l + lightness);
}

export const lighten = (hex: string, amount = 0.1): string => adjustHsl(hex, 0, 1, amount);
export const darken = (hex: string, amount = 0.12): string => adjustHsl(hex, 0, 1, -amount);

export function mix(a: string, b: string, fraction: number): string {
  const rgbA = toRgb(a);
  const rgbB = toRgb(b);
  return toHex(rgbA.map((value, i) => value + (rgbB[i] - value) * fraction));
}
