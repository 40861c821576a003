import type { FeatureId } from '../../base/ids';
import type { UIComponent } from '../../engine/ui/uiComponent';
import { UIList } from '../../engine/ui/uiList';
import type { UIObject } from '../../engine/ui/uiObject';
import { GameModuleMgr } from '../framework/gameModuleMgr';

/**
 * One step of a path through a screen: a field, an item of a list by its place or by a mark that it shows, a child, or
 * a function that gives an object.
 */
export type PathStep =
  string | { childindex: number | string } | { childname: string } | { func: string; params?: unknown };

export interface FoundTarget {
  target: any;
  /** The list of which the target is an item, if it is one. */
  list: UIList | null;
  index: number;
}
const NOT_FOUND: FoundTarget = { target: null, list: null, index: -1 };

/** The place of an item, given as a number or by a mark that it shows. If no item shows it, the first one is taken. */
function indexOf(list: UIList, place: number | string): number {
  const index = Number(place);
  if (!Number.isNaN(index)) return index;
  const hasMark = (item: UIObject): boolean =>
    Boolean((item as unknown as Record<string, UIObject | undefined>)[place]?.visible);
  return Math.max(0, list.children.findIndex(hasMark));
}

export function resolvePath(root: any, path: readonly PathStep[], host: any = null): FoundTarget {
  let found: FoundTarget = { ...NOT_FOUND, target: root };
  for (const step of path) {
    const from = found.target;
    if (!from) return NOT_FOUND;
    if (typeof step === 'string') found = { ...NOT_FOUND, target: from[step] };
    else if ('childindex' in step) {
      if (!(from instanceof UIList)) continue;
      const index = indexOf(from, step.childindex);
      if (!(index < from.children.length)) return NOT_FOUND;
      found = { target: from.children[index], list: from, index };
    } else if ('childname' in step)
      found = { ...NOT_FOUND, target: (from as UIComponent).getChild?.(step.childname) };
    else if ('func' in step) {
      const call = host?.[step.func];
      if (typeof call === 'function') found = { ...NOT_FOUND, target: call.call(host, step.params) };
    } else break;
  }
  return found.target ? found : NOT_FOUND;
}

export const UIUtils = {
  getTarget: (root: any, path: readonly PathStep[], host: any = null): any =>
    resolvePath(root, path, host).target,
  /** Finds a target in the screen of an open module. */
  getTargetFromModule(moduleId: FeatureId, path: string): UIObject | null {
    const cntlr = GameModuleMgr.me.$cntlr.moduleMap.get(moduleId)?.cntlr;
    const ui: UIComponent | null = cntlr?.ui ?? null;
    if (!path || !ui || ui.isDisposed) return null;
    return UIUtils.getTarget(ui, JSON.parse(path), cntlr);
  },
};
