// Starts the stage in a page without a browser. testing/stage.txt lists how it reacts to the page: its size and
// position, what it renders, and the pointer events that it sends. After an intended change: npx vitest run
// src/engine/display/stage.test.ts -u, and review the difference.

import path from 'node:path';
import { updateRenderGroupTransforms } from 'pixi.js';
import { expect, it, vi } from 'vitest';
import { startStage } from '../start';
import { InputNode } from './inputNode';
import { Node } from './node';
import { PointerType } from './pointer';
import { Stage } from './stage';

type Listener = (event: object) => void;
const log: string[] = [];
const round = (value: number): number => Math.round(value * 100) / 100 + 0;

/** Parses a CSS length, such as "12.5px". */
const toNumber = (length = '0'): number => Number.parseFloat(length);

interface PageRect {
  left: number;
  top: number;
  width: number;
  height: number;
  bottom: number;
}
const createRect = (left: number, top: number, width: number, height: number): PageRect => ({
  left,
  top,
  width,
  height,
  bottom: top + height,
});

/** An HTML element whose position and size come from its style, in CSS pixels. */
class PageElement {
  className = '';
  value = '';
  width = 0;
  height = 0;
  clientWidth = 0;
  clientHeight = 0;
  parentElement: PageElement | null = null;
  isConnected = true;
  readonly style: Record<string, string> = {};
  readonly classList = {
    remove: (name: string) => {
      this.className = this.className.replace(name, '').trim();
    },
  };
  private readonly _children: PageElement[] = [];
  private readonly _listeners: Record<string, Listener> = {};

  append(...children: PageElement[]): void {
    for (const child of children) child.parentElement = this;
    this._children.push(...children);
  }
  appendChild(child: PageElement): void {
    this.append(child);
  }
  contains(element: PageElement | null): boolean {
    return element !== null && (element === this || this.contains(element.parentElement));
  }
  addEventListener(type: string, listener: Listener): void {
    this._listeners[type] = listener;
  }
  send(type: string, event: object = {}): void {
    const preventDefault = (): void => void log.push(`prevents ${type}`);
    this._listeners[type]({ button: 0, pointerId: 1, pointerType: 'touch', preventDefault, ...event });
  }
  setPointerCapture(id: number): void {
    log.push(`captures pointer ${id}`);
  }
  focus(): void {
    page.activeElement = this;
  }
  blur(): void {
    log.push('leaves the field');
    page.activeElement = null;
    this.send('blur');
  }
  remove(): void {}
  /** Called when the first shader of the process is created. */
  getContext(): null {
    return null;
  }
  /** The page centres the stage, which may move itself by its `translate` style. */
  getBoundingClientRect(): PageRect {
    if (this === holder) return createRect(0, 0, this.clientWidth, this.clientHeight);
    if (this === canvas.parentElement) {
      const width = toNumber(canvas.style.width);
      const height = toNumber(canvas.style.height);
      const [moveX, moveY] = (this.style.translate || '0 0').split(' ').map(toNumber);
      const left = (holder.clientWidth - width) / 2 + moveX;
      const top = Math.max(0, holder.clientHeight - height) / 2 + moveY;
      return createRect(left, top, width, height);
    }
    const stageRect = canvas.parentElement!.getBoundingClientRect();
    const { left, top, width, height } = this.style;
    return createRect(
      stageRect.left + toNumber(left),
      stageRect.top + toNumber(top),
      toNumber(width),
      toNumber(height),
    );
  }
}
const holder = new PageElement();
const canvas = new PageElement();
const page = Object.assign(new PageElement(), { activeElement: null as PageElement | null });

const renderer = {
  canvas,
  limits: {},
  gl: { getParameter: () => 4096 },
  context: { isLost: false },
  async init(options: object) {
    const { width, height, resolution, antialias } = options as Record<string, number>;
    log.push(
      `creates a canvas of ${width}x${height}, resolution ${round(resolution)}${antialias ? ', smooth' : ''}`,
    );
    this.resize(width, height, resolution);
  },
  resize(width: number, height: number, resolution: number) {
    canvas.width = Math.round(width * resolution);
    canvas.height = Math.round(height * resolution);
  },
  render(view: Node['view']) {
    log.push('renders');
    view.enableRenderGroup();
    updateRenderGroupTransforms(view.renderGroup, true);
    view.renderGroup.structureDidChange = false;
  },
};

