// Scrolls the children of a component: its window, the place of the content, and how the content moves by itself.

import { Node } from '../display/node';
import { animate, everyFrame } from './animate';
import type { ScrollData, XY } from './format';
import { type AxisMotion, restPosition, roll } from './scrollPhysics';
import { ScrollTouch } from './scrollTouch';
import type { UIComponent } from './uiComponent';

export const ScrollEvent = {
  SCROLL: 'scroll',
  END: 'scrollEnd',
  /** Released while pulled far past the near or far end. */
  PULL_START: 'pullDownRelease',
  PULL_END: 'pullUpRelease',
} as const;

const SCROLL_MS = 250;
/** Slower content counts as standing. */
const MIN_MOVING_SPEED = 0.1;

export class ScrollPane {
  bounce: boolean;
  private readonly _window = new Node();
  private readonly _touch: ScrollTouch;
  private readonly _horizontal: boolean;
  private readonly _vertical: boolean;
  private _x = 0;
  private _y = 0;
  private _contentWidth = 0;
  private _contentHeight = 0;
  /** Ends the motion that is going on. */
  private _stop: (() => void) | null = null;
  private _rolling: [AxisMotion, AxisMotion] | null = null;
  private _glideFrom: XY = [0, 0];
  /** Where a glide by steps ends. */
  private _glideTo: XY | null = null;

