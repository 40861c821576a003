// Frames, backgrounds and badges in the colours of the qualities.

import type { SvgImage } from '#screen/elements';
import { heroGrade } from '../../src/data/qualities';
import { mix } from '../art/color';
import { outlinedText } from '../art/outlinedText';
import { type DefsBuilder, draw, OUTLINE_COLOR, svgImage, transform } from '../art/svg';
import { QUALITIES, type Quality } from './palette';
import { cacheImage, SHADOW_COLOR, svgRect } from './shapes';

const qualityStyle = (quality: number): Quality => QUALITIES[quality] ?? QUALITIES[1]!;

const glowFill = (defs: DefsBuilder, { light, dark }: Quality['fill']): string =>
  defs.radialGradient(
    [
      [0, mix(light, '#ffffff', 0.66)],
      [0.56, light],
      [1, dark],
    ],
    { center: [0.5, 0.42], radius: 0.62 },
  );

/** Frame and background of an item. */
export function itemCell(quality: number): SvgImage {
  return cacheImage(`itemCell ${quality}`, () => {
    const { frame, fill } = qualityStyle(quality);
    const body = draw(
      (defs) => `
      ${svgRect(0, 3, 84, 84, 17, SHADOW_COLOR, 'opacity=".3"')}
      ${svgRect(0, 0, 84, 84, 17, OUTLINE_COLOR)}
      ${svgRect(3, 3, 78, 78, 14, defs.gradient(frame.light, frame.dark, { end: [0.5, 0.87] }))}
      ${svgRect(7, 7, 70, 70, 11, mix(fill.dark, OUTLINE_COLOR, 0.22))}
      ${svgRect(7, 7, 70, 67, 11, mix(fill.light, '#ffffff', 0.55))}
      ${svgRect(7, 9, 70, 65, 10.5, glowFill(defs, fill))}`,
    );
    return svgImage(84, 87, body, { nineSlice: [26, 26, 26, 29] });
  });
}

/** Empty slot for an item. */
export function emptyCell(): SvgImage {
  return cacheImage('emptyCell', () =>
    svgImage(
      84,
      87,
      draw(
        (defs) => `
        ${svgRect(0, 3, 84, 84, 17, SHADOW_COLOR, 'opacity=".3"')}
        ${svgRect(0, 0, 84, 84, 17, OUTLINE_COLOR)}
        ${svgRect(3, 3, 78, 78, 14, '#8d84b8')}
        ${svgRect(6, 6, 72, 72, 12, '#2a2261')}
        ${svgRect(6, 9, 72, 69, 12, defs.gradient('#3a3282', '#4a4299'))}`,
      ),
      { nineSlice: [26, 26, 26, 29] },
    ),
  );
}

/** Background of a hero's card: rays from behind the head, darker at the bottom. The card has a border of 8 px. */
export function heroBackground(quality: number, width: number, height: number): SvgImage {
  return cacheImage(`heroBackground ${quality} ${width} ${height}`, () => {
    const { frame, fill } = qualityStyle(quality);
    const [w, h] = [width - 16, height - 16];
    const body = draw((defs) => {
      const backgroundGradient = defs.verticalGradient([
        [0, mix(fill.light, '#ffffff', 0.3)],
        [0.4, fill.light],
        [1, fill.dark],
      ]);
      const bottomGradient = defs.verticalGradient([
        [0, mix(fill.dark, OUTLINE_COLOR, 0.45), 0],
        [1, mix(fill.dark, OUTLINE_COLOR, 0.45)],
      ]);
      const rays = Array.from({ length: 10 }, (_, i) => {
        const rayLength = Math.hypot(w, h);
        return `<path d="M0 0 L${-rayLength * 0.13} ${-rayLength} H${rayLength * 0.13}Z" transform="translate(${width / 2} ${8 + h * 0.44}) rotate(${i * 36 + 9})"/>`;
      });
      const clipPath = defs.clipPath(svgRect(8, 8, w, h, 12, '#fff'));
      return `
        ${svgRect(0, 4, width, height, 18, SHADOW_COLOR, 'opacity=".36"')}
        ${svgRect(0, 0, width, height, 18, OUTLINE_COLOR)}
        ${svgRect(3, 3, width - 6, height - 6, 15, defs.gradient(frame.light, frame.dark, { end: [0.26, 0.97] }))}
        ${svgRect(8, 8, w, h, 12, mix(fill.light, '#ffffff', 0.7))}
        <g clip-path="${clipPath}">
          ${svgRect(8, 10, w, h - 2, 11, backgroundGradient)}
          <g fill="#fff" opacity=".2">${rays.join('')}</g>
          ${svgRect(8, 8 + h * 0.62, w, h * 0.38, 0, bottomGradient)}
        </g>`;
    });
    return svgImage(width, height + 4, body);
  });
}

const diamondMark = (x: number, y: number): string =>
  `<path d="M${x} ${y - 4.6} L${x + 4.2} ${y} L${x} ${y + 4.6} L${x - 4.2} ${y}Z" fill="#fff6c8" stroke="${OUTLINE_COLOR}" stroke-width="1.6" stroke-linejoin="round"/>`;

