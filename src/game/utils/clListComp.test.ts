import { expect, it } from 'vitest';
import { advanceTime, buildMain, createComponentItem, itemUrl } from '../../engine/ui/testing/uiKit';
import type { UIList } from '../../engine/ui/uiList';
import { CL_AListComp } from './clListComp';

const ENTRANCE_MS = 500;

it('animates the rows when a list opens or most of its records change, and updates them in place otherwise', () => {
  const list = {
    type: 'list',
    name: 'list',
    item: itemUrl('cell'),
    at: [0, 0],
    size: [100, 500],
    layout: 'column',
  };
  const { children } = buildMain(createComponentItem('cell'), createComponentItem('main', [list as never]));
  const owner = children[0] as UIList;
  const rows = new CL_AListComp<{ id: number }>(owner, [], null);
  const show = (...ids: number[]): number[] => {
    rows.refresh(ids.map((id) => ({ id })));
    return owner.children.map((cell) => cell.scaleX);
  };
  expect(show(1, 2, 3)).toEqual([0, 0, 0]);
  advanceTime(100);
  // A record is removed during the animation.
  expect(show(1, 3)[0]).toBeGreaterThan(0);
  advanceTime(ENTRANCE_MS);
  expect([show(3, 1, 4), show(5, 6, 4)]).toEqual([
    [1, 1, 1],
    [0, 0, 0],
  ]);
  rows.dispose();
});
