// Lets an object follow the pointer. Code may move it meanwhile: it goes on from there.

import type { Rect } from '../display/node';
import { PointerType } from '../display/pointer';
import type { Stage } from '../display/stage';
import { gesture, TOUCH_SLOP } from './gesture';
import type { UIObject } from './uiObject';

const DRAG_MOVED = 'dragMove';
const DRAG_ENDED = 'dragEnd';

export class Drag {
  private readonly _from: { x: number; y: number };
  /** From the pointer to the object's place, in the parent's coordinates. */
  private _grip = { x: 0, y: 0 };
  private _last: { x: number; y: number };
  /** Where the drag has put the object last: code may have moved it since. */
  private _place = { x: 0, y: 0 };

  /** `bounds`: where the object's box stays, in the parent's coordinates. */
  constructor(
    private readonly _object: UIObject,
    private readonly _stage: Stage,
    private readonly _bounds: Rect | null,
  ) {
    this._from = { x: _stage.mouseX, y: _stage.mouseY };
    this._last = this.pointer();
    this.updateGrip();
    gesture.owner = _object;
    _stage.on(PointerType.MOVE, this.onMove, this);
    _stage.on(PointerType.UP, this.onRelease, this);
  }

  end(): void {
    gesture.release(this._object);
    this._stage.off(PointerType.MOVE, this.onMove, this);
    this._stage.off(PointerType.UP, this.onRelease, this);
  }

  private onMove(): void {
    const object = this._object;
    const { mouseX, mouseY } = this._stage;
    if (Math.hypot(mouseX - this._from.x, mouseY - this._from.y) > TOUCH_SLOP)
      gesture.cancelPress(this._stage);
    if (object.x !== this._place.x || object.y !== this._place.y) this.updateGrip();
    const at = this.pointer();
    this._last = at;
    const area = this._bounds;
    let x = at.x + this._grip.x;
    let y = at.y + this._grip.y;
    if (area) {
      const [left, top] = [area.x + object.x - object.xMin, area.y + object.y - object.yMin];
      x = clamp(x, left, left + area.width - object.width);
      y = clamp(y, top, top + area.height - object.height);
    }
    object.setXY(x, y);
    this._place = { x: object.x, y: object.y };
    object.fire(DRAG_MOVED);
  }

  private onRelease(): void {
    this._object.stopDrag();
    this._object.fire(DRAG_ENDED);
  }

  private updateGrip(): void {
    const { x, y } = this._object;
    this._grip = { x: x - this._last.x, y: y - this._last.y };
    this._place = { x, y };
  }

  private pointer(): { x: number; y: number } {
    const { mouseX, mouseY } = this._stage;
    const parent = this._object.node.parent;
    return parent ? parent.globalToLocalEx(mouseX, mouseY) : { x: mouseX, y: mouseY };
  }
}

const clamp = (value: number, low: number, high: number): number => Math.max(low, Math.min(high, value));
