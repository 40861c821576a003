// What play-throughs see of the game: the objects on the stage and their places. Pressing is done with a real pointer.

import type { Node } from '../../engine/display/node';
import { UIObject } from '../../engine/ui/uiObject';
import { LayerManager } from '../../framework/panels/layerManager';

export interface StageObject {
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
  listObjects(): StageObject[];
  /** By the end of its path; the topmost one when several fit. */
  find(path: string): StageObject | null;
  /** Whether a press there counts by now. */
  canClick(x: number, y: number): boolean;
  /** At once, whether or not anything has changed. */
  draw(): void;
}

function describeObject(object: UIObject, path: string): StageObject {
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

function collectObjects(node: Node, path: string, seen: StageObject[]): void {
  if (!node.visible || node.alpha === 0) return;
  let own = path;
  if (node.owner instanceof UIObject) {
    const name = node.owner.name || node.owner.constructor.name;
    own = path ? `${path}/${name}` : name;
    seen.push(describeObject(node.owner, own));
  }
  for (const child of node.children) collectObjects(child, own, seen);
}

export function installTestHandle(): void {
  const handle: TestHandle = {
    listObjects() {
      const seen: StageObject[] = [];
      collectObjects(LayerManager.instance.stage, '', seen);
      return seen;
    },
    find: (path) =>
      handle.listObjects().findLast((each) => each.path === path || each.path.endsWith(`/${path}`)) ?? null,
    canClick: (x, y) => !LayerManager.instance.stage.pointer.isBlocked(x, y),
    draw: () => LayerManager.instance.stage.render(),
  };
  Object.assign(globalThis, { gameTest: handle });
}
