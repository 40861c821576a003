// Compares how widgets react to the pointer, to time and to code with a reviewed file: testing/interactions.txt.
// After an intended change: npx vitest run src/engine/ui/interaction.test.ts -u, and review the difference.

import path from 'node:path';
import { ImageSource, Texture } from 'pixi.js';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { AppEvent } from '../../base/events';
import { createSeededRandom } from '../../base/randomUtil';
import { setErrorSink } from '../../base/report';
import type { Node } from '../display/node';
import type { Stage } from '../display/stage';
import type { TextNode } from '../display/textNode';
import { setTextureLoader } from '../display/textures';
import type { QuadView } from '../render/quadView';
import { Ease } from './animate';
import type { ChildData, ComponentItem, ItemData, TransitionStep } from './format';
import { addToStage, advanceTime, buildMain, createBox, createComponentItem, itemUrl } from './testing/uiKit';
import { UIButton } from './uiButton';
import { UIClip } from './uiClip';
import { UIComponent } from './uiComponent';
import { UIConfig } from './uiConfig';
import { UIImage } from './uiImage';
import { UIInput } from './uiInput';
import { UIList } from './uiList';
import type { UIObject } from './uiObject';
import { UIProgressBar } from './uiProgressBar';

/** Value of `performance.now()`, which only `wait` advances. */
let time = 1000;
beforeAll(() => {
  vi.spyOn(performance, 'now').mockImplementation(() => time);
  const random = createSeededRandom(1);
  vi.spyOn(Math, 'random').mockImplementation(() => random.nextFloat());
  const atlas = new Texture({ source: new ImageSource({ width: 200, height: 200 }) });
  setTextureLoader((_file, done) => done(atlas));
});
afterAll(() => void vi.restoreAllMocks());

const EVENTS = [
  ...'clickItem pressItem releaseItem stateChanged pressEnded dragMove dragEnd'.split(' '),
  ...'scrollEnd pullDownRelease pullUpRelease change submit focus blur link'.split(' '),
];
const round = (value: number): number => Math.round(value * 100) / 100 + 0;

/** Lists the names of the children, from bottom to top. */
function drawOrderOf({ view, children }: Node): string {
  // The renderer does this before it draws.
  view.sortChildren();
  const drawn = [...children].sort((a, b) => view.children.indexOf(a.view) - view.children.indexOf(b.view));
  return drawn.map(({ owner }) => (owner as UIObject).name).join();
}

/** Yields the properties of an object that players can see, except its defaults. */
function* describeObject(object: UIObject): Generator<[name: string, value: unknown]> {
  const { node } = object;
  yield ['x', round(object.x)];
  yield ['y', round(object.y)];
  yield ['width', round(object.width)];
  yield ['height', round(object.height)];
  yield ['scale', [node.scaleX, node.scaleY].map(round).join()];
  yield ['pivot', [node.anchorOffsetX, node.anchorOffsetY].map(round).join()];
  // Depends on the pivot, unless it is also the anchor.
  yield ['offset', [node.x - object.x, node.y - object.y].map(round).join()];
  yield ['rotation', round(object.rotation)];
  yield ['alpha', round(object.alpha)];
  yield ['visible', object.isEffectivelyVisible && node.visible];
  yield ['grey', node.grayed];
  yield ['touchable', node.touchEnabled || node.touchChildren];
  yield ['open', node.touchThrough];
  yield ['text', object.text];
  yield ['icon', object.icon];
  yield ['color', object.color];
  // Strength and colour of the overlay, as 0xAABBGGRR.
  if (object instanceof UIImage)
    yield ['overlay', (object.node.view as QuadView).meshes[0]?.mixedColor.toString(16)];
  if (object instanceof UIClip) yield ['frame', `${object.frame}${object.playing ? '' : ' stopped'}`];
  if (object instanceof UIProgressBar) yield ['value', round(object.value)];
  if (!(object instanceof UIComponent)) return;
  for (const controller of object.controllers) yield [controller.name, controller.selectedState];
  const { container, scrollPane } = object;
  if (!(object instanceof UIList)) yield ['drawn', drawOrderOf(container)];
  const clipRect = container.scrollRect ?? (scrollPane && container.parent!.scrollRect);
  if (clipRect) yield ['clipped to', [clipRect.width, clipRect.height].join()];
  if (scrollPane) {
    yield ['scrolled', [scrollPane.posX, scrollPane.posY].map(round).join()];
    yield ['scrollable', [scrollPane.maxX, scrollPane.maxY].map(round).join()];
  } else yield ['content', [container.x, container.y, container.scaleX].map(round).join()];
  if (object instanceof UIList) yield ['selected', object.selection.allIndexes.join()];
}
function* describeTree(object: UIObject, name = object.name): Generator<[name: string, value: unknown]> {
  for (const [property, value] of describeObject(object)) yield [`${name}.${property}`, value];
  const children = object instanceof UIComponent ? object.children : [];
  for (const [i, child] of children.entries()) {
    const row = object instanceof UIList ? object.childIndexToItemIndex(i) : child.name;
    yield* describeTree(child, name ? `${name}/${row}` : `${row}`);
  }
}

