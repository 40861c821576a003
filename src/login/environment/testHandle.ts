// What play-throughs see of the game: the objects on the stage and their places. Pressing is done with a real pointer.

import type { Node } from '../../engine/display/node';
import { UIObject } from '../../engine/ui/uiObject';
import { LayerManager } from '../../framework/panels/layerManager';

export interface SeenObject {
  /** Names from the outermost object on. */
  path: string;
  class: string;
  /** On the stage, 640 units wide. */
  x: number;
  y: number;
  width: number;
  height: number;
  text: string | null;
}

export interface TestHandle {
  tree(): SeenObject[];
  /** By the end of its path; the topmost one when several fit. */
  find(path: string): SeenObject | null;
  /** Whether a press there counts by now. */
  hears(x: number, y: number): boolean;
  /** At once, whether or not anything has changed. */
  draw(): void;
}

function see(object: UIObject, path: string): SeenObject {
  const from = object.localToGlobal(0, 0);
  const to = object.localToGlobal(object.width, object.height);
  return {
    path,
    class: object.constructor.name,
    x: Math.min(from.x, to.x),
    y: Math.min(from.y, to.y),
    width: Math.abs(to.x - from.x),
    height: Math.abs(to.y - from.y),
    text: object.text,
  };
}

function collect(node: Node, path: string, seen: SeenObject[]): void {
  if (!node.visible || node.alpha === 0) return;
  let own = path;
  if (node.owner instanceof UIObject) {
    const name = node.owner.name || node.owner.constructor.name;
    own = path ? `${path}/${name}` : name;
    seen.push(see(node.owner, own));
  }
  for (const child of node.children) collect(child, own, seen);
}

export function installTestHandle(): void {
  const handle: TestHandle = {
    tree() {
      const seen: SeenObject[] = [];
      collect(LayerManager.instance.stage, '', seen);
      return seen;
    },
    find: (path) =>
      handle.tree().findLast((each) => each.path === path || each.path.endsWith(`/${path}`)) ?? null,
    hears: (x, y) => !LayerManager.instance.stage.pointer.ignores(x, y),
    draw: () => LayerManager.instance.stage.render(),
  };
  Object.assign(globalThis, { gameTest: handle });
}
