import { expect, it, vi } from 'vitest';
import { PointerType } from '../../engine/display/pointer';
import { buildMain, createBox, createComponentItem, itemUrl } from '../../engine/ui/testing/uiKit';
import type { UIComponent } from '../../engine/ui/uiComponent';
import { EasyMenuComp } from './easyMenu';
import { LayoutUtils } from './layoutUtils';

const createItems = (count: number, scales: number[] = []) =>
  Array.from({ length: count }, (_, i) => ({
    x: 0,
    y: 0,
    width: 20,
    height: 50,
    scaleX: 1,
    scaleY: scales[i] ?? 1,
  }));
const positionsOf = (children: { x: number; y: number }[]) => children.map(({ x, y }) => [x, y]);

it.each([
  [
    'rows of two',
    3,
    { lineNumX: 2 },
    [
      [0, 0],
      [20, 0],
      [0, 50],
    ],
  ],
  [
    'columns of two',
    3,
    { lineNumY: 2, direction: 2 },
    [
      [0, 0],
      [0, 50],
      [20, 0],
    ],
  ],
  [
    'justified',
    3,
    { rowAlign: 3 },
    [
      [0, 0],
      [40, 0],
      [80, 0],
    ],
  ],
  ['justified, alone', 1, { rowAlign: 3 }, [[40, 0]]],
  [
    'centred columns',
    2,
    { lineNumX: 2, horizontalAlign: 2 },
    [
      [30, 0],
      [50, 0],
    ],
  ],
])('arranges cells: %s', (_name, count, options, expected) => {
  const children = createItems(count);
  LayoutUtils.addTileLayout({ view: { children, width: 100, height: 100 }, ...options });
  expect(positionsOf(children)).toEqual(expected);
});

it('a column takes the scale of its children into account', () => {
  const children = createItems(3, [1, 2, 1]);
  LayoutUtils.addVerticalLayout({ view: { children, width: 100, height: 400 }, deltY: 10 });
  expect(positionsOf(children)).toEqual([
    [0, 0],
    [0, 60],
    [0, 170],
  ]);
});

it('a menu shows the selected tab, and reports it once', () => {
  const tab = createComponentItem('tab', [createBox('main'), createBox('chosen')]);
  const tabs = [0, 1, 2].map((i) => ({ type: 'component' as const, name: `t${i}`, src: itemUrl('tab') }));
  const container = buildMain(tab, createComponentItem('main', tabs));
  const clicked = vi.fn();
  const menu = new EasyMenuComp(container, null, (button) => clicked(button.type));
  menu.layout(true).setTypes(['a', 'b']);
  const click = (i: number): void => container.children[i].node.dispatchEventWith(PointerType.CLICK);
  click(1);
  click(1);
  expect(clicked.mock.calls).toEqual([['b']]);
  const visible = container.children.map((child) =>
    (child as UIComponent).children.map((layer) => layer.visible),
  );
  expect(visible.slice(0, 2)).toEqual([
    [true, false],
    [false, true],
  ]);
  expect([menu.selectedIndex, menu.selected, container.children[2].visible]).toEqual([1, 'b', false]);
  menu.dispose();
  click(0);
  expect(clicked).toHaveBeenCalledTimes(1);
});
