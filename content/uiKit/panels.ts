// Backgrounds of panels, plates and bars, most as nine-slice images. Sizes include the outline.

import type { SvgImage } from '#screen/elements';
import { mix } from '../art/color';
import { draw, OUTLINE_COLOR, svgImage } from '../art/svg';
import { cacheImage, DEEP_SHADOW, svgRect } from './shapes';

/** Popup frame with a cream background. */
export function panel(): SvgImage {
  return cacheImage('panel', () => {
    const [width, height] = [128, 136];
    const bottom = height - 8;
    return svgImage(
      width,
      height,
      draw((defs) => {
        const frameGradient = defs.verticalGradient([
          [0, '#7b7ff2'],
          [0.26, '#4b4fc4'],
          [1, '#2f2a80'],
        ]);
        return `
          ${svgRect(0, 8, width, bottom, 34, DEEP_SHADOW, 'opacity=".35"')}
          ${svgRect(0, 0, width, bottom, 34, OUTLINE_COLOR)}
          ${svgRect(4, 4, width - 8, bottom - 8, 30, '#1f1a5e')}
          ${svgRect(4, 4, width - 8, bottom - 14, 30, '#a5a8f7')}
          ${svgRect(4, 7, width - 8, bottom - 17, 29, frameGradient)}
          ${svgRect(13, 13, width - 26, bottom - 30, 25, '#1f1747', 'opacity=".65"')}
          ${svgRect(15, 15, width - 30, bottom - 34, 23, '#ffc94a')}
          ${svgRect(18, 18, width - 36, bottom - 40, 20, defs.gradient('#fffaf0', '#fdebcb'))}`;
      }),
      { nineSlice: [46, 46, 46, 56] },
    );
  });
}

/** Light card on a panel. */
export function lightPanel(): SvgImage {
  return cacheImage('lightPanel', () =>
    svgImage(
      56,
      59,
      draw(
        (defs) => `
        ${svgRect(0, 3, 56, 56, 18, '#dcb47c')}
        ${svgRect(0, 0, 56, 56, 18, '#e0b981')}
        ${svgRect(2.5, 2.5, 51, 51, 15.5, defs.gradient('#fffdf7', '#fff1d6'))}`,
      ),
      { nineSlice: [22, 22, 22, 24] },
    ),
  );
}

/** Recessed area of a panel. */
export function insetPanel(): SvgImage {
  return cacheImage('insetPanel', () =>
    svgImage(
      48,
      48,
      `${svgRect(0, 0, 48, 48, 16, '#d9b27c')}${svgRect(0, 3, 48, 45, 15, '#e1bd8a')}${svgRect(1.5, 3, 45, 43.5, 14, '#f1d7ae')}`,
      { nineSlice: [20, 20, 20, 20] },
    ),
  );
}

/** Line that fades out away from the heading next to it. */
export function fadingLine(side: 'left' | 'right'): SvgImage {
  return cacheImage(`fadingLine ${side}`, () => {
    const [from, to] = side === 'left' ? [0, 0.9] : [0.9, 0];
    const body = draw((defs) => {
      const fadeGradient = defs.horizontalGradient([
        [0, '#c98a3f', from],
        [1, '#c98a3f', to],
      ]);
      return `<rect width="120" height="4" rx="2" fill="${fadeGradient}"/>`;
    });
    return svgImage(120, 4, body);
  });
}

/** Height of the shadow below HUD panels. Add it to the panel's own height. */
export const HUD_SHADOW_HEIGHT = 3;
/** Dark background for elements of the HUD and for labels on images. */
export function hudPanel(radius = 14, [top, bottom] = ['#4a4299', '#2a2261']): SvgImage {
  return cacheImage(`hudPanel ${radius} ${top} ${bottom}`, () => {
    const inset = radius + 6;
    const size = inset * 2 + 8;
    return svgImage(
      size,
      size + HUD_SHADOW_HEIGHT,
      draw(
        (defs) => `
        ${svgRect(0, HUD_SHADOW_HEIGHT, size, size, radius, DEEP_SHADOW, 'opacity=".35"')}
        ${svgRect(0, 0, size, size, radius, OUTLINE_COLOR)}
        ${svgRect(3, 3, size - 6, size - 6, radius - 3, '#1a1440')}
        ${svgRect(3, 3, size - 6, size - 10, radius - 3, '#847db8')}
        ${svgRect(3, 5, size - 6, size - 12, radius - 3, defs.gradient(top, bottom))}`,
      ),
      { nineSlice: [inset, inset, inset, inset + HUD_SHADOW_HEIGHT] },
    );
  });
}

