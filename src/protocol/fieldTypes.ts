// Building blocks of the message definitions in messages.ts. Each one defines the wire format and the TypeScript type
// of a field.

/** Type codes in the message schema. */
export const TypeCode = {
  BOOL: 0,
  BYTE: 1,
  SHORT: 2,
  INT: 3,
  DOUBLE: 4,
  FLOAT: 5,
  /** Same wire format as `DOUBLE`. */
  NUMBER: 6,
  TEXT: 7,
  /** Record with a class that reads and writes its binary form. */
  CLASS: 8,
  /** Record with a list of fields. */
  RECORD: 9,
} as const;

export interface FieldType<T> {
  code: number;
  /** Number of nested lists. 0: a single value. */
  depth: number;
  /** Class path or name of a record type. */
  ref?: string;
  /** Never set. It only tells the compiler the type. */
  value?: T;
}

export type Fields = readonly (readonly [string, FieldType<unknown>])[];

/** Object type of a list of fields. */
export type RecordOf<F extends Fields> = {
  [P in F[number] as P[0]]: P[1] extends FieldType<infer T> ? T : never;
};
/** Types of the same fields as positional arguments. */
export type ArgumentsOf<F extends Fields> = {
  -readonly [I in keyof F]: F[I] extends readonly [string, FieldType<infer T>] ? T : never;
};

export const int: FieldType<number> = { code: TypeCode.INT, depth: 0 };
export const double: FieldType<number> = { code: TypeCode.DOUBLE, depth: 0 };
export const text: FieldType<string> = { code: TypeCode.TEXT, depth: 0 };

/** A field of a request. The server rejects values outside its limits. */
export interface Bounded<T> extends FieldType<T> {
  /** Limits of a number, of the characters in a text, or of the bytes in a block. */
  min: number;
  max: number;
  /** Maximum length of a list. */
  maxLength?: number;
}
export type BoundedFields = readonly (readonly [string, Bounded<unknown>])[];

/** Means that there is no ID or time. */
const NO_ID = -1;
export const bool: Bounded<boolean> = { code: TypeCode.BOOL, depth: 0, min: 0, max: 1 };
/** An integer from `min` to `max`. */
export const boundedInt = (min: number, max: number): Bounded<number> => ({
  code: TypeCode.INT,
  depth: 0,
  min,
  max,
});
/** 0 or 1. */
export const flag = boundedInt(0, 1);
/** An ID, or `NO_ID`. */
export const id = boundedInt(NO_ID, 2 ** 31 - 1);
/** For user IDs and timestamps, which exceed 32 bits. */
export const safeInteger: Bounded<number> = {
  code: TypeCode.DOUBLE,
  depth: 0,
  min: NO_ID,
  max: Number.MAX_SAFE_INTEGER,
};
/** A text of up to `max` characters. */
export const limitedText = (max: number): Bounded<string> => ({ ...text, min: 0, max });

export function list<T>(elementType: Bounded<T>, maxLength: number): Bounded<readonly T[]>;
export function list<T>(elementType: FieldType<T>): FieldType<T[]>;
export function list(elementType: FieldType<unknown>, maxLength?: number): FieldType<unknown> {
  const limit = maxLength === undefined ? {} : { maxLength };
  return { ...elementType, depth: elementType.depth + 1, ...limit };
}
/** A record that reads and writes its binary form itself. `path` identifies its class. */
export const customRecord = <T>(path: string): FieldType<T> => ({
  code: TypeCode.CLASS,
  depth: 0,
  ref: path,
});

export interface RecordType<F extends Fields> extends FieldType<RecordOf<F>> {
  ref: string;
  fields: F;
}
/** A record with a list of fields. */
export const record = <const F extends Fields>(name: string, fields: F): RecordType<F> => ({
  code: TypeCode.RECORD,
  depth: 0,
  ref: name,
  fields,
});

export interface Message<R extends BoundedFields = BoundedFields, W extends Fields = Fields> {
  id: string;
  /** Value of `Channel`: 0 for game logic, 1 for chat, 2 for battles. */
  channel: number;
  /** 1 if the request is sent by `SocketManager`. */
  sm?: 1;
  /** Absent if the body is empty. */
  request?: R;
  reply: W;
  /** True if the server sends the message without a request. */
  push?: true;
  /** True if the request charges or rewards the player. */
  transaction?: true;
  /** True if the request isn't sent again while the same one is pending. */
  once?: boolean;
  /**
   * True if clients may send the request when there is nothing to change, for example because a value is already set.
   * Tests report all others that change nothing, except queries: requests that have a reply and are no transactions.
   */
  mayChangeNothing?: true;
}

interface Options extends Pick<Message, 'sm' | 'mayChangeNothing'> {
  channel?: number;
  /** For transactions that players repeat quickly. Each one is sent, even if the previous one is still pending. */
  allowParallel?: true;
  /** For other requests that must not be sent again while the same one is pending. */
  once?: true;
}

/** A message with the fields of the request, and those of the reply. */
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
  ...(options.mayChangeNothing ? { mayChangeNothing: true } : {}),
  ...(fields.length > 0 ? { request: fields } : {}),
  reply: (reply ?? []) as unknown as W,
});

/** A request that may charge or reward the player. Other requests must not. A double tap sends it only once. */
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

/** A message that the server sends without a request. */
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

/** Type of a decoded reply or push. If `result` isn't 0, all other members are missing. */
export type Reply<M> = M extends Message<BoundedFields, infer W> ? { result: number } & RecordOf<W> : never;
export type Request<M> = M extends Message<infer R, Fields> ? RecordOf<R> : never;
