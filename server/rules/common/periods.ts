// Weeks and months. Each is stored as the player left it, because the server's clock may be wrong for some days.
//
// | today is …                              | weekly target | monthly counters and pass                        |
// | --------------------------------------- | ------------- | ------------------------------------------------ |
// | in a later week or month                | restarts      | restart, and unclaimed rewards are mailed        |
// | in one that the player has left before  | is restored   | are restored, with all tracks bought since then  |
// | in an earlier one that he doesn't know  | restarts      | go on, because the clock is behind               |

import { DateUtil } from '../../../src/base/dateUtil';
import type { Cell, CellType } from '../../../src/base/ids';
import { type PassCell, Passes, TaskProgress, Weekly } from '../../../src/data/cells';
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

interface Snapshot {
  /** The player's last day before the week or month changed. */
  start: number;
  cells: [type: CellType, id: number, value: unknown][];
  /** Pass tracks that were unlocked since the previous change. Only stored for months. */
  bought?: readonly number[];
}

/** Topic of the snapshots by player, in the order in which they were created. */
const TOPIC = 'days';
const MAX_SNAPSHOTS = 12;
const weekOf = DateUtil.getCurWeekZeroTime;
const monthOf = DateUtil.getCurMonthZeroTime;

const cellAt = (type: CellType, id: number): Cell<unknown> => ({ type, id, defaultValue: () => null });

/** Replaces the player's cells of these types by those of a snapshot. Returns the previous ones. */
function swapCells(player: Player, types: CellType[], snapshot?: Snapshot): Snapshot['cells'] {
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

/**
 * Mails the unclaimed rewards of an expiring pass. Without payments, only players with a purchased track get
 * them.
 */
function mailPassRewards(context: RequestContext, lastDay: number): void {
  const { player, world } = context;
  const isKnown = takesPayments(world.settings) || unlockedTracks(player).length > 0;
  if (!isKnown || !isOpen(player, ModuleId.PhysicalPermits)) return;
  const reward = claimWholePass(player, PermitsGroup.Physical);
  mailUnclaimedReward(context, lastDay, '通行证奖励', '通行证已经更新，这是你还没有领取的奖励。', reward);
}

/** Called before the daily reset. */
export function changePeriods(context: RequestContext, today: number): void {
  const { player, world } = context;
  const { day = today, passDay = day } = player.profile;
  if (day === today) return;
  const snapshots = world.store.getShared<Snapshot[]>(TOPIC, player.uid) ?? [];
  const count = snapshots.length;
  const findMonth = (time: number): Snapshot | undefined =>
    snapshots.findLast(({ start, bought }) => bought && monthOf(start) === monthOf(time));

  if (weekOf(day) !== weekOf(today)) {
    const earlierVisit = snapshots.findLast(
      ({ start, cells }) => weekOf(start) === weekOf(today) && cells.some(([type]) => type === Weekly.type),
    );
    snapshots.push({ start: day, cells: swapCells(player, [Weekly.type], earlierVisit) });
  }

  const earlierVisit = findMonth(today);
  const isSameMonth = [day, passDay].some((time) => monthOf(time) === monthOf(today));
  const isOver = !isSameMonth && (day < today || earlierVisit !== undefined);
  if (isOver) {
    if (day < today) mailPassRewards(context, day);
    const passAtStart = findMonth(passDay)?.cells.find(([type]) => type === Passes.type)?.[2] as
      | PassCell
      | undefined;
    const bought = unlockedTracks(player).filter(
      (track) => !passAtStart?.passportActiveList?.includes(track),
    );
    const cells = swapCells(player, [Passes.type, TaskProgress.type], earlierVisit);
    // The date was wrong since the player left this month. Tracks that were purchased since then stay.
    const later = earlierVisit ? snapshots.slice(snapshots.indexOf(earlierVisit) + 1) : [];
    if (earlierVisit || day < passDay)
      for (const track of [...later.flatMap((each) => each.bought ?? []), ...bought])
        if (!unlockedTracks(player).includes(track)) unlockTrack(player, track);
    snapshots.push({ start: passDay, cells, bought });
  }
  player.profile.passDay = isOver || monthOf(passDay) === monthOf(today) ? undefined : passDay;
  if (snapshots.length > count) world.store.saveShared(TOPIC, player.uid, snapshots.slice(-MAX_SNAPSHOTS));
}