  constructor(
    private readonly _owner: UIComponent,
    private readonly _data: ScrollData,
  ) {
    this._horizontal = _data.direction !== 'vertical';
    this._vertical = _data.direction !== 'horizontal';
    this.bounce = _data.bounce ?? true;
    const { node, container } = _owner;
    node.removeChild(container);
    node.addChildAt(this._window, 0);
    this._window.addChild(container);
    this._touch = new ScrollTouch(this, _owner);
    this.viewResized();
  }
  get isDragged(): boolean {
    return this._touch.isDragged;
  }
  get isRunning(): boolean {
    return this._rolling?.some((axis) => Math.abs(axis.speed) > MIN_MOVING_SPEED) ?? false;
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
  get viewWidth(): number {
    const [left, right] = this._data.margin ?? [0, 0];
    return Math.max(0, this._owner.width - left - right);
  }
  get viewHeight(): number {
    const [, , top, bottom] = this._data.margin ?? [0, 0, 0, 0];
    return Math.max(0, this._owner.height - top - bottom);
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

  setPos(x: number, y: number, animated = false): void {
    if (animated) {
      this.animateTo(() => [x, y], SCROLL_MS);
      return;
    }
    this.stop();
    this.moveTo(clamp(x, this.maxX), clamp(y, this.maxY));
    this._touch.rebaseDrag();
  }
  scrollTop(animated = false): void {
    this.setPos(this._x, 0, animated);
  }
  scrollBottom(animated = false): void {
    this.setPos(this._x, this.maxY, animated);
  }

  /** Brings a rectangle of the content into view, or to its beginning. The place may change on the way there. */
  scrollToView(
    place: () => [x: number, y: number, width: number, height: number],
    animated = false,
    first = false,
  ): void {
    const goal = (from: XY): XY => {
      const [x, y, width, height] = place();
      return [
        offsetIntoView(x, width, from[0], this.viewWidth, first),
        offsetIntoView(y, height, from[1], this.viewHeight, first),
      ];
    };
    if (animated) this.animateTo(goal, SCROLL_MS);
    else this.setPos(...goal([this._x, this._y]));
  }

  contentChanged(): void {
    if (!this._owner.underConstruct) this.setContentSize(...this._owner.contentSize());
  }
  setContentSize(width: number, height: number): void {
    this._contentWidth = width;
    this._contentHeight = height;
    if (!this._touch.pressed && !this._stop) this.clampPosition();
  }

  /** To be called when content above or left of the view has grown by so much: the view keeps showing the same. */
  contentShifted(dx: number, dy: number): void {
    const by: XY = [dx, dy];
    for (const i of [0, 1] as const) {
      this._glideFrom[i] += by[i];
      if (this._glideTo) this._glideTo[i] += by[i];
      const axis = this._rolling?.[i];
      if (!axis) continue;
      axis.pos += by[i];
      if (axis.goal !== null) axis.goal += by[i];
    }
    this._touch.contentShifted(dx, dy);
    this.moveTo(this._x + dx, this._y + dy);
  }

  viewResized(): void {
    const [left, , top] = this._data.margin ?? [0, 0, 0, 0];
    this._window.x = left;
    this._window.y = top;
    this._window.scrollRect = { x: 0, y: 0, width: this.viewWidth, height: this.viewHeight };
    this.contentChanged();
  }

  /** Scrolls on by so much; false at the end. */
  animateBy(dx: number, dy: number, ms: number): boolean {
    const [x, y] = this._glideTo ?? [this._x, this._y];
    const to: XY = [clamp(x + dx, this.maxX), clamp(y + dy, this.maxY)];
    if (to[0] === x && to[1] === y) return false;
    this.animateTo(() => to, ms);
    this._glideTo = to;
    return true;
  }

  /** Runs on with a speed, to a cell or page where the content has such places. `from`: where the gesture began. */
  fling(speedX: number, speedY: number, from: XY): void {
    this.stop();
    const goals = this.snapGoals(speedX, speedY, from);
    const axes: [AxisMotion, AxisMotion] = [
      { pos: this._x, speed: speedX, goal: goals?.[0] ?? null },
      { pos: this._y, speed: speedY, goal: goals?.[1] ?? null },
    ];
    this._rolling = axes;
    this._stop = everyFrame((ms) => {
      const movesX = roll(axes[0], this.maxX, this.bounce, ms);
      const movesY = roll(axes[1], this.maxY, this.bounce, ms);
      this.moveTo(axes[0].pos, axes[1].pos);
      if (movesX || movesY) return true;
      if (this._rolling === axes) this.onRest();
      return false;
    });
  }

  /** Tells whether anything was moving. */
  stop(): boolean {
    const moved = this._stop !== null;
    this._stop?.();
    this._stop = null;
    this._rolling = null;
    this._glideTo = null;
    return moved;
  }

  moveTo(x: number, y: number): void {
    if (x === this._x && y === this._y) return;
    this._x = x;
    this._y = y;
    this._owner.container.x = -x;
    this._owner.container.y = -y;
    this._owner.fire(ScrollEvent.SCROLL);
  }

  dispose(): void {
    this.stop();
    this._touch.cancel();
  }

  private clampPosition(): void {
    this.moveTo(clamp(this._x, this.maxX), clamp(this._y, this.maxY));
  }

  private snapGoals(speedX: number, speedY: number, from: XY): XY | null {
    const { snap } = this._data;
    if (!snap) return null;
    const inside = (x: number, y: number): XY => [clamp(x, this.maxX), clamp(y, this.maxY)];
    const rest = inside(restPosition(this._x, speedX), restPosition(this._y, speedY));
    if (snap === 'item') return inside(...this._owner.snapPlace(rest[0], rest[1], this._vertical));
    // One throw turns one page, and a third of the way is enough.
    const page = (at: number, begun: number, length: number): number => {
      const old = Math.round(begun / (length || 1));
      const way = at / (length || 1) - old;
      return (old + (Math.abs(way) > 0.3 ? Math.sign(way) : 0)) * length;
    };
    return inside(page(rest[0], from[0], this.viewWidth), page(rest[1], from[1], this.viewHeight));
  }

  /** Moves to a place that may itself move meanwhile. */
  private animateTo(goal: (from: XY) => XY, ms: number): void {
    this.stop();
    this._glideFrom = [this._x, this._y];
    const from = this._glideFrom;
    const between = (start: number, end: number, share: number): number => start + (end - start) * share;
    this._stop = animate(
      { ms, ease: 'cubicOut' },
      (share) => {
        const [x, y] = goal(from);
        this.moveTo(
          between(from[0], clamp(x, this.maxX), share),
          between(from[1], clamp(y, this.maxY), share),
        );
      },
      () => this.onRest(),
    );
  }

  private onRest(): void {
    this.stop();
    this.clampPosition();
    this._owner.fire(ScrollEvent.END);
  }

  // Unused so far: for lists that only code scrolls, and whoever asks how wide their content is.
  /** Off: only code scrolls. */
  get touchEffect(): boolean {
    return this._touch.enabled;
  }
  set touchEffect(value: boolean) {
    this._touch.enabled = value;
  }
  get contentWidth(): number {
    return this._contentWidth;
  }
}

function clamp(value: number, max: number): number {
  return Math.min(max, Math.max(0, value));
}

function offsetIntoView(at: number, length: number, from: number, view: number, first: boolean): number {
  if (first || at < from || length > view) return at;
  return at + length > from + view ? at + length - view : from;
}
