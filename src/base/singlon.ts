const instances = new Map<new () => unknown, unknown>();

/** The one instance of a class, made at the first call. */
export const SinglonUtil = {
  getSinglon<T>(cls: new () => T): T {
    let instance = instances.get(cls) as T | undefined;
    if (instance === undefined) {
      instance = new cls();
      instances.set(cls, instance);
    }
    return instance;
  },

  // Unused so far: for whoever wants to know of an instance without making it.
  hasSinglon(cls: new () => unknown): boolean {
    return instances.has(cls);
  },
};
