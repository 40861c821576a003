// What belongs to a week or a month is kept as it was left. Whoever comes back to it, since a clock was wrong for some
// days, goes on with that.

import { DateUtil } from '../../../src/base/dateUtil';
import type { Cell, CellType } from '../../../src/base/ids';
import { type PassCell, Passes, Progress, Weekly } from '../../../src/data/cells';
import { THIS_MONTH } from '../../../src/data/taskTypes';
import type { Turn } from '../../net/turn';
import type { Player } from '../../player/player';
import { openTrack, openTracks } from './purchases';

interface Day {
  start: number;
  cells: [type: CellType, id: number, value: unknown][];
  /** Tracks of the pass that were paid for since that month was left before. */
  bought?: readonly number[];
}

/** Last days of a week or a month. */
const TOPIC = 'days';
const KEPT = 12;
const MONTH = { startOf: DateUtil.getCurMonthZeroTime, types: [Passes.type, Progress.type] };
const PERIODS = [{ startOf: DateUtil.getCurWeekZeroTime, types: [Weekly.type] }, MONTH];

const cellAt = (type: CellType, id: number): Cell<unknown> => ({ type, id, missing: () => null });

const cellsOf = (player: Player, { types }: (typeof PERIODS)[0]): Day['cells'] =>
  types.flatMap((type) =>
    player
      .ids({ type })
      .filter((id) => type !== Progress.type || id >= THIS_MONTH)
      .map((id): Day['cells'][0] => [type, id, player.get(cellAt(type, id))]),
  );

/** Before time changes anything. The answer brings back, after that, how the week and the month of today were left. */
export function leaveDay({ player, world }: Turn, today: number): () => void {
  const { day = today } = player.profile;
  const changed = PERIODS.filter(({ startOf }) => startOf(day) !== startOf(today));
  if (changed.length === 0) return () => {};
  const known = world.store.shared<Day[]>(TOPIC, player.uid) ?? [];
  const lastOf = (time: number, { startOf, types }: (typeof PERIODS)[0]): number =>
    known.findLastIndex(
      ({ start, cells }) => startOf(start) === startOf(time) && cells.some(([type]) => types.includes(type)),
    );
  const leftOf = (time: number, period: (typeof PERIODS)[0]): Day['cells'] =>
    known[lastOf(time, period)]?.cells.filter(([type]) => period.types.includes(type)) ?? [];
  const pass = leftOf(day, MONTH).find(([type]) => type === Passes.type)?.[2] as PassCell | undefined;
  const stay: Day = {
    start: day,
    cells: changed.flatMap((period) => cellsOf(player, period)),
    bought: changed.includes(MONTH)
      ? openTracks(player).filter((track) => !pass?.passportActiveList?.includes(track))
      : [],
  };
  world.store.saveShared(TOPIC, player.uid, [...known, stay].slice(-KEPT));
  return () => {
    for (const period of changed) {
      const cells = leftOf(today, period);
      if (cells.length === 0) continue;
      for (const [type, id] of cellsOf(player, period)) player.set(cellAt(type, id), null);
      for (const [type, id, value] of cells) player.set(cellAt(type, id), value);
      if (period !== MONTH) continue;
      // What was bought meanwhile stays, also when there had been no pass.
      for (const { bought = [] } of [...known.slice(lastOf(today, MONTH) + 1), stay])
        for (const track of bought) if (!openTracks(player).includes(track)) openTrack(player, track);
    }
  };
}
