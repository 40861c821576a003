// Backgrounds of panels, plates and bars, most as nine-slice images. Sizes include the outline.

import type { SvgImage } from '#screen/elements';
import { mix } from '../art/color';
import { draw, OUTLINE_COLOR, svgImage } from '../art/svg';
import { cacheImage, DEEP_SHADOW } from './shapes';

/** Popup frame with a cream background. */
export function panel(): SvgImage {
  return cacheImage('panel', () => {
    return svgImage(
      128,
      136,
      draw((defs) => {
        const frameGradient = defs.verticalGradient([
          [0, '#7b7ff2'],
          [0.26, '#4b4fc4'],
          [1, '#2f2a80'],
        ]);
        return `
          <rect x="0" y="8" width="128" height="128" rx="34" fill="${DEEP_SHADOW}" opacity=".35"/>
          <rect x="0" y="0" width="128" height="128" rx="34" fill="${OUTLINE_COLOR}" />
          <rect x="4" y="4" width="120" height="120" rx="30" fill="#1f1a5e" />
          <rect x="4" y="4" width="120" height="114" rx="30" fill="#a5a8f7" />
          <rect x="4" y="7" width="120" height="111" rx="29" fill="${frameGradient}" />
          <rect x="13" y="13" width="102" height="98" rx="25" fill="#1f1747" opacity=".65"/>
          <rect x="15" y="15" width="98" height="94" rx="23" fill="#ffc94a" />
          <rect x="18" y="18" width="92" height="88" rx="20" fill="${defs.gradient('#fffaf0', '#fdebcb')}" />`;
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
        <rect x="0" y="3" width="56" height="56" rx="18" fill="#dcb47c" />
        <rect x="0" y="0" width="56" height="56" rx="18" fill="#e0b981" />
        <rect x="2.5" y="2.5" width="51" height="51" rx="15.5" fill="${defs.gradient('#fffdf7', '#fff1d6')}" />`,
      ),
      { nineSlice: [22, 22, 22, 24] },
    ),
  );
}

/** Recessed area of a panel. */
export function insetPanel(): SvgImage {
  return cacheImage('insetPanel', () => {
    const shadow = '<rect x="0" y="0" width="48" height="48" rx="16" fill="#d9b27c" />';
    const edge = '<rect x="0" y="3" width="48" height="45" rx="15" fill="#e1bd8a" />';
    const surface = '<rect x="1.5" y="3" width="45" height="43.5" rx="14" fill="#f1d7ae" />';
    return svgImage(48, 48, shadow + edge + surface, { nineSlice: [20, 20, 20, 20] });
  });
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
        <rect x="0" y="${HUD_SHADOW_HEIGHT}" width="${size}" height="${size}" rx="${radius}" fill="${DEEP_SHADOW}" opacity=".35"/>
        <rect x="0" y="0" width="${size}" height="${size}" rx="${radius}" fill="${OUTLINE_COLOR}" />
        <rect x="3" y="3" width="${size - 6}" height="${size - 6}" rx="${radius - 3}" fill="#1a1440" />
        <rect x="3" y="3" width="${size - 6}" height="${size - 10}" rx="${radius - 3}" fill="#847db8" />
        <rect x="3" y="5" width="${size - 6}" height="${size - 12}" rx="${radius - 3}" fill="${defs.gradient(top, bottom)}" />`,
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
        <rect x="0" y="3" width="60" height="34" rx="12" fill="${DEEP_SHADOW}" opacity=".35"/>
        <rect x="0" y="0" width="60" height="34" rx="12" fill="${OUTLINE_COLOR}" />
        <rect x="3" y="3" width="54" height="28" rx="9" fill="#f08a9a" />
        <rect x="3" y="5" width="54" height="26" rx="9" fill="${defs.gradient('#d9304a', '#7a1f52')}" />`,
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
      draw((defs) => {
        const outline = `<rect x="0" y="0" width="38" height="27" rx="10" fill="${OUTLINE_COLOR}" />`;
        const topEdge = '<rect x="3" y="3" width="32" height="21" rx="7" fill="#a5a4ea" />';
        const surface = `<rect x="3" y="4.5" width="32" height="19.5" rx="7" fill="${defs.gradient('#6b69dd', '#37329a')}" />`;
        return `
        ${outline}${topEdge}${surface}`;
      }),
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
        <rect x="0" y="4" width="82" height="82" rx="24" fill="${DEEP_SHADOW}" opacity=".35"/>
        <rect x="0" y="0" width="82" height="82" rx="24" fill="${OUTLINE_COLOR}" />
        <rect x="4" y="4" width="74" height="74" rx="20" fill="${defs.gradient('#ffe98a', '#e58a12', { end: [0.5, 0.87] })}" />
        <rect x="8" y="8" width="66" height="66" rx="16" fill="${defs.gradient('#8fd8ff', '#3f7df0')}" />`,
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
    const width = height + 8;
    const r = height / 2;
    const outline = `<rect x="0" y="0" width="${width}" height="${height}" rx="${r}" fill="${OUTLINE_COLOR}" />`;
    const shadow = `<rect x="3" y="3" width="${width - 6}" height="${height - 6}" rx="${r - 3}" fill="#1d1338" />`;
    const surface = `<rect x="3" y="5" width="${width - 6}" height="${height - 8}" rx="${r - 4}" fill="#3a2c63" />`;
    return svgImage(width, height, outline + shadow + surface, { nineSlice: [r + 1, r + 1, r - 1, r - 1] });
  });
}

/** Filled part of a progress bar. Place it 3 px inside the track. */
export function barFill(color: BarColor, trackHeight: number): SvgImage {
  return cacheImage(`barFill ${color} ${trackHeight}`, () => {
    const height = trackHeight - 6;
    const width = height + 6;
    const r = height / 2;
    const [top, bottom] = BAR_COLORS[color];
    const body = draw(
      (defs) => `
      <rect x="0" y="0" width="${width}" height="${height}" rx="${r}" fill="${mix(bottom, '#000000', 0.16)}" />
      <rect x="0" y="0" width="${width}" height="${height - 2}" rx="${r - 1}" fill="${mix(top, '#ffffff', 0.55)}" />
      <rect x="0" y="2.5" width="${width}" height="${height - 4.5}" rx="${r - 2}" fill="${defs.gradient(top, bottom)}" />`,
    );
    return svgImage(width, height, body, { nineSlice: [r, r, r - 1, r - 1] });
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
      const outline = `<rect x="0" y="${y}" width="648" height="${fullHeight}" rx="24" fill="${OUTLINE_COLOR}" />`;
      const separator = `<rect x="4" y="${y + 4}" width="640" height="${fullHeight - 8}" rx="20" fill="${line.color}" />`;
      return `
        ${outline}${separator}
        <rect x="4" y="${bodyY}" width="640" height="${fullHeight - 8 - line.height}" rx="20" fill="${defs.gradient('#4f48a8', '#2a2261')}" />`;
    }),
  );
