import { expect, it } from 'vitest';
import { advanceTime, buildMain, createComponentItem, itemUrl } from '../../engine/ui/testing/uiKit';
import type { UIList } from '../../engine/ui/uiList';
import { LayerManager } from '../../framework/panels/layerManager';
import { CL_AListComp, CL_ListComp } from './clListComp';

const ENTRANCE_MS = 500;

function createList(): UIList {
  const list = {
    type: 'list',
    name: 'list',
    cellUrl: itemUrl('cell'),
    position: [0, 0],
    size: [100, 500],
    layout: 'column',
  };
  const main = buildMain(createComponentItem('cell'), createComponentItem('main', [list as never]));
  LayerManager.instance.stage.addChild(main.node);
  return main.children[0] as UIList;
}

it('animates the rows when a list opens or most of its records change, and updates them in place otherwise', () => {
  const owner = createList();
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
  // Most records change again during the animation.
  show(7, 8, 9);
  advanceTime(ENTRANCE_MS);
  expect(owner.children.map((cell) => cell.scaleX)).toEqual([1, 1, 1]);
  rows.dispose();
});

it('reports a tap on a row, unless the row shows another record before the release', () => {
  const { stage } = LayerManager.instance;
  Object.assign(stage, { width: 640, height: 1136 });
  const { pointer } = stage;
  const taps: string[] = [];
  const rows = new CL_ListComp<{ id: string; level: number }>(createList(), [], null).onClick(
    ({ id, level }, _cell, index) => taps.push(`${id} ${level} at ${index}`),
  );
  for (const [idBefore, idAfter] of ['aa', 'ab']) {
    rows.refresh([
      { id: 'first', level: 1 },
      { id: idBefore, level: 1 },
    ]);
    pointer.press(50, 75);
    rows.refresh([
      { id: 'first', level: 2 },
      { id: idAfter, level: 2 },
    ]);
    pointer.release(50, 75);
    advanceTime(ENTRANCE_MS);
  }
  expect(taps).toEqual(['a 2 at 1']);
  rows.dispose();
});
