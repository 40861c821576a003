// The mine: pickaxes regenerate over time, drills and bombs don't.

import { randByWeight } from '../../src/base/randomUtil';
import { getPickaxeRefill } from '../../src/data/economy';
import { MineCaveData } from '../../src/data/featureData';
import { ModuleId } from '../../src/data/features';
import { Chest, Item } from '../../src/data/items';
import { MaterialType } from '../../src/data/materialType';
import { BOX_CONFIG_ID, getOreReward, isInToolRange, MineTool, VISIBLE_LINES } from '../../src/data/mine';
import { Mine, type MineCell } from '../../src/data/storedValues';
import { splitList, splitNumbers } from '../../src/data/tables';
import type { RequestContext, TransactionContext } from '../net/requestContext';
import { checkInteger, throwRequestError } from '../net/rules';
import type { Player } from '../player/player';
import { addTaskProgress, TaskType } from './common/counters';
import { countOf, grant, joinRewards, pay } from './common/materials';
import { isOpen, requireFeature } from './common/modules';
import { broadcastNotice, Notice } from './common/notices';
import { regenerate, spendRegeneratingItem } from './common/regeneration';
import { cellAt, cellsOfBox, createField, type MineField, scrollField } from './mineField';
import { addOrePoints } from './weekly';

const GOLDEN_BOX = `${MaterialType.CHEST}:${Chest.gold}:1`;

function mineFieldOf(player: Player): MineField {
  return Array.from({ length: VISIBLE_LINES }, (_, lineIndex) =>
    player.get(Mine.line(lineIndex)).map((cell) => ({ ...cell })),
  );
}
/** Saves the field. The depth must be set first, because the client needs it to read the lines. */
function saveMineField(player: Player, field: MineField): void {
  player.set(Mine.depth, field.at(-1)![0].depth);
  field.forEach((line, lineIndex) => {
    player.set(Mine.line(lineIndex), line);
  });
}
const pickaxeRegeneration = ({ player, now }: RequestContext) => ({
  item: Item.pickaxe,
  storedStartTime: Mine.recoverTime,
  ...getPickaxeRefill(player, now),
});
/** Creates the field when the mine is unlocked, and restores pickaxes from then on. */
export function updateMine(context: RequestContext): void {
  const { player } = context;
  if (!player.has(Mine.line(0))) {
    if (!isOpen(player, ModuleId.MineCave)) return;
    saveMineField(player, createField());
  }
  regenerate(context, pickaxeRegeneration(context));
}
/** Takes a regenerating pickaxe, or a spare one if there is none. */
function spendPickaxe(context: TransactionContext): void {
  if (countOf(context.player, MaterialType.ITEM, Item.pickaxe) > 0)
    spendRegeneratingItem(context, pickaxeRegeneration(context), 1);
  else pay(context, `${MaterialType.ITEM}:${Item.sparePickaxe}:1`);
}

const formatOre = (cell: MineCell): string => getOreReward(cell)?.bonusToString() ?? '';
/** Opens a box: removes its cells from the field, and returns a random reward. */
function openBox(field: MineField, box: MineCell): string {
  for (const cell of cellsOfBox(field, box)) cell.brokenNum = 0;
  const rows = MineCaveData.treasureConfigs;
  const index = randByWeight(
    rows.map(({ weight }) => weight),
    Math.random,
  );
  return rows[index].reward;
}

/**
 * Uses a tool and returns the rewards. Pickaxes hit a single cell. Drills and bombs are placed in a hole, and open all
 * cells in their range. `brokenNum` is the number of hits that a cell still needs, so holes have 0.
 */
function dig(context: TransactionContext, field: MineField, tool: number, target: MineCell): string[] {
  const isHole = target.brokenNum === 0;
  if (!target.reachable) throwRequestError('cell is not reachable');
  if (tool === MineTool.PICKAXE) {
    if (isHole || target.configId === BOX_CONFIG_ID) throwRequestError('nothing to dig');
    spendPickaxe(context);
    target.brokenNum--;
    if (target.brokenNum > 0) return [];
    addTaskProgress(context, TaskType.dig);
    return [formatOre(target)];
  }
  if (!isHole) throwRequestError('needs a hole');
  const isDrill = tool === MineTool.MANIS;
  pay(context, `${MaterialType.ITEM}:${isDrill ? Item.drill : Item.bomb}:1`);
  const lastDepth = field.at(-1)![0].depth;
  const cells = field
    .flat()
    .filter((cell) => cell.brokenNum > 0 && isInToolRange(tool, target, cell, lastDepth));
  addTaskProgress(context, TaskType.dig, cells.length);
  const boxes = field.flat().filter((cell) => cell.configId === BOX_CONFIG_ID && cell.brokenNum > 0);
  const rewards = cells.filter(({ configId }) => configId !== BOX_CONFIG_ID).map(formatOre);
  for (const cell of cells) if (cell.configId !== BOX_CONFIG_ID) cell.brokenNum = 0;
  // A box covers four cells, and opens if the tool reaches any of them.
  for (const box of boxes)
    if (cellsOfBox(field, box).some((cell) => cells.includes(cell))) rewards.push(openBox(field, box));
  return rewards;
}

export const mineHandlers = requireFeature(ModuleId.MineCave, {
  MineBlock(context, { type, depth, index }) {
    const { player } = context;
    const field = mineFieldOf(player);
    const target = cellAt(field, depth, index) ?? throwRequestError(`no cell ${depth}:${index}`);
    let rewards: string[];
    if (type === MineTool.GAIN_BOX) {
      if (target.configId !== BOX_CONFIG_ID || target.brokenNum === 0) throwRequestError('no box there');
      if (!cellsOfBox(field, target).some(({ reachable }) => reachable))
        throwRequestError('box is not reachable');
      rewards = [openBox(field, target)];
    } else rewards = dig(context, field, type, target);
    saveMineField(player, scrollField(field));
    const reward = grant(context, joinRewards(...rewards));
    if (rewards.includes(GOLDEN_BOX)) broadcastNotice(context, Notice.TREASURE);
    addOrePoints(context, reward);
    return { reward };
  },
  /** Does nothing, because pickaxes are restored before every request. */
  MineCheckAndRewardPickaxe() {},
  MineTakeAdReward(context, { adIndex }) {
    const { player } = context;
    const { advertisementMax, advertisementRestore } = MineCaveData.constantConfig[0];
    const limits = splitNumbers(advertisementMax);
    checkInteger(adIndex, limits.length - 1, 0);
    const watchedAds = player.get(Mine.ads);
    if (watchedAds[adIndex] >= limits[adIndex]) throwRequestError('no more ads today');
    player.set(Mine.ads, watchedAds.with(adIndex, watchedAds[adIndex] + 1));
    return { reward: grant(context, splitList(advertisementRestore)[adIndex]) };
  },
});
