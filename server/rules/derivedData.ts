// Recomputes stored values that depend on the rules: the power of players, and the floor that the tower
// shows.

import { createHash } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { logError } from '../log';
import { Player } from '../player/player';
import { sqliteErrorName } from '../player/sqlite';
import type { Store } from '../player/store';
import { updateShownFloor } from './battle/tower';
import { updateScores } from './common/strength';

/** Returns a hash of the server's own rules, which the version of the page doesn't include. */
function serverRulesVersion(): string {
  const files = fs.readdirSync(import.meta.dirname, { recursive: true }) as string[];
  const hash = createHash('sha1');
  for (const file of files.filter((name) => name.endsWith('.ts')).sort())
    hash.update(fs.readFileSync(path.join(import.meta.dirname, file)));
  return hash.digest('hex').slice(0, 8);
}

/** Runs once after each update, for all players, because rankings also include inactive ones. */
export function recomputeDerivedData(
  store: Store,
  clientVersion: string | undefined,
  serverVersion = serverRulesVersion(),
): void {
  const version = clientVersion && `${clientVersion} ${serverVersion}`;
  if (version && store.getSharedValueIfValid('rules', 'version') === version) return;
  store.transactions.savepoint(() => {
    for (const { uid } of store.db.all<{ uid: number }>('SELECT uid FROM players'))
      try {
        const player = new Player(store.findByUid(uid)!, store);
        updateScores(player);
        updateShownFloor(player);
        player.save(store);
      } catch (error) {
        if (sqliteErrorName(error)) throw error;
        // Players with corrupt data keep their old values.
        logError('recomputing derived data', error, `player ${uid}`);
      }
    store.saveSharedValue('rules', 'version', version ?? null);
  });
}
