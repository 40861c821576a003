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

export type PointerEventType = (typeof PointerType)[keyof typeof PointerType];

/** Data of a pointer event. */
export class PointerData {
  /** The node that was hit. */
  target: Node | null = null;
  isPropagationStopped = false;
  /** Scroll distance of wheel events, in logical pixels. */
  deltaX = 0;
  deltaY = 0;

  constructor(
    readonly type: PointerEventType,
    readonly stageX: number,
    readonly stageY: number,
    readonly id = 0,
    /** True if the system cancelled the touch: the release is no click, and drags must be reverted. */
    readonly cancelled = false,
  ) {}

  /** Stops bubbling: ancestors don't receive the event. */
  stopPropagation(): void {
    this.isPropagationStopped = true;
  }
}

interface Press {
  /** The pressed node. Null after a scroll or drag has begun, because the release is no click then. */
  target: Node | null;
}

/** Time after a press in which moves to the same position are ignored, because some devices send them. */
const DUPLICATE_MOVE_MS = 100;
/**
 * Time in which a node that has just appeared under the pointer can't be pressed by the second half of a double tap.
 */
const DOUBLE_TAP_IGNORE_MS = 300;
/** Maximum distance between press and release of a tap, and between the taps of a double tap. */
const TAP_RADIUS_PX = 40;

/** The last press, which can be the first half of a double tap. */
interface LastTap {
  x: number;
  y: number;
  /** Node that receives the click of the tap. Null after `invalidateTarget`. */
  clickTarget: Node | null;
  /** Node that would receive a click at this position now. */
  currentTarget: Node;
  /** Time at which `currentTarget` changed. */
  changedAt: number;
}

/**
 * Mouse and touch input. Events go to the node that the display tree's hit test returns, and bubble through its
 * ancestors to the stage. Only OVER and OUT don't bubble: every node that the pointer enters or leaves gets its own
 * event.
 */
export class PointerManager {
  /** False: only the first touch is accepted. */
  multiTouch = true;
  /** False: only the stage itself receives events. */
  enabled = true;
  mouseX = 0;
  mouseY = 0;
  /** Nodes that are currently receiving a click, innermost first. */
  clickPath: readonly Node[] = [];
  private readonly _presses = new Map<number, Press>();
  /** Some devices repeat the position of a press as a move, which is ignored. NaN after the pointer has moved. */
  private _lastPress = { x: Number.NaN, y: Number.NaN, time: 0 };
  /** Null after a scroll or drag, because the player then expects other nodes under the pointer. */
  private _lastTap: LastTap | null = null;
  /** Nodes under the pointer, from the innermost up to the stage. */
  private _hoverPath: Node[] = [];

  constructor(private readonly _stage: Stage) {}

  /** Listens to the canvas, and to clicks on the page around it. */
  attach(canvas: HTMLCanvasElement, page: HTMLElement): void {
    const toStage = (event: MouseEvent): [number, number] => {
      const rect = canvas.getBoundingClientRect();
      return [
        ((event.clientX - rect.left) / rect.width) * this._stage.width,
        ((event.clientY - rect.top) / rect.height) * this._stage.height,
      ];
    };
    canvas.style.touchAction = 'none';
    const onDown = (event: PointerEvent): void => {
      if (event.button !== 0) return;
      // The canvas receives the rest of the gesture, also outside of it.
      if (event.isTrusted) canvas.setPointerCapture(event.pointerId);
      this.press(...toStage(event), event.pointerId, event.timeStamp);
    };
    canvas.addEventListener('pointerdown', onDown);
    page.addEventListener('pointerdown', (event) => {
      // Ignores touches, because a thumb that holds a tablet beside the canvas would block the other fingers.
      if (event.target === page && event.pointerType !== 'touch') onDown(event);
    });
    canvas.addEventListener('pointermove', (event) =>
      this.move(...toStage(event), event.pointerId, event.timeStamp),
    );
    canvas.addEventListener('pointerup', (event) => {
      // A tap outside the focused text field closes it, which touches don't do automatically. Not on pointerdown,
      // because the stage moves when the keyboard closes, and the pressed node would no longer be under the finger.
      const focused = document.activeElement;
      if (focused instanceof HTMLElement && canvas.parentElement?.contains(focused)) focused.blur();
      this.release(...toStage(event), event.pointerId);
      // After a touch has ended, no node but the stage is hovered.
      if (event.pointerType !== 'mouse') this.updateHover(this._stage, ...toStage(event), event.pointerId);
    });
    canvas.addEventListener('pointerleave', (event) => {
      if (event.pointerType === 'mouse') this.updateHover(null, ...toStage(event), event.pointerId);
    });
    // The system cancels touches for its own gestures, calls and notifications. After a normal release, this does
    // nothing.
    for (const type of ['pointercancel', 'lostpointercapture'] as const)
      canvas.addEventListener(type, ({ pointerId }) => this.cancel(pointerId));
    window.addEventListener('blur', () => this.cancelAll());
    canvas.addEventListener('contextmenu', (event) => event.preventDefault());
    canvas.addEventListener(
      'wheel',
      (event) => {
        event.preventDefault();
        this.wheel(...toStage(event), event.deltaX, event.deltaY);
      },
      { passive: false },
    );
  }

