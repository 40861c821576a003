// Which modules there are, which are open, and the rules by which they open and close.

import { AppEventDispatcher } from '../base/events';
import type { BaseModule, ChildModuleData } from './baseModule';

export const ModuleEvent = {
  OPEN: 'GME_openModule',
  CLOSE: 'GME_closeModule',
  SHOW_CHILD: 'GME_showChildModule',
  HIDE_CHILD: 'GME_hideChildModule',
} as const;

export class BaseModuleCntlr<M extends BaseModule = BaseModule> {
  readonly moduleMap = new Map<number, M>();
  readonly moduleParentMap = new Map<number, number[]>();
  readonly openModuleMap = new Map<number, M>();
  private readonly _list: number[] = [];

  register(id: number, module: M | null): boolean {
    if (!module) return false;
    if (this.moduleMap.has(id)) {
      console.error(`模块view重复定义!moduleId:${id}`);
      return false;
    }
    this.moduleMap.set(id, module);
    return true;
  }
  addModuleParentData(id: number, parentId: number): void {
    const children = this.moduleParentMap.get(parentId);
    if (children) children.push(id);
    else this.moduleParentMap.set(parentId, [id]);
  }

  isOpen(id: number): boolean {
    return this.openModuleMap.has(id);
  }
  openModule(id: number, data: unknown, child: ChildModuleData | null): void {
    const module = this.moduleMap.get(id)!;
    this.openModuleMap.set(id, module);
    module.setChildModuleData(child);
    module.open(data);
  }
  closeModule(id: number): boolean {
    const module = this.openModuleMap.get(id);
    if (!module) return false;
    this.openModuleMap.delete(id);
    module.close();
    return true;
  }
  getAllOpenModuleIDs(keep: number[]): number[] {
    return [...this.openModuleMap.keys()].filter((id) => !keep.includes(id));
  }
  /** The same list at every call, filled anew. */
  getModuleList(): number[] {
    this._list.length = 0;
    this._list.push(...this.openModuleMap.keys());
    return this._list;
  }
}

/** The lobby is always there. */
export const LOBBY = 100;

export abstract class BaseModuleMgr<M extends BaseModule = BaseModule> extends AppEventDispatcher {
  abstract readonly $cntlr: BaseModuleCntlr<M>;
  protected abstract parentOf(module: M): number;

  openModule(id: number, data?: unknown, child: ChildModuleData | null = null): boolean {
    const module = this.getModule(id);
    if (!module) {
      console.warn(`尚未注册模块：${id}`);
      return false;
    }
    const parent = this.parentOf(module);
    if (parent > 0 && !this.isOpen(parent)) return this.openModule(parent, undefined, { moduleID: id, data });
    if (this.isOpen(id)) return true;
    if (!this.canOpenModule(id, data)) {
      this.onOpenModuleFail(id, data);
      return false;
    }
    this.$cntlr.openModule(id, data, child);
    return true;
  }

  closeModule(id: number): boolean {
    if (id === LOBBY) {
      console.log('大厅不能关闭');
      return false;
    }
    return this.$cntlr.closeModule(id);
  }

  /** Closes top-level modules; their children go with them. */
  closeModuleAll(keep: number[] = [LOBBY]): void {
    for (const id of this.$cntlr.getAllOpenModuleIDs(keep)) {
      if (this.getParentModuleId(id) === 0) this.closeModule(id);
    }
  }

  isOpen(id: number): boolean {
    return this.$cntlr.isOpen(id);
  }
  hasModule(id: number): boolean {
    return this.$cntlr.moduleMap.has(id);
  }
  getModule<T extends M = M>(id: number): T | null {
    return (this.$cntlr.moduleMap.get(id) as T) ?? null;
  }
  getModuleList(): number[] {
    return this.$cntlr.getModuleList();
  }
  canOpenModule(id: number, data: unknown): boolean {
    return this.getModule(id)?.canOpen(data) ?? false;
  }
  onOpenModuleFail(id: number, data: unknown): void {
    this.getModule(id)?.onOpenFail(data);
  }
  getChildModuleId(parentId: number): number[] | null {
    const children = this.$cntlr.moduleParentMap.get(parentId);
    return children ? [...children] : null;
  }
  /** 0 for a top-level module, -1 for an id that is not registered. */
  getParentModuleId(id: number): number {
    const module = this.getModule(id);
    return module ? this.parentOf(module) : -1;
  }
  /** Something is open besides this module and its parent. */
  hasOtherModule(id: number): boolean {
    const parent = this.getParentModuleId(id);
    return [...this.$cntlr.openModuleMap.keys()].some(
      (open) => open !== id && !(parent > 0 && open === parent),
    );
  }
}
