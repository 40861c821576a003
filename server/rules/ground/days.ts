// Days on which the player came, as they were left. After a visit under a wrong clock the game goes on from the latest of
// them that isn't ahead: what ends with its week, its month or its date isn't over then.

import { DAY_MS } from '../../../src/base/dateUtil';
import type { Cell, CellType } from '../../../src/base/ids';
import {
  BillLimits,
  Buffs,
  FreePacks,
  LevelGifts,
  Mails,
  PaidCards,
  Passes,
  Progress,
  PushGifts,
  Weekly,
} from '../../../src/data/cells';
import { THIS_MONTH } from '../../../src/data/taskTypes';
import type { Turn } from '../../net/turn';
import type { Player } from '../../player/player';

interface Day {
  start: number;
  cells: [type: CellType, id: number, value: unknown][];
  buffs: { mId: number; expiredTime: number }[];
}

const TOPIC = 'days';
const KEPT = 7;
/** A day further ahead may be the right one, left for a clock of long ago. */
const SOON_MS = 31 * DAY_MS;

const cellAt = (type: CellType, id: number): Cell<unknown> => ({ type, id, missing: () => null });

/** From which day on time has passed for the player; today when nobody knows. */
export function lastDay({ player, world }: Turn, today: number): number {
  const { day = 0 } = player.profile;
  if (day === 0 || day === today) return day;
  const known = world.store.shared<Day[]>(TOPIC, player.uid) ?? [];
  // Whoever was here yesterday hasn't been away: what was seen of the next days too early doesn't count.
  const wasHere = today === day + DAY_MS;
  const days = known.filter(
    ({ start }) => start !== day && !(wasHere && start >= today && start < today + SOON_MS),
  );
  days.push(leave(player, day));
  world.store.saveShared(TOPIC, player.uid, days.slice(-KEPT));
  const [last] = days.filter(({ start }) => start <= today).sort((a, b) => b.start - a.start);
  if (!last) return today;
  if (last.start !== day) comeBack(player, last);
  if (day < player.created) prolong(player, day, last.start);
  return last.start;
}

function leave(player: Player, start: number): Day {
  const cells = [Progress, Weekly, Passes, BillLimits, FreePacks, PushGifts].flatMap(({ type }) =>
    player
      .ids({ type })
      .filter((id) => type !== Progress.type || id >= THIS_MONTH)
      .map((id): Day['cells'][0] => [type, id, player.get(cellAt(type, id))]),
  );
  return { start, cells, buffs: player.all(Buffs).map(([, buff]) => buff) };
}

/** What was bought meanwhile stays. */
function comeBack(player: Player, { cells, buffs }: Day): void {
  const { passportActiveList: bought = [] } = player.get(Passes.at(1));
  for (const [type, id, value] of cells) player.set(cellAt(type, id), value);
  const pass = player.get(Passes.at(1));
  const passportActiveList = [...new Set([...(pass.passportActiveList ?? []), ...bought])];
  if (bought.length > 0) player.set(Passes.at(1), { ...pass, passportActiveList });
  for (const buff of buffs)
    if (!player.all(Buffs).some(([, { mId }]) => mId === buff.mId))
      player.set(Buffs.at(player.freeId(Buffs)), buff);
}

/** What was won before the player's first day, under a clock of long ago, lasts as long from now on. */
function prolong(player: Player, from: number, to: number): void {
  for (const cells of [PaidCards, Buffs, LevelGifts, Mails])
    for (const [id, record] of player.all<object | null>(cells)) {
      const text = JSON.stringify(record, (name, value) =>
        /^(endTime|expiredTime|et)$/.test(name) && value > from && value < to ? value + to - from : value,
      );
      player.set<object | null>(cells.at(id), JSON.parse(text));
    }
}
