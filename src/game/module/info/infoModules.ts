import { ItemTipModule } from './itemTip';
import { ItemWayModule } from './itemWay';
import { PropInformationModule } from './propInformation';
import { SkillTipModule } from './skillTip';

export const infoModules = { ItemTipModule, ItemWayModule, SkillTipModule, PropInformationModule };
