import { beforeEach, describe, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../base/report';
import type { Stage } from '../display/stage';
import { setTextureLoader } from '../display/textures';
import type { ChildData, UIListData } from './format';
import { addToStage, advanceTime, buildMain, createComponentItem, itemUrl } from './testing/uiKit';
import { UIButton } from './uiButton';
import type { UIComponent } from './uiComponent';
import type { UIDynamicImage } from './uiDynamicImage';
import { UIFactory } from './uiFactory';
import type { UIList } from './uiList';

const cell = createComponentItem('cell', [], {
  size: [100, 20],
  controlType: 'button',
  button: { mode: 'radio' },
  controllers: [{ name: 'button', states: ['up', 'down'] }],
});

function createList(options: Partial<UIListData> = {}, items = [cell]): UIList {
  const list: ChildData = {
    type: 'list',
    name: 'list',
    layout: 'column',
    cellUrl: itemUrl('cell'),
    gap: [0, 5],
    size: [100, 200],
    overflow: 'scroll',
    ...options,
  };
  return buildMain(...items, createComponentItem('main', [list])).children[0] as UIList;
}

const positionsOf = (list: UIList) => list.children.map(({ x, y }) => [x, y]);

beforeEach(() => setErrorSink(() => {}));

describe('positions cells', () => {
  const small = createComponentItem('cell', [], { size: [40, 40] });
  it.each([
    [
      'in a column',
      { layout: 'column' },
      [
        [0, 0],
        [0, 45],
        [0, 90],
      ],
    ],
    [
      'in a row',
      { layout: 'row' },
      [
        [0, 0],
        [50, 0],
        [100, 0],
      ],
    ],
    [
      'in lines that wrap',
      { layout: 'flowRow' },
      [
        [0, 0],
        [50, 0],
        [0, 45],
      ],
    ],
    [
      'in columns with two cells',
      { layout: 'flowColumn', perLine: 2 },
      [
        [0, 0],
        [0, 45],
        [50, 0],
      ],
    ],
    [
      'on pages',
      { layout: 'page', size: [100, 60] },
      [
        [0, 0],
        [50, 0],
        [100, 0],
      ],
    ],
    [
      'centred if there are few',
      { layout: 'column', align: 'center', valign: 'middle' },
      [
        [30, 35],
        [30, 80],
        [30, 125],
      ],
    ],
  ] as [string, Partial<UIListData>, number[][]][])('%s, virtual or not', (_name, options, expected) => {
    for (const virtual of [false, true]) {
      const list = createList({ gap: [10, 5], ...options }, [small]);
      if (virtual) list.setVirtual();
      list.numItems = 3;
      expect(positionsOf(list).slice(0, list.numChildren)).toEqual(expected.slice(0, list.numChildren));
      expect(list.numChildren).toBeGreaterThanOrEqual(2);
    }
  });
});

describe('a list ends where its last cell ends', () => {
  const ROWS = 23;
  const SIZE = 100;
  const GAP: [number, number] = [7, 5];
  const layouts: Partial<UIListData>[] = [
    { layout: 'column' },
    { layout: 'row' },
    { layout: 'flowRow' },
    { layout: 'flowRow', perLine: 3, padding: [2, 3, 4, 5] },
    { layout: 'flowColumn' },
    { layout: 'flowColumn', perLine: 1 },
  ];
  it.each(layouts.flatMap((more) => [false, true].map((virtual) => ({ ...more, virtual }))))(
    '%o',
    ({ virtual, ...more }) => {
      const cell = createComponentItem('cell', [], { size: [20, 30] });
      const list = createList({ gap: GAP, size: [SIZE, SIZE], ...more }, [cell]);
      const pane = list.scrollPane!;
      const [side, length, pos] = list.vertical
        ? (['y', 'height', 'posY'] as const)
        : (['x', 'width', 'posX'] as const);
      const view = list.vertical ? pane.viewHeight : pane.viewWidth;
      // Rows of different size, as they turn out when they are filled.
      list.itemRenderer = (index, cell) => {
        cell[length] = index % 3 === 2 ? 45 : 20;
      };
      if (virtual) list.setVirtual();
      const check = (): void => {
        for (const index of [0, 11, list.numItems - 1, 4]) {
          list.scrollToView(index);
          const start = list.getCell(index)![side] - pane[pos];
          if (list.getCell(index)!.isEffectivelyVisible) {
            expect(start).toBeGreaterThanOrEqual(0);
            expect(start + list.getCell(index)![length]).toBeLessThanOrEqual(view);
          }
        }
        // Thrown far beyond the end, from where the list returns.
        pane.moveTo(list.vertical ? 0 : 1e4, list.vertical ? 1e4 : 0);
        pane.fling(0, 0, [0, 0]);
        advanceTime(2000);
        const shown = list.children.filter((cell) => cell.isEffectivelyVisible);
        const ends = shown.map((cell) => cell[side] + cell[length]);
        expect(pane[pos]).toBeCloseTo(Math.max(...ends) - view);
        for (const [i, next] of shown.slice(1).entries()) {
          const { x, y, width, height } = shown[i];
          const hasGap = next.x >= x + width + GAP[0] || next.y >= y + height + GAP[1];
          expect(hasGap).toBe(true);
        }
      };
      list.numItems = ROWS;
      check();
      list.numItems = ROWS - 6;
      check();
      if (virtual) return;
      for (const index of [0, 7, 8, ROWS - 7]) list.getCell(index)!.visible = false;
      check();
    },
  );
});

describe('a virtual list', () => {
  it('creates cells only for visible rows', () => {
    const onCreate = vi.fn();
    UIFactory.registerClass(
      itemUrl('cell'),
      class extends UIButton {
        override onConstruct(): void {
          onCreate();
        }
      },
    );
    const list = createList();
    const renderedRows = new Set<number>();
    list.itemRenderer = (index) => renderedRows.add(index);
    list.setVirtual();
    list.numItems = 10_000;
    list.scrollToView(5000);
    list.scrollPane!.posY += 3;
    expect(onCreate.mock.calls.length).toBeLessThanOrEqual(200 / 25 + 2);
    expect(renderedRows.has(5000)).toBe(true);
    expect(list.scrollPane!.contentHeight).toBe(10_000 * 25 - 5);
    expect(list.children.map((_, i) => list.getCell(list.childIndexToItemIndex(i)))).toEqual(list.children);
  });

  const createUnevenList = (): UIList => {
    const list = createList();
    list.itemRenderer = (index, cell) => {
      cell.height = index % 2 === 1 ? 100 : 20;
    };
    list.setVirtual();
    list.numItems = 500;
    return list;
  };

  it('scrolls to rows of different heights, and keeps visible rows in place', () => {
    const list = createUnevenList();
    const pane = list.scrollPane!;
    expect([0, 1, 2].map((i) => list.getCell(i)!.y)).toEqual([0, 25, 130]);
    list.scrollToView(301);
    const viewY = (index: number) => list.getCell(index)!.y - pane.posY;
    expect(viewY(301)).toBe(100);
    const before = viewY(300);
    pane.posY -= 90;
    expect(viewY(300)).toBe(before + 90);
    list.getCell(list.childIndexToItemIndex(1))!.height = 60;
    const [first, second, third] = list.children;
    expect([second.y - first.y - first.height, third.y - second.y]).toEqual([5, 65]);
    list.scrollToView(20, true, true);
    advanceTime(400);
    expect(viewY(20)).toBe(0);
  });

  it('keeps the selection of invisible rows, but not of removed ones', () => {
    const list = createUnevenList();
    list.selectedIndex = 2;
    list.scrollToView(40);
    expect(list.getCell(2)).toBeNull();
    list.scrollToView(0);
    expect((list.getCell(2) as UIButton).selected).toBe(true);
    list.numItems = 2;
    expect(list.selectedIndex).toBe(-1);
  });
});

it('clears the old image of a dynamic image while the new one is loading', () => {
  const pending: (() => void)[] = [];
  setTextureLoader((_url, callback) => pending.push(() => callback(null)));
  const image = buildMain(createComponentItem('main', [{ type: 'dynamicImage', name: 'l', size: [9, 9] }]))
    .children[0] as UIDynamicImage;
  const contentCount = () => image.node.numChildren;
  setTextureLoader((_url, callback) => callback({ orig: { width: 4, height: 4 }, uvs: {} } as never));
  image.url = 'a.png';
  expect(contentCount()).toBe(1);
  setTextureLoader((_url, callback) => pending.push(() => callback(null)));
  image.url = 'b.png';
  expect(contentCount()).toBe(0);
});

describe('touch scrolling', () => {
  let list: UIList;
  let stage: Stage;
  let clicked: number[];
  beforeEach(() => {
    list = createList({ gap: [0, 0] });
    stage = addToStage(list.parent as UIComponent);
    (list.parent as UIComponent).setSize(100, 200);
    list.numItems = 100;
    clicked = [];
    list.on('clickItem', (event) => clicked.push(event.data.index));
  });

  it('clicks a cell after a tap, but not after a scroll', () => {
    const buttonState = () => list.getCell(7)!.controllers[0].selectedState;
    stage.pointer.press(50, 150);
    expect(buttonState()).toBe('down');
    stage.pointer.move(50, 120);
    stage.pointer.move(50, 90);
    expect([list.scrollPane!.isDragged, list.scrollPane!.posY, buttonState()]).toEqual([true, 50, 'up']);
    stage.pointer.release(50, 90);
    advanceTime(3000);
    expect(clicked).toEqual([]);
    list.scrollPane!.posY = 0;
    stage.pointer.press(50, 150);
    stage.pointer.release(50, 150);
    expect([clicked, list.selectedIndex]).toEqual([[7], 7]);
  });

  it('bounces back from the start, and stops a fling on a press without a click', () => {
    const pane = list.scrollPane!;
    stage.pointer.press(50, 20);
    stage.pointer.move(50, 130);
    expect(pane.posY).toBe(-40);
    stage.pointer.release(50, 130);
    advanceTime(600);
    expect(pane.posY).toBe(0);
    pane.fling(0, 3, [0, 0]);
    advanceTime(160);
    expect(pane.isRunning).toBe(true);
    stage.pointer.press(50, 100);
    stage.pointer.release(50, 100);
    const stoppedAt = pane.posY;
    advanceTime(160);
    expect([pane.posY, clicked]).toEqual([stoppedAt, []]);
    pane.fling(0, 6, [0, 0]);
    advanceTime(8000);
    expect(pane.posY).toBe(100 * 20 - 200);
  });

  it('does not scroll during a drag, or while touch scrolling is disabled', () => {
    const pane = list.scrollPane!;
    stage.pointer.press(50, 150);
    list.parent!.startDrag();
    stage.pointer.move(50, 50);
    stage.pointer.release(50, 50);
    expect(pane.posY).toBe(0);
    list.parent!.setXY(0, 0);
    pane.isTouchScrollEnabled = false;
    stage.pointer.press(50, 150);
    stage.pointer.move(50, 50);
    stage.pointer.release(50, 50);
    expect([pane.posY, clicked]).toEqual([0, []]);
  });
});
