// Small badges and icons: careers, stars, currencies, tags.

import type { SvgImage } from '#screen/elements';
import { iconDrawing } from '../art/iconDrawing';
import { flatSymbol } from '../art/icons';
import { outlinedText } from '../art/outlinedText';
import { draw, OUTLINE_COLOR, svgImage, transform } from '../art/svg';
import { coin } from '../art/treasure';
import { BUTTON_COLORS, type ButtonKind, CAREERS, color, QUALITIES } from './palette';
import { cacheImage } from './shapes';

/** Outline of a shield in a box of 48 × 48. */
const SHIELD_PATH = 'M8 5 Q24 -.5 40 5 Q44 6.5 44 11 Q44.5 32 24 45 Q3.5 32 4 11 Q4 6.5 8 5Z';

/** Draws a shield of 48 × 48 with the symbol of a career. */
function careerBadgeDrawing(career: number): string {
  const { symbol, topColor, bottomColor } = CAREERS[career];
  return draw(
    (defs) => `
      <path d="${SHIELD_PATH}" fill="${defs.gradient(topColor, bottomColor)}" stroke="${OUTLINE_COLOR}" stroke-width="3.4"/>
      <path d="M9.5 8.5 Q24 3.8 38.5 8.5" stroke="#fff" stroke-opacity=".7" stroke-width="2.2" fill="none" stroke-linecap="round"/>
      ${transform(flatSymbol(symbol, 29, bottomColor), { x: 24, y: 23.6 })}
      ${transform(flatSymbol(symbol, 29, '#ffffff'), { x: 24, y: 22.4 })}`,
  );
}

/** Shield with the symbol of a career. */
export function careerBadge(career: number): SvgImage {
  return cacheImage(`career ${career}`, () => svgImage(48, 48, careerBadgeDrawing(career)));
}

/**
 * Area of the overlay, relative to a battle card of 198 × 372. It is larger than the card, because the badge and the name
 * overlap the card's edges.
 */
export const CARD_OVERLAY = { x: -9, y: -10, width: 216, height: 382 };
/** Dark overlay for disabled battle cards, in the shape of card, name and badge. */
export const cardOverlay = (): SvgImage =>
  cacheImage('card overlay', () => {
    const { x, y, width, height } = CARD_OVERLAY;
    const fill = color.overlay;
    const card = `<rect x="0" y="0" width="198" height="372" rx="26" fill="${fill}" />`;
    const name = `<rect x="${x}" y="162" width="${width}" height="47" rx="13" fill="${fill}" />`;
    const shield = `<path d="${SHIELD_PATH}" fill="${fill}" stroke="${fill}" stroke-width="3.4"/>`;
    const badge = transform(shield, { x: -8, y: -10, scale: 54 / 48 });
    const body = `${card}${name}
      ${badge}`;
    return svgImage(width, height, body, { topLeft: [x, y], pixelRatio: 1 });
  });

/** Badge of a slot without a hero. */
export function emptyCareerBadge(): SvgImage {
  return cacheImage('career unknown', () => {
    const body = draw(
      (defs) => `
      <path d="${SHIELD_PATH}" fill="${defs.gradient('#b9b3cc', '#7f7891')}" stroke="${OUTLINE_COLOR}" stroke-width="3.4"/>
      ${transform(outlinedText('?', { size: 30, outlineColor: '#5d5670', outlineWidth: 6 }), { x: 24, y: 22 })}`,
    );
    return svgImage(48, 48, body);
  });
}

/** Career badge on the selected tab. A light outline separates it from the gold background, and needs a margin of 4. */
export function selectedCareerBadge(career: number): SvgImage {
  const outline = `<path d="${SHIELD_PATH}" fill="#fffbe0" stroke="#fffbe0" stroke-width="9" stroke-linejoin="round"/>`;
  return svgImage(56, 56, outline + careerBadgeDrawing(career), { topLeft: [-4, -4] });
}

/** Small gem in the colour of its quality. */
export function gem(quality: number): SvgImage {
  return cacheImage(`gem ${quality}`, () => {
    const { frame, fill } = QUALITIES[quality]!;
    const body = draw(
      (defs) => `
      <path d="M6 3 H18 L22 9 L12 21 L2 9Z" fill="${defs.gradient(frame.light, fill.dark)}" stroke="${OUTLINE_COLOR}" stroke-width="2.6" stroke-linejoin="round"/>
      <path d="M6.5 9 L9 5 M9 9.5 H15" stroke="#fff" stroke-opacity=".8" stroke-width="1.8" stroke-linecap="round"/>`,
    );
    return svgImage(24, 24, body);
  });
}

const GOLD = ['#fff2a0', '#ffa51f'] satisfies [top: string, bottom: string];
/**
 * Star colours: gold for levels and chapters, then the star tiers of heroes. Missing stars are `off`, or `offHighTier` for
 * heroes with seven or more stars.
 */
const STAR_COLORS = {
  gold: GOLD,
  tier1: ['#ffe0b8', '#d9772a'],
  tier2: ['#ffffff', '#9fb0da'],
  tier3: GOLD,
  tier4: ['#c4f4ff', '#2f8ff2'],
  tier5: ['#ecd0ff', '#8a4fe6'],
  tier6: ['#ffc8b0', '#e8303e'],
  off: ['#8d84b8', '#5a5190'],
  offHighTier: ['#b08aa8', '#6e4470'],
} satisfies Record<string, [top: string, bottom: string]>;
/** Gradient of stars in the highest tier. */
const MAX_TIER_COLORS: [offset: number, color: string][] = [
  [0, '#fff6b0'],
  [0.4, '#ffb02e'],
  [0.7, '#ff5f8a'],
  [1, '#8a4fe6'],
];
export type StarColor = keyof typeof STAR_COLORS | 'maxTier';

