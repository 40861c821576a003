// What scripts may see. Of plain records and lists they reach what these hold themselves; of any other object only
// the members that its class names.

const readableMembers = new Map<unknown, Set<string>>();
const writableMembers = new Map<unknown, Set<string>>();
const FORBIDDEN = new Set(['__proto__', 'constructor', 'prototype']);

/** Opens members of a class, and of what derives from it, to scripts. */
export function exposeToScripts(cls: { prototype: object }, reads: string[], writes: string[] = []): void {
  readableMembers.set(
    cls.prototype,
    new Set([...(readableMembers.get(cls.prototype) ?? []), ...reads, ...writes]),
  );
  writableMembers.set(cls.prototype, new Set([...(writableMembers.get(cls.prototype) ?? []), ...writes]));
  accessRulesCache.clear();
}

/** For each prototype the members that it and its ancestors open to scripts. */
const accessRulesCache = new Map<object, { reads: Set<string>; writes: Set<string> }>();
function accessRulesOf(prototype: object): { reads: Set<string>; writes: Set<string> } {
  let rules = accessRulesCache.get(prototype);
  if (rules) return rules;
  rules = { reads: new Set(), writes: new Set() };
  for (let at: object | null = prototype; at; at = Object.getPrototypeOf(at)) {
    for (const name of readableMembers.get(at) ?? []) rules.reads.add(name);
    for (const name of writableMembers.get(at) ?? []) rules.writes.add(name);
  }
  accessRulesCache.set(prototype, rules);
  return rules;
}

const isPlainPrototype = (prototype: object | null): boolean =>
  prototype === Object.prototype || prototype === null || prototype === Array.prototype;

export function isPlainObject(value: object): boolean {
  return isPlainPrototype(Object.getPrototypeOf(value));
}

export function readMember(object: any, key: unknown): unknown {
  if (object === null || object === undefined) throw new Error(`"${String(key)}" of nothing`);
  if (typeof object !== 'object') {
    if (typeof object === 'string' && key === 'length') return object.length;
    throw new Error(`a ${typeof object} has no member "${String(key)}"`);
  }
  const prototype = Object.getPrototypeOf(object);
  if (isPlainPrototype(prototype))
    return Object.hasOwn(object, key as string) ? object[key as string] : undefined;
  if (accessRulesOf(prototype).reads.has(key as string)) return object[key as string];
  throw new Error(`"${String(key)}" of ${prototype.constructor?.name} is not open to scripts`);
}

/** `readMember` for one name, quick for objects of the class that it has seen last. */
export function createMemberReader(key: string): (object: any) => unknown {
  const inherited = key in Object.prototype;
  let open: object | null = null;
  return (object) => {
    if (typeof object === 'object' && object !== null) {
      const prototype = Object.getPrototypeOf(object);
      if (prototype === open || (prototype === Object.prototype && !inherited)) return object[key];
      const value = readMember(object, key);
      if (!isPlainPrototype(prototype)) open = prototype;
      return value;
    }
    return readMember(object, key);
  };
}

export function writeMember(object: any, key: unknown, value: unknown): void {
  if (object === null || object === undefined || key === null || key === undefined)
    throw new Error('a.b/a[b]=c missing a or b');
  const name = String(key);
  const prototype = typeof object === 'object' ? Object.getPrototypeOf(object) : undefined;
  const may =
    prototype !== undefined && (isPlainPrototype(prototype) || accessRulesOf(prototype).writes.has(name));
  if (!may || FORBIDDEN.has(name)) throw new Error(`"${name}" can't be written by scripts`);
  // One assignment far behind the end would make a list of millions of places.
  if (Array.isArray(object) && !(Number(key) >= 0 && Number(key) <= object.length + 1000))
    throw new Error(`"${name}" is no place in a list`);
  object[name] = value;
}
