import { ColorMatrixFilter, Container, Graphics, Matrix } from 'pixi.js';
import { AppEventDispatcher } from '../../base/events';
import { Point } from '../../base/point';
import { reportError } from '../../base/report';
import { scheduleRedraw } from '../render/redraw';
import type { NodeEvents } from './nodeEvents';
import type { Stage } from './stage';

/** Replaces the views of destroyed nodes. */
const PLACEHOLDER_VIEW = new Container();
/** A view that refers to its node. Masks have none. A WeakMap of all views would slow down the garbage collector. */
type NodeView = Container & { node?: Node };

export interface XYLike {
  x: number;
  y: number;
}

export interface Rect {
  x: number;
  y: number;
  width: number;
  height: number;
}

export type BlendMode = 'normal' | 'add' | 'multiply' | 'screen' | 'erase';

/** An object of the display tree. It wraps a view of the renderer; code outside the engine uses only the node. */
export class Node extends AppEventDispatcher {
  declare readonly eventTypes: NodeEvents;
  name = '';
  /** The UI object that draws with this node. */
  owner: unknown = null;
  /** True if the node itself receives pointer events. */
  touchEnabled = false;
  /** True if its children receive pointer events. */
  touchChildren = true;
  /** True if only the children can be hit, not the node's own area. */
  touchThrough = false;
  /** True if children can only be hit inside the node's own area. */
  clipsHitTest = false;
  /** Size of the node's area. If both are 0, the drawn bounds are used instead. */
  width = 0;
  height = 0;
  /** Null while the node isn't on the stage. */
  stage: Stage | null = null;
  parent: Node | null = null;
  destroyed = false;
  protected readonly _children: Node[] = [];
  private _scrollRect: Rect | null = null;
  private _clipMask: Graphics | null = null;
  private _grayed = false;
  private _disposables: { dispose(): void }[] | null = null;

  constructor(readonly view: Container = new Container()) {
    super();
    (view as NodeView).node = this;
  }

  /**
   * The view, or a placeholder after destruction, because late callbacks may still move the node. Needed for positions,
   * scales and pivots, which the renderer removes from destroyed views. Plain numbers such as `alpha` remain.
   */
  private get viewOrPlaceholder(): Container {
    return this.destroyed ? PLACEHOLDER_VIEW : this.view;
  }

  /** Called when the node enters or leaves the stage, parents before children. */
  onAddToStage(): void {}
  onRemoveFromStage(): void {}
  /** True if a pointer release goes to this node instead of its descendants, for example at the end of a scroll. */
  capturesRelease(): boolean {
    return false;
  }

  get x(): number {
    return this.viewOrPlaceholder.x;
  }
  set x(value: number) {
    this.viewOrPlaceholder.x = value;
  }
  get y(): number {
    return this.viewOrPlaceholder.y;
  }
  set y(value: number) {
    this.viewOrPlaceholder.y = value;
  }
  get scaleX(): number {
    return this.viewOrPlaceholder.scale.x;
  }
  set scaleX(value: number) {
    this.viewOrPlaceholder.scale.x = value;
  }
  get scaleY(): number {
    return this.viewOrPlaceholder.scale.y;
  }
  set scaleY(value: number) {
    this.viewOrPlaceholder.scale.y = value;
  }
  /** Degrees, clockwise. */
  get rotation(): number {
    return this.view.angle;
  }
  set rotation(value: number) {
    this.view.angle = value;
  }
  get anchorOffsetX(): number {
    return this.viewOrPlaceholder.pivot.x;
  }
  set anchorOffsetX(value: number) {
    this.viewOrPlaceholder.pivot.x = value;
  }
  get anchorOffsetY(): number {
    return this.viewOrPlaceholder.pivot.y;
  }
  set anchorOffsetY(value: number) {
    this.viewOrPlaceholder.pivot.y = value;
  }
  get alpha(): number {
    return this.view.alpha;
  }
  set alpha(value: number) {
    this.view.alpha = value;
  }
  get visible(): boolean {
    return this.view.visible;
  }
  set visible(value: boolean) {
    this.view.visible = value;
  }
  /** Draw order among siblings. Nodes with equal values keep the order of the child list. */
  get zIndex(): number {
    return this.view.zIndex;
  }
  set zIndex(value: number) {
    if (value === this.view.zIndex) return;
    this.view.zIndex = value;
    if (this.parent) this.parent.view.sortableChildren = true;
  }
  get blendMode(): BlendMode {
    return this.view.blendMode as BlendMode;
  }
  set blendMode(value: BlendMode) {
    this.view.blendMode = value;
  }

