// Buildings of the outpost map, each with its own ground. The centre of the bottom edge is at (0, 0).

import { emoji } from './icons';
import { house } from './scenery';
import { draw, OUTLINE_COLOR, transform } from './svg';
import { chest } from './treasure';

const GROUND_COLORS = {
  sand: ['#fff0c0', '#e2b968', '#b98a4a'],
  grass: ['#b6ee78', '#6fc04a', '#47893a'],
  dusk: ['#b79bf0', '#7150b8', '#47307e'],
  stone: ['#dfe3f2', '#a3a9c6', '#6f7596'],
} as const;

/** Round piece of ground below an outpost. */
const drawGround = (kind: keyof typeof GROUND_COLORS): string => {
  const [top, bottom, side] = GROUND_COLORS[kind];
  return draw(
    (defs) => `
    <path d="M-84 -22 Q-84 14 0 18 Q84 14 84 -22Z" fill="${side}" stroke="${OUTLINE_COLOR}" stroke-width="5" stroke-linejoin="round"/>
    <ellipse cy="-22" rx="84" ry="28" fill="${defs.gradient(top, bottom)}" stroke="${OUTLINE_COLOR}" stroke-width="5"/>
    <ellipse cx="-12" cy="-28" rx="56" ry="14" fill="#fff" opacity=".18"/>`,
  );
};
/** Places an emoji with the centre of its bottom edge at (x, y). `hue` rotates its colours. */
const placeIcon = (
  name: string,
  size: number,
  { x, y, hue }: { x: number; y: number; hue?: number },
): string => transform(emoji(name, size, hue ? { recolor: { hue } } : {}), { x, y: y - size / 2 });

const caveEntrance = `<path d="M-20 -12 Q-24 -46 0 -48 Q24 -46 20 -12 Q0 -6 -20 -12Z" fill="#2a1838" stroke="${OUTLINE_COLOR}" stroke-width="4"/>
  <path d="M-25 -10 Q-30 -54 0 -55 Q30 -54 25 -10" fill="none" stroke="#b9794a" stroke-width="6" stroke-linecap="round"/>`;

export const OUTPOST_DRAWINGS = {
  bay: () =>
    drawGround('sand') +
    placeIcon('desert-island', 112, { x: -10, y: -8 }) +
    transform(chest('blue'), { x: 52, y: -18, scale: 0.68 }),
  darkTide: () =>
    drawGround('dusk') +
    placeIcon('mount-fuji', 108, { x: -8, y: -12, hue: 60 }) +
    placeIcon('crescent-moon', 40, { x: 46, y: -82 }) +
    placeIcon('ghost', 46, { x: 48, y: -8 }),
  forest: () =>
    drawGround('grass') +
    placeIcon('evergreen-tree', 82, { x: -40, y: -20 }) +
    placeIcon('evergreen-tree', 74, { x: 42, y: -22 }) +
    placeIcon('evergreen-tree', 100, { x: 2, y: -8 }) +
    placeIcon('mushroom', 32, { x: 50, y: -4 }),
  sawmill: () =>
    drawGround('grass') +
    placeIcon('hut', 94, { x: -22, y: -14 }) +
    placeIcon('wood', 58, { x: 44, y: -4 }) +
    placeIcon('axe', 42, { x: 34, y: -40 }),
  research: () =>
    drawGround('stone') +
    placeIcon('house', 98, { x: -18, y: -12 }) +
    placeIcon('alembic', 60, { x: 46, y: -6 }),
  mine: () =>
    drawGround('stone') +
    placeIcon('mountain', 124, { x: 0, y: -8 }) +
    transform(caveEntrance, { y: -2, scale: 0.95 }) +
    placeIcon('pick', 48, { x: 50, y: -6 }),
  camp: () => drawGround('grass') + placeIcon('camping', 116, { x: 0, y: -6 }),
  tower: () => drawGround('dusk') + transform(house('enemy'), { y: -20, scale: 0.6 }),
} as const;
export type OutpostKind = keyof typeof OUTPOST_DRAWINGS;

/** Locked outpost: grey, with a lock. */
export const lockedDrawing = (markup: string): string =>
  `<filter id="desaturate" x="-20%" y="-20%" width="140%" height="140%"><feColorMatrix type="saturate" values="0.12"/></filter>
   <g filter="url(#desaturate)" opacity=".9">${markup}</g>${placeIcon('locked', 52, { x: 0, y: -28 })}`;
