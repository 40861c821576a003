// Test helpers: a UI package defined in the test, a headless stage, and a manual clock.

import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import { Stage } from '../../display/stage';
import type { ChildData, ComponentItem, ItemData, PackageData } from '../format';
import type { UIComponent } from '../uiComponent';
import { UIFactory } from '../uiFactory';
import { UIPackage } from '../uiPackage';

const ID = 'testtest';
/** URL of an item in the test package. */
export const itemUrl = (id: string): string => `ui://${ID}${id}`;

export const createComponentItem = (
  id: string,
  children: ChildData[] = [],
  more: Partial<ComponentItem> = {},
): ComponentItem => ({ type: 'component', id, name: id, size: [100, 50], children, ...more });

export const createBox = (name: string, more: Partial<ChildData> = {}): ChildData =>
  ({ type: 'shape', shape: 'none', name, position: [0, 0], size: [10, 10], ...more }) as ChildData;

/** Adds the items to the test package, and creates the component "main". */
export function buildMain(...items: ItemData[]): UIComponent {
  UIPackage.addPackage({
    id: ID,
    name: 'Test',
    atlases: [
      { file: 'test.png', scale: 1 },
      { file: 'dense.png', scale: 2 },
    ],
    items,
  } satisfies PackageData);
  return UIFactory.createObject('Test', 'main')!;
}

export function addToStage(ui: UIComponent): Stage {
  const stage = new Stage();
  stage.width = 640;
  stage.height = 1136;
  stage.addChild(ui.node);
  return stage;
}

let now = 0;
/** Advances the clock in frames of 16 ms. */
export function advanceTime(ms: number): void {
  for (const end = now + ms; now < end; now += 16) EnterFrameDispatcher.instance.tick(now);
}
