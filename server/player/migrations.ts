// Database migrations. Every release can open the save data of all earlier ones.

import { saveCopy } from './backup';
import type { Sqlite } from './sqlite';

/** Returns an SQL expression that renames fields in a column with JSON, at any depth. */
const renameFields = (column: string, newNames: Record<string, string>): string =>
  Object.entries(newNames).reduce(
    (sql, [oldName, newName]) => `REPLACE(${sql}, '"${oldName}":', '"${newName}":')`,
    column,
  );

/** Returns SQL that adds a column for a field of the player's state, and indexes for the rankings by this field. */
const addScoreColumn = (field: string): string => `
  ALTER TABLE players ADD COLUMN ${field} AS (CASE WHEN json_valid(state) THEN json_extract(state, '$.${field}') END);
  CREATE INDEX ${field}InZone ON players (zone, ${field} DESC);
  CREATE INDEX ${field}InAllZones ON players (${field} DESC)`;

// Conditions for values of players, whose types and IDs `src/data/storedValues.ts` defines. Never change them, like the
// migrations.
const IS_CAMP = 'type = 29';
const IS_LAST_WON_LEVEL = 'type = 30 AND id = 1';
const MAIL_TYPE = 16;
/** Progress of the task to reach a level. */
const REACH_LEVEL_TASK = { type: 14, id: 14 };
/** Highest floor of the tower before the current run. */
const IS_TOWER_RECORD = 'type = 38 AND id = 2';
/** Number of floors that the player has won in the current run. */
const IS_TOWER_WINS = 'type = 38 AND id = 3';

/**
 * SQL by schema version. Never change a released migration: add a new one, also for changes inside of stored JSON, like
 * "UPDATE playerValues SET value = json_set(value, '$.force', 0) WHERE type = 5 AND json_valid(value)".
 *
 * Check for each migration:
 * - Which other values use the scale that it changes? For example records, rankings, power, prices, a running battle or
 *   tower run, bots, the tutorial, badges and backups.
 * - Does it skip invalid JSON? Otherwise a single corrupt value stops the server from starting.
 * - What happens to progress that players have already made by the new rules?
 * - Do power, won levels or tower records get another scale? The rankings use copies in the players' states, which are only
 *   updated when a player is loaded. Change `lastWonLevel` and `highestFloor` there, too, and delete `power`. Otherwise
 *   inactive players are ranked by the old scale.
 */
