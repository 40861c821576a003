import { type UIComponentClass, UIFactory } from '../../../engine/ui/uiFactory';
import { CommonBinder } from '../../ui/Common';
import * as heroes from './heroes';
import * as items from './items';
import * as money from './money';
import * as panels from './panels';
import * as stars from './stars';

/** The classes behind the shared components; once, before the lobby opens. */
export function bindCommon(): void {
  CommonBinder.bindAll();
  for (const [name, cls] of Object.entries({ ...heroes, ...items, ...money, ...panels, ...stars })) {
    if (name.startsWith('CC_'))
      UIFactory.setExtension((cls as unknown as { URL: string }).URL, cls as unknown as UIComponentClass);
  }
}
