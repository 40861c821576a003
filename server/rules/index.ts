// All rules of the game, by feature.

import type { Game } from '../game';
import type { Rules } from '../net/rules';
import type { Turn } from '../net/turn';
import { battleRules } from './battle';
import { passTime } from './ground/start';
import { loadTables } from './ground/tables';
import { systemRules } from './system';
import { userRules } from './user';

export const rules: Rules[] = [userRules, ...battleRules];
export const rawRules = systemRules;

/** Before every request: what time has brought since the last one. */
export function beforeTurn(turn: Turn): void {
  loadTables();
  passTime(turn);
}

/** A paid order is carried out once. */
export function confirmOrder(_game: Game, _order: number, _sign: string): boolean {
  return false;
}
