import type { Node } from '../../engine/display/node';

/**
 * Property that stores the badge's node ID on a bound view, or -1. With it, the view can be unbound without a search
 * through all nodes.
 */
export const VIEW_KEY = '__view_red_pt_node_key__';

/** A view that is visible while its node needs a badge. */
export interface BadgeView {
  visible: boolean;
  destroyed?: boolean;
  isDisposed?: boolean;
  [VIEW_KEY]?: number;
}

export interface BadgeNode extends Node {
  readonly nodeId: number;
  _setNodeId(id: number): void;
  removeRedViewItem(view: BadgeView | null): void;
}

/** Tree of notification badges, by node ID. */
export class RedPointManager {
  static readonly instance = new RedPointManager();
  private readonly _nodes = new Map<number, BadgeNode>();
  private _getNodeId = (type: number, _subId?: number): number => type;

  /** Sets the function that returns the node ID for a type of badge, or for one of its instances, such as a hero. */
  setDefaultType2IdFunc(getNodeId: (type: number, subId?: number) => number): void {
    this._getNodeId = getNodeId;
  }
  getFinalIdByTypeId(type: number, subId?: number): number {
    return this._getNodeId(type, subId);
  }

  /** Adds a node to the tree. `parentId` is -1 for a root. */
  registerRedNode(id: number, node: BadgeNode, parentId: number): void {
    node._setNodeId(id);
    this._nodes.set(id, node);
    if (parentId >= 0) this._nodes.get(parentId)?.addChild(node);
  }
  getRedNode<T extends BadgeNode>(id: number): T | null {
    return (this._nodes.get(id) as T) ?? null;
  }

  unbindViewNode(view: BadgeView | null): void {
    const id = view?.[VIEW_KEY];
    if (id !== undefined && id >= 0) this._nodes.get(id)?.removeRedViewItem(view);
  }

  // All below is unused so far, meant for badges that are identified by type and sub-ID.
  getSubRedNode<T extends BadgeNode>(type: number, subId: number): T | null {
    return this.getRedNode<T>(this._getNodeId(type, subId));
  }
}
