// API for browser tests: lists the objects on the stage and their positions. The tests click with a real pointer.

import type { Node } from '../../engine/display/node';
import { UIObject } from '../../engine/ui/uiObject';
import { LayerManager } from '../../framework/panels/layerManager';

export interface StageObject {
  /** Names of the object and its ancestors, separated by slashes. */
  path: string;
  class: string;
  /** Stage coordinates. The stage is 640 units wide. */
  x: number;
  y: number;
  width: number;
  height: number;
  text: string | null;
}

export interface TestApi {
  /** Returns all visible objects, from back to front. */
  listObjects(): StageObject[];
  /** Finds an object by the end of its path. Returns the front one if several match. */
  find(path: string): StageObject | null;
  /** Whether a click at this position is accepted. */
  canClick(x: number, y: number): boolean;
  /** Renders immediately, even if nothing has changed. */
  draw(): void;
}

function describeObject(object: UIObject, path: string): StageObject {
  const topLeft = object.localToGlobal(0, 0);
  const bottomRight = object.localToGlobal(object.width, object.height);
  return {
    path,
    class: object.constructor.name,
    x: Math.min(topLeft.x, bottomRight.x),
    y: Math.min(topLeft.y, bottomRight.y),
    width: Math.abs(bottomRight.x - topLeft.x),
    height: Math.abs(bottomRight.y - topLeft.y),
    text: object.text,
  };
}

/** Adds the visible objects below a node, from back to front. */
function collectObjects(node: Node, path: string, objects: StageObject[]): void {
  if (!node.visible || node.alpha === 0) return;
  let objectPath = path;
  if (node.owner instanceof UIObject) {
    const name = node.owner.name || node.owner.constructor.name;
    objectPath = path ? `${path}/${name}` : name;
    objects.push(describeObject(node.owner, objectPath));
  }
  for (const child of node.children) collectObjects(child, objectPath, objects);
}

export function installTestApi(): void {
  const api: TestApi = {
    listObjects() {
      const objects: StageObject[] = [];
      collectObjects(LayerManager.instance.stage, '', objects);
      // The title and loading screen hides everything behind it.
      const titleIndex = objects.findIndex(({ path }) => path === 'LoginInterfacePanelSkin');
      return titleIndex === -1 ? objects : objects.slice(titleIndex);
    },
    find: (path) =>
      api.listObjects().findLast((object) => object.path === path || object.path.endsWith(`/${path}`)) ??
      null,
    canClick: (x, y) => !LayerManager.instance.stage.pointer.isBlocked(x, y),
    draw: () => LayerManager.instance.stage.render(),
  };
  Object.assign(globalThis, { gameTest: api });
}
