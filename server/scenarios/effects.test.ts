// effects.txt lists what each request changes and requires. After a change of rules or prices, review its diff and
// accept it: npx vitest run server/scenarios/effects.test.ts -u

import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../src/base/dateUtil';
import type { StoredValue } from '../../src/base/ids';
import { createSeededRandom } from '../../src/base/randomUtil';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../src/battle/define/camps';
import { HOUSE } from '../../src/data/careers';
import { Cheat } from '../../src/data/cheats';
import { dailyValues } from '../../src/data/defineStoredValues';
import {
  getDispatchIntervalMs,
  getEconomyBonus,
  getOutputBreakdown,
  getPickaxeRefill,
  getResearchMs,
  getSoldierRefreshMs,
} from '../../src/data/economy';
import { EconomyEffect } from '../../src/data/economyEffects';
import { GemOperation } from '../../src/data/equipData';
import { PlayerData } from '../../src/data/featureData';
import { Item } from '../../src/data/items';
import { CHEST_CONFIG_ID, MineTool, VISIBLE_ROWS } from '../../src/data/mine';
import { ModeType } from '../../src/data/modeType';
import { PayData } from '../../src/data/shopData';
import {
  Buffs,
  Camps,
  CardCollection,
  ClaimedTasks,
  Equipment,
  EquipmentSlots,
  FirstPay,
  Gems,
  Guests,
  Handbook,
  Heroes,
  Items,
  Level,
  LevelGifts,
  LotteryPools,
  Mails,
  Medal,
  Mine,
  Outposts,
  PaidCards,
  Passes,
  PiggyBank,
  PlayerValues,
  PopupOffers,
  Research,
  ResearchLevels,
  SignIn,
  Tactics,
  TaskProgress,
  Teams,
  Tower,
  TowerState,
  WeeklyTarget,
} from '../../src/data/storedValues';
import { rowsOf } from '../../src/data/tables';
import { DAILY_COUNTER_OFFSET, MONTHLY_COUNTER_OFFSET, TaskType, taskTypes } from '../../src/data/taskTypes';
import { type Message, TypeCode } from '../../src/protocol/fieldTypes';
import { Clock } from '../clock';
import { setQuiet } from '../log';
import { protocol, RequestError } from '../net/requestHandler';
import { beforeRequest, requestHandlers } from '../rules';
import { findStartParam } from '../rules/battle/currentBattle';
import { createCampInfo } from '../rules/battle/playerCamp';
import { endBattle } from '../rules/battle/results';
import { BOT_PREFIX, updateBots } from '../rules/common/bots';
import { deleteExpiredMails, mailUnclaimedReward, sendMail } from '../rules/common/mail';
import { grant } from '../rules/common/materials';
import { fulfilPurchase } from '../rules/common/purchases';
import { getHeroStrength } from '../rules/common/strength';
import { createTestGame, mustChange, type TestGame } from '../testing/game';
import { nameOfField } from '../testing/numericFields';
import { print } from '../testing/printValues';
import { type Change, type Outcome, Sandbox, type Work } from '../testing/sandbox';

type Name = Extract<keyof typeof requestHandlers, string>;
const START = Date.parse('2026-12-23T02:00Z');
const SEED = 7;
const NEW_ZONE = 9;

let game: TestGame;
let sandbox: Sandbox;
let friend: number;
let stranger: number;
beforeAll(() => {
  setQuiet(true);
  // Stop the clock first, because the difference could change by 1 ms.
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.setSystemTime(Date.now() + START - Clock.now());
  let random = createSeededRandom(SEED);
  vi.spyOn(Math, 'random').mockImplementation(() => random.nextFloat());
  game = createTestGame();
  const others = ['friend', 'stranger', 'requester'].map((name) => game.join(name));
  [friend, stranger] = others.map(({ uid }) => uid);
  game.ask('FriendOperate', { userId: friend, opType: 1 });
  others[0].ask('HandleFriendApply', { batchFlag: 1, opFlag: 1, userId: -1 });
  others[2].ask('FriendOperate', { userId: game.uid, opType: 1 });
  others[0].ask('HandleFriendGift', { batchFlag: 1, opFlag: 0, userId: 0 });
  game.change(ownTwoOfEach);
  // Update the shops after the level has changed.
  game.ask('ShopRefresh', { shopId: 1 });
  sandbox = new Sandbox(game.game, game.uid, () => {
    random = createSeededRandom(SEED);
  });
});
afterAll(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  game.close();
  setQuiet(false);
});

