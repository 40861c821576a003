// Messages of the framework itself; they have no schema.

import { Clock } from '../clock';
import type { RawRule } from '../game';

export const systemRules: Record<string, RawRule> = {
  /** The time of the server, without a result. */
  '0_0': (_turn, _reader, reply) => void reply.writeDouble(Clock.now()),
  '0_1': () => {},
  '0_8': () => {},
  /** Whether a feature has been prepared: all are. */
  '1_12': (_turn, _reader, reply) => void reply.writeInt(0),
};
