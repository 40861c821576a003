// Checks what the code assumes about the tables.

import { getEconomyEffectName } from '../../src/data/economyEffects';
import { SIGN_IN_DAYS_PER_WEEK } from '../../src/data/featureData';
import { FeatureId } from '../../src/data/features';
import { Currency, chest, Item } from '../../src/data/items';
import { MonsterType } from '../../src/data/levelData';
import { MaterialType, materialTables } from '../../src/data/materialType';
import { frameConditions } from '../../src/data/profileFrames';
import { Attr } from '../../src/data/props';
import type { HeroRow, ShopItemRow, TableName, TableRow, Tables, TableWithIds } from '../../src/data/rows';
import { DAILY_COUNTER_OFFSET, TaskType } from '../../src/data/taskTypes';
import { hasFeatureIcon } from '../art/files/featureIcons';
import { iconDrawing } from '../art/iconDrawing';
import { LEVELS_IN_CHAPTER } from '../world/chapters';
import { getExpectedCampLevel, TRAINING_CAMP_STATS } from '../world/strength';

/** Keys of all members of a union. `keyof` returns only the common ones. */
type KeysOfUnion<T> = T extends T ? keyof T : never;
/** A row of any table, in which the columns of all tables are optional. */
type AnyRow = { readonly [Column in KeysOfUnion<TableRow<TableName>>]?: unknown };
const entriesOf = (tables: Partial<Tables>) => Object.entries(tables) as [TableName, readonly AnyRow[]][];

/** Lists all cells as row, column name and value. */
const listCells = (rows: readonly AnyRow[]) =>
  rows.flatMap((row) => Object.entries(row).map(([column, value]) => [row, column, value] as const));

/** Reports an error. `row` is null if the error concerns the whole table. */
export type ReportProblem = (table: TableName, row: object | null, message: string) => void;

function checkIds(tables: Tables, reportProblem: ReportProblem): void {
  for (const [table, rows] of entriesOf(tables)) {
    const ids = new Set();
    for (const row of rows) {
      if (ids.has(row.id)) reportProblem(table, row, 'another row has the same id');
      if (row.id !== undefined) ids.add(row.id);
    }
  }
}

/**
 * Finds numbers with too many digits, also in texts. Results of `**` differ in the last digits between Node.js
 * versions, but all versions must build the same tables.
 */
function checkRounding(tables: Tables, reportProblem: ReportProblem): void {
  const isRounded = (number: string): boolean => Number(Number(number).toPrecision(12)) === Number(number);
  for (const [table, rows] of entriesOf(tables))
    for (const [row, column, value] of listCells(rows))
      for (const [number] of String(value).matchAll(/\d+\.\d+/g))
        if (!isRounded(number))
          reportProblem(
            table,
            row,
            `${column} has ${number}: round it to 12 digits, as Node.js versions differ in the last`,
          );
}

/** Columns with prices or rewards, in all tables. */
const MATERIAL_COLUMNS =
  /reward|cost|price|^itemsId$|^itemId$|^itemID$|^item$|^initialItems$|^needItems$|^contents$|^exchange$|Restore$/i;
/** Tables whose prices only name the material. The amount is in another table. */
const TABLES_WITHOUT_AMOUNTS: TableName[] = ['equipBasicSetting', 'unitBasicSetting'];

/** Returns all materials that exist, as "type:id". */
const materialsOf = (tables: Tables): Set<string> =>
  new Set(
    Object.entries(materialTables).flatMap(([type, table]) => tables[table].map(({ id }) => `${type}:${id}`)),
  );