/** Returns what listeners read when the object fires an event. */
function describeValue(object: UIObject): unknown {
  if (object instanceof UIInput) return `"${object.text}"`;
  if (object instanceof UIProgressBar) return round(object.value);
  if (object instanceof UIButton) return object.selected;
  if (!(object instanceof UIComponent) || !object.scrollPane) return undefined;
  const position = [object.scrollPane.posX, object.scrollPane.posY].map(round).join();
  return object instanceof UIList
    ? `${position} with ${object.selection.allIndexes.join() || 'none'}`
    : position;
}

/** Runs the steps of a scenario, and logs what each of them changes. */
class Recorder {
  readonly log: string[] = [];
  readonly stage: Stage;
  private _known = new Map<string, unknown>();
  private readonly _events: string[] = [];
  private _pointer: [x: number, y: number] = [0, 0];

  constructor(readonly ui: UIComponent) {
    this.stage = addToStage(ui);
    this.listen(ui);
    UIConfig.playSound = (sound) => void this._events.push(`sound ${sound}`);
    this._known = new Map(describeTree(ui));
  }
  private listen(object: UIObject): void {
    for (const type of EVENTS)
      object.node.addEventListener(type, ({ data }: AppEvent<{ index?: number } | null>) => {
        const value = describeValue(object);
        const values = [data?.index ?? data ?? '', value === undefined ? '' : `at ${value}`].filter(String);
        this._events.push([object.name, type, ...values].join(' '));
      });
    if (!(object instanceof UIComponent)) return;
    for (const controller of object.controllers)
      controller.on('stateChanged', () =>
        this._events.push(`${object.name}.${controller.name} changed to ${controller.selectedState}`),
      );
    if (!(object instanceof UIList)) for (const child of object.children) this.listen(child);
  }
  child<T extends UIObject>(name: string): T {
    return this.ui.getChild(name) as T;
  }

  /** Logs the state, except common values. */
  show(): this {
    const isDefault = (value: unknown): boolean =>
      ['', '0', '1', '0,0', '1,1', '0,0,1', '#ffffff', 'null', 'false'].includes(`${value}`);
    const texts = new Map<string, string[]>();
    for (const [name, value] of this._known) {
      const [, path, property] = /^(.*)\.(.*)$/.exec(name)!;
      if (/^(visible|touchable)$/.test(property) ? value : isDefault(value)) continue;
      texts.set(path, [...(texts.get(path) ?? []), `${property} ${value}`]);
    }
    this.log.push(...[...texts].map(([path, values]) => `  ${path || 'main'}: ${values.join('  ')}`));
    return this;
  }
  /** Logs events and changes since the last call: "release:  (list clickItem 2)  list.selected →2". */
  private record(title: string): this {
    const state = new Map(describeTree(this.ui));
    const changes = [...state].flatMap(([name, value]) => {
      const before = this._known.get(name);
      return before === undefined || before === value ? [] : `${name} ${before}→${value}`;
    });
    const added = [...state.keys()].filter((name) => name.endsWith('.x') && !this._known.has(name));
    const removed = [...this._known.keys()].filter((name) => name.endsWith('.x') && !state.has(name));
    for (const name of added.map((each) => each.slice(0, -2)))
      changes.push(`+${name} ${state.get(`${name}.text`) ?? ''}`.trimEnd());
    for (const name of removed) changes.push(`-${name.slice(0, -2)}`);
    this.log.push(
      [`${title}:`, ...this._events.splice(0).map((event) => `(${event})`), ...changes].join('  '),
    );
    this._known = state;
    return this;
  }
  do(title: string, action: () => void): this {
    action();
    return this.record(title);
  }
  press(x: number, y: number): this {
    this._pointer = [x, y];
    return this.do(`press ${x},${y}`, () => this.stage.pointer.press(x, y));
  }
  /** Moves the pointer within `ms`, in steps of 16 ms. */
  move(x: number, y: number, ms = 16): this {
    const [fromX, fromY] = this._pointer;
    for (let elapsed = 16; elapsed <= ms; elapsed += 16) {
      this.pass(16);
      const progress = Math.min(1, elapsed / ms);
      this.stage.pointer.move(fromX + (x - fromX) * progress, fromY + (y - fromY) * progress);
    }
    this._pointer = [x, y];
    return this.record(`move to ${x},${y}`);
  }
  release(): this {
    return this.do('release', () => this.stage.pointer.release(...this._pointer));
  }
  wheel(deltaY: number): this {
    return this.do(`wheel ${deltaY}`, () => this.stage.pointer.wheel(...this._pointer, 0, deltaY));
  }
  wait(...durations: number[]): this {
    for (const ms of durations) {
      this.pass(ms);
      this.record(`${ms} ms`);
    }
    return this;
  }
  private pass(ms: number): void {
    time += ms;
    advanceTime(ms);
  }
}

