import type { FeatureId } from '../../base/ids';
import type { ServiceEventList } from '../framework/serviceNames';

/** A badge that is red when one of those below it is. */
interface Group<Name> {
  /** The badge above this one, which is red with it; null at the top of the tree. */
  under: Name | null;
  way?: undefined;
  asks?: undefined;
  isRed?: undefined;
}
interface Leaf<Name> {
  under: Name | null;
  /** The features on the way to where the player puts the badge out. While one of them is closed, it stays dark. */
  way: readonly FeatureId[] | ((item: number) => readonly FeatureId[]);
  /** Events after which `isRed` is asked again, once for all that come together; also whenever a feature opens. */
  asks: readonly ServiceEventList[];
  /** For answers that change with time alone: `isRed` is asked again after so many ms. */
  every?: number;
  isRed: (item: number) => boolean;
  /** The numbers of things that have a badge each, such as outposts. */
  items?: () => readonly number[];
  /** For badges above that stand for things too: which thing there this one belongs to. */
  underItem?: (item: number) => number;
}
export type Badge<Name = string> = Group<Name> | Leaf<Name>;