/** Pennant behind the career badge. Each grade within a quality adds a diamond, and makes it longer. */
export function careerPennant(grade: number): SvgImage {
  return cacheImage(`careerPennant ${grade}`, () => {
    const { quality, subgrade } = heroGrade(grade);
    const { frame } = qualityStyle(quality);
    const length = 40 + subgrade * 10;
    const body = draw(
      (defs) => `
      <path d="M3 2 H27 V${length + 6} L15 ${length} L3 ${length + 6}Z" fill="${defs.gradient(frame.light, frame.dark)}" stroke="${OUTLINE_COLOR}" stroke-width="3" stroke-linejoin="round"/>
      ${Array.from({ length: subgrade }, (_, i) => diamondMark(15, 41 + i * 10)).join('')}`,
    );
    return svgImage(30, 90, body);
  });
}

/** Banner behind a hero's career and level. Its diamonds show the grade within the quality. */
export function heroBanner(grade: number): SvgImage {
  return cacheImage(`heroBanner ${grade}`, () => {
    const { quality, subgrade } = heroGrade(grade);
    const { frame, fill } = qualityStyle(quality);
    const body = draw(
      (defs) => `
      ${svgRect(0, 3, 116, 30, 12, SHADOW_COLOR, 'opacity=".3"')}
      ${svgRect(0, 0, 116, 30, 12, OUTLINE_COLOR)}
      ${svgRect(3, 3, 110, 24, 9, mix(frame.light, '#ffffff', 0.4))}
      ${svgRect(3, 5, 110, 22, 9, defs.gradient(fill.light, mix(fill.dark, OUTLINE_COLOR, 0.18)))}
      ${Array.from({ length: subgrade }, (_, i) => diamondMark(58 + (i - (subgrade - 1) / 2) * 10, 30)).join('')}`,
    );
    return svgImage(116, 36, body);
  });
}

/** Gem in the colour of the quality. Higher grades within the quality add a label such as "+1". */
export function qualityGem(grade: number): SvgImage {
  return cacheImage(`qualityGem ${grade}`, () => {
    const { quality, subgrade } = heroGrade(grade);
    const { frame, fill } = qualityStyle(quality);
    const body = draw(
      (defs) => `
      <path d="M14 2 L25 11 L14 26 L3 11Z" fill="${defs.gradient(frame.light, fill.dark)}" stroke="${OUTLINE_COLOR}" stroke-width="3" stroke-linejoin="round"/>
      <path d="M7.5 11 L14 5.5" stroke="#fff" stroke-opacity=".8" stroke-width="2" stroke-linecap="round"/>
      ${subgrade ? transform(outlinedText(`+${subgrade}`, { size: 13, outlineWidth: 4 }), { x: 18, y: 20 }) : ''}`,
    );
    return svgImage(30, 28, body);
  });
}

/** Badge with the name of the quality and the grade: 史诗+1. */
export function qualityName(grade: number): SvgImage {
  return cacheImage(`qualityName ${grade}`, () => {
    const { quality, subgrade } = heroGrade(grade);
    const { name, frame, fill } = qualityStyle(quality);
    const body = draw(
      (defs) => `
      ${svgRect(0, 0, 96, 36, 14, OUTLINE_COLOR)}
      ${svgRect(3, 3, 90, 30, 11, mix(frame.light, '#ffffff', 0.5))}
      ${svgRect(3, 5.5, 90, 27.5, 11, defs.gradient(fill.light, fill.dark))}
      ${transform(outlinedText(subgrade ? `${name}+${subgrade}` : name, { size: 20, outlineColor: mix(fill.dark, OUTLINE_COLOR, 0.6), outlineWidth: 4.4 }), { x: 48, y: 18 })}`,
    );
    return svgImage(96, 36, body);
  });
}

/** Background of a tooltip. Its header has the colour of the quality, and keeps its height when stretched. */
export function tooltipPanel(quality: number): SvgImage {
  return cacheImage(`tooltipPanel ${quality}`, () => {
    const { frame, fill } = qualityStyle(quality);
    const body = draw((defs) => {
      const clipPath = defs.clipPath(svgRect(12, 12, 76, 178, 16, '#fff'));
      return `
        ${svgRect(0, 6, 100, 204, 28, SHADOW_COLOR, 'opacity=".35"')}
        ${svgRect(0, 0, 100, 204, 28, OUTLINE_COLOR)}
        ${svgRect(4, 4, 92, 196, 24, '#1f1a5e')}
        ${svgRect(4, 4, 92, 191, 24, '#a5a8f7')}
        ${svgRect(4, 6, 92, 189, 23, defs.gradient('#7b7ff2', '#2f2a80'))}
        ${svgRect(10, 10, 80, 182, 18, '#ffc94a')}
        ${svgRect(12, 12, 76, 178, 16, '#fff4dc')}
        <g clip-path="${clipPath}">
          <rect x="12" y="12" width="76" height="130" fill="${defs.gradient(fill.light, fill.dark)}"/>
          <rect x="12" y="12" width="76" height="3" fill="${mix(frame.light, '#ffffff', 0.6)}"/>
          <rect x="12" y="142" width="76" height="4" fill="#ffc94a"/>
        </g>`;
    });
    return svgImage(100, 210, body, { nineSlice: [34, 34, 150, 42] });
  });
}

/** Ring around a selected cell of 100 × 100. */
export const selectionRing = (): SvgImage =>
  cacheImage('selectionRing', () => {
    const line = (color: string, width: number): string =>
      `<rect x="4" y="4" width="104" height="104" rx="22" fill="none" stroke="${color}" stroke-width="${width}"/>`;
    return svgImage(112, 112, line('#ffb02e', 8) + line('#fff2a0', 3));
  });
