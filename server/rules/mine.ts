// The mine: picks come back with time, drills and bombs are rare.

import { randByWeight } from '../../src/base/randomUtil';
import { Mine, type MineCell } from '../../src/data/cells';
import { picksOf } from '../../src/data/economy';
import { MineCaveData } from '../../src/data/featureData';
import { ModuleId } from '../../src/data/features';
import { Chest, Item } from '../../src/data/items';
import { MaterialType } from '../../src/data/materialType';
import { BOX, MINE_LINES, MineTool, oreOf, reaches } from '../../src/data/mine';
import { numbersOf, partsOf } from '../../src/data/tables';
import { checkCount, refuse } from '../net/rules';
import type { Deal, Turn } from '../net/turn';
import type { Player } from '../player/player';
import { countTask, TaskType } from './common/counters';
import { countOf, give, joinRewards, pay } from './common/materials';
import { behind, isOpen } from './common/modules';
import { announce, Notice } from './common/notices';
import { refill, takeFrom } from './common/pots';
import { cellAt, type Field, newField, settle, underBox } from './mineField';
import { scoreOre } from './weekly';

const GOLDEN_BOX = `${MaterialType.CHEST}:${Chest.gold}:1`;

function fieldOf(player: Player): Field {
  return Array.from({ length: MINE_LINES }, (_, k) => player.get(Mine.line(k)).map((cell) => ({ ...cell })));
}
/** Stores the field. The client has to hear the depth before the lines. */
function keep(player: Player, field: Field): void {
  player.set(Mine.depth, field.at(-1)![0].depth);
  field.forEach((line, k) => {
    player.set(Mine.line(k), line);
  });
}
const potOf = ({ player, now }: Turn) => ({
  item: Item.pick,
  since: Mine.recoverTime,
  ...picksOf(player, now),
});
/** Picks come back from the moment on that the mine is open, whether the player looks into it or not. */
export function openMine(turn: Turn): void {
  const { player } = turn;
  if (!player.has(Mine.line(0))) {
    if (!isOpen(player, ModuleId.MineCave)) return;
    keep(player, newField());
  }
  refill(turn, potOf(turn));
}
function usePick(turn: Deal): void {
  if (countOf(turn.player, MaterialType.ITEM, Item.pick) > 0) takeFrom(turn, potOf(turn), 1);
  else pay(turn, `${MaterialType.ITEM}:${Item.sparePick}:1`);
}

const oreText = (cell: MineCell): string => oreOf(cell)?.bonusToString() ?? '';
function openBox(field: Field, box: MineCell): string {
  for (const cell of underBox(field, box)) cell.brokenNum = 0;
  const rows = MineCaveData.treasureConfigs;
  const drawn = randByWeight(
    rows.map(({ weight }) => weight),
    Math.random,
  );
  return rows[drawn].reward;
}

function dig(turn: Deal, field: Field, tool: number, at: MineCell): string[] {
  const isHole = at.brokenNum === 0;
  if (!at.reachable) refuse('no way there');
  if (tool === MineTool.PICKAXE) {
    if (isHole || at.configId === BOX) refuse('nothing to dig');
    usePick(turn);
    at.brokenNum--;
    if (at.brokenNum > 0) return [];
    countTask(turn, TaskType.dig);
    return [oreText(at)];
  }
  if (!isHole) refuse('needs a hole');
  pay(turn, `${MaterialType.ITEM}:${tool === MineTool.MANIS ? Item.drill : Item.bomb}:1`);
  const last = field.at(-1)![0].depth;
  const cells = field.flat().filter((cell) => cell.brokenNum > 0 && reaches(tool, at, cell, last));
  countTask(turn, TaskType.dig, cells.length);
  const boxes = field.flat().filter((cell) => cell.configId === BOX && cell.brokenNum > 0);
  const rewards = cells.filter(({ configId }) => configId !== BOX).map(oreText);
  for (const cell of cells) if (cell.configId !== BOX) cell.brokenNum = 0;
  for (const box of boxes)
    if (underBox(field, box).some((cell) => cells.includes(cell))) rewards.push(openBox(field, box));
  return rewards;
}

export const mineRules = behind(ModuleId.MineCave, {
  MineBlock(turn, { type, depth, index }) {
    const { player } = turn;
    const field = fieldOf(player);
    const at = cellAt(field, depth, index) ?? refuse(`no cell ${depth}:${index}`);
    let rewards: string[];
    if (type === MineTool.GAIN_BOX) {
      if (at.configId !== BOX || at.brokenNum === 0) refuse('no box there');
      if (!underBox(field, at).some(({ reachable }) => reachable)) refuse('no way to the box');
      rewards = [openBox(field, at)];
    } else rewards = dig(turn, field, type, at);
    keep(player, settle(field));
    const reward = give(turn, joinRewards(...rewards));
    if (rewards.includes(GOLDEN_BOX)) announce(turn, Notice.TREASURE);
    scoreOre(turn, reward);
    return { reward };
  },
  /** Nothing is left to do: picks that time has brought back are added before every request. */
  MineCheckAndRewardPickaxe() {},
  MineTakeAdReward(turn, { adIndex }) {
    const { player } = turn;
    const { advertisementMax, advertisementRestore } = MineCaveData.constantConfig[0];
    const limits = numbersOf(advertisementMax);
    checkCount(adIndex, limits.length - 1, 0);
    const used = player.get(Mine.ads);
    if (used[adIndex] >= limits[adIndex]) refuse('no more videos today');
    player.set(Mine.ads, used.with(adIndex, used[adIndex] + 1));
    return { reward: give(turn, partsOf(advertisementRestore)[adIndex]) };
  },
});
