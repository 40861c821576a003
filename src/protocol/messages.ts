// All messages between the game and its servers. The schema file that the game loads, the typed request methods and the
// server's handler types are derived from them.

import { Channel } from '../base/socketFrames';
import {
  type Bounded,
  bool,
  boundedInt,
  customRecord,
  double,
  flag,
  id,
  int,
  limitedText,
  list,
  type Message,
  push,
  type RecordOf,
  type Request,
  record,
  request,
  safeInteger,
  text,
  transaction,
} from './fieldTypes';
import type { ArenaBattleLog } from './records/arenaBattleLog';
import type { ChatInfoItem } from './records/chatInfoItem';
import type { GenUserRankData } from './records/genUserRankData';
import type { GZipInfoData } from './records/gzipInfoData';
import type { UserGenericData } from './records/userGenericData';
import type { UserInfoData } from './records/userInfoData';
import { createSchema } from './schema';

const userInfoData = customRecord<UserInfoData>('app.projectCore.info.UserInfoData');
/** A compressed JSON text, such as the parameters of a battle. */
const gzip = customRecord<GZipInfoData>('app.projectCore.info.GZipInfoData');
/** A compressed JSON text in a request. `max` is its uncompressed size in bytes. */
const gzipBlock = (max: number): Bounded<GZipInfoData> => ({ ...gzip, min: 0, max });
/** Maximum size of the recorded inputs of a battle. Each input takes about 60 bytes. */
const MAX_RECORD_BYTES = 200_000;
/** Maximum number of equips that can be recycled with one request. */
export const MAX_RECYCLED_EQUIPS = 500;
const userGenericData = customRecord<UserGenericData>('app.projectCore.info.UserGenericData.instance');
const genUserRankData = customRecord<GenUserRankData>('genlib.services.rank.GenUserRankData');
const chatInfoItem = customRecord<ChatInfoItem>('genlib.services.chat.ChatInfoItem');
const arenaBattleLog = customRecord<ArenaBattleLog>('genlib.services.arena.ArenaBattleLog');

const MessageInfo = record('MessageInfo', [
  ['msgType', int],
  ['channel', int],
  ['msg', text],
  ['msgParam', list(text)],
  ['zoneId', int],
  ['sendTime', double],
  ['senderUserInfo', userInfoData],
]);
const FriendInfo = record('FriendInfo', [
  ['userId', double],
  ['level', int],
  ['nickname', text],
  ['headPortrait', text],
  ['headPortraitFrame', text],
  ['force', double],
  ['offlineTime', double],
  ['relationType', int],
  ['giftFlag', int],
  ['receiveFlag', int],
  ['applyTime', double],
]);
const ArenaBattleLogData = record('ArenaBattleLogData', [
  ['battleLog', arenaBattleLog],
  ['targetUserInfo', userInfoData],
]);
const ChatNoticeData = record('ChatNoticeData', [
  ['id', int],
  ['time', double],
  ['msg', text],
  ['params', text],
  ['chatExt', text],
]);
const UnionApplyInfoData = record('UnionApplyInfoData', [
  ['userInfo', userInfoData],
  ['logoutTime', double],
  ['applyTime', double],
]);
const UnionInfoData = record('UnionInfoData', [
  ['unionId', int],
  ['unionName', text],
  ['unionPhoto', int],
  ['subZoneId', int],
  ['presidentUID', double],
  ['presidentNickName', text],
  ['createTime', double],
  ['memberCount', int],
  ['unionNotice', text],
  ['unionLevel', int],
  ['contribution', double],
  ['active', double], // Activity points.
  ['donate', double],
  ['autoApprove', bool],
  ['joinCondType', int],
  ['joinParams', text],
  ['unionExt', text],
  ['unionPubExt', text],
]);
const UnionMemberInfoData = record('UnionMemberInfoData', [
  ['userInfo', userInfoData],
  ['positionId', int],
  ['logoutTime', double],
  ['contribution', double],
  ['active', double],
  ['donate', double],
  ['memberExt', text],
]);
const MainLevelHeroPassInfo = record('MainLevelHeroPassInfo', [
  ['heroId', int],
  ['heroStar', int],
  ['heroLevel', int],
]);
const GemInfo = record('GemInfo', [
  ['gemId', int],
  ['entryId', int],
]);
const HeroPropValue = record('HeroPropValue', [
  ['propId', int],
  ['propValue', double],
]);
const UserUnionInfoData = record('UserUnionInfoData', [
  ['unionInfo', UnionInfoData],
  ['memberInfo', list(UnionMemberInfoData)],
]);
const MainLevelUserPassInfo = record('MainLevelUserPassInfo', [
  ['userId', double],
  ['nickname', text],
  ['headPortrait', text],
  ['headPortraitFrame', text],
]);
const MainLevelPassRecord = record('MainLevelPassRecord', [
  ['userInfo', MainLevelUserPassInfo],
  ['heroInfoList', list(MainLevelHeroPassInfo)],
  ['star', int],
  ['fightDuration', double],
  ['battleForce', double],
]);
/** How a player has won a level. Durations are in ms. */
export type VictoryRecord = RecordOf<(typeof MainLevelPassRecord)['fields']>;
const EquipInfo = record('EquipInfo', [
  ['equipType', int],
  ['equipId', int],
  ['equipLevel', int],
  ['gemList', list(GemInfo)],
]);
const HeroInfo = record('HeroInfo', [
  ['heroId', int],
  ['piece', int],
  ['heroStar', int],
  ['campLevel', int],
  ['force', double],
  ['propValue', list(HeroPropValue)],
]);
const UserDetailInfo = record('UserDetailInfo', [
  ['userInfo', userInfoData],
  ['heroInfoList', list(HeroInfo)],
  ['equipInfoList', list(EquipInfo)],
]);
/** Public profile of a player. */
export type FriendRecord = RecordOf<(typeof FriendInfo)['fields']>;
export type PlayerDetail = RecordOf<(typeof UserDetailInfo)['fields']>;

