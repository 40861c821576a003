import { beforeAll, expect, it } from 'vitest';
import type { TableName, Tables } from '../../src/data/rows';
import { installBuiltContent } from '../../tools/battle/content';
import { check as checkSkills } from './skillsCheck';
import { check as checkTables } from './tablesCheck';

let tables: Tables;
beforeAll(() => {
  tables = installBuiltContent().tables;
});

it.each([
  [
    'chapterDungeonSetting',
    3501,
    { hpParm: 0.1 + 0.2 },
    'hpParm has 0.30000000000000004: round it to 12 digits, as Node.js versions differ in the last',
  ],
  [
    'chapterDungeonSetting',
    3501,
    { desc: `0:0:${0.1 + 0.2}` },
    'desc has 0.30000000000000004: round it to 12 digits, as Node.js versions differ in the last',
  ],
  ['battlePtSetting', 3, { needBattlePt: 1 }, 'must start after the previous wave'],
  ['dailyTaskSetting', 7, { demand: 30 }, 'requires 30, but only 9 are possible per day'],
  [
    'achiveTaskSetting',
    114,
    { demand: 400 },
    expect.stringMatching(/^requires 400, but only \d+ are possible$/),
  ],
  [
    'achiveTaskSetting',
    209,
    { demand: 2500000 },
    'requires 2500000, more than 8 times the 100000 of the previous step',
  ],
  [
    'handbookRewardSetting',
    33,
    { name: 2470 },
    expect.stringMatching(/^must require \d+, the score for all stars$/),
  ],
  ['shopItemsSetting', 101, { buyLimit: -1 }, 'it is free 2 times and has no price for more: limit it to 2'],
  ['fightSkillBasicSetting', 9003, { condition: '9099' }, 'there is no tactic 9099'],
  [
    'fightSkillBasicSetting',
    9007,
    { condition: '9007' },
    "can't be unlocked, because the required tactics depend on each other",
  ],
  ['rogueOptionSetting', 2308, { effect: '8:1:3:6039' }, 'there is no skill 6039'],
  ['rogueOptionSetting', 2308, { effect: '8:2:3:6030' }, 'skill 6030 has no parameter 2'],
])('reports an error in %s: row %i with %o', (table, id, change, message) => {
  const errors: unknown[] = [];
  const rows = (tables[table as TableName] as readonly { id?: number }[]).map((row) =>
    row.id === id ? { ...row, ...change } : row,
  );
  for (const check of [checkTables, checkSkills])
    check({ ...tables, [table]: rows }, (errorTable, row, text) =>
      errors.push([errorTable, (row as { id: number }).id, text]),
    );
  expect(errors).toEqual([[table, id, message]]);
});
