import { beforeEach, describe, expect, it, vi } from 'vitest';
import { EnterFrameDispatcher } from '../../framework/base/enterFrameDispatcher';
import { setErrorSink } from '../../framework/base/report';
import { Stage } from '../display/stage';
import type { ChildData, ComponentItem, PackageData } from './format';
import { UIButton } from './uiButton';
import { UIComponent } from './uiComponent';
import { UIFactory } from './uiFactory';
import type { UIList } from './uiList';
import { UIPackage } from './uiPackage';

const component = (id: string, children: ChildData[], more: Partial<ComponentItem> = {}): ComponentItem => ({
  type: 'component',
  id,
  name: id,
  size: [100, 50],
  children,
  ...more,
});
const graph = (name: string, more: Partial<ChildData> = {}): ChildData =>
  ({ type: 'graph', shape: 'none', name, at: [0, 0], size: [10, 10], ...more }) as ChildData;
const use = (items: ComponentItem[]): void => {
  UIPackage.addPackage({ id: 'testtest', name: 'Test', atlases: [], items } as PackageData);
};

let now = 0;
const frames = (ms: number): void => {
  for (const end = now + ms; now < end; now += 16) EnterFrameDispatcher.instance.tick(now);
};

beforeEach(() => setErrorSink(() => {}));

it('the class that was registered last is built, also for children, after its children and before its hook', () => {
  const order: string[] = [];
  class First extends UIComponent {}
  class Second extends UIComponent {
    override constructFromXML(): void {
      order.push(`bound ${this.getChild('leaf')?.name}`);
    }
    override onConstruct(): void {
      order.push('hook');
    }
  }
  use([
    component('inner', [graph('leaf')]),
    component('outer', [{ type: 'component', name: 'in', src: 'ui://testtestinner' }]),
  ]);
  UIFactory.setPackageItemExtension('ui://Test/inner', First);
  UIFactory.setExtension('ui://testtestinner', Second);
  expect(UIFactory.createObject('Test', 'outer')?.getChild('in')).toBeInstanceOf(Second);
  expect(order).toEqual(['bound leaf', 'hook']);
  expect(UIFactory.createObject('Test', 'none')).toBeNull();
});

it('pages drive gears, buttons switch pages and code changes belong to the page', () => {
  use([
    component('tab', [], { extension: 'button', button: { mode: 'radio' } }),
    component(
      'main',
      [
        graph('a', { gears: [{ controller: 'c1', prop: 'visible', pages: [0] }] }),
        graph('b', { gears: [{ controller: 'c1', prop: 'xy', values: { 1: [5, 6] }, fallback: [1, 2] }] }),
        { type: 'component', name: 'tab1', src: 'ui://testtesttab', pageLink: { controller: 'c1', page: 1 } },
      ],
      { controllers: [{ name: 'c1', pages: ['x', 'y'] }] },
    ),
  ]);
  const main = UIFactory.createObject('Test', 'main')!;
  const c1 = main.getController('c1')!;
  const b = main.getChild('b')!;
  const tab = main.getChild('tab1') as UIButton;
  expect([b.x, b.y, tab.selected]).toEqual([1, 2, false]);
  tab.node.fire('click', {});
  expect([c1.selectedPage, main.getChild('a')!.finalVisible, b.x]).toEqual(['y', false, 5]);
  b.x = 50;
  c1.selectedIndex = 0;
  expect([b.x, tab.selected]).toEqual([1, false]);
  c1.selectedIndex = 1;
  expect(b.x).toBe(50);
  c1.selectedIndex = 7;
  expect(c1.selectedIndex).toBe(1);
});

it.each([
  ['right-right', [30, 0, 10, 10]],
  ['center-center', [15, 0, 10, 10]],
  ['width', [0, 0, 40, 10]],
  ['leftext-right', [30, 0, 0, 10]],
  ['bottom-bottom', [0, 20, 10, 10]],
] as const)('a child follows its parent: %s', (kind, [x, y, width, height]) => {
  use([component('main', [graph('a', { relations: [{ kinds: [kind] }] })])]);
  const main = UIFactory.createObject('Test', 'main')!;
  main.setSize(130, 70);
  const a = main.getChild('a')!;
  expect([a.x, a.y, a.width, a.height]).toEqual([x, y, width, height]);
});

