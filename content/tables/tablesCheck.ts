// What the code takes for granted about the tables, checked before anybody plays with them.

import { economyEffectName } from '../../src/data/economyEffects';
import { SIGN_WEEK } from '../../src/data/featureData';
import { ModuleId } from '../../src/data/features';
import { frameConditions } from '../../src/data/headFrames';
import { Currency, chest, Item } from '../../src/data/items';
import { MonsterType } from '../../src/data/levelData';
import { MaterialType } from '../../src/data/materialType';
import { Attr } from '../../src/data/props';
import { DAILY_OFFSET, TaskType } from '../../src/data/taskTypes';
import { hasFeatureIcon } from '../art/files/featureIcons';
import { iconDrawing } from '../art/tools';
import { LEVELS_IN_CHAPTER } from '../world/chapters';
import { CAMP_STATS } from '../world/strength';

export type Rows = Record<string, any[]>;
/** Without a row the fault is one of the whole table. */
export type Fail = (table: string, row: any, message: string) => void;

function checkIds(tables: Rows, fail: Fail): void {
  for (const [table, rows] of Object.entries(tables)) {
    const ids = new Set();
    for (const row of rows) {
      if (ids.has(row.id)) fail(table, row, 'another row has the same id');
      if (row.id !== undefined) ids.add(row.id);
    }
  }
}

/**
 * Versions of Node.js calculate the last digits of powers otherwise: all must build the same tables. Many texts hold
 * numbers, too.
 */
function checkDigits(tables: Rows, fail: Fail): void {
  for (const [table, rows] of Object.entries(tables))
    for (const row of rows)
      for (const [column, value] of Object.entries(row))
        for (const [number] of String(value).matchAll(/\d+\.\d+/g))
          if (Number(Number(number).toPrecision(12)) !== Number(number))
            fail(
              table,
              row,
              `${column} has ${number}: round it to 12 digits, as Node.js versions differ in the last`,
            );
}

/** By type of material the table that lists all of them. */
const MATERIALS: Record<number, string> = {
  [MaterialType.MONEY]: 'basicCurrency',
  [MaterialType.ITEM]: 'basicItems',
  [MaterialType.CHEST]: 'randomItems',
  [MaterialType.HEAD]: 'headItems',
  [MaterialType.HEAD_FRAME]: 'headFrameItems',
  [MaterialType.HERO]: 'heroItems',
  [MaterialType.TACTICS]: 'fightSkillItems',
  [MaterialType.BUFF]: 'buffItems',
  [MaterialType.FASHION]: 'fashionSetting',
  [MaterialType.EQUIP]: 'equipItems',
  [MaterialType.GEM]: 'gemItems',
};
/** Columns that hold prices and rewards, in any table. */
const MATERIAL_COLUMNS =
  /reward|cost|price|^itemsId$|^itemId$|^itemID$|^item$|^initItems$|^needItems$|^contents$|^exchange$|Restore$/i;
/** Tables whose prices only say what has to be paid; how much of it stands elsewhere. */
const KINDS_OF_COSTS = ['equipBasicSetting', 'unitBasicSetting'];

const cellsOf = (rows: any[]) =>
  rows.flatMap((row) =>
    Object.entries(row).map(([column, value]) => [row, column, value] as [any, string, unknown]),
  );
const materialsOf = (tables: Rows): Set<string> =>
  new Set(
    Object.entries(MATERIALS).flatMap(([type, table]) => tables[table].map(({ id }) => `${type}:${id}`)),
  );

