// What stored numbers come from may change with an update: power, and the floor that the tower shows.

import { logError } from '../log';
import { Player } from '../player/player';
import { passes } from '../player/sqlite';
import type { Store } from '../player/store';
import { updateChapter } from './battle/tower';
import { updatePower } from './ground/strength';

/** Once for each version of the rules, for everybody: lists compare also those who haven't come by since. */
export function renewNumbers(store: Store, version: string | undefined): void {
  // A damaged one is another one.
  const known = "SELECT 1 FROM shared WHERE topic = 'rules' AND id = 'version' AND value = ?";
  if (version && store.db.get(known, JSON.stringify(version))) return;
  store.commits.turn(() => {
    for (const { uid } of store.db.all<{ uid: number }>('SELECT uid FROM players'))
      try {
        const player = new Player(store.findByUid(uid)!, store);
        updatePower(player);
        updateChapter(player);
        player.save(store);
      } catch (error) {
        if (passes(error)) throw error;
        // Whose data are damaged stays as he is.
        logError('renewal', error, `player ${uid}`);
      }
    store.saveShared('rules', 'version', version ?? null);
  });
}
