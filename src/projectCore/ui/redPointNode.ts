import { Node } from '../../engine/display/node';
import {
  type BadgeNode,
  type BadgeView,
  RedPointManager,
  VIEW_KEY,
} from '../../framework/services/redPointManager';

type Callback = (needsBadge: boolean) => void;

/** A view that shows the badge of a node. */
interface BadgeBinding {
  viewNode: BadgeView | null;
  callback: Callback | null;
  /** Whether the binding ends when the view is destroyed. Otherwise, `callback` is still called. */
  removeIfDestroyed: boolean;
}

const isDestroyed = (view: BadgeView | null): boolean =>
  !view || view.destroyed === true || view.isDisposed === true;

const hasEnded = ({ viewNode, removeIfDestroyed }: BadgeBinding): boolean =>
  removeIfDestroyed && isDestroyed(viewNode);

/**
 * Node in the tree of notification badges. A node needs a badge ("red point") by itself or because of a child. Parents
 * are only notified if the result changes.
 */
export class RedPointNode extends Node implements BadgeNode {
  private _nodeId?: number;
  private _selfShowRed = false;
  private _childRedCount = 0;
  private _bindItemList: BadgeBinding[] = [];

  constructor() {
    super();
    this.init();
  }

  /** Called by the constructor. Subclasses whose methods need their own fields must override it. */
  init(): void {
    this.setListeners(true);
    this.refreshRedStatus();
  }
  /** Adds or removes `refreshRedStatus` as a listener of the events that affect the node. */
  setListeners(_isOn: boolean): void {}
  /** Computes the node's own state. */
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
    return this.canShowRed() && (this._selfShowRed || this._childRedCount > 0);
  }

  setSelfRedStatus(needsBadge: boolean): void {
    if (this._selfShowRed === needsBadge) return;
    this.applyChange(() => {
      this._selfShowRed = needsBadge;
    });
  }

  override addChildAt<T extends Node>(child: T, index: number): T {
    const addedChild = super.addChildAt(child, index);
    if (addedChild.parent === this) this.afterAddNode(addedChild);
    return addedChild;
  }
  override removeChild<T extends Node>(child: T): T {
    const isChild = child.parent === this;
    const removedChild = super.removeChild(child);
    if (isChild) this.afterRemoveNode(removedChild);
    return removedChild;
  }
  afterAddNode(child: Node): void {
    if (child instanceof RedPointNode && child.needShowRed) this.addToRedCount(1);
  }
  afterRemoveNode(child: Node): void {
    if (child instanceof RedPointNode && child.needShowRed) this.addToRedCount(-1);
  }
  _childChangeRedStatus(child: RedPointNode): void {
    this.addToRedCount(child.needShowRed ? 1 : -1);
  }

  /** Binds a view to this node. A view is bound to at most one node. */
  addRedViewItem(view: BadgeView | null, callback: Callback | null = null, removeIfDestroyed = true): void {
    RedPointManager.instance.unbindViewNode(view);
    this.removeRedViewItem(view);
    const item: BadgeBinding = { viewNode: view, callback, removeIfDestroyed };
    // Remove destroyed views here, because a node that never changes would collect them.
    const remainingItems = this._bindItemList.filter((other) => !hasEnded(other));
    this._bindItemList = [...remainingItems, item];
    if (view && !isDestroyed(view)) view[VIEW_KEY] = this._nodeId;
    this.updateBindItem(item);
  }
  removeRedViewItem(view: BadgeView | null): void {
    if (view && view[VIEW_KEY] === this._nodeId) view[VIEW_KEY] = -1;
    this._bindItemList = this._bindItemList.filter((item) => item.viewNode !== view);
  }

  /** Updates the bound views, the latest first. */
  onSelfStatusChange(): void {
    for (const item of [...this._bindItemList].reverse()) {
      if (hasEnded(item)) this._bindItemList = this._bindItemList.filter((other) => other !== item);
      else this.updateBindItem(item);
    }
  }

  override destroy(children = true): void {
    this.setListeners(false);
    super.destroy(children);
  }

  updateBindItem(item: BadgeBinding): void {
    if (hasEnded(item)) return;
    const { viewNode, callback } = item;
    const needsBadge = this.needShowRed;
    if (!isDestroyed(viewNode)) viewNode!.visible = needsBadge;
    callback?.(needsBadge);
  }
  notifyStatusChange(): void {
    this.onSelfStatusChange();
    if (this.parent instanceof RedPointNode) this.parent._childChangeRedStatus(this);
  }

  private addToRedCount(delta: number): void {
    this.applyChange(() => {
      this._childRedCount += delta;
    });
  }
  private applyChange(update: () => void): void {
    const wasBadgeShown = this.needShowRed;
    update();
    if (this.needShowRed !== wasBadgeShown) this.notifyStatusChange();
  }
}
