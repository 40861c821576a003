// The weekly target: points for recruited heroes and for ore, in alternating weeks.

import { DAY_MS, DateUtil } from '../../src/base/dateUtil';
import { WeeklyTargetData } from '../../src/data/featureData';
import { FeatureId } from '../../src/data/features';
import { WeeklyTargetKind } from '../../src/data/products';
import { WeeklyTarget } from '../../src/data/storedValues';
import type { RequestContext } from '../net/requestContext';
import { sendMail } from './common/mail';
import { parseItems } from './common/materials';
import { isFeatureUnlocked } from './common/modules';

const WEEK_MS = 7 * DAY_MS;

export function startWeeklyActivity({ player, now }: RequestContext): void {
  if (player.get(WeeklyTarget.endTime) > now || !isFeatureUnlocked(player, FeatureId.WeeklyTarget)) return;
  const start = DateUtil.getCurWeekZeroTime(now);
  // Rounded, because weeks start on Monday, but timestamps count from a Thursday.
  const weekNumber = Math.round(start / WEEK_MS);
  // Set the activity first, because the client needs it before the score.
  player.set(WeeklyTarget.targetId, weekNumber % 2 === 0 ? WeeklyTargetKind.heroes : WeeklyTargetKind.mine);
  player.set(WeeklyTarget.endTime, start + WEEK_MS);
  for (const counter of [WeeklyTarget.round, WeeklyTarget.rewardCount, WeeklyTarget.score])
    player.set(counter, 0);
}

/**
 * Adds points if `kind` is this week's target, and mails the rewards that were reached. The next round starts after the
 * last reward.
 */
function addScore({ player, now }: RequestContext, kind: number, points: number): void {
  const activity = WeeklyTargetData.getBasicCfgByType(kind);
  if (player.get(WeeklyTarget.targetId) !== kind || !activity || points <= 0) return;
  const targets = WeeklyTargetData.getRewardCfgsByActId(activity.id);
  const maxDemand = targets.at(-1)!.demand;
  const mailRewards = (previousScore: number, newScore: number): void => {
    for (const { demand, des, reward } of targets)
      if (demand > previousScore && demand <= newScore)
        sendMail(player, now, { title: '每周目标奖励', text: `恭喜你完成目标：${des}`, reward });
  };
  const previousScore = player.get(WeeklyTarget.score);
  let round = player.get(WeeklyTarget.round);
  let score = previousScore + points;
  mailRewards(previousScore, score);
  while (score >= maxDemand && round + 1 < activity.round) {
    round++;
    score -= maxDemand;
    mailRewards(0, score);
  }
  player.set(WeeklyTarget.round, round);
  player.set(WeeklyTarget.rewardCount, targets.filter(({ demand }) => demand <= score).length);
  player.set(WeeklyTarget.score, score);
}

/** Adds the points for the heroes in a reward, if heroes count this week. */
export function addHeroPoints(context: RequestContext, reward: string): void {
  let points = 0;
  for (const { materialId, count } of parseItems(reward))
    points += WeeklyTargetData.getHeroPoints(materialId) * count;
  addScore(context, WeeklyTargetKind.heroes, points);
}
/** Adds the points for the ore in a reward, if ore counts this week. */
export function addOrePoints(context: RequestContext, reward: string): void {
  let points = 0;
  for (const { materialType, materialId, count } of parseItems(reward))
    points += WeeklyTargetData.getOrePoints(materialType, materialId) * count;
  addScore(context, WeeklyTargetKind.mine, points);
}
