import { type Graphics, ImageSource, Texture } from 'pixi.js';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../base/report';
import type { ImageNode } from '../display/imageNode';
import { setTextureLoader } from '../display/textures';
import type { ChildData, ConstraintKind } from './format';
import { addToStage, advanceTime, buildMain, createBox, createComponentItem, itemUrl } from './testing/uiKit';
import type { UIButton } from './uiButton';
import { UIComponent } from './uiComponent';
import { UIFactory } from './uiFactory';
import type { UIList } from './uiList';
import type { UIObject } from './uiObject';
import type { UIProgressBar } from './uiProgressBar';
import type { UIText } from './uiText';

const errors: string[] = [];
beforeEach(() => {
  errors.length = 0;
  setErrorSink((title) => errors.push(title));
});

const boundsOf = ({ x, y, width, height }: { x: number; y: number; width: number; height: number }) => [
  x,
  y,
  width,
  height,
];

describe('building', () => {
  it('uses the class that was registered last, also for children, and calls its hooks last', () => {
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
    const inner = createComponentItem('inner', [createBox('leaf')]);
    buildMain(inner, createComponentItem('main'));
    UIFactory.registerClass('ui://Test/inner', First);
    UIFactory.registerClass(itemUrl('inner'), Second);
    const main = buildMain(
      inner,
      createComponentItem('main', [{ type: 'component', name: 'in', src: itemUrl('inner') }]),
    );
    expect(main.getChild('in')).toBeInstanceOf(Second);
    expect(order).toEqual(['bound leaf', 'hook']);
    expect([UIFactory.createObject('Test', 'none'), UIFactory.createObject('None', 'main')]).toEqual([
      null,
      null,
    ]);
  });

  it('replaces missing components, reports errors, and builds the rest', () => {
    class Broken extends UIComponent {
      override onConstruct(): void {
        throw new Error('no');
      }
    }
    UIFactory.registerClass(itemUrl('broken'), Broken);
    const missingComponent = { type: 'component', src: itemUrl('gone') } as const;
    const main = buildMain(
      createComponentItem('broken'),
      createComponentItem('main', [
        { ...missingComponent, name: 'a' },
        { ...missingComponent, name: 'b' },
        { type: 'image', name: 'pic', src: itemUrl('nopic'), size: [5, 5] },
        { type: 'component', name: 'bad', src: itemUrl('broken') },
        createBox('last'),
      ]),
    );
    expect(main.children.map((child) => child.name)).toEqual(['a', 'b', 'pic', 'bad', 'last']);
    expect(errors).toHaveLength(3);
  });

  it('allows changes after disposal, because server responses may be late', () => {
    const children: ChildData[] = [
      { type: 'image', name: 'image', src: '' },
      { type: 'text', name: 'text' },
      { type: 'dynamicImage', name: 'loader' },
      { type: 'group', name: 'group' },
      {
        type: 'list',
        name: 'list',
        layout: 'column',
        cellUrl: itemUrl('cell'),
        size: [9, 9],
        overflow: 'scroll',
      },
      { type: 'component', name: 'button', src: itemUrl('cell') },
      createBox('shape'),
    ];
    const main = buildMain(
      createComponentItem('cell', [], { controlType: 'button' }),
      createComponentItem('main', children, { controllers: [{ name: 'c', states: ['0', '1'] }] }),
    );
    const objects = [main, ...main.children];
    main.dispose();
    for (const object of objects) {
      object.setXY(3, 4);
      object.setSize(5, 6);
      object.setScale(2, 2);
      object.text = 'late';
      object.icon = '';
      object.color = '#123456';
      object.alpha = 0.5;
      object.visible = false;
      object.enabled = false;
      object.localToGlobal();
    }
    const list = objects[5] as UIList;
    list.numItems = 3;
    list.scrollToView(0);
    main.controllers[0].selectedIndex = 1;
    expect([errors, list.numChildren]).toEqual([[], 0]);
  });
});

