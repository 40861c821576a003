// The mine: pickaxes regenerate over time, drills and bombs don't. `brokenNum` is the number of hits until a cell breaks, 0
// for holes.

import { getPickaxeRefill } from '../../src/data/economy';
import { MineCaveData } from '../../src/data/featureData';
import { FeatureId } from '../../src/data/features';
import { Chest, Item } from '../../src/data/items';
import { MaterialType } from '../../src/data/materialType';
import { CHEST_CONFIG_ID, getOreReward, isInToolRange, MineTool, VISIBLE_ROWS } from '../../src/data/mine';
import { Mine, type MineCell } from '../../src/data/storedValues';
import { splitList, splitNumbers } from '../../src/data/tables';
import type { RequestContext, TransactionContext } from '../net/requestContext';
import { checkInteger, throwRequestError } from '../net/requestHandler';
import type { Player } from '../player/player';
import { addTaskProgress, TaskType } from './common/counters';
import { countOf, grant, joinRewards, pay } from './common/materials';
import { isFeatureUnlocked, requireFeature } from './common/modules';
import { broadcastNotice, Notice } from './common/notices';
import { pickByWeight } from './common/random';
import { regenerate, spendRegeneratingItem } from './common/regeneration';
import { cellAt, cellsOfChest, createGrid, lastDepthOf, type MineGrid, scrollGrid } from './mineGrid';
import { addOrePoints } from './weekly';

const GOLDEN_CHEST = `${MaterialType.CHEST}:${Chest.gold}:1`;

function gridOf(player: Player): MineGrid {
  return Array.from({ length: VISIBLE_ROWS }, (_, rowIndex) =>
    player.get(Mine.row(rowIndex)).map((cell) => ({ ...cell })),
  );
}
/** Saves the grid. The depth must be set first, because the client needs it to read the rows. */
function saveGrid(player: Player, grid: MineGrid): void {
  player.set(Mine.depth, lastDepthOf(grid));
  grid.forEach((row, rowIndex) => {
    player.set(Mine.row(rowIndex), row);
  });
}
const pickaxeRegeneration = ({ player, now }: RequestContext) => ({
  item: Item.pickaxe,
  storedStartTime: Mine.recoverTime,
  ...getPickaxeRefill(player, now),
});
/** Creates the grid when the mine is unlocked, and restores pickaxes from then on. */
export function updateMine(context: RequestContext): void {
  const { player } = context;
  if (!player.has(Mine.row(0))) {
    if (!isFeatureUnlocked(player, FeatureId.MineCave)) return;
    saveGrid(player, createGrid());
  }
  regenerate(context, pickaxeRegeneration(context));
}
/** Takes a regenerating pickaxe, or a spare one if there is none. */
function spendPickaxe(context: TransactionContext): void {
  if (countOf(context.player, MaterialType.ITEM, Item.pickaxe) > 0)
    spendRegeneratingItem(context, pickaxeRegeneration(context), 1);
  else pay(context, `${MaterialType.ITEM}:${Item.sparePickaxe}:1`);
}

/** True for the lower left of the four cells that a chest covers. The other ones contain soil or ore. */
const isChest = ({ configId }: MineCell): boolean => configId === CHEST_CONFIG_ID;
const formatOre = (cell: MineCell): string => getOreReward(cell)?.bonusToString() ?? '';
/** Opens a chest: removes its cells from the grid, and returns a random reward and the ore below the chest. */
function openChest(grid: MineGrid, chest: MineCell): string[] {
  const solidCells = cellsOfChest(grid, chest).filter(({ brokenNum }) => brokenNum > 0);
  for (const cell of solidCells) cell.brokenNum = 0;
  return [pickByWeight(MineCaveData.treasureConfigs).reward, ...solidCells.map(formatOre)];
}

/** Hits a cell with a pickaxe. Returns the ore if the cell breaks. */
function hitCell(context: TransactionContext, cell: MineCell): string[] {
  if (cell.brokenNum === 0 || isChest(cell)) throwRequestError('nothing to dig');
  spendPickaxe(context);
  cell.brokenNum--;
  if (cell.brokenNum > 0) return [];
  addTaskProgress(context, TaskType.digCells);
  return [formatOre(cell)];
}

/** Places a drill or bomb in a hole. It breaks all cells in its range, and opens the chests that it reaches. */
function blastCells(context: TransactionContext, grid: MineGrid, tool: number, hole: MineCell): string[] {
  if (hole.brokenNum > 0) throwRequestError('needs a hole');
  pay(context, `${MaterialType.ITEM}:${tool === MineTool.MANIS ? Item.drill : Item.bomb}:1`);
  const solidCells = grid.flat().filter((cell) => cell.brokenNum > 0);
  const cellsInRange = solidCells.filter((cell) => isInToolRange(tool, hole, cell, lastDepthOf(grid)));
  addTaskProgress(context, TaskType.digCells, cellsInRange.length);

  const brokenCells = cellsInRange.filter((cell) => !isChest(cell));
  for (const cell of brokenCells) cell.brokenNum = 0;
  // A chest covers four cells, and opens if the tool reaches any of them.
  const hitChests = solidCells
    .filter(isChest)
    .filter((chest) => cellsOfChest(grid, chest).some((cell) => cellsInRange.includes(cell)));
  return [...brokenCells.map(formatOre), ...hitChests.flatMap((chest) => openChest(grid, chest))];
}

/** Uses a tool on a cell and returns the rewards. */
function dig(context: TransactionContext, grid: MineGrid, tool: number, target: MineCell): string[] {
  if (tool === MineTool.GAIN_BOX) {
    if (!isChest(target) || target.brokenNum === 0) throwRequestError('no chest there');
    const isReachable = cellsOfChest(grid, target).some(({ reachable }) => reachable);
    if (!isReachable) throwRequestError('chest is not reachable');
    return openChest(grid, target);
  }
  if (!target.reachable) throwRequestError('cell is not reachable');
  return tool === MineTool.PICKAXE ? hitCell(context, target) : blastCells(context, grid, tool, target);
}

export const mineHandlers = requireFeature(FeatureId.MineCave, {
  MineBlock(context, { type, depth, index }) {
    const { player } = context;
    const grid = gridOf(player);
    const target = cellAt(grid, depth, index) ?? throwRequestError(`no cell ${depth}:${index}`);
    const rewards = dig(context, grid, type, target);
    saveGrid(player, scrollGrid(grid));
    const reward = grant(context, joinRewards(...rewards));
    if (rewards.includes(GOLDEN_CHEST)) broadcastNotice(context, Notice.TREASURE);
    addOrePoints(context, reward);
    return { reward };
  },
  /** Does nothing, because pickaxes are restored before every request. */
  MineCheckAndRewardPickaxe() {},
  MineTakeAdReward(context, { adIndex }) {
    const { player } = context;
    const { advertisementMax, advertisementRestore } = MineCaveData.constantConfig[0];
    const limits = splitNumbers(advertisementMax);
    checkInteger(adIndex, { min: 0, max: limits.length - 1 });
    const watchedAds = player.get(Mine.watchedAdCounts);
    if (watchedAds[adIndex] >= limits[adIndex]) throwRequestError('no more ads today');
    player.set(Mine.watchedAdCounts, watchedAds.with(adIndex, watchedAds[adIndex] + 1));
    return { reward: grant(context, splitList(advertisementRestore)[adIndex]) };
  },
});