it('the stage fits the page, renders only changes, and receives the pointer', async () => {
  const stage = new Stage();
  const lines: string[] = [];
  let resizePage = (): void => {};
  let refresh = (_now: number): void => {};
  let now = 1000;
  let lastLayout = '';
  const globals = {
    window: globalThis,
    devicePixelRatio: 3,
    navigator: { maxTouchPoints: 5 },
    document: Object.assign(page, { createElement: () => new PageElement() }),
    HTMLElement: PageElement,
    HTMLInputElement: PageElement,
    addEventListener: page.addEventListener.bind(page),
    requestAnimationFrame: (callback: typeof refresh) => {
      refresh = callback;
    },
    ResizeObserver: class {
      constructor(callback: () => void) {
        resizePage = callback;
      }
      observe(): void {}
    },
  };
  for (const [name, value] of Object.entries(globals)) vi.stubGlobal(name, value);
  Object.assign(stage, { renderer, onFrame: () => log.push('frame') });
  stage.on('resize', () => log.push('resized'));

  const step = async (title: string, action: () => void | Promise<void>): Promise<void> => {
    await action();
    const { className, style } = canvas.parentElement!;
    const css = [canvas.style.width, canvas.style.height].map((value) => round(Number.parseFloat(value)));
    const shift = style.translate.split(' ').map((value) => round(Number.parseFloat(value)));
    const size = `${stage.width}x${stage.height} on ${canvas.width}x${canvas.height}, shown as ${css.join('x')}`;
    const layout = `  ${className}: ${size}, moved by ${shift}`;
    lines.push(`${title}: ${log.splice(0).join(', ')}`.trim(), ...(layout === lastLayout ? [] : [layout]));
    lastLayout = layout;
  };
  const resize = (width: number, height: number) => () => {
    Object.assign(holder, { clientWidth: width, clientHeight: height });
    resizePage();
  };
  const runFrame = (): void => {
    now += 16.7;
    const callback = refresh;
    refresh = () => {};
    callback(now);
  };

  Object.assign(holder, { clientWidth: 390, clientHeight: 844 });
  await step('start', () => startStage(stage, holder as never));
  for (const { style } of [canvas.parentElement!, canvas, stage.overlay as never as PageElement])
    log.push(JSON.stringify(style));
  log.push(JSON.stringify(renderer.limits));
  await step('the first size', resizePage);
  const layer = stage.addChild(new Node());
  const box = layer.addChild(new Node());
  Object.assign(box, { name: 'box', width: 320, height: 320, touchEnabled: true });
  for (const type of Object.values(PointerType))
    box.on(type, ({ data }) =>
      log.push(`${type} at ${round(data.stageX)},${round(data.stageY)} ${data.deltaY || ''}`.trim()),
    );
  await step('the first content', runFrame);
  await step('no change', runFrame);
  await step('a moved node', () => {
    box.x = 10;
    runFrame();
  });
  await step('a grey node', () => {
    box.grayed = true;
    runFrame();
  });
  await step('the page was hidden', () => {
    page.send('visibilitychange');
    runFrame();
  });
  await step('the WebGL context is lost', () => {
    renderer.context.isLost = true;
    runFrame();
  });
  await step('the WebGL context is restored', () => {
    renderer.context.isLost = false;
    renderer.limits = {};
    canvas.send('webglcontextrestored');
    runFrame();
    log.push(JSON.stringify(renderer.limits));
  });

  const at = (x: number, y: number, more: object = {}): object => ({
    clientX: x,
    clientY: y,
    timeStamp: now,
    ...more,
  });
  await step('a tap', () => {
    canvas.send('pointerdown', at(39, 60, { isTrusted: true }));
    canvas.send('pointermove', at(40, 60));
    canvas.send('pointerup', at(40, 60));
  });
  await step('the right mouse button', () => {
    canvas.send('pointerdown', at(39, 60, { button: 2 }));
    canvas.send('contextmenu');
  });
  await step('the mouse leaves', () => {
    canvas.send('pointermove', at(39, 60, { pointerType: 'mouse' }));
    canvas.send('pointerleave', at(39, 60, { pointerType: 'mouse' }));
  });
  await step('the wheel', () => canvas.send('wheel', at(39, 60, { deltaX: 0, deltaY: 50 })));
  for (const [title, cancel] of [
    ['a cancelled touch', () => canvas.send('pointercancel')],
    ['the window loses the focus', () => page.send('blur')],
  ] as const)
    await step(title, () => {
      canvas.send('pointerdown', at(39, 60));
      cancel();
    });

  const field = layer.addChild(new InputNode({ fontSize: 20 }));
  field.setSize(300, 40);
  field.y = 900;
  await step('a text field opens the keyboard', () => {
    field.focus();
    resize(390, 500)();
  });
  await step('a tap closes it', () => {
    canvas.send('pointerdown', at(200, 60));
    canvas.send('pointerup', at(200, 60));
    resize(390, 844)();
  });
  await step('a short page', resize(391, 500));
  await step('a wide page with large pixels', () => {
    vi.stubGlobal('devicePixelRatio', 1);
    resize(1001, 700)();
  });
  await step('a click beside the stage', () =>
    holder.send('pointerdown', at(10, 60, { target: holder, pointerType: 'mouse', isTrusted: true })),
  );
  await step('a thumb beside the stage', () =>
    holder.send('pointerdown', at(10, 60, { target: holder, isTrusted: true })),
  );
  await step('another screen', () => {
    vi.stubGlobal('devicePixelRatio', 3);
    runFrame();
  });
  await step('a message replaces the canvas', () => {
    canvas.isConnected = false;
    box.x = 20;
    runFrame();
  });
  await expect(`${lines.join('\n')}\n`).toMatchFileSnapshot(
    path.join(import.meta.dirname, '../testing/stage.txt'),
  );
});
