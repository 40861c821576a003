// Which features a player has reached.

import type { FeatureId } from '../../../src/base/ids';
import { Level, Medal } from '../../../src/data/cells';
import { MedalData, ModuleOpenData, OpenNeed } from '../../../src/data/featureData';
import { splitNumbers } from '../../../src/data/tables';
import { Code, type Rules, refuse, wrapRules } from '../../net/rules';
import type { Player } from '../../player/player';

/** Highest level of the campaign that was passed. */
export const mainLevel = (player: Player): number => player.get(Level.passed);

/** The next medal as soon as all its tasks are done. */
export function medalInReach(player: Player): number {
  const level = player.get(Medal.level);
  const next = MedalData.id2medalConfigMap(level + 1);
  const done = player.get(Medal.tasks);
  return next && splitNumbers(next.needTask).every((task) => done.includes(task)) ? level + 1 : level;
}

/** The condition is written as "kind:value", by kinds of `OpenNeed`. */
export function isMet(player: Player, condition: string): boolean {
  const [kind, value] = condition.split(':').map(Number);
  if (kind === OpenNeed.mainLevel) return mainLevel(player) >= value;
  if (kind === OpenNeed.medal) return medalInReach(player) >= value;
  if (kind === OpenNeed.playerLevel) return (player.profile.level ?? 1) >= value;
  return kind === OpenNeed.nothing;
}

export function isOpen(player: Player, id: FeatureId): boolean {
  const row = ModuleOpenData.getInfoById(id);
  return !row || isMet(player, String(row.conditions));
}
export function requireOpen(player: Player, id: FeatureId): void {
  if (!isOpen(player, id)) refuse(`feature ${id} is still closed`, Code.CLOSED);
}
/** The rules of one feature. */
export const requireFeature = <R extends Rules>(id: FeatureId, rules: R): R =>
  wrapRules(rules, (rule) => (context, request) => {
    requireOpen(context.player, id);
    return rule(context, request);
  });
