// Mouse and touch. Every press finds its node by the display tree's own hit test, and every event then rises from
// that node through its ancestors to the stage.

import type { Node } from './node';
import type { Stage } from './stage';

export const PointerType = {
  DOWN: 'mousedown',
  MOVE: 'mousemove',
  UP: 'mouseup',
  CLICK: 'click',
  OVER: 'mouseover',
  OUT: 'mouseout',
  WHEEL: 'mousewheel',
} as const;

export class PointerData {
  /** The node that was hit. */
  target: Node | null = null;
  stopped = false;
  /** Wheel turns: logical pixels to scroll. */
  deltaX = 0;
  deltaY = 0;

  constructor(
    readonly type: string,
    readonly stageX: number,
    readonly stageY: number,
    readonly id = 0,
  ) {}

  /** Ancestors do not hear the event. */
  stop(): void {
    this.stopped = true;
  }
}

interface Press {
  /** Null: the press has become something else and ends in no click. */
  target: Node | null;
  x: number;
  y: number;
}

/** A move at exactly the place of the press within this time is the device's echo of the press. */
const PHANTOM_MS = 100;

export class PointerManager {
  /** Off: only the first finger counts. */
  multiTouch = true;
  /** Off: nothing on the stage reacts. */
  enabled = true;
  mouseX = 0;
  mouseY = 0;
  private readonly _presses = new Map<number, Press>();
  private _lastPress = { x: Number.NaN, y: Number.NaN, time: 0 };
  private _over: Node | null = null;

  constructor(private readonly _stage: Stage) {}

  /** Events of the page on the stage's canvas. */
  attach(canvas: HTMLCanvasElement): void {
    const at = (event: MouseEvent): [number, number] => {
      const box = canvas.getBoundingClientRect();
      return [
        ((event.clientX - box.left) / box.width) * this._stage.width,
        ((event.clientY - box.top) / box.height) * this._stage.height,
      ];
    };
    canvas.style.touchAction = 'none';
    canvas.addEventListener('pointerdown', (event) => {
      if (event.button !== 0) return;
      // The rest of the gesture belongs to the canvas, also outside it.
      if (event.isTrusted) canvas.setPointerCapture(event.pointerId);
      this.press(...at(event), event.pointerId);
    });
    canvas.addEventListener('pointermove', (event) => this.move(...at(event), event.pointerId));
    canvas.addEventListener('pointerup', (event) => this.release(...at(event), event.pointerId));
    canvas.addEventListener('pointercancel', (event) => this.release(...at(event), event.pointerId, true));
    canvas.addEventListener('contextmenu', (event) => event.preventDefault());
    canvas.addEventListener(
      'wheel',
      (event) => {
        event.preventDefault();
        this.wheel(...at(event), event.deltaX, event.deltaY);
      },
      { passive: false },
    );
  }

  press(x: number, y: number, id = 0, time = performance.now()): void {
    if (!this.multiTouch && this._presses.size > 0 && !this._presses.has(id)) return;
    this._lastPress = { x, y, time };
    this.at(x, y);
    const target = this.hit(x, y);
    this._presses.set(id, { target, x, y });
    this.send(target, new PointerData(PointerType.DOWN, x, y, id));
  }

  move(x: number, y: number, id = 0, time = performance.now()): void {
    const last = this._lastPress;
    if (x === last.x && y === last.y && time - last.time < PHANTOM_MS) return;
    this._lastPress = { x: Number.NaN, y: Number.NaN, time: 0 };
    if (!this.multiTouch && this._presses.size > 0 && !this._presses.has(id)) return;
    this.at(x, y);
    const target = this.hit(x, y);
    if (target !== this._over) {
      const left = this._over;
      this._over = target;
      if (left && !left.destroyed) this.send(left, new PointerData(PointerType.OUT, x, y, id));
      this.send(target, new PointerData(PointerType.OVER, x, y, id));
    }
    this.send(target, new PointerData(PointerType.MOVE, x, y, id));
  }

  release(x: number, y: number, id = 0, cancelled = false): void {
    const press = this._presses.get(id);
    if (!press) return;
    this._presses.delete(id);
    this.at(x, y);
    const target = this.releaseTarget(this.hit(x, y));
    this.send(target, new PointerData(PointerType.UP, x, y, id));
    const clicked = cancelled || !press.target ? null : commonAncestor(press.target, target);
    // What began on an object and ended elsewhere is no click on the bare stage.
    if (clicked && (clicked !== this._stage || press.target === target)) {
      this.send(clicked, new PointerData(PointerType.CLICK, x, y, id));
    }
  }

  wheel(x: number, y: number, deltaX: number, deltaY: number): void {
    const data = new PointerData(PointerType.WHEEL, x, y);
    data.deltaX = deltaX;
    data.deltaY = deltaY;
    this.send(this.hit(x, y), data);
  }

  /** An event sent by code, at the node's middle; a press goes on as the player's own gesture. */
  sendTo(node: Node, type: string): void {
    const area = node.getStageRect();
    const x = area.x + area.width / 2;
    const y = area.y + area.height / 2;
    if (type === PointerType.DOWN) this._presses.set(0, { target: node, x, y });
    this.send(node, new PointerData(type, x, y));
  }

  /** Forgets all presses: what was pressed gets no click any more. */
  cancelClicks(): void {
    for (const press of this._presses.values()) press.target = null;
  }

  private at(x: number, y: number): void {
    this.mouseX = x;
    this.mouseY = y;
  }

  /** What hits nothing goes to the stage. */
  private hit(x: number, y: number): Node {
    return (this.enabled && this._stage.hitTest(x, y)) || this._stage;
  }

  /** The release that ends a scroll goes to what was scrolled, never to a cell in it. */
  private releaseTarget(target: Node): Node {
    let result = target;
    for (let node: Node | null = target; node; node = node.parent) if (node.takesRelease()) result = node;
    return result;
  }

  private send(target: Node, data: PointerData): void {
    data.target = target;
    const path: Node[] = [];
    for (let node: Node | null = target; node; node = node.parent) path.push(node);
    for (const node of path) {
      if (data.stopped || node.destroyed) return;
      node.fire(data.type, data);
    }
  }
}

function commonAncestor(a: Node, b: Node): Node | null {
  if (a.destroyed || b.destroyed) return null;
  for (let node: Node | null = b; node; node = node.parent) if (a.testAncestors(node)) return node;
  return null;
}
