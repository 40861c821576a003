// Starts new weeks and months. Stores a snapshot of the finished one, which is restored if the server's clock was wrong.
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
import type { StoredValue, StoredValueType } from '../../../src/base/ids';
import { Passes, type StoredPass, TaskProgress, WeeklyTarget } from '../../../src/data/storedValues';
import { MONTHLY_COUNTER_OFFSET } from '../../../src/data/taskTypes';
import type { RequestContext } from '../../net/requestContext';
import type { Player } from '../../player/player';
import { mailPassRewards } from './passes';
import { unlockedTracks, unlockTrack } from './purchases';

interface Snapshot {
  /** The player's last day before the week or month changed. */
  lastDay: number;
  /** Stored values before the change. */
  values: [type: StoredValueType, id: number, value: unknown][];
  /** Pass tracks that were unlocked since the previous change. Only stored for months. */
  boughtTracks?: readonly number[];
}

/** Collection of the snapshots by player, in the order in which they were created. */
const SNAPSHOT_COLLECTION = 'periodSnapshots';
const MAX_SNAPSHOTS = 12;
const weekOf = DateUtil.getCurWeekZeroTime;
const monthOf = DateUtil.getCurMonthZeroTime;

const storedValueOf = (type: StoredValueType, id: number): StoredValue<unknown> => ({
  type,
  id,
  defaultValue: () => null,
});

/** Replaces the player's values of these types by those of a snapshot. Returns the previous ones. */
function swapValues(player: Player, types: StoredValueType[], snapshot?: Snapshot): Snapshot['values'] {
  // Task counters with lower IDs aren't monthly.
  const previousValues = types.flatMap((type) =>
    player
      .ids({ type })
      .filter((id) => type !== TaskProgress.type || id >= MONTHLY_COUNTER_OFFSET)
      .map((id): Snapshot['values'][0] => [type, id, player.get(storedValueOf(type, id))]),
  );
  for (const [type, id] of previousValues) player.set(storedValueOf(type, id), null);
  for (const [type, id, value] of snapshot?.values ?? [])
    if (types.includes(type)) player.set(storedValueOf(type, id), value);
  return previousValues;
}

/** Starts a new week or month if `today` is in another one than the player's last day. Called before the daily reset. */
export function startNewPeriods(context: RequestContext, today: number): void {
  const { player, server } = context;
  // `passDay` is in the month of the current pass, which is a later month than `previousDay` if the clock was set back.
  const { day: previousDay = today, passDay = previousDay } = player.state;
  if (previousDay === today) return;
  const snapshots = server.store.getGlobalValue<Snapshot[]>(SNAPSHOT_COLLECTION, player.uid) ?? [];
  const previousCount = snapshots.length;
  const findPassSnapshot = (time: number): Snapshot | undefined =>
    snapshots.findLast(({ lastDay, boughtTracks }) => boughtTracks && monthOf(lastDay) === monthOf(time));

  if (weekOf(previousDay) !== weekOf(today)) {
    const sameWeekSnapshot = snapshots.findLast(
      ({ lastDay, values }) =>
        weekOf(lastDay) === weekOf(today) && values.some(([type]) => type === WeeklyTarget.type),
    );
    snapshots.push({
      lastDay: previousDay,
      values: swapValues(player, [WeeklyTarget.type], sameWeekSnapshot),
    });
  }

  // The player only returns to a month after a wrong clock.
  const sameMonthSnapshot = findPassSnapshot(today);
  const isSameMonth = [previousDay, passDay].some((time) => monthOf(time) === monthOf(today));
  const isMonthOver = !isSameMonth && (previousDay < today || sameMonthSnapshot !== undefined);
  if (isMonthOver) {
    if (previousDay < today) mailPassRewards(context, previousDay);
    const earlierPass = findPassSnapshot(passDay)?.values.find(([type]) => type === Passes.type)?.[2];
    const earlierTracks = (earlierPass as StoredPass | undefined)?.passportActiveList ?? [];
    const boughtTracks = unlockedTracks(player).filter((track) => !earlierTracks.includes(track));
    const previousValues = swapValues(player, [Passes.type, TaskProgress.type], sameMonthSnapshot);
    const laterSnapshots = sameMonthSnapshot ? snapshots.slice(snapshots.indexOf(sameMonthSnapshot) + 1) : [];
    // After a wrong clock, tracks bought in the meantime stay unlocked, so that no purchase is lost.
    if (sameMonthSnapshot || previousDay < passDay)
      for (const track of [
        ...laterSnapshots.flatMap((snapshot) => snapshot.boughtTracks ?? []),
        ...boughtTracks,
      ])
        if (!unlockedTracks(player).includes(track)) unlockTrack(player, track);
    snapshots.push({ lastDay: passDay, values: previousValues, boughtTracks });
  }
  player.state.passDay = isMonthOver || monthOf(passDay) === monthOf(today) ? undefined : passDay;
  if (snapshots.length > previousCount)
    server.store.saveGlobalValue(SNAPSHOT_COLLECTION, player.uid, snapshots.slice(-MAX_SNAPSHOTS));
}