/** Gives the player two objects of each kind, and results that can still be improved. */
function ownTwoOfEach(context: Parameters<Work>[0]): void {
  const { player, now } = context;
  player.set(Level.lastWonLevel, 98);
  player.set(Level.stars, [3, 1, 2, ...Array(95).fill(3)]);
  for (const { id } of rowsOf('basicCurrency')) grant(context, `1:${id}:100000`);
  for (const { id } of rowsOf('basicItems')) if (id !== Item.stamina) grant(context, `2:${id}:3000`);
  grant(context, '6:102:3#6:201:1#6:202:1#10:15:1#10:25:2#11:11:4#11:13:2#11:21:1#6:401:1#7:9002:1#9:2:1');
  for (const id of [1, 2, 3, HOUSE])
    player.set(Camps.byId(id), {
      campLevel: 20 + id,
      ...(id === HOUSE && { skillInfoMap: { 61: 3, 62: 2 } }),
    });
  for (const { id } of taskTypes)
    for (const offset of [0, DAILY_COUNTER_OFFSET, MONTHLY_COUNTER_OFFSET])
      player.set(TaskProgress.byId(offset + id), 1000 + offset + id);
  // Otherwise it would unlock features instead of the last won level.
  player.set(TaskProgress.byId(TaskType.reachLevel), null);
  player.set(Medal.level, 3);
  player.set(Medal.levelAtDayStart, 2);
  player.set(Tower.highestFloor, 9);
  player.set(ResearchLevels.byId(101), 1);
  for (const id of [1, 2])
    player.set(PaidCards.byId(id), { endTime: now + 5 * DAY_MS, lastTakeRewardTime: 0, rewardsLeft: 5 });
  for (const title of ['first', 'second']) sendMail(player, now, { title, text: '', reward: '1:1:70#1:2:7' });
}

/** Changes some fields of a stored value. */
const withPart =
  <T>(storedValue: StoredValue<T>, values: Partial<NonNullable<T>>): Work =>
  ({ player }) =>
    player.set<unknown>(storedValue, { ...player.get(storedValue), ...values });
const withValue =
  <T>(storedValue: StoredValue<T>, value: T): Work =>
  ({ player }) =>
    player.set<unknown>(storedValue, value);
const both =
  (...works: Work[]): Work =>
  (context) => {
    for (const each of works) each(context);
  };

const TEAM = [101, 201, 301, 401, 501];
/** Creates a mine with two holes and a chest at their right. */
const dugMine: Work = ({ player }) => {
  for (let depth = 0; depth < VISIBLE_ROWS; depth++)
    player.set(
      Mine.row(depth),
      Array.from({ length: 7 }, (_, index) => ({
        depth,
        index,
        configId: depth === 2 && index === 5 ? CHEST_CONFIG_ID : [1, 2, 4, 5][(depth + index) % 4],
        brokenNum: (depth === 2 && index === 3) || (depth === 1 && index === 4) ? 0 : 1,
        reachable: depth < 3,
      })),
    );
};
const inTower = both(
  withValue(Tower.state, TowerState.running),
  withValue(Tower.heroes, TEAM),
  withPart(Teams.byId(0), { heroIdList: [...TEAM, 102, 202, 0] }),
  ({ player }) => {
    player.state.towerSeed = 0.5;
  },
);
/** Runs research in both branches, in one of them for longer. */
const researching =
  (ms: number): Work =>
  ({ player, now }) => {
    for (const [branch, id, rest] of [
      [1, 101, ms],
      [2, 201, ms + HOUR_MS],
    ]) {
      player.set(Research.running(branch), id);
      player.set(Research.finishTime(branch), now + rest);
    }
  };
const withHeroes = both(
  withPart(Outposts.byId(1), { sendTaskHero: { 1: 201, 3: 101 } }),
  withPart(Outposts.byId(2), { sendTaskHero: { 1: 202 } }),
);
/** Research of each kind, a costume, a guest, a buff, equipped gems and items, and a handbook score. */
const withBonuses = both(
  withPart(Heroes.byId(101), { heroStar: 4 }),
  withPart(Heroes.byId(102), { heroStar: 2 }),
  withPart(Gems.byId(1), { wearFlag: 1 }),
  withPart(EquipmentSlots.byId(1), { equipmentLevel: 5 }),
  withValue(PlayerValues.handbookRewardCount, 3),
  withValue(Guests.byId(2), { level: 5, exp: 0 }),
  withValue(Buffs.byId(1), { mId: 3, expiredTime: START + DAY_MS }),
  ({ player }) => {
    for (const { id, stage } of rowsOf('forgeSetting')) player.set(ResearchLevels.byId(id), 1 + (id % stage));
  },
);
/** Everything that is limited to one purchase or to some days. */
const offers = both(withValue(PiggyBank.diamondCount, 1800), ({ player, now }) => {
  player.set(LevelGifts.byId(1), { packageId: 1, endTime: now + DAY_MS, buyFlag: 0, rewardIndex: 1 });
  player.set(PopupOffers.byId(1), { packageId: 1, packageEndTime: now + DAY_MS });
});
/** Other players have faster or weaker victories, and the player's own record is slower. */
const withRecords: Work = ({ player, server }) => {
  const recordOf = (userId: number, fightDuration: number, battleForce: number): object => ({
    userInfo: { userId, nickname: `${userId}`, headPortrait: '101', headPortraitFrame: '201' },
    heroInfoList: [],
    star: 3,
    fightDuration,
    battleForce,
  });
  const [fast, weak, own, third] = [
    recordOf(11, 90_000, 2000),
    recordOf(12, 180_000, 500),
    recordOf(player.uid, 200_000, 950),
    recordOf(13, 130_000, 990),
  ];
  server.store.saveSharedValue('levelRecords', 99, {
    fastestPassInfo: [fast, third, weak],
    minForcePassInfo: [weak, own, third],
  });
};
const withMessages: Work = (context) => {
  const message = { msg: '你好！', chatType: 0, chatExt: '' };
  requestHandlers.GenChatSendPublic(context, { channelType: 1, ...message });
  requestHandlers.GenChatSendPrivate(context, { friendUID: friend, ...message });
};
const cardOf = (row: number): number => Number(rowsOf('scriptSetting')[row].rogueSkillId);

