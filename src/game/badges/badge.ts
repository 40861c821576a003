import type { FeatureId } from '../../base/ids';
import type { Watched } from '../framework/serviceNames';

/** A badge that is red only through those under it. */
interface Group<Name> {
  /** The badge that it lights too; null in the lobby. */
  under: Name | null;
  way?: undefined;
  asks?: undefined;
  isRed?: undefined;
}
interface Leaf<Name> {
  under: Name | null;
  /** The way to what puts it out. While one of these is closed the badge is dark. */
  way: readonly FeatureId[] | ((item: number) => readonly FeatureId[]);
  /** The answer may be another one after these events, and whenever a feature opens. */
  asks: readonly Watched[];
  /** Time changes the answer too: ask again after so many ms. */
  every?: number;
  isRed: (item: number) => boolean;
  /** There is one for each of these. */
  items?: () => readonly number[];
  /** Where the badge above has items too: under which of them. */
  underItem?: (item: number) => number;
}
export type Badge<Name = string> = Group<Name> | Leaf<Name>;
