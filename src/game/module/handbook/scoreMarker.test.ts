import { expect, it } from 'vitest';
import { getScoreProgress } from './scoreMarker';

it.each([
  ['passed', 50, 20, 40, false, false, { filledPercent: 100, markerY: null }],
  ['passed, and the last one', 50, 20, 40, false, true, { filledPercent: 100, markerY: 66 }],
  ['not started', 20, 20, 40, false, false, { filledPercent: 0, markerY: null }],
  ['not started, and the first one', 0, 0, 20, true, false, { filledPercent: 0, markerY: 183 }],
  ['half reached', 30, 20, 40, false, false, { filledPercent: 50, markerY: 170 }],
  ['half reached, and the first one', 10, 0, 20, true, false, { filledPercent: 50, markerY: 142 }],
])(
  'returns the progress of a reward that is %s',
  (_case, total, previousScore, neededScore, isFirst, isLast, progress) => {
    expect(getScoreProgress(total, { previousScore, neededScore, isFirst, isLast })).toEqual(progress);
  },
);
