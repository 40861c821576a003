// One object of the display tree. A node owns a view of the renderer; all other code sees only the node.

import { Container, Point } from 'pixi.js';
import { AppEventDispatcher } from '../../framework/base/events';
import type { Stage } from './stage';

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

export class Node extends AppEventDispatcher {
  /** Takes pointer events itself. */
  touchEnabled = true;
  /** Its children take pointer events. */
  touchChildren = true;
  /** Lets a press through to what lies below, although a child may be hit. */
  touchThrough = false;
  /** A point outside this node's own area hits none of its children. */
  hitTestFirst = false;
  /** Own area for the hit test; 0 × 0 takes the area of what is drawn. */
  width = 0;
  height = 0;
  name = '';
  /** The stage this node is on, or null; kept by the tree itself. */
  stage: Stage | null = null;
  parent: Node | null = null;
  readonly children: Node[] = [];
  destroyed = false;

  constructor(readonly view: Container = new Container()) {
    super();
  }

  /** Called when the node enters or leaves the stage, parents before children. */
  onAddToStage?(): void;
  onRemoveFromStage?(): void;

  get x(): number {
    return this.view.x;
  }
  set x(value: number) {
    this.view.x = value;
  }
  get y(): number {
    return this.view.y;
  }
  set y(value: number) {
    this.view.y = value;
  }
  get scaleX(): number {
    return this.view.scale.x;
  }
  set scaleX(value: number) {
    this.view.scale.x = value;
  }
  get scaleY(): number {
    return this.view.scale.y;
  }
  set scaleY(value: number) {
    this.view.scale.y = value;
  }
  /** Degrees, clockwise. */
  get rotation(): number {
    return this.view.angle;
  }
  set rotation(value: number) {
    this.view.angle = value;
  }
  get anchorOffsetX(): number {
    return this.view.pivot.x;
  }
  set anchorOffsetX(value: number) {
    this.view.pivot.x = value;
  }
  get anchorOffsetY(): number {
    return this.view.pivot.y;
  }
  set anchorOffsetY(value: number) {
    this.view.pivot.y = value;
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

  localToGlobal(x: number, y: number, out: XYLike = new Point()): XYLike {
    return this.view.toGlobal({ x, y }, out as Point);
  }
}
