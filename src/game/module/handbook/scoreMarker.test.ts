import { expect, it } from 'vitest';
import { markerPosition } from './scoreMarker';

it.each([
  ['passed', 50, 20, 40, false, false, { filled: 100, y: null }],
  ['passed, and it is the last', 50, 20, 40, false, true, { filled: 100, y: 66 }],
  ['not begun', 20, 20, 40, false, false, { filled: 0, y: null }],
  ['not begun, and it is the first', 0, 0, 20, true, false, { filled: 0, y: 183 }],
  ['half way', 30, 20, 40, false, false, { filled: 50, y: 170 }],
  ['half way to the first', 10, 0, 20, true, false, { filled: 50, y: 142 }],
])('the bar of a reward: %s', (_case, total, from, need, isFirst, isLast, mark) => {
  expect(markerPosition(total, from, need, isFirst, isLast)).toEqual(mark);
});