it('a disabled object is grey and takes no touch', () => {
  use([component('main', [])]);
  const main = UIFactory.createObject('Test', 'main')!;
  main.enabled = false;
  expect([main.grayed, main.touchable, main.node.touchEnabled, main.node.touchChildren]).toEqual([
    true,
    false,
    false,
    false,
  ]);
  main.enabled = true;
  expect([main.grayed, main.node.touchEnabled]).toEqual([false, true]);
});

describe('lists', () => {
  const make = (): UIList => {
    use([
      component('cell', [], { size: [100, 20], extension: 'button', button: { mode: 'radio' } }),
      component('main', [
        {
          type: 'list',
          name: 'list',
          layout: 'column',
          item: 'ui://testtestcell',
          gap: [0, 5],
          size: [100, 200],
          overflow: 'scroll',
        },
      ]),
    ]);
    return UIFactory.createObject('Test', 'main')!.getChild('list') as UIList;
  };

  it('a virtual list of 10,000 rows has only the cells that are seen', () => {
    const made = vi.fn();
    const list = make();
    UIFactory.setExtension(
      'ui://testtestcell',
      class extends UIButton {
        constructor() {
          super();
          made();
        }
      },
    );
    const shown = new Set<number>();
    list.itemRenderer = (index) => shown.add(index);
    list.setVirtual();
    list.numItems = 10_000;
    list.scrollToView(5000);
    list.scrollPane!.posY += 3;
    expect(made.mock.calls.length).toBeLessThanOrEqual(200 / 25 + 2);
    expect(shown.has(5000)).toBe(true);
    expect(list.scrollPane!.contentHeight).toBe(10_000 * 25 - 5);
  });

  it('rows of different height keep their places, and choices follow their row', () => {
    const list = make();
    list.itemRenderer = (index, cell) => {
      cell.height = index === 1 ? 100 : 20;
    };
    list.setVirtual();
    list.numItems = 50;
    expect([0, 1, 2].map((i) => list.getCell(i)!.y)).toEqual([0, 25, 130]);
    list.selectedIndex = 2;
    list.scrollToView(40);
    expect(list.getCell(2)).toBeNull();
    list.scrollToView(0);
    expect((list.getCell(2) as UIButton).selected).toBe(true);
    list.numItems = 2;
    expect(list.selectedIndex).toBe(-1);
  });
});

it('a drag scrolls with the finger and is no click; a tap is one', () => {
  const stage = new Stage();
  stage.width = 640;
  stage.height = 1136;
  use([
    component('cell', [], { size: [100, 20] }),
    component('main', [
      {
        type: 'list',
        name: 'list',
        layout: 'column',
        item: 'ui://testtestcell',
        size: [100, 200],
        overflow: 'scroll',
      },
    ]),
  ]);
  const main = UIFactory.createObject('Test', 'main')!;
  stage.addChild(main.node);
  const list = main.getChild('list') as UIList;
  list.numItems = 100;
  const clicked: number[] = [];
  list.on('clickItem', (event) => clicked.push(event.data.index));
  stage.pointer.press(50, 150);
  stage.pointer.move(50, 120);
  stage.pointer.move(50, 90);
  expect(list.scrollPane!.isDragged).toBe(true);
  expect(list.scrollPane!.posY).toBe(50);
  stage.pointer.release(50, 90);
  frames(3000);
  expect(clicked).toEqual([]);
  list.scrollPane!.posY = 0;
  stage.pointer.press(50, 150);
  stage.pointer.release(50, 150);
  expect(clicked).toEqual([7]);
});

it('transitions run, loop and report their end once', () => {
  use([
    component('main', [graph('a')], {
      transitions: [
        {
          name: 't',
          steps: [{ at: 0, target: 'a', prop: 'xy', from: [0, 0], to: [100, 0], ms: 100, ease: 'linear' }],
        },
      ],
    }),
  ]);
  const main = UIFactory.createObject('Test', 'main')!;
  const end = vi.fn();
  frames(16);
  main.getTransition('t')!.play(end, 2);
  frames(112);
  expect(end).not.toHaveBeenCalled();
  expect(main.getChild('a')!.x).toBeLessThan(50);
  frames(200);
  expect(end).toHaveBeenCalledTimes(1);
  expect(main.getChild('a')!.x).toBe(100);
});
