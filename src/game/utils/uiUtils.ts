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
/** Result for an object that isn't an item of a list. */
const withoutList = (target: UIObject | null | undefined): FoundTarget => ({
  target: target ?? null,
  list: null,
  index: -1,
});

/** Finds an item by its index. With a name, it is the first item in which the child of this name is visible, or 0. */
function findItem(list: UIList, indexOrName: number | string): FoundTarget {
  let index = Number(indexOrName);
  if (Number.isNaN(index)) {
    const isNameVisible = (item: UIObject): boolean => Boolean(membersOf(item)[indexOrName]?.visible);
    index = Math.max(0, list.children.findIndex(isNameVisible));
  }
  return { target: list.children[index] ?? null, list, index };
}

/** Follows one step of a path. Returns `from` if the step is skipped, and null for unknown steps. */
function followStep(from: FoundTarget, step: PathStep, controller: object | null): FoundTarget | null {
  const object = from.target!;
  if (typeof step === 'string') return withoutList(membersOf(object)[step]);
  if ('childindex' in step) return object instanceof UIList ? findItem(object, step.childindex) : from;
  if ('childname' in step)
    return withoutList(object instanceof UIComponent ? object.getChild(step.childname) : null);
  if (!('func' in step)) return null;
  const method = (controller as Record<string, unknown> | null)?.[step.func];
  return typeof method === 'function' ? withoutList(method.call(controller, step.params)) : from;
}

/**
 * Follows the steps of a path from `root`, up to the first unknown one. `controller` has the functions that steps can
 * call. Skips calls of missing functions, and list items of objects that aren't lists.
 */
export function resolvePath(
  root: UIObject | null,
  path: readonly PathStep[],
  controller: object | null = null,
): FoundTarget {
  let result = withoutList(root);
  for (const step of path) {
    const next = result.target && followStep(result, step, controller);
    if (!next) break;
    result = next;
  }
  return result.target ? result : withoutList(null);
}

export const UIUtils = {
  getTarget: (root: UIObject, path: readonly PathStep[], controller: object | null = null): UIObject | null =>
    resolvePath(root, path, controller).target,
  /**
   * Finds a UI object in the screen of an open module. `path` is a JSON array of steps, such as
   * `["list_goods", {"childindex": 0}, "btn_buy"]`.
   */
  getTargetFromModule(moduleId: FeatureId, path: string): UIObject | null {
    const cntlr = GameModuleMgr.me.$cntlr.moduleMap.get(moduleId)?.cntlr;
    const ui = cntlr?.ui;
    if (!path || !ui || ui.isDisposed) return null;
    return UIUtils.getTarget(ui, JSON.parse(path), cntlr);
  },
};
