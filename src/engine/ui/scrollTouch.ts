// What finger and wheel do to a scroll pane.

import { PointerType } from '../display/pointer';
import type { Stage } from '../display/stage';
import type { XY } from './format';
import { gesture, TOUCH_SLOP } from './gesture';
import { ScrollEvent, type ScrollPane } from './scrollPane';
import { MAX_SPEED } from './scrollPhysics';
import type { UIComponent } from './uiComponent';

/** Share of the finger's way that the content follows past its end. */
const OVERSCROLL_RATIO = 0.4;
/** Pulled further than this past an end, the release is reported. */
const PULL_THRESHOLD = 50;
/** A finger that rests this long before it leaves does not throw. */
const FLING_TIMEOUT_MS = 90;
const VELOCITY_WINDOW_MS = 100;
const WHEEL_MS = 140;

interface Press {
  id: number;
  /** The press has stopped content that was moving. */
  halted: boolean;
  /** Where the finger took hold of the content, and where it is now, in stage coordinates. */
  finger: XY;
  last: XY;
  content: XY;
  tracks: { x: number; y: number; time: number }[];
}

export class ScrollTouch {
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

  get pressed(): boolean {
    return this._press !== null;
  }

  /** The content was moved by code: the finger holds it where it is now. */
  rebaseDrag(): void {
    const press = this._press;
    if (!press) return;
    press.finger = press.last;
    press.content = [this._pane.posX, this._pane.posY];
  }

  contentShifted(dx: number, dy: number): void {
    const press = this._press;
    if (press) press.content = [press.content[0] + dx, press.content[1] + dy];
  }

  cancel(): void {
    this._press = null;
    this.isDragged = false;
    gesture.release(this);
    this._stage?.off(PointerType.MOVE, this.onMove, this);
    this._stage?.off(PointerType.UP, this.onRelease, this);
  }

  private onPress(event: { data: any }): void {
    const { stage } = this._owner.node;
    // A second finger takes over, unless the first is scrolling.
    if (!this.enabled || !stage || this.isDragged) return;
    this.cancel();
    const pane = this._pane;
    // Content that runs is stopped by the press, which then is no click.
    if (pane.isRunning) gesture.cancelPress(stage);
    const halted = pane.stop();
    const { stageX, stageY, id } = event.data;
    const at: XY = [stageX, stageY];
    this._press = { id, halted, finger: at, last: at, content: [pane.posX, pane.posY], tracks: [] };
    this._stage = stage;
    stage.on(PointerType.MOVE, this.onMove, this);
    stage.on(PointerType.UP, this.onRelease, this);
  }

  private onMove(event: { data: any }): void {
    const press = this._press;
    const { stageX, stageY, id } = event.data;
    if (!press || id !== press.id) return;
    if (gesture.isClaimedByOther(this) || !this._owner.node.stage) {
      this.cancel();
      return;
    }
    press.last = [stageX, stageY];
    if (!this.isDragged && !this.begin(press)) return;
    const pane = this._pane;
    const scale = this._owner.node.getStageRect().width / (this._owner.width || 1) || 1;
    press.tracks.push({ x: stageX / scale, y: stageY / scale, time: performance.now() });
    if (press.tracks.length > 8) press.tracks.shift();
    const [x, y] = press.content;
    pane.moveTo(
      this.rubberBand(x - (stageX - press.finger[0]) / scale, x, pane.maxX),
      this.rubberBand(y - (stageY - press.finger[1]) / scale, y, pane.maxY),
    );
  }

  /** A finger that goes far enough in a direction that can be scrolled takes the content with it. */
  private begin(press: Press): boolean {
    const [x, y] = press.last;
    const [dx, dy] = [x - press.finger[0], y - press.finger[1]];
    const across = Math.abs(dx) > Math.abs(dy);
    if (Math.max(Math.abs(dx), Math.abs(dy)) <= TOUCH_SLOP) return false;
    if ((across ? this._pane.maxX : this._pane.maxY) === 0) return false;
    // From here on, so that the content does not jump.
    press.finger = across
      ? [press.finger[0] + Math.sign(dx) * TOUCH_SLOP, y]
      : [x, press.finger[1] + Math.sign(dy) * TOUCH_SLOP];
    this.isDragged = true;
    gesture.claim(this, this._stage!);
    return true;
  }

  private onRelease(event: { data: any }): void {
    const press = this._press;
    if (!press || event.data.id !== press.id) return;
    const dragged = this.isDragged;
    this.cancel();
    const pane = this._pane;
    if (!dragged) {
      if (press.halted) pane.fling(0, 0, press.content);
      return;
    }
    if (pane.posX < -PULL_THRESHOLD || pane.posY < -PULL_THRESHOLD) this._owner.fire(ScrollEvent.PULL_START);
    else if (pane.posX > pane.maxX + PULL_THRESHOLD || pane.posY > pane.maxY + PULL_THRESHOLD)
      this._owner.fire(ScrollEvent.PULL_END);
    pane.fling(...this.speed(press.tracks), press.content);
  }

  /** Pixels per ms of the finger's last moment. Slow devices report few moves. */
  private speed(tracks: Press['tracks']): XY {
    const last = tracks.at(-1);
    const first =
      tracks.find((track) => last!.time - track.time < VELOCITY_WINDOW_MS && track !== last) ?? tracks.at(-2);
    if (!first || !last || last.time <= first.time || performance.now() - last.time > FLING_TIMEOUT_MS)
      return [0, 0];
    const time = last.time - first.time;
    const limit = (speed: number): number => Math.max(-MAX_SPEED, Math.min(MAX_SPEED, speed));
    return [limit((first.x - last.x) / time), limit((first.y - last.y) / time)];
  }

  private rubberBand(value: number, rest: number, max: number): number {
    if (max === 0) return rest;
    const inside = Math.min(max, Math.max(0, value));
    return this._pane.bounce ? inside + (value - inside) * OVERSCROLL_RATIO : inside;
  }

  private onWheel(event: { data: any }): void {
    if (!this.enabled) return;
    const { deltaX, deltaY } = event.data;
    const pane = this._pane;
    // An upright wheel also turns a pane that only goes sideways.
    const sideways = pane.maxY === 0 ? deltaX + deltaY : deltaX;
    // At its end the pane leaves the wheel to what lies around it.
    if (pane.animateBy(sideways, deltaY, WHEEL_MS)) event.data.stop();
  }
}