const requests = (): [name: Name, request: object, prepare?: Work][] => [
  ['SetNickname', { nickname: '小白兔', isWechat: false }, withValue(PlayerValues.renameCount, 1)],
  ['TakeDailyShareReward', {}],
  ['SetFashion', { fashionId: 2 }],
  ['SetHeadPortrait', { headPortrait: 101 }],
  ['SetHeadPortraitFrame', { headPortraitFrame: 201 }],
  ['GuideFinish', { guideId: 12 }],
  ['GenUpdateUserInviteUserId', { inviteUserUID: friend }],
  ['GenUserUseExchangeCode', { code: ' paw666' }],
  ['GenUserChangeSettingItem', { settingKey: 1, item: '{"music":0}' }],
  ['GenReadUserMail', { mailIds: [2] }],
  ['GenGetMailReward', { mailIds: [2, 3] }],
  ['GenGetAdMailReward', { mailId: 3 }],
  [
    'GenDeleteUserMail',
    { mailIds: [2] },
    ({ player }) => player.set(Mails.byId(2), { ...player.get(Mails.byId(2))!, sts: 3 }),
  ],
  [
    'GenUserTimeMatExpired',
    { materialType: 8 },
    ({ player, now }) => {
      player.set(Buffs.byId(1), { mId: 3, expiredTime: now });
      player.set(Buffs.byId(2), { mId: 4, expiredTime: now + 1 });
    },
  ],
  ['EnergyBuyReward', { adFlag: 0 }],
  ['EnergyBuyReward', { adFlag: 1 }],
  ['DailyTaskComplete', { taskId: 2 }, withValue(ClaimedTasks.daily, [1, 3])],
  [
    'AchievementComplete',
    { taskId: 113 },
    both(
      withValue(ClaimedTasks.achievements(10), [1, 3]),
      withValue(TaskProgress.byId(TaskType.reachLevel), 150),
    ),
  ],
  ['ClientAddTaskProgress', { taskId: 5 }],
  ['UserSign', {}, both(withValue(SignIn.weeklyRewardDays, 8), withValue(SignIn.weekNumber, 2))],
  [
    'TakeSignAddUpReward',
    { rewardId: 2 },
    both(withValue(SignIn.totalDays, 50), withValue(SignIn.claimedTotalDaysRewards, [1])),
  ],
  ['ShopBuy', { shopItemId: 201, buyNum: 2 }],
  ['ShopBuy', { shopItemId: 101, buyNum: 1 }],
  ['ShopRefresh', { shopId: 1 }],
  // Heroes, camps, tactics
  ['HeroUpStar', { heroId: 102, autoFlag: 0 }],
  ['FormationUpdate', { formationId: 1, formationName: '第二队', heroIdList: TEAM, skillIdList: [9002] }],
  ['FormationUpdate', { formationId: 0, formationName: '', heroIdList: [102, 0, 101], skillIdList: [] }],
  ['ChangeUsingFormationId', { formationId: 1 }],
  ['IllustratedHandbookHeroUpStar', { heroId: 102 }, withPart(Heroes.byId(102), { heroStar: 3 })],
  ['IllustratedHandbookTakeTotalStarReward', {}, withValue(Handbook.score, 1000)],
  ['CampUpgrade', { campId: 2, oneKeyFlag: 0 }],
  ['CampUpgrade', { campId: HOUSE, oneKeyFlag: 0 }],
  ['CampTypeUnlock', { campType: 602 }, withPart(Camps.byId(HOUSE), { campLevel: 80 })],
  [
    'CampTypeChange',
    { campId: HOUSE, campType: 602 },
    withPart(Camps.byId(HOUSE), { unlockTypeList: [601, 602] }),
  ],
  ['CampSkillUnlock', { skillId: 63 }],
  ['CampSkillLevelUp', { skillId: 62 }],
  ['SkillTaskComplete', { taskId: 32 }, withPart(Tactics.byId(9001), { level: 1 })],
  [
    'SkillTaskComplete',
    { taskId: 21 },
    both(withPart(Tactics.byId(9001), { level: 1 }), withValue(Tactics.byId(9002), null)),
  ],
  ['SkillLevelUp', { skillId: 9002 }, withPart(Tactics.byId(9002), { exp: 1000 })],
  // Equipment
  ['EquipmentLevelUp', { oneKeyFlag: 0, equipmentId: 1 }],
  ['EquipmentEquip', { oneKeyFlag: 0, equipmentId: 8 }],
  ['EquipmentEquip', { oneKeyFlag: 1, equipmentId: 0 }],
  ['EquipmentDecompose', { equipmentList: [7, 8] }],
  ['GemEquip', { gemId: 1, opFlag: GemOperation.insert, exchangeGemId: 0 }],
  [
    'GemEquip',
    { gemId: 1, opFlag: GemOperation.remove, exchangeGemId: 0 },
    withPart(Gems.byId(1), { wearFlag: 1 }),
  ],
  ['GemEquip', { gemId: 1, opFlag: GemOperation.lock, exchangeGemId: 0 }],
  [
    'GemEquip',
    { gemId: 1, opFlag: GemOperation.unlock, exchangeGemId: 0 },
    withPart(Gems.byId(1), { lockFlag: 1 }),
  ],
  [
    'GemEquip',
    { gemId: 1, opFlag: GemOperation.replace, exchangeGemId: 2 },
    withPart(Gems.byId(2), { wearFlag: 1 }),
  ],
  ['GemCombine', {}],
  ['GemRefine', { gemId: 5 }],
  ['GemCheck', { gemId: 1 }],
  // Research, the mine and outposts
  ['ForgeUpgradeTechnology', { techId: 101 }],
  ['ForgeUpgradeSpeedUp', { opType: 0, technologyType: 1 }, researching(2 * HOUR_MS)],
  ['ForgeUpgradeSpeedUp', { opType: 0, technologyType: 2 }, researching(20 * MINUTE_MS)],
  ['ForgeUpgradeSpeedUp', { opType: 1, technologyType: 1 }, researching(2 * HOUR_MS + 1)],
  ['ForgeUpgradeEnd', {}, researching(1000)],
  ['AdventureSendHero', { opType: 1, heroId: 102, adventureId: 1, adventurePos: 2 }, withHeroes],
  ['AdventureSendHero', { opType: 0, heroId: 201, adventureId: 1, adventurePos: 1 }, withHeroes],
  ['AdventureAutoSendHero', {}, withHeroes],
  [
    'AdventureTakeReward',
    { adventureId: 1 },
    withPart(Outposts.byId(1), { adventureLevel: 3, lastTakeRewardTime: START - 3 * HOUR_MS }),
  ],
  [
    'AdventureTakeReward',
    { adventureId: 2 },
    withPart(Outposts.byId(2), { lastTakeRewardTime: START - 3 * DAY_MS }),
  ],
  ['AdventureLevelUp', { adventureId: 1 }],
  ['MineTakeAdReward', { adIndex: 1 }, withValue(Mine.watchedAdCounts, [1, 0, 1])],
  ['MineBlock', { type: MineTool.PICKAXE, depth: 2, index: 2 }, dugMine],
  ['MineBlock', { type: MineTool.BOMB, depth: 1, index: 4 }, dugMine],
  [
    'MineBlock',
    { type: MineTool.BOMB, depth: 1, index: 4 },
    both(dugMine, withValue(WeeklyTarget.score, 640)),
  ],
  ['MineBlock', { type: MineTool.MANIS, depth: 2, index: 3 }, dugMine],
  ['MineBlock', { type: MineTool.GAIN_BOX, depth: 2, index: 5 }, dugMine],
  ['RefreshMercenaryInfo', {}],
  ['ShowMercenary', { rewardId: 1 }, (context) => void requestHandlers.RefreshMercenaryInfo(context)],
  [
    'HireMercenary',
    { rewardId: 1 },
    (context) => {
      requestHandlers.RefreshMercenaryInfo(context);
      requestHandlers.ShowMercenary(context, { rewardId: 1 });
    },
  ],
  ['BartenderExpUp', { bartenderId: 2, cost: `2:${Item.cake}:3` }],
  ['BartenderLevelUp', { bartenderId: 2 }, withValue(Guests.byId(2), { level: 2, exp: 5000 })],
  ['BartenderUse', { bartenderId: 2 }, withValue(Guests.byId(2), { level: 100, exp: 0 })],
  ['Lottery', { lotteryType: 1, count: 1, adFlag: 0 }],
  ['Lottery', { lotteryType: 1, count: 10, adFlag: 0 }, withValue(Items.byId(Item.recruitTicket), 4)],
  ['Lottery', { lotteryType: 2, count: 1, adFlag: 1 }],
  // Levels and the tower
  ['MainLevelFightStart', { clientVersion: '', chapterId: 99 }],
  ['MainLevelSweep', {}, withPart(PaidCards.byId(1), { endTime: 0 })],
  ['MainLevelTakeChapterReward', { chapterId: [2, 3] }, withValue(Level.claimedChapterRewards, [1])],
  ['MainLevelTakeStarReward', { starRewardId: [1, 2, 3, 4, 5, 6] }],
  [
    'MainLevelTakeAdReward',
    {},
    ({ player }) => {
      const previousBattle = { id: 3, mode: 1, outcome: { rewards: '1:1:55', winCamp: PLAYER_CAMP } };
      player.state.battle = {
        id: 4,
        mode: 1,
        outcome: { rewards: '1:1:77', winCamp: PLAYER_CAMP },
        previousBattle,
      };
    },
  ],
  [
    'SecretScriptRogueEventReward',
    { rogueEventId: cardOf(0) },
    withValue(CardCollection.picked(0), [cardOf(0), cardOf(1)]),
  ],
  ['TowerStart', {}],
  ['TowerPickBattleHero', { heroIdList: [101, 102, 201, 202, 301] }, inTower],
  ['TowerPickRogueEvent', { rougeEventList: [2] }, both(inTower, withValue(Tower.offeredCards, [1, 2, 3]))],
  ['TowerBattleStart', { clientVersion: '' }, inTower],
  ['CheatOp', { cheatType: Cheat.GIVE, param: ['1:1:5#6:103:1'] }],
  ['CheatOp', { cheatType: Cheat.GIVE, param: ['1:1:-5'] }],
  [
    'CheatOp',
    { cheatType: Cheat.LEVEL, param: ['20'] },
    withValue(TaskProgress.byId(TaskType.reachLevel), 98),
  ],
  ['MedalTaskComplete', { taskId: 42 }, withValue(Medal.completedTasks, [41])],
  ['MedalLevelUp', {}, withValue(Medal.completedTasks, [41, 42, 43])],
  ['MedalTakeDailyReward', { medalLevel: 2 }],
  // Other players
  ['RelationGetUserInfo', { uid: game.uid }, withPart(Gems.byId(1), { wearFlag: 1 })],
  ['GetFriendList', {}],
  ['FriendSearch', { searchInfoStr: ' Stranger' }],
  ['GenCopyUserGenData', { srcUserId: friend, destUserId: stranger }],
  ['FriendOperate', { userId: stranger, opType: 1 }],
  ['FriendOperate', { userId: friend, opType: 2 }],
  ['FriendOperate', { userId: friend, opType: 3 }],
  ['HandleFriendApply', { batchFlag: 1, opFlag: 1, userId: 0 }],
  ['HandleFriendApply', { batchFlag: 1, opFlag: 0, userId: 0 }],
  ['HandleFriendGift', { batchFlag: 1, opFlag: 0, userId: 0 }],
  ['HandleFriendGift', { batchFlag: 0, opFlag: 1, userId: friend }],
  ['GenChatSendPublic', { channelType: 1, msg: '你好！', chatType: 0, chatExt: '' }],
  ['GenChatSendPrivate', { friendUID: friend, msg: '你好！', chatType: 0, chatExt: '' }],
  ['GenChatGetPublicOfflineMsg', { channel: 1 }, withMessages],
  ['GenChatGetPrivateOfflineMsg', {}, withMessages],
  ['MainLevelGetPassInfo', { mainLevel: 99 }, withRecords],
  // Offers
  ['TakeMonthCardDailyReward', { monthCardType: 2 }],
  ['PassportTakeReward', { passportId: 1 }],
  [
    'PassportTakeReward',
    { passportId: 1 },
    withValue(Passes.byId(1), { passportActiveList: [3], passportRewardInfo: { 1: 18, 3: 5 } }),
  ],
  [
    'PassportReset',
    { passportId: 1 },
    both(
      withValue(Passes.byId(1), { resetCount: 1, passportRewardInfo: { 1: 99 } }),
      withValue(TaskProgress.byId(210), 99_999),
    ),
  ],
  [
    'FirstPayTakeReward',
    {},
    ({ player, now }) => {
      player.set(FirstPay.payTime, now - DAY_MS);
      player.set(FirstPay.claimedDays, 1);
    },
  ],
  ['TakeAccumulateRechargeReward', { rewardId: 2 }],
  [
    'ChooseChapterRewardIndex',
    { packageId: 1, rewardIndex: 2 },
    ({ player, now }) => {
      for (const packageId of [1, 2])
        player.set(LevelGifts.byId(packageId), { packageId, endTime: now + DAY_MS, buyFlag: 0 });
    },
  ],
  ['BuyCommonPackage', { packageId: 101 }],
  ...[10108, 30003, 40103, 40901, 50001, 60001].map((billId): [Name, object, Work] => [
    'GenGetOrderInfo',
    { billId },
    offers,
  ]),
];

