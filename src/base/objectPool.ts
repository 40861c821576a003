// Pools by class. A pooled class has a `reset` operation, called when an object is given back.

import { FrameDivideHelper } from './frameDivide';

interface Poolable {
  reset(): void;
}
type PoolableClass<T extends Poolable> = new () => T;

/** Written on pooled objects: the pool that made them, and whether they lie in it. */
const POOL = Symbol('pool');
const IN_POOL = Symbol('parked');

type Pooled<T extends Poolable = Poolable> = T & { [POOL]?: Pooled<T>[]; [IN_POOL]?: boolean };

const pools = new Map<PoolableClass<any>, Pooled<any>[]>();

function create<T extends Poolable>(cls: PoolableClass<T>, pool: Pooled<T>[]): Pooled<T> {
  const object: Pooled<T> = new cls();
  object[POOL] = pool;
  object[IN_POOL] = false;
  return object;
}

export const ObjectPool = {
  /** A subclass has a pool of its own. The first objects are made when frames have time for it. */
  initPool<T extends Poolable>(cls: PoolableClass<T>, prefill = 0): void {
    if (pools.has(cls)) return;
    const pool: Pooled<T>[] = [];
    pools.set(cls, pool);
    for (let i = 0; i < prefill; i++) {
      void FrameDivideHelper.frameDivideCall(() => ObjectPool.toPool(create(cls, pool)));
    }
  },

  fromPool<T extends Poolable>(cls: PoolableClass<T>): T {
    ObjectPool.initPool(cls);
    const pool = pools.get(cls) as Pooled<T>[];
    const object = pool.pop() ?? create(cls, pool);
    object[IN_POOL] = false;
    return object;
  },

  /** Giving the same object back twice parks it once. */
  toPool(object: Pooled): void {
    const pool = object[POOL];
    if (!pool) {
      console.log('not alloc from pool!', object);
    } else if (!object[IN_POOL]) {
      object.reset();
      object[IN_POOL] = true;
      pool.push(object);
    }
  },

  // Unused so far: for whoever fills a pool before others take from it.
  checkPoolInited(cls: PoolableClass<any>): boolean {
    return pools.has(cls);
  },
};
