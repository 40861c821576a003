// Opens and closes all screens repeatedly, with the real services, data and characters, but without rendering.

import fs from 'node:fs';
import { Session } from 'node:inspector';
import { expect, it, vi } from 'vitest';
import { Clock } from '../../server/clock';
import { startClient } from '../../server/testing/client';
import { createTestGame } from '../../server/testing/game';
import { EnterFrameDispatcher } from '../../src/base/enterFrameDispatcher';
import { AppListener } from '../../src/base/listenerPool';
import { FeatureId } from '../../src/data/features';
import { Node } from '../../src/engine/display/node';
import { flushRedraws } from '../../src/engine/render/redraw';
import { AssetWrapper } from '../../src/framework/assets/assetBundle';
import { LayerManager } from '../../src/framework/panels/layerManager';
import { RegisterModule } from '../../src/game/boot/registerModule';
import { bindCommonComponents } from '../../src/game/comp/common/binder';
import { moduleClasses } from '../../src/game/module/moduleClasses';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { screenTable } from '../../src/game/registry/screenTable';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import { BootTaskUtils } from '../../src/projectCore/config/bootTaskUtils';
import { UNSHIPPED_DIR } from '../content/paths';
import { playerSetups } from './players';
import { type Game, idOf, screenVariantsOf, unshippedNames } from './screenVariants';
import { addUnshippedScreens } from './unshipped';

// Loads the built files, with empty images.
vi.stubGlobal('fetch', async (url: string) => new Response(fs.readFileSync(url.replace(/\?.*/, ''))));
vi.stubGlobal('createImageBitmap', async () => ({ width: 8, height: 8 }));
/** A 2D context whose methods draw nothing. */
const context = new Proxy({}, { get: () => () => ({ width: 10, addColorStop() {} }), set: () => true });
vi.stubGlobal('document', { createElement: () => ({ getContext: () => context }) });

const modules = GameModuleMgr.me;
const game: Game = { service: serviceOf, open: (id, data) => modules.openUntyped(id, data) };

/** Advances the time until files have loaded and animations have ended. */
async function pass(): Promise<void> {
  for (let i = 0; i < 8; i++) {
    await new Promise(setImmediate);
    flushRedraws();
    Clock.move(200);
    vi.advanceTimersByTime(200);
    EnterFrameDispatcher.instance.tick(performance.now());
  }
}

const server = createTestGame();
server.change(playerSetups.endgame);
startClient(server);
Object.assign(LayerManager.instance.stage, { width: 640, height: 1136 });
LayerManager.instance.initLayerManager(
  ['battle', 'lobby', 'popup', 'popupcustom', 'effect', 'tips', 'newbie'],
  1.775,
  2.3,
);
for (const file of ['res/ui/fguipkg.bin', 'res/ui/screens.bin', `${UNSHIPPED_DIR}/screens.bin`])
  BootTaskUtils.loadFGuiPkg(() => {}, file);
BootTaskUtils.loadBattleCfgData(() => {});
await pass();
RegisterModule.me.registerAll({
  registerModule: (id, Module, _service, parent) =>
    RegisterModule.me.registerModule(id, Module, null, parent),
});
modules.$cntlr.startup();
RegisterModule.me.addScreens(moduleClasses);
addUnshippedScreens();
bindCommonComponents();
game.open(FeatureId.Lobby);
await pass();

/** Opens and closes each screen. Returns the errors. */
async function openAll(): Promise<string[]> {
  const errors: string[] = [];
  const variants = [...screenTable.map(({ name }) => name), ...unshippedNames].flatMap((name) =>
    screenVariantsOf(name).map((screenVariant) => ({ ...screenVariant, module: name })),
  );
  for (const { module, player = 'endgame', getArgument, openScreen, clicks } of variants) {
    if (player !== 'endgame') continue;
    try {
      if (openScreen) openScreen(game);
      else game.open(idOf(module), getArgument?.(game));
      await pass();
      // Some screens only open after a click.
      if (!clicks && !modules.getModule(idOf(module))?.cntlr?.ui) errors.push(`${module} does not open`);
    } catch (error) {
      errors.push(`${module}: ${error}`);
    }
    modules.closeModuleAll();
    await pass();
  }
  return errors;
}

/** Returns all objects of a class that are still in memory. The debugger finds them, and stores them in a global object. */
function findObjects<T extends object>(objectClass: abstract new (...args: any[]) => T): T[] {
  const session = new Session();
  session.connect();
  const post = (method: string, params: object): any => {
    let response: unknown;
    (session.post as any)(method, params, (_error: unknown, result: unknown) => {
      response = result;
    });
    return response;
  };
  const exchange: { prototype: object; found: T[] } = { prototype: objectClass.prototype, found: [] };
  Object.assign(globalThis, { exchange });
  const { objectId: prototypeObjectId } = post('Runtime.evaluate', {
    expression: 'exchange.prototype',
  }).result;
  const { objectId } = post('Runtime.queryObjects', { prototypeObjectId }).objects;
  post('Runtime.callFunctionOn', { objectId, functionDeclaration: 'function () { exchange.found = this; }' });
  session.disconnect();
  Object.assign(globalThis, { exchange: null });
  // Exclude the prototypes of subclasses.
  return exchange.found.filter((object) => !Object.hasOwn(object, 'constructor'));
}

/** Counts nodes by screen and component, files in use, and event listeners. */
function countObjects(): Map<string, number> {
  const nameOf = (node: Node): string => {
    const names: string[] = [];
    for (let object: Node | null = node; object; object = object.parent) {
      const owner = object.owner as { name: string } | null;
      names.unshift(owner?.name || (owner ?? object).constructor.name);
    }
    return names.slice(0, 4).join('/');
  };
  const files = findObjects(AssetWrapper).filter((file) => !file.hasDisposed());
  const listeners = findObjects(AppListener).flatMap(({ listener, thisObj, markDeleted }) =>
    listener && !markDeleted ? `${thisObj?.constructor.name ?? ''}.${listener.name || listener} listens` : [],
  );
  const counts = new Map<string, number>();
  for (const name of [...findObjects(Node).map(nameOf), ...files.map(({ url }) => url), ...listeners])
    counts.set(name, (counts.get(name) ?? 0) + 1);
  return counts;
}

const ROUNDS = 3;

it('all screens open without errors, and do not leak memory', async () => {
  expect(await openAll()).toEqual([]);
  const initial = countObjects();
  for (let round = 0; round < ROUNDS; round++) await openAll();
  const leaks = [...countObjects()].filter(([name, count]) => count - (initial.get(name) ?? 0) >= ROUNDS);
  expect(leaks).toEqual([]);
});
