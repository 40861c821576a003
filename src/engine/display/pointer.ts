// Mouse and touch. Every press finds its node by the display tree's own hit test, and every event then rises from
// that node through its ancestors to the stage. Only "over" and "out" go to the very objects that the pointer enters
// and leaves; the stage is one of them.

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
    /** The system has taken the touch away: the release means nothing, and what is held goes back. */
    readonly cancelled = false,
  ) {}

  /** Ancestors do not hear the event. */
  stop(): void {
    this.stopped = true;
  }
}

interface Press {
  /** Where the press began. Null when it has become a scroll or a drag: then it ends in no click. */
  target: Node | null;
}

/** A move at exactly the place of the press within this time is the device's echo of the press. */
const ECHO_MS = 100;
/** What has just come under the finger takes no press for so long: it would be the second half of a double tap. */
const DOUBLE_TAP_GUARD_MS = 300;
/** Two taps of one finger at one place lie this close together, in logical pixels. */
const TAP_RADIUS = 40;

/** The last press that counted. */
interface LastTap {
  x: number;
  y: number;
  /** The node that heard the tap's click, and the one that would hear a click at this place now. */
  pressed: Node | null;
  under: Node;
  /** When `under` came to this place. */
  since: number;
}

export class PointerManager {
  /** Off: only the first finger counts. */
  multiTouch = true;
  /** Off: nothing on the stage reacts. */
  enabled = true;
  mouseX = 0;
  mouseY = 0;
  /** The nodes that are hearing a click at this moment, from the innermost on. */
  clickPath: readonly Node[] = [];
  private readonly _presses = new Map<number, Press>();
  private _lastPress = { x: Number.NaN, y: Number.NaN, time: 0 };
  /** Null as soon as something is scrolled or dragged: the player then expects something else under his finger. */
  private _tap: LastTap | null = null;
  /** Where the pointer is, from the node that it hits up to the stage. */
  private _over: Node[] = [];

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
      this.press(...at(event), event.pointerId, event.timeStamp);
    });
    canvas.addEventListener('pointermove', (event) =>
      this.move(...at(event), event.pointerId, event.timeStamp),
    );
    canvas.addEventListener('pointerup', (event) => {
      // A tap beside the field that is being written in ends the writing; touches don't do that by themselves. Not
      // earlier: with the keyboard gone the stage moves, and what was pressed would slip away from under the finger.
      const field = document.activeElement;
      if (field instanceof HTMLElement && canvas.parentElement?.contains(field)) field.blur();
      this.release(...at(event), event.pointerId);
      // A lifted finger is above nothing, but has not left the stage.
      if (event.pointerType !== 'mouse') this.hover(this._stage, ...at(event), event.pointerId);
    });
    canvas.addEventListener('pointerleave', (event) => {
      if (event.pointerType === 'mouse') this.hover(null, ...at(event), event.pointerId);
    });
    // The system takes touches away for gestures of its own, calls and messages. After a common release there is
    // nothing left to end.
    for (const type of ['pointercancel', 'lostpointercapture'] as const)
      canvas.addEventListener(type, ({ pointerId }) => this.cancel(pointerId));
    window.addEventListener('blur', () => this.cancelAll());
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
    if (this.isBlocked(x, y, time)) return;
    this._lastPress = { x, y, time };
    this.setPosition(x, y);
    const target = this.hitTest(x, y);
    this._presses.set(id, { target });
    const pressed = clickTargetOf(target);
    this._tap = { x, y, pressed, under: pressed, since: time };
    // A finger comes from nowhere, and may slide off with its first move.
    this.hover(target, x, y, id);
    this.send(target, new PointerData(PointerType.DOWN, x, y, id));
  }

  move(x: number, y: number, id = 0, time = performance.now()): void {
    const last = this._lastPress;
    if (x === last.x && y === last.y && time - last.time < ECHO_MS) return;
    this._lastPress = { x: Number.NaN, y: Number.NaN, time: 0 };
    if (!this.multiTouch && this._presses.size > 0 && !this._presses.has(id)) return;
    this.setPosition(x, y);
    const target = this.hitTest(x, y);
    const { width, height } = this._stage;
    const outside = x < 0 || y < 0 || x >= width || y >= height;
    // A press holds the pointer beyond the edges: what is dragged goes on, but hears that it has left.
    this.hover(outside ? null : target, x, y, id);
    this.send(target, new PointerData(PointerType.MOVE, x, y, id));
  }

  release(x: number, y: number, id = 0, cancelled = false): void {
    const press = this._presses.get(id);
    if (!press) return;
    this._presses.delete(id);
    // A finger that has moved away did not tap.
    if (this._tap && Math.hypot(x - this._tap.x, y - this._tap.y) > TAP_RADIUS) this._tap = null;
    this.setPosition(x, y);
    const target = this.releaseTarget(this.hitTest(x, y));
    this.send(target, new PointerData(PointerType.UP, x, y, id, cancelled));
    const clicked = cancelled || !press.target ? null : commonAncestor(press.target, target);
    // What began on an object and ended elsewhere is no click on the bare stage.
    if (clicked && (clicked !== this._stage || press.target === target)) {
      this.clickPath = eventPathOf(clicked);
      this.send(clicked, new PointerData(PointerType.CLICK, x, y, id));
      this.clickPath = [];
    }
  }

  /** Ends a press without a click, where the pointer was last: the system tells no place. */
  private cancel(id: number): void {
    if (!this._presses.has(id)) return;
    this.release(this.mouseX, this.mouseY, id, true);
    this.hover(this._stage, this.mouseX, this.mouseY, id);
  }
  cancelAll(): void {
    for (const id of [...this._presses.keys()]) this.cancel(id);
  }

  wheel(x: number, y: number, deltaX: number, deltaY: number): void {
    this._tap = null;
    const data = new PointerData(PointerType.WHEEL, x, y);
    data.deltaX = deltaX;
    data.deltaY = deltaY;
    this.send(this.hitTest(x, y), data);
  }

  /** An event sent by code, at the node's middle. A press takes over the gesture that the player has begun. */
  dispatchTo(node: Node, type: string): void {
    const area = node.getStageRect();
    const x = area.x + area.width / 2;
    const y = area.y + area.height / 2;
    const [id = 0] = this._presses.keys();
    if (type === PointerType.DOWN) for (const press of this._presses.values()) press.target = node;
    this.send(node, new PointerData(type, x, y, id));
  }

  /** Called once a frame: notes when something else has come to the place of the last tap. */
  checkTapTarget(): void {
    const tap = this._tap;
    if (!tap) return;
    const under = clickTargetOf(this.hitTest(tap.x, tap.y));
    if (under === tap.under) return;
    tap.under = under;
    tap.since = performance.now();
  }
  /** A button, or a cell with its buttons, means something else from now on, also to a finger that lies on it. */
  invalidateTarget(node: Node): void {
    for (const press of this._presses.values()) if (press.target?.testAncestors(node)) press.target = null;
    const tap = this._tap;
    if (!tap?.pressed?.testAncestors(node)) return;
    tap.pressed = null;
    tap.since = performance.now();
  }
  /** True while a press at this place would hit something that nobody can have seen yet. */
  isBlocked(x: number, y: number, time = performance.now()): boolean {
    this.checkTapTarget();
    const tap = this._tap;
    if (!tap || tap.under === tap.pressed || Math.hypot(x - tap.x, y - tap.y) > TAP_RADIUS) return false;
    return time - tap.since < DOUBLE_TAP_GUARD_MS;
  }

  /** Forgets all presses: what was pressed gets no click any more. */
  cancelClicks(): void {
    this._tap = null;
    for (const press of this._presses.values()) press.target = null;
  }

  private hover(target: Node | null, x: number, y: number, id: number): void {
    const old = this._over;
    if (target === (old[0] ?? null)) return;
    const path = eventPathOf(target);
    this._over = path;
    const tell = (type: string, nodes: Node[]): void => {
      for (const node of nodes) {
        if (node.destroyed) continue;
        const data = new PointerData(type, x, y, id);
        data.target = node;
        node.fire(type, data);
      }
    };
    tell(
      PointerType.OUT,
      old.filter((node) => !path.includes(node)),
    );
    tell(
      PointerType.OVER,
      path.filter((node) => !old.includes(node)),
    );
  }

  private setPosition(x: number, y: number): void {
    this.mouseX = x;
    this.mouseY = y;
  }

  /** What hits nothing goes to the stage. */
  private hitTest(x: number, y: number): Node {
    return (this.enabled && this._stage.hitTest(x, y)) || this._stage;
  }

  /** The release that ends a scroll goes to what was scrolled, never to a cell in it. */
  private releaseTarget(target: Node): Node {
    let result = target;
    for (let node: Node | null = target; node; node = node.parent) if (node.capturesRelease()) result = node;
    return result;
  }

  private send(target: Node, data: PointerData): void {
    data.target = target;
    for (const node of eventPathOf(target)) {
      if (data.stopped || node.destroyed) return;
      node.fire(data.type, data);
    }
  }
}

/** The node and all above it. */
function eventPathOf(target: Node | null): Node[] {
  const path: Node[] = [];
  for (let node = target; node; node = node.parent) path.push(node);
  return path;
}

/** The first node that hears a click on the target. */
function clickTargetOf(target: Node): Node {
  for (let node: Node | null = target; node; node = node.parent) if (node.has(PointerType.CLICK)) return node;
  return target;
}

function commonAncestor(a: Node, b: Node): Node | null {
  if (a.destroyed || b.destroyed) return null;
  for (let node: Node | null = b; node; node = node.parent) if (a.testAncestors(node)) return node;
  return null;
}
