// Boxes to open, things to use, and what has run out.

import type { ByteReader, ByteWriter } from '../../src/base/bytes';
import { timedMaterials } from '../../src/data/cells';
import { MaterialType } from '../../src/data/materialType';
import type { RawRule } from '../game';
import type { TransactionContext } from '../net/requestContext';
import { checkCount, type Rules, refuse } from '../net/rules';
import { grant, openBoxes, pay } from './common/materials';

const MAX_USED_AT_ONCE = 1000;
const MAX_EXPIRED_KEPT = 20;

/** Id and count in, result and reward out. */
const materialRule =
  (work: (context: TransactionContext, id: number, count: number) => string): RawRule =>
  (context: TransactionContext, reader: ByteReader, reply: ByteWriter) => {
    const id = reader.readInt();
    const reward = work(context, id, checkCount(reader.readInt(), MAX_USED_AT_ONCE));
    reply.writeInt(0).writeUTF(reward);
  };

export const materialRawRules: Record<string, RawRule> = {
  /** Boxes that were kept closed. */
  '3_4': materialRule((context, id, count) => {
    pay(context, `${MaterialType.CHEST}:${id}:${count}`);
    return grant(context, openBoxes(id, count));
  }),
  /** Everything that can be owned is used where it belongs. */
  '12_2': materialRule((_turn, id) => refuse(`item ${id} can't be used by itself`)),
};

export const materialRules = {
  GenUserTimeMatExpired({ player, now }, { materialType }) {
    const cells = timedMaterials[materialType] ?? refuse(`materials of type ${materialType} last for ever`);
    const ended = player.all(cells).filter(([, { expiredTime }]) => expiredTime <= now);
    for (const [gId] of ended) player.set(cells.at(gId), null);
    const last = ended.map(([, cell]) => ({ type: materialType, ...cell }));
    player.profile.ended = [...(player.profile.ended ?? []), ...last].slice(-MAX_EXPIRED_KEPT);
  },
} satisfies Rules;
