// For screens that highlight an object. It darkens the stage except for a cutout, which follows its target.

import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { Node } from '../../engine/display/node';
import { ShapeNode } from '../../engine/display/shapeNode';
import { LayerManager } from '../../framework/panels/layerManager';

interface Area {
  x: number;
  y: number;
  width: number;
  height: number;
}
type Target = Node | Area;
type Edges = [left: number, top: number, right: number, bottom: number];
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

/** How the cutout is defined: by margins around the target, or as a rectangle within it. */
const MaskMethod = { MARGINS: 0, RECTANGLE: 1 } as const;

export class NewbieMaskView extends Node implements IFrameListener {
  private _method: number = MaskMethod.MARGINS;
  private _target: Target | null = null;
  /** Margins or edges that the caller has set, depending on the method. */
  private _edges: Edges = [0, 0, 0, 0];
  private readonly _shape = new ShapeNode();
  private _mustRedraw = true;
  private _drawnKey = '';
  private _cutout: Edges = [0, 0, 0, 0];
  /** Object around the cutout, such as a frame. */
  private _decoration: Node | null = null;
  /** How far the decoration extends beyond the cutout, horizontally and vertically. */
  private _border: [number, number] = [0, 0];
  private _layoutDecoration: LayoutFunction | null = null;
  private _onChange: ((...edges: Edges) => void) | null = null;

  constructor() {
    super();
    this.width = LayerManager.instance.logicWidth;
    this.height = LayerManager.instance.logicHeight;
    this.touchEnabled = true;
    this._shape.touchEnabled = true;
    this._shape.alpha = 0.5;
    this.addChild(this._shape);
  }

  /** Darkens everything but the target, or a part of it. */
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
    this._edges = [left, top, right, bottom];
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
  setMaskArenaExtView(
    view: Node,
    borderX = 0,
    borderY = 0,
    layoutDecoration: LayoutFunction | null = null,
  ): void {
    this._decoration?.destroy();
    this._decoration = view;
    this._border = [borderX, borderY];
    this._layoutDecoration = layoutDecoration;
    this._mustRedraw = true;
  }
  clearExtView(): void {
    this._decoration?.destroy();
    this._decoration = null;
  }
  showMask(isVisible: boolean): void {
    this._shape.visible = isVisible;
    if (this._decoration) this._decoration.visible = isVisible;
  }
  setMaskArenaChangeCallback(callback: ((...edges: Edges) => void) | null): void {
    this._onChange = callback;
  }
  /** Returns whether a point of the stage is in the cutout. */
  checkMaskPos(x: number, y: number): boolean {
    const point = this.globalToLocalEx(x, y);
    const [left, top, right, bottom] = this._cutout;
    return point.x >= left && point.x <= right && point.y >= top && point.y <= bottom;
  }
  getNewbieLayer(): Node {
    return LayerManager.instance.get2dLayerByType('newbie');
  }
  override destroy(children = true): void {
    this._onChange = null;
    this._layoutDecoration = null;
    EnterFrameDispatcher.instance.off(this);
    this._decoration?.destroy();
    super.destroy(children);
  }

  private toLocalPoint(target: Node, x: number, y: number): [number, number] {
    const stage = target.localToGlobalEx(x, y);
    const localPoint = this.globalToLocalEx(stage.x, stage.y);
    return [localPoint.x, localPoint.y];
  }
  /** Returns the edges of the cutout, even if its corners were given in reverse order. */
  private getEdges(): Edges | null {
    const corners = this.getCorners();
    if (!corners) return null;
    const [x1, y1, x2, y2] = corners;
    return [Math.min(x1, x2), Math.min(y1, y2), Math.max(x1, x2), Math.max(y1, y2)];
  }
  private getCorners(): Edges | null {
    const target = this._target;
    if (!target) return [0, 0, 0, 0];
    if (target instanceof Node && target.destroyed) return null;
    const [left, top, right, bottom] = this._edges;
    // Corners relative to the target's top left corner.
    const hasMargins = this._method === MaskMethod.MARGINS;
    const endX = hasMargins ? target.width + right : right;
    const endY = hasMargins ? target.height + bottom : bottom;
    if (!(target instanceof Node)) return [target.x + left, target.y + top, target.x + endX, target.y + endY];
    return [...this.toLocalPoint(target, left, top), ...this.toLocalPoint(target, endX, endY)];
  }

  updateMaskPos(): void {
    const cutout = this.getEdges();
    if (!cutout) return;
    const { logicWidth, logicHeight } = LayerManager.instance;
    const [left, top, right, bottom] = cutout;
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
  private drawMask([left, top, right, bottom]: Edges): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    const layer = this.getNewbieLayer();
    const [x0, y0] = this.toLocalPoint(layer, 0, 0).map(Math.floor);
    const [x1, y1] = this.toLocalPoint(layer, logicWidth, logicHeight).map(Math.ceil);
    // Four rectangles that don't overlap, because overlaps would be darker.
    const rectangles: Edges[] = [
      [x0, y0, left, bottom],
      [left, y0, x1, top],
      [right, top, x1, y1],
      [x0, bottom, right, y1],
    ];
    this._shape.clear();
    for (const [startX, startY, endX, endY] of rectangles) {
      const width = Math.max(0, endX - startX);
      const height = Math.max(0, endY - startY);
      this._shape.drawRect(startX, startY, width, height, { color: '#000000' });
    }
  }

  private placeDecoration([left, top, right, bottom]: Edges): void {
    const view = this._decoration;
    if (!view) return;
    if (view.parent !== this) this.addChild(view);
    const [borderX, borderY] = this._border;
    if (this._layoutDecoration) {
      this._layoutDecoration(view, left, top, right, bottom, borderX, borderY);
      return;
    }
    view.x = left - borderX;
    view.y = top - borderY;
    view.width = right - left + 2 * borderX;
    view.height = bottom - top + 2 * borderY;
  }
}
