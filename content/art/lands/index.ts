// The lands through which the chapters lead. Levels know the picture of their land by its place in this list.

import { desert } from './desert';
import type { Land } from './land';
import { lava } from './lava';
import { maples } from './maple';
import { meadow } from './meadow';
import { shadow } from './shadow';
import { snow } from './snow';

export const LANDS = { meadow, maples, snow, desert, lava, shadow } satisfies Record<string, Land>;
