// Each player's power and the floor that the tower shows are stored. An update may change what they come from: then
// they are worked out anew.

import { createHash } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { logError } from '../log';
import { Player } from '../player/player';
import { isTransient } from '../player/sqlite';
import type { Store } from '../player/store';
import { updateChapter } from './battle/tower';
import { updatePower } from './common/strength';

/** Version of the server's own rules, which the version of the page doesn't cover. */
function serverRulesVersion(): string {
  const files = fs.readdirSync(import.meta.dirname, { recursive: true }) as string[];
  const hash = createHash('sha1');
  for (const file of files.filter((name) => name.endsWith('.ts')).sort())
    hash.update(fs.readFileSync(path.join(import.meta.dirname, file)));
  return hash.digest('hex').slice(0, 8);
}

/** Done once after each update of the rules, for all players: lists also compare those who haven't played since. */
export function recomputeDerivedData(
  store: Store,
  page: string | undefined,
  own = serverRulesVersion(),
): void {
  const version = page && `${page} ${own}`;
  // Compared as it is stored, without reading it: a damaged version only counts as another one.
  const known = "SELECT 1 FROM shared WHERE topic = 'rules' AND id = 'version' AND value = ?";
  if (version && store.db.get(known, JSON.stringify(version))) return;
  store.commits.savepoint(() => {
    for (const { uid } of store.db.all<{ uid: number }>('SELECT uid FROM players'))
      try {
        const player = new Player(store.findByUid(uid)!, store);
        updatePower(player);
        updateChapter(player);
        player.save(store);
      } catch (error) {
        if (isTransient(error)) throw error;
        // Players whose data are damaged keep their old numbers.
        logError('renewal', error, `player ${uid}`);
      }
    store.saveShared('rules', 'version', version ?? null);
  });
}
