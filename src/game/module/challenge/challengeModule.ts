import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { GameModule } from '../../framework/gameModule';
import { ChallengeCntlr } from './challengeCntlr';

const WATCHED: [service: number, events: string[]][] = [
  [10378, ['ME_MATERIAL_UPDATE', 'UP_HERO_DATA_UPDATE']],
  [4, ['MOE_NEW_MODULE_OPEN']],
  [5, ['START_REWARD_LIST_CHANGE', 'CHAPTER_REWARD_LIST_CHANGE', 'MAIN_LEVEL_START_INFO_CHANGE']],
  [10371, ['MEDAL_UPDATA_INFO']],
];

export class ChallengeModule extends GameModule<ChallengeCntlr> {
  constructor() {
    super(ChallengeCntlr);
  }
  protected override onModuleListeners(method: ListenerMethod): void {
    for (const [service, events] of WATCHED)
      for (const event of events)
        this.setServiceListener(service, method, event, this.cntlr!.refreshView, this.cntlr);
  }
}
