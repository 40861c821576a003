import { CastleUpgradeModule } from './building';
import { CastleModule } from './castle';
import { CastleUnlockSkillModule, CastleUpgradeSkillModule } from './skills';

export const castleModules = {
  CastleModule,
  CastleUpgradeModule,
  CastleUpgradeSkillModule,
  CastleUnlockSkillModule,
};
