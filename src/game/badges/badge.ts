import type { FeatureId } from '../../base/ids';
import type { ServiceEventList } from '../registry/serviceNames';

/** Badge that is visible while any of its children is. */
interface ParentBadge<Name> {
  /** Name of the parent badge, or null for a root. */
  parent: Name | null;
  path?: undefined;
  events?: undefined;
  isActive?: undefined;
  instanceIds?: undefined;
  parentInstanceId?: undefined;
}
interface LeafBadge<Name> {
  parent: Name | null;
  /** Features that lead to the screen where the player clears the badge. Hidden while one of them is locked. */
  path: readonly FeatureId[] | ((instanceId: number) => readonly FeatureId[]);
  /**
   * Events that update the badge, at most once per frame: the name of a service, then its events. The badge also
   * updates when a feature is unlocked.
   */
  events: readonly ServiceEventList[];
  /** Update interval, for results that change over time without an event. */
  intervalMs?: number;
  isActive: (instanceId: number) => boolean;
  /** IDs of the instances that have a separate badge each, such as buildings. */
  instanceIds?: () => readonly number[];
  /** Returns the instance of the parent badge, if the parent has separate badges too. */
  parentInstanceId?: (instanceId: number) => number;
}
export type Badge<Name = string> = ParentBadge<Name> | LeafBadge<Name>;
