// Campaign levels: battles, sweeps and rewards.

import { hasPaidCard } from '../../../src/data/bonuses';
import { getEconomyBonus } from '../../../src/data/economy';
import { EconomyEffect } from '../../../src/data/economyEffects';
import { getMaxSweeps } from '../../../src/data/featureData';
import { FeatureId } from '../../../src/data/features';
import { ChapterData, ChapterRewardData, getReachedLevel, LevelData } from '../../../src/data/levelData';
import { ModeType } from '../../../src/data/modeType';
import { PaidCardType } from '../../../src/data/products';
import { Level } from '../../../src/data/storedValues';
import { byId } from '../../../src/data/tables';
import { GZipInfoData } from '../../../src/protocol/records/gzipInfoData';
import { mapSkippingErrors, type RequestHandlers, throwRequestError } from '../../net/requestHandler';
import type { Player } from '../../player/player';
import { addTaskProgress, TaskType } from '../common/counters';
import { grant, joinRewards } from '../common/materials';
import { mainLevel, requireFeatureUnlocked } from '../common/modules';
import { spendStamina } from '../common/stamina';
import { findStartParam, gzipParam, startBattle, tryResumeBattle } from './currentBattle';
import { getLevelRecords } from './records';

const starRewardRow = byId('dungeonStarRewardSetting');

function claimStars(player: Player, id: number): string {
  const row = starRewardRow(id);
  if (!row || (player.get(Level.stars)[row.dungeonID - 1] ?? 0) < row.needNum)
    throwRequestError(`star reward ${id} is not earned`);
  // Each list contains the claimed IDs of a range of 100.
  const claimedList = Level.claimedStarRewards(Math.floor(id / 100));
  const claimedIds = player.get(claimedList);
  if (claimedIds.includes(id)) throwRequestError(`star reward ${id} is taken`);
  player.set(claimedList, [...claimedIds, id]);
  return row.dungeonStarReward;
}

function claimChapter(player: Player, id: number): string {
  const lastLevel = LevelData.getChapterMaxLevel(id);
  const row = ChapterRewardData.getInfoByChapterId(id);
  if (!lastLevel || !row || mainLevel(player) < lastLevel.id)
    throwRequestError(`chapter ${id} is not passed`);
  const claimedIds = player.get(Level.claimedChapterRewards);
  if (claimedIds.includes(id)) throwRequestError(`the reward of chapter ${id} is taken`);
  player.set(Level.claimedChapterRewards, [...claimedIds, id]);
  return row.chapterReward;
}

export const levelHandlers = {
  /** Starts a battle. Here and in the battle's parameters, `chapterId` is the ID of a level. */
  MainLevelFightStart(context, { chapterId }) {
    const level = LevelData.getInfoById(chapterId);
    if (!level || chapterId > mainLevel(context.player) + 1)
      throwRequestError(`level ${chapterId} is not open`);
    spendStamina(context, level.cost);
    const battle = { modeType: ModeType.chapter, modeData: { chapterId }, stamina: level.cost };
    return { fightStartParam: startBattle(context, battle) };
  },

  MainLevelSweep(context) {
    const { player, now } = context;
    const passedLevel = mainLevel(player);
    requireFeatureUnlocked(player, FeatureId.LevelSweep);
    const sweepsToday = player.get(Level.sweeps);
    if (!hasPaidCard(player, PaidCardType.privilege, now) && sweepsToday >= getMaxSweeps())
      throwRequestError('no sweeps left today');
    spendStamina(context, ChapterData.getChapterInfoById(passedLevel).cost);
    player.set(Level.sweeps, sweepsToday + 1);
    addTaskProgress(context, TaskType.sweep);
    const reward = ChapterData.getChapterReward(getReachedLevel(player)).bonusWrapperToString();
    // Bonuses are in basis points (0.01 %).
    const rewardFactor = 1 + getEconomyBonus(player, EconomyEffect.sweepReward, now) / 10000;
    return { reward: grant(context, reward, rewardFactor) };
  },

  MainLevelTakeChapterReward(context, { chapterId: chapterIds }) {
    const rewards = mapSkippingErrors(chapterIds, (id) => claimChapter(context.player, id));
    return { reward: grant(context, joinRewards(...rewards)) };
  },
  MainLevelTakeStarReward(context, { starRewardId: rewardIds }) {
    const rewards = mapSkippingErrors(rewardIds, (id) => claimStars(context.player, id));
    return { reward: grant(context, joinRewards(...rewards)) };
  },

  /**
   * Grants the last battle's reward again after a rewarded ad, even if the next battle has already started.
   */
  MainLevelTakeAdReward(context) {
    const { player } = context;
    const { battle } = player.state;
    // A battle has no outcome until it has ended.
    const outcome = battle?.outcome ?? battle?.previousBattle?.outcome;
    if (!outcome?.rewards || outcome.doubled) throwRequestError('no reward to double');
    const doubledCount = player.get(Level.adDoubledRewardCount);
    if (doubledCount >= ChapterData.barrierConstantCfg.doubleRewardTimes)
      throwRequestError('no doublings left today');
    player.set(Level.adDoubledRewardCount, doubledCount + 1);
    outcome.doubled = true;
    return { reward: grant(context, outcome.rewards) };
  },

  MainLevelGetLastFightInfo(context) {
    const param = findStartParam(context) ?? throwRequestError('no battle was fought');
    // An empty parameter tells the client that the battle was cancelled.
    return {
      fightStartParam: tryResumeBattle(context) ? gzipParam(param) : new GZipInfoData().setJsonStr(''),
    };
  },
  MainLevelGetPassInfo: ({ server }, { mainLevel: level }) => getLevelRecords(server, level),
} satisfies RequestHandlers;
