// What battles say of all that fights or is chosen. `npm run battle -- --weigh` writes it into worth.json.

import record from './worth.json';

export type BalancedKind = keyof typeof record;
type Numbers = Record<number, number>;

export const BALANCE: Record<BalancedKind, Numbers> = {
  /** How often a hero sends somebody, in percent of its career: evens out those of one quality. */
  heroes: record.heroes.worth,
  /** The monsters of a level are so many times as strong as the soldiers of the camps that it asks for. */
  levels: record.levels.worth,
  /** The same for a floor of the tower. */
  floors: record.floors.worth,
  /** How many levels of the camps a card is worth to two heroes of its career. */
  cards: record.cards.worth,
  /** The same for a tactic that is well aimed. */
  tactics: record.tactics.worth,
};
