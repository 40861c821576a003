// For screens that highlight an object. It darkens the stage except for a cutout, which follows its target.

import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { Node, type XYLike } from '../../engine/display/node';
import { ShapeNode } from '../../engine/display/shapeNode';
import { LayerManager } from '../../framework/panels/layerManager';

interface Area {
  x: number;
  y: number;
  width: number;
  height: number;
}
type Target = Node | Area;
interface Edges {
  left: number;
  top: number;
  right: number;
  bottom: number;
}
type ChangeCallback = (left: number, top: number, right: number, bottom: number) => void;
/** Replaces the default layout of the decoration. */
type LayoutFunction = (
  view: Node,
  left: number,
  top: number,
  right: number,
  bottom: number,
  borderX: number,
  borderY: number,
) => void;

interface Decoration {
  view: Node;
  /** How far the view extends beyond the cutout, horizontally and vertically. */
  borderX: number;
  borderY: number;
  layout: LayoutFunction | null;
}

/** How the cutout is defined: by margins around the target, or as a rectangle within it. */
const MaskMethod = { MARGINS: 0, RECTANGLE: 1 } as const;

const NO_EDGES: Edges = { left: 0, top: 0, right: 0, bottom: 0 };

export class NewbieMaskView extends Node implements IFrameListener {
  private _method: number = MaskMethod.MARGINS;
  private _target: Target | null = null;
  /** Margins or edges that the caller has set, depending on the method. */
  private _edges = NO_EDGES;
  private readonly _shape = new ShapeNode();
  private _mustRedraw = true;
  private _drawnKey = '';
  private _cutout = NO_EDGES;
  /** Object around the cutout, such as a frame. */
  private _decoration: Decoration | null = null;
  private _onChange: ChangeCallback | null = null;

  constructor() {
    super();
    this.width = LayerManager.instance.logicWidth;
    this.height = LayerManager.instance.logicHeight;
    this.touchEnabled = true;
    this._shape.touchEnabled = true;
    this._shape.alpha = 0.5;
    this.addChild(this._shape);
  }

  /** Darkens everything but the target, or a part of it. `method` is a value of `MaskMethod`. */
  bindTargetDisplayObjectMask(
    method: number,
    target: Target,
    left = 0,
    top = 0,
    right = 0,
    bottom = 0,
  ): void {
    this._method = method;
    this._target = target;
    this._edges = { left, top, right, bottom };
    this._mustRedraw = true;
    this.updateMaskPos();
    this.visible = true;
    EnterFrameDispatcher.instance.on(this);
  }
  clearBindTarget(): void {
    this.visible = false;
    this._target = null;
    EnterFrameDispatcher.instance.off(this);
  }
  onEnterFrame(): void {
    this.updateMaskPos();
  }

  changeShapeAlpha(alpha: number): this {
    this._shape.alpha = alpha;
    return this;
  }
  /** Sets the decoration. */
  setMaskArenaExtView(view: Node, borderX = 0, borderY = 0, layout: LayoutFunction | null = null): void {
    this.clearExtView();
    this._decoration = { view, borderX, borderY, layout };
    this._mustRedraw = true;
  }
  /** Removes the decoration. */
  clearExtView(): void {
    this._decoration?.view.destroy();
    this._decoration = null;
  }
  showMask(isVisible: boolean): void {
    this._shape.visible = isVisible;
    if (this._decoration) this._decoration.view.visible = isVisible;
  }
  /** Sets a function that gets the edges of the cutout on the stage whenever it changes. */
  setMaskArenaChangeCallback(callback: ChangeCallback | null): void {
    this._onChange = callback;
  }
  /** Returns whether a point of the stage is in the cutout. */
  checkMaskPos(x: number, y: number): boolean {
    const point = this.globalToLocalEx(x, y);
    const { left, top, right, bottom } = this._cutout;
    return point.x >= left && point.x <= right && point.y >= top && point.y <= bottom;
  }
  getNewbieLayer(): Node {
    return LayerManager.instance.get2dLayerByType('newbie');
  }
  override destroy(children = true): void {
    this._onChange = null;
    EnterFrameDispatcher.instance.off(this);
    this.clearExtView();
    super.destroy(children);
  }

