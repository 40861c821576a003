// Finds where two runs part: the first tick, the role or bullet, and the value.

import fs from 'node:fs';
import zlib from 'node:zlib';
import type { FrameSnapshot } from '../../src/battle/rules/record/frameDataPlugin';

export type Frames = string[];

/** The state after a tick, as text: a run holds some thousands of them. */
export const serializeFrame = (state: FrameSnapshot): string => JSON.stringify(state);
export const saveFrames = (file: string, frames: Frames): void =>
  fs.writeFileSync(file, zlib.gzipSync(frames.join('\n')));
export const readFrames = (file: string): Frames =>
  String(zlib.gunzipSync(fs.readFileSync(file))).split('\n');

type Value = Record<string, any> | string | number | boolean | null | undefined;

/** Way to the first value that differs. */
function firstDifference(
  a: Value,
  b: Value,
  way: string[] = [],
): { way: string[]; a: Value; b: Value } | null {
  if (Object.is(a, b)) return null;
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) return { way, a, b };
  for (const key of new Set([...Object.keys(a), ...Object.keys(b)])) {
    const found = firstDifference(a[key], b[key], [...way, key]);
    if (found) return found;
  }
  return null;
}

const formatValue = (value: Value): string =>
  value === undefined ? 'nothing' : JSON.stringify(value).slice(0, 80);

export function describeDifference(first: Frames, second: Frames): string {
  const ticks = Math.max(first.length, second.length);
  for (let i = 0; i < ticks; i++) {
    if (first[i] === second[i]) continue;
    if (first[i] === undefined || second[i] === undefined)
      return `Equal for ${i} ticks; then only the ${first[i] ? 'first' : 'second'} run goes on.`;
    const found = firstDifference(JSON.parse(first[i]), JSON.parse(second[i]));
    if (!found) continue;
    const [kind, id, ...value] = found.way;
    const who = kind === 'roles' ? `role ${id}` : kind === 'bullets' ? `bullet ${id}` : kind;
    return `Tick ${i + 1}, ${who}, ${value.join('.') || 'itself'}: ${formatValue(found.a)} and ${formatValue(found.b)}.`;
  }
  return `No difference in ${ticks} ticks.`;
}
