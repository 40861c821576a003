/*
 * Plays the guided first battle with fixed troubles at four steps, `none` at others.
 */
import { it } from 'vitest';
import { playAsNewcomer } from './newcomer';

it('a newcomer gets through his first battle, whatever comes between', () =>
  playAsNewcomer(
    (step) =>
      (({ '101_0': 'lost', '101_1': 'reload', '101_2': 'lost', '101_3': 'elsewhere' }) as const)[step] ??
      'none',
  ));
