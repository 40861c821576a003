// Which features a player has reached.

import type { FeatureId } from '../../../src/base/ids';
import { Level, Medal } from '../../../src/data/cells';
import { MedalData, ModuleOpenData, OpenNeed } from '../../../src/data/featureData';
import { numbersOf } from '../../../src/data/tables';
import { around, Code, type Rules, refuse } from '../../net/rules';
import type { Player } from '../../player/player';

/** Highest level of the campaign that was passed. */
export const mainLevel = (player: Player): number => player.get(Level.passed);

/** The next medal as soon as all its tasks are done. */
export function medalInReach(player: Player): number {
  const level = player.get(Medal.level);
  const next = MedalData.id2medalConfigMap(level + 1);
  const done = player.get(Medal.tasks);
  return next && numbersOf(next.needTask).every((task) => done.includes(task)) ? level + 1 : level;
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
export const behind = <R extends Rules>(id: FeatureId, rules: R): R =>
  around(rules, (rule) => (turn, request) => {
    requireOpen(turn.player, id);
    return rule(turn, request);
  });
