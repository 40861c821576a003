// One method per message. Methods for requests take the fields in order and a callback; methods for pushes take a
// listener. Their types are derived from the message definitions.

import type { ArgumentsOf, Fields, Message, Reply } from '../../protocol/fieldTypes';
import { gameProtocol, genericProtocol } from '../../protocol/messages';
import { ProtoCfgNetUtils, type RecordCallback } from './protoCfgNetUtils';

type Protocol = Record<string, Message>;

type SendFunction<M> =
  M extends Message<infer R, Fields>
    ? (...values: [...ArgumentsOf<R>, callback?: ((reply: Reply<M>) => void) | null]) => void
    : never;
type ListenFunction<M> = (callback: (push: Reply<M>) => void, thisArg?: unknown) => void;

export type SendHelper<P extends Protocol> = {
  [K in keyof P]: K extends `on_${string}` ? ListenFunction<P[K]> : SendFunction<P[K]>;
} & { sendUtil: typeof ProtoCfgNetUtils };

/** Creates a function for each message: one that sends a request, or one that listens to a push. */
function createHelper<P extends Protocol>(protocol: P): SendHelper<P> {
  const sendHelper: Record<string, unknown> = { sendUtil: ProtoCfgNetUtils };
  for (const [name, message] of Object.entries(protocol)) {
    if (message.push) {
      sendHelper[name] = (callback: () => void, thisArg: unknown = null) =>
        ProtoCfgNetUtils.on(message.id, callback, thisArg);
      continue;
    }
    const fields = ((message.request ?? []) as [string, unknown][]).map(([field]) => field);
    sendHelper[name] = (...values: unknown[]) => {
      const request = Object.fromEntries(fields.map((field, i) => [field, values[i]]));
      const callback = values[fields.length] as RecordCallback | null | undefined;
      ProtoCfgNetUtils.send(message.id, request, callback);
    };
  }
  return sendHelper as SendHelper<P>;
}

/** Messages of this game. */
export const ProtoSendHelper = { instance: createHelper(gameProtocol) };
/** The generic messages. */
export const GenProtoSendHelper = { instance: createHelper(genericProtocol) };
