import { animate } from './animate';
import type { BoundValue, StateBinding, Vec2 } from './format';
import { interpolateValues, readProp, writeProp } from './props';
import type { StateController } from './stateController';
import type { UIObject } from './uiObject';

interface ActiveBinding {
  data: StateBinding;
  /** True if `data` is a copy. It is copied before the first change, because all instances share the package's data. */
  isCopied: boolean;
  controller: StateController;
  /** Stops the running animation. */
  stop: (() => void) | null;
}

/**
 * State bindings change the properties of an object with the state of a controller. A value that code sets is stored for
 * the current state.
 */
export class StateBindings {
  private _bindings: ActiveBinding[] = [];
  private _suspendCount = 0;

  constructor(private readonly _owner: UIObject) {}

  add(data: StateBinding, controller: StateController): void {
    this._bindings.push({ data, isCopied: false, controller, stop: null });
  }

  /** Called when the controller has changed its state. The initial change isn't animated. */
  apply(controller: StateController, isInitial = false): void {
    this.withoutStoring(() => {
      for (const binding of this._bindings)
        if (binding.controller === controller) this.applyBinding(binding, isInitial);
    });
  }

  /** Runs `change` without storing its values for the current state. */
  withoutStoring(change: () => void): void {
    this._suspendCount++;
    try {
      change();
    } finally {
      this._suspendCount--;
    }
  }

  /** Stores the property for the current state. Called when code has changed it. */
  storeValue(prop: StateBinding['prop']): void {
    if (this._suspendCount > 0) return;
    for (const binding of this._bindings) {
      if (binding.data.prop !== prop) continue;
      // The new value replaces a running animation.
      binding.stop?.();
      const state = binding.controller.selectedIndex;
      const value = readProp(this._owner, prop);
      const { states, values } = binding.data;
      if (values) {
        getWritableData(binding).values![state] = pickMembers(value, binding.data.fallback) as BoundValue;
        continue;
      }
      // `touchable` has a list of the states in which it is true. So has `visible`, but it isn't stored, because objects
      // have a separate `visibleInState`.
      if (!states || prop !== 'touchable' || states.includes(state) === value) continue;
      getWritableData(binding).states = value
        ? [...states, state]
        : states.filter((other) => other !== state);
    }
  }

  /** Adds an offset to the position or size in all states. Called when constraints have moved or resized the object. */
  offsetValues(prop: 'xy' | 'size', dx: number, dy: number): void {
    if (dx === 0 && dy === 0) return;
    const addOffset = (value: BoundValue): Vec2 => [(value as Vec2)[0] + dx, (value as Vec2)[1] + dy];
    for (const binding of this._bindings) {
      if (binding.data.prop !== prop || !binding.data.values) continue;
      const data = getWritableData(binding);
      for (const [state, value] of Object.entries(data.values!))
        data.values![Number(state)] = addOffset(value);
      if (data.fallback) data.fallback = addOffset(data.fallback);
    }
  }

  dispose(): void {
    for (const binding of this._bindings) binding.stop?.();
    this._bindings = [];
  }

  private applyBinding(binding: ActiveBinding, isInitial: boolean): void {
    const { data, controller } = binding;
    const owner = this._owner;
    const state = controller.selectedIndex;
    if (data.prop === 'visible') {
      owner.visibleInState = this.isVisibleInAllStates();
      return;
    }
    if (data.prop === 'touchable' && data.states) {
      owner.touchable = data.states.includes(state);
      return;
    }
    const value = data.values?.[state] ?? data.fallback;
    if (value === undefined) return;
    binding.stop?.();
    if (isInitial || !data.tween || !owner.isOnStage) {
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

  /** True unless the selected state of any controller hides the object. */
  private isVisibleInAllStates(): boolean {
    for (const { data, controller } of this._bindings) {
      if (data.prop === 'visible' && data.states && !data.states.includes(controller.selectedIndex))
        return false;
    }
    return true;
  }
}

/** Changes an object without storing the values for the current state. */
export function withoutStateBindings(object: UIObject, change: () => void): void {
  if (object.hasStateBindings) object.stateBindings.withoutStoring(change);
  else change();
}

/** Returns the binding's own data, which can be changed. */
function getWritableData(binding: ActiveBinding): StateBinding {
  if (!binding.isCopied) {
    const { values } = binding.data;
    binding.data = { ...binding.data, ...(values ? { values: { ...values } } : {}) };
    binding.isCopied = true;
  }
  return binding.data;
}

/**
 * Removes the members of a value that the binding doesn't control. With the template `{ alpha: 1 }`, it returns only the
 * opacity of an appearance.
 */
function pickMembers(value: unknown, template: BoundValue | undefined): unknown {
  if (typeof template !== 'object' || Array.isArray(template)) return value;
  return Object.fromEntries(Object.entries(value as object).filter(([key]) => key in template));
}