/** Checks that all prices and rewards consist of existing materials. */
function checkRewards(tables: Tables, reportProblem: ReportProblem): void {
  const materials = materialsOf(tables);
  for (const [table, rows] of entriesOf(tables)) {
    const defaultCount = TABLES_WITHOUT_AMOUNTS.includes(table) ? 1 : 0;
    const isValid = (material: string): boolean => {
      const [type, id, count = defaultCount, ...rest] = material.split(':');
      return materials.has(`${type}:${id}`) && Number(count) > 0 && rest.length === 0;
    };
    for (const [row, column, value] of listCells(rows)) {
      if (typeof value !== 'string' || !MATERIAL_COLUMNS.test(column) || column.endsWith('Type')) continue;
      // Skips entries without a material, such as "-1" for free goods.
      const entries = value.split(/[#|]/).filter((entry) => entry.includes(':') && !entry.startsWith('-1:'));
      for (const material of entries)
        if (!isValid(material))
          reportProblem(table, row, `"${material}" in ${column} isn't a material with a count`);
    }
  }
}

/** Columns with rewards. The other `MATERIAL_COLUMNS` contain prices. */
const REWARD_COLUMNS = /reward|^des$|^itemsId$|^itemId$|^itemID$|^initialItems$|^contents$|Restore$/i;
/** Types that don't need a reward: gems are merged, and the others are unlocked by achievements. */
const TYPES_WITHOUT_REWARD: number[] = [
  MaterialType.PROFILE_PICTURE,
  MaterialType.PROFILE_FRAME,
  MaterialType.TACTICS,
  MaterialType.GEM,
];
/** Picks regenerate over time, and hourglasses can't be used yet. */
const MATERIALS_WITHOUT_REWARD = [Item.pickaxe, Item.researchSpeedUp].map(
  (id) => `${MaterialType.ITEM}:${id}`,
);

/** Checks that players can get every material. */
function checkSources(tables: Tables, reportProblem: ReportProblem): void {
  const rewarded = new Set(MATERIALS_WITHOUT_REWARD);
  for (const [, column, value] of entriesOf(tables).flatMap(([, rows]) => listCells(rows)))
    if (typeof value === 'string' && REWARD_COLUMNS.test(column))
      for (const [, id] of value.matchAll(/(?:^|[#|])(\d+:\d+):\d/g)) rewarded.add(id);
  for (const [type, table] of Object.entries(materialTables)) {
    if (TYPES_WITHOUT_REWARD.includes(Number(type))) continue;
    for (const row of tables[table])
      if (!rewarded.has(`${type}:${row.id}`)) reportProblem(table, row, 'no reward contains it');
  }
}

/** Opening the tower requires a ticket, so links must lead to the campaign page instead. */
const TOWER_MODULE = FeatureId.ChallengeAbyss;

/** Returns the modules in a column, which contains a single ID or links of the form "module:parameter#…". */
const modulesIn = (value: unknown): number[] =>
  String(value ?? '')
    .split('#')
    .map((link) => Number(link.split(':')[0]))
    .filter((module) => module > 0);

function requireIcon(module: number, table: TableName, row: object, reportProblem: ReportProblem): void {
  if (!hasFeatureIcon(module))
    reportProblem(table, row, `module ${module} needs an icon in content/art/files/featureIcons.ts`);
}

/** Checks that players notice each new feature, and that all of them can be stored. */
function checkModules({ moduleOpenSetting }: Tables, reportProblem: ReportProblem): void {
  for (const row of moduleOpenSetting)
    if (row.side || row.param) requireIcon(row.id, 'moduleOpenSetting', row, reportProblem);
  // A feature is only announced if no other one is unlocked at the same level.
  const announcedModules = moduleOpenSetting.filter(({ reward, param }) => reward && param);
  for (const row of announcedModules)
    if (announcedModules.some((other) => other !== row && other.conditions === row.conditions))
      reportProblem('moduleOpenSetting', row, `another module is announced at ${row.conditions} too`);
  // Unlocked features are stored in three texts. Each takes whole IDs until it has at least 200 characters.
  if (moduleOpenSetting.map(({ id }) => id).join(',').length > 600)
    reportProblem('moduleOpenSetting', null, 'too many modules');
}

/** Checks references to features. */
function checkLinks({ moduleOpenSetting, ...tables }: Tables, reportProblem: ReportProblem): void {
  const ids = new Set<number>(moduleOpenSetting.map(({ id }) => id));
  for (const [table, rows] of entriesOf(tables))
    for (const row of rows) {
      const linksWithIcon = modulesIn(row.access);
      const links = [...linksWithIcon, ...modulesIn(row.jump), ...modulesIn(row.jumpId)];
      const otherModules = [row.functionOpenID, row.fuctionID, row.funcId].flatMap(modulesIn);
      for (const module of [...links, ...otherModules])
        if (!ids.has(module)) reportProblem(table, row, `module ${module} has no row in moduleOpenSetting`);
      for (const module of linksWithIcon) if (ids.has(module)) requireIcon(module, table, row, reportProblem);
      if (links.includes(TOWER_MODULE))
        reportProblem(table, row, 'must link to the campaign page, because the tower requires a ticket');
    }
}

function checkWaves({ monsterBornTypeSetting, battlePtSetting }: Tables, reportProblem: ReportProblem): void {
  if (monsterBornTypeSetting.length !== battlePtSetting.length)
    reportProblem('monsterBornTypeSetting', null, 'there must be a row for each time point');
  for (const [i, row] of battlePtSetting.entries())
    if (row.needBattlePt <= battlePtSetting[i - 1]?.needBattlePt)
      reportProblem('battlePtSetting', row, 'must start after the previous wave');
}

/** Checks the levels of the campaign. */
function checkLevels(tables: Tables, reportProblem: ReportProblem): void {
  const cards = new Set(tables.rogueOptionSetting.map(({ id }) => id));
  const houses = tables.chapterDungeonSetting.filter(({ monsterType }) => monsterType === MonsterType.house);
  for (const row of tables.chapterSetting) {
    const { id, suggestHero } = row;
    if (!houses.some(({ chapter }) => chapter === id))
      reportProblem('chapterSetting', row, 'the level has no enemy house');
    const starRewards = tables.dungeonStarRewardSetting.filter(({ dungeonID }) => dungeonID === id);
    if (id > 0 && starRewards.length !== 3)
      reportProblem('chapterSetting', row, 'the level needs three rows in dungeonStarRewardSetting');
    // Not the strength of the enemies, because new levels are only rated after the build.
    if (row.chapter > 1 && getExpectedCampLevel(id) <= getExpectedCampLevel(id - LEVELS_IN_CHAPTER))
      reportProblem(
        'chapterSetting',
        row,
        'it must be harder than the same level of the previous chapter: see CAMP_LEVEL_BY_LEVEL in content/world/strength.ts',
      );
    const suggestedCards = String(suggestHero ?? '')
      .split('#')
      .filter(Boolean);
    for (const card of suggestedCards)
      if (!cards.has(Number(card)))
        reportProblem('chapterSetting', row, `there is no card ${card} to suggest`);
  }
}

/** Checks that all enemies of campaign and tower exist. */
function checkEnemies(tables: Tables, reportProblem: ReportProblem): void {
  const units = new Set(tables.unitBasicSetting.map(({ id }) => id));
  for (const table of ['chapterDungeonSetting', 'chapterTowerSetting'] as const)
    for (const row of tables[table])
      if (!units.has(row.bornMonster)) reportProblem(table, row, `there is no unit ${row.bornMonster}`);
}

function checkConditions(tables: Tables, reportProblem: ReportProblem): void {
  const lastLevel = tables.chapterSetting.at(-1)!.id;
  const requireLevels = (table: TableName, row: object, conditions: string): void => {
    for (const [, level] of conditions.matchAll(/(?:^|#)1:(\d+)/g))
      if (Number(level) > lastLevel) reportProblem(table, row, `there is no level ${level} to pass`);
  };
  for (const row of tables.moduleOpenSetting) requireLevels('moduleOpenSetting', row, row.conditions);
  for (const row of tables.buildingLevelSetting) requireLevels('buildingLevelSetting', row, row.condition);
  for (const row of tables.barGuestSetting)
    if (row.unlockChapter > lastLevel)
      reportProblem('barGuestSetting', row, `there is no level ${row.unlockChapter} to pass`);
  for (const row of tables.headFrameItems) {
    const chapter = frameConditions[row.id]?.chapter;
    if (chapter && !tables.chapterRewardSetting.some(({ id }) => id === chapter))
      reportProblem('headFrameItems', row, `there is no chapter ${chapter} to complete`);
  }
  for (const row of tables.scriptSetting)
    if (Number(row.unLock.split(':')[1]) > TRAINING_CAMP_STATS.maxLevel)
      reportProblem(
        'scriptSetting',
        row,
        `no camp ever teaches card ${row.rogueSkillId}: they grow up to level ${TRAINING_CAMP_STATS.maxLevel}`,
      );
}

/** Columns with economy effects, as "effect:value#…". */
const ECONOMY_COLUMNS = ['addEconomyValue', 'buildingAdd1', 'privilege', 'buff'];
function checkEffects(tables: Tables, reportProblem: ReportProblem): void {
  for (const [table, rows] of entriesOf(tables))
    for (const [row, column, value] of listCells(rows))
      if (ECONOMY_COLUMNS.includes(column))
        for (const [, effect] of String(value).matchAll(/(\d+):\d+/g))
          if (!getEconomyEffectName(Number(effect)))
            reportProblem(table, row, `${column}: there is no effect ${effect}`);
}

/** The code refers to attributes by ID. */
function checkAttributes({ attributeSetting }: Tables, reportProblem: ReportProblem): void {
  for (const [name, id] of Object.entries(Attr))
    for (const row of attributeSetting)
      if (row.dataName === name && row.id !== id)
        reportProblem('attributeSetting', row, `"${name}" must have the id ${id}`);
}

/** Tables with consecutive IDs, and their first ID. */
const CONSECUTIVE_IDS: Partial<Record<TableWithIds, number>> = {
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
function checkConsecutiveIds(tables: Tables, reportProblem: ReportProblem): void {
  for (const [name, first] of Object.entries(CONSECUTIVE_IDS) as [TableWithIds, number][])
    for (const [i, row] of tables[name].entries())
      if (row.id !== first + i) reportProblem(name, row, `must have the ID ${first + i}`);
}

/** Returns how often each task can be done in total, because buildings, research and stars have a highest level. */
function getMaxTaskCounts(tables: Tables): Record<number, number> {
  const { heroBasicSetting: heroes, heroStarCost } = tables;
  const starsOf = ({ heroQuality }: HeroRow) =>
    heroStarCost.filter((cost) => cost.heroQuality === heroQuality && cost.cardCost > 0);
  return {
    [TaskType.raiseStars]: heroes.flatMap(starsOf).length,
    [TaskType.upgradeBuildings]: tables.unitAttributeStrengthenSetting.filter(({ level }) => level > 1)
      .length,
    [TaskType.ownHeroes]: heroes.length,
    [TaskType.reachLevel]: tables.chapterSetting.at(-1)!.id,
    [TaskType.research]: tables.forgeSetting.reduce((total, { stage }) => total + stage, 0),
    [TaskType.upgradeEquips]: tables.equipBasicSetting.length * (tables.equipLvUpSetting.length - 1),
  };
}

const DAY_MINUTES = 24 * 60;
/** Returns how often players can do each task per day without buying anything. Missing tasks have no limit. */
function getMaxDailyTaskCounts(tables: Tables): Record<number, number> {
  const stamina = DAY_MINUTES / tables.staminaSetting[0].restoreTime;
  return {
    [TaskType.login]: 1,
    [TaskType.sweep]: tables.initializeSetting[0].wipeoutLimit,
    [TaskType.spendStamina]: stamina,
    [TaskType.winLevels]: stamina / tables.chapterSetting[1].cost,
    // A run starts one floor below the player's highest one, so that two floors are always possible.
    [TaskType.climbTower]: 2 * tables.constantSetting[0].challengeTimes,
    [TaskType.digCells]: DAY_MINUTES / tables.mineCaveConstantSetting[0].restoreTime,
    [TaskType.recruit]: tables.recruit[0].limitTimes,
  };
}

/** Checks that all tasks can be completed. */
function checkTasks(tables: Tables, reportProblem: ReportProblem): void {
  const maxTotal = getMaxTaskCounts(tables);
  const maxPerDay = getMaxDailyTaskCounts(tables);
  for (const row of tables.dailyTaskSetting) {
    const maxCount = maxPerDay[row.type - DAILY_COUNTER_OFFSET];
    if (maxTotal[row.type - DAILY_COUNTER_OFFSET])
      reportProblem('dailyTaskSetting', row, "this task can't be repeated every day");
    if (row.demand > maxCount)
      reportProblem(
        'dailyTaskSetting',
        row,
        `requires ${row.demand}, but only ${maxCount} are possible per day`,
      );
  }
  const types = new Set(tables.taskType.map(({ id }) => id));
  for (const name of [
    'dailyTaskSetting',
    'achiveTaskSetting',
    'medalTaskSetting',
    'fightSkillTaskSetting',
  ] as const)
    for (const row of tables[name]) {
      if (!types.has(row.type)) reportProblem(name, row, `there is no type ${row.type} of tasks`);
      if (row.demand > maxTotal[row.type])
        reportProblem(name, row, `requires ${row.demand}, but only ${maxTotal[row.type]} are possible`);
    }
}

/** Limit for the step from one achievement to the next. Larger ones are typing errors. */
const MAX_ACHIEVEMENT_FACTOR = 8;
/** Checks that each achievement requires more than the previous one of its type. */
function checkAchievements({ achiveTaskSetting }: Tables, reportProblem: ReportProblem): void {
  const previousAmounts: Record<number, number> = {};
  for (const row of achiveTaskSetting) {
    const previousAmount = previousAmounts[row.type];
    if (row.demand <= previousAmount)
      reportProblem('achiveTaskSetting', row, `the previous step already requires ${previousAmount}`);
    if (row.demand > previousAmount * MAX_ACHIEVEMENT_FACTOR)
      reportProblem(
        'achiveTaskSetting',
        row,
        `requires ${row.demand}, more than ${MAX_ACHIEVEMENT_FACTOR} times the ${previousAmount} of the previous step`,
      );
    previousAmounts[row.type] = row.demand;
  }
}

function checkMedals({ medalTaskSetting, medalBasicSetting }: Tables, reportProblem: ReportProblem): void {
  const tasks = new Set(medalTaskSetting.map(({ id }) => id));
  for (const row of medalBasicSetting)
    for (const task of row.needTask.split('#').map(Number))
      if (!tasks.has(task))
        reportProblem('medalBasicSetting', row, `there is no task ${task} in medalTaskSetting`);
}

/** Checks that the last reward of the handbook requires all stars, because players get a badge for each new one. */
function checkHandbook(tables: Tables, reportProblem: ReportProblem): void {
  // Score for each star by quality, as "quality:score#…".
  const scores = new Map(
    tables.handbookBasicSetting[0].littlestar
      .split('#')
      .map((pair) => pair.split(':').map(Number) as [number, number]),
  );
  let maxScore = 0;
  for (const { heroQuality } of tables.heroBasicSetting) {
    const stars = tables.heroStarCost.filter((cost) => cost.heroQuality === heroQuality).length;
    maxScore += stars * scores.get(heroQuality)!;
  }
  const lastReward = tables.handbookRewardSetting.at(-1)!;
  if (lastReward.name !== maxScore)
    reportProblem('handbookRewardSetting', lastReward, `must require ${maxScore}, the score for all stars`);
}

function checkTutorial({ guideSetting, guidegroupSetting }: Tables, reportProblem: ReportProblem): void {
  for (const { id } of guidegroupSetting)
    for (const [i, row] of guideSetting.filter(({ group }) => group === id).entries())
      if (row.step !== i) reportProblem('guideSetting', row, `this must be step ${i} of its group`);
}

/** Checks that each loot table has items, also those of guaranteed draws. */
function checkLootTables(
  { recruit, recruitLibrary, itemsLibrary }: Tables,
  reportProblem: ReportProblem,
): void {
  const checkLootTable = (table: TableName, row: object, pool: number, lootTable: unknown): void => {
    if (!itemsLibrary.some((card) => card.recruitID === pool && card.qualityLibraryID === Number(lootTable)))
      reportProblem(table, row, `loot table ${lootTable} of pool ${pool} has no row in itemsLibrary`);
  };
  for (const row of recruitLibrary)
    checkLootTable('recruitLibrary', row, row.recruitID, row.qualityLibraryID);
  for (const row of recruit)
    for (const lootTable of row.guarantItemsLibrary.split('#'))
      checkLootTable('recruit', row, row.id, lootTable);
}

/** Space on a card: number of lines, and Chinese characters in a line. */
const CARD_TEXT_LIMITS = { lines: 4, charactersPerLine: 8.2 };
/** Returns the width of a text, in Chinese characters. Latin characters take about 0.6 of their width. */
function widthOf(text: string): number {
  let width = 0;
  for (const char of text) width += char < '~' ? 0.6 : 1;
  return width;
}
/** Checks that the text of a card doesn't overlap its stars. */
function checkCards({ rogueOptionSetting }: Tables, reportProblem: ReportProblem): void {
  for (const row of rogueOptionSetting) {
    let lines = 0;
    for (const paragraph of row.des.split('\\n'))
      lines += Math.ceil(widthOf(paragraph) / CARD_TEXT_LIMITS.charactersPerLine);
    if (lines > CARD_TEXT_LIMITS.lines)
      reportProblem(
        'rogueOptionSetting',
        row,
        `${lines} lines, but there is room for ${CARD_TEXT_LIMITS.lines}: ${row.des}`,
      );
  }
}

const DIAMONDS = `${MaterialType.MONEY}:${Currency.diamonds}`;
const priceOf = ({ needItems }: ShopItemRow): number => Number(needItems.split(':').at(-1));
/** Returns the material of an item in the shop, and the price of a single piece. */
function unitPriceOf(row: ShopItemRow): [material: string, price: number] {
  const [type, id, count] = row.itemsId.split(':');
  return [`${type}:${id}`, priceOf(row) / Number(count)];
}

/** Checks limits and prices of the shop. */
function checkShop({ shopItemsSetting }: Tables, reportProblem: ReportProblem): void {
  for (const row of shopItemsSetting) {
    if (!row.functionOpenID)
      reportProblem('shopItemsSetting', row, 'needs "requiredFeature", the feature that uses the item');
    if (row.buyLimit === 0)
      reportProblem('shopItemsSetting', row, 'with a limit of 0, nobody can buy it: use -1 for no limit');
    const limit = row.buyLimit < 0 ? Number.POSITIVE_INFINITY : row.buyLimit;
    const freePurchaseCount = row.needItems.split('#').length;
    if (!row.needItems.includes(':') && limit > freePurchaseCount)
      reportProblem(
        'shopItemsSetting',
        row,
        `it is free ${freePurchaseCount} times and has no price for more: limit it to ${freePurchaseCount}`,
      );
    const [material, price] = unitPriceOf(row);
    if (material === DIAMONDS && price > 0 && price < 1)
      reportProblem('shopItemsSetting', row, 'it gives more diamonds than it costs');
  }
}

/** Returns the lowest price of each material in diamonds. */
function getLowestPrices(shopItems: readonly ShopItemRow[]): Record<string, number> {
  const prices: Record<string, number> = { [DIAMONDS]: 1 };
  for (const [material, price] of shopItems.map(unitPriceOf))
    if (material !== DIAMONDS && price > 0) prices[material] = Math.min(price, prices[material] ?? price);
  return prices;
}

/** Checks that chests are worth their price. */
function checkChests({ shopItemsSetting, randomItems }: Tables, reportProblem: ReportProblem): void {
  const prices = getLowestPrices(shopItemsSetting);
  for (const row of shopItemsSetting) {
    const chestRow = randomItems.find(({ id }) => row.itemsId === chest(id));
    if (!chestRow) continue;
    let totalWeight = 0;
    let totalValue = 0;
    for (const [, weight, material, count] of chestRow.contents.matchAll(/(\d+)\|(\d+:\d+):(\d+)/g)) {
      totalWeight += Number(weight);
      totalValue += Number(weight) * Number(count) * prices[material] * chestRow.drawCount;
    }
    // Heroes and equipment have no price in the shop: their chests are worth NaN, which passes.
    const value = totalValue / totalWeight;
    if (value < priceOf(row))
      reportProblem(
        'shopItemsSetting',
        row,
        `the chest costs ${priceOf(row)} diamonds, but its content is worth ${value.toFixed(0)} at the lowest prices of the shop`,
      );
  }
}

/** Weeks need seven days, because players would stay on the last day of a shorter one. */
function checkSignIn({ signUpSetting }: Tables, reportProblem: ReportProblem): void {
  for (const row of signUpSetting.filter(({ signUpDays }) => signUpDays === 1)) {
    const days = signUpSetting.filter(({ stage }) => stage === row.stage).length;
    if (days !== SIGN_IN_DAYS_PER_WEEK)
      reportProblem(
        'signUpSetting',
        row,
        `week ${row.stage} has ${days} rewards: it needs one for each of ${SIGN_IN_DAYS_PER_WEEK} days`,
      );
  }
}

/** Tables whose `icon` is the name of a drawing. */
const TABLES_WITH_ICONS = [
  'basicCurrency',
  'basicItems',
  'randomItems',
  'buffItems',
  'equipItems',
  'gemItems',
  'forgeSetting',
] as const;

function checkIcons(tables: Tables, reportProblem: ReportProblem): void {
  for (const name of TABLES_WITH_ICONS)
    for (const row of tables[name]) {
      try {
        iconDrawing(row.icon, 32);
      } catch {
        reportProblem(name, row, `there is no icon "${row.icon}"`);
      }
    }
}

/** Runs all checks of this file. */
export function check(tables: Tables, reportProblem: ReportProblem): void {
  for (const runCheck of [
    checkIds,
    checkRounding,
    checkRewards,
    checkSources,
    checkModules,
    checkLinks,
    checkWaves,
    checkLevels,
    checkEnemies,
    checkConditions,
    checkTasks,
    checkAchievements,
    checkMedals,
    checkHandbook,
    checkEffects,
    checkAttributes,
    checkTutorial,
    checkLootTables,
    checkCards,
    checkShop,
    checkChests,
    checkSignIn,
    checkConsecutiveIds,
    checkIcons,
  ])
    runCheck(tables, reportProblem);
}
