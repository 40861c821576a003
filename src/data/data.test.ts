import { beforeEach, describe, expect, it, vi } from 'vitest';
import { DAY_MS, DateUtil } from '../base/dateUtil';
import type { FeatureId, PlayerDataReader } from '../base/ids';
import { CreateMonsterData } from '../battle/define/info/monsterData';
import { ActivityDateCheckUtil, OfferDateCheckUtil } from './activityTime';
import { AdventureData } from './adventureData';
import { BattleRogueData } from './cardData';
import { ConfigParser } from './configParser';
import { EquipData, GemData } from './equipData';
import { BartenderData, HandbookData, ModuleOpenData, PlayerData, TaskData } from './featureData';
import { gameState } from './gameState';
import { HeroData } from './heroData';
import { BattleData, ChallengeAbyssData, ChapterData, getRewardLevel, LevelData } from './levelData';
import { AttrData, RoleData } from './roleData';
import type { SkillRow, TableName, TableRow } from './rows';
import { ActivityData } from './shopData';
import { SkillData } from './skillData';
import { Level } from './storedValues';
import { DataService } from './tables';

function installTestTables(tables: { [K in TableName]?: Partial<TableRow<K>>[] }): void {
  const parser = new ConfigParser();
  parser.addPatchCfg(tables as Record<string, object[]>);
  DataService.instance.setupData(parser);
}

describe('heroes and units', () => {
  beforeEach(() =>
    installTestTables({
      heroStarCost: [20, 3, 1].map((heroStar) => ({ heroQuality: 4, heroStar })),
      resonanceSetting: [{ condition: '3#5' }, { condition: '5#3', atk: 1 }, { condition: '5#3', atk: 2 }],
      attributeSetting: [
        { id: 1, name: '攻击', dataName: 'atk', numberType: 1 },
        { id: 2, name: '暴击', dataName: 'addCrit', numberType: 2 },
      ],
      unitRepressionSetting: [{ id: 1, attackJob: '2#3', damageAdd: 1500, type: '', damageReduce: 500 }],
      unitBasicSetting: [{ id: 9, type: 1, hp: 70, replaceSkillId: '901', skillId: '101#55#102' }],
      skillBase: [101, 102, 901].map((id) => ({ id, activeSkill: Number(id > 900) })),
    }),
  );

  it.each([
    ['colour of a quality', () => HeroData.getQualityColor(7), '#27FFE8'],
    ['colour of an unknown quality', () => HeroData.getQualityColor(8), '#FFFFFF'],
    [
      'star tier',
      () => [1, 3, 30, 31].map(HeroData.getHeroStarNewUIUrl),
      ['Star_1+', 'Star_5+', 'Star_25+', 'Star_Max'],
    ],
    ['stars above the maximum', () => HeroData.getOffsetNewStar(25, 4), 5],
    ['stars within a tier', () => HeroData.getOffsetNewStar(9, 4), 3],
    ['maximum stars of a quality without rows', () => HeroData.getHeroMaxStarNum(5), 1],
    ['stars in groups of five', () => [0, 10, 12].map(HeroData.transformStarNum2UINum), [5, 5, 2]],
    ['resonance by count and quality', () => HeroData.getYadeCfgByCountAndQuality(3, 5)?.atk, 1],
    [
      'parsed attributes',
      () => AttrData.transformProps('1:100#3:2000#').map(({ propType }) => propType),
      [1, 3],
    ],
    [
      'text of an absolute value',
      () => AttrData.getAttrTxt('1:150', '#4aed3d'),
      '攻击[color=#4aed3d]+150[/color]',
    ],
    ['text of percentages', () => AttrData.getAttrTxt('2:150#2:100'), '暴击+1.5% 暴击+1%'],
    [
      'damage modifiers against other careers',
      () => RoleData.getRepressionInfo(1),
      { job: 1, damageAdd: { 2: 1500, 3: 1500 }, damageReduce: {} },
    ],
  ])('%s', (_name, getValue, expected) => expect(getValue()).toEqual(expected));

  it('puts replacing skills of a role first, and skips missing ones', () => {
    const error = vi.spyOn(console, 'error').mockImplementation(() => {});
    const { skillInfo, propInfo, baseInfo } = CreateMonsterData.createData(9, 3, 10, 20);
    expect(skillInfo!.skillInfoList.map(({ skillId, isPassive }) => [skillId, isPassive])).toEqual([
      [901, false],
      [101, true],
      [102, true],
    ]);
    expect(error).toHaveBeenCalledOnce();
    expect([propInfo.propValues[3], propInfo.propValues[4]]).toEqual([70, 70]);
    expect(baseInfo).toMatchObject({ id: 3, campId: 2, teamId: 2, x: 10, y: 20, vy: 1 });
    error.mockRestore();
  });
});

