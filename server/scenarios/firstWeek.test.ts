// Simulates a new player's first seven days with the real services, and checks that all promised rewards are granted.

import { expect, it } from 'vitest';
import { BonusWrapper } from '../../src/base/bonus';
import { DAY_MS, DateUtil } from '../../src/base/dateUtil';
import type { BattleConfig } from '../../src/battle/define/battleConfig';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../src/battle/define/camps';
import { ChapterData } from '../../src/data/levelData';
import { MaterialType } from '../../src/data/materialType';
import {
  Camps,
  EquipmentSlots,
  Handbook,
  Heroes,
  Level,
  LotteryPools,
  Mails,
  Medal,
  ResearchLevels,
  SignIn,
  TaskProgress,
  Tower,
  WeeklyTarget,
} from '../../src/data/storedValues';
import { rowsOf } from '../../src/data/tables';
import { TaskCategory, TaskType, taskTypes } from '../../src/data/taskTypes';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import { isFeatureUnlocked } from '../../src/game/services/moduleOpenService';
import type { GenUserRankData } from '../../src/protocol/records/genUserRankData';
import { Clock } from '../clock';
import type { Player } from '../player/player';
import type { VerifiedResult } from '../rules/battle/battleReplay';
import { startClient } from '../testing/client';
import { DailyPlayer } from '../testing/dailyPlayer';
import { createTestGame } from '../testing/game';
import { countItems } from '../testing/ownedItems';

const DAYS = 7;
const NINE_HOURS_MS = 9 * 3_600_000;
/** The contents of chests are random, and duplicate heroes are converted to pieces. */
const RANDOM_REWARDS: number[] = [MaterialType.CHEST, MaterialType.HERO];

/** The client counts watched ads, and the simulated player never pays. */
const UNCOUNTED_TASKS: number[] = [TaskType.watchAds, TaskType.recharge];

const broken: string[] = [];
// Start on a Monday morning.
Clock.move(DateUtil.getNextWeekZeroTime(Clock.now()) + NINE_HOURS_MS - Clock.now());
const game = createTestGame();
const client = startClient(game);

/** The simulated tower run is lost on this floor. Later runs end earlier than the first one. */
let lastFloor = 8;
/** Returns a victory without a battle. The server computes everything that follows from it. */
function winAtOnce({ modeData }: BattleConfig): VerifiedResult {
  const { maxWave } = ChapterData.getChapterInfoById(modeData!.chapterId!);
  const battleExtraInfo = {
    fightWave: maxWave,
    star: 3,
    killMonsterCount: 60,
    killBossCount: 1,
    battleSkillInfoStr: '9001:3',
  };
  const winCampId: number = (modeData!.floor ?? 0) < lastFloor ? PLAYER_CAMP : ENEMY_CAMP;
  return {
    winCampId,
    endFrame: 2000,
    houseHpPer: 1,
    battleExtraInfo,
    pickedCards: [1, 2, 3],
  } as VerifiedResult;
}

const sum = (counts: readonly number[]): number => counts.reduce((all, count) => all + count, 0);
/** Counters of tasks, computed from other data. */
const getExpectedCounters = (player: Player, day: number): [type: TaskType, count: number][] => [
  [TaskType.login, day + 1],
  [TaskType.reachLevel, player.get(Level.lastWonLevel)],
  [TaskType.ownHeroes, player.ids(Heroes).length],
  [TaskType.raiseStars, sum(player.entries(Heroes).map(([, { heroStar }]) => heroStar - 1))],
  [TaskType.upgradeBuildings, sum(player.entries(Camps).map(([, { campLevel = 1 }]) => campLevel - 1))],
  [TaskType.research, sum(player.entries(ResearchLevels).map(([, level]) => level))],
  [
    TaskType.upgradeEquips,
    sum(player.entries(EquipmentSlots).map(([, { equipmentLevel }]) => equipmentLevel - 1)),
  ],
  [TaskType.recruit, sum(player.entries(LotteryPools).map(([, { totalDrawCount }]) => totalDrawCount))],
];
/** Values that never decrease. */
const records = (player: Player): [name: string, value: number][] => [
  ['the highest floor', player.get(Tower.highestFloor)],
  ['the medal', player.get(Medal.level)],
  ['the handbook', player.get(Handbook.score)],
  ...taskTypes.map(({ id, name }): [string, number] => [name, player.get(TaskProgress.byId(id))]),
];

/** Checks that all displayed rewards are granted, and reported as they were shown. */
class CheckedPlayer extends DailyPlayer {
  private readonly _fought = new Map<TaskType, number>();
  private _records: ReturnType<typeof records> = [];

