// Landscape with sky, sun, mountains and wooded hills. 640 px wide, and as high as the tallest phone.

import { cloud, pine } from './scenery';
import { createSeededRandom, type DefsBuilder, draw, type GradientStop } from './svg';

/** Extra height above and below the standard 1136 px, for tall screens. */
export const BACKGROUND_OVERSCAN = 168;
export const LANDSCAPE_HEIGHT = 1136 + 2 * BACKGROUND_OVERSCAN;

/** Colours of a time of day. */
interface LandscapePalette {
  sky: GradientStop[];
  mountainColors: [string, string];
  hillColors: [string, string];
  pines: { base: string; dark: string; light: string };
}

export const DAY_PALETTE: LandscapePalette = {
  sky: [
    [0, '#3f93f2'],
    [0.22, '#7cc8ff'],
    [0.42, '#d6f3ff'],
    [0.5, '#fff3cf'],
  ],
  mountainColors: ['#9cc3f0', '#cfe9f2'],
  hillColors: ['#86cf8a', '#6dbf6a'],
  pines: { base: '#54ab6e', dark: '#3b8a60', light: '#9adf9a' },
};

export const DUSK_PALETTE: LandscapePalette = {
  sky: [
    [0, '#4a49c9'],
    [0.2, '#7d78ec'],
    [0.36, '#ffb3c4'],
    [0.47, '#ffe3a6'],
  ],
  mountainColors: ['#9c86e6', '#e8b3d6'],
  hillColors: ['#6fae8a', '#5a9a6e'],
  pines: { base: '#4f9a7a', dark: '#3a7a6a', light: '#9adf9a' },
};

interface LandscapeOptions {
  palette: LandscapePalette;
  /** Y coordinate of the horizon. */
  horizon: number;
  sun: [x: number, y: number];
  clouds: [x: number, y: number, scale: number, opacity: number][];
  /** Draws everything in front of the distant hills. `drawHill` fills a path with a vertical gradient. */
  drawForeground: (
    defs: DefsBuilder,
    drawHill: (path: string, top: string, bottom: string) => string,
  ) => string;
}

/** Draws sky, sun, clouds, mountains and hills. y = 0 is the top of a standard screen. The sky continues above it. */
export function landscape({
  palette,
  horizon: horizonY,
  sun: [sunX, sunY],
  clouds,
  drawForeground,
}: LandscapeOptions): string {
  return draw((defs) => {
    const random = createSeededRandom(5);
    const drawHill = (path: string, top: string, bottom: string): string =>
      `<path d="${path}" fill="${defs.gradient(top, bottom)}"/>`;
    const glowGradient = defs.radialGradient([
      [0, '#fffbe0', 0.95],
      [0.22, '#fff0b0', 0.7],
      [0.6, '#ffe08a', 0.2],
      [1, '#ffe08a', 0],
    ]);
    const rays = Array.from(
      { length: 14 },
      (_, i) => `<path d="M${sunX} ${sunY} l-26 -900 h52z" transform="rotate(${i * 25.7} ${sunX} ${sunY})"/>`,
    ).join('');
    const distantPines = Array.from({ length: 15 }, (_, i) =>
      pine(i * 46 + random() * 18, horizonY - 14 + random() * 22, 0.34 + random() * 0.12, palette.pines),
    ).join('');
    return `
      <rect y="${-BACKGROUND_OVERSCAN}" width="640" height="${BACKGROUND_OVERSCAN + 2}" fill="${palette.sky[0][1]}"/>
      <rect width="640" height="${1136 + BACKGROUND_OVERSCAN}" fill="${defs.verticalGradient(palette.sky)}"/>
      <circle cx="${sunX}" cy="${sunY}" r="330" fill="${glowGradient}"/>
      <g fill="#fff8d8" opacity=".2">${rays}</g>
      <circle cx="${sunX}" cy="${sunY}" r="46" fill="#fffdf0"/>
      ${clouds.map((options) => cloud(...options)).join('')}
      ${drawHill(`M0 ${horizonY - 40} L60 ${horizonY - 130} L110 ${horizonY - 80} L180 ${horizonY - 190} L250 ${horizonY - 90} L320 ${horizonY - 150} L400 ${horizonY - 70} L480 ${horizonY - 160} L560 ${horizonY - 80} L640 ${horizonY - 140} V${horizonY + 60} H0Z`, ...palette.mountainColors)}
      <path d="M180 ${horizonY - 190} L206 ${horizonY - 153} L188 ${horizonY - 146} L172 ${horizonY - 158} L156 ${horizonY - 152}Z
        M480 ${horizonY - 160} L503 ${horizonY - 129} L486 ${horizonY - 122} L470 ${horizonY - 132} L458 ${horizonY - 128}Z
        M60 ${horizonY - 130} L80 ${horizonY - 110} L62 ${horizonY - 102} L46 ${horizonY - 108}Z" fill="#fff" opacity=".85"/>
      ${drawHill(`M0 ${horizonY - 20} Q90 ${horizonY - 80} 200 ${horizonY - 30} Q300 ${horizonY - 76} 420 ${horizonY - 24} Q540 ${horizonY - 80} 640 ${horizonY - 30} V${horizonY + 120} H0Z`, ...palette.hillColors)}
      ${distantPines}
      ${drawForeground(defs, drawHill)}`;
  });
}
