// The server's clock may be wrong for some days. So it is noted how each player has left a week or a month: when the
// clock is set right, and that week comes again, he goes on where he was.

import { DateUtil } from '../../../src/base/dateUtil';
import type { Cell, CellType } from '../../../src/base/ids';
import { Passes, TaskProgress, Weekly } from '../../../src/data/cells';
import { ModuleId } from '../../../src/data/features';
import { PermitsGroup } from '../../../src/data/products';
import { MONTHLY_OFFSET } from '../../../src/data/taskTypes';
import type { RequestContext } from '../../net/requestContext';
import type { Player } from '../../player/player';
import { takesPayments } from '../../settings';
import { mailUnclaimedReward } from './mail';
import { isOpen } from './modules';
import { claimWholePass } from './passes';
import { unlockedTracks, unlockTrack } from './purchases';

interface PeriodSnapshot {
  start: number;
  cells: [type: CellType, id: number, value: unknown][];
  /** For a day on which a month was left: the tracks of its pass that were paid for in that month. */
  bought?: readonly number[];
  /** The tracks that were open in the next month from its first moment on. */
  brought?: readonly number[];
  /** The clock was set back to a month in which the player hadn't been: this month's pass went on there. */
  goesOn?: boolean;
}

/** Last days of a week or a month. */
const TOPIC = 'days';
const MAX_SNAPSHOTS = 12;
const MONTH = { startOf: DateUtil.getCurMonthZeroTime, types: [Passes.type, TaskProgress.type] };
const PERIODS = [{ startOf: DateUtil.getCurWeekZeroTime, types: [Weekly.type] }, MONTH];

const cellAt = (type: CellType, id: number): Cell<unknown> => ({ type, id, defaultValue: () => null });

const cellsOf = (player: Player, { types }: (typeof PERIODS)[0]): PeriodSnapshot['cells'] =>
  types.flatMap((type) =>
    player
      .ids({ type })
      .filter((id) => type !== TaskProgress.type || id >= MONTHLY_OFFSET)
      .map((id): PeriodSnapshot['cells'][0] => [type, id, player.get(cellAt(type, id))]),
  );

/** The latest day up to today on which a month was left. When others came after it, their clock was wrong. */
function lastValidIndex(days: readonly PeriodSnapshot[], today: number): number {
  const starts = days.map(({ start, bought }) => (bought && start <= today ? start : 0));
  return starts.lastIndexOf(Math.max(...starts));
}

/**
 * Whether the month of the last note is over, and its pass with it. Otherwise the clock was set back and is right again:
 * the pass of today's month had gone on there.
 */
function isMonthOver(days: readonly PeriodSnapshot[], today: number): boolean {
  const from = days.slice(0, -1).findLast(({ bought }) => bought);
  const comesBack = from?.goesOn && MONTH.startOf(from.start) === MONTH.startOf(today);
  return days.at(-1)!.start < today && !(comesBack && lastValidIndex(days, today) < days.length - 1);
}

/**
 * What the player has reached on his pass, and not taken, comes by letter when the month ends. Where nobody can pay, only
 * those who have done so before know of passes.
 */
function mailPassRewards(context: RequestContext, last: number): void {
  const { player, world } = context;
  const isKnown = takesPayments(world.settings) || unlockedTracks(player).length > 0;
  if (!isKnown || !isOpen(player, ModuleId.PhysicalPermits)) return;
  const reward = claimWholePass(player, PermitsGroup.Physical);
  mailUnclaimedReward(context, last, '通行证奖励', '通行证已经更新，这是你还没有领取的奖励。', reward);
}

/**
 * Notes how the player leaves a week or a month, when today belongs to another one. To be called before the new day
 * changes anything; the function that it gives comes after that, and brings back how the week and the month of today
 * were left, if he has been there before.
 */
export function snapshotPeriods(context: RequestContext, today: number): () => void {
  const { player, world } = context;
  const { day = today } = player.profile;
  const changed = PERIODS.filter(({ startOf }) => startOf(day) !== startOf(today));
  if (changed.length === 0) return () => {};
  const known = world.store.shared<PeriodSnapshot[]>(TOPIC, player.uid) ?? [];
  const leftOf = (time: number, { startOf, types }: (typeof PERIODS)[0]): PeriodSnapshot['cells'] =>
    known
      .filter(({ start }) => startOf(start) === startOf(time))
      .map(({ cells }) => cells.filter(([type]) => types.includes(type)))
      .findLast((cells) => cells.length > 0) ?? [];
  const stay: PeriodSnapshot = { start: day, cells: [] };
  const days = [...known, stay];
  const from = known.findLast(({ bought }) => bought);
  if (changed.includes(MONTH)) {
    stay.bought = unlockedTracks(player).filter((track) => !from?.brought?.includes(track));
    stay.goesOn = today < day && leftOf(today, MONTH).length === 0;
    if (isMonthOver(days, today)) mailPassRewards(context, day);
  }
  stay.cells = changed.flatMap((period) => cellsOf(player, period));
  if (stay.bought && from?.goesOn) {
    // When that month comes again, its pass is as it became here, and is left here no second time.
    const others = (cells: PeriodSnapshot['cells']): PeriodSnapshot['cells'] =>
      cells.filter(([type]) => !MONTH.types.includes(type));
    from.cells = [...others(from.cells), ...cellsOf(player, MONTH)];
    if (MONTH.startOf(from.start) === MONTH.startOf(today)) stay.cells = others(stay.cells);
  }
  return () => {
    for (const period of changed) {
      const cells = leftOf(today, period);
      if (cells.length === 0) continue;
      for (const [type, id] of cellsOf(player, period)) player.set(cellAt(type, id), null);
      for (const [type, id, value] of cells) player.set(cellAt(type, id), value);
    }
    if (stay.bought) {
      // What was bought under a wrong clock stays, also when there had been no pass, or no such month.
      for (const { bought = [] } of days.slice(lastValidIndex(days, today) + 1))
        for (const track of bought) if (!unlockedTracks(player).includes(track)) unlockTrack(player, track);
      stay.brought = unlockedTracks(player);
    }
    world.store.saveShared(TOPIC, player.uid, days.slice(-MAX_SNAPSHOTS));
  };
}
