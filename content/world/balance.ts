// Balance factors from simulated battles. `npm run battle -- --balance` writes them to balance.json.

import balance from './balance.json';

/** Factors by ID. */
type Factors = Record<number, number>;

interface Balance {
  /** Dispatch frequency of a hero, in percent of its career's. Balances heroes of the same quality. */
  heroes: Factors;
  /** Strength of a level's monsters, compared with soldiers from camps of the expected level. */
  levels: Factors;
  /** Strength of a tower floor's monsters, compared with soldiers from camps of the expected level. */
  floors: Factors;
  /** Value of a card for two heroes of its career, in camp levels. */
  cards: Factors;
  /** Value of a well-aimed tactic, in camp levels. */
  tactics: Factors;
}
export const BALANCE: Balance = balance;
