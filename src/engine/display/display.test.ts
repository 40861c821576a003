import { Texture } from 'pixi.js';
import { describe, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../base/report';
import { FrameLoop } from './frameLoop';
import { buildImageQuads } from './imageQuads';
import { Node } from './node';
import { PointerType } from './pointer';
import { Stage } from './stage';

function addBox(parent: Node, name: string, x = 0, size = 100, touch = true): Node {
  const node = parent.addChild(new Node());
  node.name = name;
  node.x = x;
  node.width = node.height = size;
  node.touchEnabled = touch;
  return node;
}

function createStage(width = 640): Stage {
  const stage = new Stage();
  stage.width = stage.height = width;
  return stage;
}

/** Returns a live log of the nodes' events, as "name event". */
function recordEvents(...nodes: Node[]): string[] {
  const log: string[] = [];
  for (const node of nodes)
    for (const type of Object.values(PointerType)) node.on(type, () => log.push(`${node.name} ${type}`));
  return log;
}
/** Drops the hover events. */
const withoutHover = (log: string[]): string[] => log.filter((line) => !/mouse(over|out)$/.test(line));

describe('stage', () => {
  it('calls the hooks of added and removed nodes, parents first', () => {
    const log: string[] = [];
    class LoggingNode extends Node {
      override onAddToStage(): void {
        log.push(`+${this.name}`);
      }
      override onRemoveFromStage(): void {
        log.push(`-${this.name}`);
      }
    }
    const create = (name: string): LoggingNode => Object.assign(new LoggingNode(), { name });
    const [a, b, c] = ['a', 'b', 'c'].map(create);
    const stage = new Stage();
    a.addChild(b).addChild(c);
    expect(c.stage).toBeNull();
    stage.addChild(a);
    // Moving a node within the stage calls no hooks.
    a.addChild(c);
    stage.removeChild(a);
    expect(log).toEqual(['+a', '+b', '+c', '-a', '-b', '-c']);
  });

  it('swaps only its own children', () => {
    const errors = vi.fn();
    setErrorSink(errors);
    const parent = new Node();
    const [a, b, c] = ['a', 'b', 'c'].map((name) => addBox(parent, name));
    parent.swapChildren(a, c);
    parent.swapChildren(a, new Node());
    setErrorSink(null);
    expect(parent.children).toEqual([c, b, a]);
    expect(errors).toHaveBeenCalledWith('swap children fail! not child!', undefined, undefined);
  });
});

describe('hit test', () => {
  it('returns the topmost child by draw order, then by list order', () => {
    const stage = createStage();
    const a = addBox(stage, 'a');
    const b = addBox(stage, 'b', 50);
    expect(stage.hitTest(75, 10)).toBe(b);
    a.zIndex = 1;
    expect(stage.hitTest(75, 10)).toBe(a);
    a.visible = false;
    expect(stage.hitTest(75, 10)).toBe(b);
  });

  it.each<[string, Partial<Node>, number, string | null]>([
    ['touchEnabled = false: children are still hit', { touchEnabled: false }, 120, 'child'],
    ['touchChildren = false: only the container is hit', { touchChildren: false }, 60, 'parent'],
    ['touchThrough: only children are hit', { touchThrough: true }, 20, null],
    ['children outside the container are hit', {}, 120, 'child'],
    ['clipsHitTest: children outside the container are not hit', { clipsHitTest: true }, 120, null],
    ['clipped children are not hit', { scrollRect: { x: 0, y: 0, width: 100, height: 100 } }, 120, null],
  ])('%s', (_title, flags, x, expected) => {
    const root = new Node();
    const parent = addBox(root, 'parent');
    addBox(parent, 'child', 50);
    Object.assign(parent, flags);
    expect(root.hitTest(x, 10)?.name ?? null).toBe(expected);
  });

  it('applies scale, rotation and anchor', () => {
    const root = new Node();
    const node = addBox(root, 'node', 200);
    Object.assign(node, { y: 200, anchorOffsetX: 50, anchorOffsetY: 50, scaleX: -2, rotation: 90 });
    expect(root.hitTest(200, 295)).toBe(node);
    expect(root.hitTest(295, 200)).toBeNull();
    expect(node.localToGlobalEx(0, 50)).toMatchObject({ x: 200, y: 300 });
  });
});

describe('pointer', () => {
  it('sends press, release and click for a tap, and ignores a move to the same position', () => {
    const stage = createStage();
    const log = recordEvents(addBox(stage, 'a'));
    stage.pointer.press(10, 10, 0, 1000);
    stage.pointer.move(10, 10, 0, 1050);
    expect(log).toEqual(['a mouseover', 'a mousedown']);
    stage.pointer.move(11, 10, 0, 1060);
    stage.pointer.release(11, 10);
    expect(log).toEqual(['a mouseover', 'a mousedown', 'a mousemove', 'a mouseup', 'a click']);
  });

  it('sends OUT when a drag leaves the stage, but not when it crosses other nodes', () => {
    const stage = Object.assign(createStage(), { name: 'stage' });
    addBox(stage, 'a');
    addBox(stage, 'b', 200);
    stage.pointer.move(10, 10);
    stage.pointer.press(10, 10);
    const log = recordEvents(stage);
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

  it('sends the release after a scroll to the scrolled container', () => {
    const stage = createStage();
    const list = addBox(stage, 'list');
    const cell = addBox(list, 'cell');
    const log = recordEvents(cell, list);
    stage.pointer.press(10, 10);
    list.capturesRelease = () => true;
    stage.pointer.release(10, 10);
    expect(log).not.toContain('cell mouseup');
    expect(log).not.toContain('cell click');
    expect(log).toContain('list mouseup');
  });

  it('sends release and click to the node to which a press was redirected', () => {
    const stage = createStage();
    const target = addBox(stage, 'target');
    const mask = addBox(stage, 'mask');
    const log = recordEvents(target, mask);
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

  it('ignores the second tap of a double tap if another node has appeared under it', () => {
    let now = 1000;
    vi.spyOn(performance, 'now').mockImplementation(() => now);
    const stage = createStage();
    const [below, window] = ['below', 'window'].map((name) => addBox(stage, name));
    for (const node of [below, window]) node.on(PointerType.CLICK, () => {});
    const log: string[] = [];
    stage.on(PointerType.CLICK, ({ data }) => void log.push(`${data.target!.name} ${now}`));
    const tapAt = (time: number, x = 10): void => {
      now = time;
      stage.pointer.checkTapTarget();
      stage.pointer.press(x, 10);
      stage.pointer.release(x, 10);
    };
    window.visible = false;
    for (const time of [1000, 1100]) tapAt(time);
    window.visible = true;
    for (const time of [1200, 1300]) tapAt(time);
    tapAt(1310, 90);
    window.visible = false;
    for (const time of [1400, 1699, 1700]) tapAt(time, 90);
    // A node that was hidden for a moment can be pressed again.
    below.visible = false;
    tapAt(1750, 90);
    below.visible = true;
    tapAt(1800, 90);
    // After a scroll, the player expects other nodes.
    stage.pointer.wheel(90, 10, 0, 100);
    window.visible = true;
    tapAt(1900, 90);
    vi.restoreAllMocks();
    const before = ['below 1000', 'below 1100', 'window 1310', 'below 1700', 'below 1800'];
    expect(log).toEqual([...before, 'window 1900']);
  });

  it('ignores a second touch if multiTouch is off', () => {
    const stage = createStage();
    const log = recordEvents(addBox(stage, 'a'));
    stage.pointer.multiTouch = false;
    stage.pointer.press(10, 10, 1);
    stage.pointer.press(20, 10, 2);
    stage.pointer.release(20, 10, 2);
    stage.pointer.release(10, 10, 1);
    expect(withoutHover(log)).toEqual(['a mousedown', 'a mouseup', 'a click']);
  });

  it('sends clicks to the stage, also if they close the window with the button', () => {
    const stage = Object.assign(createStage(), { name: 'stage' });
    const window = addBox(stage, 'window');
    const button = addBox(window, 'button');
    const log = recordEvents(button, window, stage);
    button.on(PointerType.CLICK, () => window.destroy());
    stage.pointer.press(10, 10);
    stage.pointer.release(10, 10);
    expect(log.filter((line) => line.endsWith('click'))).toEqual(['button click', 'stage click']);
  });

  it('ends cancelled touches without a click', () => {
    const stage = createStage();
    const log = recordEvents(addBox(stage, 'a'));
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
  ])('runs on a display of %f Hz with %i frames per second', (refreshRate, frameRate) => {
    let count = 0;
    let maxFramesPerRefresh = 0;
    let lastFrame = -1000;
    let minInterval = 1000;
    const frameLoop = new FrameLoop((now) => {
      count++;
      minInterval = Math.min(minInterval, now - lastFrame);
      lastFrame = now;
    });
    for (let i = 0; i < refreshRate * 10; i++) {
      const countBefore = count;
      frameLoop.refresh((i * 1000) / refreshRate, frameRate);
      maxFramesPerRefresh = Math.max(maxFramesPerRefresh, count - countBefore);
    }
    expect(Math.abs(count / 10 - frameRate)).toBeLessThan(0.3);
    expect(maxFramesPerRefresh).toBeLessThanOrEqual(2);
    expect(minInterval).toBeCloseTo(1000 / frameRate);
  });

  it('skips missed frames after a pause', () => {
    let count = 0;
    const frameLoop = new FrameLoop(() => count++);
    frameLoop.refresh(0, 60);
    frameLoop.refresh(200, 60);
    expect(count).toBe(4);
    frameLoop.refresh(60_000, 60);
    expect(count).toBe(5);
  });
});

it.each(['horizontal', 'vertical', 'radial'] as const)('fills mirrored images like others: %s', (method) => {
  const cornersOf = (flipX: boolean, flipY: boolean): string[] => {
    const image = { texture: Texture.WHITE, width: 40, height: 20 };
    const { positions } = buildImageQuads(image, 40, 20, [flipX, flipY], { method, amount: 0.3 });
    const corners = positions.flatMap((x, i) =>
      i % 2 === 0 ? `${Math.round(x)},${Math.round(positions[i + 1])}` : [],
    );
    return [...new Set(corners)].sort();
  };
  const corners = cornersOf(false, false);
  expect([cornersOf(true, false), cornersOf(false, true), cornersOf(true, true)]).toEqual([
    corners,
    corners,
    corners,
  ]);
});
