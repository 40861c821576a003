// Scrolls the children of a component: drag with inertia, wheel, spring back past the ends, snapping to cells or
// pages.

import { Node } from '../display/node';
import { PointerType } from '../display/pointer';
import { animate } from './animate';
import type { ScrollData } from './format';
import type { UIComponent } from './uiComponent';

export const ScrollEvent = {
  SCROLL: 'scroll',
  END: 'scrollEnd',
  /** Released while pulled past the near or far end by more than the threshold. */
  PULL_START: 'pullDownRelease',
  PULL_END: 'pullUpRelease',
} as const;

const THRESHOLD = 10;
const PULL = 50;
/** Share of the finger's way that the content follows past its end. */
const SLACK = 0.4;
/** Speed left after one millisecond. */
const FRICTION = 0.997;
const LEAST_SPEED = 0.04;

/** The pane that the current gesture belongs to: an inner one keeps it from the outer ones. */
let dragging: ScrollPane | null = null;

interface Track {
  x: number;
  y: number;
  time: number;
}

export class ScrollPane {
  isDragged = false;
  touchEffect = true;
  bounce: boolean;
  private readonly _mask = new Node();
  private readonly _horizontal: boolean;
  private readonly _vertical: boolean;
  private _x = 0;
  private _y = 0;
  private _contentWidth = 0;
  private _contentHeight = 0;
  private _start: (Track & { posX: number; posY: number }) | null = null;
  private _tracks: Track[] = [];
  private _stop: (() => void) | null = null;

  constructor(
    private readonly _owner: UIComponent,
    private readonly _data: ScrollData,
  ) {
    this._horizontal = _data.direction !== 'vertical';
    this._vertical = _data.direction !== 'horizontal';
    this.bounce = _data.bounce ?? true;
    const { node, container } = _owner;
    node.removeChild(container);
    node.addChildAt(this._mask, 0);
    this._mask.addChild(container);
    node.on(PointerType.DOWN, this.onPress, this);
    node.on(PointerType.WHEEL, this.onWheel, this);
    this.viewResized();
  }

  /** How far the content is moved out at the left and top. */
  get posX(): number {
    return this._x;
  }
  set posX(value: number) {
    this.setPos(value, this._y);
  }
  get posY(): number {
    return this._y;
  }
  set posY(value: number) {
    this.setPos(this._x, value);
  }
  get percX(): number {
    return this.maxX > 0 ? this._x / this.maxX : 0;
  }
  set percX(value: number) {
    this.posX = value * this.maxX;
  }
  get percY(): number {
    return this.maxY > 0 ? this._y / this.maxY : 0;
  }
  set percY(value: number) {
    this.posY = value * this.maxY;
  }
  get viewWidth(): number {
    const [left, right] = this._data.margin ?? [0, 0];
    return Math.max(0, this._owner.width - left - right);
  }
  get viewHeight(): number {
    const [, , top, bottom] = this._data.margin ?? [0, 0, 0, 0];
    return Math.max(0, this._owner.height - top - bottom);
  }
  get contentWidth(): number {
    return this._contentWidth;
  }
  get contentHeight(): number {
    return this._contentHeight;
  }
  get maxX(): number {
    return this._horizontal ? Math.max(0, this._contentWidth - this.viewWidth) : 0;
  }
  get maxY(): number {
    return this._vertical ? Math.max(0, this._contentHeight - this.viewHeight) : 0;
  }
  get isBottomMost(): boolean {
    return this._y >= this.maxY - 0.5;
  }

  setPos(x: number, y: number, animated = false): void {
    this._stop?.();
    const toX = clamp(x, this.maxX);
    const toY = clamp(y, this.maxY);
    if (animated) this.glide(toX, toY, 250);
    else this.moveTo(toX, toY);
  }

  scrollTop(animated = false): void {
    this.setPos(this._x, 0, animated);
  }
  scrollBottom(animated = false): void {
    this.setPos(this._x, this.maxY, animated);
  }

  /** Brings a rectangle of the content into view, or to its beginning. */
  scrollToView(x: number, y: number, width: number, height: number, animated = false, first = false): void {
    this.setPos(
      into(x, width, this._x, this.viewWidth, first),
      into(y, height, this._y, this.viewHeight, first),
      animated,
    );
  }

  contentChanged(): void {
    if (!this._owner.underConstruct) this.setContentSize(...this._owner.contentSize());
  }

  setContentSize(width: number, height: number): void {
    this._contentWidth = width;
    this._contentHeight = height;
    if (!this.isDragged && !this._stop) this.moveTo(clamp(this._x, this.maxX), clamp(this._y, this.maxY));
  }

  viewResized(): void {
    const [left, , top] = this._data.margin ?? [0, 0, 0, 0];
    this._mask.x = left;
    this._mask.y = top;
    this._mask.scrollRect = { x: 0, y: 0, width: this.viewWidth, height: this.viewHeight };
    this.contentChanged();
  }

  cancelDragging(): void {
    this._start = null;
    this.isDragged = false;
    if (dragging === this) dragging = null;
    const { stage } = this._owner.node;
    stage?.off(PointerType.MOVE, this.onMove, this);
    stage?.off(PointerType.UP, this.onLift, this);
  }

  dispose(): void {
    this._stop?.();
    this.cancelDragging();
  }

