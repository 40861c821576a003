import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { type BadgeView, RedPointManager } from '../../framework/services/redPointManager';
import { RedPointNode } from '../../projectCore/ui/redPointNode';
import { serviceOf, toggleListeners } from '../registry/serviceMgr';
import { oncePerFrame } from '../utils/timers';
import type { Badge } from './badge';
import { type BadgeName, badges } from './badges';

/** IDs of the badges: their positions in the table. Many names call a badge a red point. */
export const RedPointTypeIds = Object.fromEntries(
  Object.keys(badges).map((name, id) => [name, id]),
) as Record<BadgeName, number>;
const nodeIdOf = (name: BadgeName, instanceId?: number): number =>
  RedPointManager.instance.getFinalIdByTypeId(RedPointTypeIds[name], instanceId);

/** Passed as the parent of badges at the top of the tree. */
const NO_PARENT = -1;

/** Badge with its own condition, which is checked after events and at intervals. */
class BadgeLeaf extends RedPointNode implements IFrameListener {
  private readonly scheduleRefresh = oncePerFrame(() => this.refreshRedStatus());

  constructor(
    private readonly _badge: Extract<Badge, { isActive: unknown }>,
    private readonly _instanceId: number,
  ) {
    super();
    toggleListeners(_badge.events, 'on', this.scheduleRefresh, this);
    serviceOf('ModuleOpenService').on('MOE_NEW_MODULE_OPEN', this.scheduleRefresh, this);
    if (_badge.intervalMs) EnterFrameDispatcher.instance.addTimeListener(this, _badge.intervalMs);
    this.scheduleRefresh();
  }
  /** Does nothing, because the base class calls this before `_badge` is set. The constructor starts the updates. */
  override init(): void {}

  onEnterFrame(): void {
    this.scheduleRefresh();
  }
  override refreshRedStatus(): void {
    this.setSelfRedStatus(this.isShowRed());
  }
  /** Returns whether the player has something to do, and can already open all screens on the way there. */
  isShowRed(): boolean {
    const { path, isActive } = this._badge;
    const screenIds = typeof path === 'function' ? path(this._instanceId) : path;
    return (
      screenIds.every((id) => serviceOf('ModuleOpenService').tryModuleOpen(id)) && isActive(this._instanceId)
    );
  }
}

/** Creates the nodes of a badge, one for each instance. The nodes of its parent must exist. */
function addNodes(name: BadgeName): void {
  const badge = badges[name];
  const { parent } = badge;
  // Undefined stands for the only node of a badge without separate instances.
  for (const instanceId of badge.instanceIds?.() ?? [undefined]) {
    const node = badge.isActive ? new BadgeLeaf(badge, instanceId ?? 0) : new RedPointNode();
    const parentId = parent ? nodeIdOf(parent, badge.parentInstanceId?.(instanceId ?? 0)) : NO_PARENT;
    RedPointManager.instance.registerRedNode(nodeIdOf(name, instanceId), node, parentId);
  }
}

/** Badges form a tree: a red badge also marks all buttons that lead to it. */
export const RedPointInitNavigator = {
  /** Builds the badge tree. Called once, after all services have started. */
  init(): void {
    // The numbers can't collide, because there are fewer than 1000 badge types.
    RedPointManager.instance.setDefaultType2IdFunc((type, instanceId) =>
      instanceId === undefined ? type : 1_000_000 * instanceId + 1000 * type,
    );
    const addedNames = new Set<BadgeName>();
    const addAfterParent = (name: BadgeName): void => {
      if (addedNames.has(name)) return;
      addedNames.add(name);
      const { parent } = badges[name];
      if (parent) addAfterParent(parent);
      addNodes(name);
    };
    for (const name of Object.keys(badges) as BadgeName[]) addAfterParent(name);
  },
};

export const isBadgeActive = (name: BadgeName): boolean =>
  RedPointManager.instance.getRedNode<RedPointNode>(nodeIdOf(name))?.needShowRed ?? false;

/**
 * Shows the view while the badge is red. Pass `instanceId` if each instance has a separate badge. Without a name the
 * view stays hidden.
 */
export function bindBadge(
  view: BadgeView | null | undefined,
  name?: BadgeName | '' | null,
  instanceId?: number,
): void {
  if (!view) return;
  view.visible = false;
  RedPointManager.instance.unbindViewNode(view);
  if (name)
    RedPointManager.instance.getRedNode<RedPointNode>(nodeIdOf(name, instanceId))?.addRedViewItem(view);
}