  /** Gives the node a separate render group, which isn't rebuilt when nodes elsewhere are added or removed. */
  isolateRendering(): void {
    this.view.enableRenderGroup();
  }

  /** Visible and touchable area in the node's own coordinates. Null: everything. */
  get scrollRect(): Rect | null {
    return this._scrollRect;
  }
  set scrollRect(rect: Rect | null) {
    if (rect && this.destroyed) return;
    this._scrollRect = rect;
    if (!rect) {
      this.view.mask = null;
      this._clipMask?.destroy();
      this._clipMask = null;
      return;
    }
    if (!this._clipMask) {
      this._clipMask = new Graphics();
      this._clipMask.zIndex = -1;
      this.view.addChildAt(this._clipMask, 0);
      this.view.mask = this._clipMask;
    }
    this._clipMask
      .clear()
      .rect(rect.x, rect.y, Math.max(0, rect.width), Math.max(0, rect.height))
      .fill(0xffffff);
  }

  /** Clips this node to the shape of `node`, a descendant. */
  set maskNode(node: Node | null) {
    if (node) this.view.setMask({ mask: node.getMaskView(), channel: 'alpha' });
    else this.view.mask = this._clipMask;
  }
  /** Returns the view that masks another node. Masks aren't drawn themselves. */
  protected getMaskView(): Container {
    return this.view;
  }

  /** True if drawn in greyscale. */
  get grayed(): boolean {
    return this._grayed;
  }
  set grayed(value: boolean) {
    if (value === this._grayed) return;
    this._grayed = value;
    scheduleRedraw(() => {
      if (!this.destroyed) this.view.filters = this._grayed ? [grayFilter()] : [];
    });
  }

  /** Blends 0xAARRGGBB into all images and skeletons below this node. Alpha is the strength, 0 turns it off. */
  setMixedColor(color: number): void {
    for (const child of this._children) child.setMixedColor(color);
  }

  get numChildren(): number {
    return this._children.length;
  }
  get children(): readonly Node[] {
    return this._children;
  }

  addChild<T extends Node>(child: T): T {
    return this.addChildAt(child, this._children.length);
  }

  addChildAt<T extends Node>(child: T, index: number): T {
    if (this.testAncestors(child)) {
      reportError(`can't add a node to its own descendant: ${child.name}`);
      return child;
    }
    if (child.parent) child.parent.detachChild(child);
    const insertIndex = Math.max(0, Math.min(index, this._children.length));
    this._children.splice(insertIndex, 0, child);
    this.insertView(child, insertIndex);
    if (child.zIndex !== 0) this.view.sortableChildren = true;
    child.setParent(this);
    return child;
  }

  removeChild<T extends Node>(child: T): T {
    if (child.parent === this) {
      this.detachChild(child);
      child.setParent(null);
    }
    return child;
  }

  removeFromParent(): void {
    this.parent?.removeChild(this);
  }

  getChildIndex(child: Node): number {
    return this._children.indexOf(child);
  }

  setChildIndex(child: Node, index: number): void {
    const from = this._children.indexOf(child);
    if (from < 0) return;
    const to = Math.max(0, Math.min(index, this._children.length - 1));
    if (from === to) return;
    this._children.splice(from, 1);
    this._children.splice(to, 0, child);
    this.view.removeChild(child.view);
    this.insertView(child, to);
  }

  /** True if `node` is this node or one of its ancestors. */
  testAncestors(node: Node | null): boolean {
    if (!node) return false;
    for (let current: Node | null = this; current; current = current.parent)
      if (current === node) return true;
    return false;
  }

