// Types and helpers for request handlers. There is one function for each message of the protocol.

import { SERVER_ERROR } from '../../src/base/wire';
import type { Message, Reply, Request } from '../../src/protocol/fieldTypes';
import { gameProtocol, genericProtocol } from '../../src/protocol/messages';
import type { RequestContext, TransactionContext } from './requestContext';

export const protocol = { ...gameProtocol, ...genericProtocol };
type Protocol = typeof protocol;

/** Handler of one kind of request. Returning nothing means success without further data. */
export type RequestHandler<M> = (
  context: M extends { transaction: true } ? TransactionContext : RequestContext,
  request: Request<M>,
) => Omit<Reply<M>, 'result'> | void;

/** Request handlers by message name. Messages named `on_…` have none, because the server sends them. */
export type RequestHandlers = {
  [K in keyof Protocol as K extends `on_${string}` ? never : K]?: Protocol[K] extends Message<any, any>
    ? RequestHandler<Protocol[K]>
    : never;
};

/** Messages of arenas, unions and teams, which the game doesn't have. */
type UnsupportedMessages = `${string}Arena${string}` | `GenUnion${string}` | 'GenChatSendTeam';
export type AllHandlers = Required<Omit<RequestHandlers, UnsupportedMessages>>;

type AnyHandler = (context: TransactionContext, request: unknown) => object | void;
/** Wraps each handler, for example to check a condition first. */
export const wrapHandlers = <R extends RequestHandlers>(
  requestHandlers: R,
  wrapHandler: (handler: AnyHandler) => AnyHandler,
): R =>
  Object.fromEntries(
    Object.entries(requestHandlers as Record<string, AnyHandler>).map(([name, handler]) => [
      name,
      wrapHandler(handler),
    ]),
  ) as R;

/** Throw this to reject a request with a result code and roll back its changes. */
export class Refusal extends Error {
  constructor(
    readonly code: number,
    reason: string,
  ) {
    super(reason);
  }
}

/** Common result codes. Codes with a special message in the client are defined where they are used. */
export const Code = {
  UNKNOWN: SERVER_ERROR,
  FORBIDDEN: -2,
  NOT_ENOUGH: -3,
  NOT_ALLOWED: -4,
  BAD_REQUEST: -5,
  CLOSED: -6,
} as const;

/** Maps all entries and skips refused ones. Refuses the request if no entry is allowed. */
export function mapAllowed<T, R>(list: readonly T[], callback: (entry: T) => R): R[] {
  let refusal: Refusal | null = null;
  const results: R[] = [];
  for (const entry of list)
    try {
      results.push(callback(entry));
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      refusal ??= error;
    }
  if (refusal && results.length === 0) throw refusal;
  return results;
}

export function throwRefusal(reason: string, code: number = Code.NOT_ALLOWED): never {
  throw new Refusal(code, reason);
}

/** Refuses a count, ID or index that isn't an integer between `min` and `max`. */
export function checkCount(value: number, max = 1_000_000, min = 1): number {
  if (!Number.isSafeInteger(value) || value < min || value > max)
    throwRefusal(`${value} is not an integer from ${min} to ${max}`, Code.BAD_REQUEST);
  return value;
}
