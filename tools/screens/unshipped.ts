import { RegisterModule } from '../../src/game/boot/registerModule';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { ServiceMgr } from '../../src/game/registry/serviceMgr';
import { unshippedScreens } from '../../src/unshipped/screens/unshippedScreens';
import { idOf, unshippedNames } from './screenVariants';

/** Registers screens that no button opens. Call it after the game has started. */
export function addUnshippedScreens(): void {
  for (const name of unshippedNames) {
    const id = idOf(name);
    const parent = name === 'EquipSmithing' ? idOf('Equip') : null;
    RegisterModule.me.registerModule(id, unshippedScreens[`${name}Module`], null, parent);
    GameModuleMgr.me.getModule(id)!.startup(id, ServiceMgr.me.getService(id));
  }
}
