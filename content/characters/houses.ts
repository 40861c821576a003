// Houses with animations: they idle, take damage and shake.

import { placeByDepth } from '../art/battlefield';
import { BIOMES } from '../art/biomes';
import { house } from '../art/scenery';
import { clip } from './clips';

const clips = {
  idle: clip(2400, { house: '0.5: scaleY 1.008' }),
  in: clip(420, { house: '0: y -30 scaleY 1.2 alpha 0 easeIn, 0.5: scaleY 0.9 easeOut, 0.7: scaleY 1.05' }),
  hit: clip(225, { house: '0.2: x -3 rotate -1.2, 0.5: x 3 rotate 1, 0.8: x -1' }),
  die: clip(400, { house: '0.3: x -4 rotate -2, 0.6: x 4 rotate 2, 1: alpha 0' }),
  win: clip(900, { house: '0.3: scaleY 1.04, 0.6: scaleY 0.98' }),
};

/**
 * Houses by avatar name. `footY` is the distance from the role's position down to the house's base. It keeps the
 * enemy's house below the bars at the top. Houses without `footY` only appear in the castle.
 */
export const HOUSES = {
  house: { svg: house('own'), clips, footY: 26, scale: 0.72 },
  enemyhouse: { svg: house('enemy'), clips, footY: 88, scale: 0.78 },
  grovehouse: { svg: house('grove'), clips, scale: 0.72 },
  icehouse: { svg: house('ice'), clips, scale: 0.72 },
  stormhouse: { svg: house('storm'), clips, scale: 0.72 },
};

/** The enemy's house in each biome. */
export const CASTLES = Object.values(BIOMES).map(({ enemyArea }) => ({
  ...HOUSES.enemyhouse,
  svg: house('enemy', enemyArea.house.roofCoverColors) + placeByDepth(enemyArea.house.objects),
}));
