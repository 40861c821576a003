// Compares what a player owns before and after a request.

import { DAY_MS } from '../../src/base/dateUtil';
import { MaterialType } from '../../src/data/materialType';
import {
  Buffs,
  countedMaterials,
  Equipment,
  Fashions,
  Gems,
  Heroes,
  Tactics,
} from '../../src/data/storedValues';
import { Clock } from '../clock';
import type { Player } from '../player/player';

/**
 * Returns the counts of all items, in the units of rewards: 10 hero pieces count as a hero, 20 practice points as a
 * tactic.
 */
export function countItems(player: Player): Map<string, number> {
  const now = Clock.now();
  const counts = new Map<string, number>();
  const add = (type: number, id: number, count: number): void => {
    counts.set(`${type}:${id}`, (counts.get(`${type}:${id}`) ?? 0) + count);
  };
  for (const [type, storedCounts] of Object.entries(countedMaterials))
    for (const [id, count] of player.entries(storedCounts!)) add(Number(type), id, count);
  for (const [id, { heroPiece }] of player.entries(Heroes)) add(MaterialType.HERO, id, 1 + heroPiece / 10);
  for (const [id, { exp }] of player.entries(Tactics)) add(MaterialType.TACTICS, id, exp / 20);
  for (const [, { mId, expiredTime }] of player.entries(Buffs))
    add(MaterialType.BUFF, mId, Math.max(0, expiredTime - now) / DAY_MS);
  for (const id of player.ids(Fashions)) add(MaterialType.FASHION, id, 1);
  for (const [, { mId }] of player.entries(Equipment)) add(MaterialType.EQUIP, mId, 1);
  for (const [, { mId, count }] of player.entries(Gems)) add(MaterialType.GEM, mId, count);
  return counts;
}
/** Returns all increased counts as "type:id:count", or all decreased ones if `sign` is -1. */
export function describeChanges(before: Map<string, number>, after: Map<string, number>, sign = 1): string {
  const changes: string[] = [];
  for (const key of new Set([...before.keys(), ...after.keys()])) {
    const difference = ((after.get(key) ?? 0) - (before.get(key) ?? 0)) * sign;
    const count = Math.round(difference * 100) / 100;
    if (count > 0) changes.push(`${key}:${count}`);
  }
  return changes.sort().join('#');
}
