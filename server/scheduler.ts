// Regular tasks: starts the new day for all online players at midnight, backs up the save data, and stops the server if
// they are damaged.

import { DateUtil, HOUR_MS } from '../src/base/dateUtil';
import { Clock } from './clock';
import type { GameServer } from './game';
import { logLine } from './log';

const CHECK_MS = 500;
const BACKUP_INTERVAL_MS = HOUR_MS;
/** The server only stops when deleted data are saved. Each attempt can block it for a second. */
const STOP_RETRY_MS = 10_000;

export function startScheduler(game: GameServer): NodeJS.Timeout {
  const { store } = game;

  let lastBackupAt = performance.now();
  /** Also runs while nobody is online, because nobody can log in if the database is corrupt. */
  const backUpHourly = (): void => {
    if (performance.now() - lastBackupAt <= BACKUP_INTERVAL_MS) return;
    store.backUpInThread();
    lastBackupAt = performance.now();
  };

  /** Time of the next attempt to stop the server, or 0 before the first one. */
  let nextStopAt = 0;
  const stopIfDamaged = (): void => {
    if (performance.now() < nextStopAt) return;
    // Continue to stop even if the files are back by now, because the log has announced it.
    const isStopping = nextStopAt > 0;
    if (!isStopping && !store.findDamage()) return;
    nextStopAt = performance.now() + STOP_RETRY_MS;
    const problem = `${store.db.file} is corrupt, or was deleted or replaced`;
    logLine('server stops', `${problem}. Start the server again after it has stopped`);
    process.exitCode = 1;
    process.kill(process.pid, 'SIGTERM');
  };

  let currentDay = DateUtil.getLocalDayStartTime(Clock.now());
  const startNewDay = (): void => {
    const today = DateUtil.getLocalDayStartTime(Clock.now());
    if (today === currentDay) return;
    currentDay = today;
    // The callback is empty, because daily resets run before every request.
    for (const uid of game.onlineUids) game.runForPlayer(uid, 'new day', () => {});
  };

  const runDueTasks = (): void => {
    // The system clock may have been corrected.
    Clock.sync();
    backUpHourly();
    stopIfDamaged();
    startNewDay();
  };
  runDueTasks();
  return setInterval(runDueTasks, CHECK_MS);
}
