import { AppEventDispatcher } from '../../base/events';
import { FeatureId } from '../../data/features';
import type { BaseModule, ChildModuleData } from './baseModule';

export const ModuleEvent = {
  OPEN: 'GME_openModule',
  CLOSE: 'GME_closeModule',
  GME_showChildModule: 'GME_showChildModule',
  GME_hideChildModule: 'GME_hideChildModule',
} as const;

/** Registry of modules, with their parents and the open ones. */
export class BaseModuleCntlr<M extends BaseModule = BaseModule> {
  readonly moduleMap = new Map<FeatureId, M>();
  /** IDs of the child modules, by the ID of their parent. */
  readonly moduleParentMap = new Map<FeatureId, FeatureId[]>();
  readonly openModuleMap = new Map<FeatureId, M>();
  private readonly _openIds: FeatureId[] = [];

  register(id: FeatureId, module: M | null): boolean {
    if (!module) return false;
    if (this.moduleMap.has(id)) {
      console.error(`模块view重复定义!moduleId:${id}`);
      return false;
    }
    this.moduleMap.set(id, module);
    return true;
  }
  addModuleParentData(id: FeatureId, parentId: FeatureId): void {
    const children = this.moduleParentMap.get(parentId);
    if (children) children.push(id);
    else this.moduleParentMap.set(parentId, [id]);
  }

  isOpen(id: FeatureId): boolean {
    return this.openModuleMap.has(id);
  }
  openModule(id: FeatureId, data: unknown, child: ChildModuleData | null): void {
    const module = this.moduleMap.get(id)!;
    this.openModuleMap.set(id, module);
    module.setChildModuleData(child);
    module.open(data);
  }
  closeModule(id: FeatureId): boolean {
    const module = this.openModuleMap.get(id);
    if (!module) return false;
    this.openModuleMap.delete(id);
    module.close();
    return true;
  }
  getAllOpenModuleIDs(excludedIds: FeatureId[]): FeatureId[] {
    return [...this.openModuleMap.keys()].filter((id) => !excludedIds.includes(id));
  }
  /** Returns a reused array. Copy it to keep it. */
  getModuleList(): FeatureId[] {
    this._openIds.length = 0;
    this._openIds.push(...this.openModuleMap.keys());
    return this._openIds;
  }
}

/** Registry of all modules, and the rules for opening and closing them. */
export abstract class BaseModuleMgr<M extends BaseModule = BaseModule> extends AppEventDispatcher {
  declare readonly eventTypes: Record<(typeof ModuleEvent)[keyof typeof ModuleEvent], FeatureId>;
  abstract readonly $cntlr: BaseModuleCntlr<M>;
  protected abstract parentOf(module: M): FeatureId | 0;

  openModule(id: FeatureId, data?: unknown, child: ChildModuleData | null = null): boolean {
    const module = this.getModule(id);
    if (!module) {
      console.warn(`尚未注册模块：${id}`);
      return false;
    }
    const parent = this.getModule(this.parentOf(module));
    const page = { moduleID: id, data };
    // The parent opens the page itself afterwards.
    if (parent && !parent.isOpen) return this.openModule(parent.moduleID, undefined, page);
    const isOpen = this.isOpen(id);
    if (!isOpen && !this.canOpenModule(id, data)) {
      this.onOpenModuleFail(id, data);
      return false;
    }
    if (parent) this.selectChild(parent, page);
    if (isOpen) module.reopen(data);
    // A parent that is still loading opens the page itself afterwards.
    else if (!parent?.isLoading) this.$cntlr.openModule(id, data, child);
    return true;
  }
  /**
   * Sets the page that opens inside `parent`, and `parent` as the page of its own parent. Closes the previous page if it
   * is still loading.
   */
  private selectChild(parent: M, page: ChildModuleData): void {
    const grandparent = this.getModule(this.parentOf(parent));
    if (grandparent) this.selectChild(grandparent, { moduleID: parent.moduleID });
    const previousPage = this.getModule(parent.child?.moduleID ?? 0);
    if (previousPage?.isLoading && previousPage.moduleID !== page.moduleID)
      this.closeModule(previousPage.moduleID);
    parent.setChildModuleData(page);
    // Moves a parent that is still loading to the front, and keeps its data.
    parent.reopen(undefined);
  }

  closeModule(id: FeatureId): boolean {
    if (id === FeatureId.Lobby) {
      console.log('大厅不能关闭');
      return false;
    }
    return this.$cntlr.closeModule(id);
  }

  /** Closes all top-level modules with their children, except `keptIds`. */
  closeModuleAll(keptIds: FeatureId[] = [FeatureId.Lobby]): void {
    for (const id of this.$cntlr.getAllOpenModuleIDs(keptIds)) {
      if (this.getParentModuleId(id) === 0) this.closeModule(id);
    }
  }

  isOpen(id: FeatureId): boolean {
    return this.$cntlr.isOpen(id);
  }
  hasModule(id: FeatureId): boolean {
    return this.$cntlr.moduleMap.has(id);
  }
  getModule<T extends M = M>(id: FeatureId | 0): T | null {
    return (this.$cntlr.moduleMap.get(id as FeatureId) as T) ?? null;
  }
  /** Returns the IDs of all open modules in a reused array. */
  getModuleList(): FeatureId[] {
    return this.$cntlr.getModuleList();
  }
  canOpenModule(id: FeatureId, data: unknown): boolean {
    return this.getModule(id)?.canOpen(data) ?? false;
  }
  onOpenModuleFail(id: FeatureId, data: unknown): void {
    this.getModule(id)?.onOpenFail(data);
  }
  /** Returns 0 for a top-level module, and -1 for an ID that isn't registered. */
  getParentModuleId(id: FeatureId): number {
    const module = this.getModule(id);
    return module ? this.parentOf(module) : -1;
  }
  /** Returns true if any module is open besides this one and its parent. */
  hasOtherModule(id: FeatureId): boolean {
    const parentId = this.getParentModuleId(id);
    return [...this.$cntlr.openModuleMap.keys()].some((openId) => openId !== id && openId !== parentId);
  }

  // All below is unused so far, meant for screens that list their pages.
  getChildModuleId(parentId: FeatureId): FeatureId[] | null {
    const children = this.$cntlr.moduleParentMap.get(parentId);
    return children ? [...children] : null;
  }
}
