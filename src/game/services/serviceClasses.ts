// The classes behind the names of the service table.

import type { ServiceBase } from '../../framework/services/serviceBase';
import { BattleEventService } from './battle/battleEventService';
import { ChallengeService } from './battle/challengeService';
import { LevelService } from './battle/levelService';
import { BattleRogueSkillService, ChallengeAbyssService } from './battle/towerServices';
import { CastleService } from './castleService';
import { HeroService } from './hero/heroService';
import {
  BasicItemService,
  BuffItemService,
  FashionService,
  HeadFrameService,
  HeadService,
  MoneyService,
  TreasureChestService,
} from './materialServices';
import { ModuleOpenService } from './moduleOpenService';
import {
  BuyStaminaService,
  GuideService,
  PreviewAwardService,
  PropInformationService,
  ProtocolService,
  SettingService,
  StrategyService,
} from './playerServices';
import { UserDataService } from './userDataService';

export const serviceClasses: Record<string, new () => ServiceBase> = {
  UserDataService,
  MoneyService,
  BasicItemService,
  HeadService,
  HeadFrameService,
  BuffItemService,
  TreasureChestService,
  ModuleOpenService,
  GuideService,
  FashionService,
  BuyStaminaService,
  PreviewAwardService,
  SettingService,
  ProtocolService,
  StrategyService,
  PropInformationService,
  BattleEventService,
  ChallengeService,
  LevelService,
  BattleRogueSkillService,
  ChallengeAbyssService,
  CastleService,
  HeroService,
};
