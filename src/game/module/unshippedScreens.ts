// All below is unused so far, meant for screens that no button opens yet. The client doesn't load them, but `npm run
// preview -- --game HeroInfo` shows one. To add a screen to the game, give it an ID, a row in the module table and a
// button, move it to `moduleClasses.ts`, and remove its package from the list in tools/content/screens.ts.

import { EquipSmithingModule } from './equip/smithing';
import { EquipModule } from './fullPanel/equipHost';
import { HeroInfoModule } from './hero/heroInfo';
import { LevelAwardModule } from './levelAward/levelAward';
import { PlayerInfoModule } from './player/playerInfo';

export const unshippedScreens = {
  EquipModule,
  EquipSmithingModule,
  HeroInfoModule,
  LevelAwardModule,
  PlayerInfoModule,
};
