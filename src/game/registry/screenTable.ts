// All screens and services of the game, in the order in which they start. A module is a screen with its controller, and
// opens by its `FeatureId`.

import { FeatureId } from '../../data/features';
import type { ServiceName } from './serviceNames';

type FeatureName = keyof typeof FeatureId;
interface ScreenOptions<Service> {
  /** Module whose panel contains this one. By default it has its own panel. */
  parent?: FeatureName;
  /**
   * Service that starts with the module, and has the same ID. `StatelessService` stands for one without data or
   * functions.
   */
  service?: Service;
}
const screen = <Name extends FeatureName, Service extends ServiceName | 'StatelessService' | null = null>(
  name: Name,
  { parent, service = null as Service }: ScreenOptions<Service> = {},
) => ({ name, id: FeatureId[name], parent: parent ? FeatureId[parent] : null, service });

export const screenTable = [
  screen('Lobby', { service: 'LobbyService' }),
  screen('Challenge', { parent: 'Lobby', service: 'ChallengeService' }),
  screen('HeroRoot', { parent: 'Lobby' }),
  screen('Hero', { parent: 'HeroRoot', service: 'HeroService' }),
  screen('RoleRoot', { parent: 'Lobby' }),
  screen('RoleEquip', { parent: 'RoleRoot' }),
  screen('HeroTactics', { service: 'HeroTacticsService' }),
  screen('Tactics', { parent: 'RoleRoot' }),
  screen('RoleGem', { parent: 'RoleRoot' }),
  screen('HeroStarUpgrade'),
  screen('HeroUpgrade', { service: 'StatelessService' }),
  screen('HeroFormation', { service: 'StatelessService' }),
  screen('HeroResonance', { service: 'StatelessService' }),
  screen('HeroRebirth', { service: 'StatelessService' }),
  screen('Adventure', { parent: 'Lobby', service: 'AdventureService' }),
  screen('AdventureBuildings', { service: 'StatelessService' }),
  screen('AdventureHeroDispatch', { service: 'StatelessService' }),
  screen('AdventureQuickDispatch', { service: 'StatelessService' }),
  screen('RenameConfirm'),
  screen('HeroStarUpSucc'),
  screen('Castle', { parent: 'Lobby', service: 'CastleService' }),
  screen('CastleUpgrade'),
  screen('FullPanel'),
  screen('GetAward'),
  screen('Shop', { parent: 'Lobby', service: 'ShopService' }),
  screen('Summon'),
  screen('MonsterTip'),
  screen('LevelInfo'),
  screen('Chapter'),
  screen('ChapterReward', { parent: 'Chapter' }),
  screen('LevelSweep'),
  screen('Lottery', { parent: 'Summon', service: 'LotteryService' }),
  screen('LotteryTreasure', { parent: 'Summon' }),
  screen('LotteryShow'),
  screen('HeroShow'),
  screen('LotteryProbability'),
  screen('MineCave', { service: 'MineCaveService' }),
  screen('Rule'),
  screen('ItemTip'),
  screen('BuyGoods', { service: 'BuyGoodsService' }),
  screen('Task', { service: 'TaskService' }),
  screen('Player', { service: 'StatelessService' }),
  screen('SeePlayer'),
  screen('PlayerChic', { service: 'PlayerChicService' }),
  screen('BuyStamina', { service: 'BuyStaminaService' }),
  screen('SignIn', { service: 'SignInService' }),
  screen('BattleResult'),
  screen('CastleUpgradeSkill'),
  screen('CastleUnlockSkill'),
  screen('Smithing'),
  screen('PreviewAward', { service: 'PreviewAwardService' }),
  screen('FurnaceBattle', { parent: 'Smithing', service: 'FurnaceService' }),
  screen('FurnaceEco', { parent: 'Smithing' }), // Research for the economy.
  screen('FurnaceSpeed'),
  screen('WeeklyTarget', { service: 'WeeklyTargetService' }),
  screen('WeeklyTargetScore'),
  screen('Mail', { service: 'MailService' }),
  screen('MailDetail'),
  screen('Activity'),
  screen('Suggest'),
  screen('ModuleOpen'),
  screen('GiftDaily', { parent: 'Activity' }),
  screen('GiftWeekly', { parent: 'Activity' }),
  screen('GiftMonthly', { parent: 'Activity' }),
  screen('GiftRecharge', { parent: 'Activity' }),
  screen('Permits', { service: 'PermitsService' }), // Battle passes.
  screen('FirstPay', { service: 'FirstPayService' }),
  screen('FirstPayGif'),
  screen('Rank', { service: 'RankService' }),
  screen('Setting', { service: 'SettingService' }),
  screen('Protocol', { service: 'ProtocolService' }),
  screen('GameNotice', { service: 'StatelessService' }),
  screen('LevelGift', { service: 'LevelGiftService' }),
  screen('SoldierStore', { service: 'SoldierStoreService' }),
  screen('PhysicalPermits', { parent: 'Permits' }),
  screen('PhysicalPermitsBuy'),
  screen('PushGift', { service: 'PushGiftService' }),
  screen('GemGoblet', { service: 'GemGobletService' }),
  screen('Campaign', { service: 'StatelessService' }), // Leads to the tower, not to the levels.
  screen('RogueSkillFetter'),
  screen('Strategy', { service: 'StrategyService' }),
  screen('MedalRoot'),
  screen('Medal', { parent: 'MedalRoot', service: 'MedalService' }),
  screen('MedalUpgradeSucc'),
  screen('MedalTotal'),
  screen('ChallengeAbyss'),
  screen('SkillTip'),
  screen('ItemWay'),
  screen('Handbook', { service: 'HandbookService' }),
  screen('HandbookReward'),
  screen('HeroTacticsSucc'),
  screen('PrivilegeCard'),
  screen('DailyShare', { service: 'DailyShareService' }),
  screen('PropInformation', { service: 'PropInformationService' }),
  screen('BattleRogueSkill', { service: 'BattleRogueSkillService' }),
  screen('BattleRogueSkillTree'),
  screen('Attendant'),
  screen('Bartender', { parent: 'Attendant' }),
  screen('BartenderUpgrade'),
  screen('GemTips'),
  screen('GemMerge'),
  screen('GemWash'),
  screen('EquipTip'),
  screen('BodyEquipTips'),
  screen('EquipRecycle'),
  screen('Fashion', { parent: 'FashionRoot' }),
  screen('TacticsUpgrade'),
  screen('TacticsUpForamtion'),
  screen('FashionRoot'),
  screen('FashionSucc'),
  screen('EntryReward', { service: 'EntryRewardService' }),
  screen('FashionBuy', { service: 'FashionBuyService' }),
  screen('MonthCard'),
  screen('LevelHelp'),
  screen('EquipProperty'),
  screen('RoleGemBook'),
  screen('DesktopShare', { service: 'DesktopShareService' }),
  screen('Chat', { service: 'ChatService' }),
  screen('Friend', { service: 'FriendService' }),
  screen('FriendApply'),
  screen('FriendPhysical'),
];

