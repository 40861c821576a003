// All rules of the game, by feature.

import type { Game, RawRule } from '../game';
import type { Rules } from '../net/rules';
import type { Turn } from '../net/turn';
import { battleRules } from './battle';
import { castleRules } from './castle';
import { passTime } from './ground/start';
import { updatePower } from './ground/strength';
import { loadTables } from './ground/tables';
import { heroRules } from './heroes';
import { mailRules } from './mail';
import { materialRawRules, materialRules } from './materials';
import { shopRules } from './shop';
import { signRules } from './sign';
import { staminaRules } from './stamina';
import { systemRules } from './system';
import { taskRules } from './tasks';
import { userRules } from './user';

/** What these do can make heroes stronger. */
function strengthening(rules: Rules): Rules {
  const entries = Object.entries(rules as Record<string, (turn: Turn, request: unknown) => object | void>);
  return Object.fromEntries(
    entries.map(([name, rule]) => [
      name,
      (turn: Turn, request: unknown) => {
        const answer = rule(turn, request);
        updatePower(turn.player);
        return answer;
      },
    ]),
  );
}

export const rules: Rules[] = [
  userRules,
  mailRules,
  materialRules,
  staminaRules,
  taskRules,
  signRules,
  shopRules,
  ...battleRules,
  ...[heroRules, castleRules].map(strengthening),
];
export const rawRules: Record<string, RawRule> = { ...systemRules, ...materialRawRules };

/** Before every request: what time has brought since the last one. */
export function beforeTurn(turn: Turn): void {
  loadTables();
  passTime(turn);
}

/** A paid order is carried out once. */
export function confirmOrder(_game: Game, _order: number, _sign: string): boolean {
  return false;
}