const CHAT_CHANNEL = { channel: Channel.CHAT };
/** Never sent, because there is no ranked arena yet, neither within a server nor between servers. */
const arenaMessages = (idPrefix: string) => ({
  info: request(
    `${idPrefix}_1`,
    [],
    [
      ['rankData', list(genUserRankData)],
      ['arenaScore', double],
      ['lastRank', int],
    ],
    CHAT_CHANNEL,
  ),
  enemies: request(
    `${idPrefix}_2`,
    [['manualRefresh', bool]],
    [['enemyUserInfos', list(genUserRankData)]],
    CHAT_CHANNEL,
  ),
  ticket: request(`${idPrefix}_3`, [['buyCount', id]], [['bonus', text]], CHAT_CHANNEL),
  start: request(`${idPrefix}_4`, [['targetUID', safeInteger]], [], CHAT_CHANNEL),
  finish: request(
    `${idPrefix}_5`,
    [
      ['rankSeason', safeInteger],
      ['targetUserUID', safeInteger],
      ['winState', id],
      ['revengeBattleTime', safeInteger],
    ],
    [
      ['bonus', text],
      ['changedScore', double],
      ['newArenaScore', double],
    ],
    CHAT_CHANNEL,
  ),
  log: request(`${idPrefix}_7`, [], [['battleLogs', list(ArenaBattleLogData)]], CHAT_CHANNEL),
  logAdded: push(
    `${idPrefix}_20`,
    [
      ['battleLog', ArenaBattleLogData],
      ['userScore', double],
    ],
    CHAT_CHANNEL,
  ),
});
const arena = arenaMessages('cg_1');
const crossServerArena = arenaMessages('cg_2');

/**
 * Messages that are specific to this game: their ID, the fields of the request, and those of the reply. The IDs of a
 * feature start with the same number.
 */
