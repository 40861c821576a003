// Headless screens of a test's player: the built components with their real controllers. Taps are dispatched like
// real pointer events. `screenTour.ts` taps everything.

import fs from 'node:fs';
import { gunzipSync } from 'node:zlib';
import { vi } from 'vitest';
import { ByteReader } from '../../src/base/bytes';
import type { FeatureId } from '../../src/base/ids';
import { RandomUtil } from '../../src/base/randomUtil';
import { reportError } from '../../src/base/report';
import { PointerType } from '../../src/engine/display/pointer';
import { TextNode } from '../../src/engine/display/textNode';
import { setTextureLoader } from '../../src/engine/display/textures';
import { UIComponent } from '../../src/engine/ui/uiComponent';
import { UIList } from '../../src/engine/ui/uiList';
import type { UIObject } from '../../src/engine/ui/uiObject';
import { AssetManager } from '../../src/framework/assets/assetManager';
import { LayerManager } from '../../src/framework/panels/layerManager';
import { SystemPanels } from '../../src/framework/panels/systemPanels';
import { MusicConst } from '../../src/framework/sounds/musicConst';
import { RegisterModule } from '../../src/game/boot/registerModule';
import { bindCommonComponents } from '../../src/game/comp/common/binder';
import { moduleClasses } from '../../src/game/module/moduleClasses';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { debugScreens, screenTable } from '../../src/game/registry/screenTable';
import { FGuiUIPackageLoadHelper } from '../../src/projectCore/config/uiPackages';
import { confirmOrder } from '../rules/payments';
import type { TestGame } from './game';

const LAYERS = ['battle', 'lobby', 'popup', 'popupcustom', 'effect', 'tips', 'newbie', 'aboveNewbie'];

/** Loads all packages in a file. It contains their number, then the name, length and content of each. */
export function loadPackages(file: string): void {
  const bundle = new ByteReader(gunzipSync(fs.readFileSync(file)));
  for (let left = bundle.readShort(); left > 0; left--) {
    const name = bundle.readUTF();
    FGuiUIPackageLoadHelper.parseUIPkg(name, bundle.readBytes(bundle.readInt()));
  }
}

const existingFiles = new Set<string>();
/** Caches existing files, because the same textures are requested thousands of times. */
function hasFile(file: string): boolean {
  if (!existingFiles.has(file) && fs.existsSync(file)) existingFiles.add(file);
  return existingFiles.has(file);
}

/**
 * Sets up the screens. Call it after `startClient`. Ads and payments succeed immediately, and random numbers are the
 * same in every run. Without `loadsFiles`, there are no animations, and battles don't start.
 */
export function openScreens(server: TestGame, { loadsFiles = false } = {}): void {
  // The recorded results of tests depend on these parameters.
  const random = new RandomUtil(16807, 0, 2147483647, 1);
  vi.spyOn(Math, 'random').mockImplementation(() => random.nextFloat());
  Object.assign(LayerManager.instance.stage, { width: 640, height: 1136 });
  LayerManager.instance.initLayerManager(LAYERS, 1.775, 2.3);
  mockFiles();
  // Requests of files would pile up, because they can't finish in tests without `await`. Not a mock, because that would
  // record all calls.
  if (!loadsFiles) AssetManager.instance.loadAsset = () => {};
  for (const file of ['fguipkg', 'screens']) loadPackages(`res/ui/${file}.bin`);
  bindCommonComponents();
  mockPlatform(server);
  confirmDialogs();
  registerScreens();
}

/** Replaces images and sounds, and reports missing files. */
function mockFiles(): void {
  setTextureLoader((url, done) => {
    if (!hasFile(url)) reportError(`no picture ${url}`);
    done(null);
  });
  // Headless screens are never drawn, so their scheduled redraws would pile up. Not a mock, because that would record all
  // calls.
  TextNode.prototype.repaint = () => {};
  vi.spyOn(MusicConst, 'playSound').mockImplementation((file) => {
    if (!hasFile(file)) reportError(`no sound ${file}`);
    return null;
  });
}

/** Simulates the functions of the publishing platform. All succeed immediately. */
function mockPlatform(server: TestGame): void {
  vi.stubGlobal('game_js_vars', {
    funcPlayRewardAd: (seen: () => void) => seen(),
    funcPlatformPay({ orderId, price }: { orderId: number; price: number }) {
      confirmOrder(server.game, orderId, price);
      server.game.store.transactions.commit();
    },
    funcGetShowEntryReward: () => ({ isOpen: true, hasReward: true }),
    funcAddShortcut: (added: () => void) => added(),
    funcShareGame: (_param: unknown, _text: string, _picture: string, shared: () => void) => shared(),
  });
}

/** Texts of the confirmation dialogs that were shown. All are confirmed automatically. */
export const confirmedTexts: string[] = [];
function confirmDialogs(): void {
  vi.spyOn(SystemPanels, 'showConfirmPanel').mockImplementation((text, confirm, target) => {
    confirmedTexts.push(text);
    confirm?.call(target);
    return null;
  });
}

/** Registers all screens. Their services have already started. */
function registerScreens(): void {
  RegisterModule.me.registerAll({
    registerModule: (id, Module, _service, parent) =>
      RegisterModule.me.registerModule(id, Module, null, parent),
  });
  GameModuleMgr.me.$cntlr.startup();
  RegisterModule.me.addScreens(moduleClasses);
}

