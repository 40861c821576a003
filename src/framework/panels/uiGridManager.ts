import type { Node } from '../../engine/display/node';
import { LayerManager } from './layerManager';

/** Anchor in a 3 × 3 grid, row by row: 1 is top left, 5 the centre, 9 bottom right. */
export type ScreenAnchor = 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9;

interface GridEntry {
  anchor: ScreenAnchor;
  width: number;
  height: number;
}

/** Keeps nodes at a fixed distance from an edge, a corner or the centre of the screen when it is resized. */
export class UIGridManager {
  static readonly instance = new UIGridManager();
  private readonly _entries = new Map<Node, GridEntry>();
  private _isListening = false;

  addGridObject(node: Node, anchor: ScreenAnchor): void {
    const { logicWidth, logicHeight, originWidth, originHeight, stage } = LayerManager.instance;
    if (!this._isListening) {
      this._isListening = true;
      stage.on('resize', this.onResize, this);
    }
    if (!this._entries.has(node)) node.bindDisposable({ dispose: () => this._entries.delete(node) });
    // Node positions are given for the design size, so convert them to the current size.
    this._entries.set(node, { anchor, width: originWidth, height: originHeight });
    this.updatePosition(node, logicWidth, logicHeight);
  }

  private onResize(): void {
    const { logicWidth, logicHeight } = LayerManager.instance;
    for (const node of this._entries.keys()) this.updatePosition(node, logicWidth, logicHeight);
  }

  private updatePosition(node: Node, width: number, height: number): void {
    const entry = this._entries.get(node)!;
    const column = (entry.anchor - 1) % 3;
    const row = Math.floor((entry.anchor - 1) / 3);
    // Nodes at the left and top don't move, those in the centre move by half of the change, and the others by all of it.
    node.x += ((width - entry.width) * column) / 2;
    node.y += ((height - entry.height) * row) / 2;
    entry.width = width;
    entry.height = height;
  }

  // All below is unused so far, meant for nodes that should stop moving. Destroyed nodes are removed automatically.
  removeGridObject(node: Node): void {
    this._entries.delete(node);
  }
}