/** Something that changes data without a request of the player. */
type Event = [label: string, work: Work, prepare?: Work];

interface EndedBattle {
  mode?: number;
  level: number;
  star: number;
  won?: boolean;
  wave?: number;
}
/** Ends a battle with a verified result. */
function battleEnd(
  label: string,
  { mode = ModeType.chapter, level, star, won = true, wave = 9 }: EndedBattle,
  prepare: Work = () => {},
): Event {
  const startParam = {
    battleId: 5,
    modeType: mode,
    modeData: { chapterId: level },
    campInfo: { [PLAYER_CAMP]: { roleInfoList: [{ heroInfo: { defineId: 102, star: 2, level: 21 } }] } },
  };
  const result = {
    winCampId: won ? PLAYER_CAMP : ENEMY_CAMP,
    houseHpPer: won ? 60 : 0,
    pickedCards: [cardOf(1), cardOf(2)],
    battleExtraInfo: {
      star,
      fightWave: wave,
      killMonsterCount: 31,
      killBossCount: 2,
      fightDuration: 125_000,
      battleSkillInfoStr: '9002:3;9001:1;',
    },
  };
  const fight: Work = ({ player }) => {
    player.state.battle = { id: startParam.battleId, mode, power: 900, outcome: undefined };
    player.state.towerSeed = 0.5;
    player.set(TaskProgress.byId(TaskType.reachLevel), 98);
  };
  return [label, (context) => endBattle(context, startParam as never, result as never), both(prepare, fight)];
}
/** Ends the battle on a floor of the tower, after `round` floors were won. */
const floorEnd = (label: string, { won, round }: { won: boolean; round: number }): Event =>
  battleEnd(
    label,
    { mode: ModeType.tower, level: 9, star: 0, won },
    both(
      inTower,
      withValue(Tower.round, round),
      withValue(Tower.monsterSkills, [{ skillId: 1, skillLevel: 1 }]),
    ),
  );