export const gameProtocol = {
  RelationGetUserInfo: request('_1_1', [['uid', safeInteger]], [['userDetailInfo', UserDetailInfo]]),
  SetHeadPortrait: request('_1_2', [['headPortrait', id]]),
  SetNickname: transaction('_1_3', [
    ['nickname', limitedText(12)],
    ['isWechat', bool],
  ]),
  SetHeadPortraitFrame: request('_1_4', [['headPortraitFrame', id]]),
  TakeDailyShareReward: transaction('_1_5', [], [['reward', text]]),
  SetFashion: request('_1_6', [['fashionId', id]], [], { mayChangeNothing: true }),
  GuideFinish: request('_1_7', [['guideId', boundedInt(1, 1_000_000)]]),
  HeroUpStar: transaction('_5_1', [
    ['heroId', id],
    ['autoFlag', flag],
  ]),
  DailyTaskComplete: transaction('_14_1', [['taskId', id]], [['reward', text]]),
  AchievementComplete: transaction('_14_2', [['taskId', id]], [['reward', text]]),
  ClientAddTaskProgress: request('_14_3', [['taskId', id]]),
  EnergyBuyReward: transaction('_19_1', [['adFlag', flag]], [['reward', text]]),
  EnergyCheckAndRecover: request('_19_2', [], [], { mayChangeNothing: true }),
  MineBlock: transaction(
    '_21_1',
    [
      ['type', boundedInt(1, 4)],
      ['depth', id],
      ['index', id],
    ],
    [['reward', text]],
    { allowParallel: true },
  ),
  MineCheckAndRewardPickaxe: request('_21_2', [], [], { mayChangeNothing: true }),
  MineTakeAdReward: transaction('_21_3', [['adIndex', id]], [['reward', text]]),
  UserSign: transaction('_22_1', [], [['reward', text]]),
  TakeSignAddUpReward: transaction('_22_2', [['rewardId', id]], [['reward', text]]),
  Lottery: transaction(
    '_23_1',
    [
      ['lotteryType', id],
      ['count', boundedInt(1, 10)],
      ['adFlag', flag],
    ],
    [['reward', text]],
  ),
  ForgeUpgradeTechnology: transaction('_24_1', [['techId', id]]),
  ForgeUpgradeSpeedUp: transaction('_24_2', [
    ['opType', flag],
    ['technologyType', boundedInt(1, 2)],
  ]),
  ForgeUpgradeEnd: request('_24_3', [], [], { once: true, mayChangeNothing: true }),
  FormationUpdate: request(
    '_27_1',
    [
      ['formationId', boundedInt(0, 2)],
      ['formationName', limitedText(12)],
      ['heroIdList', list(id, 8)],
      ['skillIdList', list(id, 8)],
    ],
    [],
    { mayChangeNothing: true },
  ),
  ChangeUsingFormationId: request('_27_2', [['formationId', boundedInt(0, 2)]]),
  ShopBuy: transaction(
    '_28_1',
    [
      ['shopItemId', id],
      ['buyNum', boundedInt(1, 99)],
    ],
    [['reward', text]],
  ),
  ShopRefresh: request('_28_2', [['shopId', id]]),
  CampUpgrade: transaction(
    '_29_1',
    [
      ['campId', boundedInt(1, 6)],
      ['oneKeyFlag', flag],
    ],
    [],
    { allowParallel: true },
  ),
  CampTypeUnlock: transaction('_29_2', [['campType', id]]),
  CampSkillLevelUp: transaction('_29_3', [['skillId', id]], [], { allowParallel: true }),
  CampTypeChange: request('_29_4', [
    ['campId', boundedInt(1, 6)],
    ['campType', id],
  ]),
  CampSkillUnlock: transaction('_29_6', [['skillId', id]]),
  MainLevelFightStart: transaction(
    '_30_1',
    [
      ['clientVersion', limitedText(100)],
      ['chapterId', id],
    ],
    [['fightStartParam', gzip]],
  ),
  PveBattleEnd: request('_30_2', [['fightEndParam', gzipBlock(MAX_RECORD_BYTES)]], [['rewards', text]]),
  MainLevelSweep: transaction('_30_3', [], [['reward', text]]),
  MainLevelTakeChapterReward: transaction('_30_4', [['chapterId', list(id, 100)]], [['reward', text]]),
  MainLevelTakeStarReward: transaction('_30_5', [['starRewardId', list(id, 1000)]], [['reward', text]]),
  MainLevelGetLastFightInfo: transaction('_30_6', [], [['fightStartParam', gzip]]),
  MainLevelTakeAdReward: transaction('_30_7', [], [['reward', text]]),
  on_PushBattleEnd: push('_30_8', [
    ['battleId', double],
    ['rewards', text],
    ['winCamp', int],
  ]),
  MainLevelGetPassInfo: request(
    '_30_9',
    [['mainLevel', id]],
    [
      ['fastestPassInfo', list(MainLevelPassRecord)],
      ['minForcePassInfo', list(MainLevelPassRecord)],
    ],
  ),
  PveBattlePartVerify: request(
    '_30_20',
    [
      ['battleId', safeInteger],
      ['endParam', gzipBlock(MAX_RECORD_BYTES)],
    ],
    [],
    { mayChangeNothing: true },
  ),
  AdventureSendHero: request('_32_1', [
    ['opType', flag],
    ['heroId', id],
    ['adventureId', id],
    ['adventurePos', boundedInt(1, 3)],
  ]),
  AdventureTakeReward: transaction('_32_2', [['adventureId', id]], [['reward', text]]),
  AdventureAutoSendHero: request('_32_3', [], [], { mayChangeNothing: true }),
  AdventureLevelUp: transaction('_32_4', [['adventureId', id]], [], { allowParallel: true }),
  RefreshMercenaryInfo: transaction('_33_0', []),
  HireMercenary: transaction('_33_1', [['rewardId', id]], [['reward', text]]),
  ShowMercenary: transaction('_33_2', [['rewardId', id]], [['reward', text]]),
  on_PushChatMessage: push('_36_0', [['msg', MessageInfo]], CHAT_CHANNEL),
  MedalTakeDailyReward: transaction('_37_1', [['medalLevel', id]], [['rewards', text]]),
  MedalTaskComplete: transaction('_37_2', [['taskId', id]], [['rewards', text]]),
  MedalLevelUp: transaction('_37_3', [], [['rewards', text]]),
  TowerStart: transaction('_38_1', []),
  TowerPickBattleHero: request('_38_2', [['heroIdList', list(id, 8)]], [], { mayChangeNothing: true }),
  TowerPickRogueEvent: transaction('_38_3', [['rougeEventList', list(id, 8)]]),
  TowerBattleStart: request('_38_4', [['clientVersion', limitedText(100)]], [['fightStartParam', gzip]]),
  SkillTaskComplete: transaction('_39_1', [['taskId', id]], [['rewards', text]]),
  SkillLevelUp: transaction('_39_2', [['skillId', id]], [], { allowParallel: true }),
  IllustratedHandbookHeroUpStar: transaction('_40_1', [['heroId', id]], [], { allowParallel: true }),
  IllustratedHandbookTakeTotalStarReward: transaction('_40_2', [], [['reward', text]]),
  SecretScriptRogueEventPick: request('_42_1', [['rogueEventId', id]], [], { mayChangeNothing: true }),
  SecretScriptRogueEventReward: transaction('_42_2', [['rogueEventId', id]], [['rewards', text]]),
  EquipmentLevelUp: transaction(
    '_43_1',
    [
      ['oneKeyFlag', flag],
      ['equipmentId', id],
    ],
    [],
    { allowParallel: true },
  ),
  EquipmentEquip: request('_43_2', [
    ['oneKeyFlag', flag],
    ['equipmentId', id],
  ]),
  EquipmentDecompose: transaction(
    '_43_3',
    [['equipmentList', list(id, MAX_RECYCLED_EQUIPS)]],
    [['rewards', text]],
  ),
  BartenderExpUp: transaction(
    '_44_1',
    [
      ['bartenderId', id],
      ['cost', limitedText(200)],
    ],
    [],
    { allowParallel: true },
  ),
  BartenderLevelUp: transaction('_44_2', [['bartenderId', id]], [], { allowParallel: true }),
  BartenderUse: request('_44_3', [['bartenderId', id]]),
  GemEquip: request(
    '_47_1',
    [
      ['gemId', id],
      ['opFlag', id],
      ['exchangeGemId', id],
    ],
    [],
    { once: true, mayChangeNothing: true },
  ),
  GemCombine: transaction('_47_2', [], [['rewards', text]]),
  GemRefine: transaction(
    '_47_3',
    [['gemId', id]],
    [
      ['gemId', int],
      ['entryId', int],
    ],
  ),
  GemCheck: request('_47_4', [['gemId', id]]),
  GetFriendList: request('_48_1', [], [['friendList', list(FriendInfo)]], CHAT_CHANNEL),
  on_PushFriendInfo: push('_48_2', [['friendList', list(FriendInfo)]], CHAT_CHANNEL),
  FriendOperate: request(
    '_48_3',
    [
      ['userId', safeInteger],
      ['opType', id],
    ],
    [],
    { ...CHAT_CHANNEL, once: true, mayChangeNothing: true },
  ),
  HandleFriendApply: request(
    '_48_4',
    [
      ['batchFlag', flag],
      ['opFlag', flag],
      ['userId', safeInteger],
    ],
    [],
    { ...CHAT_CHANNEL, once: true },
  ),
  HandleFriendGift: transaction(
    '_48_5',
    [
      ['batchFlag', flag],
      ['opFlag', flag],
      ['userId', safeInteger],
    ],
    [['rewards', text]],
    CHAT_CHANNEL,
  ),
  FriendGetRecommendList: request('_48_6', [], [['friendList', list(userInfoData)]], CHAT_CHANNEL),
  FriendSearch: request(
    '_48_7',
    [['searchInfoStr', limitedText(20)]],
    [['friendList', list(userInfoData)]],
    CHAT_CHANNEL,
  ),
  on_PushRechargeReward: push('_201_0', [
    ['orderId', int],
    ['chargeConfigId', int],
    ['reward', text],
  ]),
  TakeMonthCardDailyReward: transaction('_201_1', [['monthCardType', id]], [['reward', text]]),
  PassportTakeReward: transaction('_203_1', [['passportId', id]], [['reward', text]]),
  PassportReset: transaction('_203_2', [['passportId', id]]),
  FirstPayTakeReward: transaction('_204_1', [], [['reward', text]]),
  TakeAccumulateRechargeReward: transaction('_205_1', [['rewardId', id]], [['reward', text]]),
  ChooseChapterRewardIndex: request('_207_1', [
    ['packageId', id],
    ['rewardIndex', boundedInt(0, 4)],
  ]),
  BuyCommonPackage: transaction('_208_1', [['packageId', id]], [['rewards', text]]),
  CheatOp: transaction(
    '_999_1',
    [
      ['cheatType', id],
      ['param', list(limitedText(1000), 8)],
    ],
    [
      ['fightStartParam', gzip],
      ['fightEndParam', gzip],
    ],
    { mayChangeNothing: true },
  ),
};

