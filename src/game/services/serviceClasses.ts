// All service classes, by their names in the service table.

import type { ServiceBase } from '../../framework/services/serviceBase';
import { BattleEventService } from './battle/battleEventService';
import { ChallengeService } from './battle/challengeService';
import { LevelService } from './battle/levelService';
import { BattleRogueSkillService, ChallengeAbyssService } from './battle/towerServices';
import { SignInService } from './daily/signInService';
import { TaskService } from './daily/taskService';
import { WeeklyTargetService } from './daily/weeklyTargetService';
import { EquipService } from './equip/equipService';
import { GemService } from './equip/gemService';
import { HandbookService } from './growth/handbookService';
import { HeroTacticsService } from './growth/heroTacticsService';
import { MedalService } from './growth/medalService';
import { HeroService } from './hero/heroService';
import { AdventureService } from './home/adventureService';
import { BartenderService } from './home/bartenderService';
import { CastleService } from './home/castleService';
import { MineCaveService } from './home/mineCaveService';
import { SoldierStoreService } from './home/soldierStoreService';
import { LobbyService } from './lobby/lobbyService';
import { LotteryService } from './lottery/lotteryService';
import { BuffItemService, HeadFrameService, HeadService } from './material/expiringServices';
import { FashionService } from './material/fashionService';
import { BasicItemService, MoneyService, TreasureChestService } from './material/stackableServices';
import { ModuleOpenService } from './moduleOpenService';
import { AllActivityOpenService } from './offers/activityOpenService';
import { FashionBuyService } from './offers/fashionBuyService';
import { FirstPayService } from './offers/firstPayService';
import { GemGobletService } from './offers/gemGobletService';
import { GiftActivityService } from './offers/giftActivityService';
import { PermitsService } from './offers/permitsService';
import { LevelGiftService, PushGiftService } from './offers/timedPacks';
import { BuyStaminaService } from './player/buyStaminaService';
import { GuideService } from './player/guideService';
import { PreviewAwardService, PropInformationService } from './player/popupServices';
import { ProtocolService } from './player/protocolService';
import { SettingService } from './player/settingService';
import { StrategyService } from './player/strategyService';
import { UserDataService } from './player/userDataService';
import { FurnaceService } from './research/furnaceService';
import { BillService } from './shop/billService';
import { BuyGoodsService } from './shop/buyGoodsService';
import { PrivilegeCardService } from './shop/privilegeCardService';
import { ShopService } from './shop/shopService';
import { ChatService } from './social/chatService';
import { FriendService } from './social/friendService';
import { MailService } from './social/mailService';
import { PlayerChicService } from './social/playerChicService';
import { RankService } from './social/rankService';
import { DailyShareService, DesktopShareService, EntryRewardService } from './social/shareServices';

export const serviceClasses = {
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
  LobbyService,
  BillService,
  ShopService,
  PrivilegeCardService,
  TaskService,
  SignInService,
  WeeklyTargetService,
  GiftActivityService,
  AllActivityOpenService,
  FirstPayService,
  FashionBuyService,
  EquipService,
  GemService,
  GemGobletService,
  MedalService,
  HandbookService,
  HeroTacticsService,
  FurnaceService,
  LotteryService,
  MineCaveService,
  BartenderService,
  SoldierStoreService,
  AdventureService,
  ChatService,
  FriendService,
  RankService,
  MailService,
  PlayerChicService,
  DailyShareService,
  DesktopShareService,
  EntryRewardService,
  PermitsService,
  LevelGiftService,
  PushGiftService,
  BuyGoodsService,
} satisfies Record<string, new () => ServiceBase>;

type ServiceInstances = {
  [Name in keyof typeof serviceClasses]: InstanceType<(typeof serviceClasses)[Name]>;
};
declare module '../registry/serviceNames' {
  interface Services extends ServiceInstances {}
}
