import { BartenderModule } from './bartender';
import { BartenderUpgradeModule } from './favour';

export const bartenderModules = { BartenderModule, BartenderUpgradeModule };