/** Advances the time and applies what has changed. */
const comeBackAfter =
  (ms: number): Work =>
  (context) => {
    Clock.move(ms);
    beforeRequest({ ...context, now: Clock.now() });
    Clock.move(-ms);
  };
/** Uses up all daily limits and regenerating items. */
const used: Work = ({ player, now }) => {
  for (const id of player.ids(TaskProgress))
    if (id % DAILY_COUNTER_OFFSET > 2) player.set(TaskProgress.byId(id), null);
  player.set(Mine.recoverTime, now);
  for (const storedValue of dailyValues)
    player.set(storedValue, Array.isArray(storedValue.defaultValue()) ? [1] : 1);
  for (const id of [1, 2])
    player.set(LotteryPools.byId(id), {
      drawCount: 5,
      freeDrawCount: 1,
      totalDrawCount: 50,
      guaranteeInfo: { 4: 2, 7: 30 },
    });
  for (const id of [Item.stamina, Item.pickaxe, Item.towerTicket]) player.set(Items.byId(id), 1);
};
/** Starts a battle and returns its parameters without the strength of the heroes. */
const begin =
  (name: 'MainLevelFightStart' | 'TowerBattleStart'): Work =>
  (context) => {
    requestHandlers[name](context, { clientVersion: '', chapterId: 12 });
    const { modeType, modeData, specialRuleList, campInfo } = findStartParam(context)!;
    const { rogueEventList, pickedRogueEventList, roleInfoList } = campInfo[PLAYER_CAMP];
    const roles = roleInfoList!.map(({ baseInfo, heroInfo, skillInfo }) => [
      baseInfo.id,
      heroInfo?.defineId,
      heroInfo?.level,
      heroInfo?.star,
      ...(skillInfo?.skillInfoList.map(({ skillId, skillLevel }) => `${skillId}:${skillLevel}`) ?? []),
    ]);
    return { modeType, modeData, specialRuleList, rogueEventList, pickedRogueEventList, roles };
  };