describe('controllers', () => {
  const controllers = [{ name: 'c1', states: ['x', 'y', 'z'] }];

  it('apply the properties of a state, and store values that code has set', () => {
    const main = buildMain(
      createComponentItem(
        'main',
        [
          createBox('a', { stateBindings: [{ controller: 'c1', prop: 'visible', states: [0] }] }),
          createBox('b', {
            stateBindings: [{ controller: 'c1', prop: 'xy', values: { 1: [5, 6] }, fallback: [1, 2] }],
          }),
          createBox('c', {
            stateBindings: [
              { controller: 'c1', prop: 'appearance', values: { 1: { alpha: 0.5 } }, fallback: { alpha: 1 } },
            ],
          }),
        ],
        { controllers },
      ),
    );
    const [a, b, c] = main.children;
    const [c1] = main.controllers;
    expect([b.x, b.y]).toEqual([1, 2]);
    c1.selectedState = 'y';
    expect([a.isEffectivelyVisible, b.x, c.alpha]).toEqual([false, 5, 0.5]);
    b.x = 50;
    c.grayed = true;
    c1.selectedIndex = 0;
    expect([b.x, c.alpha, c.grayed]).toEqual([1, 1, true]);
    c1.selectedIndex = 1;
    expect(b.x).toBe(50);
    c1.selectedIndex = 7;
    expect([c1.selectedIndex, errors.length]).toEqual([1, 1]);
  });

  it('animate a property on the stage, until code sets it', () => {
    const main = buildMain(
      createComponentItem(
        'main',
        [
          createBox('a', {
            stateBindings: [
              {
                controller: 'c1',
                prop: 'xy',
                values: { 1: [100, 0] },
                fallback: [0, 0],
                tween: { ms: 160, ease: 'linear' },
              },
            ],
          }),
        ],
        { controllers },
      ),
    );
    addToStage(main);
    const [a] = main.children;
    advanceTime(16);
    main.controllers[0].selectedIndex = 1;
    advanceTime(80);
    expect(a.x).toBeCloseTo(50, 0);
    a.x = 7;
    advanceTime(200);
    expect(a.x).toBe(7);
  });

  it('change their state with linked radio and check buttons', () => {
    const createLinkedButton = (name: string, src: string, state: number): ChildData => ({
      type: 'component',
      name,
      src: itemUrl(src),
      stateLink: { controller: 'c1', state },
    });
    const main = buildMain(
      createComponentItem('tab', [], { controlType: 'button', button: { mode: 'radio' } }),
      createComponentItem('fold', [], { controlType: 'button', button: { mode: 'check' } }),
      createComponentItem(
        'main',
        [
          createLinkedButton('tab0', 'tab', 0),
          createLinkedButton('tab1', 'tab', 1),
          createLinkedButton('fold', 'fold', 2),
        ],
        {
          controllers,
        },
      ),
    );
    const [tab0, tab1, fold] = main.children as UIButton[];
    const state = () => [main.controllers[0].selectedIndex, tab0.selected, tab1.selected, fold.selected];
    tab1.node.dispatchEventWith('click');
    expect(state()).toEqual([1, false, true, false]);
    fold.node.dispatchEventWith('click');
    expect(state()).toEqual([2, false, false, true]);
    fold.node.dispatchEventWith('click');
    expect(state()).toEqual([0, true, false, false]);
  });
});

