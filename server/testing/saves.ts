// Save data of earlier versions of the game. Never regenerate them.

import fs from 'node:fs';
import path from 'node:path';
import { gunzipSync } from 'node:zlib';
import type { StoredValue } from '../../src/base/ids';
import { MIGRATIONS } from '../player/migrations';
import type { Player } from '../player/player';
import { Sqlite } from '../player/sqlite';
import { databasePathIn } from '../player/store';

/** Copies save data of the first version: the account "guest" on level 40 with friends. */
export function copyFirstSave(dataDir: string): void {
  const save = fs.readFileSync(path.join(import.meta.dirname, 'first.sqlite.gz'));
  fs.writeFileSync(path.join(dataDir, 'game.sqlite'), gunzipSync(save));
}

/** Creates save data of an earlier schema version. `fill` has to use the table and column names of that version. */
export function createOldSave(dataDir: string, version: number, fill: (db: Sqlite) => void): void {
  Sqlite.withFile(databasePathIn(dataDir), (db) => {
    db.exec([...MIGRATIONS.slice(0, version), `PRAGMA user_version = ${version}`].join(';'));
    fill(db);
  });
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
