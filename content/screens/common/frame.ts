// Upper and lower edge of menus that fill the screen.

import { draw, INK, picture } from '../../art/svg';
import { box } from '../../kit/shapes';

/** Screens with a camera leave free rows beyond both ends. */
export const FRAME_BEYOND = 110;
export const frame = (height: number, edge: 'top' | 'bottom') =>
  picture(
    648,
    height + FRAME_BEYOND,
    draw((paint) => {
      const y = edge === 'top' ? -40 : 0;
      const full = height + FRAME_BEYOND + 40;
      return `
        ${box(0, y, 648, full, 24, INK)}${box(4, y + 4, 640, full - 8, 20, edge === 'top' ? '#1a1440' : '#b9b8f7')}
        ${box(4, y + (edge === 'top' ? 4 : 7), 640, full - (edge === 'top' ? 13 : 11), 20, paint('#4f48a8', '#2a2261'))}`;
    }),
  );
