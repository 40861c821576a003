const instances = new Map<new () => unknown, unknown>();

/** Singletons by class, created on first use. */
export const SinglonUtil = {
  getSinglon<T>(cls: new () => T): T {
    let instance = instances.get(cls) as T | undefined;
    if (instance === undefined) {
      instance = new cls();
      instances.set(cls, instance);
    }
    return instance;
  },

  // All below is unused so far, meant for code that checks for an instance without creating it.
  hasSinglon(cls: new () => unknown): boolean {
    return instances.has(cls);
  },
};
