import { expect, it } from 'vitest';
import { aim, flash, hit, play, power, raise, self, summon } from './actions';
import type { Step } from './script';
import { check, type Place } from './scriptsCheck';
import { passive } from './skill';

it.each<[string, () => Step, RegExp]>([
  ['an expression that makes no sense', () => hit(self, `${power()}*(`), /^battle_skillDirectDamage: /],
  ['a function that is not there', () => hit(self, `${power()}*util.randm()`), /no function util\.randm$/],
  ['a blow that never gets stronger', () => hit(self, 150), /^150 % of the attack at every level/],
  ['a parameter that its skill does not have', () => hit(self, power(1)), /no parameter 1;/],
  ['somebody unknown who is called', () => summon(9999, 25), /no fighter 9999$/],
  ['a clip that its figure does not have', () => play('csat'), /no clip "csat", only idle, /],
  ['a picture of a blow', () => flash('hitt', self), /no clip "hitt", only slash, /],
  [
    'an aim where nobody takes one',
    () => raise(aim, 'atk', 5, { ms: 9 }),
    /^only skills of fighters have an aim/,
  ],
  ['a picture of a state', () => raise(self, 'atk', 5, { ms: 9, seen: 'upp' }), /no clip "upp"/],
])('%s is told with its place', (_what, step, message) => {
  const faults: [string, Place][] = [];
  const skill = passive(1, { name: '', des: '', icon: '', params: [100] }, step());
  check((...fault) => faults.push(fault), [skill]);
  expect(faults).toEqual([
    [
      expect.stringMatching(message),
      expect.objectContaining({ fileName: expect.stringMatching(/scriptsCheck\.test\.ts$/) }),
    ],
  ]);
});