  press(x: number, y: number, id = 0, time = performance.now()): void {
    if (!this.multiTouch && this._presses.size > 0 && !this._presses.has(id)) return;
    if (this.isBlocked(x, y, time)) return;
    const target = this.hitTest(x, y);
    // Otherwise, clicks beside the stage would also close full-screen panels.
    if (target === this._stage && this.isBesideStage(x, y)) return;
    this._lastPress = { x, y, time };
    this.setPosition(x, y);
    this._presses.set(id, { target });
    const clickTarget = clickTargetOf(target);
    this._lastTap = { x, y, clickTarget, currentTarget: clickTarget, changedAt: time };
    // Touches have no move before the press, and the first one after it may already be on another node.
    this.updateHover(target, x, y, id);
    this.dispatch(target, new PointerData(PointerType.DOWN, x, y, id));
  }

  move(x: number, y: number, id = 0, time = performance.now()): void {
    const lastPress = this._lastPress;
    if (x === lastPress.x && y === lastPress.y && time - lastPress.time < DUPLICATE_MOVE_MS) return;
    this._lastPress = { x: Number.NaN, y: Number.NaN, time: 0 };
    if (!this.multiTouch && this._presses.size > 0 && !this._presses.has(id)) return;
    this.setPosition(x, y);
    const target = this.hitTest(x, y);
    // Drags continue outside the stage, but the nodes get an OUT event.
    this.updateHover(this.isBesideStage(x, y) ? null : target, x, y, id);
    this.dispatch(target, new PointerData(PointerType.MOVE, x, y, id));
  }

  release(x: number, y: number, id = 0, cancelled = false): void {
    const press = this._presses.get(id);
    if (!press) return;
    this._presses.delete(id);
    // A release far away from the press is no tap.
    if (this._lastTap && Math.hypot(x - this._lastTap.x, y - this._lastTap.y) > TAP_RADIUS_PX)
      this._lastTap = null;
    this.setPosition(x, y);
    const target = this.findReleaseTarget(this.hitTest(x, y));
    this.dispatch(target, new PointerData(PointerType.UP, x, y, id, cancelled));
    if (cancelled || !press.target) return;
    const clickedNode = commonAncestor(press.target, target);
    if (!clickedNode) return;
    // If press and release hit different nodes that only share the stage, the stage isn't clicked.
    if (clickedNode === this._stage && press.target !== target) return;
    this.clickPath = eventPathOf(clickedNode);
    this.dispatch(clickedNode, new PointerData(PointerType.CLICK, x, y, id));
    this.clickPath = [];
  }

  /** Ends a press without a click, at the last known position, because cancel events have none. */
  private cancel(id: number): void {
    if (!this._presses.has(id)) return;
    this.release(this.mouseX, this.mouseY, id, /* cancelled */ true);
    this.updateHover(this._stage, this.mouseX, this.mouseY, id);
  }
  cancelAll(): void {
    for (const id of [...this._presses.keys()]) this.cancel(id);
  }

  wheel(x: number, y: number, deltaX: number, deltaY: number): void {
    this._lastTap = null;
    const data = new PointerData(PointerType.WHEEL, x, y);
    data.deltaX = deltaX;
    data.deltaY = deltaY;
    this.dispatch(this.hitTest(x, y), data);
  }

  /** Sends a synthetic event to the centre of a node. DOWN also redirects the player's current press to the node. */
  dispatchTo(node: Node, type: PointerEventType): void {
    const area = node.getStageRect();
    const x = area.x + area.width / 2;
    const y = area.y + area.height / 2;
    const [id = 0] = this._presses.keys();
    if (type === PointerType.DOWN) for (const press of this._presses.values()) press.target = node;
    this.dispatch(node, new PointerData(type, x, y, id));
  }

