// What stored numbers come from may change with an update: power, and the floor that the tower shows.

import { createHash } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { logError } from '../log';
import { Player } from '../player/player';
import { passes } from '../player/sqlite';
import type { Store } from '../player/store';
import { updateChapter } from './battle/tower';
import { updatePower } from './common/strength';

/** Of the rules that stand here: pages, whose version the server goes by, hold nothing of them. */
function ownVersion(): string {
  const files = fs.readdirSync(import.meta.dirname, { recursive: true }) as string[];
  const hash = createHash('sha1');
  for (const file of files.filter((name) => name.endsWith('.ts')).sort())
    hash.update(fs.readFileSync(path.join(import.meta.dirname, file)));
  return hash.digest('hex').slice(0, 8);
}

/**
 * Once for each version of the rules, the page's and the server's own, for everybody: lists compare also those who haven't
 * come by since.
 */
export function renewNumbers(store: Store, page: string | undefined, own = ownVersion()): void {
  const version = page && `${page} ${own}`;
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
