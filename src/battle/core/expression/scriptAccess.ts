// Access control for scripts. They can use all own fields of plain objects and arrays, but only the exposed members
// of other objects.

type Members = Record<string, unknown>;
/** Names of the members that scripts can access. */
interface AccessRules {
  readable: Set<string>;
  writable: Set<string>;
}
/** Rules by prototype, without inherited members. */
const ownRules = new Map<object, AccessRules>();
/** Rules by prototype, including inherited members. */
const accessRulesCache = new Map<object, AccessRules>();
const FORBIDDEN_NAMES = new Set(['__proto__', 'constructor', 'prototype']);

/** Lets scripts access members of a class and its subclasses. */
export function exposeToScripts(
  cls: { prototype: object },
  readableNames: string[],
  writableNames: string[] = [],
): void {
  const { readable, writable } = ownRules.get(cls.prototype) ?? { readable: [], writable: [] };
  ownRules.set(cls.prototype, {
    readable: new Set([...readable, ...readableNames, ...writableNames]),
    writable: new Set([...writable, ...writableNames]),
  });
  accessRulesCache.clear();
}

function accessRulesOf(prototype: object): AccessRules {
  const cachedRules = accessRulesCache.get(prototype);
  if (cachedRules) return cachedRules;
  const rules: AccessRules = { readable: new Set(), writable: new Set() };
  for (let ancestor: object | null = prototype; ancestor; ancestor = Object.getPrototypeOf(ancestor)) {
    const inheritedRules = ownRules.get(ancestor);
    for (const name of inheritedRules?.readable ?? []) rules.readable.add(name);
    for (const name of inheritedRules?.writable ?? []) rules.writable.add(name);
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

/** Creates a `readMember` for one key. Repeated objects of the same class are read faster. */
export function createMemberReader(key: string): (object: unknown) => unknown {
  // Plain objects inherit members such as "toString", which `readMember` hides from scripts.
  const isObjectMember = key in Object.prototype;
  /** Class of the last object whose member was accessible. */
  let lastPrototype: object | null = null;
  return (object) => {
    if (typeof object !== 'object' || object === null) return readMember(object, key);
    const prototype = Object.getPrototypeOf(object);
    const isAccessible = prototype === lastPrototype || (prototype === Object.prototype && !isObjectMember);
    if (isAccessible) return (object as Members)[key];
    const value = readMember(object, key);
    if (!isPlainPrototype(prototype)) lastPrototype = prototype;
    return value;
  };
}

/** Longest gap that an assignment beyond the end of an array may leave. */
const MAX_ARRAY_GAP = 1000;
/** Writes a member of an object for a script. Throws if scripts have no access to it. */
export function writeMember(object: unknown, key: unknown, value: unknown): void {
  // In an assignment "a.b=c" or "a[b]=c", `object` is a and `key` is b.
  if (object === null || object === undefined || key === null || key === undefined)
    throw new Error('a.b/a[b]=c missing a or b');
  const name = String(key);
  if (!canWrite(object, name)) throw new Error(`"${name}" can't be written by scripts`);
  if (Array.isArray(object)) {
    const index = Number(key);
    // Prevents one assignment from creating an array with millions of elements.
    const isValidIndex = index >= 0 && index <= object.length + MAX_ARRAY_GAP;
    if (!isValidIndex) throw new Error(`"${name}" is not a valid array index`);
  }
  (object as Members)[name] = value;
}
function canWrite(object: unknown, name: string): boolean {
  if (typeof object !== 'object' || FORBIDDEN_NAMES.has(name)) return false;
  const prototype = Object.getPrototypeOf(object);
  return isPlainPrototype(prototype) || accessRulesOf(prototype).writable.has(name);
}
