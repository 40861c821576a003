// The screens of a test's player: the built components and their real controllers, without pictures. Presses go the way
// of a finger's.

import fs from 'node:fs';
import { gunzipSync } from 'node:zlib';
import { vi } from 'vitest';
import { ByteReader } from '../../src/base/bytes';
import type { FeatureId } from '../../src/base/ids';
import { RandomUtil } from '../../src/base/randomUtil';
import { reportError } from '../../src/base/report';
import { countedMaterials } from '../../src/data/cells';
import { PointerType } from '../../src/engine/display/pointer';
import { setTextureLoader } from '../../src/engine/display/textures';
import { UIButton } from '../../src/engine/ui/uiButton';
import { UIComponent } from '../../src/engine/ui/uiComponent';
import { UIInput } from '../../src/engine/ui/uiInput';
import { UIList } from '../../src/engine/ui/uiList';
import { UILoader } from '../../src/engine/ui/uiLoader';
import type { UIObject } from '../../src/engine/ui/uiObject';
import { LayerManager } from '../../src/framework/panels/layerManager';
import { SystemPanels } from '../../src/framework/panels/systemPanels';
import { MusicConst } from '../../src/framework/sounds/musicConst';
import { RegisterModule } from '../../src/game/boot/registerModule';
import { bindCommon } from '../../src/game/comp/common/binder';
import { GameModuleMgr } from '../../src/game/framework/gameModuleMgr';
import { moduleTable } from '../../src/game/framework/moduleTable';
import { moduleClasses } from '../../src/game/module/moduleClasses';
import { C_CostComp, C_TopMoneyComp } from '../../src/game/ui/Common';
import { LobbyTopComp } from '../../src/game/ui/Lobby';
import { materialsOf, smallIcon } from '../../src/game/utils/materials';
import { FGuiUIPackageLoadHelper } from '../../src/projectCore/config/uiPackages';
import { confirmOrder } from '../rules/payments';
import type { testGame } from './game';

const LAYERS = ['battle', 'lobby', 'popup', 'popupcustom', 'effect', 'tips', 'newbie', 'aboveNewbie'];

/** Questions that were asked; all are answered with yes. */
export const questions: string[] = [];

export function loadPackages(file: string): void {
  const bundle = new ByteReader(gunzipSync(fs.readFileSync(file)));
  for (let left = bundle.readShort(); left > 0; left--) {
    const name = bundle.readUTF();
    FGuiUIPackageLoadHelper.parseUIPkg(name, bundle.readBytes(bundle.readInt()));
  }
}

const known = new Set<string>();
/** The same pictures are asked for thousands of times. */
function hasFile(file: string): boolean {
  if (!known.has(file) && fs.existsSync(file)) known.add(file);
  return known.has(file);
}

