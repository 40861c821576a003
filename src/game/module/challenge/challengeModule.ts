import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { GameModule } from '../../framework/gameModule';
import { serviceOf } from '../../framework/serviceMgr';
import type { ServiceName } from '../../services/serviceClasses';
import { ChallengeCntlr } from './challengeCntlr';

const WATCHED: [service: ServiceName, events: string[]][] = [
  ['HeroService', ['ME_MATERIAL_UPDATE', 'UP_HERO_DATA_UPDATE']],
  ['ModuleOpenService', ['MOE_NEW_MODULE_OPEN']],
  [
    'LevelService',
    ['START_REWARD_LIST_CHANGE', 'CHAPTER_REWARD_LIST_CHANGE', 'MAIN_LEVEL_START_INFO_CHANGE'],
  ],
  ['MedalService', ['MEDAL_UPDATA_INFO']],
];

export class ChallengeModule extends GameModule<ChallengeCntlr> {
  constructor() {
    super(ChallengeCntlr);
  }
  protected override onModuleListeners(method: ListenerMethod): void {
    for (const [service, events] of WATCHED)
      for (const event of events) serviceOf(service)[method](event, this.cntlr!.refreshView, this.cntlr);
  }
}
