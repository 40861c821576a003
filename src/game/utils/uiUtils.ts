import type { FeatureId } from '../../base/ids';
import { UIComponent } from '../../engine/ui/uiComponent';
import { UIList } from '../../engine/ui/uiList';
import type { UIObject } from '../../engine/ui/uiObject';
import { GameModuleMgr } from '../registry/gameModuleMgr';

/**
 * Step of a path to a UI object: a property, an item of a list by its index or by the name of a visible child, a
 * child by name, or a function that returns an object.
 */
export type PathStep =
  string | { childindex: number | string } | { childname: string } | { func: string; params?: unknown };

export interface FoundTarget {
  target: UIObject | null;
  /** List that contains the target, or null. */
  list: UIList | null;
  index: number;
}
/** Children are members of their parent. */
const membersOf = (ui: UIObject) => ui as unknown as Record<string, UIObject | undefined>;
const NOT_FOUND: FoundTarget = { target: null, list: null, index: -1 };

/**
 * Returns the index of an item. With a name, it is the first item in which the child of this name is visible, or 0.
 */
function findItemIndex(list: UIList, indexOrName: number | string): number {
  const index = Number(indexOrName);
  if (!Number.isNaN(index)) return index;
  const isNameVisible = (item: UIObject): boolean => Boolean(membersOf(item)[indexOrName]?.visible);
  return Math.max(0, list.children.findIndex(isNameVisible));
}

/**
 * Follows the steps of a path from `root`. `controller` has the functions that steps can call. Skips calls of missing
 * functions, and list items of objects that aren't lists.
 */
export function resolvePath(
  root: UIObject | null,
  path: readonly PathStep[],
  controller: object | null = null,
): FoundTarget {
  let result: FoundTarget = { ...NOT_FOUND, target: root };
  for (const step of path) {
    const current = result.target;
    if (!current) return NOT_FOUND;
    if (typeof step === 'string') result = { ...NOT_FOUND, target: membersOf(current)[step] ?? null };
    else if ('childindex' in step) {
      if (!(current instanceof UIList)) continue;
      const index = findItemIndex(current, step.childindex);
      if (index >= current.children.length) return NOT_FOUND;
      result = { target: current.children[index], list: current, index };
    } else if ('childname' in step) {
      if (!(current instanceof UIComponent)) return NOT_FOUND;
      result = { ...NOT_FOUND, target: current.getChild(step.childname) };
    } else if ('func' in step) {
      const callback = (controller as Record<string, unknown> | null)?.[step.func];
      if (typeof callback === 'function')
        result = { ...NOT_FOUND, target: callback.call(controller, step.params) };
    } else break;
  }
  return result.target ? result : NOT_FOUND;
}

export const UIUtils = {
  getTarget: (root: UIObject, path: readonly PathStep[], controller: object | null = null): UIObject | null =>
    resolvePath(root, path, controller).target,
  /** Finds a UI object in the screen of an open module. `path` is a JSON array of steps. */
  getTargetFromModule(moduleId: FeatureId, path: string): UIObject | null {
    const cntlr = GameModuleMgr.me.$cntlr.moduleMap.get(moduleId)?.cntlr;
    const ui = cntlr?.ui;
    if (!path || !ui || ui.isDisposed) return null;
    return UIUtils.getTarget(ui, JSON.parse(path), cntlr);
  },
};
