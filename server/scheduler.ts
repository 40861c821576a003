// Starts the new day for all online players at midnight, and backs up the save data.

import { DateUtil, HOUR_MS } from '../src/base/dateUtil';
import { Clock } from './clock';
import type { GameServer } from './game';

const CHECK_MS = 500;
const BACKUP_INTERVAL_MS = HOUR_MS;

export function startScheduler(game: GameServer): NodeJS.Timeout {
  let currentDay = DateUtil.getLocalDayStartTime(Clock.now());
  let lastBackupAt = performance.now();
  const runDueTasks = (): void => {
    // The system clock may have been corrected.
    Clock.sync();
    // Also while nobody is online, because nobody can log in if the database is corrupt.
    if (performance.now() - lastBackupAt > BACKUP_INTERVAL_MS) {
      game.store.backUpInThread();
      lastBackupAt = performance.now();
    }
    game.store.stopServerIfDamaged();
    const today = DateUtil.getLocalDayStartTime(Clock.now());
    if (today === currentDay) return;
    currentDay = today;
    // The callback is empty, because daily resets run before every request.
    for (const uid of game.onlineUids) game.runForPlayer(uid, 'new day', () => {});
  };
  runDueTasks();
  return setInterval(runDueTasks, CHECK_MS);
}
