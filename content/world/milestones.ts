// Milestones measure the growth of players, in smaller or larger steps than the levels of the campaign. Rewards, outposts and
// medals follow them, so that more levels don't change the economy.

import { type Curve, interpolate } from './strength';

/** [level, milestone]. The first levels are a milestone each. Later ones are smaller steps. */
const MILESTONE_BY_LEVEL: Curve = [
  [1, 1],
  [22, 22],
  [44, 30],
  [101, 50],
  [152, 60],
  [200, 63],
];
const LEVEL_BY_MILESTONE = MILESTONE_BY_LEVEL.map(([level, milestone]): Curve[number] => [milestone, level]);

/** Returns the progress towards the milestones at a level, with a fraction between them. */
export const getMilestoneAt = interpolate(MILESTONE_BY_LEVEL);
/** Returns the level at which players reach a milestone. */
export const getLevelOfMilestone = (milestone: number): number =>
  Math.floor(interpolate(LEVEL_BY_MILESTONE)(milestone));
