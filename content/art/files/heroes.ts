// Backgrounds of hero screens: resonance, handbook and new heroes.

import type { SvgImage } from '#screen/elements';
import { drawPose } from '../../characters/drawPose';
import { roleCharacters } from '../../world/characters';
import { rayFan } from '../light';
import { type DefsBuilder, draw, svgImage, transform } from '../svg';

const characterAt = (avatar: string, x: number, y: number, scale: number): string =>
  transform(drawPose(roleCharacters.find(({ id }) => id === avatar)!), { x, y, scale });

const [WIDTH, HEIGHT] = [552, 176];
/** Image for the top of a popup. Screens load it by file name. */
const popupHeader = (name: string, scene: (defs: DefsBuilder) => string): SvgImage =>
  svgImage(
    WIDTH,
    HEIGHT,
    draw((defs) => {
      const clipPath = defs.clipPath(`<path d="M20 0 H532 Q552 0 552 20 V${HEIGHT} H0 V20 Q0 0 20 0Z"/>`);
      return `<g clip-path="${clipPath}">${scene(defs)}</g>`;
    }),
    { pixelRatio: 1.5, file: `fguibg/hero/${name}.png` },
  );

const drawSparks = (positions: [x: number, y: number, scale: number][]): string =>
  positions
    .map(([x, y, scale]) =>
      transform('<path d="M0 -12 L3 -3 L12 0 L3 3 L0 12 L-3 3 L-12 0 L-3 -3Z" fill="#fff6c0"/>', {
        x,
        y,
        scale,
      }),
    )
    .join('');

/** The strongest heroes in a circle of light. */
const resonance = popupHeader(
  'GongMingDiBan',
  (defs) => `
  <rect width="${WIDTH}" height="${HEIGHT}" fill="${defs.gradient('#5b2fb8', '#b06bff')}"/>
  <g transform="translate(276 120)" fill="#fff" opacity=".16">${rayFan(460, 14)}</g>
  <ellipse cx="276" cy="160" rx="250" ry="34" fill="#3a1c86" opacity=".5"/>
  <ellipse cx="276" cy="156" rx="214" ry="24" fill="none" stroke="#ffe27a" stroke-width="5"/>
  <ellipse cx="276" cy="156" rx="176" ry="17" fill="#ffe9a0" opacity=".35"/>
  ${characterAt('ironcat', 118, 152, 1.22)}${characterAt('polar', 434, 152, 1.22)}
  ${characterAt('firepike', 196, 160, 1.42)}${characterAt('dragonpike', 356, 160, 1.42)}${characterAt('lion', 276, 166, 1.62)}
  ${drawSparks([
    [40, 44, 1],
    [88, 88, 0.6],
    [506, 50, 1.1],
    [470, 26, 0.6],
  ])}`,
);

/** Board of the handbook's shelf. */
const shelfBoard = (y: number): string =>
  `<rect y="${y}" width="${WIDTH}" height="14" fill="#a8663a"/><rect y="${y}" width="${WIDTH}" height="4" fill="#e0a368"/><rect y="${y + 14}" width="${WIDTH}" height="8" fill="#2b1a3c" opacity=".25"/>`;
const SHELF_CHARACTER_IDS = ['piggy', 'fox', 'cow', 'bear', 'panda', 'tiger', 'wolf'];
/** Shelf with characters of the heroes that the handbook collects. */
const shelf = popupHeader(
  'TuJianDi',
  (defs) => `
  <rect width="${WIDTH}" height="${HEIGHT}" fill="${defs.gradient('#6b3b2a', '#8f5636')}"/>
  ${Array.from({ length: 7 }, (_, i) => `<path d="M${i * 92} 0 V${HEIGHT}" stroke="#4f2a1c" stroke-width="4" opacity=".4"/>`).join('')}
  <g transform="translate(276 60)" fill="#ffe9a0" opacity=".12">${rayFan(420, 12)}</g>
  ${SHELF_CHARACTER_IDS.map((avatar, i) => characterAt(avatar, 54 + i * 74, 160, 0.94)).join('')}
  ${shelfBoard(156)}`,
);

/** Night sky over the hill on which new heroes appear. */
const newHero = svgImage(
  640,
  1472,
  draw((defs) => {
    const skyGradient = defs.radialGradient(
      [
        [0, '#8a6bff'],
        [0.45, '#4b3fc4'],
        [1, '#1d1650'],
      ],
      { center: [0.5, 0.46], radius: 0.6 },
    );
    // The remainders distribute the stars irregularly, but in the same way in every build.
    const stars = Array.from(
      { length: 70 },
      (_, i) =>
        `<circle cx="${(i * 197) % 640}" cy="${(i * 313) % 980}" r="${1.5 + (i % 3)}" fill="#fff" opacity="${0.35 + (i % 4) * 0.15}"/>`,
    );
    return `<rect width="640" height="1472" fill="${skyGradient}"/>${stars.join('')}
      <ellipse cx="320" cy="1180" rx="560" ry="330" fill="${defs.gradient('#4a3aa8', '#1a1344')}"/>
      <ellipse cx="320" cy="876" rx="236" ry="56" fill="#140d38" opacity=".5"/>
      <ellipse cx="320" cy="866" rx="230" ry="52" fill="${defs.gradient('#ffe98a', '#e58a12')}"/>
      <ellipse cx="320" cy="858" rx="208" ry="42" fill="#fff4d2"/><ellipse cx="320" cy="858" rx="150" ry="27" fill="#f5d78f"/>`;
  }),
  { pixelRatio: 1.25, file: 'fguibg/lottery/HuoDeDi.png' },
);

export default [resonance, shelf, newHero] satisfies SvgImage[];
