// Headless screens of a test's player: the built components with their real controllers. Taps are dispatched like
// real pointer events.

import fs from 'node:fs';
import { gunzipSync } from 'node:zlib';
import { vi } from 'vitest';
import { ByteReader } from '../../src/base/bytes';
import type { FeatureId } from '../../src/base/ids';
import { RandomUtil } from '../../src/base/randomUtil';
import { reportError } from '../../src/base/report';
import { countedMaterials } from '../../src/data/storedValues';
import { PointerType } from '../../src/engine/display/pointer';
import { TextNode } from '../../src/engine/display/textNode';
import { setTextureLoader } from '../../src/engine/display/textures';
import { UIButton } from '../../src/engine/ui/uiButton';
import { UIComponent } from '../../src/engine/ui/uiComponent';
import { UIDynamicImage } from '../../src/engine/ui/uiDynamicImage';
import { UIInput } from '../../src/engine/ui/uiInput';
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
import { C_CostComp, C_TopMoneyComp } from '../../src/game/ui/Common';
import { LobbyTopComp } from '../../src/game/ui/Lobby';
import { getMaterialService, getSmallIcon } from '../../src/game/utils/materials';
import { FGuiUIPackageLoadHelper } from '../../src/projectCore/config/uiPackages';
import { confirmOrder } from '../rules/payments';
import type { createTestGame } from './game';

const LAYERS = ['battle', 'lobby', 'popup', 'popupcustom', 'effect', 'tips', 'newbie', 'aboveNewbie'];

/** Confirmation dialogs that were shown. All are confirmed automatically. */
export const confirmedTexts: string[] = [];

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
export function openScreens(server: ReturnType<typeof createTestGame>, { loadsFiles = false } = {}): void {
  const random = new RandomUtil(16807, 0, 2147483647, 1);
  vi.spyOn(Math, 'random').mockImplementation(() => random.nextFloat());
  LayerManager.instance.initLayerManager(LAYERS, 1.775, 2.3);
  setTextureLoader((url, done) => {
    if (!hasFile(url)) reportError(`no picture ${url}`);
    done(null);
  });
  // Headless screens are never drawn, so their scheduled redraws would pile up. These two aren't mocks, because mocks
  // would record all calls.
  TextNode.prototype.repaint = () => {};
  // Requests would pile up, too, because they can't finish in tests without `await`.
  if (!loadsFiles) AssetManager.instance.loadAsset = () => {};
  vi.spyOn(MusicConst, 'playSound').mockImplementation((file) => {
    if (!hasFile(file)) reportError(`no sound ${file}`);
    return null;
  });
  for (const file of ['fguipkg', 'screens']) loadPackages(`res/ui/${file}.bin`);
  bindCommonComponents();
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
  vi.spyOn(SystemPanels, 'showConfirmPanel').mockImplementation((text, confirm, target) => {
    confirmedTexts.push(text);
    confirm?.call(target);
    return null;
  });
  RegisterModule.me.registerAll({
    registerModule: (id, Module, _service, parent) =>
      RegisterModule.me.registerModule(id, Module, null, parent),
  });
  GameModuleMgr.me.$cntlr.startup();
  RegisterModule.me.addScreens(moduleClasses);
}

const isVisible = (object: UIObject | null): boolean =>
  object === null || (object.isEffectivelyVisible && isVisible(object.parent));

export const nameOf = (id: FeatureId): string =>
  [...screenTable, ...debugScreens].find((row) => row.id === id)!.name;
/** Returns the name of an object, or its index if it has none. */
const nameInParent = (object: UIObject): string | number | undefined =>
  object.name || object.parent?.getChildIndex(object);
export const pathOf = (object: UIObject): string =>
  object.parent ? `${pathOf(object.parent)}/${nameInParent(object)}` : '';

/** Yields all visible objects of a screen, parents first. */
export function* visibleObjectsIn(object: UIObject): Generator<UIObject> {
  if (!object.isEffectivelyVisible) return;
  yield object;
  if (object instanceof UIComponent) for (const child of object.children) yield* visibleObjectsIn(child);
}

