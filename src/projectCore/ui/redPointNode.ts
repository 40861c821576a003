// One node of the tree of badges. It is red by itself or through a child; a change climbs only as far as it changes
// something.

import { Node } from '../../engine/display/node';
import { type RedNode, RedPointManager, VIEW_KEY } from '../../framework/services/redPointManager';

/** A view whose visibility follows the node. */
export interface RedView {
  visible: boolean;
  destroyed?: boolean;
  isDisposed?: boolean;
}
type Callback = (red: boolean) => void;

interface BindItem {
  viewNode: RedView | null;
  callback: Callback | null;
  removeIfDestroyed: boolean;
}

const isDestroyed = (view: RedView | null): boolean =>
  !view || view.destroyed === true || view.isDisposed === true;

export class RedPointNode extends Node implements RedNode {
  // Without initialisers: `init` of a subclass runs inside this constructor and may already set them.
  private _nodeId?: number;
  private _selfShowRed?: boolean;
  private _childRedCount?: number;
  private _bindItemList?: BindItem[];

  constructor() {
    super();
    this.init();
  }

  init(): void {
    this.setListeners(true);
    this.refreshRedStatus();
  }
  /** Switches `refreshRedStatus` on or off for the events that matter to the node. */
  setListeners(_on: boolean): void {}
  /** Computes the node's own flag anew and sets it. */
  refreshRedStatus(): void {}
  canShowRed(): boolean {
    return true;
  }

  get nodeId(): number {
    return this._nodeId as number;
  }
  _setNodeId(id: number): void {
    this._nodeId = id;
  }
  get needShowRed(): boolean {
    return this.canShowRed() && (this._selfShowRed === true || (this._childRedCount ?? 0) > 0);
  }

  setSelfRedStatus(red: boolean): void {
    if ((this._selfShowRed ?? false) === red) return;
    this.change(() => {
      this._selfShowRed = red;
    });
  }

  override addChildAt<T extends Node>(child: T, index: number): T {
    const added = super.addChildAt(child, index);
    if (added.parent === this) this.afterAddNode(added);
    return added;
  }
  override removeChild<T extends Node>(child: T): T {
    const held = child.parent === this;
    const removed = super.removeChild(child);
    if (held) this.afterRemoveNode(removed);
    return removed;
  }
  afterAddNode(child: Node): void {
    if (child instanceof RedPointNode && child.needShowRed) this.count(1);
  }
  afterRemoveNode(child: Node): void {
    if (child instanceof RedPointNode && child.needShowRed) this.count(-1);
  }
  _childChangeRedStatus(child: RedPointNode): void {
    this.count(child.needShowRed ? 1 : -1);
  }

  /** At most one node holds a view. */
  addRedViewItem(view: RedView | null, callback: Callback | null = null, removeIfDestroyed = true): void {
    RedPointManager.instance.unbindViewNode(view);
    this.removeRedViewItem(view);
    const item: BindItem = { viewNode: view, callback, removeIfDestroyed };
    // Views that are gone are forgotten here: a node that never changes would keep them all.
    const kept = this._bindItemList?.filter(
      (each) => !(each.removeIfDestroyed && isDestroyed(each.viewNode)),
    );
    this._bindItemList = [...(kept ?? []), item];
    if (!isDestroyed(view)) (view as any)[VIEW_KEY] = this._nodeId;
    this.updateBindItem(item);
  }
  removeRedViewItem(view: RedView | null): void {
    if (view && (view as any)[VIEW_KEY] === this._nodeId) (view as any)[VIEW_KEY] = -1;
    this._bindItemList = this._bindItemList?.filter((item) => item.viewNode !== view);
  }

  onSelfStatusChange(): void {
    for (const item of [...(this._bindItemList ?? [])].reverse()) {
      if (isDestroyed(item.viewNode) && item.removeIfDestroyed) {
        this._bindItemList = this._bindItemList!.filter((each) => each !== item);
      } else this.updateBindItem(item);
    }
  }

  override destroy(children = true): void {
    this.setListeners(false);
    super.destroy(children);
  }

  updateBindItem({ viewNode, callback, removeIfDestroyed }: BindItem): void {
    const red = this.needShowRed;
    if (!isDestroyed(viewNode)) viewNode!.visible = red;
    else if (removeIfDestroyed) return;
    callback?.(red);
  }
  notifyStatusChange(): void {
    this.onSelfStatusChange();
    if (this.parent instanceof RedPointNode) this.parent._childChangeRedStatus(this);
  }

  private count(by: number): void {
    this.change(() => {
      this._childRedCount = (this._childRedCount ?? 0) + by;
    });
  }
  private change(make: () => void): void {
    const before = this.needShowRed;
    make();
    if (this.needShowRed !== before) this.notifyStatusChange();
  }
}
