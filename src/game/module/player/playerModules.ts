import { PlayerModule } from './player';
import { PlayerChicModule } from './playerChic';
import { SeePlayerModule } from './seePlayer';

export const playerModules = { PlayerModule, PlayerChicModule, SeePlayerModule };
