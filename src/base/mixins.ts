/** Constructor arguments of a mixin's base class. TypeScript accepts no other type for them. */
// biome-ignore lint/suspicious/noExplicitAny: see above
export type MixinArgs = any[];
/** Base class that a mixin extends. */
export type AbstractClass<T> = abstract new (...args: MixinArgs) => T;
