// Generates random nicknames.

import { randomNames } from '../../../content/loginTexts/names';
import { findNameError } from '../../../src/data/nameValidation';
import type { Store } from '../../player/store';
import { pickRandom } from './random';

/** After this many tries names get one more digit, because most shorter names are taken. */
const TRIES_PER_DIGIT = 100;
/** More digits would exceed the length limit of names. */
const MAX_DIGITS = 4;

/** Generates unused names. Returns fewer than `count` if it doesn't find enough. */
export function generateNames(store: Store, count: number): string[] {
  const names = new Set<string>();
  for (let attempts = 0; names.size < count && attempts < TRIES_PER_DIGIT * (MAX_DIGITS + 1); attempts++) {
    const digits = Math.floor(attempts / TRIES_PER_DIGIT);
    const number = digits > 0 ? Math.ceil(Math.random() * (10 ** digits - 1)) : '';
    const name = randomNames.map((parts) => pickRandom(parts)).join('') + number;
    if (!findNameError(name) && !store.findByName(name)) names.add(name);
  }
  return [...names];
}