/** Returns an object and everything that contains it. The screen is the last one. */
export function withAncestors(object: UIObject): UIObject[] {
  const objects = [object];
  for (let { parent } = object; parent; parent = parent.parent) objects.push(parent);
  return objects;
}
const isVisible = (object: UIObject): boolean =>
  withAncestors(object).every((each) => each.isEffectivelyVisible);

export const nameOf = (id: FeatureId): string =>
  [...screenTable, ...debugScreens].find((row) => row.id === id)!.name;
/** Screens that contain other screens as pages. */
export const hostScreens = new Set<FeatureId | null>(screenTable.map(({ parent }) => parent));

/** Returns the name of an object, or its index if it has none. */
export const nameInParent = (object: UIObject): string | number | undefined =>
  object.name || object.parent?.getChildIndex(object);
export const pathOf = (object: UIObject): string =>
  object.parent ? `${pathOf(object.parent)}/${nameInParent(object)}` : '';

/** Returns all visible objects of a screen, parents first. */
export function visibleObjectsIn(object: UIObject): UIObject[] {
  const objects: UIObject[] = [];
  const collect = (object: UIObject): void => {
    if (!object.isEffectivelyVisible) return;
    objects.push(object);
    if (object instanceof UIComponent) for (const child of object.children) collect(child);
  };
  collect(object);
  return objects;
}

/** Returns all visible objects of all open screens. */
function getVisibleObjects(): UIObject[] {
  const modules = GameModuleMgr.me;
  return modules.getModuleList().flatMap((id) => {
    const ui = modules.getModule(id)?.cntlr?.ui;
    return ui ? visibleObjectsIn(ui) : [];
  });
}
export const describeScreens = (): string =>
  getVisibleObjects()
    .map((each) => {
      const states = each instanceof UIComponent ? each.controllers.map((one) => one.selectedIndex) : [];
      return [each.text, each.icon, each.x, each.y, each.alpha, each.grayed, ...states].join();
    })
    .join('\n');

/** Returns true if the centre of an object is inside of another one. */
function isCentreInside(object: UIObject, other: UIObject): boolean {
  const area = object.node.getStageRect();
  const { x, y } = other.globalToLocal(area.x + area.width / 2, area.y + area.height / 2);
  return x >= 0 && y >= 0 && x <= other.width && y <= other.height;
}
function coversScreen(object: UIObject): boolean {
  const screen = withAncestors(object).at(-1)!;
  return object !== screen && object.width >= screen.width && object.height >= screen.height;
}
/** Returns the paths of clickable objects that cover their whole screen. */
export const findCoveringObjects = (): string[] =>
  getVisibleObjects()
    .filter((object) => object.has(PointerType.CLICK) && coversScreen(object))
    .map(pathOf);
/** Returns true if an object is outside of its screen. Scrollable content may be anywhere. */
export function isOutside(object: UIObject): boolean {
  const objects = withAncestors(object);
  const isScrollable = objects.some(({ parent }) => parent?.scrollPane);
  return !isScrollable && !isCentreInside(object, objects.at(-1)!);
}
/** Returns texts for empty lists that are visible on lists with items. */
export const findWrongEmptyTexts = (): string[] =>
  getVisibleObjects().flatMap((list) => {
    if (!(list instanceof UIList) || list.numItems === 0) return [];
    const siblings = list.parent?.children ?? [];
    const overlapping = siblings.filter((each) => isVisible(each) && isCentreInside(each, list));
    // "还没有" means "none yet".
    return overlapping.map(({ text }) => text ?? '').filter((text) => text.startsWith('还没有'));
  });

/** Closes all screens, opens this one, and returns its elements. */
export function openOnly<T>(id: FeatureId, data?: unknown): T {
  GameModuleMgr.me.closeModuleAll();
  GameModuleMgr.me.openUntyped(id, data);
  return GameModuleMgr.me.getModule(id)!.cntlr!.ui as T;
}

/** Taps an object. Does nothing if it isn't touchable. */
export function click(object: UIObject): void {
  const isTouchable = withAncestors(object).every((each) => each.touchable && each.isEffectivelyVisible);
  if (!isTouchable) return;
  const { pointer } = LayerManager.instance.stage;
  // Advance the clock, because dialogs ignore taps right after opening.
  const clock = vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 1000);
  pointer.dispatchTo(object.node, PointerType.DOWN);
  clock.mockRestore();
  for (const type of [PointerType.UP, PointerType.CLICK])
    if (!object.isDisposed) pointer.dispatchTo(object.node, type);
}

/** Returns the parts of a drag: press, move and release. */
export function createDragActions(object: UIObject, target: UIObject): (() => void)[] {
  const { pointer } = LayerManager.instance.stage;
  const [start, end] = [object, target].map(({ node }) => {
    const { x, y, width, height } = node.getStageRect();
    return [x + width / 2, y + height / 2] as const;
  });
  const move = (): void => {
    // Some drags begin with the first movement, and follow the next ones.
    pointer.move((start[0] + end[0]) / 2, (start[1] + end[1]) / 2);
    pointer.move(...end);
  };
  return [() => pointer.press(...start), move, () => pointer.release(...end)];
}
