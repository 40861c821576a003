import { LimitPeriod } from '../../../data/buyLimits';

/** Parses the maximum number of purchases. The format is "kind:count", or "-1" for no limit. */
export function parseBuyLimit(text: string | number | null | undefined): number {
  const [kind, count] = String(text ?? '-1')
    .split(':')
    .map(Number);
  return kind === LimitPeriod.none || Number.isNaN(count ?? Number.NaN) ? Number.POSITIVE_INFINITY : count;
}
