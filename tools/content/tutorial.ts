// Checks that each target of the tutorial exists: the tutorial would wait for a missing one forever.

import fs from 'node:fs';
import path from 'node:path';
import { FeatureId } from '../../src/data/features';
import type { TutorialStepRow } from '../../src/data/rows';
import type { ComponentItem, PackageData } from '../../src/engine/ui/format';
import { loadModules } from './modules';
import { CONTENT_DIR } from './paths';
import { ContentErrors } from './report';

/** Name of a child, or an object with the index of a cell in a list. That object can also contain a name. */
type PathSegment = string | { childindex: number | string };
const BATTLE_SCREEN_PATH = 'BattleUI/BattleUIMain';
/** Paths of the main components by feature, such as "Shop/ShopMain". */
const screenPaths = new Map(
  Object.entries(FeatureId).map(([name, id]) => [id as number, `${name}/${name}Main`]),
);

/** Lists the components of all packages by URL and by "Package/Component". */
function collectComponents(packages: PackageData[]): Map<string, ComponentItem> {
  const components = new Map<string, ComponentItem>();
  for (const { id, name, items } of packages)
    for (const item of items)
      if (item.type === 'component')
        components.set(`${name}/${item.name}`, item).set(`ui://${id}${item.id}`, item);
  return components;
}

/** Follows a path from a screen. Returns the first child that doesn't exist, with the component that should have it. */
function findMissingChild(
  components: Map<string, ComponentItem>,
  screenPath: string,
  childPath: PathSegment[],
): { name: string; parent?: ComponentItem } | null {
  let component = components.get(screenPath);
  for (const segment of childPath) {
    const name = typeof segment === 'string' ? segment : segment.childindex;
    // Numbers are list indices: all cells have the same component.
    if (typeof name === 'number') continue;
    const child = component?.children.find((candidate) => candidate.name === name);
    if (!child) return { name, parent: component };
    if (child.type === 'component') component = components.get(child.src);
    else if (child.type === 'list') component = components.get(child.cellUrl);
  }
  return null;
}

/** Throws if a step of the tutorial refers to a child that doesn't exist. */
export async function checkTutorial(packages: PackageData[]): Promise<void> {
  const file = path.join(CONTENT_DIR, 'tables/tutorial.ts');
  const modules = await loadModules<{ guideSetting: TutorialStepRow[] }>([file]);
  const { guideSetting } = modules.get(file)!;
  const lines = fs.readFileSync(file, 'utf8').split('\n');
  const components = collectComponents(packages);
  const errors = new ContentErrors();
  for (const { id, funcId, param, paramtarget } of guideSetting) {
    const screenPath = funcId ? screenPaths.get(funcId)! : BATTLE_SCREEN_PATH;
    for (const childPath of [param, paramtarget].filter(Boolean)) {
      const missingChild = findMissingChild(components, screenPath, JSON.parse(childPath));
      if (!missingChild) continue;
      const { name, parent } = missingChild;
      errors.add(`tutorial step ${id}: ${parent?.name} has no child "${name}"`, {
        fileName: file,
        // The first line with this name. Another step may contain it, too.
        lineNumber: lines.findIndex((line) => line.includes(`'${name}'`)) + 1,
      });
    }
  }
  errors.throwIfAny();
}