  override playSession(day: number): void {
    super.playSession(day);
    const { player } = this.game;
    const check = (what: string, one: unknown, other: unknown): void => {
      if (one !== other) broken.push(`day ${day}: ${what} is both ${one} and ${other}`);
    };
    check('days signed in', player.get(SignIn.totalDays), day);
    for (const [type, count] of [...getExpectedCounters(player, day), ...this._fought])
      check(taskTypes.find(({ id }) => id === type)!.name, player.get(TaskProgress.byId(type)), count);
    for (const [i, value] of [
      player.get(Level.lastWonLevel),
      player.state.power,
      player.get(Tower.highestFloor),
    ].entries()) {
      const request = { rankType: i + 1, isGlobalData: false, rankSeason: 0 };
      const { myRank } = this.game.ask('GenGetUserCurRankInfo', request);
      const { rankData } = this.game.ask('GenGetRankList', request);
      const index = rankData.findIndex(({ userInfo }: GenUserRankData) => userInfo.userUID === player.uid);
      check(`the rank in ranking ${i + 1}`, myRank, index + 1);
      check(`the score in ranking ${i + 1}`, rankData[index]?.rankValue, value);
    }
    const now = records(player);
    for (const [i, [name, before]] of this._records.entries())
      if (now[i][1] < before) broken.push(`day ${day}: ${name} falls from ${before} to ${now[i][1]}`);
    this._records = now;
  }
  private count(type: TaskType, more: number): void {
    this._fought.set(type, (this._fought.get(type) ?? 0) + more);
  }
  override take(what: string, promised: string, work: () => void): void {
    const before = countItems(this.game.player);
    this.client.rejected.length = 0;
    work();
    const after = countItems(this.game.player);
    if (this.client.rejected.length > 0) broken.push(`day ${this.day}: ${what} is rejected`);
    for (const item of BonusWrapper.parseFromString(promised, true).getAllBonuses()) {
      const received = (after.get(item.bonusKey()) ?? 0) - (before.get(item.bonusKey()) ?? 0);
      if (!RANDOM_REWARDS.includes(item.materialType) && received < item.count - 0.01)
        broken.push(`day ${this.day}: ${what} promises ${item.bonusToString()}, but grants ${received}`);
    }
  }
  protected override end(param: BattleConfig, end: VerifiedResult): string {
    const before = countItems(this.game.player);
    const rewards = super.end(param, end);
    const { killMonsterCount, killBossCount } = end.battleExtraInfo;
    this.count(TaskType.killMonsters, killMonsterCount);
    this.count(TaskType.killBosses, killBossCount);
    if (param.modeData!.floor) this.count(TaskType.climbTower, 1);
    else if (end.winCampId === PLAYER_CAMP) this.count(TaskType.winLevels, 1);
    const after = countItems(this.game.player);
    for (const item of BonusWrapper.parseFromString(rewards, true).getAllBonuses())
      if ((after.get(item.bonusKey()) ?? 0) < (before.get(item.bonusKey()) ?? 0) + item.count)
        broken.push(`a battle reports ${item.bonusToString()}, but doesn't grant it`);
    if (!rewards && end.winCampId === PLAYER_CAMP && !param.modeData!.floor)
      broken.push('a victory has no reward');
    return rewards;
  }
}

/** Checks that everything that resets daily is available again. */
function checkNewDay(day: number): void {
  const shop = serviceOf('ShopService');
  const used = {
    goods: rowsOf('shopItemsSetting').filter((row) => row.buyType === 1 && shop.getPurchaseCount(row.id) > 0)
      .length,
    tasks: serviceOf('TaskService')
      .getTasks(TaskCategory.daily)
      .filter(({ isClaimed }) => isClaimed).length,
    stamina:
      serviceOf('BuyStaminaService').getEnergBuyCount(0) + serviceOf('BuyStaminaService').getEnergBuyCount(1),
    sweeps: serviceOf('LevelService').getTodaySweepNum(),
    draws: serviceOf('LotteryService').getLotteryInfo(1)!.freeDrawCount,
  };
  for (const [name, count] of Object.entries(used))
    if (count > 0) broken.push(`day ${day} starts with used ${name}`);
}

it('all promised rewards are granted', () => {
  const player = new CheckedPlayer(game, client, { watchesAds: true, fight: winAtOnce });
  const stamina = serviceOf('BuyStaminaService');
  player.take('stamina', stamina.getBuyReward(0), () => stamina.reqEnergyBuyReward(0, () => {}));
  client.wait(DAY_MS);
  for (let day = 1; day <= DAYS; day++) {
    checkNewDay(day);
    player.playSession(day);
    lastFloor = 4;
    const shop = serviceOf('ShopService');
    const offeredGoods = [1, 2].flatMap((store) => shop.getGoodsListByStoreType(store));
    for (const row of rowsOf('shopItemsSetting'))
      if (offeredGoods.includes(row) !== isFeatureUnlocked(row.functionOpenID))
        broken.push(`day ${day}: ${row.itemsId} is sold before its feature is unlocked, or not afterwards`);
    client.wait(DAY_MS);
  }
  expect(broken).toEqual([]);
  expect(serviceOf('LevelService').getCurrLevel()).toBeGreaterThan(40);
  // Better items are equipped, not recycled.
  expect(
    serviceOf('EquipService')
      .getBodyEquips()
      .some(({ quality }) => quality > 1),
  ).toBe(true);
  const uncounted = taskTypes.filter(
    ({ id }) => !UNCOUNTED_TASKS.includes(id) && game.player.get(TaskProgress.byId(id)) === 0,
  );
  expect(uncounted.map(({ name }) => `"${name}" is never counted`)).toEqual([]);
  // Each reached step of the weekly target was mailed.
  const rewardMails = game.player.entries(Mails).filter(([, { t }]) => t === '每周目标奖励');
  expect(rewardMails.length).toBeGreaterThanOrEqual(game.player.get(WeeklyTarget.rewardCount));
});
