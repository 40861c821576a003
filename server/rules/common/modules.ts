// Unlock conditions of features.

import type { FeatureId } from '../../../src/base/ids';
import { MedalData, ModuleOpenData, UnlockRequirement } from '../../../src/data/featureData';
import { getReachedLevel } from '../../../src/data/levelData';
import { Level, Medal } from '../../../src/data/storedValues';
import { splitNumbers } from '../../../src/data/tables';
import { type RequestHandlers, ResultCode, throwRequestError, wrapHandlers } from '../../net/requestHandler';
import type { Player } from '../../player/player';

/** Returns the highest passed level of the campaign. */
export const mainLevel = (player: Player): number => player.get(Level.lastWonLevel);

/** Returns the medal level, or the next one if all its tasks are done. */
export function getReachableMedal(player: Player): number {
  const level = player.get(Medal.level);
  const nextMedal = MedalData.id2medalConfigMap(level + 1);
  const completedTasks = player.get(Medal.completedTasks);
  return nextMedal && splitNumbers(nextMedal.needTask).every((task) => completedTasks.includes(task))
    ? level + 1
    : level;
}

/** Checks a condition of the form "kind:value", with kinds from `UnlockRequirement`. */
export function isConditionMet(player: Player, condition: string): boolean {
  const [kind, value] = condition.split(':').map(Number);
  if (kind === UnlockRequirement.campaignLevel) return getReachedLevel(player) >= value;
  if (kind === UnlockRequirement.medal) return getReachableMedal(player) >= value;
  if (kind === UnlockRequirement.playerLevel) return (player.state.level ?? 1) >= value;
  return kind === UnlockRequirement.none;
}

export function isFeatureUnlocked(player: Player, id: FeatureId): boolean {
  const row = ModuleOpenData.getInfoById(id);
  return !row || isConditionMet(player, String(row.conditions));
}
export function requireFeatureUnlocked(player: Player, id: FeatureId): void {
  if (!isFeatureUnlocked(player, id)) throwRequestError(`feature ${id} is locked`, ResultCode.UNAVAILABLE);
}
/** Wraps request handlers, so that they reject requests until the feature is unlocked. */
export const requireFeature = <R extends RequestHandlers>(id: FeatureId, requestHandlers: R): R =>
  wrapHandlers(requestHandlers, (handler) => (context, request) => {
    requireFeatureUnlocked(context.player, id);
    return handler(context, request);
  });