  /** Disposes `object` when the node is destroyed. */
  bindDisposable(object: { dispose(): void }): void {
    (this._disposables ??= []).push(object);
  }

  disposeBindExtObject(): void {
    const disposables = this._disposables;
    this._disposables = null;
    for (const object of disposables ?? []) object.dispose();
  }

  localToGlobalEx(x: number, y: number, out: XYLike = new Point()): XYLike {
    return transformPoint(this.getStageMatrix(), x, y, out);
  }

  globalToLocalEx(x: number, y: number, out: XYLike = new Point()): XYLike {
    return transformPoint(this.getStageMatrix().invert(), x, y, out);
  }

  /** Returns the drawn bounds in the node's own coordinates. */
  getLocalBounds(): Rect {
    const { x, y, width, height } = this.viewOrPlaceholder.getLocalBounds();
    return { x, y, width, height };
  }

  /** Returns the node's area in stage coordinates. Uses the drawn bounds if it has no size. */
  getStageRect(): Rect {
    const area =
      this.width > 0 && this.height > 0
        ? { x: 0, y: 0, width: this.width, height: this.height }
        : this.getLocalBounds();
    const matrix = this.getStageMatrix();
    const xs: number[] = [];
    const ys: number[] = [];
    for (const x of [area.x, area.x + area.width]) {
      for (const y of [area.y, area.y + area.height]) {
        const corner = transformPoint(matrix, x, y, new Point());
        xs.push(corner.x);
        ys.push(corner.y);
      }
    }
    const x = Math.min(...xs);
    const y = Math.min(...ys);
    return { x, y, width: Math.max(...xs) - x, height: Math.max(...ys) - y };
  }

  /** True if the point, in own coordinates, is inside the node's area. */
  containsPoint(x: number, y: number): boolean {
    const hasSize = this.width > 0 || this.height > 0;
    const area = hasSize ? { x: 0, y: 0, width: this.width, height: this.height } : this.getLocalBounds();
    return rectContains(area, x, y);
  }

  /**
   * Returns the topmost node with pointer events at a point in the parent's coordinates, or null. Skips nodes that
   * `canHit` rejects.
   */
  hitTest(x: number, y: number, canHit?: (node: Node) => boolean): Node | null {
    if (!this.touchEnabled && !this.touchChildren) return null;
    this.view.updateLocalTransform();
    const fromParent = scratchMatrix.copyFrom(this.view.localTransform).invert();
    const localPoint = transformPoint(fromParent, x, y, new Point());
    if (this._scrollRect && !rectContains(this._scrollRect, localPoint.x, localPoint.y)) return null;
    const clipsChildren = this.clipsHitTest && !this.touchThrough;
    if (clipsChildren && !this.containsPoint(localPoint.x, localPoint.y)) return null;
    const hitChild = this.touchChildren ? this.hitTestChildren(localPoint, canHit) : null;
    if (hitChild) return hitChild;
    if (!this.touchEnabled || this.touchThrough) return null;
    if (!this.containsPoint(localPoint.x, localPoint.y)) return null;
    return canHit?.(this) === false ? null : this;
  }

  /** Removes the node from its parent. If `children` is false, its children survive. */
  destroy(children = true): void {
    if (this.destroyed) return;
    this.removeFromParent();
    this.destroyed = true;
    this.disposeBindExtObject();
    for (const child of [...this._children]) {
      if (children) child.destroy();
      else this.removeChild(child);
    }
    this.scrollRect = null;
    cachedNodes.delete(this);
    this.dispose();
    this.view.destroy();
  }

  private hitTestChildren({ x, y }: XYLike, canHit?: (node: Node) => boolean): Node | null {
    for (const child of this.getChildrenTopDown()) {
      if (child.destroyed || !child.visible) continue;
      const hit = child.hitTest(x, y, canHit);
      if (hit) return hit;
    }
    return null;
  }

