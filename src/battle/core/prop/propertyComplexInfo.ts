/** Receives the changed object: a `PropertyComplexInfo` or one of its parameters. */
type ChangeCallback = ((changed: never) => void) | null;

/** Upper limit, so that products of several values stay finite. */
const MAX_VALUE = 1e15;

/** Rounds down and limits a value. Returns 0 for NaN and Infinity, which would stay in the sum permanently. */
function toSafeInteger(value: number): number {
  const floor = Math.floor(value);
  return Number.isFinite(floor) ? Math.min(Math.max(floor, -MAX_VALUE), MAX_VALUE) : 0;
}

/** A number that reports its changes. */
export class ValueWithChangeCallback {
  value: number;
  /** Value without modifiers. Only `PropertyComplexInfo` derives `value` from it. */
  protected _base = 0;

  constructor(
    protected readonly _initial = 0,
    private _onChange: ChangeCallback = null,
    private _thisArg: unknown = null,
  ) {
    this.value = _initial;
  }
  getBaseValue(): number {
    return this._base;
  }
  setBaseValue(value: number): void {
    this._base = toSafeInteger(value);
  }
  notifyValueChange(): void {
    this._onChange?.call(this._thisArg, this as never);
  }
  dispose(): void {
    this._onChange = null;
    this._thisArg = null;
  }
}

/** A modifier of a property. */
export interface PropEntry {
  value: number;
  key: string;
  /** Time at which the modifier was added. Unused so far. */
  addTime?: number;
}

/** Sum of an initial value and modifiers. */
export class PropLinearObj extends ValueWithChangeCallback {
  protected readonly _entries = new Map<string, PropEntry>();

  /** Returns the modifiers in insertion order. */
  getValueList(): PropEntry[] {
    return [...this._entries.values()];
  }
  get hasEntries(): boolean {
    return this._entries.size > 0;
  }
  getValueItem(key: string): PropEntry | undefined {
    return this._entries.get(key);
  }
  /** Sets a modifier. 0 removes it. */
  setValue(key: string, amount: number, addTime?: number): void {
    const value = toSafeInteger(amount);
    const entry = this._entries.get(key);
    if (!entry && value === 0) return;
    const previousValue = entry?.value ?? 0;
    if (value === 0) this._entries.delete(key);
    else if (entry) entry.value = value;
    else this._entries.set(key, { value, key, addTime });
    this.updateValue(value - previousValue);
    this.notifyValueChange();
  }
  /** Updates `value` after a modifier has changed by `change`. */
  protected updateValue(change: number): void {
    this.value += change;
  }
}

/** Unit of chances, bonuses and factors: 0.01 %. */
export const BASIS_POINT = 0.0001;
const HUNDRED_PERCENT = 10000;
/** Multiplies its modifiers instead of adding them up. They are in basis points: twice -50 % leaves 25 %. */
export class PropNotLinearObj extends PropLinearObj {
  protected override updateValue(): void {
    let value = this._initial;
    for (const entry of this._entries.values())
      value = (value * (HUNDRED_PERCENT + entry.value)) / HUNDRED_PERCENT;
    this.value = toSafeInteger(Math.round(value));
  }
}

/**
 * Property value with modifiers: ((base * A) + B) * C * D + E. A, C and D are in basis points, B and E are absolute.
 *
 * Each parameter combines modifiers, which can be removed by their key. C multiplies them, all others add them up: two
 * modifiers of +50 % increase the value by 125 % in C, and by 100 % in D.
 */
export class PropertyComplexInfo extends ValueWithChangeCallback {
  // Parameters are created on demand, because most properties have no modifiers.
  private _a: PropLinearObj | null = null;
  private _b: PropLinearObj | null = null;
  private _c: PropNotLinearObj | null = null;
  private _d: PropLinearObj | null = null;
  private _e: PropLinearObj | null = null;

  constructor(
    readonly propKey: number | string,
    onChange: ChangeCallback = null,
    thisArg: unknown = null,
  ) {
    super(0, onChange, thisArg);
  }

  getParamA(): PropLinearObj {
    this._a ??= new PropLinearObj(HUNDRED_PERCENT, this.recompute, this);
    return this._a;
  }
  getParamB(): PropLinearObj {
    this._b ??= new PropLinearObj(0, this.recompute, this);
    return this._b;
  }
  getParamC(): PropNotLinearObj {
    this._c ??= new PropNotLinearObj(HUNDRED_PERCENT, this.recompute, this);
    return this._c;
  }
  getParamD(): PropLinearObj {
    this._d ??= new PropLinearObj(HUNDRED_PERCENT, this.recompute, this);
    return this._d;
  }
  getParamE(): PropLinearObj {
    this._e ??= new PropLinearObj(0, this.recompute, this);
    return this._e;
  }
  setParamA(key: string, amount: number, addTime?: number): void {
    this.getParamA().setValue(key, amount, addTime);
  }
  setParamB(key: string, amount: number, addTime?: number): void {
    this.getParamB().setValue(key, amount, addTime);
  }
  setParamC(key: string, amount: number, addTime?: number): void {
    this.getParamC().setValue(key, amount, addTime);
  }
  setParamD(key: string, amount: number, addTime?: number): void {
    this.getParamD().setValue(key, amount, addTime);
  }
  setParamE(key: string, amount: number, addTime?: number): void {
    this.getParamE().setValue(key, amount, addTime);
  }

  override setBaseValue(value: number): void {
    super.setBaseValue(value);
    this.recompute();
  }
  initValue(): void {
    this.value = 0;
  }
  /** Computes the value. The order of the operations is fixed, because replays need the same rounding. */
  calcValue(base: number): number {
    const a = this._a?.value ?? HUNDRED_PERCENT;
    const b = this._b?.value ?? 0;
    const c = this._c?.value ?? HUNDRED_PERCENT;
    const d = this._d?.value ?? HUNDRED_PERCENT;
    const e = this._e?.value ?? 0;
    return Math.round((base * a * BASIS_POINT + b) * c * BASIS_POINT * d * BASIS_POINT + e);
  }
  private recompute(): void {
    this.value = this.calcValue(this._base);
    this.notifyValueChange();
  }
  override dispose(): void {
    for (const param of [this._a, this._b, this._c, this._d, this._e]) param?.dispose();
    super.dispose();
  }
}
