// The lands of the campaign. Never reorder them, because levels refer to them by index.

import { desert } from './desert';
import type { Land } from './land';
import { lava } from './lava';
import { maples } from './maple';
import { meadow } from './meadow';
import { shadow } from './shadow';
import { snow } from './snow';

export const LANDS = { meadow, maples, snow, desert, lava, shadow } satisfies Record<string, Land>;