export const MIGRATIONS = [
  // Version 1
  // `store.ts` explains the tables, which had other names before version 6. IF NOT EXISTS, because files from before the
  // first migration already have them.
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
  // Version 2
  // Camps became cheaper, and the campaign requires higher ones. Camps above level 30 rise to about the level that their price
  // now buys, for example from 70 to 110. They rise by up to 80 levels, because the highest level rose from 120 to 200.
  `
  UPDATE cells SET value = json_set(value, '$.campLevel', (
    -- The inner SELECT only gives the value a name.
    SELECT MIN(level + (level - 30) * (level - 30) / 40, level + 80) FROM (SELECT value ->> '$.campLevel' AS level)
  )) WHERE ${IS_CAMP} AND IIF(json_valid(value), value ->> '$.campLevel', 0) BETWEEN 31 AND 120;
  -- The floors above 60 became too strong to win, so records and current runs are limited to floor 60. A run is on floor
  -- record + wins - 1. With the record 58, it may have 3 wins, because 58 + 3 - 1 = 60.
  UPDATE cells SET value = '60' WHERE ${IS_TOWER_RECORD} AND value + 0 > 60;
  UPDATE cells SET value = 61 - top FROM (SELECT uid AS owner, value AS top FROM cells WHERE ${IS_TOWER_RECORD})
  WHERE uid = owner AND ${IS_TOWER_WINS} AND value + top > 61
  `,
  // Version 3
  // The tower was rebalanced. Records and current runs are limited to the highest floor that the player's camps can win now.
  // Their average level must be about 16 + 2.5 * floor, and at least 3 * floor + 3. The house (ID 6) counts as two camps,
  // because it has to survive.
  `
  CREATE TEMP TABLE towerRecords AS
  SELECT uid AS owner, maxFloor, MIN(record, maxFloor) AS top FROM (
    SELECT uid, record, MAX(1, CAST(MIN((camps - 16) * 2 / 5, camps / 3 - 1) AS INTEGER)) AS maxFloor FROM (
      SELECT uid, value + 0 AS record, (
        SELECT 1 + IFNULL(SUM(IIF(json_valid(value), value ->> '$.campLevel' - 1, 0) * IIF(id = 6, 2, 1)), 0) / 7.0
        FROM cells AS camps WHERE camps.uid = tower.uid AND ${IS_CAMP}
      ) AS camps FROM cells AS tower WHERE ${IS_TOWER_RECORD} AND json_valid(value)
    )
  );
  UPDATE cells SET value = top FROM towerRecords WHERE uid = owner AND ${IS_TOWER_RECORD};
  -- Runs start one floor below the record, but not below floor 1. From there, each win leads one floor up.
  UPDATE cells SET value = MIN(value + 0, MAX(1, maxFloor - top + (top > 1))) FROM towerRecords
  WHERE uid = owner AND ${IS_TOWER_WINS} AND json_valid(value);
  DROP TABLE towerRecords;
  -- Power has grown with the camps, so the old records for the least power can't be beaten any more.
  UPDATE shared SET value = json_set(value, '$.minForcePassInfo', json('[]'))
  WHERE topic = 'passes' AND id + 0 > 15 AND json_valid(value);
  -- Earlier versions didn't store the stamina cost of a battle, which is refunded if an update cancels the battle.
  UPDATE players SET profile = json_set(profile, '$.battle.stamina', 5) WHERE IIF(json_valid(profile),
    profile ->> '$.battle.mode' = 1 AND profile ->> '$.battle.stamina' IS NULL AND profile ->> '$.battle.verdict' IS NULL,
  0)
  `,
  // Version 4
  // Levels 10 to 15 became harder, so their records for the least power are out of reach.
  `
  UPDATE shared SET value = json_set(value, '$.minForcePassInfo', json('[]'))
  WHERE topic = 'passes' AND id + 0 BETWEEN 10 AND 15 AND json_valid(value)
  `,
  // Version 5
  // While the clock is behind, the month of the current pass is now stored with the player, not with the last month. There,
  // `goesOn` meant that the pass continued.
  `
  UPDATE players SET profile = json_set(profile, '$.passDay', start) FROM (
    SELECT shared.id AS owner, month.value ->> '$.start' AS start, month.value ->> '$.goesOn' AS goesOn, MAX(month.key)
    FROM shared, json_each(IIF(json_valid(shared.value), shared.value, '[]')) AS month
    WHERE topic = 'days' AND month.value ->> '$.bought' IS NOT NULL GROUP BY shared.id
  ) WHERE uid = owner + 0 AND goesOn AND json_valid(profile)
  `,
  // Version 6
  // Tables, columns and fields get plainer names. REPLACE can't change texts by mistake, because quotes in JSON strings are
  // escaped. OR IGNORE keeps bots whose new name is taken by an account. The collection "steps" only held the schema version.
  // In "days", `start` was the start of the player's last day.
  `
  ALTER TABLE cells RENAME TO playerValues;
  ALTER TABLE answers RENAME TO cachedReplies;
  DROP INDEX answers_by_key;
  CREATE UNIQUE INDEX cachedRepliesByKey ON cachedReplies (uid, key);
  ALTER TABLE players RENAME COLUMN created TO createdAt;
  ALTER TABLE players RENAME COLUMN seen TO lastSeenAt;
  ALTER TABLE players RENAME COLUMN profile TO state;
  ALTER TABLE shared RENAME COLUMN topic TO collection;
  UPDATE OR IGNORE players SET account = REPLACE(account, 'resident-', 'bot-') WHERE account LIKE 'resident-%';
  UPDATE players SET state = ${renameFields('state', {
    ended: 'expiredItems',
    fashionId: 'costumeId',
    began: 'startedAt',
    verdict: 'outcome',
    resumes: 'resumeCount',
    before: 'previousBattle',
  })};
  UPDATE shared SET value = ${renameFields('value', { gave: 'giftSentDay', got: 'giftReceivedDay', took: 'giftClaimedDay' })}
  WHERE collection = 'friends';
  UPDATE shared SET collection = 'periodSnapshots',
    value = ${renameFields('value', { start: 'lastDay', cells: 'values', bought: 'boughtTracks' })}
  WHERE collection = 'days';
  UPDATE shared SET collection = 'levelRecords' WHERE collection = 'passes';
  UPDATE shared SET id = 'launchedAt' WHERE collection = 'zones' AND id = 'founded';
  DELETE FROM shared WHERE collection = 'steps'
  `,
  // Version 7
  // The schema version is only stored in `user_version` now.
  `
  DELETE FROM shared WHERE collection = 'schema';
  PRAGMA application_id = 0
  `,
  // Version 8
  // Months and items are no longer restored after a wrong clock.
  `
  DELETE FROM shared WHERE collection = 'periodSnapshots';
  UPDATE players SET state = json_remove(state, '$.passDay', '$.expiredItems') WHERE json_valid(state)
  `,
  // Version 9
  // Bots get account names that players of a publishing platform can't have. Unlike players, bots have never logged in.
  `
  UPDATE OR IGNORE players SET account = 'bot' || char(10) || SUBSTR(account, INSTR(account, '-') + 1)
  WHERE (account GLOB 'bot-[0-9]*' OR account GLOB 'resident-[0-9]*') AND lastSeenAt <= createdAt
  `,
  // Version 10
  // Rankings and friend suggestions get indexes. The level and the floor are copied into the state, because an index can't
  // cover two tables. SQL that stays in the schema must work in SQLite 3.31, because backups are also made with old command
  // line tools. Chat messages no longer contain the accounts of players, and the version of the rules isn't stored any more.
  `
  UPDATE players SET state = json_patch(state, json_object(
    'lastWonLevel', (SELECT value + 0 FROM playerValues WHERE playerValues.uid = players.uid AND ${IS_LAST_WON_LEVEL}),
    'highestFloor', (SELECT value + 0 FROM playerValues WHERE playerValues.uid = players.uid AND ${IS_TOWER_RECORD})
  )) WHERE json_valid(state);
  ${['lastWonLevel', 'power', 'highestFloor'].map(addScoreColumn).join(';')};
  CREATE INDEX lastSeenInZone ON players (zone, lastSeenAt DESC);
  UPDATE shared SET value = (
    SELECT json_group_array(json_remove(message.value, '$.senderInfo.platformId', '$.recverInfo.platformId'))
    FROM json_each(shared.value) AS message WHERE message.type = 'object'
  ) WHERE collection IN ('chat', 'privateChat') AND json_valid(value);
  DELETE FROM shared WHERE collection = 'rules'
  `,
  // Version 11
  // Orders get a table. Players' states contained the unpaid ones, and `lastOrder`, the number of all. Fulfilled ones are added
  // by their IDs, `uid * 10000 + number % 10000`, because platforms may repeat their notifications.
  `
  CREATE TABLE orders (
    id INTEGER PRIMARY KEY,
    uid INTEGER NOT NULL,
    billId INTEGER,
    price INTEGER,
    createdAt TEXT DEFAULT CURRENT_TIMESTAMP,
    fulfilledAt TEXT
  );
  CREATE INDEX ordersOfPlayer ON orders (uid);
  INSERT OR IGNORE INTO orders
  SELECT value ->> '$.id', uid, value ->> '$.billId', value ->> '$.price', NULL,
    IIF(value ->> '$.isFulfilled', 'unknown', NULL)
  FROM players, json_each(IIF(json_valid(state), state, '{}'), '$.orders') AS storedOrder WHERE storedOrder.type = 'object';
  INSERT OR IGNORE INTO orders (id, uid, createdAt, fulfilledAt)
  WITH RECURSIVE numbers (uid, number) AS (
    SELECT uid, MIN(state ->> '$.lastOrder', 10000) FROM players
    WHERE IIF(json_valid(state), state ->> '$.lastOrder', 0) > 0
      AND IFNULL(json_array_length(IIF(json_valid(state), state, '{}'), '$.orders'), 0) < 100
    UNION ALL SELECT uid, number - 1 FROM numbers WHERE number > 1
  ) SELECT uid * 10000 + number % 10000, uid, NULL, 'unknown' FROM numbers;
  UPDATE players SET state = json_remove(state, '$.orders', '$.lastOrder')
  WHERE IIF(json_valid(state), state ->> '$.lastOrder', 0) > 0
  `,
  // Version 12
  // Levels above 10 have other monsters, so their records would recommend the wrong heroes.
  `
  DELETE FROM shared WHERE collection = 'levelRecords' AND id + 0 > 10
  `,
  // Version 13
  // From level 23 on, the campaign got more levels with smaller steps and other monsters. Features, tasks and other content
  // are now unlocked by later levels. Players keep what they have unlocked, because the progress of the task to reach a level
  // rises to the new level of the same strength, for example from 40 to 73. It is rounded up. The last won level stays.
  // Records of levels with other monsters are deleted, because they would recommend the wrong heroes.
  `
  INSERT OR REPLACE INTO playerValues (uid, type, id, value)
  SELECT uid, ${REACH_LEVEL_TASK.type}, ${REACH_LEVEL_TASK.id}, CAST(0.99 + CASE
    WHEN level <= 30 THEN 22 + (level - 22) * 2.75
    WHEN level <= 50 THEN 44 + (level - 30) * 2.85
    ELSE 101 + (level - 50) * 5.1
  END AS INTEGER)
  FROM (SELECT uid, value + 0 AS level FROM playerValues WHERE ${IS_LAST_WON_LEVEL}) WHERE level > 22;
  DELETE FROM shared WHERE collection = 'levelRecords' AND id + 0 > 20;
  -- The rewards for stars and chapters are smaller from level 21 on, and some heroes are elsewhere. Players who haven't
  -- claimed them yet get the difference by mail: for most stars, 20 diamonds, which buy the missing gold. Bots don't,
  -- because they have never logged in.
  WITH chapterRewards (chapter, item, count) AS (VALUES
    (3, '6:403', 1), (3, '1:2', 150), (3, '2:3', 3), (3, '3:2', 1),
    (4, '6:503', 1), (4, '1:2', 200), (4, '2:3', 4), (4, '3:3', 2),
    (5, '6:105', 1), (5, '1:2', 250), (5, '2:3', 5), (5, '3:3', 2),
    (6, '6:506', 1), (6, '1:2', 300), (6, '2:3', 6), (6, '3:3', 1)
  ), lists (uid, listId, position, value) AS (
    SELECT uid, playerValues.id, item.key, item.value
    FROM playerValues, json_each(IIF(json_valid(playerValues.value), playerValues.value, '[]')) AS item
    WHERE playerValues.type = 30
  ), unclaimedStars (uid, starId) AS (
    -- List 4 has the number of stars of each level, and the lists 5 and 105 the claimed ones.
    SELECT uid, position * 3 + star FROM lists JOIN (SELECT 1 AS star UNION ALL VALUES (2), (3)) ON star <= value
    WHERE listId = 4 AND position BETWEEN 20 AND 59
    EXCEPT SELECT uid, value FROM lists WHERE listId IN (5, 105)
  ), unclaimedChapters (uid, chapter) AS (
    SELECT uid, chapter FROM players JOIN chapterRewards ON chapter * 10 <= lastWonLevel
    EXCEPT SELECT uid, value FROM lists WHERE listId = 3
  ), unclaimedItems (uid, item, count) AS (
    SELECT uid, '1:2', CASE
      -- Second stars brought up to 226 more training books, which cost a diamond each. Their number grew about as the
      -- square of the level, which is starId / 3 + 1. Every fifth level had recruit tickets instead.
      WHEN starId % 15 IN (2, 5, 8, 11) THEN (starId / 3) * (starId / 3) / 15
      -- Third stars of the last levels of chapters
      WHEN starId % 30 = 0 THEN 35
      ELSE 20
    END FROM unclaimedStars
    -- Recruit tickets of the levels 25, 35, 45 and 55
    UNION ALL SELECT uid, '2:3', 1 FROM unclaimedStars WHERE starId IN (74, 104, 134, 164)
    UNION ALL SELECT uid, '6:303', 1 FROM unclaimedStars WHERE starId = 79
    UNION ALL SELECT uid, '6:503', 1 FROM unclaimedStars WHERE starId = 97
    UNION ALL SELECT uid, item, count FROM unclaimedChapters JOIN chapterRewards USING (chapter)
  ), unclaimedRewards (uid, reward) AS (
    SELECT uid, item || ':' || SUM(count) FROM unclaimedItems GROUP BY uid, item
  ), unclaimed AS (
    SELECT uid, group_concat(reward, '#') AS rewards,
      (SELECT 1 + IFNULL(MAX(id), 0) FROM playerValues AS mails WHERE mails.uid = players.uid AND type = ${MAIL_TYPE}) AS mailId
    FROM players JOIN unclaimedRewards USING (uid) WHERE lastSeenAt > createdAt GROUP BY uid
  )
  INSERT INTO playerValues (uid, type, id, value)
  SELECT uid, ${MAIL_TYPE}, mailId, json_object(
    'id', mailId, 'tId', uid, 'fId', 0, 'sId', 0, 't', '未领取的通关奖励',
    'c', '亲爱的城主，新的关卡开放了，通关奖励也有调整。你还没有领取的旧奖励，差额在这里补给你。', 'a', rewards, 'p', '', 'sts', 0,
    'ct', unixepoch() * 1000, 'et', unixepoch('now', '+1 year') * 1000, 'ad', 0
  ) FROM unclaimed
  `,
];

/** Applies the missing migrations in one transaction. Backs up the data before. */
export function migrate(db: Sqlite): void {
  const version = db.get<{ user_version: number }>('PRAGMA user_version')!.user_version;
  if (version > MIGRATIONS.length)
    throw new Error(
      `${db.file} was written by a newer version of the game. Update this one, or restore ${db.file}-before-update`,
    );
  if (version === MIGRATIONS.length) return;
  if (version === 0 && db.get("SELECT 1 FROM sqlite_schema WHERE name = 'playerValues'"))
    throw new Error(
      `${db.file} has no schema version, because it comes from an SQL dump. Restore a copy of the file`,
    );
  // Files from before the first migration don't contain the signing key, so their backup would be incomplete.
  if (version > 0) saveCopy(db, `${db.file}-before-update`);
  db.exec(
    ['BEGIN', ...MIGRATIONS.slice(version), `PRAGMA user_version = ${MIGRATIONS.length}`, 'COMMIT'].join(';'),
  );
}
