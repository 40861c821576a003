// One object of the display tree. A node owns a view of the renderer; all other code sees only the node.

import { ColorMatrixFilter, Container, Graphics, Matrix } from 'pixi.js';
import { AppEventDispatcher } from '../../base/events';
import { Point } from '../../base/point';
import { reportError } from '../../base/report';
import { scheduleRedraw } from './redraw';
import type { Stage } from './stage';

const PLACEHOLDER_VIEW = new Container();
/** Which node a view belongs to. */
const nodesByView = new WeakMap<object, Node>();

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

export class Node extends AppEventDispatcher {
  name = '';
  /** The UI object that draws with this node. */
  owner: unknown = null;
  /** Takes pointer events itself. */
  touchEnabled = false;
  /** Its children take pointer events. */
  touchChildren = true;
  /** The node is hit through its children only, never by its own area. */
  touchThrough = false;
  /** A point outside this node's own area hits none of its children either. */
  hitTestFirst = false;
  /** Own area from the origin; 0 × 0 takes the bounds of what is drawn. */
  width = 0;
  height = 0;
  /** The stage this node is on, or null. */
  stage: Stage | null = null;
  parent: Node | null = null;
  destroyed = false;
  protected readonly _children: Node[] = [];
  private _scrollRect: Rect | null = null;
  private _window: Graphics | null = null;
  private _grayed = false;
  private _bound: { dispose(): void }[] | null = null;

  constructor(readonly view: Container = new Container()) {
    super();
    nodesByView.set(view, this);
  }

  /** The view, to ask for its place or to move it: late callbacks do so even with a destroyed node. */
  private get placed(): Container {
    return this.destroyed ? PLACEHOLDER_VIEW : this.view;
  }

  /** Called when the node enters or leaves the stage, parents before children. */
  onAddToStage(): void {}
  onRemoveFromStage(): void {}
  /** True while a release above this node belongs to the node itself: the end of a scroll is no click. */
  capturesRelease(): boolean {
    return false;
  }

