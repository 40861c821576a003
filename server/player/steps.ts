// How the save data came to its present form: every version of the game opens what earlier ones have written.

import type { Sqlite } from './sqlite';

/**
 * A file's `user_version` tells how many steps it has behind it, and `application_id` says it again: a damaged byte is no
 * newer version, and has no step taken twice. What has been released stays as it is: a change is a new step, for stored
 * records too: "UPDATE cells SET value = json_set(value, '$.force', 0) WHERE type = 5".
 */
export const STEPS = [
  // Files from before the steps have these tables already.
  `
  CREATE TABLE IF NOT EXISTS players (
    uid INTEGER PRIMARY KEY AUTOINCREMENT,
    account TEXT NOT NULL,
    zone INTEGER NOT NULL,
    nickname TEXT NOT NULL COLLATE NOCASE UNIQUE,
    created REAL NOT NULL,
    seen REAL NOT NULL DEFAULT 0,
    profile TEXT NOT NULL DEFAULT '{}',
    UNIQUE (account, zone)
  );
  CREATE TABLE IF NOT EXISTS cells (
    uid INTEGER NOT NULL,
    type INTEGER NOT NULL,
    id INTEGER NOT NULL,
    value TEXT NOT NULL,
    PRIMARY KEY (uid, type, id)
  ) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS answers (
    uid INTEGER NOT NULL,
    key REAL NOT NULL,
    reply BLOB NOT NULL,
    number INTEGER PRIMARY KEY AUTOINCREMENT
  );
  CREATE UNIQUE INDEX IF NOT EXISTS answers_by_key ON answers (uid, key);
  CREATE TABLE IF NOT EXISTS shared (
    topic TEXT NOT NULL,
    id TEXT NOT NULL,
    value TEXT NOT NULL,
    PRIMARY KEY (topic, id)
  ) WITHOUT ROWID;
  `,
  // Camps are cheaper since, and levels ask for more of them: everybody has those that he has paid for.
  `
  UPDATE cells SET value = json_set(value, '$.campLevel', (
    SELECT MIN(level + (level - 30) * (level - 30) / 40, level + 80) FROM (SELECT value ->> '$.campLevel' AS level)
  )) WHERE type = 29 AND value ->> '$.campLevel' > 30;
  -- Floors above the last one are stronger, too: nobody begins, or goes on, where nobody can win.
  UPDATE cells SET value = '60' WHERE type = 38 AND id = 2 AND value + 0 > 60;
  UPDATE cells SET value = 61 - top FROM (SELECT uid AS climber, value AS top FROM cells WHERE type = 38 AND id = 2)
  WHERE uid = climber AND type = 38 AND id = 3 AND value + top > 61
  `,
];

export function takeSteps(db: Sqlite): void {
  const { taken } = db.get<{ taken: number | null }>(
    `SELECT MAX(mark) AS taken FROM (
       SELECT user_version AS mark FROM pragma_user_version UNION SELECT * FROM pragma_application_id
     ) WHERE mark <= ?`,
    STEPS.length,
  )!;
  if (taken === null) {
    db.close();
    throw new Error(`${db.file} comes from a newer version of the game; update this one`);
  }
  if (taken === STEPS.length) return;
  // For the rest of the day there is a way back. A copy of the first version's file would lack the key of the accounts.
  if (taken > 0) db.copy();
  const marks = ['user_version', 'application_id'].map((mark) => `PRAGMA ${mark} = ${STEPS.length}`);
  db.exec(['BEGIN', ...STEPS.slice(taken), ...marks, 'COMMIT'].join(';'));
}
