// Colours as "#rrggbb".

type Triple = [number, number, number];

function toRgb(hex: string): Triple {
  const digits = hex.length === 4 ? [...hex.slice(1)].map((char) => char + char).join('') : hex.slice(1);
  return [0, 2, 4].map((i) => Number.parseInt(digits.slice(i, i + 2), 16) / 255) as Triple;
}

function toHex(rgb: number[]): string {
  const part = (value: number): string =>
    Math.round(Math.max(0, Math.min(1, value)) * 255)
      .toString(16)
      .padStart(2, '0');
  return `#${rgb.map(part).join('')}`;
}

/** Hue in degrees, saturation and lightness 0 to 1. */
function toHsl(hex: string): Triple {
  const [r, g, b] = toRgb(hex);
  const high = Math.max(r, g, b);
  const span = high - Math.min(r, g, b);
  const light = high - span / 2;
  if (span === 0) return [0, 0, light];
  const hue = high === r ? ((g - b) / span + 6) % 6 : high === g ? (b - r) / span + 2 : (r - g) / span + 4;
  return [hue * 60, span / (1 - Math.abs(2 * light - 1)), light];
}

function fromHsl(hue: number, saturation: number, lightness: number): string {
  const h = ((hue % 360) + 360) % 360;
  const s = Math.max(0, Math.min(1, saturation));
  const l = Math.max(0, Math.min(1, lightness));
  const channel = (n: number): number => {
    const k = (n + h / 30) % 12;
    return l - s * Math.min(l, 1 - l) * Math.max(-1, Math.min(k - 3, 9 - k, 1));
  };
  return toHex([channel(0), channel(8), channel(4)]);
}

/** Turns the hue, multiplies the saturation, adds to the lightness. */
export function adjustHsl(hex: string, hue = 0, saturation = 1, lightness = 0): string {
  const [h, s, l] = toHsl(hex);
  return fromHsl(h + hue, s * saturation, l + lightness);
}

export const lighter = (hex: string, by = 0.1): string => adjustHsl(hex, 0, 1, by);
export const darker = (hex: string, by = 0.12): string => adjustHsl(hex, 0, 1, -by);

export function mix(a: string, b: string, share: number): string {
  const from = toRgb(a);
  const to = toRgb(b);
  return toHex(from.map((value, i) => value + (to[i] - value) * share));
}
