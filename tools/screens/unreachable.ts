import { RegisterModule } from '../../src/game/boot/registerModule';
import { GameModuleMgr } from '../../src/game/framework/gameModuleMgr';
import { ServiceMgr } from '../../src/game/framework/serviceMgr';
import { unreachableScreens } from '../../src/game/module/unreachableScreens';
import { idOf, unreachableNames } from './screenCases';

/** Registers screens that no button opens. Call it after the game has started. */
export function addUnreachableScreens(): void {
  for (const name of unreachableNames) {
    const id = idOf(name);
    const parent = name === 'EquipSmithing' ? idOf('Equip') : null;
    RegisterModule.me.registerModule(id, unreachableScreens[`${name}Module`], null, parent);
    GameModuleMgr.me.getModule(id)!.startup(id, ServiceMgr.me.getService(id));
  }
}
