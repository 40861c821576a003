import { ItemTipModule } from './itemTip';
import { ItemWayModule } from './itemWay';
import { SkillTipModule } from './skillTip';

export const infoModules = { ItemTipModule, ItemWayModule, SkillTipModule };
