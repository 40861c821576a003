// States in which each screen is captured. Screens that aren't listed are opened without arguments by the `endgame`
// player.

import { BonusItem, BonusWrapper } from '../../src/base/bonus';
import { VentureType } from '../../src/data/adventureData';
import { FeatureId } from '../../src/data/features';
import { LevelData } from '../../src/data/levelData';
import type { UIObject } from '../../src/engine/ui/uiObject';
import type { serviceOf } from '../../src/game/registry/serviceMgr';
import type { PlayerStage } from './players';

/** API of the running game for screen variants. */
export interface Game {
  service: typeof serviceOf;
  open(id: FeatureId, data?: unknown): void;
}

/**
 * Feature IDs for screens that no button opens. Only the tools register them. Arbitrary IDs start at 90001,
 * which no feature uses.
 */
const unshippedIds = {
  Equip: 351,
  EquipSmithing: 352,
  HeroInfo: 90001,
  LevelAward: 90002,
  PlayerInfo: 90003,
};
export type UnshippedName = keyof typeof unshippedIds;
export const unshippedNames = Object.keys(unshippedIds) as UnshippedName[];
export const idOf = (name: string): FeatureId =>
  ({ ...FeatureId, ...unshippedIds })[name as UnshippedName] as FeatureId;

/** Without any properties, the `endgame` player opens the screen without an argument. */
export interface ScreenVariant {
  /** Suffix of the screenshot's name, if a screen has several states. */
  name?: string;
  player?: PlayerStage;
  /** Returns the argument to open the screen with. */
  getArgument?: (game: Game) => unknown;
  /** Opens the screen in another way. */
  openScreen?: (game: Game) => unknown;
  /** Objects to click afterwards, or "text=…" for HTML buttons. */
  clicks?: string[];
  /** Delay before the screenshot, for animations whose end matters. */
  delayMs?: number;
}

const withData = (data: unknown): ScreenVariant => ({ getArgument: () => data });
const parseItem = (text: string): BonusItem => BonusItem.parseFromString(text)!;
const rewards = (text: string): BonusWrapper => BonusWrapper.parseOrEmpty(text);

/** Reward texts have the format "type:ID:count#…". */
const SAMPLE_REWARD = '1:1:1286400#2:101:186500#2:3:12#10:11:1#1:2:120';
/** Heroes of all qualities that a lottery can grant. */
const SAMPLE_RECRUITS = '6:101:1#6:201:1#6:202:1#6:104:1#6:302:1#6:105:1#6:401:1#6:106:1#6:203:1#6:502:1';
/** Argument of the result screen. `record` contains the damage of each hero. */
const createBattleEnd = (win: boolean) => ({
  type: 1,
  rewards: rewards(`${SAMPLE_REWARD}#2:4:52#2:5:52#2:21:2`),
  endTime: 145_000,
  houseHpPer: win ? 100 : 0,
  win,
  callback() {},
  star: win ? 3 : 0,
  rogueJobSkillCards: { 1: [101, 102], 2: [201] },
  record: {
    101: { 0: 24_246_300 },
    201: { 0: 3_175_900 },
    301: { 0: 128_000 },
    401: { 0: 1_280_000 },
    501: { 0: 643_200 },
  },
});

const getHero = ({ service }: Game, index = 0) => service('HeroService').allHeroList[index];
const getFirstTactic = ({ service }: Game) => service('HeroTacticsService').tacticsInfoList[0];
const unlockedTactic = ({ service }: Game) =>
  service('HeroTacticsService').tacticsInfoList.find(({ unlock }) => unlock);
const getCastleBuilding = ({ service }: Game, type: number) => service('CastleService').castleMapInfo[type];
const getCardSkill = ({ service }: Game) => service('BattleRogueSkillService').getRogueSkillInfosByJob(1)[1];

/** Position that tooltips point at. */
const getTooltipPosition = () => ({ x: 320, y: 620 });
/** Minimal object for a tooltip to point at. */
const TOOLTIP_TARGET = {
  width: 0,
  height: 0,
  localToGlobal: getTooltipPosition,
  displayObject: { localToGlobalEx: getTooltipPosition },
} as unknown as UIObject;

