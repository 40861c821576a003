import { Node } from '../display/node';
import { animate, runEveryFrame } from './animate';
import type { ScrollData, Vec2 } from './format';
import { ScrollInput } from './scrollInput';
import { type AxisMotion, advanceMotion, restPosition } from './scrollPhysics';
import type { UIComponent } from './uiComponent';

export const ScrollEvent = {
  SCROLL: 'scroll',
  END: 'scrollEnd',
  /** Fired on release after the content was pulled far beyond its start or end. */
  PULLED_PAST_START: 'pullDownRelease',
  PULLED_PAST_END: 'pullUpRelease',
} as const;

/** Duration of animated scrolling. */
const SCROLL_MS = 250;
/** Fraction of a page by which a gesture must move it to turn it. */
const MIN_PAGE_TURN = 0.3;
/** Below this speed, in pixels per ms, the content counts as stopped. */
const MIN_MOVING_SPEED = 0.1;

/** Scrolls the children of a component: clips them to the view, moves them, and animates flings and snapping. */
export class ScrollPane {
  canBounce: boolean;
  private readonly _viewport = new Node();
  private readonly _input: ScrollInput;
  private readonly _horizontal: boolean;
  private readonly _vertical: boolean;
  /** Space between the border of the component and the view. */
  private readonly _padding: { left: number; right: number; top: number; bottom: number };
  private _x = 0;
  private _y = 0;
  private _contentWidth = 0;
  private _contentHeight = 0;
  /** Stops the current animation. Null if there is none. */
  private _stopAnimation: (() => void) | null = null;
  /** Horizontal and vertical motion after a release. Null if there is none. */
  private _flingAxes: [AxisMotion, AxisMotion] | null = null;
  /** Scroll offset at the start of the current `animateTo`. */
  private _animationStart: Vec2 = [0, 0];
  /** Target of the last `animateBy`, from which the next one continues. */
  private _scrollTarget: Vec2 | null = null;

  constructor(
    private readonly _owner: UIComponent,
    private readonly _data: ScrollData,
  ) {
    this._horizontal = _data.direction !== 'vertical';
    this._vertical = _data.direction !== 'horizontal';
    this.canBounce = _data.bounce ?? true;
    const [left, right, top, bottom] = _data.padding ?? [0, 0, 0, 0];
    this._padding = { left, right, top, bottom };
    const { node, container } = _owner;
    node.removeChild(container);
    node.addChildAt(this._viewport, 0);
    this._viewport.addChild(container);
    this._input = new ScrollInput(this, _owner);
    this.updateViewport();
  }

  get isDragged(): boolean {
    return this._input.isDragged;
  }
  get isRunning(): boolean {
    return this._flingAxes?.some((axis) => Math.abs(axis.speed) > MIN_MOVING_SPEED) ?? false;
  }

