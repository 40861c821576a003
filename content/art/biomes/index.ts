// The biomes of the campaign. Never reorder them, because levels refer to them by index.

import type { Biome } from './biome';
import { desert } from './desert';
import { lava } from './lava';
import { maples } from './maple';
import { meadow } from './meadow';
import { nightCity } from './nightCity';
import { snow } from './snow';

export const BIOMES = { meadow, maples, snow, desert, lava, nightCity } satisfies Record<string, Biome>;
