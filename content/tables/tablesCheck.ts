// What the code takes for granted about the tables, checked before anybody plays with them.

import { ModuleId } from '../../src/data/features';
import { thing } from '../art/tools';

type Rows = Record<string, any[]>;
type Fail = (message: string) => void;

/** Where materials of each type are told. */
const MATERIALS = [
  '',
  'basicCurrency',
  'basicItems',
  'randomItems',
  'headItems',
  'headFrameItems',
  'heroItems',
  'fightSkillItems',
  'buffItems',
  'fashionSetting',
  'equipItems',
  'gemItems',
];
/** Columns that hold prices and rewards, in any table. */
const REWARDS =
  /reward|cost|price|^itemsId$|^itemId$|^itemID$|^item$|^initItems$|^needItems$|^contents$|^exchange$|Restore$/i;

const materialsOf = (tables: Rows): Set<string> =>
  new Set(MATERIALS.flatMap((table, type) => (tables[table] ?? []).map(({ id }) => `${type}:${id}`)));

function checkRewards(tables: Rows, fail: Fail): void {
  const known = materialsOf(tables);
  for (const [table, rows] of Object.entries(tables)) {
    for (const [column, value] of rows.flatMap((row) => Object.entries(row))) {
      if (typeof value !== 'string' || !REWARDS.test(column) || column.endsWith('Type')) continue;
      for (const part of value
        .split(/[#|]/)
        .filter((each) => each.includes(':') && !each.startsWith('-1:'))) {
        const [type, id, count = '1', ...rest] = part.split(':');
        if (!known.has(`${type}:${id}`) || !(Number(count) > 0) || rest.length > 0)
          fail(`${table}.${column}: "${part}" is no material`);
      }
    }
  }
}

/** Columns that give; the others of those above take. */
const GIVES = /reward|^des$|^itemsId$|^itemId$|^itemID$|^initItems$|^contents$|Restore$/i;
/** Heads, frames and tactics come with deeds, gems are merged. */
const FROM_TABLES = [1, 2, 3, 6, 8, 9, 10];
/** Picks grow back; nobody can use an hourglass yet. */
const WITHOUT_SOURCE = ['2:8', '2:13'];

function checkSources(tables: Rows, fail: Fail): void {
  const given = new Set(WITHOUT_SOURCE);
  for (const [column, value] of Object.values(tables).flatMap((rows) =>
    rows.flatMap((row) => Object.entries(row)),
  ))
    if (typeof value === 'string' && GIVES.test(column))
      for (const [, id] of value.matchAll(/(?:^|[#|])(\d+:\d+):\d/g)) given.add(id);
  for (const id of materialsOf(tables))
    if (FROM_TABLES.includes(Number.parseInt(id, 10)) && !given.has(id))
      fail(`nothing gives the material ${id}`);
}

/** Takes a ticket as soon as it is shown. */
const { ChallengeAbyss: TOWER } = ModuleId;

function checkModules({ moduleOpenSetting, ...tables }: Rows, fail: Fail): void {
  const ids = new Set(moduleOpenSetting.map(({ id }) => id));
  for (const [table, rows] of Object.entries(tables)) {
    for (const row of rows) {
      const ways = [row.access, row.jump, row.jumpId].flatMap((way) => String(way ?? '').split('#'));
      for (const id of [...ways, row.functionOpenID, row.fuctionID, row.funcId]) {
        const module = Number(String(id ?? '').split(':')[0]);
        if (module > 0 && !ids.has(module))
          fail(`${table}: module ${module} has no row in moduleOpenSetting`);
        if (module === TOWER && ways.includes(id))
          fail(`${table} ${row.id}: the way leads into the tower, not to the page before it`);
      }
    }
  }
  // Only a module that opens alone is announced.
  const popups = moduleOpenSetting
    .filter(({ reward, param }) => reward && param)
    .map((row) => row.conditions);
  for (const condition of popups)
    if (popups.indexOf(condition) !== popups.lastIndexOf(condition))
      fail(`moduleOpenSetting: two modules want to be announced at ${condition}`);
  // The player's list of open modules has room for three texts of 200 characters.
  if ([...ids].join(',').length > 600) fail('moduleOpenSetting: too many modules');
}

function checkLevels(tables: Rows, fail: Fail): void {
  const units = new Set(tables.unitBasicSetting.map(({ id }) => id));
  const cards = new Set(tables.rogueOptionSetting.map(({ id }) => id));
  const waves = tables.monsterBornTypeSetting.length;
  if (waves !== tables.battlePtSetting.length) fail('monsterBornTypeSetting needs a row for each time point');
  for (const { id, suggestHero } of tables.chapterSetting) {
    const enemies = tables.chapterDungeonSetting.filter((row) => row.chapter === id);
    if (!enemies.some(({ monsterType }) => monsterType === 3)) fail(`level ${id} has no enemy house`);
    if (id > 0 && tables.dungeonStarRewardSetting.filter((row) => row.dungeonID === id).length !== 3)
      fail(`level ${id} needs three star rewards`);
    for (const card of String(suggestHero ?? '')
      .split('#')
      .filter(Boolean))
      if (!cards.has(Number(card))) fail(`level ${id} suggests card ${card}, which is not there`);
  }
  for (const { id, bornMonster } of [...tables.chapterDungeonSetting, ...tables.chapterTowerSetting])
    if (!units.has(bornMonster)) fail(`enemy ${id}: no unit ${bornMonster}`);
}

/** Tables whose ids count up from the first row on. */
const COUNTED: Record<string, number> = {
  chapterSetting: 0,
  chapterRewardSetting: 1,
  dungeonStarRewardSetting: 1,
  monsterBornTypeSetting: 1,
  battlePtSetting: 1,
  medalBasicSetting: 1,
  handbookRewardSetting: 1,
  energyPassportReward: 1,
  firstRechargeSetting: 1,
  energyPassportActivityId: 1,
};

function checkTasks(tables: Rows, fail: Fail): void {
  const types = new Set(tables.taskType.map(({ id }) => id));
  for (const name of ['dailyTaskSetting', 'achiveTaskSetting', 'medalTaskSetting', 'fightSkillTaskSetting'])
    for (const { id, type } of tables[name])
      if (!types.has(type)) fail(`${name} ${id}: no task type ${type}`);
  const tasks = new Set(tables.medalTaskSetting.map(({ id }) => id));
  for (const { id, needTask } of tables.medalBasicSetting)
    for (const task of needTask.split('#').map(Number))
      if (!tasks.has(task)) fail(`medal ${id}: no task ${task}`);
}

function checkGuide({ guideSetting, guidegroupSetting }: Rows, fail: Fail): void {
  for (const { id } of guidegroupSetting)
    for (const [i, row] of guideSetting.filter(({ group }) => group === id).entries())
      if (row.step !== i) fail(`guide step ${row.id} must be number ${i} of its group`);
}

const CARD = { lines: 4, letters: 8.2 };
/** The text of an offered card ends above its stars. */
function checkCards({ rogueOptionSetting }: Rows, fail: Fail): void {
  for (const { id, des } of rogueOptionSetting) {
    const lines = (des as string)
      .split('\\n')
      .map((line) => [...line].reduce((width, one) => width + (one < '~' ? 0.6 : 1), 0))
      .reduce((sum, width) => sum + Math.ceil(width / CARD.letters), 0);
    if (lines > CARD.lines) fail(`card ${id}: ${lines} lines, but there is room for ${CARD.lines}: ${des}`);
  }
}

const WITH_ICONS = [
  'basicCurrency',
  'basicItems',
  'randomItems',
  'buffItems',
  'equipItems',
  'gemItems',
  'forgeSetting',
];

export function check(tables: Rows, fail: Fail): void {
  checkRewards(tables, fail);
  checkSources(tables, fail);
  checkModules(tables, fail);
  checkLevels(tables, fail);
  checkTasks(tables, fail);
  checkGuide(tables, fail);
  checkCards(tables, fail);
  for (const [name, first] of Object.entries(COUNTED))
    for (const [i, { id }] of tables[name].entries())
      if (id !== first + i) fail(`${name}: id ${id} stands where ${first + i} is expected`);
  for (const icon of new Set(WITH_ICONS.flatMap((name) => tables[name].map((row) => row.icon)))) {
    try {
      thing(icon, 32);
    } catch {
      fail(`there is no icon "${icon}"`);
    }
  }
}