/** Replaces the HTML element of a focused text field. */
class FakeInput {
  value = '';
  readonly style: Record<string, string> = {};
  private readonly _listeners: Record<string, (event: object) => void> = {};
  addEventListener(type: string, listener: (event: object) => void): void {
    this._listeners[type] = listener;
  }
  type = 'none';
  inputMode = '';
  focus(): void {}
  remove(): void {}
  send(type: string, event: object = {}): void {
    this._listeners[type]({ stopPropagation() {}, ...event });
  }
  enter(text: string): void {
    this.value = text;
    this.send('input');
  }
  describe(): string {
    const { left, top, width, height, lineHeight, padding } = this.style;
    return `${this.type} ${this.inputMode} "${this.value}" at ${left} ${top}, ${width} x ${height}, line ${lineHeight}, padding ${padding}`;
  }
}

const image = (id: string): ItemData => ({
  type: 'image',
  id,
  name: id,
  atlas: 0,
  rect: [0, 0, 30, 20],
  size: [30, 20],
});
const clip: ItemData = {
  type: 'clip',
  id: 'clip',
  name: 'clip',
  size: [30, 20],
  frameRate: 10,
  frames: [0, 30, 60, 90].map((x) => ({ atlas: 0, rect: [x, 0, 30, 20], size: [30, 20] })),
};
const createButton = (id: string, more: Partial<ComponentItem> = {}): ComponentItem =>
  createComponentItem(
    id,
    [
      { type: 'text', name: 'title', text: id },
      { type: 'dynamicImage', name: 'icon', size: [30, 20] },
    ],
    {
      controlType: 'button',
      controllers: [{ name: 'button', states: ['up', 'down', 'over', 'selectedOver', 'disabled'] }],
      ...more,
    },
  );
const states = { name: 'state', states: ['a', 'b', 'c'] };
const ITEMS = [
  image('sun'),
  image('moon'),
  clip,
  createButton('plain', { button: { sound: 'click.mp3' } }),
  createButton('dark', {
    button: { pressEffect: 'dark' },
    children: [{ type: 'image', name: 'back', src: itemUrl('sun') }],
  }),
  createButton('check', { button: { mode: 'check' } }),
  createButton('cell', { size: [100, 40], button: { mode: 'radio' } }),
  createComponentItem(
    'progress',
    [
      createBox('bar', { position: [5, 0], size: [90, 10] }),
      createBox('bar_v', { position: [0, 5], size: [10, 40] }),
      { type: 'text', name: 'title', text: '' },
      createBox('ani'),
    ],
    { controlType: 'progress', progress: { reverse: true, title: 'valueAndMax' } },
  ),
  createComponentItem('pivoted', [], { pivot: [0.5, 1], anchor: true, overflow: 'hidden' }),
  createComponentItem('head', [{ type: 'text', name: 'title', text: 'head' }]),
  createComponentItem(
    'card',
    [
      { type: 'text', name: 'title', text: 'card' },
      { type: 'dynamicImage', name: 'icon', size: [30, 20], position: [0, 30] },
      { type: 'component', name: 'head', src: itemUrl('head') },
    ],
    { controllers: [{ name: 'look', states: ['small', 'large'] }], blocksTouches: false },
  ),
  createComponentItem(
    'slider',
    [createBox('bar', { position: [5, 0], size: [90, 10] }), createBox('thumb')],
    {
      controlType: 'slider',
    },
  ),
];
const start = (children: ChildData[], more: Partial<ComponentItem> = {}): Recorder =>
  new Recorder(buildMain(createComponentItem('main', children, { size: [400, 400], ...more }), ...ITEMS));
