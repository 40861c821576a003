// Texts for stored values in snapshots.

import type { StoredValue } from '../../src/base/ids';
import * as storedValueGroups from '../../src/data/storedValues';
import { Clock } from '../clock';

/** Greater numbers are timestamps. */
export const FIRST_TIME = 1e11;
const MAX_PRINTED_LENGTH = 1500;
/** Limit for the parts of longer values. */
const MAX_PART_LENGTH = 150;
/** Nesting depth of the parts that are printed. */
const MAX_DEPTH = 3;
/** Fields that change with the balance of the game. */
const POWER_FIELDS = /^(force|battleNumber|power|propValue)$/;
/** Fields that contain the public data of a player. */
const PLAYER_FIELDS = /^(senderInfo|recverInfo)$/;
const SECRET = /\b[0-9a-f]{24}\b/g;

/** Returns a name such as "Camps:6", or "SignIn.totalDays" if the value has a name of its own. */
export function nameOfValue({ type, id }: Pick<StoredValue<unknown>, 'type' | 'id'>): string {
  for (const [name, group] of Object.entries(storedValueGroups)) {
    if (typeof group !== 'object' || !('type' in group) || group.type !== type) continue;
    const member = Object.entries(group).find(
      ([, storedValue]) => typeof storedValue === 'object' && (storedValue as StoredValue<unknown>).id === id,
    );
    return member ? `${name}.${member[0]}` : `${name}:${id}`;
  }
  return `${type}:${id}`;
}

/** Formats a value: times as seconds from now, players by ID. Omits secrets and power. Shortens long values. */
export function print(value: unknown, maxLength = MAX_PRINTED_LENGTH, depth = MAX_DEPTH): string {
  if (value === undefined) return 'none';
  const text = JSON.stringify(value, (name, part) => {
    if (POWER_FIELDS.test(name)) return undefined;
    if (PLAYER_FIELDS.test(name)) return part && `player ${part.userUID}`;
    return typeof part === 'number' && part > FIRST_TIME ? printTime(part) : part;
  })
    // Remove the quotes around times.
    .replace(/"(now[^"]*)"/g, '$1')
    .replace(SECRET, '…');
  if (text.length <= maxLength) return text;
  if (typeof value !== 'object' || value === null || depth === 0) return '…';
  const printPart = (part: unknown): string => print(part, MAX_PART_LENGTH, depth - 1);
  if (Array.isArray(value)) return `[${value.length}: ${printPart(value[0])}, …]`;
  const parts = Object.entries(value).map(([name, part]) => `"${name}":${printPart(part)}`);
  return `{${parts.join()}}`;
}
/** Returns a text such as "now+60s". */
function printTime(time: number): string {
  const seconds = (time - Clock.now()) / 1000;
  if (seconds === 0) return 'now';
  return seconds > 0 ? `now+${seconds}s` : `now${seconds}s`;
}