  /** Scroll offset. */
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
    return Math.max(0, this._owner.width - this._padding.left - this._padding.right);
  }
  get viewHeight(): number {
    return Math.max(0, this._owner.height - this._padding.top - this._padding.bottom);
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
    this._input.resetDragOrigin();
  }
  scrollToTop(): void {
    this.setPos(this._x, 0);
  }
  scrollToBottom(animated = false): void {
    this.setPos(this._x, this.maxY, animated);
  }

  /**
   * Scrolls a rectangle of the content into view, or to the start of the view with `alignToStart`. The rectangle may move
   * during the animation.
   */
  scrollToView(
    getRect: () => [x: number, y: number, width: number, height: number],
    animated = false,
    alignToStart = false,
  ): void {
    const getTarget = (from: Vec2): Vec2 => {
      const [x, y, width, height] = getRect();
      return [
        offsetIntoView(x, width, from[0], this.viewWidth, alignToStart),
        offsetIntoView(y, height, from[1], this.viewHeight, alignToStart),
      ];
    };
    if (animated) this.animateTo(getTarget, SCROLL_MS);
    else this.setPos(...getTarget([this._x, this._y]));
  }

  onContentChanged(): void {
    if (!this._owner.isUnderConstruction) this.setContentSize(...this._owner.contentSize());
  }
  setContentSize(width: number, height: number): void {
    this._contentWidth = width;
    this._contentHeight = height;
    if (!this._input.isPressed && !this._stopAnimation) this.clampPosition();
  }

  /** Keeps the visible content in place. Must be called when content above or left of it has grown. */
  followContentShift(dx: number, dy: number): void {
    const shift: Vec2 = [dx, dy];
    for (const i of [0, 1] as const) {
      this._animationStart[i] += shift[i];
      if (this._scrollTarget) this._scrollTarget[i] += shift[i];
      const axis = this._flingAxes?.[i];
      if (!axis) continue;
      axis.pos += shift[i];
      if (axis.targetOffset !== null) axis.targetOffset += shift[i];
    }
    this._input.followContentShift(dx, dy);
    this.moveTo(this._x + dx, this._y + dy);
  }

  updateViewport(): void {
    this._viewport.x = this._padding.left;
    this._viewport.y = this._padding.top;
    this._viewport.scrollRect = { x: 0, y: 0, width: this.viewWidth, height: this.viewHeight };
    this.onContentChanged();
  }

  /** Scrolls by a distance. Returns false if the content is already at its end. */
  animateBy(dx: number, dy: number, ms: number): boolean {
    const [x, y] = this._scrollTarget ?? [this._x, this._y];
    const target: Vec2 = [clamp(x + dx, this.maxX), clamp(y + dy, this.maxY)];
    if (target[0] === x && target[1] === y) return false;
    this.animateTo(() => target, ms);
    this._scrollTarget = target;
    return true;
  }

  /**
   * Continues scrolling after a release, and stops at a cell or page if required. `from`: offset before the gesture.
   */
  fling(speedX: number, speedY: number, from: Vec2): void {
    this.stop();
    const snapTarget = this.findSnapTarget(speedX, speedY, from);
    const axes: [AxisMotion, AxisMotion] = [
      { pos: this._x, speed: speedX, targetOffset: snapTarget?.[0] ?? null },
      { pos: this._y, speed: speedY, targetOffset: snapTarget?.[1] ?? null },
    ];
    this._flingAxes = axes;
    this._stopAnimation = runEveryFrame((ms) => {
      const isMovingX = advanceMotion(axes[0], this.maxX, this.canBounce, ms);
      const isMovingY = advanceMotion(axes[1], this.maxY, this.canBounce, ms);
      this.moveTo(axes[0].pos, axes[1].pos);
      if (isMovingX || isMovingY) return true;
      if (this._flingAxes === axes) this.onScrollEnd();
      return false;
    });
  }

  /** Stops all animations. Returns true if there was one. */
  stop(): boolean {
    const wasMoving = this._stopAnimation !== null;
    this._stopAnimation?.();
    this._stopAnimation = null;
    this._flingAxes = null;
    this._scrollTarget = null;
    return wasMoving;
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
    this._input.cancel();
  }

  private clampPosition(): void {
    this.moveTo(clamp(this._x, this.maxX), clamp(this._y, this.maxY));
  }

  private findSnapTarget(speedX: number, speedY: number, from: Vec2): Vec2 | null {
    const { snap } = this._data;
    if (!snap) return null;
    const clampToContent = (x: number, y: number): Vec2 => [clamp(x, this.maxX), clamp(y, this.maxY)];
    const restOffset = clampToContent(restPosition(this._x, speedX), restPosition(this._y, speedY));
    if (snap === 'item')
      return clampToContent(...this._owner.nearestSnapOffset(restOffset[0], restOffset[1], this._vertical));
    return clampToContent(
      snapToPage(restOffset[0], from[0], this.viewWidth),
      snapToPage(restOffset[1], from[1], this.viewHeight),
    );
  }

  /** Scrolls to a target that may change during the animation. */
  private animateTo(getTarget: (from: Vec2) => Vec2, ms: number): void {
    this.stop();
    this._animationStart = [this._x, this._y];
    const from = this._animationStart;
    const interpolate = (start: number, end: number, progress: number): number =>
      start + (end - start) * progress;
    this._stopAnimation = animate(
      { ms, ease: 'cubicOut' },
      (progress) => {
        const [x, y] = getTarget(from);
        this.moveTo(
          interpolate(from[0], clamp(x, this.maxX), progress),
          interpolate(from[1], clamp(y, this.maxY), progress),
        );
      },
      () => this.onScrollEnd(),
    );
  }

  private onScrollEnd(): void {
    this.stop();
    this.clampPosition();
    this._owner.fire(ScrollEvent.END);
  }

  // All below is unused so far, meant for lists that only code scrolls, and layouts that depend on the content's width.
  /** False: the player can't scroll. */
  get isTouchScrollEnabled(): boolean {
    return this._input.enabled;
  }
  set isTouchScrollEnabled(value: boolean) {
    this._input.enabled = value;
  }
  get contentWidth(): number {
    return this._contentWidth;
  }
}

/** Returns the start of the page at which a gesture from `startOffset` ends. It turns at most one page. */
function snapToPage(offset: number, startOffset: number, pageLength: number): number {
  if (pageLength === 0) return 0;
  const startPage = Math.round(startOffset / pageLength);
  const pagesMoved = offset / pageLength - startPage;
  const turnsPage = Math.abs(pagesMoved) > MIN_PAGE_TURN;
  return (turnsPage ? startPage + Math.sign(pagesMoved) : startPage) * pageLength;
}

function clamp(value: number, max: number): number {
  return Math.min(max, Math.max(0, value));
}

/** Returns the scroll offset that makes a section visible with the least movement. */
function offsetIntoView(
  position: number,
  length: number,
  offset: number,
  viewLength: number,
  alignToStart: boolean,
): number {
  const isBeforeView = position < offset;
  if (alignToStart || isBeforeView || length > viewLength) return position;
  const isBehindView = position + length > offset + viewLength;
  return isBehindView ? position + length - viewLength : offset;
}