/** After `startClient`. Videos and payments succeed at once, and chance is the same in every run. */
export function openScreens(server: ReturnType<typeof testGame>): void {
  const chance = new RandomUtil(16807, 0, 2147483647, 1);
  vi.spyOn(Math, 'random').mockImplementation(() => chance.nextFloat());
  LayerManager.instance.initLayerManager(LAYERS, 1.775, 2.3);
  setTextureLoader((url, done) => {
    if (!hasFile(url)) reportError(`no picture ${url}`);
    done(null);
  });
  vi.spyOn(MusicConst, 'playSound').mockImplementation((file) => {
    if (!hasFile(file)) reportError(`no sound ${file}`);
    return null;
  });
  for (const file of ['fguipkg', 'screens']) loadPackages(`res/ui/${file}.bin`);
  bindCommon();
  vi.stubGlobal('game_js_vars', {
    funcPlayRewardAd: (seen: () => void) => seen(),
    funcPlatformPay({ orderId, sign }: { orderId: number; sign: string }) {
      confirmOrder(server.game, orderId, sign);
      server.game.store.commits.commit();
    },
    funcGetShowEntryReward: () => ({ isOpen: true, hasReward: true }),
    funcAddShortcut: (added: () => void) => added(),
    funcShareGame: (_param: unknown, _text: string, _picture: string, shared: () => void) => shared(),
  });
  vi.spyOn(SystemPanels, 'showConfirmPanel').mockImplementation((text, confirm, target) => {
    questions.push(text);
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

const isSeen = (object: UIObject | null): boolean =>
  object === null || (object.finalVisible && isSeen(object.parent));

export const nameOf = (id: FeatureId): string => moduleTable.find((row) => row.id === id)!.name;
export const pathOf = (object: UIObject): string =>
  object.parent ? `${pathOf(object.parent)}/${object.name || object.parent.getChildIndex(object)}` : '';

/** All that a screen shows, from the outside in. */
export function* seenIn(object: UIObject): Generator<UIObject> {
  if (!object.finalVisible) return;
  yield object;
  if (object instanceof UIComponent) for (const child of object.children) yield* seenIn(child);
}

/** All that the open screens show. */
function allSeen(): UIObject[] {
  const modules = GameModuleMgr.me;
  return modules.getModuleList().flatMap((id) => {
    const ui = modules.getModule(id)?.cntlr?.ui;
    return ui ? [...seenIn(ui)] : [];
  });
}
export const look = (): string =>
  allSeen()
    .map((each) => {
      const pages = each instanceof UIComponent ? each.controllers.map((one) => one.selectedIndex) : [];
      return [each.text, each.icon, each.x, each.y, each.alpha, each.grayed, ...pages].join();
    })
    .join('\n');

/** The middle of one lies on the other. */
function isOn(object: UIObject, other: UIObject): boolean {
  const area = object.node.getStageRect();
  const { x, y } = other.globalToLocal(area.x + area.width / 2, area.y + area.height / 2);
  return x >= 0 && y >= 0 && x <= other.width && y <= other.height;
}
/** Parts that can be pressed and fill their whole screen. */
export const coversNow = (): string[] =>
  allSeen().flatMap((each) => {
    let screen = each;
    while (screen.parent) screen = screen.parent;
    const fills = each !== screen && each.width >= screen.width && each.height >= screen.height;
    return fills && each.has(PointerType.CLICK) ? pathOf(each) : [];
  });
/** What scrolls may be anywhere. */
export function isOutside(object: UIObject): boolean {
  let root = object;
  for (; root.parent; root = root.parent) if (root.parent.scrollPane) return false;
  return !isOn(object, root);
}
/** Words for an empty list that stand on it while it is full. */
export const wrongWords = (): string[] =>
  allSeen().flatMap((list) => {
    if (!(list instanceof UIList) || list.numItems === 0) return [];
    const beside = list.parent?.children.filter((each) => isSeen(each) && isOn(each, list)) ?? [];
    return beside.flatMap(({ text }) => (text?.startsWith('还没有') ? text : []));
  });

/** A short touch; what can't be touched stays as it is. */
export function press(object: UIObject): void {
  for (let at: UIObject | null = object; at; at = at.parent) if (!at.touchable || !isSeen(at)) return;
  const { pointer } = LayerManager.instance.stage;
  // Nobody presses before a window can be seen.
  const clock = vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 1000);
  pointer.dispatchTo(object.node, PointerType.DOWN);
  clock.mockRestore();
  for (const type of [PointerType.UP, PointerType.CLICK])
    if (!object.isDisposed) pointer.dispatchTo(object.node, type);
}

/** Buttons of one kind have one name, cells of a list one each. Screens share components, and hosts their frame. */
function kindOf(object: UIObject, screen: FeatureId): string {
  const names: (string | number)[] = [];
  let at = object;
  do {
    names.unshift(at.name || (at.parent?.getChildIndex(at) ?? ''));
    if (!at.parent) break;
    at = at.parent;
  } while (!at.resourceURL);
  return `${at.parent ? at.resourceURL : screen}/${names.join('/')}`;
}

/** Further rows of a list tell nothing new, unless they are the pages of a screen. */
const MOST_ROWS = 2;
export const hosts = new Set<FeatureId | null>(moduleTable.map(({ parent }) => parent));
const MOST_VISITS = 4;
const WAY_OUT = /close|quit|img_bg/;

function canPress(object: UIObject, screen: FeatureId): boolean {
  if (!object.has(PointerType.CLICK) || object instanceof UIInput) return false;
  for (let at: UIObject | null = object; at; at = at.parent) {
    const row = at.parent instanceof UIList && !hosts.has(screen) ? at.parent.getChildIndex(at) : 0;
    if (!at.touchable || row >= MOST_ROWS) return false;
  }
  return true;
}

/**
 * Presses everything that can be reached from a screen, each kind of button once; `around` carries out the press.
 * Answers the screens that have opened, each with the data with which it was visited.
 */
export function pressEverything(
  start: FeatureId,
  settle: () => void,
  around: (name: string, button: UIObject, work: () => void) => void,
): Map<FeatureId, unknown[]> {
  const modules = GameModuleMgr.me;
  const opened = new Map<FeatureId, unknown>();
  const visits = new Map<FeatureId, unknown[]>();
  const pressed = new Set<string>();
  const open = modules.$cntlr.openModule.bind(modules.$cntlr);
  const watch = vi.spyOn(modules.$cntlr, 'openModule').mockImplementation((id, data, child) => {
    opened.set(id, data);
    open(id, data, child);
  });
  const nextIn = (id: FeatureId): UIObject | undefined => {
    if (!modules.isOpen(id)) modules.openUntyped(id, opened.get(id));
    const { ui } = modules.getModule(id)!.cntlr!;
    const all = ui
      ? [...seenIn(ui)].filter((each) => canPress(each, id) && !pressed.has(kindOf(each, id)))
      : [];
    // First the page, then its tabs, then the ways out.
    const stays = all.filter(({ name }) => !WAY_OUT.test(name));
    return stays.find((each) => !(each instanceof UIButton && each.mode === 'radio')) ?? stays[0] ?? all[0];
  };
  const isNew = (id: FeatureId): boolean => {
    const seen = visits.get(id) ?? [];
    return modules.isOpen(id) && !seen.includes(opened.get(id)) && seen.length < MOST_VISITS;
  };
  /** Where the player stands: the screens that led here. */
  const path: FeatureId[] = [];
  const isAbove = (id: FeatureId, other: FeatureId): boolean => {
    const parent = modules.getParentModuleId(other);
    return parent > 0 && (parent === id || isAbove(id, parent as FeatureId));
  };
  const closeOthers = (): void => {
    for (const id of modules.getModuleList().slice())
      if (!path.some((here) => here === id || isAbove(here, id) || isAbove(id, here)))
        modules.closeModule(id);
    settle();
  };
  const visit = (id: FeatureId): void => {
    const data = opened.get(id);
    visits.set(id, [...(visits.get(id) ?? []), data]);
    path.push(id);
    for (;;) {
      let button = nextIn(id);
      if (!button) {
        // What was pressed may have turned it to another page.
        modules.$cntlr.closeModule(id);
        button = nextIn(id);
      }
      if (!button) break;
      const next = button;
      pressed.add(kindOf(next, id));
      around(`${nameOf(id)}${pathOf(next)}`, next, () => press(next));
      settle();
      // One visit may have seen the others, and used up what they show.
      for (const other of [...opened.keys()]) if (isNew(other)) visit(other);
      closeOthers();
      // What it was opened with may be gone by now.
      if (data && typeof data === 'object' && !modules.isOpen(id)) break;
    }
    path.pop();
  };
  modules.openUntyped(start);
  visit(start);
  watch.mockRestore();
  return new Map([...opened.keys()].map((id) => [id, visits.get(id) ?? []]));
}

let pictures: Map<string, string> | null = null;
/** Small pictures of all that can be paid with. */
function priceIcons(): Map<string, string> {
  const kinds = Object.keys(countedMaterials).flatMap((type) =>
    [...materialsOf(Number(type)).getMaterialsMap().keys()].map((id) => ({
      materialType: Number(type),
      materialId: Number(id),
    })),
  );
  return new Map(kinds.map((kind) => [smallIcon(kind), `${kind.materialType}:${kind.materialId}`]));
}
const plain = (text: string): string => text.replace(/\[[^\]]*\]/g, '');
function distance(a: UIObject, b: UIObject): number {
  const [from, to] = [a.localToGlobal(), b.localToGlobal()];
  return Math.abs(from.x - to.x) + 3 * Math.abs(from.y - to.y);
}

function isIn(object: UIObject, ...kinds: (new () => UIObject)[]): boolean {
  for (let at: UIObject | null = object; at; at = at.parent)
    if (kinds.some((kind) => at instanceof kind)) return true;
  return false;
}

/**
 * What a button costs as a player reads it, "type:id:count#…": the small pictures of materials next to it, each with
 * the last number beside it. What the player owns stands in the bar at the top.
 */
export function priceShown(button: UIObject): string {
  pictures ??= priceIcons();
  for (let around: UIObject | null = button; around; around = around.parent) {
    const icons = [...seenIn(around)].filter(
      (each): each is UILoader =>
        each instanceof UILoader && pictures!.has(each.url) && !isIn(each, C_TopMoneyComp, LobbyTopComp),
    );
    // Where prices have a frame of their own, other numbers are none.
    const framed = icons.filter((each) => isIn(each, C_CostComp));
    const prices = (framed.length > 0 ? framed : icons).flatMap((icon) => {
      const texts = [...seenIn(icon.parent!)].filter(
        (each) => !(each instanceof UIComponent) && /\d/.test(plain(each.text ?? '')),
      );
      const [nearest] = texts.sort((a, b) => distance(a, icon) - distance(b, icon));
      const count = plain(nearest?.text ?? '').match(/\d+(?=\D*$)/)?.[0];
      return count ? `${pictures!.get(icon.url)}:${count}` : [];
    });
    if (prices.length > 0) return prices.sort().join('#');
  }
  return '';
}
