// Pools by class. A pooled class has a `reset` operation, called when an object is given back.

export interface Poolable {
  reset(): void;
}
export type PoolableClass<T extends Poolable> = new () => T;

interface Pool<T extends Poolable = Poolable> {
  free: T[];
  /** Objects made by this pool, with the mark whether they are parked. */
  parked: WeakMap<T, boolean>;
}

const pools = new Map<PoolableClass<any>, Pool<any>>();

export const ObjectPool = {
  initPool<T extends Poolable>(cls: PoolableClass<T>, prefill = 0): void {
    if (pools.has(cls)) return;
    const pool: Pool<T> = { free: [], parked: new WeakMap() };
    pools.set(cls, pool);
    for (let i = 0; i < prefill; i++) {
      const object = new cls();
      pool.parked.set(object, true);
      pool.free.push(object);
    }
  },

  checkPoolInited(cls: PoolableClass<any>): boolean {
    return pools.has(cls);
  },

  fromPool<T extends Poolable>(cls: PoolableClass<T>): T {
    ObjectPool.initPool(cls);
    const pool = pools.get(cls) as Pool<T>;
    const object = pool.free.pop() ?? new cls();
    pool.parked.set(object, false);
    return object;
  },

  /** Giving the same object back twice parks it once. */
  toPool(object: Poolable): void {
    const pool = pools.get(object.constructor as PoolableClass<any>);
    const parked = pool?.parked.get(object);
    if (!pool || parked === undefined) {
      console.log('not alloc from pool!', object);
    } else if (!parked) {
      object.reset();
      pool.parked.set(object, true);
      pool.free.push(object);
    }
  },
};
