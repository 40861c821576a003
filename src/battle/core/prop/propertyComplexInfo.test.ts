import { expect, it } from 'vitest';
import { PropertyComplexInfo } from './propertyComplexInfo';

it('computes a value from its base and modifiers, which can be removed by key', () => {
  let notifications = 0;
  const prop = new PropertyComplexInfo(1, () => notifications++);
  expect(prop.value).toBe(0);
  prop.setBaseValue(1000);
  prop.setParamA('buff', 2000);
  prop.setParamA('card', 500.9);
  expect(prop.value).toBe(1250);
  prop.setParamA('buff', 0);
  prop.setParamA('card', 0);
  prop.setParamB('buff', 50);
  prop.setParamD('buff', -5000);
  expect(prop.value).toBe(525);
  notifications = 0;
  prop.setParamB('absent', 0);
  expect(notifications).toBe(0);
  prop.setParamB('buff', 50);
  expect(notifications).toBe(1);
});

it('stays finite if scripts set NaN, Infinity or huge numbers', () => {
  const prop = new PropertyComplexInfo(1);
  for (const amount of [Number.NaN, Number.POSITIVE_INFINITY, 1e300, -1e300]) {
    prop.setBaseValue(amount);
    for (const set of ['setParamA', 'setParamB', 'setParamC', 'setParamD', 'setParamE'] as const)
      for (const key of ['x', 'y']) prop[set](key, amount);
    expect(Number.isFinite(prop.value), String(amount)).toBe(true);
  }
});
