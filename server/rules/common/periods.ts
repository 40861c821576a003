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
  /** The last day before the player left a week or a month. */
  start: number;
  cells: [type: CellType, id: number, value: unknown][];
  /** Only for months: tracks of the pass that he unlocked during this stay. */
  bought?: readonly number[];
}

/** Snapshots by player, in the order in which they were made. */
const TOPIC = 'days';
const MAX_SNAPSHOTS = 12;
const weekOf = DateUtil.getCurWeekZeroTime;
const monthOf = DateUtil.getCurMonthZeroTime;

const cellAt = (type: CellType, id: number): Cell<unknown> => ({ type, id, defaultValue: () => null });

/** Replaces the player's cells of these types by those of a snapshot. Returns the ones from before. */
function swapCells(player: Player, types: CellType[], snapshot?: Snapshot): Snapshot['cells'] {
  const before = types.flatMap((type) =>
    player
      .ids({ type })
      .filter((id) => type !== TaskProgress.type || id >= MONTHLY_OFFSET)
      .map((id): Snapshot['cells'][0] => [type, id, player.get(cellAt(type, id))]),
  );
  for (const [type, id] of before) player.set(cellAt(type, id), null);
  for (const [type, id, value] of snapshot?.cells ?? [])
    if (types.includes(type)) player.set(cellAt(type, id), value);
  return before;
}

/** Mails the unclaimed rewards of a pass that ends. Without payments, only players who have paid before know passes. */
function mailPassRewards(context: RequestContext, last: number): void {
  const { player, world } = context;
  const isKnown = takesPayments(world.settings) || unlockedTracks(player).length > 0;
  if (!isKnown || !isOpen(player, ModuleId.PhysicalPermits)) return;
  const reward = claimWholePass(player, PermitsGroup.Physical);
  mailUnclaimedReward(context, last, '通行证奖励', '通行证已经更新，这是你还没有领取的奖励。', reward);
}

/** Called before a new day begins. */
export function changePeriods(context: RequestContext, today: number): void {
  const { player, world } = context;
  const { day = today, passDay = day } = player.profile;
  if (day === today) return;
  const snapshots = world.store.shared<Snapshot[]>(TOPIC, player.uid) ?? [];
  const count = snapshots.length;
  const findMonth = (time: number): Snapshot | undefined =>
    snapshots.findLast(({ start, bought }) => bought && monthOf(start) === monthOf(time));

  if (weekOf(day) !== weekOf(today)) {
    const known = snapshots.findLast(
      ({ start, cells }) => weekOf(start) === weekOf(today) && cells.some(([type]) => type === Weekly.type),
    );
    snapshots.push({ start: day, cells: swapCells(player, [Weekly.type], known) });
  }

  const known = findMonth(today);
  const isSameMonth = [day, passDay].some((time) => monthOf(time) === monthOf(today));
  const isOver = !isSameMonth && (day < today || known !== undefined);
  if (isOver) {
    if (day < today) mailPassRewards(context, day);
    const earlier = findMonth(passDay)?.cells.find(([type]) => type === Passes.type)?.[2] as
      | PassCell
      | undefined;
    const bought = unlockedTracks(player).filter((track) => !earlier?.passportActiveList?.includes(track));
    const cells = swapCells(player, [Passes.type, TaskProgress.type], known);
    // The date was wrong since the player left this month. Tracks that he has paid for since then stay.
    const later = known ? snapshots.slice(snapshots.indexOf(known) + 1) : [];
    if (known || day < passDay)
      for (const track of [...later.flatMap((each) => each.bought ?? []), ...bought])
        if (!unlockedTracks(player).includes(track)) unlockTrack(player, track);
    snapshots.push({ start: passDay, cells, bought });
  }
  player.profile.passDay = isOver || monthOf(passDay) === monthOf(today) ? undefined : passDay;
  if (snapshots.length > count) world.store.saveShared(TOPIC, player.uid, snapshots.slice(-MAX_SNAPSHOTS));
}
