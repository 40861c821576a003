// Frames, backgrounds and badges in the colours of the qualities.

import type { SvgImage } from '#screen/elements';
import { heroGrade } from '../../src/data/qualities';
import { mix } from '../art/color';
import { outlinedText } from '../art/outlinedText';
import { type DefsBuilder, draw, OUTLINE_COLOR, svgImage, transform } from '../art/svg';
import { QUALITIES, type Quality } from './palette';
import { cacheImage, SHADOW_COLOR } from './shapes';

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
      <rect x="0" y="3" width="84" height="84" rx="17" fill="${SHADOW_COLOR}" opacity=".3"/>
      <rect x="0" y="0" width="84" height="84" rx="17" fill="${OUTLINE_COLOR}" />
      <rect x="3" y="3" width="78" height="78" rx="14" fill="${defs.gradient(frame.light, frame.dark, { end: [0.5, 0.87] })}" />
      <rect x="7" y="7" width="70" height="70" rx="11" fill="${mix(fill.dark, OUTLINE_COLOR, 0.22)}" />
      <rect x="7" y="7" width="70" height="67" rx="11" fill="${mix(fill.light, '#ffffff', 0.55)}" />
      <rect x="7" y="9" width="70" height="65" rx="10.5" fill="${glowFill(defs, fill)}" />`,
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
        <rect x="0" y="3" width="84" height="84" rx="17" fill="${SHADOW_COLOR}" opacity=".3"/>
        <rect x="0" y="0" width="84" height="84" rx="17" fill="${OUTLINE_COLOR}" />
        <rect x="3" y="3" width="78" height="78" rx="14" fill="#8d84b8" />
        <rect x="6" y="6" width="72" height="72" rx="12" fill="#2a2261" />
        <rect x="6" y="9" width="72" height="69" rx="12" fill="${defs.gradient('#3a3282', '#4a4299')}" />`,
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
      // Fades in towards the bottom edge.
      const bottomColor = mix(fill.dark, OUTLINE_COLOR, 0.45);
      const bottomGradient = defs.verticalGradient([
        [0, bottomColor, 0],
        [1, bottomColor],
      ]);
      const rayLength = Math.hypot(w, h);
      const rays = Array.from(
        { length: 10 },
        (_, i) =>
          `<path d="M0 0 L${-rayLength * 0.13} ${-rayLength} H${rayLength * 0.13}Z" transform="translate(${width / 2} ${8 + h * 0.44}) rotate(${i * 36 + 9})"/>`,
      );
      const clipPath = defs.clipPath(`<rect x="8" y="8" width="${w}" height="${h}" rx="12" fill="#fff" />`);
      return `
        <rect x="0" y="4" width="${width}" height="${height}" rx="18" fill="${SHADOW_COLOR}" opacity=".36"/>
        <rect x="0" y="0" width="${width}" height="${height}" rx="18" fill="${OUTLINE_COLOR}" />
        <rect x="3" y="3" width="${width - 6}" height="${height - 6}" rx="15" fill="${defs.gradient(frame.light, frame.dark, { end: [0.26, 0.97] })}" />
        <rect x="8" y="8" width="${w}" height="${h}" rx="12" fill="${mix(fill.light, '#ffffff', 0.7)}" />
        <g clip-path="${clipPath}">
          <rect x="8" y="10" width="${w}" height="${h - 2}" rx="11" fill="${backgroundGradient}" />
          <g fill="#fff" opacity=".2">${rays.join('')}</g>
          <rect x="8" y="${8 + h * 0.62}" width="${w}" height="${h * 0.38}" rx="0" fill="${bottomGradient}" />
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
      <rect x="0" y="3" width="116" height="30" rx="12" fill="${SHADOW_COLOR}" opacity=".3"/>
      <rect x="0" y="0" width="116" height="30" rx="12" fill="${OUTLINE_COLOR}" />
      <rect x="3" y="3" width="110" height="24" rx="9" fill="${mix(frame.light, '#ffffff', 0.4)}" />
      <rect x="3" y="5" width="110" height="22" rx="9" fill="${defs.gradient(fill.light, mix(fill.dark, OUTLINE_COLOR, 0.18))}" />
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
      <rect x="0" y="0" width="96" height="36" rx="14" fill="${OUTLINE_COLOR}" />
      <rect x="3" y="3" width="90" height="30" rx="11" fill="${mix(frame.light, '#ffffff', 0.5)}" />
      <rect x="3" y="5.5" width="90" height="27.5" rx="11" fill="${defs.gradient(fill.light, fill.dark)}" />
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
      const clipPath = defs.clipPath(`<rect x="12" y="12" width="76" height="178" rx="16" fill="#fff" />`);
      return `
        <rect x="0" y="6" width="100" height="204" rx="28" fill="${SHADOW_COLOR}" opacity=".35"/>
        <rect x="0" y="0" width="100" height="204" rx="28" fill="${OUTLINE_COLOR}" />
        <rect x="4" y="4" width="92" height="196" rx="24" fill="#1f1a5e" />
        <rect x="4" y="4" width="92" height="191" rx="24" fill="#a5a8f7" />
        <rect x="4" y="6" width="92" height="189" rx="23" fill="${defs.gradient('#7b7ff2', '#2f2a80')}" />
        <rect x="10" y="10" width="80" height="182" rx="18" fill="#ffc94a" />
        <rect x="12" y="12" width="76" height="178" rx="16" fill="#fff4dc" />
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
