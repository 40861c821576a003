import { afterEach, expect, it, vi } from 'vitest';
import { ServiceKit } from '../services/testing/serviceKit';
import { getProfilePicture } from './profilePicture';

afterEach(() => vi.restoreAllMocks());

it.each([
  { head: '7', frame: '202', seen: ['lion', 'oak'] },
  { head: '0', frame: '0', seen: ['first', 'wood'] },
  { head: '8', frame: '999', seen: ['101', '201'] },
])('shows head $head and frame $frame as $seen', ({ head, frame, seen }) => {
  const [headItems, headFrameItems] = [
    [
      { id: 101, icon: 'first' },
      { id: 7, icon: 'lion' },
      { id: 8, icon: '' },
    ],
    [
      { id: 101, icon: 'wood' },
      { id: 202, icon: 'oak' },
    ],
  ];
  new ServiceKit({ headItems, headFrameItems });
  const { headPath, headFramePath } = getProfilePicture({
    level: 1,
    headPortrait: head,
    headPortraitFrame: frame,
  });
  expect([headPath, headFramePath].map((path) => /([^/]*)\.png$/.exec(path)![1])).toEqual(seen);
});
