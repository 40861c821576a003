// Replaces content/world/avatars.ts in tests of the build, with a rectangle for each part.

import { rect } from '../shapes';

export { svgImage } from '../../../../../content/art/svg';

/** True if the test demands one mistake of each kind. */
const HAS_FAULT = Boolean(process.env.HAS_BROKEN_CONTENT);

const svg = (x: number, y: number, width: number, height: number, color = '#f0f'): string =>
  rect([0, 0], color, [x, y, width, height]).svg;
const clips = { idle: { ms: 1000 } };

export const roleCharacters = [
  ...(HAS_FAULT ? [{ id: 'ghost', kind: 'infantry' }] : []),
  { id: 'cat', kind: 'cavalry' },
  { id: 'dragon', kind: 'infantry', large: 'bosses' },
];
export const guestCharacters = [{ id: 'guest' }, ...(HAS_FAULT ? [{ id: 'guest' }] : [])];
export const drawingsOf = ({ id }: { id: string }, line: number) => {
  if (id === 'ghost') throw new Error('no body');
  return [
    { name: 'head', svg: svg(-20, -40, 30, 20) },
    { name: 'body', svg: svg(-10, -10, 20, 20 + 4 * line, '#0f0') },
  ];
};
const createSkeleton = (_design: object, skins: object) => ({ clips, skins });

export { createSkeleton as effectSkeleton, createSkeleton as skeletonOf };
export const findUnmatchedChannels = ({ path }: { path: string }) =>
  HAS_FAULT && path === 'battle/hit' ? ['battle/hit moves no piece'] : [];
export const HOUSES = {
  home: { svg: svg(-50, -30, 90, 60), clips, scale: 0.5, footY: 12 },
  shed: { svg: svg(-20, -20, 40, 40), clips, scale: 2 },
};
export const CASTLES = [{ svg: svg(-40, -40, 80, 80), clips, scale: 0.7, footY: 20 }];
export const battleEffects = [
  { path: 'battle/hit', parts: [{ slot: 'star', svg: svg(0, 0, 12, 6) }], clips },
];
/** The broken part is wider than the canvas. */
const RAY_WIDTH = HAS_FAULT ? 400 : 6;
export const screenEffects = [
  {
    path: 'ani/glow',
    parts: [{ slot: 'ray', svg: svg(0, 0, RAY_WIDTH, 12) }],
    clips,
    pixelRatio: 1,
  },
];
/** Distance that the square moves. In the broken animation, it leaves the canvas in the last frame. */
const SPIN_DISTANCE = HAS_FAULT ? 30 : 20;
export const frameAnimations = [
  {
    path: 'ani/mc/spin',
    size: [40, 20],
    blendMode: 'add',
    clips: {
      turn: {
        frames: 3,
        drawFrame: (progress: number) => svg(-15 + SPIN_DISTANCE * progress, -5, 10, 10),
      },
    },
  },
];
