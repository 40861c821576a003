// Taps everything on the headless screens, each kind of button once.

import { vi } from 'vitest';
import type { FeatureId } from '../../src/base/ids';
import { PointerType } from '../../src/engine/display/pointer';
import { UIButton } from '../../src/engine/ui/uiButton';
import { UIComponent } from '../../src/engine/ui/uiComponent';
import { UIInput } from '../../src/engine/ui/uiInput';
import { UIList } from '../../src/engine/ui/uiList';
import type { UIObject } from '../../src/engine/ui/uiObject';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { click, hostScreens, nameInParent, nameOf, pathOf, visibleObjectsIn, withAncestors } from './screens';

/** Only the first rows of a list are tapped, except in `hostScreens`, whose lists contain their pages. */
const MAX_ROWS = 2;
/** Limit of visits per screen, each with other data. */
const MAX_VISITS = 4;
const CLOSE_BUTTON = /close|quit|img_bg/;
/** Numbers, times, and "ten thousand" in rounded amounts. They change all the time. */
const AMOUNTS = /[\d.:万]+/g;

/** Describes the state of a button, because a button with another label or state does something else. */
function stateOf(object: UIObject): string {
  const controllers = object instanceof UIComponent ? object.controllers : [];
  // The controller "button" only shows whether the button is pressed or selected.
  const states = controllers.map(({ name, selectedIndex }) => (name === 'button' ? '' : selectedIndex));
  const label = object instanceof UIButton ? (object.text ?? '').replace(AMOUNTS, '') : '';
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
  const componentId = component?.parent ? component.resourceURL : screen;
  // There are too many unnamed tiles in the mine to tap each of them in each state.
  const isMineTile = !object.name && !(object.parent instanceof UIList);
  return [componentId, ...path, isMineTile ? '' : stateOf(object)].join('/');
}

const isFurtherRow = (object: UIObject): boolean =>
  object.parent instanceof UIList && object.parent.getChildIndex(object) >= MAX_ROWS;
function canClick(object: UIObject, screen: FeatureId): boolean {
  if (!object.has(PointerType.CLICK) || object instanceof UIInput) return false;
  const objects = withAncestors(object);
  const isSkipped = !hostScreens.has(screen) && objects.some(isFurtherRow);
  return !isSkipped && objects.every(({ touchable }) => touchable);
}
/** Returns the buttons of an open screen whose kind hasn't been tapped yet. */
function findNewButtons(screen: FeatureId, tappedKinds: Set<string>): UIObject[] {
  const { ui } = GameModuleMgr.me.getModule(screen)!.cntlr!;
  if (!ui) return [];
  return visibleObjectsIn(ui).filter(
    (object) => canClick(object, screen) && !tappedKinds.has(kindOf(object, screen)),
  );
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
    const buttons = findNewButtons(id, this._tappedKinds);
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
