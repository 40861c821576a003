// The biomes of the campaign. Never reorder them, because levels refer to them by index.

import { aurora } from './aurora';
import { bamboo } from './bamboo';
import { beach } from './beach';
import type { Biome } from './biome';
import { clockwork } from './clockwork';
import { coralReef } from './coralReef';
import { crystalCave } from './crystalCave';
import { desert } from './desert';
import { graveyard } from './graveyard';
import { lanternMarket } from './lanternMarket';
import { lava } from './lava';
import { lotusPond } from './lotusPond';
import { maples } from './maple';
import { meadow } from './meadow';
import { moonOasis } from './moonOasis';
import { mushrooms } from './mushrooms';
import { nightCity } from './nightCity';
import { sakura } from './sakura';
import { skyRuins } from './skyRuins';
import { snow } from './snow';
import { wheat } from './wheat';

export const BIOMES = {
  meadow,
  maples,
  snow,
  desert,
  lava,
  nightCity,
  lotusPond,
  sakura,
  beach,
  mushrooms,
  bamboo,
  wheat,
  crystalCave,
  aurora,
  skyRuins,
  lanternMarket,
  moonOasis,
  coralReef,
  clockwork,
  graveyard,
} satisfies Record<string, Biome>;
