// What belongs to a week or a month is kept as it was left. Whoever comes back to it, since a clock was wrong for some
// days, goes on with that.

import { DateUtil } from '../../../src/base/dateUtil';
import type { Cell, CellType } from '../../../src/base/ids';
import { type PassCell, Passes, Progress, Weekly } from '../../../src/data/cells';
import { THIS_MONTH } from '../../../src/data/taskTypes';
import type { Turn } from '../../net/turn';

interface Day {
  start: number;
  cells: [type: CellType, id: number, value: unknown][];
}

/** Last days of a week or a month. */
const TOPIC = 'days';
const KEPT = 12;
const MONTH = { startOf: DateUtil.getCurMonthZeroTime, types: [Passes.type, Progress.type] };
const PERIODS = [{ startOf: DateUtil.getCurWeekZeroTime, types: [Weekly.type] }, MONTH];

const cellAt = (type: CellType, id: number): Cell<unknown> => ({ type, id, missing: () => null });

/** Of a pass those that were paid for. */
const tracksOf = (cells: Day['cells']): readonly number[] =>
  (cells.find(([type]) => type === Passes.type)?.[2] as PassCell | undefined)?.passportActiveList ?? [];

/** Before time changes anything. The answer brings back, after that, how the week and the month of today were left. */
export function leaveDay({ player, world }: Turn, today: number): () => void {
  const { day = today } = player.profile;
  const changed = PERIODS.filter(({ startOf }) => startOf(day) !== startOf(today));
  if (changed.length === 0) return () => {};
  const known = world.store.shared<Day[]>(TOPIC, player.uid) ?? [];
  const leftOf = (time: number, { startOf, types }: (typeof PERIODS)[0]): Day['cells'] =>
    known
      .findLast(({ start }) => startOf(start) === startOf(time))
      ?.cells.filter(([type]) => types.includes(type)) ?? [];
  const cells = PERIODS.flatMap(({ types }) => types).flatMap((type) =>
    player
      .ids({ type })
      .filter((id) => type !== Progress.type || id >= THIS_MONTH)
      .map((id): Day['cells'][0] => [type, id, player.get(cellAt(type, id))]),
  );
  world.store.saveShared(TOPIC, player.uid, [...known, { start: day, cells }].slice(-KEPT));
  const had = tracksOf(leftOf(day, MONTH));
  const bought = tracksOf(cells).filter((track) => !had.includes(track));
  return () => {
    const left = changed.flatMap((period) => leftOf(today, period));
    for (const [type, id, value] of left) player.set(cellAt(type, id), value);
    // What was bought meanwhile stays.
    const missing = bought.filter((track) => !tracksOf(left).includes(track));
    if (left.some(([type]) => type === Passes.type) && missing.length > 0)
      player.set(Passes.at(1), {
        ...player.get(Passes.at(1)),
        passportActiveList: [...tracksOf(left), ...missing],
      });
  };
}
