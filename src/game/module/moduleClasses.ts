// The classes of all screens, by their name in the module table.

import type { GameModule } from '../registry/gameModule';
import type { ScreenName } from '../registry/screenTable';
import { AdventureModule } from './adventure/adventure';
import { AdventureHeroDispatchModule, AdventureQuickDispatchModule } from './adventure/dispatch';
import { AdventureBuildingsModule } from './adventure/outpost';
import { GetAwardModule } from './award/getAward';
import { ModuleOpenModule } from './award/moduleOpen';
import { PreviewAwardModule } from './award/previewAward';
import { BartenderModule } from './bartender/bartender';
import { BartenderUpgradeModule } from './bartender/friendship';
import { BattleResultModule } from './battleResult/battleResultModule';
import { BuyGoodsModule } from './buy/buyGoods';
import { BuyStaminaModule } from './buy/buyStamina';
import { CampaignModule } from './campaign/campaign';
import { CastleUpgradeModule } from './castle/building';
import { CastleModule } from './castle/castle';
import { CastleUnlockSkillModule, CastleUpgradeSkillModule } from './castle/skills';
import { ChallengeModule } from './challenge/challengeModule';
import { ChallengeAbyssModule } from './challengeAbyss/challengeAbyss';
import { ChapterRewardModule } from './chapterReward/chapterReward';
import { ChatModule } from './chat/chat';
import { AutoBattleModule } from './debug/autoBattle';
import { GmModule } from './debug/gm';
import { BodyEquipTipsModule } from './equip/bodyEquipTip';
import { EquipTipModule } from './equip/equipTip';
import { EquipPropertyModule, EquipRecycleModule, RoleEquipModule } from './equip/inventory';
import { FashionModule } from './fashion/fashion';
import { FashionSuccModule } from './fashion/newFashion';
import { FashionBuyModule } from './fashion/sale';
import { FriendApplyModule } from './friend/applications';
import { FriendModule } from './friend/friend';
import { FriendPhysicalModule } from './friend/gifts';
import { tabbedModules } from './fullPanel/tabbedScreens';
import { FurnaceBattleModule, FurnaceEcoModule } from './furnace/furnace';
import { FurnaceSpeedModule } from './furnace/speed';
import { GemMergeModule, RoleGemModule } from './gem/gemInventory';
import { GemTipsModule } from './gem/gemTip';
import { GemWashModule, RoleGemBookModule } from './gem/gemWash';
import { GiftModule } from './gift/gift';
import { GiftRechargeModule } from './gift/totalPayment';
import { HandbookModule } from './handbook/handbook';
import { HandbookRewardModule } from './handbook/rewards';
import { HeroFormationModule } from './hero/formationPicker';
import { HeroStarUpgradeModule } from './hero/heroDetail';
import { HeroShowModule } from './hero/heroShow';
import { HeroModule } from './hero/heroTeam';
import { HeroUpgradeModule } from './hero/heroUpgrade';
import { HeroRebirthModule } from './hero/rebirth';
import { HeroResonanceModule } from './hero/resonance';
import { HeroStarUpSuccModule } from './hero/starUpSucc';
import { HeroRootModule } from './heroRoot/heroRoot';
import { ItemTipModule } from './info/itemTip';
import { ItemWayModule } from './info/itemWay';
import { MonsterTipModule } from './info/monsterTip';
import { PropInformationModule } from './info/propInformation';
import { SkillTipModule } from './info/skillTip';
import { LevelGiftModule } from './levelGift/levelGift';
import { LevelHelpModule } from './levelHelp/levelHelp';
import { LevelInfoModule } from './levelInfo/levelInfo';
import { LevelSweepModule } from './levelSweep/levelSweep';
import { LobbyModule } from './lobby/lobbyModule';
import { LotteryModule } from './lottery/lottery';
import { LotteryShowModule } from './lottery/lotteryShow';
import { LotteryProbabilityModule } from './lottery/probabilities';
import { LotteryTreasureModule } from './lottery/treasure';
import { MailModule } from './mail/mail';
import { MailDetailModule } from './mail/mailDetail';
import { MedalModule, MedalTotalModule, MedalUpgradeSuccModule } from './medal/medal';
import { MineCaveModule } from './mineCave/mineCave';
import { FirstPayGifModule, FirstPayModule } from './offers/firstPay';
import { GemGobletModule } from './offers/gemGoblet';
import { PushGiftModule } from './offers/pushGift';
import { MonthCardModule } from './paidCards/monthCard';
import { PrivilegeCardModule } from './paidCards/privilegeCard';
import { PhysicalPermitsModule } from './pass/pass';
import { PhysicalPermitsBuyModule } from './pass/passBuy';
import { PlayerModule } from './player/player';
import { PlayerChicModule } from './player/playerChic';
import { SeePlayerModule } from './player/seePlayer';
import { RankModule } from './rank/rank';
import { RogueSkillFetterModule } from './rogueSkill/cardCombinations';
import { BattleRogueSkillModule } from './rogueSkill/rogueSkills';
import { BattleRogueSkillTreeModule } from './rogueSkill/skillTree';
import { RoleRootModule } from './role/roleRoot';
import { GameNoticeModule, ProtocolModule } from './setting/documents';
import { RenameConfirmModule } from './setting/names';
import { RuleModule } from './setting/rule';
import { SettingModule } from './setting/setting';
import { SuggestModule } from './setting/suggest';
import { DailyShareModule, DesktopShareModule, EntryRewardModule } from './share/share';
import { ShopModule } from './shop/shop';
import { SignInModule } from './signIn/signIn';
import { SoldierStoreModule } from './soldierStore/soldierStore';
import { StrategyModule } from './strategy/strategy';
import { HeroTacticsModule } from './tactics/heroTactics';
import { TacticsUpForamtionModule } from './tactics/replaceTactic';
import { TacticsModule } from './tactics/tacticsPage';
import { TacticsUpgradeModule } from './tactics/tacticsUpgrade';
import { HeroTacticsSuccModule } from './tactics/wonTactic';
import { TaskModule } from './task/task';
import { WeeklyTargetScoreModule } from './weekly/score';
import { WeeklyTargetModule } from './weekly/weekly';

