// The player's server-kept data: (data type, data id) to a JSON text. The server changes it, the client reads it.

import type { ByteReader, ByteWriter } from '../../base/bytes';
import { gunzipText, gzipText } from '../../base/gzipUtils';
import type { Cell, CellFamily, CellReader, CellType, DeepReadonly } from '../../base/ids';
import { reportError } from '../../base/report';

type Cells = Record<string, Record<string, string>>;
type DataListener = (type: number, id: number, before: string | undefined) => void;

interface Change {
  type: number;
  id: number;
  /** JSON; empty when the value was removed. */
  text: string;
}
interface Listener {
  callback: DataListener;
  receiver: unknown;
  id?: number;
}

export class UserGenericData implements CellReader {
  static readonly instance = new UserGenericData();

  /** Grows with every change. */
  version = 0;
  /** What had changed when all data came once more, after a lost connection. */
  missedChanges: Change[] = [];
  private _data = new Map<string, Map<string, string>>();
  private readonly _listeners = new Map<string, Listener[]>();
  private _resetListeners: { callback: () => void; receiver: unknown }[] = [];
  private readonly _optimistic = new Map<string, { text: string }>();

  initData(cells: Cells): void {
    this._optimistic.clear();
    this.replaceAll(cells);
  }
  private replaceAll(cells: Cells): void {
    this.version++;
    this._data = new Map(Object.entries(cells).map(([type, ids]) => [type, new Map(Object.entries(ids))]));
  }

  /** Ids with a value, ascending. */
  getDataIds(type: CellType): number[] {
    return [...(this._data.get(String(type)) ?? [])]
      .filter(([, text]) => text !== '')
      .map(([id]) => Number(id))
      .sort((a, b) => a - b);
  }

  private textOf(type: CellType, id: number): string | undefined {
    return this._data.get(String(type))?.get(String(id));
  }
  /** Parsed anew at every call: the caller may change what it gets. Null when there is nothing. */
  getData<T = any>(type: CellType, id: number): T | null {
    const text = this._optimistic.get(`${type}_${id}`)?.text ?? this.textOf(type, id);
    if (!text) return null;
    try {
      return JSON.parse(text);
    } catch (error) {
      reportError(`parse json fail!${type}_${id}, data:${text}`, error);
      return null;
    }
  }

  get<T>({ type, id, defaultValue }: Cell<T>): DeepReadonly<T> {
    return this.getData<DeepReadonly<T>>(type, id) ?? (defaultValue() as DeepReadonly<T>);
  }
  all<T>(cells: CellFamily<T>): [id: number, value: DeepReadonly<NonNullable<T>>][] {
    return this.getDataIds(cells.type).map((id) => [
      id,
      this.get(cells.at(id)) as DeepReadonly<NonNullable<T>>,
    ]);
  }

  /**
   * Takes over at once what a request will change, so that the next change can build on it. The result is to be called
   * when the request is answered: it tells whether the server holds another value.
   */
  setOptimistically<T>({ type, id }: Cell<T>, value: DeepReadonly<T>): () => boolean {
    const key = `${type}_${id}`;
    const asked = { text: JSON.stringify(value) };
    this._optimistic.set(key, asked);
    this.notifyListeners(type, id, this.textOf(type, id));
    return () => {
      // A later request has changed the same value.
      if (this._optimistic.get(key) !== asked) return false;
      this._optimistic.delete(key);
      const isOther = this.textOf(type, id) !== asked.text;
      if (isOther) this.notifyListeners(type, id, asked.text);
      return isOther;
    };
  }

  /** One change from the server. */
  _syncSevData(type: number, id: number, text: string | null): void {
    const key = String(type);
    let cells = this._data.get(key);
    if (!cells) this._data.set(key, (cells = new Map()));
    const before = cells.get(String(id));
    if (text) cells.set(String(id), text);
    else cells.delete(String(id));
    this.notifyListeners(type, id, before);
  }
  private notifyListeners(type: number, id: number, before: string | undefined): void {
    this.version++;
    for (const listener of [...(this._listeners.get(String(type)) ?? [])]) {
      if (listener.id !== undefined && listener.id !== id) continue;
      try {
        listener.callback.call(listener.receiver, type, id, before);
      } catch (error) {
        reportError(`call gen data change fun fail!${type},${id}`, error);
      }
    }
  }

  onGenDataChange(type: CellType, callback: DataListener, receiver: unknown = null, id?: number): void {
    const list = this._listeners.get(String(type)) ?? [];
    this._listeners.set(String(type), list);
    if (list.some((each) => each.callback === callback && each.receiver === receiver)) return;
    list.push({ callback, receiver, id });
  }

  /** All data has come once more. What is different is told cell by cell as well, right after. */
  onGenDataReset(callback: () => void, receiver: unknown = null): void {
    if (this._resetListeners.some((each) => each.callback === callback && each.receiver === receiver)) return;
    this._resetListeners.push({ callback, receiver });
  }
  notifyDataReset(): void {
    for (const { callback, receiver } of [...this._resetListeners]) {
      try {
        callback.call(receiver);
      } catch (error) {
        reportError('call gen data reset fun fail!', error);
      }
    }
  }

  readFromBytes(reader: ByteReader): void {
    const before = this._data;
    // Foreseen values stay: requests without an answer outlive the connection.
    this.replaceAll(JSON.parse(gunzipText(reader.readBytes(reader.readInt()))));
    this.missedChanges = before.size > 0 ? this.changesSince(before) : [];
    this.notifyDataReset();
  }
  private changesSince(before: typeof this._data): Change[] {
    const both = [before, this._data];
    return [...new Set(both.flatMap((data) => [...data.keys()]))].flatMap((type) => {
      const cells = both.map((data) => data.get(type) ?? new Map<string, string>());
      return [...new Set(cells.flatMap((each) => [...each.keys()]))].flatMap((id) => {
        const [old, text] = cells.map((each) => each.get(id) ?? '');
        return old === text ? [] : { type: Number(type), id: Number(id), text };
      });
    });
  }

  writeToBytes(writer: ByteWriter): void {
    const cells = Object.fromEntries([...this._data].map(([type, ids]) => [type, Object.fromEntries(ids)]));
    const bytes = gzipText(JSON.stringify(cells));
    writer.writeInt(bytes.length).writeBytes(bytes);
  }

  // Unused so far: for whoever leaves the player's data altogether.
  clearAllListeners(): void {
    this._listeners.clear();
    this._resetListeners = [];
  }
}