function checkRewards(tables: Rows, fail: Fail): void {
  const known = materialsOf(tables);
  for (const [table, rows] of Object.entries(tables)) {
    for (const [row, column, value] of cellsOf(rows)) {
      if (typeof value !== 'string' || !MATERIAL_COLUMNS.test(column) || column.endsWith('Type')) continue;
      for (const part of value
        .split(/[#|]/)
        .filter((each) => each.includes(':') && !each.startsWith('-1:'))) {
        const [type, id, count = KINDS_OF_COSTS.includes(table) ? 1 : 0, ...rest] = part.split(':');
        if (!known.has(`${type}:${id}`) || !(Number(count) > 0) || rest.length > 0)
          fail(table, row, `"${part}" in ${column} is no material with its count`);
      }
    }
  }
}

/** Columns that give something. The others of `MATERIAL_COLUMNS` hold prices. */
const REWARD_COLUMNS = /reward|^des$|^itemsId$|^itemId$|^itemID$|^initItems$|^contents$|Restore$/i;
/** Heads, frames and tactics come with deeds, gems are merged. */
const WITHOUT_GIVER: number[] = [
  MaterialType.HEAD,
  MaterialType.HEAD_FRAME,
  MaterialType.TACTICS,
  MaterialType.GEM,
];
/** Picks grow back; nobody can use an hourglass yet. */
const WITHOUT_SOURCE = [Item.pick, Item.researchSpeedUp].map((id) => `${MaterialType.ITEM}:${id}`);

function checkSources(tables: Rows, fail: Fail): void {
  const given = new Set(WITHOUT_SOURCE);
  for (const [, column, value] of Object.values(tables).flatMap(cellsOf))
    if (typeof value === 'string' && REWARD_COLUMNS.test(column))
      for (const [, id] of value.matchAll(/(?:^|[#|])(\d+:\d+):\d/g)) given.add(id);
  for (const [type, table] of Object.entries(MATERIALS))
    for (const row of WITHOUT_GIVER.includes(Number(type)) ? [] : tables[table])
      if (!given.has(`${type}:${row.id}`)) fail(table, row, 'nothing gives it');
}

/** Opening the tower takes a ticket already: ways to it lead to the page before it. */
const { ChallengeAbyss: TOWER } = ModuleId;

function checkModules({ moduleOpenSetting, ...tables }: Rows, fail: Fail): void {
  const needLook = (table: string, row: any, module: number): void => {
    if (!hasFeatureIcon(module))
      fail(table, row, `module ${module} is shown and has no button in content/art/files/featureIcons.ts`);
  };
  for (const row of moduleOpenSetting) if (row.side || row.param) needLook('moduleOpenSetting', row, row.id);
  const ids = new Set(moduleOpenSetting.map(({ id }) => id));
  for (const [table, rows] of Object.entries(tables)) {
    for (const row of rows) {
      const ways = [row.access, row.jump, row.jumpId].flatMap((way) => String(way ?? '').split('#'));
      for (const id of [...ways, row.functionOpenID, row.fuctionID, row.funcId]) {
        const module = Number(String(id ?? '').split(':')[0]);
        if (module > 0 && !ids.has(module))
          fail(table, row, `module ${module} has no row in moduleOpenSetting`);
        else if (module > 0 && String(row.access).split('#').includes(id)) needLook(table, row, module);
        if (module === TOWER && ways.includes(id))
          fail(table, row, 'the way leads into the tower, not to the page before it');
      }
    }
  }
  // Only a module that opens alone is announced.
  const popups = moduleOpenSetting.filter(({ reward, param }) => reward && param);
  for (const row of popups)
    if (popups.some((other) => other !== row && other.conditions === row.conditions))
      fail('moduleOpenSetting', row, `another module is announced at ${row.conditions} too`);
  // The player's list of open modules has room for three texts of 200 characters.
  if ([...ids].join(',').length > 600) fail('moduleOpenSetting', null, 'too many modules');
}

function checkLevels(tables: Rows, fail: Fail): void {
  const units = new Set(tables.unitBasicSetting.map(({ id }) => id));
  const cards = new Set(tables.rogueOptionSetting.map(({ id }) => id));
  const waves = tables.monsterBornTypeSetting.length;
  if (waves !== tables.battlePtSetting.length)
    fail('monsterBornTypeSetting', null, 'there must be a row for each time point');
  for (const [i, row] of tables.battlePtSetting.entries())
    if (row.needBattlePt <= tables.battlePtSetting[i - 1]?.needBattlePt)
      fail('battlePtSetting', row, 'it begins no later than the wave before');
  for (const row of tables.chapterSetting) {
    const { id, suggestHero } = row;
    const enemies = tables.chapterDungeonSetting.filter(({ chapter }) => chapter === id);
    if (!row.chapterMap) fail('chapterSetting', row, 'its land is missing in content/art/lands/index.ts');
    if (!enemies.some(({ monsterType }) => monsterType === MonsterType.house))
      fail('chapterSetting', row, 'the level has no enemy house');
    if (id > 0 && tables.dungeonStarRewardSetting.filter(({ dungeonID }) => dungeonID === id).length !== 3)
      fail('chapterSetting', row, 'the level needs three rows in dungeonStarRewardSetting');
    const strengthOf = (level: number): number =>
      tables.chapterDungeonSetting.find(
        (enemy) => enemy.chapter === level && enemy.monsterType === MonsterType.house,
      )?.barrierHpParm;
    // Levels of one land are even; those of the next one ask for much more.
    if (row.chapter > 1 && strengthOf(id) <= strengthOf(id - LEVELS_IN_CHAPTER))
      fail(
        'chapterSetting',
        row,
        'its enemies are weaker than those one land before: see LEVELS in content/world/strength.ts',
      );
    for (const card of String(suggestHero ?? '')
      .split('#')
      .filter(Boolean))
      if (!cards.has(Number(card))) fail('chapterSetting', row, `there is no card ${card} to suggest`);
  }
  for (const table of ['chapterDungeonSetting', 'chapterTowerSetting'])
    for (const row of tables[table])
      if (!units.has(row.bornMonster)) fail(table, row, `there is no unit ${row.bornMonster}`);
}

/** Columns with "1:level#…" of the campaign. */
const CONDITIONS = { moduleOpenSetting: 'conditions', buildingLevelSetting: 'condition' };
function checkConditions(tables: Rows, fail: Fail): void {
  const last = tables.chapterSetting.at(-1).id;
  for (const [table, column] of Object.entries(CONDITIONS))
    for (const row of tables[table])
      for (const [, level] of String(row[column]).matchAll(/(?:^|#)1:(\d+)/g))
        if (Number(level) > last) fail(table, row, `there is no level ${level} to pass`);
  for (const row of tables.barGuestSetting)
    if (row.unlockChapter > last)
      fail('barGuestSetting', row, `there is no level ${row.unlockChapter} to pass`);
  for (const row of tables.headFrameItems) {
    const land = frameConditions[row.id]?.chapter;
    if (land && !tables.chapterRewardSetting.some(({ id }) => id === land))
      fail('headFrameItems', row, `there is no land ${land} to pass`);
  }
  for (const row of tables.scriptSetting)
    if (Number(row.unLock.split(':')[1]) > CAMP_STATS.topLevel)
      fail(
        'scriptSetting',
        row,
        `no camp ever teaches card ${row.rogueSkillId}: they grow up to level ${CAMP_STATS.topLevel}`,
      );
}

/** Columns with "effect:value#…" for the kingdom's purse. */
const ECONOMY = ['addEconomyValue', 'buildingAdd1', 'privilege', 'buff'];
function checkEffects(tables: Rows, fail: Fail): void {
  for (const [table, rows] of Object.entries(tables))
    for (const [row, column, value] of cellsOf(rows))
      if (ECONOMY.includes(column))
        for (const [, effect] of String(value).matchAll(/(\d+):\d+/g))
          if (!economyEffectName(Number(effect))) fail(table, row, `${column}: there is no effect ${effect}`);
}

/** The code knows attributes by their numbers. */
function checkAttributes({ attributeSetting }: Rows, fail: Fail): void {
  for (const [name, id] of Object.entries(Attr))
    for (const row of attributeSetting)
      if (row.dataName === name && row.id !== id)
        fail('attributeSetting', row, `"${name}" must have the id ${id}`);
}

/** Tables whose ids count up from the first row on. */
const COUNTED: Record<string, number> = {
  chapterSetting: 0,
  chapterRewardSetting: 1,
  dungeonStarRewardSetting: 1,
  monsterBornTypeSetting: 1,
  attributeSetting: 1,
  battlePtSetting: 1,
  medalBasicSetting: 1,
  handbookRewardSetting: 1,
  energyPassportReward: 1,
  firstRechargeSetting: 1,
  energyPassportActivityId: 1,
};

/** How often a task can be done in a lifetime: some day everything is built, researched and strengthened. */
function maxTaskCountEver(tables: Rows): Record<number, number> {
  const { heroBasicSetting: heroes, heroStarCost } = tables;
  const starsOf = ({ heroQuality }: any) =>
    heroStarCost.filter((step) => step.heroQuality === heroQuality && step.cardCost > 0);
  return {
    [TaskType.raiseStars]: heroes.flatMap(starsOf).length,
    [TaskType.trainCamps]: tables.unitAttributeStrengthenSetting.filter(({ level }) => level > 1).length,
    [TaskType.ownHeroes]: heroes.length,
    [TaskType.reachLevel]: tables.chapterSetting.at(-1).id,
    [TaskType.research]: tables.forgeSetting.reduce((sum, { stage }) => sum + stage, 0),
    [TaskType.strengthen]: tables.equipBasicSetting.length * (tables.equipLvUpSetting.length - 1),
  };
}

const DAY_MINUTES = 24 * 60;
/** How often a player who buys nothing can do a task on each day. Tasks that aren't here have no such limit. */
function maxTaskCountPerDay(tables: Rows): Record<number, number> {
  const stamina = DAY_MINUTES / tables.staminaSetting[0].restoreTime;
  return {
    [TaskType.login]: 1,
    [TaskType.sweep]: tables.initializeSetting[0].wipeoutLimit,
    [TaskType.spendStamina]: stamina,
    [TaskType.winLevels]: stamina / tables.chapterSetting[1].cost,
    // A run begins one floor below the player's highest one.
    [TaskType.climbTower]: 2 * tables.constantSetting[0].challengeTimes,
    [TaskType.dig]: DAY_MINUTES / tables.mineCaveConstantSetting[0].restoreTime,
    [TaskType.recruit]: tables.recruit[0].limitTimes,
  };
}

function checkTasks(tables: Rows, fail: Fail): void {
  const [ever, daily] = [maxTaskCountEver(tables), maxTaskCountPerDay(tables)];
  for (const row of tables.dailyTaskSetting) {
    const max = daily[row.type - DAILY_OFFSET];
    if (ever[row.type - DAILY_OFFSET]) fail('dailyTaskSetting', row, "this can't be done every day for ever");
    if (row.demand > max) fail('dailyTaskSetting', row, `it asks for ${row.demand}, but a day allows ${max}`);
  }
  const types = new Set(tables.taskType.map(({ id }) => id));
  for (const name of ['dailyTaskSetting', 'achiveTaskSetting', 'medalTaskSetting', 'fightSkillTaskSetting'])
    for (const row of tables[name]) {
      if (!types.has(row.type)) fail(name, row, `there is no type ${row.type} of tasks`);
      if (row.demand > ever[row.type])
        fail(name, row, `it asks for ${row.demand}, but there are only ${ever[row.type]}`);
    }
  const demands: Record<number, number> = {};
  for (const row of tables.achiveTaskSetting) {
    if (row.demand <= demands[row.type])
      fail('achiveTaskSetting', row, `the step before asks for ${demands[row.type]} already`);
    demands[row.type] = row.demand;
  }
  const tasks = new Set(tables.medalTaskSetting.map(({ id }) => id));
  for (const row of tables.medalBasicSetting)
    for (const task of row.needTask.split('#').map(Number))
      if (!tasks.has(task)) fail('medalBasicSetting', row, `there is no task ${task} in medalTaskSetting`);
}

function checkGuide({ guideSetting, guidegroupSetting }: Rows, fail: Fail): void {
  for (const { id } of guidegroupSetting)
    for (const [i, row] of guideSetting.filter(({ group }) => group === id).entries())
      if (row.step !== i) fail('guideSetting', row, `this must be step ${i} of its group`);
}

/** A draw looks for its prize in a library, and after so many draws in a better one. */
function checkLibraries({ recruit, recruitLibrary, itemsLibrary }: Rows, fail: Fail): void {
  const check = (table: string, row: any, pool: number, library: unknown): void => {
    if (!itemsLibrary.some((card) => card.recruitID === pool && card.qualityLibraryID === Number(library)))
      fail(table, row, `library ${library} of pool ${pool} has no row in itemsLibrary`);
  };
  for (const row of recruitLibrary) check('recruitLibrary', row, row.recruitID, row.qualityLibraryID);
  for (const row of recruit)
    for (const library of row.guarantItemsLibrary.split('#')) check('recruit', row, row.id, library);
}

const CARD = { lines: 4, letters: 8.2 };
/** The text of an offered card ends above its stars. */
function checkCards({ rogueOptionSetting }: Rows, fail: Fail): void {
  for (const row of rogueOptionSetting) {
    const lines = (row.des as string)
      .split('\\n')
      .map((line) => [...line].reduce((width, one) => width + (one < '~' ? 0.6 : 1), 0))
      .reduce((sum, width) => sum + Math.ceil(width / CARD.letters), 0);
    if (lines > CARD.lines)
      fail('rogueOptionSetting', row, `${lines} lines, but there is room for ${CARD.lines}: ${row.des}`);
  }
}

function checkShop({ shopItemsSetting, randomItems }: Rows, fail: Fail): void {
  const priceOf = ({ needItems }: any): number => Number(needItems.split(':').at(-1));
  const DIAMONDS = `${MaterialType.MONEY}:${Currency.diamonds}`;
  const diamonds: Record<string, number> = { [DIAMONDS]: 1 };
  for (const row of shopItemsSetting) {
    if (!row.functionOpenID) fail('shopItemsSetting', row, 'it needs "usedIn": where the thing is used');
    if (row.buyLimit === 0)
      fail('shopItemsSetting', row, 'nobody can buy it with a limit of 0; -1 stands for no limit');
    const most = row.buyLimit < 0 ? Number.POSITIVE_INFINITY : row.buyLimit;
    const gifts = row.needItems.split('#').length;
    if (!row.needItems.includes(':') && most > gifts)
      fail(
        'shopItemsSetting',
        row,
        `it is free ${gifts} times and has no price for more: limit it to ${gifts}`,
      );
    const [type, id, count] = row.itemsId.split(':');
    const kind = `${type}:${id}`;
    const each = priceOf(row) / count;
    if (kind === DIAMONDS && each > 0 && each < 1)
      fail('shopItemsSetting', row, 'it gives more diamonds than it costs');
    else if (each > 0) diamonds[kind] = Math.min(each, diamonds[kind] ?? each);
  }
  // A box holds at least what it costs, at the shop's own prices; nobody knows those of heroes and equipment.
  for (const row of shopItemsSetting) {
    const box = randomItems.find(({ id }) => row.itemsId === chest(id));
    let [weights, worth] = [0, 0];
    for (const [, weight, kind, count] of box?.contents.matchAll(/(\d+)\|(\d+:\d+):(\d+)/g) ?? []) {
      weights += Number(weight);
      worth += weight * count * diamonds[kind] * box.draws;
    }
    if (worth / weights < priceOf(row))
      fail(
        'shopItemsSetting',
        row,
        `the box costs ${priceOf(row)} diamonds and holds things for ${(worth / weights).toFixed(0)}`,
      );
  }
}

/** In a week with fewer than seven days the player would stay on the last one for ever. */
function checkSignIn({ signUpSetting }: Rows, fail: Fail): void {
  for (const row of signUpSetting.filter(({ signUpDays }) => signUpDays === 1)) {
    const days = signUpSetting.filter(({ stage }) => stage === row.stage).length;
    if (days !== SIGN_WEEK)
      fail(
        'signUpSetting',
        row,
        `week ${row.stage} has ${days} rewards: it needs one for each of ${SIGN_WEEK} days`,
      );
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
  checkIds(tables, fail);
  checkDigits(tables, fail);
  checkRewards(tables, fail);
  checkSources(tables, fail);
  checkModules(tables, fail);
  checkLevels(tables, fail);
  checkConditions(tables, fail);
  checkTasks(tables, fail);
  checkEffects(tables, fail);
  checkAttributes(tables, fail);
  checkGuide(tables, fail);
  checkLibraries(tables, fail);
  checkCards(tables, fail);
  checkShop(tables, fail);
  checkSignIn(tables, fail);
  for (const [name, first] of Object.entries(COUNTED))
    for (const [i, row] of tables[name].entries())
      if (row.id !== first + i) fail(name, row, `${first + i} is expected in its place`);
  for (const name of WITH_ICONS)
    for (const row of tables[name]) {
      try {
        iconDrawing(row.icon, 32);
      } catch {
        fail(name, row, `there is no icon "${row.icon}"`);
      }
    }
}
