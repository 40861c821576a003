import { FurnaceBattleModule, FurnaceEcoModule } from './furnace';
import { FurnaceSpeedModule } from './speed';

export const furnaceModules = { FurnaceEcoModule, FurnaceBattleModule, FurnaceSpeedModule };
