// Weeks and months. Each is stored as the player left it, because the server's clock may be wrong for some days.
//
// | today is …                                | weekly target | monthly counters and pass                         |
// | ----------------------------------------- | ------------- | ------------------------------------------------- |
// | in a later week or month                  | restarts      | restart, and unclaimed rewards are mailed         |
// | in one that the player has left before    | is restored   | are restored, with all tracks bought since then   |
// | in an earlier one that the player missed  | restarts      | continue, because the clock is behind             |
//
// Tracks that are bought while the clock is behind are also open in the next month, so that nobody loses a purchase. The
// same happens after a clock that was ahead by a month is corrected, because the server can't tell both cases apart.

import { DateUtil } from '../../../src/base/dateUtil';
import type { StoredCell, StoredCellType } from '../../../src/base/ids';
import { Passes, type StoredPass, TaskProgress, WeeklyTarget } from '../../../src/data/cells';
import { MONTHLY_OFFSET } from '../../../src/data/taskTypes';
import type { RequestContext } from '../../net/requestContext';
import type { Player } from '../../player/player';
import { mailPassRewards } from './passes';
import { unlockedTracks, unlockTrack } from './purchases';

interface Snapshot {
  /** The player's last day before the week or month changed. */
  start: number;
  cells: [type: StoredCellType, id: number, value: unknown][];
  /** Pass tracks that were unlocked since the previous change. Only stored for months. */
  bought?: readonly number[];
}

/** Topic of the snapshots by player, in the order in which they were created. */
const TOPIC = 'days';
const MAX_SNAPSHOTS = 12;
const weekOf = DateUtil.getCurWeekZeroTime;
const monthOf = DateUtil.getCurMonthZeroTime;

const cellAt = (type: StoredCellType, id: number): StoredCell<unknown> => ({
  type,
  id,
  defaultValue: () => null,
});

/** Replaces the player's cells of these types by those of a snapshot. Returns the previous ones. */
function swapCells(player: Player, types: StoredCellType[], snapshot?: Snapshot): Snapshot['cells'] {
  const previousCells = types.flatMap((type) =>
    player
      .ids({ type })
      .filter((id) => type !== TaskProgress.type || id >= MONTHLY_OFFSET)
      .map((id): Snapshot['cells'][0] => [type, id, player.get(cellAt(type, id))]),
  );
  for (const [type, id] of previousCells) player.set(cellAt(type, id), null);
  for (const [type, id, value] of snapshot?.cells ?? [])
    if (types.includes(type)) player.set(cellAt(type, id), value);
  return previousCells;
}

/** Called before the daily reset. `passDay` is a day in the month of the current pass. */
export function changePeriods(context: RequestContext, today: number): void {
  const { player, world } = context;
  const { day = today, passDay = day } = player.profile;
  if (day === today) return;
  const snapshots = world.store.getShared<Snapshot[]>(TOPIC, player.uid) ?? [];
  const previousCount = snapshots.length;
  const findMonth = (time: number): Snapshot | undefined =>
    snapshots.findLast(({ start, bought }) => bought && monthOf(start) === monthOf(time));

  if (weekOf(day) !== weekOf(today)) {
    const earlierVisit = snapshots.findLast(
      ({ start, cells }) =>
        weekOf(start) === weekOf(today) && cells.some(([type]) => type === WeeklyTarget.type),
    );
    snapshots.push({ start: day, cells: swapCells(player, [WeeklyTarget.type], earlierVisit) });
  }

  const earlierVisit = findMonth(today);
  const isSameMonth = [day, passDay].some((time) => monthOf(time) === monthOf(today));
  const isMonthOver = !isSameMonth && (day < today || earlierVisit !== undefined);
  if (isMonthOver) {
    if (day < today) mailPassRewards(context, day);
    const earlierPass = findMonth(passDay)?.cells.find(([type]) => type === Passes.type)?.[2];
    const earlierTracks = (earlierPass as StoredPass | undefined)?.passportActiveList ?? [];
    const boughtTracks = unlockedTracks(player).filter((track) => !earlierTracks.includes(track));
    const previousCells = swapCells(player, [Passes.type, TaskProgress.type], earlierVisit);
    const laterSnapshots = earlierVisit ? snapshots.slice(snapshots.indexOf(earlierVisit) + 1) : [];
    if (earlierVisit || day < passDay)
      for (const track of [...laterSnapshots.flatMap((snapshot) => snapshot.bought ?? []), ...boughtTracks])
        if (!unlockedTracks(player).includes(track)) unlockTrack(player, track);
    snapshots.push({ start: passDay, cells: previousCells, bought: boughtTracks });
  }
  player.profile.passDay = isMonthOver || monthOf(passDay) === monthOf(today) ? undefined : passDay;
  if (snapshots.length > previousCount)
    world.store.saveShared(TOPIC, player.uid, snapshots.slice(-MAX_SNAPSHOTS));
}