describe('constraints', () => {
  it.each([
    ['right-right', [30, 0, 10, 10]],
    ['center-center', [15, 0, 10, 10]],
    ['width', [0, 0, 40, 10]],
    ['leftEdge-right', [30, 0, 0, 10]],
    ['rightEdge-right', [0, 0, 40, 10]],
    ['bottom-bottom', [0, 20, 10, 10]],
  ] as const)('apply %s when the parent is resized', (kind, expected) => {
    const main = buildMain(
      createComponentItem('main', [createBox('a', { constraints: [{ kinds: [kind] }] })]),
    );
    main.setSize(130, 70);
    expect(boundsOf(main.children[0])).toEqual(expected);
  });

  it('keep the distance that their kind names, to the parent and to a sibling', () => {
    /** Position of a side, as a fraction of the length. */
    const SIDES: Record<string, number> = { left: 0, center: 0.5, right: 1, top: 0, middle: 0.5, bottom: 1 };
    const kinds = `
      left-left left-center left-right center-center right-left right-center right-right
      top-top top-middle top-bottom middle-middle bottom-top bottom-middle bottom-bottom
      leftEdge-left leftEdge-right rightEdge-left rightEdge-right
      topEdge-top topEdge-bottom bottomEdge-top bottomEdge-middle bottomEdge-bottom`;
    for (const kind of kinds.trim().split(/\s+/) as ConstraintKind[])
      for (const to of ['leader', undefined]) {
        const leader = createBox('leader', { position: [40, 30], size: [60, 50] });
        const follower = createBox('a', {
          position: [20, 10],
          size: [90, 84],
          constraints: [{ to, kinds: [kind] }],
        });
        const main = buildMain(createComponentItem('main', [leader, follower]));
        const [sibling, a] = main.children;
        const target = to ? sibling : main;
        const [ownEdge, targetSide] = kind.split('-');
        const ownSide = ownEdge.replace('Edge', '');
        const isHorizontal = /left|right|center/.test(ownSide);
        const [start, length] = isHorizontal ? (['x', 'width'] as const) : (['y', 'height'] as const);
        const positionOf = (object: UIObject, fraction: number): number =>
          (object === main ? 0 : object[start]) + fraction * object[length];
        const state = () => ({
          distance: positionOf(a, SIDES[ownSide]) - positionOf(target, SIDES[targetSide]),
          // "leftEdge" resizes the object, so that its right side stays in place. "left" keeps its length.
          unchanged: ownEdge === ownSide ? a[length] : positionOf(a, 1 - SIDES[ownSide]),
        });
        const before = state();
        target.setSize(target.width + 14, target.height + 22);
        if (to) target.setXY(target.x + 6, target.y + 8);
        expect({ kind, to, ...state() }).toEqual({ kind, to, ...before });
      }
  });

  it('move the positions of all states and transitions', () => {
    const main = buildMain(
      createComponentItem(
        'main',
        [
          createBox('a', {
            constraints: [{ kinds: ['bottom-bottom'] }],
            stateBindings: [{ controller: 'c1', prop: 'xy', values: { 1: [0, 30] }, fallback: [0, 0] }],
          }),
        ],
        {
          controllers: [{ name: 'c1', states: ['0', '1'] }],
          transitions: [
            { name: 't', steps: [{ startMs: 0, target: 'a', prop: 'xy', from: [0, 5], to: [0, 9], ms: 50 }] },
          ],
        },
      ),
    );
    main.height += 100;
    const [a] = main.children;
    main.controllers[0].selectedIndex = 1;
    expect(a.y).toBe(130);
    main.transitions[0].play();
    expect(a.y).toBe(105);
    advanceTime(80);
    expect(a.y).toBe(109);
  });

  it('follow the end of an auto-sized text, also initially', () => {
    const main = buildMain(
      createComponentItem('main', [
        {
          type: 'text',
          name: 'text',
          text: '很长很长很长的文字',
          position: [0, 0],
          size: [10, 20],
          autoSize: 'both',
        },
        createBox('after', { position: [20, 0], constraints: [{ to: 'text', kinds: ['left-right'] }] }),
      ]),
    );
    const [text, after] = main.children;
    expect(text.width).toBeGreaterThan(50);
    expect(after.x).toBe(text.width + 10);
    text.text = '';
    expect(after.x).toBe(text.width + 10);
  });

  it('move two objects that follow each other only once', () => {
    const main = buildMain(
      createComponentItem('main', [
        createBox('a', { constraints: [{ to: 'b', kinds: ['left-left'] }] }),
        createBox('b', { constraints: [{ to: 'a', kinds: ['left-left'] }] }),
      ]),
    );
    main.children[0].x = 5;
    expect(main.children.map((child) => child.x)).toEqual([5, 5]);
  });
});