  private onPress(event: { data: any }): void {
    const { stage } = this._owner.node;
    if (!this.touchEffect || !stage) return;
    this._stop?.();
    this._stop = null;
    const { stageX: x, stageY: y } = event.data;
    this._start = { x, y, time: performance.now(), posX: this._x, posY: this._y };
    this._tracks = [this._start];
    dragging = null;
    stage.on(PointerType.MOVE, this.onMove, this);
    stage.on(PointerType.UP, this.onLift, this);
  }

  private onMove(event: { data: any }): void {
    const start = this._start;
    const { stage } = this._owner.node;
    if (!start || !stage) return;
    if (dragging && dragging !== this) {
      this.cancelDragging();
      return;
    }
    const scale = this._owner.node.getStageRect().width / (this._owner.width || 1) || 1;
    const dx = this._horizontal ? (event.data.stageX - start.x) / scale : 0;
    const dy = this._vertical ? (event.data.stageY - start.y) / scale : 0;
    if (!this.isDragged) {
      const crossways = Math.abs(event.data.stageX - start.x) > Math.abs(event.data.stageY - start.y);
      if (Math.max(Math.abs(dx), Math.abs(dy)) < THRESHOLD) return;
      if (this._horizontal !== this._vertical && crossways !== this._horizontal) return;
      this.isDragged = true;
      dragging = this;
      stage.pointer.cancelClicks();
    }
    this._tracks.push({
      x: event.data.stageX / scale,
      y: event.data.stageY / scale,
      time: performance.now(),
    });
    if (this._tracks.length > 6) this._tracks.shift();
    this.moveTo(this.elastic(start.posX - dx, this.maxX), this.elastic(start.posY - dy, this.maxY));
  }

  private onLift(): void {
    const wasDragged = this.isDragged;
    // The release still has to know that it ends a scroll; it is on its way up the tree right now.
    this.cancelDragging();
    if (!wasDragged) {
      this.settle();
      return;
    }
    if (this._y < -PULL || this._x < -PULL) this._owner.fire(ScrollEvent.PULL_START);
    else if (this._y > this.maxY + PULL || this._x > this.maxX + PULL) this._owner.fire(ScrollEvent.PULL_END);
    const now = performance.now();
    const recent = this._tracks.filter((track) => now - track.time < 120);
    const first = recent[0];
    const last = recent.at(-1);
    const time = first && last ? last.time - first.time : 0;
    if (!first || !last || time <= 0) this.settle();
    else this.fling((first.x - last.x) / time, (first.y - last.y) / time);
  }

  private onWheel(event: { data: any }): void {
    if (!this.touchEffect || (this.maxX === 0 && this.maxY === 0)) return;
    const { deltaX, deltaY } = event.data;
    this.setPos(this._x + (this._vertical ? deltaX : deltaX + deltaY), this._y + deltaY);
    event.data.stop();
  }

  /** Runs on and gets slower; what lies past an end comes back. */
  private fling(speedX: number, speedY: number): void {
    const way = (speed: number) => (Math.abs(speed) < LEAST_SPEED ? 0 : (speed * 0.6) / (1 - FRICTION));
    const toX = this._horizontal ? this._x + way(speedX) : this._x;
    const toY = this._vertical ? this._y + way(speedY) : this._y;
    const far = Math.max(Math.abs(toX - this._x), Math.abs(toY - this._y));
    if (far < 1) this.settle();
    else
      this.glide(...this.snap(clamp(toX, this.maxX), clamp(toY, this.maxY)), Math.min(1200, 300 + far * 0.6));
  }

  private settle(): void {
    const [x, y] = this.snap(clamp(this._x, this.maxX), clamp(this._y, this.maxY));
    if (x !== this._x || y !== this._y) this.glide(x, y, 200);
    else this._owner.fire(ScrollEvent.END);
  }

  private snap(x: number, y: number): [number, number] {
    if (this._data.snap === 'page') {
      return [
        clamp(Math.round(x / (this.viewWidth || 1)) * this.viewWidth, this.maxX),
        clamp(Math.round(y / (this.viewHeight || 1)) * this.viewHeight, this.maxY),
      ];
    }
    if (this._data.snap !== 'item') return [x, y];
    let best: [number, number] = [x, y];
    let least = Number.POSITIVE_INFINITY;
    for (const child of this._owner.children) {
      const distance = Math.abs(this._vertical ? child.y - y : child.x - x);
      if (distance >= least) continue;
      least = distance;
      best = this._vertical ? [x, clamp(child.y, this.maxY)] : [clamp(child.x, this.maxX), y];
    }
    return best;
  }

  private glide(x: number, y: number, ms: number): void {
    const fromX = this._x;
    const fromY = this._y;
    this._stop?.();
    this._stop = animate(
      { ms, ease: 'cubicOut' },
      (share) => this.moveTo(fromX + (x - fromX) * share, fromY + (y - fromY) * share),
      () => {
        this._stop = null;
        this._owner.fire(ScrollEvent.END);
      },
    );
  }

  private elastic(value: number, max: number): number {
    if (!this.bounce) return clamp(value, max);
    if (value < 0) return value * SLACK;
    return value > max ? max + (value - max) * SLACK : value;
  }

  private moveTo(x: number, y: number): void {
    if (x === this._x && y === this._y) return;
    this._x = x;
    this._y = y;
    this._owner.container.x = -x;
    this._owner.container.y = -y;
    this._owner.fire(ScrollEvent.SCROLL);
  }
}

function clamp(value: number, max: number): number {
  return Math.min(max, Math.max(0, value));
}

function into(at: number, length: number, from: number, view: number, first: boolean): number {
  if (first || at < from || length > view) return at;
  return at + length > from + view ? at + length - view : from;
}