  /** Called every frame. Detects when another node appears at the position of the last tap. */
  checkTapTarget(): void {
    const tap = this._lastTap;
    if (!tap) return;
    const currentTarget = clickTargetOf(this.hitTest(tap.x, tap.y));
    if (currentTarget === tap.currentTarget) return;
    tap.currentTarget = currentTarget;
    tap.changedAt = performance.now();
  }
  /** Called when a button or cell gets another function. Cancels its current press, and blocks double taps. */
  invalidateTarget(node: Node): void {
    for (const press of this._presses.values()) if (press.target?.testAncestors(node)) press.target = null;
    const tap = this._lastTap;
    if (!tap?.clickTarget?.testAncestors(node)) return;
    tap.clickTarget = null;
    tap.changedAt = performance.now();
  }
  /** True if a press here would hit a node that has appeared too recently for the player to notice. */
  isBlocked(x: number, y: number, time = performance.now()): boolean {
    this.checkTapTarget();
    const tap = this._lastTap;
    if (!tap || tap.currentTarget === tap.clickTarget) return false;
    const isDoubleTap = Math.hypot(x - tap.x, y - tap.y) <= TAP_RADIUS_PX;
    return isDoubleTap && time - tap.changedAt < DOUBLE_TAP_IGNORE_MS;
  }

  /** Prevents the clicks of all current presses, because a scroll or drag has begun. */
  cancelClicks(): void {
    this._lastTap = null;
    for (const press of this._presses.values()) press.target = null;
  }

  private updateHover(target: Node | null, x: number, y: number, id: number): void {
    const oldPath = this._hoverPath;
    if (target === (oldPath[0] ?? null)) return;
    const newPath = eventPathOf(target);
    this._hoverPath = newPath;
    const fireAll = (type: PointerEventType, nodes: Node[]): void => {
      for (const node of nodes) {
        if (node.destroyed) continue;
        const data = new PointerData(type, x, y, id);
        data.target = node;
        node.fire(type, data);
      }
    };
    fireAll(
      PointerType.OUT,
      oldPath.filter((node) => !newPath.includes(node)),
    );
    fireAll(
      PointerType.OVER,
      newPath.filter((node) => !oldPath.includes(node)),
    );
  }

  private setPosition(x: number, y: number): void {
    this.mouseX = x;
    this.mouseY = y;
  }

  private isBesideStage(x: number, y: number): boolean {
    const { width, height } = this._stage;
    return x < 0 || y < 0 || x >= width || y >= height;
  }
  /**
   * Returns the stage if no other node is hit. Nodes that cover the whole stage, such as backdrops of dialogs, are also
   * hit beside it.
   */
  private hitTest(x: number, y: number): Node {
    if (!this.enabled) return this._stage;
    if (!this.isBesideStage(x, y)) return this._stage.hitTest(x, y) ?? this._stage;
    const { width, height } = this._stage;
    const closestX = Math.min(Math.max(x, 0), width - 1);
    const closestY = Math.min(Math.max(y, 0), height - 1);
    const coversStage = (node: Node): boolean => {
      const area = node.getStageRect();
      return area.width >= width && area.height >= height;
    };
    return this._stage.hitTest(closestX, closestY, coversStage) ?? this._stage;
  }

  /** Returns the outermost node that captures the release, such as a scrolled list, or else `target`. */
  private findReleaseTarget(target: Node): Node {
    let releaseTarget = target;
    for (let node: Node | null = target; node; node = node.parent) {
      if (node.capturesRelease()) releaseTarget = node;
    }
    return releaseTarget;
  }

  private dispatch(target: Node, data: PointerData): void {
    data.target = target;
    // A handler may destroy a part of the path, which has no listeners then. The stage still has to receive the event.
    for (const node of eventPathOf(target)) {
      if (data.isPropagationStopped) return;
      node.fire(data.type, data);
    }
  }
}

/** Returns the node and its ancestors, innermost first. */
function eventPathOf(target: Node | null): Node[] {
  const path: Node[] = [];
  for (let node = target; node; node = node.parent) path.push(node);
  return path;
}

/** Returns the closest node that listens to clicks on the target, or the target itself. */
function clickTargetOf(target: Node): Node {
  for (let node: Node | null = target; node; node = node.parent) if (node.has(PointerType.CLICK)) return node;
  return target;
}

/** Returns the innermost node that contains both nodes, or null if one was destroyed. */
function commonAncestor(a: Node, b: Node): Node | null {
  if (a.destroyed || b.destroyed) return null;
  for (let node: Node | null = b; node; node = node.parent) if (a.testAncestors(node)) return node;
  return null;
}
