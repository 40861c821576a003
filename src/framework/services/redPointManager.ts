// The tree of badges by id. What a node shows is the node's own affair.

import type { Node } from '../../engine/display/node';

/** Written on a bound view: the id of the node that holds it, -1 for none. */
export const VIEW_KEY = '__view_red_pt_node_key__';

export interface RedNode extends Node {
  readonly nodeId: number;
  _setNodeId(id: number): void;
  removeRedViewItem(view: unknown): void;
}

export class RedPointManager {
  static readonly instance = new RedPointManager();
  private readonly _nodes = new Map<number, RedNode>();
  private _idOf = (type: number, _subId?: number): number => type;

  /** The rule by which a type and a sub id name a node. */
  setDefaultType2IdFunc(rule: (type: number, subId?: number) => number): void {
    this._idOf = rule;
  }
  getFinalIdByTypeId(type: number, subId?: number): number {
    return this._idOf(type, subId);
  }

  /** -1 for a node without parent. */
  registerRedNode(id: number, node: RedNode, parentId: number): void {
    node._setNodeId(id);
    this._nodes.set(id, node);
    if (parentId >= 0) this._nodes.get(parentId)?.addChild(node);
  }
  getRedNode<T extends RedNode = any>(id: number): T | null {
    return (this._nodes.get(id) as T) ?? null;
  }

  unbindViewNode(view: any): void {
    const id = view?.[VIEW_KEY];
    if (typeof id === 'number' && id >= 0) this._nodes.get(id)?.removeRedViewItem(view);
  }

  // Unused so far: for badges that are known by type and sub id.
  getSubRedNode<T extends RedNode = any>(type: number, subId: number): T | null {
    return this.getRedNode<T>(this._idOf(type, subId));
  }
}
