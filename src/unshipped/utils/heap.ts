export type Compare<T> = (a: T, b: T) => number;

/** A binary heap with the smallest item on top. It changes the array that it is created with. */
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
    const lastItem = this._items.pop();
    if (this._items.length > 0) {
      this._items[0] = lastItem as T;
      this.siftDown(0);
    }
    return top;
  }

  remove(item: T): boolean {
    const index = this._items.indexOf(item);
    if (index < 0) return false;
    // Fill the gap with the last item, and restore the order from there.
    const lastItem = this._items.pop() as T;
    if (index < this._items.length) {
      this._items[index] = lastItem;
      this.restoreOrder(index);
    }
    return true;
  }

  /** Must be called after the sort key of an item has changed. */
  modify(item: T): void {
    const index = this._items.indexOf(item);
    if (index >= 0) this.restoreOrder(index);
  }

  /** Returns all items in order. The heap doesn't change. */
  sort(): T[] {
    const copy = new Heap([...this._items], this._compare);
    const sortedItems: T[] = [];
    while (!copy.isEmpty()) sortedItems.push(copy.pop() as T);
    return sortedItems;
  }

  /** Visits the items in no particular order. Stops when the callback returns true. */
  forEach(callback: (item: T) => unknown): void {
    for (const item of this._items) if (callback(item) === true) return;
  }

  private restoreOrder(index: number): void {
    this.siftDown(index);
    this.siftUp(index);
  }

  private siftUp(index: number): void {
    const items = this._items;
    const item = items[index];
    while (index > 0) {
      const parent = (index - 1) >> 1;
      if (this._compare(item, items[parent]) >= 0) break;
      items[index] = items[parent];
      index = parent;
    }
    items[index] = item;
  }

  private siftDown(index: number): void {
    const items = this._items;
    const item = items[index];
    for (let child = 2 * index + 1; child < items.length; child = 2 * index + 1) {
      if (child + 1 < items.length && this._compare(items[child + 1], items[child]) < 0) child++;
      if (this._compare(items[child], item) >= 0) break;
      items[index] = items[child];
      index = child;
    }
    items[index] = item;
  }
}
