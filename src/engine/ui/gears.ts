import { animate } from './animate';
import type { GearData, GearValue, XY } from './format';
import { interpolateValues, readProp, writeProp } from './props';
import type { UIController } from './uiController';
import type { UIObject } from './uiObject';

interface Gear {
  data: GearData;
  /** True if `data` is a copy. It is copied before the first change, because all instances share the package's data. */
  isCopied: boolean;
  controller: UIController;
  /** Stops the running animation. */
  stop: (() => void) | null;
}

/**
 * Gears change the properties of an object with the page of a controller. A value that code sets is stored for the
 * current page.
 */
export class GearSet {
  private _gears: Gear[] = [];
  private _suspendCount = 0;

  constructor(private readonly _owner: UIObject) {}

  add(data: GearData, controller: UIController): void {
    this._gears.push({ data, isCopied: false, controller, stop: null });
  }

  /** Called when the controller has changed its page. The `first` change isn't animated. */
  apply(controller: UIController, first = false): void {
    this.withoutStoring(() => {
      for (const gear of this._gears) if (gear.controller === controller) this.applyGear(gear, first);
    });
  }

  /** Runs `change` without storing its values for the current page. */
  withoutStoring(change: () => void): void {
    this._suspendCount++;
    try {
      change();
    } finally {
      this._suspendCount--;
    }
  }

  /** Stores the property for the current page. Called when code has changed it. */
  storeValue(prop: GearData['prop']): void {
    if (this._suspendCount > 0) return;
    for (const gear of this._gears) {
      if (gear.data.prop !== prop) continue;
      gear.stop?.();
      const page = gear.controller.selectedIndex;
      const value = readProp(this._owner, prop);
      const { pages, values } = gear.data;
      if (values) getOwnData(gear).values![page] = pickMembers(value, gear.data.fallback) as GearValue;
      else if (pages && prop === 'touchable' && pages.includes(page) !== value) {
        getOwnData(gear).pages = value ? [...pages, page] : pages.filter((other) => other !== page);
      }
    }
  }

  /** Adds an offset to the position or size of all pages, because the object has followed another one. */
  shift(prop: 'xy' | 'size', dx: number, dy: number): void {
    if (dx === 0 && dy === 0) return;
    const addOffset = (value: GearValue): XY => [(value as XY)[0] + dx, (value as XY)[1] + dy];
    for (const gear of this._gears) {
      if (gear.data.prop !== prop || !gear.data.values) continue;
      const data = getOwnData(gear);
      for (const [page, value] of Object.entries(data.values!)) data.values![Number(page)] = addOffset(value);
      if (data.fallback) data.fallback = addOffset(data.fallback);
    }
  }

  dispose(): void {
    for (const gear of this._gears) gear.stop?.();
    this._gears = [];
  }

  private applyGear(gear: Gear, first: boolean): void {
    const { data, controller } = gear;
    const owner = this._owner;
    const page = controller.selectedIndex;
    if (data.prop === 'visible') {
      owner.pageVisible = this._gears.every(
        (other) =>
          other.data.prop !== 'visible' ||
          (other.data.pages?.includes(other.controller.selectedIndex) ?? true),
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
    const stop = animate(data.tween, (progress) =>
      this.withoutStoring(() => writeProp(owner, data.prop, interpolateValues(from, value, progress))),
    );
    gear.stop = () => {
      stop();
      gear.stop = null;
    };
  }
}

/** Changes an object without storing the values for the current page. */
export function withoutGears(object: UIObject, change: () => void): void {
  if (object.hasGears) object.gears.withoutStoring(change);
  else change();
}

/** Returns the gear's own data, which can be changed. */
function getOwnData(gear: Gear): GearData {
  if (!gear.isCopied) {
    const { values } = gear.data;
    gear.data = { ...gear.data, ...(values ? { values: { ...values } } : {}) };
    gear.isCopied = true;
  }
  return gear.data;
}

/** Removes the members of a value that the gear doesn't control. */
function pickMembers(value: unknown, example: GearValue | undefined): unknown {
  if (typeof example !== 'object' || Array.isArray(example)) return value;
  return Object.fromEntries(Object.entries(value as object).filter(([key]) => key in example));
}
