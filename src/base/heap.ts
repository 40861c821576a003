// Unused so far: for code that takes the smallest of many items again and again.

export type Compare<T> = (a: T, b: T) => number;

/** A binary heap: the item that compares smallest is on top. It works on the array it is given. */
export class Heap<T = number> {
  constructor(
    private readonly _items: T[] = [],
    private readonly _compare: Compare<T> = (a, b) => Number(a) - Number(b),
  ) {
    for (let i = (_items.length >> 1) - 1; i >= 0; i--) this.siftDown(i);
  }

  isEmpty(): boolean {
    return this._items.length === 0;
  }

  peek(): T | undefined {
    return this._items[0];
  }

  push(item: T): void {
    this._items.push(item);
    this.siftUp(this._items.length - 1);
  }

  pop(): T | undefined {
    const top = this._items[0];
    const last = this._items.pop();
    if (this._items.length > 0) {
      this._items[0] = last as T;
      this.siftDown(0);
    }
    return top;
  }

  remove(item: T): boolean {
    const at = this._items.indexOf(item);
    if (at < 0) return false;
    const last = this._items.pop() as T;
    if (at < this._items.length) {
      this._items[at] = last;
      this.restore(at);
    }
    return true;
  }

  /** To be called after the ordering key of an item has changed. */
  modify(item: T): void {
    const at = this._items.indexOf(item);
    if (at >= 0) this.restore(at);
  }

  /** All items in order; the heap stays as it is. */
  sort(): T[] {
    const copy = new Heap([...this._items], this._compare);
    const sorted: T[] = [];
    while (!copy.isEmpty()) sorted.push(copy.pop() as T);
    return sorted;
  }

  /** In no order. Ends when the callback returns true. */
  forEach(callback: (item: T) => unknown): void {
    for (const item of this._items) if (callback(item) === true) return;
  }

  private restore(at: number): void {
    this.siftDown(at);
    this.siftUp(at);
  }

  private siftUp(at: number): void {
    const items = this._items;
    const item = items[at];
    while (at > 0) {
      const parent = (at - 1) >> 1;
      if (this._compare(item, items[parent]) >= 0) break;
      items[at] = items[parent];
      at = parent;
    }
    items[at] = item;
  }

  private siftDown(at: number): void {
    const items = this._items;
    const item = items[at];
    for (let child = 2 * at + 1; child < items.length; child = 2 * at + 1) {
      if (child + 1 < items.length && this._compare(items[child + 1], items[child]) < 0) child++;
      if (this._compare(items[child], item) >= 0) break;
      items[at] = items[child];
      at = child;
    }
    items[at] = item;
  }
}