  get x(): number {
    return this.placed.x;
  }
  set x(value: number) {
    this.placed.x = value;
  }
  get y(): number {
    return this.placed.y;
  }
  set y(value: number) {
    this.placed.y = value;
  }
  get scaleX(): number {
    return this.placed.scale.x;
  }
  set scaleX(value: number) {
    this.placed.scale.x = value;
  }
  get scaleY(): number {
    return this.placed.scale.y;
  }
  set scaleY(value: number) {
    this.placed.scale.y = value;
  }
  /** Degrees, clockwise. */
  get rotation(): number {
    return this.view.angle;
  }
  set rotation(value: number) {
    this.view.angle = value;
  }
  get anchorOffsetX(): number {
    return this.placed.pivot.x;
  }
  set anchorOffsetX(value: number) {
    this.placed.pivot.x = value;
  }
  get anchorOffsetY(): number {
    return this.placed.pivot.y;
  }
  set anchorOffsetY(value: number) {
    this.placed.pivot.y = value;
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
  /** Draw order among the siblings; equal ones keep the order of the child list. */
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

  /**
   * Gives the node a drawing list of its own: when something comes or goes elsewhere, this one needn't be made anew.
   */
  isolateRendering(): void {
    this.view.enableRenderGroup();
  }

  /** The part of the node's own coordinates that is shown and can be hit. */
  get scrollRect(): Rect | null {
    return this._scrollRect;
  }
  set scrollRect(rect: Rect | null) {
    if (rect && this.destroyed) return;
    this._scrollRect = rect;
    if (!rect) {
      this.view.mask = null;
      this._window?.destroy();
      this._window = null;
      return;
    }
    if (!this._window) {
      this._window = new Graphics();
      this._window.zIndex = -1;
      this.view.addChildAt(this._window, 0);
      this.view.mask = this._window;
    }
    this._window
      .clear()
      .rect(rect.x, rect.y, Math.max(0, rect.width), Math.max(0, rect.height))
      .fill(0xffffff);
  }

  /** The shape of another node below this one cuts out what this one draws. */
  set maskNode(node: Node | null) {
    if (node) this.view.setMask({ mask: node.maskView(), channel: 'alpha' });
    else this.view.mask = this._window;
  }
  /** What cuts out others in its shape; it is not drawn itself any more. */
  protected maskView(): Container {
    return this.view;
  }

  /** Drawn in shades of gray. */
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

  /** Mixes 0xAARRGGBB into all pictures and figures on this node, as far as its opacity says; 0 for none. */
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
      reportError(`a node can't hold its own ancestor: ${child.name}`);
      return child;
    }
    if (child.parent) child.parent.detachChild(child);
    const at = Math.max(0, Math.min(index, this._children.length));
    this._children.splice(at, 0, child);
    this.placeView(child, at);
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
    this.placeView(child, to);
  }

  /** True when the given node is this one or one of its ancestors. */
  testAncestors(node: Node | null): boolean {
    if (!node) return false;
    for (let own: Node | null = this; own; own = own.parent) if (own === node) return true;
    return false;
  }

  /** Disposed together with the node. */
  bindDisposable(object: { dispose(): void }): void {
    (this._bound ??= []).push(object);
  }

  disposeBindExtObject(): void {
    const bound = this._bound;
    this._bound = null;
    for (const object of bound ?? []) object.dispose();
  }

  localToGlobalEx(x: number, y: number, out: XYLike = new Point()): XYLike {
    return transformPoint(this.getStageMatrix(), x, y, out);
  }

  globalToLocalEx(x: number, y: number, out: XYLike = new Point()): XYLike {
    return transformPoint(this.getStageMatrix().invert(), x, y, out);
  }

  /** Bounds of what is drawn, in the node's own coordinates. */
  getLocalBounds(): Rect {
    const { x, y, width, height } = this.placed.getLocalBounds();
    return { x, y, width, height };
  }

  /** The node's own area, or the bounds where it has none, in stage coordinates. */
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

  /** Is the point (own coordinates) on this node itself? */
  containsPoint(x: number, y: number): boolean {
    const sized = this.width > 0 || this.height > 0;
    return rectContains(
      sized ? { x: 0, y: 0, width: this.width, height: this.height } : this.getLocalBounds(),
      x,
      y,
    );
  }

  /** The topmost node under a point of the parent's coordinates that takes pointer events, or null. */
  hitTest(x: number, y: number): Node | null {
    if (!this.touchEnabled && !this.touchChildren) return null;
    this.view.updateLocalTransform();
    const local = transformPoint(
      scratchMatrix.copyFrom(this.view.localTransform).invert(),
      x,
      y,
      new Point(),
    );
    if (this._scrollRect && !rectContains(this._scrollRect, local.x, local.y)) return null;
    const first = this.hitTestFirst && !this.touchThrough;
    if (first && !this.containsPoint(local.x, local.y)) return null;
    if (this.touchChildren) {
      for (const child of this.childrenTopDown()) {
        const hit = child.destroyed || !child.visible ? null : child.hitTest(local.x, local.y);
        if (hit) return hit;
      }
    }
    if (!this.touchEnabled || this.touchThrough) return null;
    return first || this.containsPoint(local.x, local.y) ? this : null;
  }

  /** Leaves the parent and takes its children with it. */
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

  /** Children as they are drawn, the topmost first. */
  private childrenTopDown(): Node[] {
    this.view.sortChildren();
    const list: Node[] = [];
    for (let i = this.view.children.length - 1; i >= 0; i--) {
      const node = nodesByView.get(this.view.children[i]);
      if (node) list.push(node);
    }
    return list;
  }

  /** What a subclass draws itself, and the clip, come first in the view: children lie above them. */
  private placeView(child: Node, index: number): void {
    const next = this._children[index + 1];
    this.view.addChildAt(child.view, next ? this.view.getChildIndex(next.view) : this.view.children.length);
  }

  private detachChild(child: Node): void {
    this._children.splice(this._children.indexOf(child), 1);
    this.view.removeChild(child.view);
  }

  private setParent(parent: Node | null): void {
    this.parent = parent;
    const stage = parent?.stage ?? null;
    if (this.stage && this.stage !== stage) this.changeStage(null);
    if (stage && !this.stage) this.changeStage(stage);
  }

  private changeStage(stage: Stage | null): void {
    this.stage = stage;
    if (stage) this.onAddToStage();
    else this.onRemoveFromStage();
    for (const child of [...this._children]) {
      // A hook may have moved the child meanwhile.
      if (child.parent === this && child.stage !== stage) child.changeStage(stage);
    }
  }

  /** From own coordinates to the stage's. */
  private getStageMatrix(): Matrix {
    const matrix = new Matrix();
    for (let node: Node | null = this; node && node !== this.stage; node = node.parent) {
      const { placed } = node;
      placed.updateLocalTransform();
      matrix.prepend(placed.localTransform);
    }
    return matrix;
  }

  // Unused so far: for panels that are built in code, not in `content/screens`.
  /** Drawn as one picture of its own, in which "erase" cuts holes. What changes on the node still shows. */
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
    const lower = this._children[low];
    this.setChildIndex(this._children[high], low);
    this.setChildIndex(lower, high);
  }
}

const scratchMatrix = new Matrix();

const cachedNodes = new Set<Node>();
/** Before each picture: the renderer does not notice by itself what changes inside. */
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
