// For whoever wants one of these screens in the game: they are whole, and nothing opens them. With an id, a row in the
// module table and a button one of them goes to the other classes, and its package out of the list in
// tools/content/screens.ts. Until then players load nothing of them.

import { EquipSmithingModule } from './equip/smithing';
import { EquipModule } from './fullPanel/equipHost';
import { HeroInfoModule } from './hero/heroInfo';
import { LevelAwardModule } from './levelAward/levelAward';
import { PlayerInfoModule } from './player/playerInfo';

export const unopenedClasses = {
  EquipModule,
  EquipSmithingModule,
  HeroInfoModule,
  LevelAwardModule,
  PlayerInfoModule,
};
