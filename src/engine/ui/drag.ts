import type { Rect } from '../display/node';
import { PointerType } from '../display/pointer';
import type { Stage } from '../display/stage';
import { gesture, TOUCH_SLOP } from './gesture';
import type { UIObject } from './uiObject';

const DRAG_MOVED = 'dragMove';
const DRAG_ENDED = 'dragEnd';

/** Moves an object with the pointer. If code moves the object during the drag, the drag continues from there. */
export class Drag {
  private readonly _pressPosition: { x: number; y: number };
  /** Distance from the pointer to the object, in the parent's coordinates. */
  private _offset = { x: 0, y: 0 };
  private _lastPointer: { x: number; y: number };
  /** Position of the object after the last move. */
  private _lastPosition = { x: 0, y: 0 };

  /** `_bounds` limits the area of the object, in the parent's coordinates. */
  constructor(
    private readonly _object: UIObject,
    private readonly _stage: Stage,
    private readonly _bounds: Rect | null,
  ) {
    this._pressPosition = { x: _stage.mouseX, y: _stage.mouseY };
    this._lastPointer = this.getPointer();
    this.updateOffset();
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
    // The press has become a drag, so its release is no click.
    if (Math.hypot(mouseX - this._pressPosition.x, mouseY - this._pressPosition.y) > TOUCH_SLOP)
      gesture.cancelPress(this._stage);
    const wasMovedByCode = object.x !== this._lastPosition.x || object.y !== this._lastPosition.y;
    // Needs the pointer position of the last move, so it must precede the update of `_lastPointer`.
    if (wasMovedByCode) this.updateOffset();
    const pointer = this.getPointer();
    this._lastPointer = pointer;
    const bounds = this._bounds;
    let x = pointer.x + this._offset.x;
    let y = pointer.y + this._offset.y;
    if (bounds) {
      // The position isn't the top left corner if the object has an anchor.
      const left = bounds.x + object.x - object.xMin;
      const top = bounds.y + object.y - object.yMin;
      x = clamp(x, left, left + bounds.width - object.width);
      y = clamp(y, top, top + bounds.height - object.height);
    }
    object.setXY(x, y);
    this._lastPosition = { x: object.x, y: object.y };
    object.fire(DRAG_MOVED);
  }

  private onRelease(): void {
    this._object.stopDrag();
    this._object.fire(DRAG_ENDED);
  }

  private updateOffset(): void {
    const { x, y } = this._object;
    this._offset = { x: x - this._lastPointer.x, y: y - this._lastPointer.y };
    this._lastPosition = { x, y };
  }

  private getPointer(): { x: number; y: number } {
    const { mouseX, mouseY } = this._stage;
    const parent = this._object.node.parent;
    return parent ? parent.globalToLocalEx(mouseX, mouseY) : { x: mouseX, y: mouseY };
  }
}

const clamp = (value: number, low: number, high: number): number => Math.max(low, Math.min(high, value));