describe('levels', () => {
  beforeEach(() =>
    installTestTables({
      chapterSetting: [
        { id: 0, chapter: 0 },
        { id: 2, chapter: 1, chapterMap: 4 },
        {
          id: 1,
          chapter: 1,
          maxWave: 12,
          waveReward: '1:1:2',
          rewardLeastWave: '5#10#11',
          leastReward: '1:1:10|1:1:20#2:5:1',
        },
        { id: 3, chapter: 1, test: 1 },
        { id: 4, chapter: 2, test: 1, chapterMap: 6 },
      ],
      chapterTowerSetting: [{ id: 1, chapter: 1, chapterMap: 5 }],
      towerReward: [{ leastReward: '1:1:100', levelReward: '1:1:10' }],
      rogueOptionSetting: [
        { id: 7, cardType: 1, effect: '0:5:120#1:7:130' },
        { id: 8, cardType: 2, effect: '0:5:120' },
      ],
    }),
  );
  const rewardText = (wave?: number): string => ChapterData.getChapterReward(1, wave).bonusWrapperToString();

  it.each([
    ['rewards of all thresholds, increased by further waves', () => rewardText(), '1:1:48#2:5:1'],
    ['no reward before the first threshold', () => rewardText(4), ''],
    ['no reward beyond the last wave', () => rewardText(99), '1:1:48#2:5:1'],
    [
      'levels without the first row',
      () => [LevelData.getInfoById(0), LevelData.getCopyList().length],
      [undefined, 4],
    ],
    ['levels without test levels', () => LevelData.getLevelsByChapterId(1).map(({ id }) => id), [1, 2]],
    [
      'last level of a chapter, including test levels',
      () => [LevelData.getChapterMaxLevel(1)?.id, LevelData.getChapterIdList()],
      [3, [1]],
    ],
    ['last level instead of an unknown one', () => ChapterData.getChapterInfoById(99).id, 4],
    [
      'rewards of tower floors',
      () =>
        [0, 1, 5].map((floor) =>
          ChallengeAbyssData.getChapterReward(floor)!
            .getAllBonuses()
            .reduce((sum, { count }) => sum + count, 0),
        ),
      [100, 100, 140],
    ],
    [
      'background images',
      () =>
        [
          [1, 2],
          [10, 1],
          [10, 9],
          [7, 2],
        ].map(([mode, id]) => BattleData.getChapterChapterMap(mode, id)),
      [4, 5, 1, 1],
    ],
    ['heroes of cards', () => [7, 8, 9].map(BattleRogueData.getRougueHeroId), [130, -1, -1]],
  ])('%s', (_name, getValue, expected) => expect(getValue()).toEqual(expected));

  it('pay like the reached level until they are won', () => {
    const wonLevel = 20;
    const reachedLevel = 60;
    const player = { get: (value: unknown) => (value === Level.lastWonLevel ? wonLevel : reachedLevel) };
    const levels = [20, 21, 61];
    expect(levels.map((level) => getRewardLevel(player as PlayerDataReader, level))).toEqual([20, 60, 61]);
  });
});

it.each([
  ['攻击提高{0}%。', '15', 5, '攻击提高27%。'],
  ['伤害降低{0}%，至多{1}%。', '12#50', 20, '伤害降低50%，至多50%。'],
  ['6秒内各挡下{0}次攻击。', '6', 2, '6秒内各挡下7次攻击。'],
])('describes a skill "%s" with the values of its level', (describe, skillParams, level, expectedText) => {
  expect(SkillData.describe({ describe, skillParams } as SkillRow, level)).toBe(expectedText);
});

