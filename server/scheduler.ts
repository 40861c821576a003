// Starts the new day for all online players at midnight, and backs up the save data once a day.

import { DAY_MS, DateUtil } from '../src/base/dateUtil';
import { Clock } from './clock';
import type { GameServer } from './game';

const CHECK_MS = 500;
const SYNC_INTERVAL_MS = 60_000;

export function startScheduler(game: GameServer): NodeJS.Timeout {
  let currentDay = DateUtil.getLocalDayStartTime(Clock.now());
  let lastBackupDay = 0;
  let lastSyncAt = 0;
  const runDueTasks = (): void => {
    const now = Clock.now();
    const today = DateUtil.getLocalDayStartTime(now);
    // While players are online, a backup may wait for up to a week.
    const canPostponeBackup = game.onlineUids.length > 0 && now - game.store.db.lastBackupAt < 7 * DAY_MS;
    if (lastBackupDay !== today && !canPostponeBackup && game.store.hasPlayers) {
      game.store.backUp(today);
      lastBackupDay = today;
    }
    if (Math.abs(now - lastSyncAt) > SYNC_INTERVAL_MS) {
      Clock.sync();
      lastSyncAt = now;
    }
    if (today === currentDay) return;
    currentDay = today;
    // The callback is empty, because daily resets run before every request.
    for (const uid of game.onlineUids) game.runForPlayer(uid, 'new day', () => {});
  };
  runDueTasks();
  return setInterval(runDueTasks, CHECK_MS);
}