  private toLocalPoint(target: Node, x: number, y: number): XYLike {
    const stage = target.localToGlobalEx(x, y);
    return this.globalToLocalEx(stage.x, stage.y);
  }
  /** Returns the edges of the cutout, or null if the target was destroyed. */
  private getCutout(): Edges | null {
    const target = this._target;
    if (!target) return NO_EDGES;
    if (target instanceof Node && target.destroyed) return null;
    const { left, top, right, bottom } = this._edges;
    // Corners relative to the target's top left corner.
    const hasMargins = this._method === MaskMethod.MARGINS;
    const endX = hasMargins ? target.width + right : right;
    const endY = hasMargins ? target.height + bottom : bottom;
    const toLocal = (x: number, y: number): XYLike =>
      target instanceof Node ? this.toLocalPoint(target, x, y) : { x: target.x + x, y: target.y + y };
    const start = toLocal(left, top);
    const end = toLocal(endX, endY);
    // The caller may have given the corners in reverse order.
    return {
      left: Math.min(start.x, end.x),
      top: Math.min(start.y, end.y),
      right: Math.max(start.x, end.x),
      bottom: Math.max(start.y, end.y),
    };
  }

  updateMaskPos(): void {
    const cutout = this.getCutout();
    if (!cutout) return;
    const { logicWidth, logicHeight } = LayerManager.instance;
    const { left, top, right, bottom } = cutout;
    const key = [
      Math.floor(left),
      Math.floor(top),
      Math.ceil(right - left),
      Math.ceil(bottom - top),
      logicWidth,
      logicHeight,
    ].join();
    if (!this._mustRedraw && key === this._drawnKey) return;
    this._mustRedraw = false;
    this._drawnKey = key;
    this._cutout = cutout;
    this.drawMask(cutout);
    this.placeDecoration(cutout);
    if (!this._onChange) return;
    const topLeft = this.localToGlobalEx(left, top);
    const bottomRight = this.localToGlobalEx(right, bottom);
    this._onChange(topLeft.x, topLeft.y, bottomRight.x, bottomRight.y);
  }

  /** Darkens everything around the cutout. */
  private drawMask({ left, top, right, bottom }: Edges): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    const layer = this.getNewbieLayer();
    const start = this.toLocalPoint(layer, 0, 0);
    const end = this.toLocalPoint(layer, logicWidth, logicHeight);
    const x0 = Math.floor(start.x);
    const y0 = Math.floor(start.y);
    const x1 = Math.ceil(end.x);
    const y1 = Math.ceil(end.y);
    // Four rectangles that don't overlap, because overlaps would be darker.
    const rectangles: Edges[] = [
      { left: x0, top: y0, right: left, bottom },
      { left, top: y0, right: x1, bottom: top },
      { left: right, top, right: x1, bottom: y1 },
      { left: x0, top: bottom, right, bottom: y1 },
    ];
    this._shape.clear();
    for (const area of rectangles) {
      const width = Math.max(0, area.right - area.left);
      const height = Math.max(0, area.bottom - area.top);
      this._shape.drawRect(area.left, area.top, width, height, { color: '#000000' });
    }
  }

  private placeDecoration({ left, top, right, bottom }: Edges): void {
    if (!this._decoration) return;
    const { view, borderX, borderY, layout } = this._decoration;
    if (view.parent !== this) this.addChild(view);
    if (layout) {
      layout(view, left, top, right, bottom, borderX, borderY);
      return;
    }
    view.x = left - borderX;
    view.y = top - borderY;
    view.width = right - left + 2 * borderX;
    view.height = bottom - top + 2 * borderY;
  }
}
