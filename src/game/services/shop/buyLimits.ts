import { LimitKind } from '../../../data/buyLimits';

/** Reads how often something may be bought. Tables write it as "kind:count", or "-1" for no limit. */
export function parseBuyLimit(text: string | number | null | undefined): number {
  const [kind, count] = String(text ?? '-1')
    .split(':')
    .map(Number);
  return kind === LimitKind.none || Number.isNaN(count ?? Number.NaN) ? Number.POSITIVE_INFINITY : count;
}
