// Names for those who haven't chosen one.

import { randomNames } from '../../../content/words/names';
import { nameError } from '../../../src/data/nameValidation';
import type { Store } from '../../player/store';

/** After so many tries the number behind a name gets one more digit: most shorter names are taken then. */
const TRIES_PER_DIGIT = 100;
/** With more digits a name would be too long. */
const MAX_DIGITS = 4;

const pick = (parts: readonly string[]): string => parts[Math.floor(Math.random() * parts.length)];

/** Names that no player has. */
export function generateNames(store: Store, count: number): string[] {
  const names = new Set<string>();
  for (let tries = 0; names.size < count && tries < TRIES_PER_DIGIT * (MAX_DIGITS + 1); tries++) {
    const digits = Math.floor(tries / TRIES_PER_DIGIT);
    const number = digits > 0 ? Math.ceil(Math.random() * (10 ** digits - 1)) : '';
    const name = randomNames.map(pick).join('') + number;
    if (!nameError(name) && !store.findByName(name)) names.add(name);
  }
  return [...names];
}
