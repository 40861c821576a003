// The target of the week: points for heroes in one week, for ore in the next.

import { DAY_MS, DateUtil } from '../../src/base/dateUtil';
import { WeeklyTargetData } from '../../src/data/activityData';
import { Weekly } from '../../src/data/cells';
import { ModuleId } from '../../src/data/features';
import { PackKind } from '../../src/data/products';
import type { RequestContext } from '../net/requestContext';
import { sendMail } from './common/mail';
import { parse } from './common/materials';
import { isOpen } from './common/modules';

const WEEK_MS = 7 * DAY_MS;

export function startWeeklyActivity({ player, now }: RequestContext): void {
  if (player.get(Weekly.endTime) > now || !isOpen(player, ModuleId.WeeklyTarget)) return;
  const start = DateUtil.getCurWeekZeroTime(now);
  // The new activity is told before its score.
  player.set(
    Weekly.activity,
    Math.round(start / WEEK_MS) % 2 === 0 ? PackKind.heroesWeek : PackKind.mineWeek,
  );
  player.set(Weekly.endTime, start + WEEK_MS);
  for (const cell of [Weekly.round, Weekly.reward, Weekly.score]) player.set(cell, 0);
}

/** Rewards that are reached come by mail; after the last one the next round begins. */
function score({ player, now }: RequestContext, points: number): void {
  const activity = WeeklyTargetData.getBasicCfgByType(player.get(Weekly.activity));
  if (!activity || points <= 0) return;
  const steps = WeeklyTargetData.getRewardCfgsByActId(activity.id);
  const top = steps.at(-1)!.demand;
  let round = player.get(Weekly.round);
  let before = player.get(Weekly.score);
  let total = before + points;
  for (;;) {
    for (const { demand, des, reward } of steps)
      if (demand > before && demand <= total)
        sendMail(player, now, '每周目标奖励', `恭喜你完成目标：${des}`, reward);
    if (total < top || round + 1 >= activity.round) break;
    total -= top;
    before = 0;
    round++;
  }
  player.set(Weekly.round, round);
  player.set(Weekly.reward, steps.filter(({ demand }) => demand <= total).length);
  player.set(Weekly.score, total);
}

export function scoreHeroes(context: RequestContext, reward: string): void {
  if (context.player.get(Weekly.activity) !== PackKind.heroesWeek) return;
  const { getHeroPoints } = WeeklyTargetData;
  score(
    context,
    parse(reward).reduce((sum, { materialId, count }) => sum + getHeroPoints(materialId) * count, 0),
  );
}
export function scoreOre(context: RequestContext, reward: string): void {
  if (context.player.get(Weekly.activity) !== PackKind.mineWeek) return;
  const { getOrePoints } = WeeklyTargetData;
  score(
    context,
    parse(reward).reduce(
      (sum, { materialType, materialId, count }) => sum + getOrePoints(materialType, materialId) * count,
      0,
    ),
  );
}