/** Messages that any game could use. IDs start with "g" for the game server, and with "cg" for the chat server. */
export const genericProtocol = {
  GenGetUserInfo: request('g_1_1', [], [['userInfo', userInfoData]]),
  GenGetUserGenData: request('g_1_2', [], [['userGenData', userGenericData]]),
  GenUpdateUserInviteUserId: request('g_1_3', [['inviteUserUID', safeInteger]]),
  GenUserShareSucc: request('g_1_4', [], [], { mayChangeNothing: true }),
  GenUserUseExchangeCode: transaction('g_1_5', [['code', limitedText(30)]], [['bonus', text]], { sm: 1 }),
  // Only accepted if the server runs in developer mode.
  GenCopyUserGenData: request('g_1_6', [
    ['srcUserId', safeInteger],
    ['destUserId', safeInteger],
  ]),
  on_PushUserInfoDataChange: push('g_1_20', [
    ['changeKey', int],
    ['changeValue', text],
  ]),
  on_PushUserGenDataChange: push('g_1_21', [
    ['dataType', int],
    ['dataId', double],
    ['dataValue', text],
  ]),
  GenReadUserMail: request('g_2_1', [['mailIds', list(id, 30)]], [], { sm: 1 }),
  GenGetMailReward: transaction('g_2_2', [['mailIds', list(id, 30)]], [['bonus', text]], { sm: 1 }),
  GenDeleteUserMail: request('g_2_3', [['mailIds', list(id, 30)]], [], { sm: 1, once: true }),
  GenGetAdMailReward: transaction('g_2_4', [['mailId', id]], [['bonus', text]], { sm: 1 }),
  GenUserTimeMatExpired: request('g_3_1', [['materialType', id]], [], { mayChangeNothing: true }),
  GenClientDayChange: request('g_4_1', [], [], { mayChangeNothing: true }),
  GenGetOrderInfo: transaction('g_5_1', [['billId', id]], [['payParam', text]], {
    sm: 1,
    mayChangeNothing: true,
  }),
  GenBuyByVoucher: transaction('g_5_2', [['billId', id]], [], { sm: 1 }),
  on_PushBillPaySucc: push('g_5_9', [
    ['billId', int],
    ['orderId', double],
    ['tolvOrderId', text],
    ['useProduct', int],
  ]),
  GenUserChangeSettingItem: request('g_6_1', [
    ['settingKey', boundedInt(0, 127)],
    ['item', limitedText(8000)],
  ]),
  GenGetRankList: request(
    'g_7_1',
    [
      ['isGlobalData', bool],
      ['rankType', id],
      ['rankSeason', safeInteger],
    ],
    [['rankData', list(genUserRankData)]],
  ),
  GenGetUserCurRankInfo: request(
    'g_7_2',
    [
      ['rankType', id],
      ['rankSeason', safeInteger],
    ],
    [
      ['rankValue', double],
      ['rankExt', double],
      ['updateTime', double],
      ['myRank', int],
    ],
  ),
  GenChatSendPublic: request('g_8_1', [
    ['channelType', id],
    ['msg', limitedText(50)],
    ['chatType', id],
    ['chatExt', limitedText(300)],
  ]),
  on_GenChatPushNotice: push('g_8_10', [['noticeData', ChatNoticeData]]),
  on_GenChatPushChat: push('g_8_11', [['chatInfo', chatInfoItem]]),
  GenGetUserArenaInfo: arena.info,
  GenArenaGetEnemyInfo: arena.enemies,
  GenArenaBuyTicket: arena.ticket,
  GenArenaStartBattle: arena.start,
  GenArenaBattleFinish: arena.finish,
  GenGetArenaBattleLogData: arena.log,
  on_PushUserArenaBattleLogAdd: arena.logAdded,
  GenGetUserArenaCrossInfo: crossServerArena.info,
  GenArenaCrossGetEnemyInfo: crossServerArena.enemies,
  GenArenaCrossBuyTicket: crossServerArena.ticket,
  GenArenaCrossStartBattle: crossServerArena.start,
  GenArenaCrossBattleFinish: crossServerArena.finish,
  GenGetArenaCrossBattleLogData: crossServerArena.log,
  on_PushUserArenaCrossBattleLogAdd: crossServerArena.logAdded,
  GenChatGetRankList: request(
    'cg_3_1',
    [
      ['isGlobalData', bool],
      ['rankType', id],
      ['rankSeason', safeInteger],
    ],
    [['rankData', list(genUserRankData)]],
    CHAT_CHANNEL,
  ),
  GenChatGetUserCurRankInfo: request(
    'cg_3_2',
    [
      ['rankType', id],
      ['rankSeason', safeInteger],
    ],
    [
      ['rankValue', double],
      ['rankExt', double],
      ['updateTime', double],
      ['myRank', int],
    ],
    CHAT_CHANNEL,
  ),
  // Messages with "cg_4" are never sent, because there are no unions (guilds) yet.
  GenUnionGetUnionList: request(
    'cg_4_1',
    [['unionName', limitedText(100)]],
    [['unionInfoList', list(UnionInfoData)]],
    CHAT_CHANNEL,
  ),
  GenUnionBatchJoinUnion: request('cg_4_2', [['unionIds', list(id, 100)]], [], CHAT_CHANNEL),
  GenUnionCreateUnion: request(
    'cg_4_3',
    [
      ['unionName', limitedText(100)],
      ['unionPhoto', id],
    ],
    [],
    CHAT_CHANNEL,
  ),
  GenUnionGetUserUnionInfo: request('cg_4_4', [], [['userUnionInfoData', UserUnionInfoData]], CHAT_CHANNEL),
  GenUnionGetApplyList: request('cg_4_5', [], [['applyInfos', list(UnionApplyInfoData)]], CHAT_CHANNEL),
  GenUnionChangeUnionInfo: request(
    'cg_4_6',
    [
      ['unionName', limitedText(100)],
      ['unionPhoto', id],
      ['unionNotice', limitedText(1000)],
    ],
    [],
    CHAT_CHANNEL,
  ),
  GenUnionChangeApproveCondition: request(
    'cg_4_7',
    [
      ['autoApprove', bool],
      ['conditionId', id],
      ['conditionParams', limitedText(1000)],
    ],
    [],
    CHAT_CHANNEL,
  ),
  GenUnionAppointMember: request(
    'cg_4_8',
    [
      ['userUID', safeInteger],
      ['positionId', id],
    ],
    [],
    CHAT_CHANNEL,
  ),
  GenUnionKickOut: request('cg_4_9', [['userUID', safeInteger]], [], CHAT_CHANNEL),
  GenUnionHandleUserApply: request(
    'cg_4_10',
    [
      ['userUIDList', list(safeInteger, 100)],
      ['agree', bool],
    ],
    [],
    CHAT_CHANNEL,
  ),
  GenUnionImpeach: request('cg_4_11', [], [], CHAT_CHANNEL),
  GenUnionExitUnion: request('cg_4_12', [], [], CHAT_CHANNEL),
  on_GenPushUnionUserApply: push('cg_4_20', [['applyInfo', UnionApplyInfoData]], CHAT_CHANNEL),
  on_GenPushUnionUserApplyDelete: push('cg_4_21', [['userUIDs', list(double)]], CHAT_CHANNEL),
  on_GenPushUnionUserJoin: push('cg_4_22', [['memberInfoData', UnionMemberInfoData]], CHAT_CHANNEL),
  on_GenPushUnionUserLeave: push(
    'cg_4_23',
    [
      ['userUID', double],
      ['leaveType', int],
      ['leaveParams', text],
    ],
    CHAT_CHANNEL,
  ),
  on_GenPushUnionInfoChange: push(
    'cg_4_24',
    [
      ['changeType', int],
      ['changeParams', text],
    ],
    CHAT_CHANNEL,
  ),
  on_GenPushUnionMemberInfoChange: push(
    'cg_4_25',
    [
      ['userUID', double],
      ['changeType', int],
      ['changeParams', text],
    ],
    CHAT_CHANNEL,
  ),
  on_GenPushUnionDismiss: push('cg_4_26', [['unionId', int]], CHAT_CHANNEL),
  GenChatSendTeam: request(
    'cg_8_31',
    [
      ['teamId', limitedText(100)],
      ['msg', limitedText(300)],
      ['chatType', id],
      ['chatExt', limitedText(300)],
    ],
    [],
    CHAT_CHANNEL,
  ),
  GenChatSendPrivate: request(
    'cg_8_32',
    [
      ['friendUID', safeInteger],
      ['msg', limitedText(50)],
      ['chatType', id],
      ['chatExt', limitedText(300)],
    ],
    [],
    CHAT_CHANNEL,
  ),
  GenChatGetPublicOfflineMsg: request(
    'cg_8_40',
    [['channel', id]],
    [['msgList', list(chatInfoItem)]],
    CHAT_CHANNEL,
  ),
  GenChatGetPrivateOfflineMsg: request('cg_8_41', [], [['msgList', list(chatInfoItem)]], CHAT_CHANNEL),
};

const recordTypes = [
  MessageInfo,
  FriendInfo,
  ArenaBattleLogData,
  ChatNoticeData,
  UnionApplyInfoData,
  UnionInfoData,
  UnionMemberInfoData,
  MainLevelHeroPassInfo,
  EquipInfo,
  GemInfo,
  HeroInfo,
  HeroPropValue,
  UserDetailInfo,
  UserUnionInfoData,
  MainLevelUserPassInfo,
  MainLevelPassRecord,
];

const protocol = { ...gameProtocol, ...genericProtocol };
export const schema = createSchema(protocol, recordTypes);

/** Returns the maximum length of a text in a request, for the input field. */
export const getMaxLength = <K extends keyof typeof protocol>(
  name: K,
  field: keyof Request<(typeof protocol)[K]>,
): number => {
  const fields = (protocol[name] as Message).request!;
  const [, type] = fields.find(([fieldName]) => fieldName === field)!;
  return type.max;
};