it('shows, moves and aligns the members of groups', () => {
  const main = buildMain(
    createComponentItem('main', [
      { type: 'group', name: 'row', layout: 'row', gap: 5, position: [10, 0] },
      createBox('a', { group: 'row' }),
      createBox('b', { group: 'row' }),
      createBox('c', { group: 'row' }),
      { type: 'group', name: 'plain', constraints: [{ kinds: ['right-right'] }] },
      createBox('d', { position: [30, 30], group: 'plain' }),
    ]),
  );
  const [row, a, b, c, plain, d] = main.children;
  expect([a.x, b.x, c.x, row.width]).toEqual([10, 25, 40, 40]);
  b.visible = false;
  a.width = 30;
  expect([a.x, c.x, row.width]).toEqual([10, 45, 45]);
  d.x = 50;
  main.width += 7;
  expect([plain.x, d.x]).toEqual([57, 57]);
  d.x = 20;
  plain.y = 0;
  plain.visible = false;
  expect([d.x, d.y, d.isEffectivelyVisible, d.node.visible]).toEqual([20, 0, false, false]);
});

it('stretches filled rectangles instead of drawing them again, which would make the renderer start over', () => {
  const main = buildMain(
    createComponentItem('main', [createBox('bar', { shape: 'rect', size: [24, 0] } as Partial<ChildData>)]),
  );
  const bar = main.getChild('bar')!;
  const graphics = bar.node.view.children[0] as Graphics;
  const draw = vi.spyOn(graphics.context, 'clear');
  bar.height = 80;
  expect([draw.mock.calls.length, boundsOf(bar.node.getLocalBounds())]).toEqual([0, [0, 0, 24, 80]]);
});

it('fills an image with its placeholder colour until it has loaded', () => {
  let finishLoading = (): void => {};
  setTextureLoader((_url, done) => {
    finishLoading = () => done(new Texture({ source: new ImageSource({ width: 50, height: 10 }) }));
  });
  const data: ChildData = {
    type: 'dynamicImage',
    name: 'sky',
    size: [100, 50],
    fit: 'cover',
    url: 'sky.jpg',
  };
  const main = buildMain(createComponentItem('main', [{ ...data, placeholder: '#8fd35a' }]));
  const [image] = main.getChild('sky')!.node.children as ImageNode[];
  const describeImage = () => [image.color, image.width, image.height];
  const whileLoading = describeImage();
  finishLoading();
  expect([whileLoading, describeImage()]).toEqual([
    ['#8fd35a', 100, 100],
    ['#ffffff', 250, 50],
  ]);
});

it('makes disabled objects grey and untouchable', () => {
  const main = buildMain(
    createComponentItem('main', [{ type: 'image', name: 'pic', src: '', size: [5, 5] }]),
  );
  const flags = (object: UIComponent) => [
    object.grayed,
    object.touchable,
    object.node.touchEnabled,
    object.node.touchChildren,
  ];
  main.enabled = false;
  expect(flags(main)).toEqual([true, false, false, false]);
  main.enabled = true;
  expect(flags(main)).toEqual([false, true, true, true]);
  const [pic] = main.children;
  pic.touchable = false;
  expect([pic.touchable, pic.node.touchChildren]).toEqual([false, true]);
});

it('shows a button as pressed until the pointer leaves it, and fires an event when it moves', () => {
  const main = buildMain(
    createComponentItem('button', [], {
      controlType: 'button',
      controllers: [{ name: 'button', states: ['up', 'down', 'disabled'] }],
    }),
    createComponentItem('main', [{ type: 'component', name: 'b', src: itemUrl('button') }], {
      size: [300, 300],
    }),
  );
  const stage = addToStage(main);
  const button = main.children[0] as UIButton;
  const state = () => button.controllers[0].selectedState;
  stage.pointer.press(50, 25);
  advanceTime(80);
  expect([state(), button.container.scaleX]).toEqual(['down', 0.94]);
  stage.pointer.move(50, 200);
  stage.pointer.release(50, 200);
  advanceTime(160);
  expect([state(), button.container.scaleX]).toEqual(['up', 1]);
  button.grayed = true;
  expect(state()).toBe('disabled');
  const moved = vi.fn();
  button.displayObject.on('handleXYChanged', moved);
  button.setXY(5, 5);
  button.setXY(5, 5);
  expect(moved).toHaveBeenCalledTimes(1);
});

