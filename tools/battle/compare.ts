// Finds the first difference between two simulations.

import fs from 'node:fs';
import zlib from 'node:zlib';
import type { FrameSnapshot } from '../../src/battle/model/frameSnapshot';

export type Snapshots = string[];

/** Serializes the state after a tick, because thousands of them are kept in memory. */
export const serializeSnapshot = (state: FrameSnapshot): string => JSON.stringify(state);
export const saveSnapshots = (file: string, snapshots: Snapshots): void =>
  fs.writeFileSync(file, zlib.gzipSync(snapshots.join('\n')));
export const readSnapshots = (file: string): Snapshots =>
  String(zlib.gunzipSync(fs.readFileSync(file))).split('\n');

type Value = { [key: string]: Value } | string | number | boolean | null | undefined;

/** Returns the path of the first different value, and both values. */
function findFirstDifference(
  a: Value,
  b: Value,
  path: string[] = [],
): { path: string[]; a: Value; b: Value } | null {
  if (Object.is(a, b)) return null;
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) return { path, a, b };
  for (const key of new Set([...Object.keys(a), ...Object.keys(b)])) {
    const difference = findFirstDifference(a[key], b[key], [...path, key]);
    if (difference) return difference;
  }
  return null;
}

const formatValue = (value: Value): string =>
  value === undefined ? 'nothing' : JSON.stringify(value).slice(0, 80);

/** Words for an entry of the lists that contain objects by ID. */
const OBJECT_NAMES: Record<string, string> = { roles: 'role', bullets: 'bullet' };
/** Describes a path in the state: "role 5, buffs.3" for ['roles', '5', 'buffs', '3']. */
function describePath([kind, id, ...value]: string[]): string {
  const subject = OBJECT_NAMES[kind] ? `${OBJECT_NAMES[kind]} ${id}` : kind;
  return `${subject}, ${value.join('.') || 'itself'}`;
}

/** Describes the first tick at which two simulations differ. */
export function describeDifference(first: Snapshots, second: Snapshots): string {
  const ticks = Math.max(first.length, second.length);
  for (let i = 0; i < ticks; i++) {
    if (first[i] === second[i]) continue;
    if (first[i] === undefined || second[i] === undefined)
      return `Equal for ${i} ticks; then only the ${first[i] ? 'first' : 'second'} run continues.`;
    const difference = findFirstDifference(JSON.parse(first[i]), JSON.parse(second[i]));
    // Only the order of properties differs.
    if (!difference) continue;
    const { path, a, b } = difference;
    return `Tick ${i + 1}, ${describePath(path)}: ${formatValue(a)} and ${formatValue(b)}.`;
  }
  return `No difference in ${ticks} ticks.`;
}