export const moduleClasses = {
  LobbyModule,
  ChallengeModule,
  GetAwardModule,
  PreviewAwardModule,
  ModuleOpenModule,
  BattleResultModule,
  ...tabbedModules,
  RoleRootModule,
  SoldierStoreModule,
  PlayerModule,
  PlayerChicModule,
  SeePlayerModule,
  MedalModule,
  MedalTotalModule,
  MedalUpgradeSuccModule,
  GemGobletModule,
  RoleGemModule,
  GemMergeModule,
  GemTipsModule,
  GemWashModule,
  RoleGemBookModule,
  RoleEquipModule,
  EquipPropertyModule,
  EquipRecycleModule,
  EquipTipModule,
  BodyEquipTipsModule,
  BartenderModule,
  BartenderUpgradeModule,
  FurnaceEcoModule,
  FurnaceBattleModule,
  FurnaceSpeedModule,
  ItemTipModule,
  ItemWayModule,
  SkillTipModule,
  MonsterTipModule,
  PropInformationModule,
  CastleModule,
  CastleUpgradeModule,
  CastleUpgradeSkillModule,
  CastleUnlockSkillModule,
  HeroRootModule,
  HeroModule,
  HeroFormationModule,
  HeroStarUpgradeModule,
  HeroStarUpSuccModule,
  HeroShowModule,
  HeroResonanceModule,
  HeroRebirthModule,
  HeroUpgradeModule,
  HandbookModule,
  HandbookRewardModule,
  FashionModule,
  FashionBuyModule,
  FashionSuccModule,
  LevelInfoModule,
  LevelHelpModule,
  LevelSweepModule,
  ChapterRewardModule,
  ChallengeAbyssModule,
  CampaignModule,
  MineCaveModule,
  LevelGiftModule,
  AdventureModule,
  AdventureBuildingsModule,
  AdventureHeroDispatchModule,
  AdventureQuickDispatchModule,
  BuyGoodsModule,
  BuyStaminaModule,
  MailModule,
  MailDetailModule,
  TaskModule,
  ShopModule,
  RankModule,
  SettingModule,
  RenameConfirmModule,
  RuleModule,
  SignInModule,
  ProtocolModule,
  GameNoticeModule,
  SuggestModule,
  BattleRogueSkillModule,
  BattleRogueSkillTreeModule,
  RogueSkillFetterModule,
  LotteryModule,
  LotteryProbabilityModule,
  LotteryShowModule,
  LotteryTreasureModule,
  StrategyModule,
  HeroTacticsModule,
  HeroTacticsSuccModule,
  TacticsModule,
  TacticsUpgradeModule,
  TacticsUpForamtionModule,
  FriendModule,
  FriendApplyModule,
  FriendPhysicalModule,
  ChatModule,
  MonthCardModule,
  PrivilegeCardModule,
  PhysicalPermitsModule,
  PhysicalPermitsBuyModule,
  GiftRechargeModule,
  FirstPayModule,
  FirstPayGifModule,
  PushGiftModule,
  WeeklyTargetModule,
  WeeklyTargetScoreModule,
  GiftDailyModule: GiftModule,
  GiftWeeklyModule: GiftModule,
  GiftMonthlyModule: GiftModule,
  DailyShareModule,
  DesktopShareModule,
  EntryRewardModule,
  GmModule,
  AutoBattleModule,
} satisfies Record<`${ScreenName}Module`, new () => GameModule>;

declare module '../registry/screenArgs' {
  interface ScreenRegistry {
    classes: typeof moduleClasses;
  }
}
