// The words in which messages are described (messages.ts). They give the wire form and the TypeScript type
// of a field at once.

/** Wire codes of the message schema. */
export const TypeCode = {
  BOOL: 0,
  BYTE: 1,
  SHORT: 2,
  INT: 3,
  DOUBLE: 4,
  FLOAT: 5,
  NUMBER: 6,
  TEXT: 7,
  CLASS: 8,
  TYPE: 9,
} as const;

export interface FieldType<T> {
  code: number;
  depth: number;
  /** Class path or name of a record type. */
  ref?: string;
  /** Only for the compiler. */
  value?: T;
}

export type Fields = readonly (readonly [string, FieldType<any>])[];

/** The record that a list of fields describes. */
export type RecordOf<F extends Fields> = {
  [P in F[number] as P[0]]: P[1] extends FieldType<infer T> ? T : never;
};
/** The same values one after another, as arguments. */
export type ArgumentsOf<F extends Fields> = {
  -readonly [I in keyof F]: F[I] extends readonly [string, FieldType<infer T>] ? T : never;
};

export const int: FieldType<number> = { code: TypeCode.INT, depth: 0 };
export const double: FieldType<number> = { code: TypeCode.DOUBLE, depth: 0 };
export const text: FieldType<string> = { code: TypeCode.TEXT, depth: 0 };

/** A field of a request: the server takes nothing beyond its limits. */
export interface Bounded<T> extends FieldType<T> {
  /** The limits of a number, of a text's letters or of a block's bytes. */
  min: number;
  max: number;
  /** How many entries a list may have. */
  entries?: number;
}
export type BoundedFields = readonly (readonly [string, Bounded<any>])[];

const NONE = -1;
export const bool: Bounded<boolean> = { code: TypeCode.BOOL, depth: 0, min: 0, max: 1 };
export const count = (max: number, min = 1): Bounded<number> => ({
  code: TypeCode.INT,
  depth: 0,
  min,
  max,
});
export const flag = count(1, 0);
export const id = count(2 ** 31 - 1, NONE);
/** For numbers of players and for times, which an `int` can't hold. */
export const safeInteger: Bounded<number> = {
  code: TypeCode.DOUBLE,
  depth: 0,
  min: NONE,
  max: Number.MAX_SAFE_INTEGER,
};
export const limitedText = (max: number): Bounded<string> => ({ ...text, min: 0, max });

export function list<T>(of: Bounded<T>, entries: number): Bounded<readonly T[]>;
export function list<T>(of: FieldType<T>): FieldType<T[]>;
export function list(of: FieldType<any>, entries?: number): FieldType<any> {
  return { ...of, depth: of.depth + 1, ...(entries && { entries }) };
}
export const classPath = <T>(path: string): FieldType<T> => ({ code: TypeCode.CLASS, depth: 0, ref: path });

export interface RecordType<F extends Fields> extends FieldType<RecordOf<F>> {
  ref: string;
  fields: F;
}
export const record = <const F extends Fields>(name: string, fields: F): RecordType<F> => ({
  code: TypeCode.TYPE,
  depth: 0,
  ref: name,
  fields,
});

export interface Message<R extends BoundedFields = BoundedFields, W extends Fields = Fields> {
  id: string;
  /** 0 logic, 1 chat, 2 battle. */
  channel: number;
  /** Goes out through `SocketManager`. */
  sm?: 1;
  /** Absent: the body is empty. */
  request?: R;
  reply: W;
  push?: true;
  transaction?: true;
  /** Not sent while the same one has no answer. */
  once?: boolean;
}

interface Options {
  channel?: number;
  sm?: 1;
  /** For a deal that players repeat quickly: every press is sent, also while the one before has no answer. */
  allowParallel?: true;
  /** For a request that is no deal: pressed twice, it is sent once all the same. */
  once?: true;
}

export const request = <const R extends BoundedFields, const W extends Fields = readonly []>(
  id: string,
  fields: R,
  reply?: W,
  options: Options = {},
): Message<R, W> => ({
  id,
  channel: options.channel ?? 0,
  ...(options.sm ? { sm: options.sm } : {}),
  ...(options.once ? { once: true } : {}),
  ...(fields.length > 0 ? { request: fields } : {}),
  reply: (reply ?? []) as unknown as W,
});

/** A request that takes or gives something: pressed twice, it is sent once. Only these may pay and give. */
export const transaction = <const R extends BoundedFields, const W extends Fields = readonly []>(
  id: string,
  fields: R,
  reply?: W,
  options: Options = {},
): Message<R, W> & { transaction: true } => ({
  ...request(id, fields, reply, options),
  transaction: true,
  once: !options.allowParallel,
});

export const push = <const W extends Fields>(
  id: string,
  fields: W,
  options: Options = {},
): Message<readonly [], W> => ({
  id,
  channel: options.channel ?? 0,
  reply: fields,
  push: true,
});

/** A decoded reply or push. Only `result` is there when it is not 0. */
export type Reply<M> = M extends Message<any, infer W> ? { result: number } & RecordOf<W> : never;
export type Request<M> = M extends Message<infer R, any> ? RecordOf<R> : never;
