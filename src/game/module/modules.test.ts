// Opens every screen while its textures never finish loading.

import { beforeAll, expect, it, vi } from 'vitest';
import { AppEventDispatcher } from '../../base/events';
import { setTextureLoader } from '../../engine/display/textures';
import { UIFactory } from '../../engine/ui/uiFactory';
import { UIPackage } from '../../engine/ui/uiPackage';
import { LayerManager } from '../../framework/panels/layerManager';
import { PanelManager } from '../../framework/panels/panelManager';
import { ViewMgr } from '../../projectCore/modules/baseView';
import { RegisterModule } from '../boot/registerModule';
import type { GameModule } from '../registry/gameModule';
import { GameModuleMgr } from '../registry/gameModuleMgr';
import { screenTable, serviceIds } from '../registry/screenTable';
import { ServiceMgr } from '../registry/serviceMgr';
import type { ServiceName } from '../registry/serviceNames';
import { serviceClasses } from '../services/serviceClasses';
import { moduleClasses } from './moduleClasses';

const modules = GameModuleMgr.me;

beforeAll(() => {
  vi.spyOn(ServiceMgr.me, 'getService').mockReturnValue(new AppEventDispatcher() as never);
  LayerManager.instance.initLayerManager(['lobby', 'popup', 'tips'], 1.775, 2.3);
  RegisterModule.me.registerAll({
    registerModule: (id, Module) => RegisterModule.me.registerModule(id, Module),
  });
  modules.$cntlr.startup();
  RegisterModule.me.addScreens(moduleClasses);
});

it('gives every service the ID of the service table', () => {
  const mismatches = Object.entries(serviceClasses).filter(
    ([name, Service]) => new Service().getModuleId() !== serviceIds[name as ServiceName],
  );
  expect(mismatches.map(([name]) => name)).toEqual([]);
});

it('closes every screen while it loads, and reopens it', () => {
  setTextureLoader(() => {});
  const failed: string[] = [];
  for (const { id, name } of screenTable) {
    const [pkg] = modules.getModule(id)!.cntlr!.uiName.split('.');
    UIPackage.addPackage({ id: pkg, name: pkg, atlases: [{ file: `${pkg}.png`, scale: 1 }], items: [] });
    try {
      for (let round = 0; round < 2; round++) {
        modules.openModule(id);
        // The manager's `closeModule` would keep the lobby open.
        modules.$cntlr.closeModule(id);
      }
    } catch (error) {
      failed.push(`${name}: ${error}`);
    }
    if (ViewMgr.me.hasView(id)) failed.push(`${name}: its view still exists`);
  }
  expect(failed).toEqual([]);
  expect(PanelManager.instance.panels).toHaveLength(0);
});

it('binds the same class to a component in all screens', () => {
  const registerClass = vi.spyOn(UIFactory, 'registerClass');
  const classByUrl = new Map<string, unknown>();
  const conflicts = screenTable.flatMap(({ id, name }) => {
    registerClass.mockClear();
    modules.getModule<GameModule>(id)!.cntlr!['onBindGCompents']();
    return [...new Map(registerClass.mock.calls)].flatMap(([url, cls]) => {
      if (!classByUrl.has(url)) classByUrl.set(url, cls);
      return classByUrl.get(url) === cls ? [] : `${name} binds ${cls.name} to ${url}`;
    });
  });
  expect(conflicts).toEqual([]);
});