describe('features', () => {
  beforeEach(() =>
    installTestTables({
      achiveTaskSetting: [{ id: 3 }, { id: 1 }],
      adventureTimesLimitSetting: [
        { id: 1, isOpen: 1 },
        { id: 2, isOpen: 0 },
      ],
      adventureAddSetting: [
        { heroPower: 100, addPercent: 5 },
        { heroPower: 200, addPercent: 9 },
      ],
      barGuestSetting: [
        { id: 2, unlockChapter: 20 },
        { id: 1, unlockChapter: 10 },
      ],
      equipBasicSetting: [{ type: 1, cost1: '2:14', cost2: '2:15' }],
      equipLvUpSetting: [
        { level: 1, cost1: 6, cost2: 1 },
        { level: 2, cost1: -1, cost2: 1 },
        { level: 3, cost1: -1, cost2: -1 },
      ],
      gemBasicSetting: [{ id: 12, type: 1, quality: 2, defaultEntryGroup: '5' }],
      entrySetting: [{ id: 51, group: 5, desc: '攻击{a}，生命{b}', descValue: '1|2#3|4' }],
      handbookBasicSetting: [{ littlestar: '#1:2#5:10#' }],
      lvexpSetting: [
        { level: 2, experience: 20 },
        { level: 1, experience: 0 },
        { level: 3, experience: 30 },
      ],
      moduleOpenSetting: [
        { id: 1 as FeatureId, side: '1', sort: 9, isRecharge: 0, redId: 'A' },
        { id: 2 as FeatureId, side: '1', sort: 2, isRecharge: 1, redId: 'B' },
        { id: 3 as FeatureId, side: '', sort: 1, isRecharge: 0 },
      ],
    }),
  );
  const getEntryIds = (): number[] => ModuleOpenData.getEntrysByPos(1).map(({ moduleId }) => moduleId);

  it.each([
    ['achievements in order', () => TaskData.achiveTaskBasicCfgs.map(({ id }) => id), [1, 3]],
    ['closed outpost', () => AdventureData.instance.getVentureHouseInfo(2), null],
    [
      'bonus by hero power',
      () => [99, 100, 250].map((power) => AdventureData.instance.getAdventurePowerAdd(power)),
      [0, 5, 9],
    ],
    [
      'last unlocked guest',
      () => [10, 11, 99].map((level) => BartenderData.getBartenderCfgByLv(level)?.id),
      [undefined, 1, 2],
    ],
    [
      'no upgrade cost at the maximum level',
      () => [1, 2, 3].map((level) => EquipData.getStrengthenCfg(1, level)),
      [
        { type: 1, level: 1, isMax: false, cost: '2:14:6#2:15:1' },
        { type: 1, level: 2, isMax: false, cost: '2:14:-1#2:15:1' },
        { type: 1, level: 3, isMax: true, cost: '' },
      ],
    ],
    [
      'effects of a gem',
      () => [GemData.getGemTotalEffect(1, 2), GemData.getGemTotalEffect(9, 1)],
      [[{ id: 51, desc: '攻击3，生命4' }], []],
    ],
    ['handbook scores', () => [5, 6].map(HandbookData.getScore), [10, 0]],
    ['experience for the next level', () => [1, 2, 3].map(PlayerData.getLvUpNeedExp), [20, 30, 30]],
    ['lobby entries in order', getEntryIds, [2, 1]],
  ])('%s', (_name, getValue, expected) => expect(getValue()).toEqual(expected));

  it('hides paid entries if the platform has no payments', () => {
    const canPay = vi.spyOn(gameState, 'canPay').mockReturnValue(false);
    expect(getEntryIds()).toEqual([1]);
    canPay.mockRestore();
  });
});

describe('open times', () => {
  ActivityData.init();
  const MONDAY = DateUtil.getCurWeekZeroTime(Date.UTC(2026, 5, 10));
  const row = {
    severOpen: 1,
    openType: 3,
    type: '',
    severOpenTime: DAY_MS,
    severCloseTime: 2 * DAY_MS,
    isLoop: 0,
    loopTime: 0,
    intervalLoopTime: 0,
    clientDisplayBegin: 0,
    clientDisplayEnd: 3 * DAY_MS,
    clientOpenTime: DAY_MS,
    clientCloseTime: 2 * DAY_MS,
  };
  const rows = [
    { ...row, id: 1 },
    { ...row, id: 2, isLoop: 1, loopTime: 2, intervalLoopTime: 2 * DAY_MS },
    { ...row, id: 3, severOpen: 0 },
    { ...row, id: 4, isLoop: 1 },
  ];
  const getState = (id: number, time: number): unknown[] => {
    vi.spyOn(DateUtil, 'getServerTimeInMs').mockReturnValue(MONDAY + time);
    const state = ActivityDateCheckUtil.checkUserActivityTime(id);
    const visibility = [state.canDisplayEntryNow(), state.isActRealOpen()];
    vi.restoreAllMocks();
    return [state.isOpen, state.loopIndex, ...visibility];
  };

  it.each([
    ['before the window, but visible', 1, DAY_MS / 2, [false, 0, true, false]],
    ['first millisecond of the window', 1, DAY_MS, [true, 0, true, false]],
    ['within the window', 1, DAY_MS + 1, [true, 0, true, true]],
    ['after the window, but visible', 1, 2 * DAY_MS, [false, 0, true, false]],
    ['second window', 2, 3.5 * DAY_MS, [true, 1, true, true]],
    ['no third window', 2, 5.5 * DAY_MS, [false, 2, true, false]],
    ['disabled', 3, DAY_MS + 1, [false, -1, false, false]],
    ['unknown', 9, DAY_MS + 1, [false, -1, false, false]],
    ['repeated without an interval: only once', 4, DAY_MS + 1, [true, 0, true, true]],
  ])('%s', (_name, id, time, expected) => {
    installTestTables({ activityOpenTimeSetting: rows });
    expect(getState(id, time)).toEqual(expected);
  });

  it('excludes activities that are relative to the month from the lobby', () => {
    installTestTables({
      activityOpenTimeSetting: [
        { ...row, id: 1, openType: 4, severOpenTime: 0, severCloseTime: 31 * DAY_MS },
      ],
    });
    const results = [ActivityDateCheckUtil, OfferDateCheckUtil].map((util) => util.checkUserActivityTime(1));
    expect(results.map(({ isOpen, loopIndex }) => [isOpen, loopIndex])).toEqual([
      [true, 0],
      [false, -1],
    ]);
  });

  it('uses new open times when the tables are replaced', () => {
    installTestTables({ activityOpenTimeSetting: rows });
    expect(getState(1, DAY_MS + 1)[0]).toBe(true);
    installTestTables({ activityOpenTimeSetting: [{ ...row, id: 1, severOpen: 0 }] });
    expect(getState(1, DAY_MS + 1)[0]).toBe(false);
  });
});
