// Boxes to open, things to use, and what has run out.

import type { ByteReader, ByteWriter } from '../../src/base/bytes';
import { timed } from '../../src/data/cells';
import { MaterialType } from '../../src/data/materialType';
import type { RawRule } from '../game';
import { checkCount, type Rules, refuse } from '../net/rules';
import type { Deal } from '../net/turn';
import { drawBoxes, give, pay } from './common/materials';

const MOST_AT_ONCE = 1000;
const KEPT_ENDED = 20;

/** Id and count in, result and reward out. */
const using =
  (work: (turn: Deal, id: number, count: number) => string): RawRule =>
  (turn: Deal, reader: ByteReader, reply: ByteWriter) => {
    const id = reader.readInt();
    const reward = work(turn, id, checkCount(reader.readInt(), MOST_AT_ONCE));
    reply.writeInt(0).writeUTF(reward);
  };

export const materialRawRules: Record<string, RawRule> = {
  /** Boxes that were kept closed. */
  '3_4': using((turn, id, count) => {
    pay(turn, `${MaterialType.CHEST}:${id}:${count}`);
    return give(turn, drawBoxes(id, count));
  }),
  /** Everything that can be owned is used where it belongs. */
  '12_2': using((_turn, id) => refuse(`item ${id} can't be used by itself`)),
};

export const materialRules = {
  GenUserTimeMatExpired({ player, now }, { materialType }) {
    const cells = timed[materialType] ?? refuse(`materials of type ${materialType} last for ever`);
    const ended = player.all(cells).filter(([, { expiredTime }]) => expiredTime <= now);
    for (const [gId] of ended) player.set(cells.at(gId), null);
    const last = ended.map(([, cell]) => ({ type: materialType, ...cell }));
    player.profile.ended = [...(player.profile.ended ?? []), ...last].slice(-KEPT_ENDED);
  },
} satisfies Rules;
