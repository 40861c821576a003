import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { GameModule } from '../../framework/gameModule';
import { toggleListeners } from '../../framework/serviceMgr';
import type { ServiceEventList } from '../../framework/serviceNames';
import { ChallengeCntlr } from './challengeCntlr';

const REFRESH_EVENTS: readonly ServiceEventList[] = [
  ['HeroService', 'MATERIALS_CHANGED', 'TEAM_CHANGED'],
  ['ModuleOpenService', 'FEATURES_UNLOCKED'],
  ['LevelService', 'STAR_REWARDS_CHANGED', 'CHAPTER_REWARDS_CHANGED', 'LEVEL_STARS_CHANGED'],
  ['MedalService', 'MEDALS_CHANGED'],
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