const STAR_PATH =
  'M0 -12.5 L3.9 -4.4 L12.6 -3.3 L6.2 2.8 L7.9 11.5 L0 7.2 L-7.9 11.5 L-6.2 2.8 L-12.6 -3.3 L-3.9 -4.4Z';

/** Returns a star of 34 × 34, centred on (0, 0). */
export function starDrawing(color: StarColor = 'gold'): string {
  const isMissing = color === 'off' || color === 'offHighTier';
  return draw((defs) => {
    const fill =
      color === 'maxTier' ? defs.verticalGradient(MAX_TIER_COLORS) : defs.gradient(...STAR_COLORS[color]);
    return `
      <path d="${STAR_PATH}" fill="${OUTLINE_COLOR}" stroke="${OUTLINE_COLOR}" stroke-width="5" stroke-linejoin="round"/>
      <path d="${STAR_PATH}" fill="${fill}"/>
      <path d="M-6.5 -2.4 L-2.4 -3 L0 -8.4" fill="none" stroke="#fff" stroke-opacity="${isMissing ? 0.25 : 0.9}" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"/>`;
  });
}

/** Image of a star, 34 × 34. */
export function star(color: StarColor = 'gold'): SvgImage {
  return cacheImage(`star ${color}`, () => svgImage(34, 34, starDrawing(color), { topLeft: [-17, -17] }));
}

/** Icon on buttons that require a rewarded ad. */
export function adIcon(): SvgImage {
  return cacheImage('adIcon', () =>
    svgImage(
      32,
      26,
      `<rect x="1.5" y="1.5" width="29" height="23" rx="7" fill="#fff" stroke="${BUTTON_COLORS.ad.outline}" stroke-width="3"/>
       <path d="M12.5 7.5 L22 13 L12.5 18.5Z" fill="${BUTTON_COLORS.ad.bottom}" stroke="${BUTTON_COLORS.ad.bottom}" stroke-width="2" stroke-linejoin="round"/>`,
    ),
  );
}

/** Badge for discounts: a round seal with a jagged edge. */
export function saleBadge(kind: ButtonKind = 'danger'): SvgImage {
  return cacheImage(`sale ${kind}`, () => {
    const { top, bottom } = BUTTON_COLORS[kind];
    // The radius alternates between the tips and the notches of the edge.
    const points = Array.from({ length: 24 }, (_, i) => {
      const radius = i % 2 ? 29 : 34;
      const angle = (i * Math.PI) / 12;
      return `${(Math.cos(angle) * radius).toFixed(1)} ${(Math.sin(angle) * radius).toFixed(1)}`;
    });
    const body = draw(
      (defs) => `
      <path d="M${points.join('L')}Z" fill="${defs.gradient(top, bottom)}" stroke="${OUTLINE_COLOR}" stroke-width="3.4" stroke-linejoin="round"/>
      <circle r="24" fill="none" stroke="#fff" stroke-opacity=".55" stroke-width="2" stroke-dasharray="5 4"/>`,
    );
    return svgImage(74, 74, body, { topLeft: [-37, -37] });
  });
}

/** Small label that overlaps an edge: 新, 推荐, 上阵中. Its width follows the text. */
export function tag(text: string, kind: ButtonKind = 'danger', size = 18): SvgImage {
  return cacheImage(`tag ${text} ${kind} ${size}`, () => {
    const { top, bottom, outline } = BUTTON_COLORS[kind];
    const width = Math.round(text.length * size * 1.06 + 18);
    const height = size + 12;
    const body = draw(
      (defs) => `
      <rect x="0" y="0" width="${width}" height="${height}" rx="9" fill="${OUTLINE_COLOR}" />
      <rect x="3" y="3" width="${width - 6}" height="${height - 6}" rx="6" fill="${defs.gradient(top, bottom)}" />
      ${transform(outlinedText(text, { size, outlineColor: outline, outlineWidth: size * 0.22 }), { x: width / 2, y: height / 2 })}`,
    );
    return svgImage(width, height, body);
  });
}

/** Red dot that marks buttons with something to claim or to see. */
export function notificationBadge(): SvgImage {
  return cacheImage('dot', () =>
    svgImage(
      30,
      30,
      draw((defs) => {
        const fillGradient = defs.radialGradient(
          [
            [0, '#ff9a8a'],
            [0.6, '#f02343'],
            [1, '#f02343'],
          ],
          { center: [0.36, 0.3], radius: 0.75 },
        );
        return `<circle cx="15" cy="15" r="14.5" fill="${OUTLINE_COLOR}"/><circle cx="15" cy="15" r="12" fill="#fff"/><circle cx="15" cy="15" r="9.5" fill="${fillGradient}"/>`;
      }),
    ),
  );
}

/** Draws an icon from the icon library, or "coin", which is our own drawing. */
export function icon(name: string, size: number): SvgImage {
  return cacheImage(`icon ${name} ${size}`, () => {
    const markup = name === 'coin' ? transform(coin(), { scale: size / 37 }) : iconDrawing(name, size - 4);
    return svgImage(size, size, markup, { topLeft: [-size / 2, -size / 2] });
  });
}
