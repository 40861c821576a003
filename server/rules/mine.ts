// The mine: picks come back with time, drills and bombs are rare.

import { randByWeight } from '../../src/base/randomUtil';
import { Mine, type MineCell } from '../../src/data/cells';
import { pickaxeRefill } from '../../src/data/economy';
import { MineCaveData } from '../../src/data/featureData';
import { ModuleId } from '../../src/data/features';
import { Chest, Item } from '../../src/data/items';
import { MaterialType } from '../../src/data/materialType';
import { BOX_CONFIG_ID, isInToolRange, MineTool, oreReward, VISIBLE_LINES } from '../../src/data/mine';
import { splitList, splitNumbers } from '../../src/data/tables';
import type { RequestContext, TransactionContext } from '../net/requestContext';
import { checkCount, refuse } from '../net/rules';
import type { Player } from '../player/player';
import { countTask, TaskType } from './common/counters';
import { countOf, grant, joinRewards, pay } from './common/materials';
import { isOpen, requireFeature } from './common/modules';
import { broadcastNotice, Notice } from './common/notices';
import { regenerate, spendRegeneratingItem } from './common/regeneration';
import { cellAt, cellsOfBox, type Field, newField, scrollField } from './mineField';
import { scoreOre } from './weekly';

const GOLDEN_BOX = `${MaterialType.CHEST}:${Chest.gold}:1`;

function fieldOf(player: Player): Field {
  return Array.from({ length: VISIBLE_LINES }, (_, k) =>
    player.get(Mine.line(k)).map((cell) => ({ ...cell })),
  );
}
/** Stores the field. The client has to hear the depth before the lines. */
function saveField(player: Player, field: Field): void {
  player.set(Mine.depth, field.at(-1)![0].depth);
  field.forEach((line, k) => {
    player.set(Mine.line(k), line);
  });
}
const pickaxeRegeneration = ({ player, now }: RequestContext) => ({
  item: Item.pick,
  since: Mine.recoverTime,
  ...pickaxeRefill(player, now),
});
/** Picks come back from the moment on that the mine is open, whether the player looks into it or not. */
export function updateMine(context: RequestContext): void {
  const { player } = context;
  if (!player.has(Mine.line(0))) {
    if (!isOpen(player, ModuleId.MineCave)) return;
    saveField(player, newField());
  }
  regenerate(context, pickaxeRegeneration(context));
}
function usePick(context: TransactionContext): void {
  if (countOf(context.player, MaterialType.ITEM, Item.pick) > 0)
    spendRegeneratingItem(context, pickaxeRegeneration(context), 1);
  else pay(context, `${MaterialType.ITEM}:${Item.sparePick}:1`);
}

const oreText = (cell: MineCell): string => oreReward(cell)?.bonusToString() ?? '';
function openBox(field: Field, box: MineCell): string {
  for (const cell of cellsOfBox(field, box)) cell.brokenNum = 0;
  const rows = MineCaveData.treasureConfigs;
  const drawn = randByWeight(
    rows.map(({ weight }) => weight),
    Math.random,
  );
  return rows[drawn].reward;
}

function dig(context: TransactionContext, field: Field, tool: number, at: MineCell): string[] {
  const isHole = at.brokenNum === 0;
  if (!at.reachable) refuse('no way there');
  if (tool === MineTool.PICKAXE) {
    if (isHole || at.configId === BOX_CONFIG_ID) refuse('nothing to dig');
    usePick(context);
    at.brokenNum--;
    if (at.brokenNum > 0) return [];
    countTask(context, TaskType.dig);
    return [oreText(at)];
  }
  if (!isHole) refuse('needs a hole');
  pay(context, `${MaterialType.ITEM}:${tool === MineTool.MANIS ? Item.drill : Item.bomb}:1`);
  const last = field.at(-1)![0].depth;
  const cells = field.flat().filter((cell) => cell.brokenNum > 0 && isInToolRange(tool, at, cell, last));
  countTask(context, TaskType.dig, cells.length);
  const boxes = field.flat().filter((cell) => cell.configId === BOX_CONFIG_ID && cell.brokenNum > 0);
  const rewards = cells.filter(({ configId }) => configId !== BOX_CONFIG_ID).map(oreText);
  for (const cell of cells) if (cell.configId !== BOX_CONFIG_ID) cell.brokenNum = 0;
  for (const box of boxes)
    if (cellsOfBox(field, box).some((cell) => cells.includes(cell))) rewards.push(openBox(field, box));
  return rewards;
}

export const mineRules = requireFeature(ModuleId.MineCave, {
  MineBlock(context, { type, depth, index }) {
    const { player } = context;
    const field = fieldOf(player);
    const at = cellAt(field, depth, index) ?? refuse(`no cell ${depth}:${index}`);
    let rewards: string[];
    if (type === MineTool.GAIN_BOX) {
      if (at.configId !== BOX_CONFIG_ID || at.brokenNum === 0) refuse('no box there');
      if (!cellsOfBox(field, at).some(({ reachable }) => reachable)) refuse('no way to the box');
      rewards = [openBox(field, at)];
    } else rewards = dig(context, field, type, at);
    saveField(player, scrollField(field));
    const reward = grant(context, joinRewards(...rewards));
    if (rewards.includes(GOLDEN_BOX)) broadcastNotice(context, Notice.TREASURE);
    scoreOre(context, reward);
    return { reward };
  },
  /** Nothing is left to do: picks that time has brought back are added before every request. */
  MineCheckAndRewardPickaxe() {},
  MineTakeAdReward(context, { adIndex }) {
    const { player } = context;
    const { advertisementMax, advertisementRestore } = MineCaveData.constantConfig[0];
    const limits = splitNumbers(advertisementMax);
    checkCount(adIndex, limits.length - 1, 0);
    const used = player.get(Mine.ads);
    if (used[adIndex] >= limits[adIndex]) refuse('no more videos today');
    player.set(Mine.ads, used.with(adIndex, used[adIndex] + 1));
    return { reward: grant(context, splitList(advertisementRestore)[adIndex]) };
  },
});
