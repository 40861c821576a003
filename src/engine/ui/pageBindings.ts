import { animate } from './animate';
import type { BoundValue, PageBinding, Vec2 } from './format';
import type { PageController } from './pageController';
import { interpolateValues, readProp, writeProp } from './props';
import type { UIObject } from './uiObject';

interface ActiveBinding {
  data: PageBinding;
  /** True if `data` is a copy. It is copied before the first change, because all instances share the package's data. */
  isCopied: boolean;
  controller: PageController;
  /** Stops the running animation. */
  stop: (() => void) | null;
}

/**
 * Page bindings change the properties of an object with the page of a controller. A value that code sets is stored for the
 * current page.
 */
export class PageBindings {
  private _bindings: ActiveBinding[] = [];
  private _suspendCount = 0;

  constructor(private readonly _owner: UIObject) {}

  add(data: PageBinding, controller: PageController): void {
    this._bindings.push({ data, isCopied: false, controller, stop: null });
  }

  /** Called when the controller has changed its page. The `first` change isn't animated. */
  apply(controller: PageController, first = false): void {
    this.withoutStoring(() => {
      for (const binding of this._bindings)
        if (binding.controller === controller) this.applyBinding(binding, first);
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
  storeValue(prop: PageBinding['prop']): void {
    if (this._suspendCount > 0) return;
    for (const binding of this._bindings) {
      if (binding.data.prop !== prop) continue;
      // The new value replaces a running animation.
      binding.stop?.();
      const page = binding.controller.selectedIndex;
      const value = readProp(this._owner, prop);
      const { pages, values } = binding.data;
      // Most properties have a value per page, but `touchable` a list of the pages on which it is true. `visible` isn't
      // stored, because objects have a separate `pageVisible`.
      if (values)
        getWritableData(binding).values![page] = pickMembers(value, binding.data.fallback) as BoundValue;
      else if (pages && prop === 'touchable' && pages.includes(page) !== value) {
        getWritableData(binding).pages = value ? [...pages, page] : pages.filter((other) => other !== page);
      }
    }
  }

  /** Adds an offset to the position or size on all pages. Called when constraints have moved or resized the object. */
  offsetValues(prop: 'xy' | 'size', dx: number, dy: number): void {
    if (dx === 0 && dy === 0) return;
    const addOffset = (value: BoundValue): Vec2 => [(value as Vec2)[0] + dx, (value as Vec2)[1] + dy];
    for (const binding of this._bindings) {
      if (binding.data.prop !== prop || !binding.data.values) continue;
      const data = getWritableData(binding);
      for (const [page, value] of Object.entries(data.values!)) data.values![Number(page)] = addOffset(value);
      if (data.fallback) data.fallback = addOffset(data.fallback);
    }
  }

  dispose(): void {
    for (const binding of this._bindings) binding.stop?.();
    this._bindings = [];
  }

  private applyBinding(binding: ActiveBinding, first: boolean): void {
    const { data, controller } = binding;
    const owner = this._owner;
    const page = controller.selectedIndex;
    if (data.prop === 'visible') {
      owner.pageVisible = this._bindings.every(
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
    binding.stop?.();
    if (first || !data.tween || !owner.isOnStage) {
      writeProp(owner, data.prop, value);
      return;
    }
    const from = readProp(owner, data.prop);
    const stop = animate(data.tween, (progress) =>
      this.withoutStoring(() => writeProp(owner, data.prop, interpolateValues(from, value, progress))),
    );
    binding.stop = () => {
      stop();
      binding.stop = null;
    };
  }
}

/** Changes an object without storing the values for the current page. */
export function withoutPageBindings(object: UIObject, change: () => void): void {
  if (object.hasPageBindings) object.pageBindings.withoutStoring(change);
  else change();
}

/** Returns the binding's own data, which can be changed. */
function getWritableData(binding: ActiveBinding): PageBinding {
  if (!binding.isCopied) {
    const { values } = binding.data;
    binding.data = { ...binding.data, ...(values ? { values: { ...values } } : {}) };
    binding.isCopied = true;
  }
  return binding.data;
}

/** Removes the members of a value that the binding doesn't control. */
function pickMembers(value: unknown, example: BoundValue | undefined): unknown {
  if (typeof example !== 'object' || Array.isArray(example)) return value;
  return Object.fromEntries(Object.entries(value as object).filter(([key]) => key in example));
}