/** Returns all visible objects of all open screens. */
function getVisibleObjects(): UIObject[] {
  const modules = GameModuleMgr.me;
  return modules.getModuleList().flatMap((id) => {
    const ui = modules.getModule(id)?.cntlr?.ui;
    return ui ? [...visibleObjectsIn(ui)] : [];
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
  let screen = object;
  while (screen.parent) screen = screen.parent;
  return object !== screen && object.width >= screen.width && object.height >= screen.height;
}
/** Returns the paths of clickable objects that cover their whole screen. */
export const findCoveringObjects = (): string[] =>
  getVisibleObjects()
    .filter((object) => coversScreen(object) && object.has(PointerType.CLICK))
    .map(pathOf);
/** Returns true if an object is outside of its screen. Scrollable content may be anywhere. */
export function isOutside(object: UIObject): boolean {
  let root = object;
  while (root.parent) {
    if (root.parent.scrollPane) return false;
    root = root.parent;
  }
  return !isCentreInside(object, root);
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

/** Taps an object. Does nothing if it isn't touchable. */
export function click(object: UIObject): void {
  for (let at: UIObject | null = object; at; at = at.parent) if (!at.touchable || !isVisible(at)) return;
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

/** Describes the state of a button, because a button with another label or state does something else. */
function stateOf(object: UIObject): string {
  const states =
    object instanceof UIComponent
      ? object.controllers.map(({ name, selectedIndex }) => (name === 'button' ? '' : selectedIndex))
      : [];
  const label = object instanceof UIButton ? (object.text ?? '').replace(/[\d.:万]+/g, '') : '';
  return `${states} ${label} ${object.grayed}`;
}
/**
 * Identifies equal buttons, so that only one of each kind is tapped. Contains the component to which the button belongs,
 * such as the cell of a list, its path in there, and its state.
 */
function kindOf(object: UIObject, screen: FeatureId): string {
  const path = [nameInParent(object)];
  let component = object.parent;
  while (component && !component.resourceURL) {
    path.unshift(nameInParent(component));
    component = component.parent;
  }
  // There are too many unnamed tiles in the mine to tap each of them in each state.
  const state = object.name || object.parent instanceof UIList ? stateOf(object) : '';
  const componentId = component?.parent ? component.resourceURL : screen;
  return [componentId, ...path, state].join('/');
}

/** Only the first rows of a list are tapped, except in `hosts`, whose lists contain their pages. */
const MAX_ROWS = 2;
/** Screens that contain other screens as pages. */
export const hosts = new Set<FeatureId | null>(screenTable.map(({ parent }) => parent));
/** Limit of visits per screen, each with other data. */
const MAX_VISITS = 4;
const CLOSE_BUTTON = /close|quit|img_bg/;

function canClick(object: UIObject, screen: FeatureId): boolean {
  if (!object.has(PointerType.CLICK) || object instanceof UIInput) return false;
  const hasRowLimit = !hosts.has(screen);
  for (let at: UIObject | null = object; at; at = at.parent) {
    const isFurtherRow =
      hasRowLimit && at.parent instanceof UIList && at.parent.getChildIndex(at) >= MAX_ROWS;
    if (!at.touchable || isFurtherRow) return false;
  }
  return true;
}
/** Yields the buttons of an open screen whose kind hasn't been tapped yet. */
function* findNewButtons(screen: FeatureId, tappedKinds: Set<string>): Generator<UIObject> {
  const { ui } = GameModuleMgr.me.getModule(screen)!.cntlr!;
  if (!ui) return;
  for (const object of visibleObjectsIn(ui))
    if (canClick(object, screen) && !tappedKinds.has(kindOf(object, screen))) yield object;
}

type TapCallback = (name: string, button: UIObject, work: () => void) => void;
/** Taps each kind of button once, and does the same on every screen that opens. */
class ScreenTour {
  /** Data with which each screen was opened the last time. */
  private readonly _lastData = new Map<FeatureId, unknown>();
  /** Data of all visits to each screen. */
  private readonly _visits = new Map<FeatureId, unknown[]>();
  private readonly _tappedKinds = new Set<string>();
  /** IDs of the screens that led to the current one, which is the last. */
  private readonly _path: FeatureId[] = [];

  constructor(
    private readonly _settle: () => void,
    private readonly _around: TapCallback,
  ) {}

  run(start: FeatureId): Map<FeatureId, unknown[]> {
    const modules = GameModuleMgr.me;
    const open = modules.$cntlr.openModule.bind(modules.$cntlr);
    const watch = vi.spyOn(modules.$cntlr, 'openModule').mockImplementation((id, data, child) => {
      this._lastData.set(id, data);
      open(id, data, child);
    });
    modules.openUntyped(start);
    this.visit(start);
    watch.mockRestore();
    return new Map([...this._lastData.keys()].map((id) => [id, this._visits.get(id) ?? []]));
  }

  private visit(id: FeatureId): void {
    const data = this._lastData.get(id);
    this._visits.set(id, [...(this._visits.get(id) ?? []), data]);
    this._path.push(id);
    for (let button = this.findNextButton(id); button; button = this.findNextButton(id)) {
      this.tap(id, button);
      // Each visit may open further screens, and use up what they show.
      for (const other of [...this._lastData.keys()]) if (this.needsVisit(other)) this.visit(other);
      this.closeOthers();
      // The item that the screen shows may no longer exist.
      const showsItem = data !== null && typeof data === 'object';
      if (showsItem && !GameModuleMgr.me.isOpen(id)) break;
    }
    this._path.pop();
  }
  private needsVisit(id: FeatureId): boolean {
    const visits = this._visits.get(id) ?? [];
    const hasNewData = !visits.includes(this._lastData.get(id));
    return GameModuleMgr.me.isOpen(id) && hasNewData && visits.length < MAX_VISITS;
  }

  private findNextButton(id: FeatureId): UIObject | undefined {
    const button = this.findButton(id);
    if (button) return button;
    // Reopen the screen, because the last tap may have switched to another page.
    GameModuleMgr.me.$cntlr.closeModule(id);
    return this.findButton(id);
  }
  /** Returns a button of the page, or else one of its tabs, or else one that closes it. */
  private findButton(id: FeatureId): UIObject | undefined {
    if (!GameModuleMgr.me.isOpen(id)) GameModuleMgr.me.openUntyped(id, this._lastData.get(id));
    const buttons = [...findNewButtons(id, this._tappedKinds)];
    const stayingButtons = buttons.filter(({ name }) => !CLOSE_BUTTON.test(name));
    const isTab = (button: UIObject): boolean => button instanceof UIButton && button.mode === 'radio';
    return stayingButtons.find((button) => !isTab(button)) ?? stayingButtons[0] ?? buttons[0];
  }
  private tap(id: FeatureId, button: UIObject): void {
    this._tappedKinds.add(kindOf(button, id));
    this._around(`${nameOf(id)}${pathOf(button)}`, button, () => click(button));
    this._settle();
  }

  /** Closes all screens but those on the path, and the screens that contain them or are pages of them. */
  private closeOthers(): void {
    const isAncestor = (id: FeatureId, other: FeatureId): boolean => {
      const parent = GameModuleMgr.me.getParentModuleId(other);
      return parent > 0 && (parent === id || isAncestor(id, parent as FeatureId));
    };
    const isOnPath = (id: FeatureId): boolean =>
      this._path.some((here) => here === id || isAncestor(here, id) || isAncestor(id, here));
    for (const id of GameModuleMgr.me.getModuleList().slice())
      if (!isOnPath(id)) GameModuleMgr.me.closeModule(id);
    this._settle();
  }
}

/**
 * Taps everything that can be reached from a screen, each kind of button once. `around` performs the tap. Returns the
 * opened screens with the data of each visit.
 */
export const clickEverything = (
  start: FeatureId,
  settle: () => void,
  around: TapCallback,
): Map<FeatureId, unknown[]> => new ScreenTour(settle, around).run(start);

/** Taps each kind of button on a single screen, which `open` must open again after each tap. */
export function clickScreen(
  id: FeatureId,
  open: () => boolean,
  around: (name: string, work: () => void) => void,
): void {
  const tappedKinds = new Set<string>();
  while (open()) {
    const [button] = findNewButtons(id, tappedKinds);
    if (!button) return;
    tappedKinds.add(kindOf(button, id));
    around(pathOf(button), () => click(button));
  }
}

let iconPrices: Map<string, string> | null = null;
/** Returns the small icons of all materials that can be used to pay, each with "type:id" of the material. */
function getPriceIcons(): Map<string, string> {
  const icons = new Map<string, string>();
  for (const materialType of Object.keys(countedMaterials).map(Number))
    for (const id of getMaterialService(materialType)!.getMaterialsMap().keys()) {
      const materialId = Number(id);
      icons.set(getSmallIcon({ materialType, materialId }), `${materialType}:${materialId}`);
    }
  return icons;
}
/** Removes tags such as "[color=#ff0000]". */
const stripTags = (text: string): string => text.replace(/\[[^\]]*\]/g, '');
/** Vertical distances count three times, because the number is usually next to its icon. */
function getDistance(a: UIObject, b: UIObject): number {
  const [from, to] = [a.localToGlobal(), b.localToGlobal()];
  return Math.abs(from.x - to.x) + 3 * Math.abs(from.y - to.y);
}

function isInside(object: UIObject, ...kinds: (new () => UIObject)[]): boolean {
  for (let at: UIObject | null = object; at; at = at.parent)
    if (kinds.some((kind) => at instanceof kind)) return true;
  return false;
}

/** Returns the number that is displayed next to an icon, for example "200" for "100/200". */
function findNumberNextTo(icon: UIObject): string | undefined {
  const texts = [...visibleObjectsIn(icon.parent!)].filter(
    (each) => !(each instanceof UIComponent) && /\d/.test(stripTags(each.text ?? '')),
  );
  const [nearest] = texts.sort((a, b) => getDistance(a, icon) - getDistance(b, icon));
  return stripTags(nearest?.text ?? '').match(/\d+(?=\D*$)/)?.[0];
}

/**
 * Returns the price of a button as it is displayed, "type:id:count#…": each material icon near the button with the
 * nearest number. Ignores the player's own balance in the top bar.
 */
export function getShownPrice(button: UIObject): string {
  iconPrices ??= getPriceIcons();
  for (let around: UIObject | null = button; around; around = around.parent) {
    const icons = [...visibleObjectsIn(around)].filter(
      (each): each is UIDynamicImage =>
        each instanceof UIDynamicImage &&
        iconPrices!.has(each.url) &&
        !isInside(each, C_TopMoneyComp, LobbyTopComp),
    );
    // If some prices have their own component, ignore all other numbers.
    const framedIcons = icons.filter((each) => isInside(each, C_CostComp));
    const prices = (framedIcons.length > 0 ? framedIcons : icons).flatMap((icon) => {
      const count = findNumberNextTo(icon);
      return count ? `${iconPrices!.get(icon.url)}:${count}` : [];
    });
    if (prices.length > 0) return prices.sort().join('#');
  }
  return '';
}
