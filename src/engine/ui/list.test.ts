import { beforeEach, describe, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../base/report';
import type { Stage } from '../display/stage';
import { setTextureLoader } from '../display/textures';
import type { ChildData, ListChild } from './format';
import { at, build, component, onStage, pass } from './testing/uiKit';
import { UIButton } from './uiButton';
import type { UIComponent } from './uiComponent';
import { UIFactory } from './uiFactory';
import type { UIList } from './uiList';
import type { UILoader } from './uiLoader';

const cell = component('cell', [], {
  size: [100, 20],
  extension: 'button',
  button: { mode: 'radio' },
  controllers: [{ name: 'button', pages: ['up', 'down'] }],
});

function make(more: Partial<ListChild> = {}, items = [cell]): UIList {
  const list: ChildData = {
    type: 'list',
    name: 'list',
    layout: 'column',
    item: at('cell'),
    gap: [0, 5],
    size: [100, 200],
    overflow: 'scroll',
    ...more,
  };
  return build(...items, component('main', [list])).children[0] as UIList;
}

const places = (list: UIList) => list.children.map(({ x, y }) => [x, y]);

beforeEach(() => setErrorSink(() => {}));

describe('the cells of a list lie', () => {
  const small = component('cell', [], { size: [40, 40] });
  it.each([
    [
      'one below the other',
      { layout: 'column' },
      [
        [0, 0],
        [0, 45],
        [0, 90],
      ],
    ],
    [
      'side by side',
      { layout: 'row' },
      [
        [0, 0],
        [50, 0],
        [100, 0],
      ],
    ],
    [
      'in lines as the width allows',
      { layout: 'flowRow' },
      [
        [0, 0],
        [50, 0],
        [0, 45],
      ],
    ],
    [
      'in columns of two',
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
      'in the middle when they are few',
      { layout: 'column', align: 'center', valign: 'middle' },
      [
        [30, 35],
        [30, 80],
        [30, 125],
      ],
    ],
  ] as [string, Partial<ListChild>, number[][]][])('%s, virtual or not', (_name, more, expected) => {
    for (const virtual of [false, true]) {
      const list = make({ gap: [10, 5], ...more }, [small]);
      if (virtual) list.setVirtual();
      list.numItems = 3;
      expect(places(list).slice(0, list.numChildren)).toEqual(expected.slice(0, list.numChildren));
      expect(list.numChildren).toBeGreaterThanOrEqual(2);
    }
  });
});

describe('a virtual list', () => {
  it('of 10,000 rows has only the cells that are seen', () => {
    const made = vi.fn();
    UIFactory.setExtension(
      at('cell'),
      class extends UIButton {
        override onConstruct(): void {
          made();
        }
      },
    );
    const list = make();
    const shown = new Set<number>();
    list.itemRenderer = (index) => shown.add(index);
    list.setVirtual();
    list.numItems = 10_000;
    list.scrollToView(5000);
    list.scrollPane!.posY += 3;
    expect(made.mock.calls.length).toBeLessThanOrEqual(200 / 25 + 2);
    expect(shown.has(5000)).toBe(true);
    expect(list.scrollPane!.contentHeight).toBe(10_000 * 25 - 5);
    expect(list.children.map((_, i) => list.getCell(list.childIndexToItemIndex(i)))).toEqual(list.children);
  });

  const uneven = (): UIList => {
    const list = make();
    list.itemRenderer = (index, each) => {
      each.height = index % 2 === 1 ? 100 : 20;
    };
    list.setVirtual();
    list.numItems = 500;
    return list;
  };

  it('knows rows of different height, brings any of them into view and keeps what is seen in place', () => {
    const list = uneven();
    const pane = list.scrollPane!;
    expect([0, 1, 2].map((i) => list.getCell(i)!.y)).toEqual([0, 25, 130]);
    list.scrollToView(301);
    const seen = (index: number) => list.getCell(index)!.y - pane.posY;
    expect(seen(301)).toBe(100);
    const before = seen(300);
    pane.posY -= 90;
    expect(seen(300)).toBe(before + 90);
    list.getCell(list.childIndexToItemIndex(1))!.height = 60;
    const [first, second, third] = list.children;
    expect([second.y - first.y - first.height, third.y - second.y]).toEqual([5, 65]);
    list.scrollToView(20, true, true);
    pass(400);
    expect(seen(20)).toBe(0);
  });

  it('remembers which rows are chosen, and forgets those that are gone', () => {
    const list = uneven();
    list.selectedIndex = 2;
    list.scrollToView(40);
    expect(list.getCell(2)).toBeNull();
    list.scrollToView(0);
    expect((list.getCell(2) as UIButton).selected).toBe(true);
    list.numItems = 2;
    expect(list.selectedIndex).toBe(-1);
  });
});

it('a cell that is used again does not show the old picture until the new one has come', () => {
  const waiting: (() => void)[] = [];
  setTextureLoader((_url, callback) => waiting.push(() => callback(null)));
  const loader = build(component('main', [{ type: 'loader', name: 'l', size: [9, 9] }]))
    .children[0] as UILoader;
  const content = () => loader.node.numChildren;
  setTextureLoader((_url, callback) => callback({ orig: { width: 4, height: 4 }, uvs: {} } as never));
  loader.url = 'a.png';
  expect(content()).toBe(1);
  setTextureLoader((_url, callback) => waiting.push(() => callback(null)));
  loader.url = 'b.png';
  expect(content()).toBe(0);
});

describe('fingers', () => {
  let list: UIList;
  let stage: Stage;
  let clicked: number[];
  beforeEach(() => {
    list = make({ gap: [0, 0] });
    stage = onStage(list.parent as UIComponent);
    (list.parent as UIComponent).setSize(100, 200);
    list.numItems = 100;
    clicked = [];
    list.on('clickItem', (event) => clicked.push(event.data.index));
  });

  it('scroll, which is no click, and tap, which is one', () => {
    const look = () => list.getCell(7)!.controllers[0].selectedPage;
    stage.pointer.press(50, 150);
    expect(look()).toBe('down');
    stage.pointer.move(50, 120);
    stage.pointer.move(50, 90);
    expect([list.scrollPane!.isDragged, list.scrollPane!.posY, look()]).toEqual([true, 50, 'up']);
    stage.pointer.release(50, 90);
    pass(3000);
    expect(clicked).toEqual([]);
    list.scrollPane!.posY = 0;
    stage.pointer.press(50, 150);
    stage.pointer.release(50, 150);
    expect([clicked, list.selectedIndex]).toEqual([[7], 7]);
  });

  it('pull past the end, from where it comes back, and throw, which a press stops without a click', () => {
    const pane = list.scrollPane!;
    stage.pointer.press(50, 20);
    stage.pointer.move(50, 130);
    expect(pane.posY).toBe(-40);
    stage.pointer.release(50, 130);
    pass(600);
    expect(pane.posY).toBe(0);
    pane.fling(0, 3, [0, 0]);
    pass(160);
    expect(pane.isRunning).toBe(true);
    stage.pointer.press(50, 100);
    stage.pointer.release(50, 100);
    const stopped = pane.posY;
    pass(160);
    expect([pane.posY, clicked]).toEqual([stopped, []]);
    pane.fling(0, 6, [0, 0]);
    pass(8000);
    expect(pane.posY).toBe(100 * 20 - 200);
  });

  it('leave the list alone while they drag something, and when its touch is off', () => {
    const pane = list.scrollPane!;
    stage.pointer.press(50, 150);
    list.parent!.startDrag();
    stage.pointer.move(50, 50);
    stage.pointer.release(50, 50);
    expect(pane.posY).toBe(0);
    list.parent!.setXY(0, 0);
    pane.touchEffect = false;
    stage.pointer.press(50, 150);
    stage.pointer.move(50, 50);
    stage.pointer.release(50, 50);
    expect([pane.posY, clicked]).toEqual([0, []]);
  });
});
