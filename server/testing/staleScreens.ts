// Finds open screens that are out of date: after each change, they must look like a newly opened copy.

import type { FeatureId } from '../../src/base/ids';
import { UIComponent } from '../../src/engine/ui/uiComponent';
import type { UIObject } from '../../src/engine/ui/uiObject';
import { LayerManager } from '../../src/framework/panels/layerManager';
import type { GameCntlr } from '../../src/game/registry/gameCntlr';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { hosts, nameOf } from './screens';

/** Visible text, icon, controller states and grey state by path. Clocks and random tips are ignored. */
type ScreenState = Map<string, string>;
const TIME_PATTERN = /\d:\d\d|\d秒/;
/** Returns the text, or an empty one if it shows a time, because some countdowns only start when a screen opens. */
export const getStaticText = ({ text }: UIObject): string | null =>
  TIME_PATTERN.test(text ?? '') ? '' : text;
function getState(ui: UIObject): ScreenState {
  const state: ScreenState = new Map();
  const add = (object: UIObject, path: string): void => {
    if (!object.isEffectivelyVisible) return;
    const isComponent = object instanceof UIComponent;
    const states = isComponent ? object.controllers.map(({ selectedIndex }) => selectedIndex) : [];
    const isRandomTip = object.name === 'lb_tips';
    const text = isRandomTip ? '' : getStaticText(object);
    state.set(path, [text, object.icon, object.grayed, ...states].join());
    if (isComponent)
      for (const [i, child] of object.children.entries()) add(child, `${path}/${child.name || i}`);
  };
  add(ui, '');
  return state;
}

interface OpenScreen {
  id: FeatureId;
  cntlr: GameCntlr;
  data: unknown;
}
function getOpenScreens(): OpenScreen[] {
  const modules = GameModuleMgr.me;
  return modules.getModuleList().flatMap((id) => {
    const { cntlr } = modules.getModule<any>(id);
    return cntlr?.ui && !hosts.has(id) ? [{ id, cntlr, data: cntlr._data }] : [];
  });
}
function openCopy({ id, cntlr, data }: OpenScreen): GameCntlr {
  const copy: GameCntlr<any, any> = new (cntlr.constructor as any)();
  copy.setModuleID(id);
  copy.setService(GameModuleMgr.me.getModule(id)!.serivce);
  copy.startup();
  copy.buildUI();
  LayerManager.instance.get2dLayerByType(copy.view.layerType).addChild(copy.view.container);
  copy.show(data);
  return copy;
}
function closeCopy(copy: GameCntlr): ScreenState | null {
  const state = copy.ui && getState(copy.ui);
  copy.hide();
  copy.view.container.removeFromParent();
  return state;
}

/** Screens that may differ from a new copy, with the reason. */
const ALLOWED_DIFFERENCES: Partial<Record<string, string>> = {
  Fashion: 'it opens with the equipped costume',
  GemWash: 'a refined gem has another ID',
  SoldierStore: 'cards are turned by an animation',
  BodyEquipTips: 'the slot of a removed gem stays empty',
};
interface LastCopy {
  data: unknown;
  state: ScreenState;
}
/** The last new copy of each screen. At first, the state of the screen itself. */
const lastCopies = new Map<FeatureId, LastCopy>();

const describeDifference = (id: FeatureId, path: string, actual?: string, expected?: string): string =>
  `${nameOf(id)}${path} still shows "${actual}", a new copy shows "${expected}"`;

/** State before and after a tap. */
interface StateChange {
  before: ScreenState;
  after: ScreenState;
}
/** Yields what has changed on new copies, but not on the open screen. */
function* findMissedChanges(id: FeatureId, screen: StateChange, copy: StateChange): Generator<string> {
  for (const path of new Set([...copy.after.keys(), ...copy.before.keys()])) {
    const [actual, expected] = [screen.after.get(path), copy.after.get(path)];
    const hasCopyChanged = expected !== copy.before.get(path);
    if (!hasCopyChanged || actual === expected) continue;
    // Skip what differed before the tap, too, because it is the player's selection.
    const wasSame = screen.before.get(path) === copy.before.get(path);
    const parentPath = path.slice(0, path.lastIndexOf('/'));
    const isParentVisible = screen.before.has(parentPath) && screen.after.has(parentPath);
    if (wasSame && isParentVisible) yield describeDifference(id, path, actual, expected);
  }
}

/**
 * Finds open screens that miss a change. Call this function before a tap, its result after the tap to open new copies, and
 * the result of that after time has passed to compare them.
 */
export function watchScreens(): (hasSentRequest: boolean) => () => string[] {
  const statesBefore = new Map<FeatureId, ScreenState>();
  for (const { id, cntlr, data } of getOpenScreens()) {
    const state = getState(cntlr.ui);
    statesBefore.set(id, state);
    const lastCopy = lastCopies.get(id);
    if (!lastCopy || lastCopy.data !== data) lastCopies.set(id, { data, state });
  }
  return (hasSentRequest) => {
    if (!hasSentRequest) return () => [];
    const pairs = getOpenScreens().map((open) => ({ ...open, copy: openCopy(open) }));
    return () => {
      const previousCopies = new Map(lastCopies);
      lastCopies.clear();
      return pairs.flatMap(({ id, cntlr, data, copy }) => {
        const copyState = closeCopy(copy);
        if (!copyState || !cntlr.ui) return [];
        lastCopies.set(id, { data, state: copyState });
        const stateBefore = statesBefore.get(id);
        const previousCopy = previousCopies.get(id);
        const wasOpen = stateBefore && previousCopy && previousCopy.data === data;
        if (!wasOpen || ALLOWED_DIFFERENCES[nameOf(id)]) return [];
        const screen = { before: stateBefore, after: getState(cntlr.ui) };
        return [...findMissedChanges(id, screen, { before: previousCopy.state, after: copyState })];
      });
    };
  };
}

/** Screens that always differ from a new copy, with the reason. */
const ALWAYS_DIFFERENT: Partial<Record<string, string>> = {
  LotteryShow: 'its cards are turned sequentially',
  LotteryTreasure: 'a skipped animation stays skipped',
  WeeklyTargetScore: 'its points are counted up',
};
/** Yields everything on an open screen that differs from a newly opened copy. */
export function* compareWithCopy(id: FeatureId, settle: () => void): Generator<string> {
  // The item that the screen shows may no longer exist.
  const open = getOpenScreens().find((each) => each.id === id);
  if (!open || ALWAYS_DIFFERENT[nameOf(id)]) return;
  const copy = openCopy(open);
  settle();
  const copyState = closeCopy(copy);
  if (!copyState || !open.cntlr.ui) return;
  const state = getState(open.cntlr.ui);
  for (const path of new Set([...state.keys(), ...copyState.keys()])) {
    const [actual, expected] = [state.get(path), copyState.get(path)];
    if (actual !== expected) yield describeDifference(id, path, actual, expected);
  }
}

/**
 * Opens each screen with its first and then with its last data, and runs `events` while it is open. Yields
 * everything that differs from a newly opened copy.
 */
export function* findStaleScreens(
  events: readonly (() => void)[],
  settle: () => void,
  screens: ReadonlyMap<FeatureId, readonly unknown[]>,
): Generator<string> {
  const modules = GameModuleMgr.me;
  for (const [id, visits] of screens) {
    for (const data of [visits[0], visits.at(-1)]) {
      modules.closeModuleAll();
      modules.openUntyped(id, data);
    }
    for (const runEvent of events) {
      runEvent();
      settle();
      yield* compareWithCopy(id, settle);
    }
  }
}
