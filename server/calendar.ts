// Midnight comes for everybody who is playing, asked or not.

import { DateUtil } from '../src/base/dateUtil';
import { Clock } from './clock';
import type { Game } from './game';

const CHECK_MS = 500;
const SYNC_MS = 60_000;

export function startCalendar(game: Game): NodeJS.Timeout {
  let day = DateUtil.getLocalDayStartTime(Clock.now());
  let synced = 0;
  return setInterval(() => {
    const now = Clock.now();
    if (Math.abs(now - synced) > SYNC_MS) {
      Clock.sync();
      synced = now;
    }
    const today = DateUtil.getLocalDayStartTime(now);
    if (today === day) return;
    day = today;
    // What a new day brings is done before any work for a player.
    for (const uid of game.onlineUids) game.act(uid, 'new day', () => {});
  }, CHECK_MS);
}
