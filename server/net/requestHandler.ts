// Types and helpers for request handlers. There is one function for each message of the protocol.

import { SERVER_ERROR } from '../../src/base/socketFrames';
import type { Reply, Request } from '../../src/protocol/fieldTypes';
import { gameProtocol, genericProtocol } from '../../src/protocol/messages';
import type { RequestContext, TransactionContext } from './requestContext';

export const protocol = { ...gameProtocol, ...genericProtocol };
type Protocol = typeof protocol;

/** Handler of one kind of request. Returning nothing means success without further data. */
type RequestHandler<M> = (
  context: M extends { transaction: true } ? TransactionContext : RequestContext,
  request: Request<M>,
) => Omit<Reply<M>, 'result'> | void;

/** Messages named `on_…` are no requests, because the server sends them. */
type RequestName = Exclude<keyof Protocol, `on_${string}`>;
export type RequestHandlers = { [K in RequestName]?: RequestHandler<Protocol[K]> };

/** Messages of arenas, unions and teams, which the server doesn't support. */
type UnsupportedMessages = `${string}Arena${string}` | `GenUnion${string}` | 'GenChatSendTeam';
export type AllHandlers = Required<Omit<RequestHandlers, UnsupportedMessages>>;

/** Request handler without the types of its message. */
export type AnyHandler = (context: TransactionContext, request: unknown) => object | void;
/** Wraps each handler, for example to check a condition first. */
export function wrapHandlers<R extends RequestHandlers>(
  requestHandlers: R,
  wrapHandler: (handler: AnyHandler, name: string) => AnyHandler,
): R {
  const entries = Object.entries(requestHandlers as Record<string, AnyHandler>);
  return Object.fromEntries(entries.map(([name, handler]) => [name, wrapHandler(handler, name)])) as R;
}

/** Rejects the request with a result code, and rolls back its changes. */
export class RequestError extends Error {
  constructor(
    reason: string,
    readonly code: number,
  ) {
    super(reason);
  }
}

/** Common result codes. Codes with a special message in the client are defined where they are used. */
export const ResultCode = {
  UNKNOWN: SERVER_ERROR,
  INSUFFICIENT_ITEMS: -3,
  NOT_ALLOWED: -4,
  BAD_REQUEST: -5,
  UNAVAILABLE: -6,
} as const;

/**
 * Maps all entries, and skips those for which `callback` throws a `RequestError`. Throws the first error if none is left.
 * `callback` must not change anything before it throws, because skipped entries aren't rolled back.
 */
export function mapSkippingErrors<T, R>(list: readonly T[], callback: (entry: T) => R): R[] {
  let firstError: RequestError | null = null;
  const results: R[] = [];
  for (const entry of list)
    try {
      results.push(callback(entry));
    } catch (error) {
      if (!(error instanceof RequestError)) throw error;
      firstError ??= error;
    }
  if (firstError && results.length === 0) throw firstError;
  return results;
}

export function throwRequestError(reason: string, code: number = ResultCode.NOT_ALLOWED): never {
  throw new RequestError(reason, code);
}

/** Returns a number from a request. Throws if it isn't an integer between `min` and `max`. */
export function checkInteger(value: number, { min = 1, max = 1_000_000 } = {}): number {
  if (!Number.isSafeInteger(value) || value < min || value > max)
    throwRequestError(`${value} is not an integer from ${min} to ${max}`, ResultCode.BAD_REQUEST);
  return value;
}
