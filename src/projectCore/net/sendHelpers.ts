// One method for each message: requests take their fields in order and a callback, pushes a listener. The types come
// from the messages themselves.

import type { ArgumentsOf, Message, Reply } from '../../protocol/fieldTypes';
import { gameProtocol, genericProtocol } from '../../protocol/messages';
import { ProtoCfgNetUtils } from './protoCfgNetUtils';

type Protocol = Record<string, Message<any, any>>;

type Send<M> =
  M extends Message<infer R, any>
    ? (...values: [...ArgumentsOf<R>, callback?: ((reply: Reply<M>) => void) | null]) => void
    : never;
type Listen<M> = (callback: (push: Reply<M>) => void, receiver?: unknown) => void;

export type Helper<P extends Protocol> = {
  [K in keyof P]: K extends `on_${string}` ? Listen<P[K]> : Send<P[K]>;
} & { sendUtil: typeof ProtoCfgNetUtils };

function helperFor<P extends Protocol>(protocol: P): Helper<P> {
  const helper: Record<string, unknown> = { sendUtil: ProtoCfgNetUtils };
  for (const [name, message] of Object.entries(protocol)) {
    if (message.push) {
      helper[name] = (callback: () => void, receiver: unknown = null) =>
        ProtoCfgNetUtils.on(message.id, callback, receiver);
      continue;
    }
    const fields = ((message.request ?? []) as [string, unknown][]).map(([field]) => field);
    helper[name] = (...values: any[]) => {
      const request = Object.fromEntries(fields.map((field, i) => [field, values[i]]));
      ProtoCfgNetUtils.send(message.id, request, values[fields.length] ?? null);
    };
  }
  return helper as Helper<P>;
}

/** The game's own messages. */
export const ProtoSendHelper = { instance: helperFor(gameProtocol) };
/** The generic messages. */
export const GenProtoSendHelper = { instance: helperFor(genericProtocol) };
