// Requests to open chests, to use items and to remove expired ones.

import type { ByteReader, ByteWriter } from '../../src/base/bytes';
import { MaterialType } from '../../src/data/materialType';
import { timedMaterials } from '../../src/data/storedValues';
import type { BinaryHandler } from '../game';
import type { TransactionContext } from '../net/requestContext';
import { checkInteger, type RequestHandlers, throwRequestError } from '../net/requestHandler';
import { drawChestContents, grant, pay } from './common/materials';

const MAX_USED_AT_ONCE = 1000;

/** Creates a handler that reads an ID and a count, and replies with the result code and a reward text. */
const materialHandler =
  (action: (context: TransactionContext, id: number, count: number) => string): BinaryHandler =>
  (context: TransactionContext, reader: ByteReader, reply: ByteWriter) => {
    const id = reader.readInt();
    const reward = action(context, id, checkInteger(reader.readInt(), { max: MAX_USED_AT_ONCE }));
    reply.writeInt(0).writeUTF(reward);
  };

export const materialBinaryHandlers: Record<string, BinaryHandler> = {
  /** Opens chests from the inventory. */
  '3_4': materialHandler((context, id, count) => {
    pay(context, `${MaterialType.CHEST}:${id}:${count}`);
    return grant(context, drawChestContents(id, count));
  }),
  /** Uses an item. Always rejected, because each item is used by the requests of its feature. */
  '12_2': materialHandler((_context, id) => throwRequestError(`item ${id} can't be used by itself`)),
};

export const materialHandlers = {
  GenUserTimeMatExpired({ player, now }, { materialType }) {
    const storedValues =
      timedMaterials[materialType] ?? throwRequestError(`materials of type ${materialType} don't expire`);
    for (const [gId, { expiredTime }] of player.entries(storedValues))
      if (expiredTime <= now) player.set(storedValues.byId(gId), null);
  },
} satisfies RequestHandlers;