  /** Returns the children in draw order, topmost first. */
  private getChildrenTopDown(): Node[] {
    this.view.sortChildren();
    const list: Node[] = [];
    for (let i = this.view.children.length - 1; i >= 0; i--) {
      const { node } = this.view.children[i] as NodeView;
      if (node) list.push(node);
    }
    return list;
  }

  /** Inserts the child's view above the node's own graphics and clip mask, which come first in the view. */
  private insertView(child: Node, index: number): void {
    const nextChild = this._children[index + 1];
    const viewIndex = nextChild ? this.view.getChildIndex(nextChild.view) : this.view.children.length;
    this.view.addChildAt(child.view, viewIndex);
  }

  private detachChild(child: Node): void {
    this._children.splice(this._children.indexOf(child), 1);
    this.view.removeChild(child.view);
  }

  private setParent(parent: Node | null): void {
    this.parent = parent;
    const stage = parent?.stage ?? null;
    if (this.stage && this.stage !== stage) this.changeStage(null);
    // The hooks may already have added the node to a stage again.
    if (stage && !this.stage) this.changeStage(stage);
  }

  private changeStage(stage: Stage | null): void {
    this.stage = stage;
    if (stage) this.onAddToStage();
    else this.onRemoveFromStage();
    for (const child of [...this._children]) {
      // The hooks may have moved the child.
      if (child.parent === this && child.stage !== stage) child.changeStage(stage);
    }
  }

  /** Returns the transform from own to stage coordinates. */
  private getStageMatrix(): Matrix {
    const matrix = new Matrix();
    for (let node: Node | null = this; node && node !== this.stage; node = node.parent) {
      const { viewOrPlaceholder } = node;
      viewOrPlaceholder.updateLocalTransform();
      matrix.prepend(viewOrPlaceholder.localTransform);
    }
    return matrix;
  }

  // All below is unused so far, meant for panels that are built in code, not in `content/screens`.
  /** Renders the node into a texture, in which the blend mode "erase" cuts holes. Later changes still show. */
  get cacheAsBitmap(): boolean {
    return this.view.isCachedAsTexture;
  }
  set cacheAsBitmap(value: boolean) {
    this.view.cacheAsTexture(value && { antialias: false });
    if (value) cachedNodes.add(this);
    else cachedNodes.delete(this);
  }

  removeChildAt(index: number): Node | null {
    const child = this._children[index];
    return child ? this.removeChild(child) : null;
  }

  removeChildren(): void {
    while (this._children.length > 0) this.removeChildAt(this._children.length - 1);
  }

  getChildAt(index: number): Node | null {
    return this._children[index] ?? null;
  }

  swapChildren(first: Node, second: Node): void {
    const a = this._children.indexOf(first);
    const b = this._children.indexOf(second);
    if (a < 0 || b < 0) {
      reportError('swap children fail! not child!');
      return;
    }
    const [low, high] = a < b ? [a, b] : [b, a];
    const lowerChild = this._children[low];
    this.setChildIndex(this._children[high], low);
    this.setChildIndex(lowerChild, high);
  }
}

const scratchMatrix = new Matrix();

const cachedNodes = new Set<Node>();
/** Updates cached nodes before each frame, because the renderer doesn't detect changes inside them. */
export function updateCachedTextures(): void {
  for (const node of cachedNodes) if (node.stage) node.view.updateCacheTexture();
}

let sharedGrayFilter: ColorMatrixFilter | null = null;
function grayFilter(): ColorMatrixFilter {
  if (!sharedGrayFilter) {
    sharedGrayFilter = new ColorMatrixFilter({ resolution: 'inherit' });
    sharedGrayFilter.desaturate();
  }
  return sharedGrayFilter;
}

function rectContains(area: Rect, x: number, y: number): boolean {
  return x >= area.x && y >= area.y && x < area.x + area.width && y < area.y + area.height;
}

function transformPoint(matrix: Matrix, x: number, y: number, out: XYLike): XYLike {
  out.x = matrix.a * x + matrix.c * y + matrix.tx;
  out.y = matrix.b * x + matrix.d * y + matrix.ty;
  return out;
}
