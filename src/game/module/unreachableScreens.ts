// Unused so far: for whoever wants one of these screens in the game. They are whole, but nothing
// opens them, and players load nothing of them; `npm run preview -- --film HeroInfo` shows them. To open one, give it
// an id, a row in the module table and a button, put it among the other classes, and take its package out of the list
// in tools/content/screens.ts.

import { EquipSmithingModule } from './equip/smithing';
import { EquipModule } from './fullPanel/equipHost';
import { HeroInfoModule } from './hero/heroInfo';
import { LevelAwardModule } from './levelAward/levelAward';
import { PlayerInfoModule } from './player/playerInfo';

export const unreachableScreens = {
  EquipModule,
  EquipSmithingModule,
  HeroInfoModule,
  LevelAwardModule,
  PlayerInfoModule,
};