it('drags an object within its bounds, also after code has moved it', () => {
  const main = buildMain(
    createComponentItem('main', [createBox('a', { position: [100, 100] })], { size: [640, 1136] }),
  );
  const stage = addToStage(main);
  const [a] = main.children;
  stage.pointer.press(300, 300);
  a.startDrag({ x: 0, y: 0, width: 400, height: 400 });
  a.setXY(200, 200);
  stage.pointer.move(310, 320);
  expect([a.x, a.y]).toEqual([210, 220]);
  stage.pointer.move(600, 320);
  expect([a.x, a.y]).toEqual([390, 220]);
  stage.pointer.release(600, 320);
  stage.pointer.move(300, 300);
  expect([a.x, a.isDragged]).toEqual([390, false]);
});

it('fills placeholders of texts, and parses markup only in htmlText', () => {
  const main = buildMain(
    createComponentItem('main', [
      { type: 'text', name: 't', text: '{count=0} 个', template: true, position: [0, 0] },
    ]),
  );
  const text = main.children[0] as UIText;
  expect(text.node.text).toBe('0 个');
  text.setVar('count', 12).flushVars();
  expect(text.node.text).toBe('12 个');
  text.text = '[b]宽[/b]';
  const literal = text.width;
  text.htmlText = '[b]宽[/b]';
  expect(text.width).toBeLessThan(literal / 2);
  text.text = '[b]宽[/b]';
  expect(text.width).toBe(literal);
});

it('shows the value of progress bars, immediately or animated', () => {
  const main = buildMain(
    createComponentItem('bar', [createBox('bar', { size: [100, 10] }), { type: 'text', name: 'title' }], {
      controlType: 'progress',
      progress: { title: 'valueAndMax' },
    }),
    createComponentItem('main', [
      { type: 'component', name: 'b', src: itemUrl('bar'), size: [200, 50], value: 20, max: 80 },
    ]),
  );
  const bar = main.children[0] as UIProgressBar;
  const state = () => [bar.getChild('bar')!.width, bar.getChild('title')!.text];
  expect(state()).toEqual([50, '20/80']);
  advanceTime(16);
  bar.tweenValue(40, 160);
  advanceTime(80);
  expect(state()).toEqual([75, '30/80']);
  advanceTime(200);
  expect(state()).toEqual([100, '40/80']);
  bar.value = 500;
  expect(state()).toEqual([200, '500/80']);
});

describe('transitions', () => {
  const createAnimated = (autoPlay?: { repeat: number }) =>
    buildMain(
      createComponentItem('main', [createBox('a')], {
        transitions: [
          {
            name: 't',
            autoPlay,
            steps: [
              { startMs: 0, target: 'a', prop: 'xy', from: [0, 0], to: [100, 0], ms: 160, ease: 'linear' },
              { startMs: 160, target: 'a', prop: 'alpha', to: 0, ms: 160, ease: 'linear' },
            ],
          },
        ],
      }),
    );

  it('play repeatedly, call the callback once, and can be reset', () => {
    const main = createAnimated();
    const [a] = main.children;
    const [transition] = main.transitions;
    const onEnd = vi.fn();
    advanceTime(16);
    transition.play(onEnd, 2);
    advanceTime(352);
    expect(onEnd).not.toHaveBeenCalled();
    expect([a.x, a.alpha]).toEqual([expect.closeTo(20, -1), 0]);
    advanceTime(320);
    expect(onEnd).toHaveBeenCalledTimes(1);
    expect([a.x, a.alpha]).toEqual([100, 0]);
    transition.reset();
    transition.play();
    transition.stop();
    expect([a.x, a.alpha]).toEqual([100, 0]);
    transition.reset();
    expect([a.x, a.alpha]).toEqual([0, 1]);
    main.dispose();
    transition.play(onEnd);
    advanceTime(352);
    expect(onEnd).toHaveBeenCalledTimes(1);
  });

  it('start automatically on the stage, and pause when they leave it', () => {
    const main = createAnimated({ repeat: -1 });
    const [a] = main.children;
    advanceTime(64);
    expect(a.x).toBe(0);
    const stage = addToStage(main);
    advanceTime(64);
    const pausedAt = a.x;
    expect(pausedAt).toBeGreaterThan(20);
    stage.removeChild(main.node);
    advanceTime(64);
    expect(a.x).toBe(pausedAt);
    stage.addChild(main.node);
    advanceTime(32);
    expect(a.x).toBeGreaterThan(pausedAt);
  });
});
