import type { ByteReader, ByteWriter } from '../../base/bytes';
import { gunzipText, gzipText } from '../../base/gzipUtils';
import type {
  DeepReadonly,
  PlayerDataReader,
  StoredValue,
  StoredValues,
  StoredValueType,
} from '../../base/ids';
import { reportError } from '../../base/report';

/** JSON texts by data type and ID: { 2: { 5: '30' } } means that the player has 30 items with the ID 5. */
type DataByType = Record<string, Record<string, string>>;
type DataListener = (type: number, id: number, oldText: string | undefined) => void;

interface Change {
  type: number;
  id: number;
  /** JSON, or empty if the value was removed. */
  text: string;
}
interface Listener {
  callback: DataListener;
  thisArg: unknown;
  id?: number;
}

/**
 * The player's data on the server. Each value is the JSON text for a data type and an ID. Only the server changes it.
 */
export class UserGenericData implements PlayerDataReader {
  static readonly instance = new UserGenericData();

  /** Incremented by every change. */
  version = 0;
  /** Changes that were found when all data was loaded again after a reconnect. */
  missedChanges: Change[] = [];
  /** Confirmed values: JSON texts by type and ID. */
  private _data = new Map<string, Map<string, string>>();
  private readonly _listeners = new Map<string, Listener[]>();
  private _resetListeners: { callback: () => void; thisArg: unknown }[] = [];
  /** Values that the server hasn't confirmed yet, by "type_id". */
  private readonly _optimisticValues = new Map<string, { text: string }>();

  initData(data: DataByType): void {
    this._optimisticValues.clear();
    this.replaceAll(data);
  }
  private replaceAll(data: DataByType): void {
    this.version++;
    this._data = new Map(Object.entries(data).map(([type, ids]) => [type, new Map(Object.entries(ids))]));
  }

  /** Returns the IDs that have a value, in ascending order. */
  getDataIds(type: StoredValueType): number[] {
    return [...(this._data.get(String(type)) ?? [])]
      .filter(([, text]) => text !== '')
      .map(([id]) => Number(id))
      .sort((a, b) => a - b);
  }

  private findText(type: StoredValueType, id: number): string | undefined {
    return this._data.get(String(type))?.get(String(id));
  }
  /** Returns a new object on every call, which the caller may change. Returns null if there is no valid value. */
  getData<T>(type: StoredValueType, id: number): T | null {
    const text = this._optimisticValues.get(`${type}_${id}`)?.text ?? this.findText(type, id);
    if (!text) return null;
    try {
      return JSON.parse(text);
    } catch (error) {
      reportError(`parse json fail!${type}_${id}, data:${text}`, error);
      return null;
    }
  }

  get<T>({ type, id, defaultValue }: StoredValue<T>): DeepReadonly<T> {
    return this.getData<DeepReadonly<T>>(type, id) ?? (defaultValue() as DeepReadonly<T>);
  }
  entries<T>(storedValues: StoredValues<T>): [id: number, value: DeepReadonly<NonNullable<T>>][] {
    return this.getDataIds(storedValues.type).map((id) => [
      id,
      this.get(storedValues.byId(id)) as DeepReadonly<NonNullable<T>>,
    ]);
  }

  /**
   * Sets a value before the server has confirmed it, so that further changes can build on it. Returns a function that
   * must be called when the request is answered. It returns true if the server has another value.
   */
  setOptimistically<T>({ type, id }: StoredValue<T>, value: DeepReadonly<T>): () => boolean {
    const key = `${type}_${id}`;
    const optimisticValue = { text: JSON.stringify(value) };
    this._optimisticValues.set(key, optimisticValue);
    this.notifyListeners(type, id, this.findText(type, id));
    return () => {
      // Another request has replaced the optimistic value in the meantime.
      if (this._optimisticValues.get(key) !== optimisticValue) return false;
      this._optimisticValues.delete(key);
      const isDifferent = this.findText(type, id) !== optimisticValue.text;
      if (isDifferent) this.notifyListeners(type, id, optimisticValue.text);
      return isDifferent;
    };
  }

  /** Applies a change from the server. */
  _syncSevData(type: number, id: number, text: string | null): void {
    const valuesById = this._data.get(String(type)) ?? new Map<string, string>();
    this._data.set(String(type), valuesById);
    const oldText = valuesById.get(String(id));
    if (text) valuesById.set(String(id), text);
    else valuesById.delete(String(id));
    this.notifyListeners(type, id, oldText);
  }
  private notifyListeners(type: number, id: number, oldText: string | undefined): void {
    this.version++;
    for (const listener of [...(this._listeners.get(String(type)) ?? [])]) {
      if (listener.id !== undefined && listener.id !== id) continue;
      try {
        listener.callback.call(listener.thisArg, type, id, oldText);
      } catch (error) {
        reportError(`call gen data change fun fail!${type},${id}`, error);
      }
    }
  }

  onGenDataChange(type: StoredValueType, callback: DataListener, thisArg: unknown = null, id?: number): void {
    const listeners = this._listeners.get(String(type)) ?? [];
    this._listeners.set(String(type), listeners);
    // Ignores repeated registrations. To listen to several IDs of a type, omit `id` and check it in the callback.
    if (listeners.some((listener) => listener.callback === callback && listener.thisArg === thisArg)) return;
    listeners.push({ callback, thisArg, id });
  }

  /** Adds a listener for a complete reload. Afterwards, the differences are also reported one by one. */
  onGenDataReset(callback: () => void, thisArg: unknown = null): void {
    const isRegistered = this._resetListeners.some(
      (listener) => listener.callback === callback && listener.thisArg === thisArg,
    );
    if (!isRegistered) this._resetListeners.push({ callback, thisArg });
  }
  notifyDataReset(): void {
    for (const { callback, thisArg } of [...this._resetListeners]) {
      try {
        callback.call(thisArg);
      } catch (error) {
        reportError('call gen data reset fun fail!', error);
      }
    }
  }

  readFromBytes(reader: ByteReader): void {
    const oldData = this._data;
    // Replaces only confirmed values. Optimistic ones stay, because pending requests are retried after a reconnect.
    this.replaceAll(JSON.parse(gunzipText(reader.readBytes(reader.readInt()))));
    this.missedChanges = oldData.size > 0 ? this.findChanges(oldData) : [];
    this.notifyDataReset();
  }
  private findChanges(oldData: typeof this._data): Change[] {
    const changes: Change[] = [];
    for (const type of new Set([...oldData.keys(), ...this._data.keys()])) {
      const oldValues = oldData.get(type) ?? new Map<string, string>();
      const newValues = this._data.get(type) ?? new Map<string, string>();
      for (const id of new Set([...oldValues.keys(), ...newValues.keys()])) {
        const oldText = oldValues.get(id) ?? '';
        const text = newValues.get(id) ?? '';
        if (text !== oldText) changes.push({ type: Number(type), id: Number(id), text });
      }
    }
    return changes;
  }

  writeToBytes(writer: ByteWriter): void {
    const dataByType = Object.fromEntries(
      [...this._data].map(([type, ids]) => [type, Object.fromEntries(ids)]),
    );
    const bytes = gzipText(JSON.stringify(dataByType));
    writer.writeInt(bytes.length).writeBytes(bytes);
  }

  // All below is unused so far, meant for code that discards the player's data.
  clearAllListeners(): void {
    this._listeners.clear();
    this._resetListeners = [];
  }
}
