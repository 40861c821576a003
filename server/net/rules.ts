// How a request is answered: one function for each message, named and typed by the protocol.

import { SERVER_ERROR } from '../../src/base/wire';
import type { Message, Reply, Request } from '../../src/protocol/fieldTypes';
import { gameProtocol, genericProtocol } from '../../src/protocol/messages';
import type { RequestContext, TransactionContext } from './requestContext';

export const protocol = { ...gameProtocol, ...genericProtocol };
type Protocol = typeof protocol;

/** Does what a request asks for. Whoever returns nothing answers that all went well. */
export type Rule<M> = (
  turn: M extends { transaction: true } ? TransactionContext : RequestContext,
  request: Request<M>,
) => Omit<Reply<M>, 'result'> | void;

export type Rules = {
  [K in keyof Protocol as K extends `on_${string}` ? never : K]?: Protocol[K] extends Message<any, any>
    ? Rule<Protocol[K]>
    : never;
};

/** Not in the game: arenas, unions, teams. */
type UnsupportedMessages = `${string}Arena${string}` | `GenUnion${string}` | 'GenChatSendTeam';
export type AllRules = Required<Omit<Rules, UnsupportedMessages>>;

type AnyRule = (context: TransactionContext, request: unknown) => object | void;
/** The same rules, with something that is done before or after each. */
export const wrapRules = <R extends Rules>(rules: R, wrap: (rule: AnyRule) => AnyRule): R =>
  Object.fromEntries(
    Object.entries(rules as Record<string, AnyRule>).map(([name, rule]) => [name, wrap(rule)]),
  ) as R;

/** Ends a request with a result code and without any change. */
export class Refusal extends Error {
  constructor(
    readonly code: number,
    reason: string,
  ) {
    super(reason);
  }
}

/** Result codes of all requests. Those to which the client answers with words of its own stand where they are used. */
export const Code = {
  UNKNOWN: SERVER_ERROR,
  FORBIDDEN: -2,
  NOT_ENOUGH: -3,
  NOT_ALLOWED: -4,
  BAD_REQUEST: -5,
  CLOSED: -6,
} as const;

/** Does the work for each entry for which that is allowed. The request is refused when there is none. */
export function mapAllowed<T, R>(list: readonly T[], work: (entry: T) => R): R[] {
  let refusal: Refusal | null = null;
  const done: R[] = [];
  for (const entry of list)
    try {
      done.push(work(entry));
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      refusal ??= error;
    }
  if (refusal && done.length === 0) throw refusal;
  return done;
}

export function refuse(reason: string, code: number = Code.NOT_ALLOWED): never {
  throw new Refusal(code, reason);
}

/** Refuses a count, id or index of a request that is no whole number within these limits. */
export function checkCount(value: number, max = 1_000_000, min = 1): number {
  if (!Number.isSafeInteger(value) || value < min || value > max)
    refuse(`${value} is no whole number from ${min} to ${max}`, Code.BAD_REQUEST);
  return value;
}
