import { expect, it } from 'vitest';
import { MEASURED } from '../../content/world/worth';
import { useBuiltContent } from './content';
import { enemies } from './worth';

it('the levels were evened out with the monsters of today', () => {
  useBuiltContent();
  expect(MEASURED, 'monsters or waves have changed: npm run battle -- --worth').toBe(enemies());
});
