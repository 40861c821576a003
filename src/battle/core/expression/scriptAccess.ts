// Access control for scripts. They can use all own fields of plain objects and arrays, but only the exposed members
// of other objects.

type Members = Record<string, unknown>;
const readableMembers = new Map<unknown, Set<string>>();
const writableMembers = new Map<unknown, Set<string>>();
const FORBIDDEN_NAMES = new Set(['__proto__', 'constructor', 'prototype']);

/** Lets scripts access members of a class and its subclasses. */
export function exposeToScripts(
  cls: { prototype: object },
  readableNames: string[],
  writableNames: string[] = [],
): void {
  readableMembers.set(
    cls.prototype,
    new Set([...(readableMembers.get(cls.prototype) ?? []), ...readableNames, ...writableNames]),
  );
  writableMembers.set(
    cls.prototype,
    new Set([...(writableMembers.get(cls.prototype) ?? []), ...writableNames]),
  );
  accessRulesCache.clear();
}

/** Accessible members by prototype, including inherited ones. */
const accessRulesCache = new Map<object, { readable: Set<string>; writable: Set<string> }>();
function accessRulesOf(prototype: object): { readable: Set<string>; writable: Set<string> } {
  let rules = accessRulesCache.get(prototype);
  if (rules) return rules;
  rules = { readable: new Set(), writable: new Set() };
  for (let ancestor: object | null = prototype; ancestor; ancestor = Object.getPrototypeOf(ancestor)) {
    for (const name of readableMembers.get(ancestor) ?? []) rules.readable.add(name);
    for (const name of writableMembers.get(ancestor) ?? []) rules.writable.add(name);
  }
  accessRulesCache.set(prototype, rules);
  return rules;
}

const isPlainPrototype = (prototype: object | null): boolean =>
  prototype === Object.prototype || prototype === null || prototype === Array.prototype;

export function isPlainObject(value: object): boolean {
  return isPlainPrototype(Object.getPrototypeOf(value));
}

/** Reads a member of an object for a script. Throws if scripts have no access to it. */
export function readMember(object: unknown, key: unknown): unknown {
  if (object === null || object === undefined) throw new Error(`"${String(key)}" of null or undefined`);
  if (typeof object !== 'object') {
    if (typeof object === 'string' && key === 'length') return object.length;
    throw new Error(`a ${typeof object} has no member "${String(key)}"`);
  }
  const prototype = Object.getPrototypeOf(object);
  if (isPlainPrototype(prototype))
    return Object.hasOwn(object, key as string) ? (object as Members)[key as string] : undefined;
  if (accessRulesOf(prototype).readable.has(key as string)) return (object as Members)[key as string];
  throw new Error(`"${String(key)}" of ${prototype.constructor?.name} is not open to scripts`);
}

/** Longest gap that an assignment beyond the end of an array may leave. */
const MAX_ARRAY_GAP = 1000;
/** Creates a `readMember` for one key. Repeated objects of the same class are read faster. */
export function createMemberReader(key: string): (object: unknown) => unknown {
  // Plain objects inherit members such as "toString", which `readMember` hides from scripts.
  const isObjectMember = key in Object.prototype;
  let lastPrototype: object | null = null;
  return (object) => {
    if (typeof object === 'object' && object !== null) {
      const prototype = Object.getPrototypeOf(object);
      if (prototype === lastPrototype || (prototype === Object.prototype && !isObjectMember))
        return (object as Members)[key];
      const value = readMember(object, key);
      if (!isPlainPrototype(prototype)) lastPrototype = prototype;
      return value;
    }
    return readMember(object, key);
  };
}

/** Writes a member of an object for a script. Throws if scripts have no access to it. */
export function writeMember(object: unknown, key: unknown, value: unknown): void {
  // In an assignment "a.b=c" or "a[b]=c", `object` is a and `key` is b.
  if (object === null || object === undefined || key === null || key === undefined)
    throw new Error('a.b/a[b]=c missing a or b');
  const name = String(key);
  const prototype = typeof object === 'object' ? Object.getPrototypeOf(object) : undefined;
  const isWritable =
    prototype !== undefined && (isPlainPrototype(prototype) || accessRulesOf(prototype).writable.has(name));
  if (!isWritable || FORBIDDEN_NAMES.has(name)) throw new Error(`"${name}" can't be written by scripts`);
  // Prevents one assignment from creating an array with millions of elements.
  if (Array.isArray(object) && !(Number(key) >= 0 && Number(key) <= object.length + MAX_ARRAY_GAP))
    throw new Error(`"${name}" is not a valid array index`);
  (object as Members)[name] = value;
}
