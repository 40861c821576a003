// At midnight the new day begins for everybody who is playing, also for who asks nothing. Once a day the save data are
// copied.

import { DAY_MS, DateUtil } from '../src/base/dateUtil';
import { Clock } from './clock';
import type { Game } from './game';

const CHECK_MS = 500;
const SYNC_MS = 60_000;

export function startScheduler(game: Game): NodeJS.Timeout {
  let day = DateUtil.getLocalDayStartTime(Clock.now());
  let checked = 0;
  let synced = 0;
  const look = (): void => {
    const now = Clock.now();
    const today = DateUtil.getLocalDayStartTime(now);
    // While people play the copy may wait, but no longer than a week.
    const mayWait = game.onlineUids.length > 0 && now - game.store.db.lastBackupAt < 7 * DAY_MS;
    if (checked !== today && !mayWait && game.store.hasPlayers) {
      game.store.backUp(today);
      checked = today;
    }
    if (Math.abs(now - synced) > SYNC_MS) {
      Clock.sync();
      synced = now;
    }
    if (today === day) return;
    day = today;
    // No work is needed: before any, a player gets what the new day brings.
    for (const uid of game.onlineUids) game.runForPlayer(uid, 'new day', () => {});
  };
  look();
  return setInterval(look, CHECK_MS);
}
