import { CommonBinder } from '../../ui/Common';
import { registerComponents } from '../componentCntlr';
import * as profilePicture from '../profilePicture';
import * as amounts from './amounts';
import * as equips from './equips';
import * as heroes from './heroes';
import * as items from './items';
import * as panels from './panels';
import * as skills from './skills';
import * as stars from './stars';

/** Registers the classes of the shared components. Called once, before the lobby opens. */
export function bindCommonComponents(): void {
  CommonBinder.bindAll();
  const sharedComponents = Object.entries({
    ...amounts,
    ...equips,
    ...heroes,
    ...items,
    ...panels,
    ...profilePicture,
    ...skills,
    ...stars,
  });
  for (const [name, component] of sharedComponents)
    if (name.startsWith('CC_')) registerComponents(component as unknown as { URL: string });
}