/** Opens the player's public profile. */
const createProfileVariant = (module: string): ScreenVariant => ({
  openScreen({ service, open }) {
    const users = service('UserDataService');
    users.ReqUserInfo(users.userInfoData!.userUID, (detail: unknown) => open(idOf(module), detail));
  },
});

const screenVariants: Partial<Record<keyof typeof FeatureId | UnshippedName, ScreenVariant[]>> = {
  Challenge: [{ player: 'new' }, { player: 'midgame' }, {}],
  Hero: [{ player: 'midgame' }, {}],
  HeroStarUpgrade: [
    { getArgument: getHero },
    { name: 'long texts', getArgument: (game) => getHero(game, /* index */ 7) },
    {
      name: 'not in the team',
      getArgument: ({ service }) =>
        service('HeroService').allHeroList.find(({ inCurrBattle }) => !inCurrBattle),
    },
    { name: 'preview', getArgument: ({ service }) => service('HeroService').previewHero(101) },
  ],
  HeroFormation: [{ getArgument: getHero }],
  HeroRebirth: [{ getArgument: getHero }],
  HeroStarUpSucc: [
    { getArgument: getHero },
    {
      name: 'over the hero',
      openScreen: (game) => game.open(FeatureId.HeroStarUpgrade, getHero(game)),
      clicks: ['btn_star_up'],
      delayMs: 1500,
    },
  ],
  HeroShow: [
    { getArgument: ({ service }) => [...service('HeroService').materialsId2Map.values()].slice(5, 7) },
  ],
  HeroTacticsSucc: [{ getArgument: unlockedTactic }],
  TacticsUpgrade: [{ getArgument: getFirstTactic }, { name: 'unlocked', getArgument: unlockedTactic }],
  TacticsUpForamtion: [{ getArgument: getFirstTactic }],
  AdventureBuildings: [withData(1), { player: 'midgame', getArgument: () => VentureType.FMC }],
  AdventureHeroDispatch: [withData(1)],
  RenameConfirm: [withData({ type: 1, changeNameCost: '1:2:200', callBack() {} })],
  CastleUpgrade: [
    { player: 'midgame', getArgument: (game) => getCastleBuilding(game, 1) },
    { getArgument: (game) => getCastleBuilding(game, 1) },
    { name: 'house', getArgument: (game) => getCastleBuilding(game, 6) },
  ],
  CastleUpgradeSkill: [
    {
      getArgument: (game) => getCastleBuilding(game, 6).unlockCfgList.find(({ unlockSkill }) => unlockSkill),
    },
  ],
  GetAward: [withData(rewards(SAMPLE_REWARD))],
  MonsterTip: [withData(2001)],
  Lottery: [{}, { name: 'ten draws', clicks: ['btn_10'], delayMs: 10000 }],
  LotteryTreasure: [{}, { name: 'ten draws', clicks: ['btn_10'], delayMs: 7000 }],
  LotteryShow: [{ ...withData(rewards(SAMPLE_RECRUITS)), delayMs: 8000 }],
  LotteryProbability: [withData(1)],
  Rule: [withData(FeatureId.MineCave), { name: 'short text', getArgument: () => FeatureId.Attendant }],
  ItemTip: [withData(parseItem('2:3:1'))],
  ItemWay: [withData(parseItem('1:1:1'))],
  BuyGoods: [{ openScreen: ({ service }) => service('BuyGoodsService').buy('2:3:1', '1:2:80', null) }],
  SeePlayer: [createProfileVariant('SeePlayer')],
  PlayerInfo: [createProfileVariant('PlayerInfo')],
  HeroInfo: [
    { getArgument: getHero },
    { player: 'midgame', getArgument: getHero },
    { name: 'preview', getArgument: ({ service }) => service('HeroService').previewHero(101) },
  ],
  // Captured as a tab of its parent.
  EquipSmithing: [],
  BattleResult: [
    withData(createBattleEnd(/* win */ true)),
    { name: 'lost', getArgument: () => createBattleEnd(/* win */ false) },
  ],
  Rank: [{ openScreen: ({ service }) => service('RankService').openRankModule() }],
  LevelHelp: [{ openScreen: ({ service }) => service('LevelService').openLevelOpen(200) }],
  FurnaceSpeed: [withData(1)],
  MailDetail: [{ getArgument: ({ service }) => service('MailService').getMailList()[0] }],
  Protocol: [withData(0)],
  GameNotice: [withData({ notice: '亲爱的城主：\n今晚 22:00 维护半小时。' })],
  MedalUpgradeSucc: [{ getArgument: ({ service }) => service('MedalService').getMedalInfo()[3] }],
  SkillTip: [withData({ id: 1012, level: 3 })],
  RogueSkillFetter: [withData(1)],
  BattleRogueSkill: [withData(1)],
  BattleRogueSkillTree: [
    { getArgument: getCardSkill },
    {
      name: 'inner node',
      getArgument: ({ service }) =>
        service('BattleRogueSkillService')
          .getRogueSkillInfosByJob(1)
          .find(({ frontSkillTreeInfos: front, nextSkillTreeInfos: next }) => front.length * next.length > 0),
    },
  ],
  GemTips: [{ getArgument: ({ service }) => ({ gem: service('GemService').packageGems[0], type: 0 }) }],
  GemWash: [{ getArgument: ({ service }) => service('GemService').packageGems[0].gId }],
  GemMerge: [{ getArgument: ({ service }) => service('GemService').getQuickCombineCosts() }],
  RoleGemBook: [
    {
      openScreen: ({ service }) =>
        service('GemService').showRoleGemBook(1, service('GemService').packageGems[0]),
    },
  ],
  FirstPayGif: [withData(404)],
  PreviewAward: [
    {
      openScreen: ({ service }) =>
        service('PreviewAwardService').showAward({ target: TOOLTIP_TARGET, awards: rewards(SAMPLE_REWARD) }),
    },
  ],
  EquipTip: [{ getArgument: ({ service }) => service('EquipService').packageEquips[0] }],
  BodyEquipTips: [
    { getArgument: ({ service }) => service('EquipService').getBodyEquips()[0] },
    {
      name: 'with gems',
      getArgument: ({ service }) =>
        Object.assign(service('EquipService').getBodyEquips()[1], {
          gems: service('GemService').packageGems.slice(0, 3),
        }),
    },
  ],
  FashionSucc: [withData(2)],
  MonthCard: [
    {},
    { name: 'payment', clicks: ['btn_buy'] },
    { name: 'paid', clicks: ['btn_buy', 'text=￥30'] },
  ],
  BuyStamina: [{}, { name: 'ad', clicks: ['txt_free'] }],
  ModuleOpen: [withData(FeatureId.Castle)],
  PhysicalPermitsBuy: [
    { getArgument: ({ service }) => ({ ...service('PermitsService').getGroupInfo(1), selectTypeIndex: 1 }) },
  ],
  WeeklyTargetScore: [
    {
      getArgument: ({ service }) => ({
        oldScore: 12,
        currScore: 34,
        task: service('WeeklyTargetService').currTargetTaskCfgs[1],
      }),
    },
  ],
  PropInformation: [
    {
      openScreen: ({ service }) =>
        service('PropInformationService').showProp({
          target: TOOLTIP_TARGET,
          props: [1, 3, 5].map((propType) => ({ propType, propValue: 240 })),
        }),
    },
  ],
  CastleUnlockSkill: [
    {
      getArgument: (game) => ({
        ...getCastleBuilding(game, 1).unlockCfgList[0],
        unlockCost: '1:1:2000#1:2:50',
      }),
    },
  ],
  LevelInfo: [{ getArgument: () => LevelData.getInfoById(200) }],
  SoldierStore: [
    { openScreen: ({ service }) => service('SoldierStoreService').showStore() },
    {
      name: 'card revealed',
      openScreen: ({ service }) => service('SoldierStoreService').showStore(),
      clicks: ['btn_open'],
    },
  ],
  // Captured with the screens that it contains.
  FullPanel: [],
};

export const screenVariantsOf = (module: string): ScreenVariant[] =>
  screenVariants[module as keyof typeof screenVariants] ?? [{}];