/** Developer screens, available only with the URL parameter `debug=1`. */
export const debugScreens = [screen('Gm'), screen('AutoBattle')];

export type ScreenName = (typeof screenTable)[number]['name'] | (typeof debugScreens)[number]['name'];

/** Services that start before all modules are created. */
export const coreServices = {
  UserDataService: FeatureId.UserData,
  MoneyService: FeatureId.Money,
  BasicItemService: FeatureId.BasicItem,
  BillService: FeatureId.Bill,
  HeadService: FeatureId.Head,
  HeadFrameService: FeatureId.HeadFrame,
  BuffItemService: FeatureId.BuffItem,
  TreasureChestService: FeatureId.TreasureChest,
  LevelService: FeatureId.Level,
  ModuleOpenService: FeatureId.ModuleOpen,
  BattleEventService: FeatureId.BattleEvent,
  GiftActivityService: FeatureId.GiftActivity,
  AllActivityOpenService: FeatureId.AllActivityOpen,
  PrivilegeCardService: FeatureId.PrivilegeCardService,
  GuideService: FeatureId.Guide,
  EquipService: FeatureId.Equip,
  GemService: FeatureId.Gem,
  FashionService: FeatureId.Fashion,
  BartenderService: FeatureId.Bartender,
  ChallengeAbyssService: FeatureId.ChallengeAbyss,
} satisfies { [Name in ServiceName]?: FeatureId };

type StartedService = (typeof screenTable)[number]['service'] & string;
/** ID of each service. A service that never starts is a type error. */
export const serviceIds: Record<ServiceName, FeatureId> = {
  ...coreServices,
  ...(Object.fromEntries(screenTable.map(({ service, id }) => [service, id])) as Record<
    StartedService,
    FeatureId
  >),
};
