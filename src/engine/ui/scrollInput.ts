import { type PointerData, PointerType } from '../display/pointer';
import type { Stage } from '../display/stage';
import type { Vec2 } from './format';
import { gesture, TOUCH_SLOP } from './gesture';
import { ScrollEvent, type ScrollPane } from './scrollPane';
import { MAX_SPEED } from './scrollPhysics';
import type { UIComponent } from './uiComponent';

/** Fraction of the pointer's movement that the content follows beyond its ends. */
const OVERSCROLL_RATIO = 0.4;
/** Distance beyond an end at which a release fires a pull event. */
const PULL_THRESHOLD_PX = 50;
/** Maximum time between the last move and the release of a fling. */
const FLING_TIMEOUT_MS = 90;
/** Time span over which the velocity of a fling is measured. */
const VELOCITY_WINDOW_MS = 100;
/** Number of pointer positions that are stored for this measurement. */
const MAX_SAMPLES = 8;
/** Duration of the animation for a wheel event. */
const WHEEL_MS = 140;

interface Press {
  id: number;
  /** True if the press has stopped moving content. */
  hasStoppedMotion: boolean;
  /** Pointer position at the start of the drag, in stage coordinates. */
  start: Vec2;
  /** Last pointer position, in stage coordinates. */
  currentPosition: Vec2;
  /** Scroll offset at the start of the drag. */
  startOffset: Vec2;
  /** Recent pointer positions, to measure the velocity. In pixels of the content. */
  samples: { x: number; y: number; time: number }[];
}

/** Scrolls a pane by touch, mouse and wheel. */
export class ScrollInput {
  enabled = true;
  isDragged = false;
  private _press: Press | null = null;
  private _stage: Stage | null = null;

  constructor(
    private readonly _pane: ScrollPane,
    private readonly _owner: UIComponent,
  ) {
    _owner.node.on(PointerType.DOWN, this.onPress, this);
    _owner.node.on(PointerType.WHEEL, this.onWheel, this);
  }

  get isPressed(): boolean {
    return this._press !== null;
  }

  /** Called when code has scrolled the content. The drag continues from the new offset. */
  resetDragOrigin(): void {
    const press = this._press;
    if (!press) return;
    press.start = press.currentPosition;
    press.startOffset = [this._pane.posX, this._pane.posY];
  }

  followContentShift(dx: number, dy: number): void {
    const press = this._press;
    if (press) press.startOffset = [press.startOffset[0] + dx, press.startOffset[1] + dy];
  }

  cancel(): void {
    this._press = null;
    this.isDragged = false;
    gesture.release(this);
    this._stage?.off(PointerType.MOVE, this.onMove, this);
    this._stage?.off(PointerType.UP, this.onRelease, this);
  }

  private onPress(event: { data: PointerData }): void {
    const { stage } = this._owner.node;
    // A second touch replaces the first one, unless that is already scrolling.
    if (!this.enabled || !stage || this.isDragged) return;
    this.cancel();
    const pane = this._pane;
    // A press that stops moving content is no click.
    if (pane.isRunning) gesture.cancelPress(stage);
    const hasStoppedMotion = pane.stop();
    const { stageX, stageY, id } = event.data;
    const position: Vec2 = [stageX, stageY];
    this._press = {
      id,
      hasStoppedMotion,
      start: position,
      currentPosition: position,
      startOffset: [pane.posX, pane.posY],
      samples: [],
    };
    this._stage = stage;
    stage.on(PointerType.MOVE, this.onMove, this);
    stage.on(PointerType.UP, this.onRelease, this);
  }

  private onMove(event: { data: PointerData }): void {
    const press = this._press;
    const { stageX, stageY, id } = event.data;
    if (!press || id !== press.id) return;
    if (gesture.isClaimedByOther(this) || !this._owner.node.stage) {
      this.cancel();
      this.settle(press);
      return;
    }
    press.currentPosition = [stageX, stageY];
    if (!this.isDragged && !this.tryStartDrag(press)) return;
    const pane = this._pane;
    /** Stage pixels per pixel of the content. */
    const scale = this._owner.node.getStageRect().width / (this._owner.width || 1) || 1;
    press.samples.push({ x: stageX / scale, y: stageY / scale, time: performance.now() });
    if (press.samples.length > MAX_SAMPLES) press.samples.shift();
    const [x, y] = press.startOffset;
    pane.moveTo(
      this.rubberBand(x - (stageX - press.start[0]) / scale, pane.maxX),
      this.rubberBand(y - (stageY - press.start[1]) / scale, pane.maxY),
    );
  }

