// Keeps nodes at their distance from an edge, a corner or the middle of the screen when its size changes.

import type { Node } from '../../engine/display/node';
import { LayerManager } from './layerManager';

/** Places as on a number pad read from the top: 1 left above, 5 the middle, 9 right below. */
export type GridType = 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9;

interface GridEntry {
  type: GridType;
  width: number;
  height: number;
}

export class UIGridManager {
  static readonly instance = new UIGridManager();
  private readonly _held = new Map<Node, GridEntry>();
  private _listening = false;

  addGridObject(node: Node, type: GridType): void {
    const { logicWidth, logicHeight, originWidth, originHeight, stage } = LayerManager.instance;
    if (!this._listening) {
      this._listening = true;
      stage.on('resize', this.onResize, this);
    }
    if (!this._held.has(node)) node.bindDisposable({ dispose: () => this._held.delete(node) });
    // Places are meant for the design size: bring them to the present one.
    this._held.set(node, { type, width: originWidth, height: originHeight });
    this.move(node, logicWidth, logicHeight);
  }

  private onResize(): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    for (const node of this._held.keys()) this.move(node, logicWidth, logicHeight);
  }

  private move(node: Node, width: number, height: number): void {
    const held = this._held.get(node)!;
    node.x += ((width - held.width) * ((held.type - 1) % 3)) / 2;
    node.y += ((height - held.height) * Math.floor((held.type - 1) / 3)) / 2;
    held.width = width;
    held.height = height;
  }

  // Unused so far: for nodes that move no more. Destroyed ones are forgotten by themselves.
  removeGridObject(node: Node): void {
    this._held.delete(node);
  }
}
