// The target of the week: points for heroes in one week, for ore in the next.

import { DateUtil } from '../../src/base/dateUtil';
import { WeeklyTargetData } from '../../src/game/data/activityData';
import { ModuleId } from '../../src/game/data/features';
import { HeroData } from '../../src/game/data/heroData';
import { partsOf } from '../../src/game/data/tables';
import type { Turn } from '../net/turn';
import { Cell } from './ground/cells';
import { sendMail } from './ground/mail';
import { parse } from './ground/materials';
import { isOpen } from './ground/modules';

const Week = { ACTIVITY: 1, END: 2, ROUND: 3, REWARD: 4, SCORE: 5 } as const;
const HEROES = 4;
const MINE = 5;
const WEEK_MS = 7 * 86_400_000;

export function startWeek({ player, now }: Turn): void {
  if (player.get(Cell.WEEKLY, Week.END, 0) > now || !isOpen(player, ModuleId.WeeklyTarget)) return;
  const start = DateUtil.getCurWeekZeroTime(now);
  // The new activity is told before its score.
  player.set(Cell.WEEKLY, Week.ACTIVITY, Math.round(start / WEEK_MS) % 2 === 0 ? HEROES : MINE);
  player.set(Cell.WEEKLY, Week.END, start + WEEK_MS);
  for (const id of [Week.ROUND, Week.REWARD, Week.SCORE]) player.set(Cell.WEEKLY, id, 0);
}

/** Rewards that are reached come by mail; after the last one the next round begins. */
function score({ player, now }: Turn, points: number): void {
  const activity = WeeklyTargetData.getBasicCfgByType(player.get(Cell.WEEKLY, Week.ACTIVITY, 0));
  if (!activity || points <= 0) return;
  const steps = WeeklyTargetData.getRewardCfgsByActId(activity.id);
  let round = player.get(Cell.WEEKLY, Week.ROUND, 0);
  let reward = player.get(Cell.WEEKLY, Week.REWARD, 0);
  let total = player.get(Cell.WEEKLY, Week.SCORE, 0) + points;
  while (steps[reward] && total >= steps[reward].demand) {
    sendMail(player, now, '每周目标奖励', `恭喜你完成目标：${steps[reward].des}`, steps[reward].reward);
    reward++;
    if (reward < steps.length || round + 1 >= activity.round) continue;
    total -= steps[reward - 1].demand;
    reward = 0;
    round++;
  }
  player.set(Cell.WEEKLY, Week.ROUND, round);
  player.set(Cell.WEEKLY, Week.REWARD, reward);
  player.set(Cell.WEEKLY, Week.SCORE, total);
}

export function scoreHeroes(turn: Turn, reward: string): void {
  if (turn.player.get<number>(Cell.WEEKLY, Week.ACTIVITY, 0) !== HEROES) return;
  const points = new Map(
    partsOf(WeeklyTargetData.getBasicCfgByType(HEROES)?.heroPoints).map(
      (pair) => pair.split(':').map(Number) as [number, number],
    ),
  );
  const of = (id: number): number => points.get(HeroData.getHeroCfg(id)?.heroQuality ?? 0) ?? 0;
  score(
    turn,
    parse(reward).reduce((sum, { materialId, count }) => sum + of(materialId) * count, 0),
  );
}
export function scoreOre(turn: Turn, reward: string): void {
  if (turn.player.get<number>(Cell.WEEKLY, Week.ACTIVITY, 0) !== MINE) return;
  const entries = parse(WeeklyTargetData.getBasicCfgByType(MINE)?.propPoints ?? '');
  score(
    turn,
    parse(reward).reduce((sum, item) => {
      const points = entries.find((entry) => entry.bonusKey() === item.bonusKey())?.count ?? 0;
      return sum + points * item.count;
    }, 0),
  );
}
