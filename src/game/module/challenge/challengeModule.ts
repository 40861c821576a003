import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { GameModule } from '../../registry/gameModule';
import { toggleListeners } from '../../registry/serviceMgr';
import type { ServiceEventList } from '../../registry/serviceNames';
import { ChallengeCntlr } from './challengeCntlr';

const REFRESH_EVENTS: readonly ServiceEventList[] = [
  ['HeroService', 'ME_MATERIAL_UPDATE', 'UP_HERO_DATA_UPDATE'],
  ['ModuleOpenService', 'MOE_NEW_MODULE_OPEN'],
  ['LevelService', 'START_REWARD_LIST_CHANGE', 'CHAPTER_REWARD_LIST_CHANGE', 'MAIN_LEVEL_START_INFO_CHANGE'],
  ['MedalService', 'MEDAL_UPDATA_INFO'],
];

/** The home page of the lobby, from which the player starts levels. */
export class ChallengeModule extends GameModule<ChallengeCntlr> {
  constructor() {
    super(ChallengeCntlr);
  }
  protected override onModuleListeners(method: ListenerMethod): void {
    toggleListeners(REFRESH_EVENTS, method, this.cntlr!.refreshView, this.cntlr);
  }
}
