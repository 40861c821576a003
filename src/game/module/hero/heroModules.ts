import { HeroFormationModule } from './formationPicker';
import { HeroStarUpgradeModule } from './heroDetail';
import { HeroShowModule } from './heroShow';
import { HeroModule } from './heroTeam';
import { HeroUpgradeModule } from './heroUpgrade';
import { HeroRebirthModule } from './rebirth';
import { HeroResonanceModule } from './resonance';
import { HeroStarUpSuccModule } from './starUpSucc';

export const heroModules = {
  HeroModule,
  HeroFormationModule,
  HeroStarUpgradeModule,
  HeroStarUpSuccModule,
  HeroShowModule,
  HeroResonanceModule,
  HeroRebirthModule,
  HeroUpgradeModule,
};