const buy =
  (id: number): Work =>
  (context) =>
    fulfilPurchase(context, PayData.getCfgById(id)!, { orderId: 77 });

const events = (): Event[] => [
  battleEnd('a new level is won', { level: 99, star: 2 }),
  battleEnd(
    'the last level of a land is won',
    { level: 100, star: 3 },
    withValue(LevelGifts.byId(5), { packageId: 5, buyFlag: 0, endTime: 1, rewardIndex: 2 }),
  ),
  battleEnd('a known level is won with fewer stars', { level: 1, star: 1 }),
  battleEnd('a known level is won with more stars', { level: 2, star: 2 }),
  battleEnd('a level is lost in its fourth wave', { level: 99, star: 0, won: false, wave: 4 }),
  floorEnd('a floor is won', { won: true, round: 3 }),
  floorEnd('a run ends above the record', { won: false, round: 3 }),
  floorEnd('a run ends below the record', { won: false, round: 0 }),
  ...[10008, 10108, 20001, 20002, 30002, 40103, 40901, 50001, 60001, 70001].map(
    (id): Event => [`product ${id} is paid`, buy(id), offers],
  ),
  battleEnd('a level is won that others have won before', { level: 99, star: 3 }, withRecords),
  [
    'the player reaches the next level',
    (context) => requestHandlers.MainLevelSweep(context),
    ({ player }) => player.set(PlayerValues.experience, PlayerData.getLvUpNeedExp(1) - 4),
  ],
  ['a battle begins', begin('MainLevelFightStart'), withBonuses],
  [
    'a battle begins without a card',
    begin('MainLevelFightStart'),
    withPart(PaidCards.byId(1), { endTime: START }),
  ],
  [
    'a floor begins',
    begin('TowerBattleStart'),
    both(inTower, withValue(Tower.round, 2), withValue(Tower.pickedCards, [cardOf(3)])),
  ],
  // Accept the new numbers after balancing.
  [
    'strength of two heroes, one of them in the team, and of the house',
    ({ player }) => [
      ...[101, 102].map((id) => Object.values(getHeroStrength(player, id))),
      ...createCampInfo(player, [101]).roleInfoList!.map(({ propInfo }) => propInfo.propValues),
    ],
    withBonuses,
  ],
  [
    'an unclaimed reward is added to a mail with the same title',
    (context) => mailUnclaimedReward(context, 'first', 'text', '1:1:5'),
  ],
  [
    'expired mails are deleted',
    ({ player, now }) => deleteExpiredMails(player, now),
    withPart(Mails.byId(2), { et: START }),
  ],
  [
    'numbers of the economy',
    ({ player, now }) => ({
      bonuses: Object.values(EconomyEffect).map((effect) => getEconomyBonus(player, effect, now)),
      outposts: [1, 2, 3, 4].map((adventureId) =>
        getOutputBreakdown(player, { adventureId, adventureLevel: 3 }, 900, now).map(
          ({ type, value, isShow }) => `${type}: ${value}${isShow ? ' shown' : ''}`,
        ),
      ),
      picks: getPickaxeRefill(player, now),
      ms: [
        getResearchMs(player, 101, now),
        getSoldierRefreshMs(player, now),
        getDispatchIntervalMs(player, 9000, now),
      ],
    }),
    withBonuses,
  ],
  ['ten minutes pass', comeBackAfter(10 * MINUTE_MS), used],
  // Product 40103 is limited per day, and 50001 per month.
  ['the next day begins', comeBackAfter(DAY_MS), both(offers, ...[10108, 40103, 50001].map(buy), used)],
  ['the next week begins', comeBackAfter(5 * DAY_MS), used],
  ['the next month begins', comeBackAfter(9 * DAY_MS), used],
];

