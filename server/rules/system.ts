// Basic messages without a schema.

import { Clock } from '../clock';
import type { BinaryHandler } from '../game';

export const systemHandlers: Record<string, BinaryHandler> = {
  /** Returns the server time, without a result code. */
  '0_0': (_context, _reader, reply) => void reply.writeDouble(Clock.now()),
  /** Keep-alive message. */
  '0_1': () => {},
  /** Play time of the client, which the server doesn't store. */
  '0_8': () => {},
  /** Returns whether a feature is ready. They always are. */
  '1_12': (_context, _reader, reply) => void reply.writeInt(0),
};
