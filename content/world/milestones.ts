// Milestones measure the growth of players. Rewards, outposts and medals follow them, so that more levels in the
// campaign don't change the economy.

import { type Curve, interpolate } from './strength';

/** [level, milestone]. Each of the first levels is a milestone. Later, players need several levels for one. */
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
/**
 * Returns the level at which players reach a milestone. Rounds down, because the migration for earlier players rounds up:
 * they must not lose a milestone.
 */
export const getLevelOfMilestone = (milestone: number): number =>
  Math.floor(interpolate(LEVEL_BY_MILESTONE)(milestone));
