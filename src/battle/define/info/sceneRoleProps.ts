import { Attr } from '../../../data/props';
import { MainRoleData } from '../../../data/roleData';
import { PropertyComplexInfo } from '../../core/prop/propertyComplexInfo';

/** Properties of a role by ID, with their modifiers. */
export class SceneRoleProps {
  /** Hit points as a plain number for fast access, because all loops over roles read them. */
  hp = 0;
  private readonly _props = new Map<number, PropertyComplexInfo>();
  private _isDisposed = false;

  constructor(
    private readonly _initialValues: Record<number, number>,
    private readonly _onChange: (prop: PropertyComplexInfo, hasAliveStateChanged: boolean) => void,
  ) {
    // Integer keys are iterated in ascending order.
    for (const id of Object.keys(_initialValues)) this.get(Number(id));
  }

  get(id: number): PropertyComplexInfo {
    return this._props.get(id) ?? this.create(id);
  }
  forEach(visitor: (id: string, value: number) => void): void {
    const ids = [...this._props.keys()].sort((a, b) => a - b);
    for (const id of ids) visitor(String(id), this.get(id).value);
  }

  private create(id: number): PropertyComplexInfo {
    const prop = new PropertyComplexInfo(id, this.onChange, this);
    // Properties of a disposed role aren't stored.
    if (this._isDisposed) return prop;
    this._props.set(id, prop);
    const initialValue = this._initialValues[id] ?? MainRoleData.getPropData(id)?.defaultValue;
    // `|| 0` also replaces NaN.
    prop.setBaseValue(Number(initialValue) || 0);
    return prop;
  }
  private onChange(prop: PropertyComplexInfo): void {
    const wasAlive = this.hp > 0;
    if (prop.propKey === Attr.hp) this.hp = prop.value;
    const isAlive = this.hp > 0;
    this._onChange(prop, isAlive !== wasAlive);
  }

  dispose(): void {
    for (const prop of this._props.values()) prop.dispose();
    this._props.clear();
    this.hp = 0;
    this._isDisposed = true;
  }
}