/** Prints total, daily and monthly counters of a task type in one line if they change equally. */
function printChanges(changes: readonly Change[]): string[] {
  const changesByName = new Map(changes.map((change) => [change.name, change]));
  const growthOf = (type: number): number => {
    const { before, after } = changesByName.get(`TaskProgress:${type}`) ?? {};
    return Number(after) - Number(before);
  };
  return changes.flatMap(({ name, before, after }) => {
    const type = Number(/^TaskProgress:(\d+)$/.exec(name)?.[1]) % DAILY_COUNTER_OFFSET;
    const growth = growthOf(type);
    const areEqual = [DAILY_COUNTER_OFFSET, MONTHLY_COUNTER_OFFSET].every(
      (offset) => growthOf(offset + type) === growth,
    );
    if (!areEqual) return `${name}: ${print(before)} → ${print(after)}`;
    const isTotal = name === `TaskProgress:${type}`;
    return isTotal ? `counts ${growth} for task type ${type}` : [];
  });
}
const printOutcome = ({ answer, changes, pushes }: Outcome): string[] =>
  [
    ...(answer ? [`answers ${print(answer)}`] : []),
    ...printChanges(changes),
    ...pushes.map((push) => `tells ${push}`),
  ].map((line) => `  ${line}`);

/** Results that never decrease. */
const RESULT =
  /^Level\.(passed|stars\.\d+)$|^Tower\.top$|^Medal\.level$|^ResearchLevels|^Handbook|\.(heroStar|campLevel|equipmentLevel|adventureLevel|level|skillInfoMap\.\d+)$/;
function* lossesIn(label: string, { changes }: Outcome): Generator<string> {
  for (const { name, before, after } of changes)
    if (RESULT.test(name) && before !== undefined && !(Number(after) >= Number(before)))
      yield `${label} lowers ${name}`;
}

