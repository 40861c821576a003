import { CommonBinder } from '../../ui/Common';
import { registerComponents } from '../compCntlr';
import * as equips from './equips';
import * as heroes from './heroes';
import * as items from './items';
import * as money from './money';
import * as panels from './panels';
import * as skills from './skills';
import * as stars from './stars';

/** Joins the shared components with their classes. Called once, before the lobby opens. */
export function bindCommon(): void {
  CommonBinder.bindAll();
  const shared = Object.entries({ ...equips, ...heroes, ...items, ...money, ...panels, ...skills, ...stars });
  for (const [name, cls] of shared)
    if (name.startsWith('CC_')) registerComponents(cls as unknown as { URL: string });
}