/** Crimson background of the power value. */
export function powerBackground(): SvgImage {
  return cacheImage('powerBackground', () =>
    svgImage(
      60,
      37,
      draw(
        (defs) => `
        ${svgRect(0, 3, 60, 34, 12, DEEP_SHADOW, 'opacity=".35"')}
        ${svgRect(0, 0, 60, 34, 12, OUTLINE_COLOR)}
        ${svgRect(3, 3, 54, 28, 9, '#f08a9a')}
        ${svgRect(3, 5, 54, 26, 9, defs.gradient('#d9304a', '#7a1f52'))}`,
      ),
      { nineSlice: [18, 18, 16, 19] },
    ),
  );
}

/** Small indigo background of a level number. */
export function levelBackground(): SvgImage {
  return cacheImage('levelBackground', () =>
    svgImage(
      38,
      27,
      draw(
        (defs) => `
        ${svgRect(0, 0, 38, 27, 10, OUTLINE_COLOR)}${svgRect(3, 3, 32, 21, 7, '#a5a4ea')}${svgRect(3, 4.5, 32, 19.5, 7, defs.gradient('#6b69dd', '#37329a'))}`,
      ),
      { nineSlice: [14, 14, 13, 13] },
    ),
  );
}

/** Gold frame for a player's profile picture, 82 × 82. */
export function headFrame(): SvgImage {
  return cacheImage('headFrame', () =>
    svgImage(
      82,
      86,
      draw(
        (defs) => `
        ${svgRect(0, 4, 82, 82, 24, DEEP_SHADOW, 'opacity=".35"')}
        ${svgRect(0, 0, 82, 82, 24, OUTLINE_COLOR)}
        ${svgRect(4, 4, 74, 74, 20, defs.gradient('#ffe98a', '#e58a12', { end: [0.5, 0.87] }))}
        ${svgRect(8, 8, 66, 66, 16, defs.gradient('#8fd8ff', '#3f7df0'))}`,
      ),
    ),
  );
}

/** Gradients of progress bars, from top to bottom. */
const BAR_COLORS = {
  green: ['#b9f36a', '#3fae38'],
  blue: ['#8fe0ff', '#2f86f0'],
  gold: ['#fff2a0', '#ffa51f'],
  red: ['#ff9a84', '#e0304e'],
} as const;
export type BarColor = keyof typeof BAR_COLORS;

/** Background of a progress bar. */
export function barTrack(height: number): SvgImage {
  return cacheImage(`barTrack ${height}`, () => {
    const r = height / 2;
    const body = `${svgRect(0, 0, height + 8, height, r, OUTLINE_COLOR)}${svgRect(3, 3, height + 2, height - 6, r - 3, '#1d1338')}${svgRect(3, 5, height + 2, height - 8, r - 4, '#3a2c63')}`;
    return svgImage(height + 8, height, body, { nineSlice: [r + 1, r + 1, r - 1, r - 1] });
  });
}

/** Filled part of a progress bar. Place it 3 px inside the track. */
export function barFill(color: BarColor, height: number): SvgImage {
  return cacheImage(`barFill ${color} ${height}`, () => {
    const h = height - 6;
    const r = h / 2;
    const [top, bottom] = BAR_COLORS[color];
    const body = draw(
      (defs) => `
      ${svgRect(0, 0, h + 6, h, r, mix(bottom, '#000000', 0.16))}
      ${svgRect(0, 0, h + 6, h - 2, r - 1, mix(top, '#ffffff', 0.55))}
      ${svgRect(0, 2.5, h + 6, h - 4.5, r - 2, defs.gradient(top, bottom))}`,
    );
    return svgImage(h + 6, h, body, { nineSlice: [r, r, r - 1, r - 1] });
  });
}

/** Extra height of menu edges beyond the standard 1136 px, because tall phones show more. */
export const MENU_OVERSCAN = 110;

/** Top or bottom edge of full-screen menus. */
export const menuEdge = (height: number, edge: 'top' | 'bottom') =>
  svgImage(
    648,
    height + MENU_OVERSCAN,
    draw((defs) => {
      // Draw 40 px more than the image shows, so that only the edge towards the menu has rounded corners.
      const hiddenHeight = 40;
      const y = edge === 'top' ? -hiddenHeight : 0;
      const fullHeight = height + MENU_OVERSCAN + hiddenHeight;
      // Separates the bar from the menu: a shadow at the top bar, and a light line at the bottom bar.
      const line = edge === 'top' ? { color: '#1a1440', height: 5 } : { color: '#b9b8f7', height: 3 };
      const bodyY = edge === 'top' ? y + 4 : y + 4 + line.height;
      return `
        ${svgRect(0, y, 648, fullHeight, 24, OUTLINE_COLOR)}${svgRect(4, y + 4, 640, fullHeight - 8, 20, line.color)}
        ${svgRect(4, bodyY, 640, fullHeight - 8 - line.height, 20, defs.gradient('#4f48a8', '#2a2261'))}`;
    }),
  );
