// Shapes in the sky of the popups' landscapes.

import { createSeededRandom } from '../svg';
import { ellipse, scatter } from './ground';

/** Draws stars down to the given height in px. */
export const starrySky = (height: number): string =>
  scatter(createSeededRandom(8), 40, { x: 0, y: 0, width: 552, height }, (x, y) =>
    ellipse(x, y, 1.2, 1.2, '#ffffff', 0.8),
  ).join('');
