import { describe, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../base/report';
import { FrameLoop } from './frameLoop';
import { Node } from './node';
import { PointerType } from './pointer';
import { Stage } from './stage';

function box(parent: Node, name: string, x = 0, size = 100, touch = true): Node {
  const node = parent.addChild(new Node());
  node.name = name;
  node.x = x;
  node.width = node.height = size;
  node.touchEnabled = touch;
  return node;
}

function stageOf(width = 640): Stage {
  const stage = new Stage();
  stage.width = stage.height = width;
  return stage;
}

/** What happens to the nodes, as "name event". */
function record(...nodes: Node[]): string[] {
  const log: string[] = [];
  for (const node of nodes)
    for (const type of Object.values(PointerType)) node.on(type, () => log.push(`${node.name} ${type}`));
  return log;
}
/** Without what a mouse alone would tell. */
const withoutHover = (log: string[]): string[] => log.filter((line) => !/mouse(over|out)$/.test(line));

describe('stage', () => {
  it('tells nodes when they enter and leave, parents first', () => {
    const log: string[] = [];
    class Watched extends Node {
      override onAddToStage(): void {
        log.push(`+${this.name}`);
      }
      override onRemoveFromStage(): void {
        log.push(`-${this.name}`);
      }
    }
    const make = (name: string): Watched => Object.assign(new Watched(), { name });
    const [a, b, c] = ['a', 'b', 'c'].map(make);
    const stage = new Stage();
    a.addChild(b).addChild(c);
    expect(c.stage).toBeNull();
    stage.addChild(a);
    // Its place changes, the stage doesn't.
    a.addChild(c);
    stage.removeChild(a);
    expect(log).toEqual(['+a', '+b', '+c', '-a', '-b', '-c']);
  });

  it('swaps only its own children', () => {
    const errors = vi.fn();
    setErrorSink(errors);
    const parent = new Node();
    const [a, b, c] = ['a', 'b', 'c'].map((name) => box(parent, name));
    parent.swapChildren(a, c);
    parent.swapChildren(a, new Node());
    setErrorSink(null);
    expect(parent.children).toEqual([c, b, a]);
    expect(errors).toHaveBeenCalledWith('swap children fail! not child!', undefined, undefined);
  });
});

describe('hits', () => {
  it('the topmost child wins, by draw order before list order', () => {
    const stage = stageOf();
    const a = box(stage, 'a');
    const b = box(stage, 'b', 50);
    expect(stage.hitTest(75, 10)).toBe(b);
    a.zIndex = 1;
    expect(stage.hitTest(75, 10)).toBe(a);
    a.visible = false;
    expect(stage.hitTest(75, 10)).toBe(b);
  });

  it.each<[string, Partial<Node>, number, string | null]>([
    ['a container without an area of its own passes on to its child', { touchEnabled: false }, 120, 'child'],
    ['closed to its children it is hit as a whole', { touchChildren: false }, 60, 'parent'],
    ['let through where no child is', { touchThrough: true }, 20, null],
    ['a child beyond the edge is hit', {}, 120, 'child'],
    ['unless the container is tested first', { hitTestFirst: true }, 120, null],
    ['or shows only a part', { scrollRect: { x: 0, y: 0, width: 100, height: 100 } }, 120, null],
  ])('%s', (_title, props, x, hit) => {
    const root = new Node();
    const parent = box(root, 'parent');
    box(parent, 'child', 50);
    Object.assign(parent, props);
    expect(root.hitTest(x, 10)?.name ?? null).toBe(hit);
  });

  it('follows scale, turn and anchor', () => {
    const root = new Node();
    const node = box(root, 'node', 200);
    Object.assign(node, { y: 200, anchorOffsetX: 50, anchorOffsetY: 50, scaleX: -2, rotation: 90 });
    expect(root.hitTest(200, 295)).toBe(node);
    expect(root.hitTest(295, 200)).toBeNull();
    expect(node.localToGlobalEx(0, 50)).toMatchObject({ x: 200, y: 300 });
  });
});

describe('pointer', () => {
  it('a tap is press, release and click; its echo is no move', () => {
    const stage = stageOf();
    const log = record(box(stage, 'a'));
    stage.pointer.press(10, 10, 0, 1000);
    stage.pointer.move(10, 10, 0, 1050);
    expect(log).toEqual(['a mouseover', 'a mousedown']);
    stage.pointer.move(11, 10, 0, 1060);
    stage.pointer.release(11, 10);
    expect(log).toEqual(['a mouseover', 'a mousedown', 'a mousemove', 'a mouseup', 'a click']);
  });

  it('a drag hears that it leaves the stage, not that it passes over other nodes', () => {
    const stage = Object.assign(stageOf(), { name: 'stage' });
    box(stage, 'a');
    box(stage, 'b', 200);
    stage.pointer.move(10, 10);
    stage.pointer.press(10, 10);
    const log = record(stage);
    for (const x of [50, 250, 700]) stage.pointer.move(x, 10);
    stage.pointer.release(700, 10);
    expect(log).toEqual([
      'stage mousemove',
      'stage mousemove',
      'stage mouseout',
      'stage mousemove',
      'stage mouseup',
    ]);
  });

  it('the release that ends a scroll goes to the scrolled container', () => {
    const stage = stageOf();
    const list = box(stage, 'list');
    const cell = box(list, 'cell');
    const log = record(cell, list);
    stage.pointer.press(10, 10);
    list.capturesRelease = () => true;
    stage.pointer.release(10, 10);
    expect(log).not.toContain('cell mouseup');
    expect(log).not.toContain('cell click');
    expect(log).toContain('list mouseup');
  });

  it('a press that code hands on to another node ends there, and none is left behind', () => {
    const stage = stageOf();
    const target = box(stage, 'target');
    const mask = box(stage, 'mask');
    const log = record(target, mask);
    stage.pointer.multiTouch = false;
    mask.once(PointerType.DOWN, () => {
      mask.visible = false;
      stage.pointer.dispatchTo(target, PointerType.DOWN);
    });
    for (const id of [1, 2]) {
      stage.pointer.press(10, 10, id, performance.now() + 1000 * id);
      stage.pointer.release(10, 10, id);
    }
    const tap = ['target mousedown', 'target mouseup', 'target click'];
    expect(withoutHover(log)).toEqual(['mask mousedown', ...tap, ...tap]);
  });

  it('the second tap of a double tap misses what has come there since the first', () => {
    let now = 1000;
    vi.spyOn(performance, 'now').mockImplementation(() => now);
    const stage = stageOf();
    const [below, window] = ['below', 'window'].map((name) => box(stage, name));
    for (const node of [below, window]) node.on(PointerType.CLICK, () => {});
    const log: string[] = [];
    stage.on(PointerType.CLICK, ({ data }) => void log.push(`${data.target.name} ${now}`));
    const tap = (time: number, x = 10): void => {
      now = time;
      stage.pointer.checkTapTarget();
      stage.pointer.press(x, 10);
      stage.pointer.release(x, 10);
    };
    window.visible = false;
    for (const time of [1000, 1100]) tap(time);
    window.visible = true;
    for (const time of [1200, 1300]) tap(time);
    tap(1310, 90);
    window.visible = false;
    for (const time of [1400, 1699, 1700]) tap(time, 90);
    // Gone for a moment, it is still what was pressed.
    below.visible = false;
    tap(1750, 90);
    below.visible = true;
    tap(1800, 90);
    // Turned there by the player himself.
    stage.pointer.wheel(90, 10, 0, 100);
    window.visible = true;
    tap(1900, 90);
    vi.restoreAllMocks();
    const before = ['below 1000', 'below 1100', 'window 1310', 'below 1700', 'below 1800'];
    expect(log).toEqual([...before, 'window 1900']);
  });

  it('a second finger counts only when it may', () => {
    const stage = stageOf();
    const log = record(box(stage, 'a'));
    stage.pointer.multiTouch = false;
    stage.pointer.press(10, 10, 1);
    stage.pointer.press(20, 10, 2);
    stage.pointer.release(20, 10, 2);
    stage.pointer.release(10, 10, 1);
    expect(withoutHover(log)).toEqual(['a mousedown', 'a mouseup', 'a click']);
  });

  it('touches that the system takes away end without a click', () => {
    const stage = stageOf();
    const log = record(box(stage, 'a'));
    const cancelled: boolean[] = [];
    stage.on(PointerType.UP, ({ data }) => void cancelled.push(data.cancelled));
    for (const finger of [1, 2]) stage.pointer.press(10, 10, finger);
    stage.pointer.cancelAll();
    stage.pointer.release(10, 10, 1);
    expect(withoutHover(log)).toEqual(['a mousedown', 'a mousedown', 'a mouseup', 'a mouseup']);
    expect(cancelled).toEqual([true, true]);
  });
});

describe('frame loop', () => {
  it.each([
    [60, 60],
    [120, 60],
    [144, 60],
    [50, 60],
    [59.94, 60],
    [60, 30],
    [90, 30],
  ])('a display of %f Hz gives %i frames a second', (display, rate) => {
    let count = 0;
    let max = 0;
    let last = -1000;
    let shortest = 1000;
    const loop = new FrameLoop((now) => {
      count++;
      shortest = Math.min(shortest, now - last);
      last = now;
    });
    for (let i = 0; i < display * 10; i++) {
      const before = count;
      loop.refresh((i * 1000) / display, rate);
      max = Math.max(max, count - before);
    }
    expect(Math.abs(count / 10 - rate)).toBeLessThan(0.3);
    expect(max).toBeLessThanOrEqual(2);
    expect(shortest).toBeCloseTo(1000 / rate);
  });

  it('does not hurry after a pause', () => {
    let count = 0;
    const loop = new FrameLoop(() => count++);
    loop.refresh(0, 60);
    loop.refresh(200, 60);
    expect(count).toBe(4);
    loop.refresh(60_000, 60);
    expect(count).toBe(5);
  });
});