const component = (name: string, src: string, more: object = {}): ChildData => ({
  type: 'component',
  name,
  src: itemUrl(src),
  ...more,
});
const list = (more: object = {}): ChildData =>
  ({
    type: 'list',
    name: 'list',
    layout: 'column',
    cellUrl: itemUrl('cell'),
    size: [100, 100],
    overflow: 'scroll',
    cells: Array.from({ length: 8 }, (_, i) => ({ title: `row ${i}` })),
    ...more,
  }) as ChildData;
const step = (
  prop: TransitionStep['prop'],
  to: unknown,
  more: Partial<TransitionStep> = {},
): TransitionStep => ({
  startMs: 0,
  target: 'a',
  prop,
  to,
  ms: 160,
  ...more,
});

const SCENARIOS: Record<string, () => Recorder> = {
  buttons: () =>
    start(
      [
        component('plain', 'plain', { stateLink: { controller: 'state', state: 2 } }),
        component('dark', 'dark', { position: [0, 100] }),
        component('check', 'check', {
          position: [0, 200],
          selectedTitle: 'on',
          icon: itemUrl('sun'),
          selectedIcon: itemUrl('moon'),
          stateLink: { controller: 'state', state: 1 },
        }),
        component('linked', 'check', { position: [0, 300], stateLink: { controller: 'state', state: 0 } }),
        component('checked', 'check', { position: [100, 300], checked: true }),
        component('disabled', 'plain', { position: [200, 300], grayed: true }),
      ],
      { controllers: [states] },
    )
      .show()
      .press(20, 20)
      .wait(32, 48)
      .release()
      .wait(48, 96)
      .press(20, 120)
      .move(200, 300)
      .release()
      .press(20, 220)
      .release()
      .press(20, 220)
      .release()
      .press(20, 120),

  'a list that is dragged and thrown': () => {
    const recorder = start([list()]);
    return recorder
      .press(20, 50)
      .move(20, 45)
      .release()
      .press(20, 80)
      .move(20, 30, 80)
      .release()
      .wait(80, 160, 800)
      .press(20, 20)
      .move(20, 95, 320)
      .wait(160)
      .release()
      .wait(1000)
      .press(20, 10)
      .move(20, 390, 320)
      .release()
      .wait(80, 800)
      .move(20, 50)
      .wheel(60)
      .wait(80, 160)
      .do('scroll to row 7', () => recorder.child<UIList>('list').scrollToView(7, true))
      .wait(112, 160)
      .do('hide row 6', () => {
        recorder.child<UIList>('list').getCell(6)!.visible = false;
      })
      .press(20, 20)
      .move(20, 70, 64)
      .release()
      .wait(48)
      .press(20, 50)
      .release();
  },

  'a virtual list': () => {
    const recorder = start([list({ selection: 'multiple', gap: [0, 10], cells: [] })]);
    const rows = recorder.child<UIList>('list');
    return (
      recorder
        .do('fill', () => {
          rows.itemRenderer = (index, cell) => {
            cell.text = `row ${index}`;
            cell.height = index % 2 === 0 ? 40 : 60;
          };
          rows.setVirtual();
          rows.numItems = 30;
        })
        .press(20, 60)
        .release()
        .do('scroll by 70', () => rows.scrollPane!.setPos(0, 70))
        .do('scroll to row 20', () => rows.scrollToView(20, /* animated */ false, /* alignToStart */ true))
        // The rows above were assumed to be 40 px high.
        .press(20, 10)
        .move(20, 60, 64)
        .release()
        .wait(160, 800)
        .do('scroll up by an animation', () => rows.scrollToView(8, /* animated */ true))
        .wait(112, 160)
        .do('remove rows', () => {
          rows.numItems = 2;
        })
    );
  },

  'a list that stops at pages': () =>
    start([list({ layout: 'page' })])
      .press(80, 20)
      .move(50, 20, 160)
      .release()
      .wait(160, 800)
      .press(80, 20)
      .move(10, 20, 160)
      .wait(160)
      .release()
      .wait(160, 800)
      .press(20, 20)
      .move(70, 20, 160)
      .release()
      .wait(800),

  'a list that stops at whole rows': () =>
    start([list({ scroll: { direction: 'vertical', snap: 'item' } })])
      .press(20, 80)
      .move(20, 55, 160)
      .release()
      .wait(160, 800),

  'a component that stops at its children': () =>
    start(
      [0, 150, 270, 900].map((y) => createBox(`box ${y}`, { position: [0, y] })),
      { overflow: 'scroll', scroll: { direction: 'vertical', snap: 'item' } },
    )
      .press(200, 300)
      .move(200, 190, 320)
      .wait(160)
      .release()
      .wait(800),

  'content that shrinks under a resting finger': () => {
    const recorder = start([createBox('box'), createBox('end', { position: [0, 900] })], {
      overflow: 'scroll',
      scroll: { direction: 'vertical' },
    });
    return recorder
      .do('scroll to the end', () => recorder.ui.scrollPane!.scrollToBottom())
      .press(200, 300)
      .do('hide the end', () => {
        recorder.child('end').visible = false;
      })
      .release()
      .wait(800);
  },

  'content that shrinks under a moving finger until it fits': () => {
    const recorder = start([createBox('box'), createBox('end', { position: [0, 900] })], {
      overflow: 'scroll',
      scroll: { direction: 'vertical' },
    });
    return recorder
      .press(200, 300)
      .move(200, 200, 64)
      .do('hide the end', () => {
        recorder.child('end').visible = false;
      })
      .move(200, 150, 64)
      .release()
      .wait(800);
  },

  'an inner list that is dragged while the outer component bounces back': () =>
    start([list({ layout: 'row', size: [200, 40] }), createBox('end', { position: [0, 900] })], {
      overflow: 'scroll',
      scroll: { direction: 'vertical' },
    })
      .press(300, 100)
      .move(300, 300, 160)
      .release()
      .wait(32)
      .press(150, 110)
      .move(90, 110, 64)
      .release()
      .wait(800),

  'a slider in a scrolling component': () =>
    start(
      [component('slider', 'slider', { value: 3, min: 1, max: 9 }), createBox('end', { position: [0, 900] })],
      { overflow: 'scroll', scroll: { direction: 'vertical' } },
    )
      .press(25, 5)
      .move(75, 60, 64)
      .move(300, 5)
      .release()
      .move(0, 0),

  'a progress bar': () => {
    const recorder = start([component('progress', 'progress', { value: 20, min: 10, max: 60 })]);
    const progress = recorder.child<UIProgressBar>('progress');
    return recorder
      .do('animate to 50', () => progress.tweenValue(50, 160))
      .wait(80, 96)
      .do('resize', () => progress.setSize(200, 100))
      .do('change the range', () => {
        progress.min = 0;
        progress.max = 100;
      })
      .do('animate to 80', () => progress.tweenValue(80, 160))
      .wait(80)
      .do('set it to 5', () => {
        progress.value = 5;
      })
      .wait(80);
  },

  'a text with a link': () =>
    start([
      {
        type: 'richtext',
        name: 'text',
        text: 'to [url=shop]the shop[/url]',
        size: [200, 20],
        fontSize: 20,
        bbCode: true,
      },
    ])
      .press(5, 10)
      .release()
      .press(80, 10)
      .release(),

  'a text field': () => {
    const element = new FakeInput();
    vi.stubGlobal('HTMLInputElement', FakeInput);
    vi.stubGlobal('document', { createElement: () => element });
    const recorder = start([
      {
        type: 'input',
        name: 'input',
        position: [50, 100],
        size: [200, 40],
        fontSize: 20,
        input: { placeholder: 'amount', kind: 'number', maxLength: 4 },
      },
    ]);
    Object.assign(recorder.stage, { overlay: { appendChild: () => {} }, cssScale: 0.5 });
    const label = recorder.child('input').node.children[0] as TextNode;
    const logField = (): void => {
      recorder.log.push(
        `(shows ${label.visible ? `${label.text} in ${label.format.color}` : element.describe()})`,
      );
    };
    return recorder
      .do('show', logField)
      .press(60, 110)
      .release()
      .do('show', logField)
      .do('type letters and digits', () => element.enter('a1２345'))
      .do('press Enter', () => element.send('keydown', { key: 'Enter' }))
      .do('show', logField)
      .press(60, 110)
      .release()
      .do('show', logField)
      .do('leave the page', () => vi.unstubAllGlobals());
  },

  'texts and icons of components': () => {
    const stateValues = (prop: string, value: string): object => ({
      controller: 'state',
      prop,
      values: { 1: value },
      fallback: prop === 'text' ? 'first' : '',
    });
    const recorder = start(
      [
        component('card', 'card', {
          states: { look: 1 },
          texts: { 'head.title': 'inner' },
          title: 'outer',
          icon: itemUrl('sun'),
          stateBindings: [stateValues('text', 'second'), stateValues('icon', itemUrl('moon'))],
        }),
        component('button', 'plain', {
          stateBindings: [stateValues('text', 'second'), stateValues('icon', itemUrl('moon'))],
        }),
      ],
      { controllers: [states] },
    );
    const [controller] = recorder.ui.controllers;
    const children = [recorder.child('card'), recorder.child('button')];
    const select = (state: number): void => {
      controller.selectedIndex = state;
    };
    return recorder
      .show()
      .do('b', () => select(1))
      .do('code changes b', () => {
        for (const child of children) Object.assign(child, { text: 'code', icon: itemUrl('sun') });
      })
      .do('a', () => select(0))
      .do('b', () => select(1))
      .do('disable', () => {
        for (const child of children) child.enabled = false;
      })
      .do('enable', () => {
        for (const child of children) child.enabled = true;
      });
  },

  'initial states': () => {
    const recorder = start([
      createBox('scaled', { scale: [2, 3], rotation: 10, alpha: 0.5, visible: false, touchable: false }),
      component('pivoted', 'pivoted', { position: [50, 50], grayed: true }),
      component('progress', 'progress', { value: 20, min: 10, max: 60 }),
      component('slider', 'slider', { value: 20 }),
      { type: 'clip', name: 'clip', src: itemUrl('clip'), frame: 2, playing: false },
      { type: 'image', name: 'image', src: itemUrl('sun'), color: '#ff0000' },
      {
        type: 'dynamicImage',
        name: 'loader',
        url: itemUrl('sun'),
        size: [5, 5],
        autoSize: true,
        color: '#ff0000',
      },
      { type: 'input', name: 'input', text: '12', size: [50, 20] },
      list({
        overflow: 'hidden',
        layout: 'flowColumn',
        gap: [3, 4],
        margin: [1, 2, 3, 4],
        cells: [
          { name: 'first', title: 'one', icon: itemUrl('sun'), selectedIcon: itemUrl('moon') },
          { title: 'two', states: { button: 2 } },
          { cellUrl: itemUrl('check') },
        ],
      }),
      createBox('upper', { group: 'column' }),
      createBox('hidden', { group: 'column', visible: false }),
      createBox('lower', { group: 'column' }),
      { type: 'group', name: 'column', layout: 'column', position: [200, 200], gap: 5, skipHidden: false },
      createBox('left', { group: 'free', position: [300, 10] }),
      createBox('right', { group: 'free', position: [330, 20] }),
      { type: 'group', name: 'free' },
    ]);
    const rows = recorder.child<UIList>('list');
    return recorder
      .show()
      .do('select row 0', () => {
        rows.selectedIndex = 0;
      })
      .do('select row 1', () => {
        rows.selectedIndex = 1;
      })
      .do('click row 2 by code', () => rows.getCell(2)!.fireClick())
      .do('clear the selection', () => rows.selection.clear())
      .do('resize the list', () => rows.setSize(150, 60))
      .do('remove a row', () => rows.removeChildAt(1))
      .do('move a member', () => recorder.child('left').setXY(290, 0))
      .do('move its group', () => {
        recorder.child('free').x = 100;
      });
  },

  'children that code adds, moves and removes': () => {
    const recorder = start(
      [createBox('a'), createBox('b', { position: [0, 390] }), component('card', 'card')],
      { overflow: 'scroll', scroll: { direction: 'both', padding: [1, 2, 3, 4] } },
    );
    const { ui } = recorder;
    const [a, b, card] = ['a', 'b', 'card'].map((name) => recorder.child<UIComponent>(name));
    const added = new UIComponent();
    added.name = 'added';
    added.setSize(600, 500);
    return recorder
      .do('add below b', () => ui.addChildAt(added, 1))
      .do('scroll to the end', () => ui.scrollPane!.setPos(1000, 1000))
      .do('resize', () => added.setSize(450, 450))
      .do('move it to the top', () => ui.setChildIndex(added, 9))
      .do('draw a above it', () => {
        a.sortingOrder = 1;
      })
      .do('draw b above a', () => {
        b.sortingOrder = 2;
      })
      .do('hide it', () => {
        added.visible = false;
      })
      .do('move it into the card', () => {
        added.visible = true;
        card.addChild(added);
      })
      .do('remove all others', () => {
        ui.removeChildren(0, 1, /* dispose */ true);
        recorder.log.push(`(disposed: ${a.isDisposed}, ${b.isDisposed})`);
      })
      .do('resize the component', () => ui.setSize(300, 30))
      .do('scroll by an animation', () => ui.scrollPane!.scrollToBottom(/* animated */ true))
      .wait(80, 208)
      .do('remove the card', () => ui.removeChild(card))
      .do('add it again', () => ui.addChild(card));
  },

  'objects that follow others': () => {
    const follow = (name: string, kinds: string[], more: object = {}): ChildData =>
      createBox(name, { position: [100, 100], size: [40, 20], constraints: [{ kinds }], ...more } as object);
    const recorder = start([
      follow('end', ['right-right', 'bottom-bottom']),
      follow('centre', ['center-center', 'middle-middle'], { pivot: [0.5, 0.5], anchor: true }),
      follow('length', ['width', 'height'], { pivot: [1, 1], anchor: true }),
      follow('next', ['left-right'], {
        size: [40, 90],
        constraints: [{ to: 'length', kinds: ['left-right', 'topEdge-bottom'] }],
      }),
      { type: 'text', name: 'text', text: '1', position: [50, 0], constraints: [{ kinds: ['right-right'] }] },
      follow('first', [], { group: 'row' }),
      follow('second', [], { group: 'row' }),
      { type: 'group', name: 'row', position: [10, 200], layout: 'row', gap: 5 },
    ] as ChildData[]);
    return recorder
      .show()
      .do('resize the parent', () => recorder.ui.setSize(440, 420))
      .do('resize the objects', () => {
        for (const name of ['end', 'centre', 'length', 'first']) recorder.child(name).setSize(60, 50);
      })
      .do('change the text', () => {
        recorder.child('text').text = '12345';
      })
      .do('turn and scale', () =>
        Object.assign(recorder.child('centre'), { rotation: 90, scaleX: 2, scaleY: 3 }),
      )
      .do('hide a member', () => {
        recorder.child('first').visible = false;
      })
      .do('move the group', () => recorder.child('row').setXY(20, 300))
      .do('hide the group', () => Object.assign(recorder.child('row'), { visible: false, alpha: 0.5 }));
  },

  'a dragged object': () => {
    const recorder = start([
      createBox('a', { position: [50, 50], size: [20, 20], pivot: [0.5, 0.5], anchor: true }),
    ]);
    return recorder
      .press(50, 50)
      .do('start', () => recorder.child('a').startDrag({ x: 0, y: 0, width: 100, height: 100 }))
      .move(70, 60)
      .move(300, 0)
      .release()
      .move(50, 50);
  },

  transitions: () => {
    const recorder = start(
      [
        createBox('a'),
        { type: 'clip', name: 'clip', src: itemUrl('clip') },
        { type: 'text', name: 'text', text: 'old', color: '#000000' },
        { type: 'dynamicImage', name: 'loader', size: [30, 20] },
        createBox('anchored', { pivot: [0, 0], anchor: true }),
      ],
      {
        transitions: [
          {
            name: 'all',
            steps: [
              step('xy', [100, 50], { from: [0, 10], ease: 'backOut' }),
              step('size', [20, 40], { startMs: 80 }),
              step('scale', [2, 3], { ease: 'linear' }),
              step('rotation', 90, { ms: 80, repeat: 4, yoyo: true }),
              step('alpha', 0.2, { ease: 'sineIn' }),
              step('pivot', [1, 1], { ms: 0, startMs: 100 }),
              step('pivot', [1, 0.5], { target: 'anchored', ms: 0 }),
              step('visible', false, { ms: 0, startMs: 320 }),
              step('shake', 4, { target: 'text' }),
              step('color', '#ff8040', { target: 'text', ease: 'linear' }),
              step('text', 'new', { target: 'text', ms: 0, startMs: 50 }),
              step('icon', itemUrl('sun'), { target: 'loader', ms: 0 }),
              step('clip', { frame: 2, playing: false }, { target: 'clip', ms: 0 }),
              step('sound', 'ding.mp3', { ms: 0, startMs: 200 }),
              { startMs: 0, prop: 'transition', to: 'other' },
            ],
          },
          { name: 'other', steps: [step('xy', [7, 7], { target: 'loader', ms: 320, ease: 'bounceOut' })] },
        ],
      },
    );
    const transition = recorder.ui.getTransition('all')!;
    return recorder
      .do('play', () => transition.play(() => recorder.log.push('(ended)'), 1, 32))
      .wait(32, 64, 64, 64, 128)
      .do('reset', () => transition.reset())
      .do('play again and stop', () => {
        transition.play();
        transition.stop();
      })
      .do('play again', () => transition.play())
      .do('play and leave the stage', () => {
        transition.play(() => recorder.log.push('(ended off the stage)'));
        recorder.stage.removeChild(recorder.ui.node);
      })
      .wait(400);
  },

  'states of a controller': () => {
    const binding = (prop: string, value: unknown, fallback: unknown, more: object = {}): object => ({
      controller: 'state',
      prop,
      values: { 1: value },
      fallback,
      ...more,
    });
    const tween = { ms: 160, delay: 32, ease: 'linear' };
    const recorder = start(
      [
        createBox('a', {
          stateBindings: [
            binding('xy', [50, 60], [1, 2], { tween }),
            binding('size', [30, 20], [10, 10]),
            binding(
              'appearance',
              { alpha: 0.5, rotation: 45, grayed: true },
              { alpha: 1, rotation: 0, grayed: false },
            ),
            { controller: 'state', prop: 'touchable', states: [0] },
          ],
        } as Partial<ChildData>),
        {
          type: 'text',
          name: 'text',
          stateBindings: [binding('text', 'b', 'other'), binding('color', '#ff0000', '#000000', { tween })],
        } as ChildData,
        {
          type: 'clip',
          name: 'clip',
          src: itemUrl('clip'),
          stateBindings: [binding('clip', { frame: 3, playing: false }, { frame: 0, playing: true })],
        } as ChildData,
        createBox('b', { stateBindings: [{ controller: 'state', prop: 'visible', states: [1, 2] }] }),
      ],
      { controllers: [states] },
    );
    const [controller] = recorder.ui.controllers;
    const select = (state: string): (() => void) => {
      return () => {
        controller.selectedState = state;
      };
    };
    return recorder
      .do('b', select('b'))
      .wait(48, 64, 96)
      .do('code changes b', () => {
        recorder.child('a').setXY(70, 80);
        recorder.child('text').text = 'code';
        Object.assign(recorder.child('a'), { touchable: true, rotation: 30, alpha: 0.7, grayed: false });
        recorder.child('text').color = '#00ff00';
        recorder.child<UIClip>('clip').play();
      })
      .do('c', select('c'))
      .wait(208)
      .do('b', select('b'))
      .wait(208);
  },

  clips: () => {
    const recorder = start([{ type: 'clip', name: 'clip', src: itemUrl('clip') }]);
    return recorder
      .wait(112, 320)
      .do('play twice from 1', () =>
        recorder.child<UIClip>('clip').play(2, 1, () => recorder.log.push('(ended)')),
      )
      .wait(208, 112, 208, 208);
  },
};

const countFrameListeners = (): number => EnterFrameDispatcher.instance['_registrations'].size;
const countListeners = (stage: Stage): number =>
  [...(stage['_handlers']?.values() ?? [])].reduce((sum, { count }) => sum + count, 0);

const logEases = (): string =>
  [
    '# eases',
    ...Object.entries(Ease).map(([name, ease]) => `${name} ${[0.2, 0.6, 0.9].map(ease).map(round)}`),
  ].join('\n');

it('widgets react as expected to the pointer, to time and to code', async () => {
  const errors: unknown[] = [];
  setErrorSink((...error) => errors.push(error));
  const logs = Object.entries(SCENARIOS).map(([title, run]) => {
    const frameListenerCount = countFrameListeners();
    const { log, ui, stage } = run();
    ui.dispose();
    // Unfinished animations and drags end with the component.
    expect([title, countFrameListeners(), countListeners(stage)]).toEqual([title, frameListenerCount, 0]);
    return [`# ${title}`, ...log].join('\n');
  });
  setErrorSink(null);
  expect(errors).toEqual([]);
  logs.push(logEases());
  await expect(`${logs.join('\n\n')}\n`).toMatchFileSnapshot(
    path.join(import.meta.dirname, 'testing/interactions.txt'),
  );
});
