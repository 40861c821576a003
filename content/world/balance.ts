// Balance factors from simulated battles. `npm run battle -- --balance` writes them to balance.json.

import record from './balance.json';

export type BalancedKind = keyof typeof record;
type NumbersById = Record<number, number>;

export const BALANCE: Record<BalancedKind, NumbersById> = {
  /** Dispatch frequency of a hero, in percent of its career's. Balances heroes of the same quality. */
  heroes: record.heroes.values,
  /** Strength of a level's monsters, compared with soldiers from camps of the expected level. */
  levels: record.levels.values,
  /** Strength of a tower floor's monsters, compared with soldiers from camps of the expected level. */
  floors: record.floors.values,
  /** Value of a card for two heroes of its career, in camp levels. */
  cards: record.cards.values,
  /** Value of a well-aimed tactic, in camp levels. */
  tactics: record.tactics.values,
};