/** Describes what a request requires: the range of each number in which it is granted. */
function* describeRequest(label: string, prepare: Work, work: Work, faults: string[]): Generator<string> {
  yield label;
  const outcome = sandbox.run(prepare, work);
  if (outcome.isRejected) faults.push(`${label} is rejected: ${outcome.answer}`);
  faults.push(...lossesIn(label, outcome));
  for (const field of outcome.read) {
    const name = nameOfField(field);
    const { min, max } = sandbox.limitsOf(prepare, work, field);
    if (min !== null) yield `  needs ${name} ≥ ${print(min)}`;
    if (max !== null) yield `  needs ${name} ≤ ${print(max)}`;
    const paid = outcome.changes.find((change) => change.name === name);
    const price = Number(paid?.before) - Number(paid?.after);
    if (/^(Money|Items|Chests):/.test(name) && price > 0 && price !== min && !REPLACEABLE.includes(name))
      faults.push(`${label} takes ${price} of ${name}, but requires ${min}`);
  }
  yield* printOutcome(outcome);
}
/** Other items replace these when they are used up. */
const REPLACEABLE = [Item.pickaxe, Item.recruitTicket].map((id) => `Items:${id}`);

it('requests and events change and require exactly what effects.txt lists', async () => {
  const faults: string[] = [];
  const list = requests().map(([name, request, prepare = () => {}]) => {
    const work: Work = (context) => requestHandlers[name](context, request as never);
    return [...describeRequest(`${name} ${JSON.stringify(request)}`, prepare, work, faults)].join('\n');
  });
  for (const [label, work, prepare = () => {}] of events()) {
    const outcome = sandbox.run(prepare, work);
    faults.push(...lossesIn(label, outcome));
    list.push([label, ...printOutcome(outcome)].join('\n'));
  }
  expect(faults).toEqual([]);
  await expect(`${list.join('\n\n')}\n`).toMatchFileSnapshot('effects.txt');
});

it('effects.txt lists every request that changes something', () => {
  const listed = new Set(requests().map(([name]) => name));
  const missing = (Object.keys(requestHandlers) as Name[]).filter(
    (name) => !listed.has(name) && mustChange(name),
  );
  // No product has a price in vouchers, and interrupted battles have their own tests.
  expect(missing.sort()).toEqual(['GenBuyByVoucher', 'MainLevelGetLastFightInfo']);
});

it('bots own what players of their level own', async () => {
  const { answer } = sandbox.run(
    () => {},
    ({ server, now }) => {
      updateBots(server, NEW_ZONE, now);
      return [0, 8, 16, 23].map((index) => {
        const bot = server.player(server.store.findPlayer(`${BOT_PREFIX}${index}`, NEW_ZONE)!.uid)!;
        const { level, headPortrait = 'no head', costumeId = 'no costume' } = bot.state;
        const heroes = bot.entries(Heroes).map(([id, { heroStar }]) => `${id}:${heroStar}`);
        const equips = bot
          .entries(EquipmentSlots)
          .map(
            ([, { equipmentId, equipmentLevel }]) =>
              `${bot.get(Equipment.byId(equipmentId))?.mId}:${equipmentLevel}`,
          );
        const progress = [
          bot.get(Level.lastWonLevel),
          bot.get(Camps.byId(1))!.campLevel,
          bot.get(Tower.highestFloor),
        ];
        return [level, headPortrait, costumeId, ...progress, heroes, equips].join(' ').trim();
      });
    },
  );
  await expect(`${(answer as string[]).join('\n')}\n`).toMatchFileSnapshot('bots.txt');
});

/** Fields of requests that contain the ID of another player. */
const PLAYER_FIELDS = /^(uid|userId|userUID|friendUID|inviteUserUID|srcUserId|destUserId|targetUID)$/;
/** Creates a request about another player, with the same number in all other fields. */
function createRequest({ request = [] }: Message, otherPlayer: number, number: number): object {
  const values = request.map(([field, { depth, code }]) => {
    if (PLAYER_FIELDS.test(field)) return [field, otherPlayer];
    if (depth > 0) return [field, [number]];
    return [field, code === TypeCode.TEXT ? 'hello' : number];
  });
  return Object.fromEntries(values);
}
it('strangers can only change another player by a friend request or an invitation', () => {
  const attacker = new Sandbox(game.game, stranger);
  const victim = game.uid;
  const changed = new Set<string>();
  game.game.settings.isDeveloperMode = false;
  // Try all operations and flags.
  for (const name of Object.keys(requestHandlers) as Name[])
    for (const number of [0, 1, 2, 3]) {
      const request = createRequest(protocol[name], victim, number);
      const work: Work = (context) => {
        try {
          requestHandlers[name](context, request as never);
        } catch {
          // Roll back the changes.
          throw new RequestError('', 0);
        }
      };
      const { changes, isRejected } = attacker.run(() => {}, work);
      if (isRejected) continue;
      for (const change of changes)
        if (
          change.name.startsWith(`player ${victim}.`) ||
          change.name.startsWith(`shared.friends:${victim}.`)
        )
          changed.add(`${name}: ${change.name}`);
    }
  game.game.settings.isDeveloperMode = true;
  expect([...changed].sort()).toEqual([
    `FriendOperate: shared.friends:${victim}.${stranger}`,
    `GenUpdateUserInviteUserId: player ${victim}.PlayerValues.invitedCount`,
  ]);
});
