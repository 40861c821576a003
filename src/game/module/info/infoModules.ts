import { ItemTipModule } from './itemTip';
import { ItemWayModule } from './itemWay';
import { MonsterTipModule } from './monsterTip';
import { PropInformationModule } from './propInformation';
import { SkillTipModule } from './skillTip';

export const infoModules = {
  ItemTipModule,
  ItemWayModule,
  SkillTipModule,
  MonsterTipModule,
  PropInformationModule,
};
