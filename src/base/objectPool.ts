import { FrameDivideHelper } from './frameDivide';

interface Poolable {
  reset(): void;
}
type PoolableClass<T extends Poolable> = new () => T;

/** Members that mark pooled objects: the pool that created them, and whether they are in it. */
const POOL = Symbol('pool');
const IN_POOL = Symbol('inPool');

type Pooled<T extends Poolable = Poolable> = T & { [POOL]?: Pooled<T>[]; [IN_POOL]?: boolean };

const pools = new Map<PoolableClass<Poolable>, Pooled[]>();

function createPooled<T extends Poolable>(cls: PoolableClass<T>, pool: Pooled<T>[]): Pooled<T> {
  const object: Pooled<T> = new cls();
  object[POOL] = pool;
  object[IN_POOL] = false;
  return object;
}

/** Object pools by class. `reset` is called when an object is returned to its pool. */
export const ObjectPool = {
  /**
   * Creates the pool of a class. Subclasses have separate pools. `prefill` objects are created when frames have time.
   */
  initPool<T extends Poolable>(cls: PoolableClass<T>, prefill = 0): void {
    if (pools.has(cls)) return;
    const pool: Pooled<T>[] = [];
    pools.set(cls, pool);
    for (let i = 0; i < prefill; i++) {
      // `toPool` also resets them, like objects that were in use.
      void FrameDivideHelper.frameDivideCall(() => ObjectPool.toPool(createPooled(cls, pool)));
    }
  },

  fromPool<T extends Poolable>(cls: PoolableClass<T>): T {
    ObjectPool.initPool(cls);
    const pool = pools.get(cls) as Pooled<T>[];
    const object = pool.pop() ?? createPooled(cls, pool);
    object[IN_POOL] = false;
    return object;
  },

  /** Returns an object to its pool. Returning it twice has no effect. */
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

  // All below is unused so far, meant for code that fills pools in advance.
  checkPoolInited(cls: PoolableClass<Poolable>): boolean {
    return pools.has(cls);
  },
};