  /** Starts the drag if the pointer has moved far enough in a direction that can be scrolled. */
  private tryStartDrag(press: Press): boolean {
    const [x, y] = press.currentPosition;
    const [dx, dy] = [x - press.start[0], y - press.start[1]];
    const isHorizontal = Math.abs(dx) > Math.abs(dy);
    if (Math.max(Math.abs(dx), Math.abs(dy)) <= TOUCH_SLOP) return false;
    if ((isHorizontal ? this._pane.maxX : this._pane.maxY) === 0) return false;
    // Subtracts the distance that was needed to start the drag, so that the content doesn't jump.
    press.start = isHorizontal
      ? [press.start[0] + Math.sign(dx) * TOUCH_SLOP, y]
      : [x, press.start[1] + Math.sign(dy) * TOUCH_SLOP];
    this.isDragged = true;
    gesture.claim(this, this._stage!);
    return true;
  }

  private onRelease(event: { data: PointerData }): void {
    const press = this._press;
    if (!press || event.data.id !== press.id) return;
    const wasDragged = this.isDragged;
    this.cancel();
    const pane = this._pane;
    if (!wasDragged) {
      this.settle(press);
      return;
    }
    if (pane.posX < -PULL_THRESHOLD_PX || pane.posY < -PULL_THRESHOLD_PX)
      this._owner.fire(ScrollEvent.PULLED_PAST_START);
    else if (pane.posX > pane.maxX + PULL_THRESHOLD_PX || pane.posY > pane.maxY + PULL_THRESHOLD_PX)
      this._owner.fire(ScrollEvent.PULLED_PAST_END);
    pane.fling(...this.measureVelocity(press.samples), press.startOffset);
  }

  /** Called after a press without a drag. Continues the motion that it stopped, and corrects the offset. */
  private settle({ hasStoppedMotion, startOffset }: Press): void {
    if (hasStoppedMotion) this._pane.fling(0, 0, startOffset);
    // The content may have shrunk during the press.
    else this._pane.onContentChanged();
  }

  /** Returns the scroll velocity in pixels per ms. Uses at least two samples, because slow devices report few moves. */
  private measureVelocity(samples: Press['samples']): Vec2 {
    const last = samples.at(-1);
    const hasPaused = !last || performance.now() - last.time > FLING_TIMEOUT_MS;
    if (hasPaused) return [0, 0];
    const first =
      samples.find((sample) => sample !== last && last.time - sample.time < VELOCITY_WINDOW_MS) ??
      samples.at(-2);
    if (!first || last.time <= first.time) return [0, 0];
    const elapsedMs = last.time - first.time;
    const clampSpeed = (speed: number): number => Math.max(-MAX_SPEED, Math.min(MAX_SPEED, speed));
    return [clampSpeed((first.x - last.x) / elapsedMs), clampSpeed((first.y - last.y) / elapsedMs)];
  }

  /** Returns the scroll offset of a drag, with resistance beyond the ends. */
  private rubberBand(value: number, max: number): number {
    // Content that fits its view doesn't bounce.
    if (max === 0) return 0;
    const clamped = Math.min(max, Math.max(0, value));
    return this._pane.canBounce ? clamped + (value - clamped) * OVERSCROLL_RATIO : clamped;
  }

  private onWheel(event: { data: PointerData }): void {
    if (!this.enabled) return;
    const { deltaX, deltaY } = event.data;
    const pane = this._pane;
    // A vertical wheel also scrolls panes that are only horizontal.
    const horizontalDelta = pane.maxY === 0 ? deltaX + deltaY : deltaX;
    // At the end of the content, the event bubbles to the outer pane.
    if (pane.animateBy(horizontalDelta, deltaY, WHEEL_MS)) event.data.stopPropagation();
  }
}
