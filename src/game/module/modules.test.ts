// Every screen of the game, on a network so slow that no picture ever comes.

import { beforeAll, expect, it, vi } from 'vitest';
import { AppEventDispatcher } from '../../base/events';
import { setTextureLoader } from '../../engine/display/textures';
import { UIFactory } from '../../engine/ui/uiFactory';
import { UIPackage } from '../../engine/ui/uiPackage';
import { LayerManager } from '../../framework/panels/layerManager';
import { PanelManager } from '../../framework/panels/panelManager';
import { ViewMgr } from '../../projectCore/modules/baseView';
import { RegisterModule } from '../boot/registerModule';
import type { GameModule } from '../framework/gameModule';
import { GameModuleMgr } from '../framework/gameModuleMgr';
import { moduleTable, serviceIds } from '../framework/moduleTable';
import { ServiceMgr } from '../framework/serviceMgr';
import type { ServiceName } from '../framework/serviceNames';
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

it('every service has the id under which it is asked for', () => {
  const wrong = Object.entries(serviceClasses).filter(
    ([name, Service]) => new Service().getModuleId() !== serviceIds[name as ServiceName],
  );
  expect(wrong.map(([name]) => name)).toEqual([]);
});

it('every screen closes while it loads, and opens again', () => {
  setTextureLoader(() => {});
  const failed: string[] = [];
  for (const { id, name } of moduleTable) {
    const [pkg] = modules.getModule(id)!.cntlr!.uiName.split('.');
    UIPackage.addPackage({ id: pkg, name: pkg, atlases: [{ file: `${pkg}.png`, scale: 1 }], items: [] });
    try {
      for (let turn = 0; turn < 2; turn++) {
        modules.openModule(id);
        // The manager's own `closeModule` would keep the lobby open.
        modules.$cntlr.closeModule(id);
      }
    } catch (error) {
      failed.push(`${name}: ${error}`);
    }
    if (ViewMgr.me.hasView(id)) failed.push(`${name}: its view stays`);
  }
  expect(failed).toEqual([]);
  expect(PanelManager.instance.panels).toEqual([]);
});

it('whichever screens have bound a package, its cells have the same logic', () => {
  const bound = vi.spyOn(UIFactory, 'setPackageItemExtension');
  const known = new Map<string, unknown>();
  const others = moduleTable.flatMap(({ id, name }) => {
    bound.mockClear();
    modules.getModule<GameModule>(id)!.cntlr!['onBindGCompents']();
    return [...new Map(bound.mock.calls)].flatMap(([url, cls]) => {
      if (!known.has(url)) known.set(url, cls);
      return known.get(url) === cls ? [] : `${name} binds ${cls.name} to ${url}`;
    });
  });
  expect(others).toEqual([]);
});
