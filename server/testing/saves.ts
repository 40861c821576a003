// Save data of earlier versions of the game. Never regenerate them.

import fs from 'node:fs';
import path from 'node:path';
import { gunzipSync } from 'node:zlib';
import type { StoredValue } from '../../src/base/ids';
import type { Player } from '../player/player';
import type { Sqlite } from '../player/sqlite';

/** Copies save data of the first version: the account "guest" on level 40 with friends. */
export function copyFirstSave(dataDir: string): void {
  const save = fs.readFileSync(path.join(import.meta.dirname, 'first.sqlite.gz'));
  fs.writeFileSync(path.join(dataDir, 'game.sqlite'), gunzipSync(save));
}

/** Reverts the names of tables and columns to a schema version before 6, so that the next start migrates the file. */
export function revertSchema(db: Sqlite, version: number): void {
  db.exec(`
    ALTER TABLE playerValues RENAME TO cells;
    ALTER TABLE cachedReplies RENAME TO answers;
    DROP INDEX cachedRepliesByKey;
    CREATE UNIQUE INDEX answers_by_key ON answers (uid, key);
    ALTER TABLE players RENAME COLUMN createdAt TO created;
    ALTER TABLE players RENAME COLUMN lastSeenAt TO seen;
    ALTER TABLE players RENAME COLUMN state TO profile;
    ALTER TABLE shared RENAME COLUMN collection TO topic;
    PRAGMA user_version = ${version}`);
}

type SerializedValues = ReturnType<Player['serializeValues']>;
/** Restores the player's values to an earlier state. */
export function restoreValues(player: Player, savedValues: SerializedValues): void {
  const currentValues = player.serializeValues();
  for (const type of Object.keys({ ...currentValues, ...savedValues }))
    for (const id of Object.keys({ ...currentValues[type], ...savedValues[type] })) {
      const savedText = savedValues[type]?.[id];
      const storedValue = { type: Number(type), id: Number(id) } as StoredValue<unknown>;
      if (savedText !== currentValues[type]?.[id])
        player.set(storedValue, savedText === undefined ? null : JSON.parse(savedText));
    }
}
