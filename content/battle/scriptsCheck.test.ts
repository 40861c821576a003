import { expect, it } from 'vitest';
import { changeAttributeByPercent, hit, play, power, self, showEffect, summon, target } from './actions';
import { passiveSkill } from './defineSkill';
import type { Step } from './script';
import { check, type SourceLocation } from './scriptsCheck';

it.each<[string, () => Step, RegExp]>([
  ['an invalid expression', () => hit(self, `${power()}*(`), /^battle_skillDirectDamage: /],
  ['an unknown function', () => hit(self, `${power()}*util.randm()`), /no function util\.randm$/],
  ["damage that doesn't grow with the level", () => hit(self, 150), /^150 % of the attack at every level/],
  ["a parameter that the skill doesn't have", () => hit(self, power(1)), /no parameter 1 /],
  [
    'an unknown unit to summon',
    () => summon(9999, { percent: 25, dx: 0, dy: 0 }),
    /unit 9999 doesn't exist$/,
  ],
  ["an animation that the role doesn't have", () => play('csat'), /no clip "csat", only idle, /],
  ['an unknown hit effect', () => showEffect('hitt', self), /no clip "hitt", only slash, /],
  [
    'a target in a skill that has none',
    () => changeAttributeByPercent(target, 'atk', 5, { ms: 9 }),
    /^only skills of roles have a target/,
  ],
  [
    'an unknown buff effect',
    () => changeAttributeByPercent(self, 'atk', 5, { ms: 9, visibleEffect: 'upp' }),
    /no clip "upp"/,
  ],
])('reports %s with its source line', (_what, step, message) => {
  const errors: [string, SourceLocation][] = [];
  const skill = passiveSkill(1, { name: '', description: '', icon: '', params: [100] }, step());
  check((...error) => errors.push(error), [skill]);
  expect(errors).toEqual([
    [
      expect.stringMatching(message),
      expect.objectContaining({ fileName: expect.stringMatching(/scriptsCheck\.test\.ts$/) }),
    ],
  ]);
});
