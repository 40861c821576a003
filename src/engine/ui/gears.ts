// What the pages of a controller do to an object. A value that code sets while a page is chosen belongs to that
// page from then on.

import { animate } from './animate';
import type { GearData, GearValue, XY } from './format';
import { interpolateValues, readProp, writeProp } from './props';
import type { UIController } from './uiController';
import type { UIObject } from './uiObject';

interface Gear {
  data: GearData;
  /** The package's record serves every instance; the first change makes a copy. */
  own: boolean;
  controller: UIController;
  stop: (() => void) | null;
}

export class GearSet {
  private _gears: Gear[] = [];
  private _quiet = 0;

  constructor(private readonly _owner: UIObject) {}

  add(data: GearData, controller: UIController): void {
    this._gears.push({ data, own: false, controller, stop: null });
  }

  /** The controller has turned to another page; the first time nothing moves. */
  apply(controller: UIController, first = false): void {
    this.withoutStoring(() => {
      for (const gear of this._gears) if (gear.controller === controller) this.applyOne(gear, first);
    });
  }

  /** Values that `change` sets don't become those of the chosen page. */
  withoutStoring(change: () => void): void {
    this._quiet++;
    try {
      change();
    } finally {
      this._quiet--;
    }
  }

  /** Code has changed the property. */
  storeValue(prop: GearData['prop']): void {
    if (this._quiet > 0) return;
    for (const gear of this._gears) {
      if (gear.data.prop !== prop) continue;
      gear.stop?.();
      const page = gear.controller.selectedIndex;
      const value = readProp(this._owner, prop);
      const { pages, values } = gear.data;
      if (values) copy(gear).values![page] = pickMembers(value, gear.data.fallback) as GearValue;
      else if (pages && prop === 'touchable' && pages.includes(page) !== value) {
        copy(gear).pages = value ? [...pages, page] : pages.filter((each) => each !== page);
      }
    }
  }

  /** The object has followed something else, so its place or size changes on all pages. */
  shift(prop: 'xy' | 'size', dx: number, dy: number): void {
    if (dx === 0 && dy === 0) return;
    const moved = (value: GearValue): XY => [(value as XY)[0] + dx, (value as XY)[1] + dy];
    for (const gear of this._gears) {
      if (gear.data.prop !== prop || !gear.data.values) continue;
      const data = copy(gear);
      for (const [page, value] of Object.entries(data.values!)) data.values![Number(page)] = moved(value);
      if (data.fallback) data.fallback = moved(data.fallback);
    }
  }

  dispose(): void {
    for (const gear of this._gears) gear.stop?.();
    this._gears = [];
  }

  private applyOne(gear: Gear, first: boolean): void {
    const { data, controller } = gear;
    const owner = this._owner;
    const page = controller.selectedIndex;
    if (data.prop === 'visible') {
      owner.pageVisible = this._gears.every(
        (each) =>
          each.data.prop !== 'visible' || (each.data.pages?.includes(each.controller.selectedIndex) ?? true),
      );
      return;
    }
    if (data.prop === 'touchable' && data.pages) {
      owner.touchable = data.pages.includes(page);
      return;
    }
    const value = data.values?.[page] ?? data.fallback;
    if (value === undefined) return;
    gear.stop?.();
    if (first || !data.tween || !owner.onStage) {
      writeProp(owner, data.prop, value);
      return;
    }
    const from = readProp(owner, data.prop);
    const stop = animate(data.tween, (share) =>
      this.withoutStoring(() => writeProp(owner, data.prop, interpolateValues(from, value, share))),
    );
    gear.stop = () => {
      stop();
      gear.stop = null;
    };
  }
}

/** Changes an object without making the change a part of the chosen page. */
export function withoutGears(object: UIObject, change: () => void): void {
  if (object.hasGears) object.gears.withoutStoring(change);
  else change();
}

function copy(gear: Gear): GearData {
  if (!gear.own) {
    const { values } = gear.data;
    gear.data = { ...gear.data, ...(values ? { values: { ...values } } : {}) };
    gear.own = true;
  }
  return gear.data;
}

/** Leaves only those members of a value that the pages change too. */
function pickMembers(value: unknown, like: GearValue | undefined): unknown {
  if (typeof like !== 'object' || Array.isArray(like)) return value;
  return Object.fromEntries(Object.entries(value as object).filter(([key]) => key in like));
}
