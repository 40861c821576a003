// For screens that no button opens yet. The client doesn't load them, but `npm run preview -- --game HeroInfo` shows
// one. To add a screen to the game, move it to `src/game/module/` and `moduleClasses.ts`, give it an ID, a row in the
// module table and a button, and remove its package from the list in tools/content/screens.ts.

import { EquipModule } from './equipHost';
import { HeroInfoModule } from './heroInfo';
import { LevelAwardModule } from './levelAward';
import { PlayerInfoModule } from './playerInfo';
import { EquipSmithingModule } from './smithing';

export const unshippedScreens = {
  EquipModule,
  EquipSmithingModule,
  HeroInfoModule,
  LevelAwardModule,
  PlayerInfoModule,
};
