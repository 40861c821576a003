// Finds open screens that are out of date. A newly opened copy of a screen shows the current data, so what has changed on
// the copy must have changed on the open screen, too.

import type { FeatureId } from '../../src/base/ids';
import { UIComponent } from '../../src/engine/ui/uiComponent';
import type { UIObject } from '../../src/engine/ui/uiObject';
import { LayerManager } from '../../src/framework/panels/layerManager';
import type { GameCntlr } from '../../src/game/registry/gameCntlr';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { hostScreens, nameOf } from './screens';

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
    return cntlr?.ui && !hostScreens.has(id) ? [{ id, cntlr, data: cntlr._data }] : [];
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

const describeDifference = (id: FeatureId, path: string, shown?: string, expected?: string): string =>
  `${nameOf(id)}${path} still shows "${shown}", a new copy shows "${expected}"`;

/** What an open screen shows, and what new copies of it show, before and after a tap. */
interface ScreenComparison {
  shownBefore: ScreenState;
  shownNow: ScreenState;
  expectedBefore: ScreenState;
  expectedNow: ScreenState;
}
/** Yields the paths of what has changed on the copies, but not on the open screen. */
function* findMissedChanges({
  shownBefore,
  shownNow,
  expectedBefore,
  expectedNow,
}: ScreenComparison): Generator<string> {
  for (const path of new Set([...expectedNow.keys(), ...expectedBefore.keys()])) {
    const hasChanged = expectedNow.get(path) !== expectedBefore.get(path);
    const isOutdated = shownNow.get(path) !== expectedNow.get(path);
    // If they differed before the tap, too, it is the player's selection.
    const wasCorrect = shownBefore.get(path) === expectedBefore.get(path);
    if (!hasChanged || !isOutdated || !wasCorrect) continue;
    // What is inside of an invisible object can't be compared.
    const parentPath = path.slice(0, path.lastIndexOf('/'));
    const isParentVisible = shownBefore.has(parentPath) && shownNow.has(parentPath);
    if (isParentVisible) yield path;
  }
}

/** State of a new copy, and the data with which it was opened. */
interface CopyState {
  data: unknown;
  state: ScreenState;
}
/** The last copy of each screen, so that a tap needs no copies from before it. */
const lastCopies = new Map<FeatureId, CopyState>();

/**
 * Finds what open screens miss after a tap: create a watch before the tap, open the copies after it, and compare them after
 * time has passed.
 */
export class ScreenWatch {
  private readonly _shownBefore = new Map<FeatureId, ScreenState>();
  /** The last copies from before the tap. */
  private _copiesBefore = new Map<FeatureId, CopyState>();
  private _copies: { screen: OpenScreen; copy: GameCntlr }[] = [];

  constructor() {
    for (const { id, cntlr, data } of getOpenScreens()) {
      const state = getState(cntlr.ui);
      this._shownBefore.set(id, state);
      const lastCopy = lastCopies.get(id);
      // The screen has just been opened with these data, so it still looks like a new copy.
      if (!lastCopy || lastCopy.data !== data) lastCopies.set(id, { data, state });
    }
  }

  /** Call it only after taps that have sent a request, because others don't change any data. */
  openCopies(): void {
    this._copiesBefore = new Map(lastCopies);
    lastCopies.clear();
    this._copies = getOpenScreens().map((screen) => ({ screen, copy: openCopy(screen) }));
  }

  /** Closes the copies, and describes all changes that the open screens don't show. */
  compareCopies(): string[] {
    return this._copies.flatMap(({ screen: { id, cntlr, data }, copy }) => {
      const expectedNow = closeCopy(copy);
      if (!expectedNow || !cntlr.ui) return [];
      lastCopies.set(id, { data, state: expectedNow });
      const shownBefore = this._shownBefore.get(id);
      const copyBefore = this._copiesBefore.get(id);
      const wasOpen = shownBefore && copyBefore && copyBefore.data === data;
      if (!wasOpen || ALLOWED_DIFFERENCES[nameOf(id)]) return [];
      const shownNow = getState(cntlr.ui);
      const missedPaths = findMissedChanges({
        shownBefore,
        shownNow,
        expectedBefore: copyBefore.state,
        expectedNow,
      });
      return [...missedPaths].map((path) =>
        describeDifference(id, path, shownNow.get(path), expectedNow.get(path)),
      );
    });
  }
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
  const screenState = getState(open.cntlr.ui);
  for (const path of new Set([...screenState.keys(), ...copyState.keys()])) {
    const [shown, expected] = [screenState.get(path), copyState.get(path)];
    if (shown !== expected) yield describeDifference(id, path, shown, expected);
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
