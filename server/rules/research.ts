// The furnace: one research at a time in each of its two branches.

import type { FeatureId } from '../../src/base/ids';
import { FurnaceData } from '../../src/game/data/featureData';
import { ModuleId } from '../../src/game/data/features';
import { numbersOf, partsOf } from '../../src/game/data/tables';
import { checkCount, type Rules, refuse } from '../net/rules';
import type { Turn } from '../net/turn';
import type { Player } from '../player/player';
import { Cell } from './ground/cells';
import { countTask, TaskType } from './ground/counters';
import { Effect, researchCosts, researchEffect } from './ground/economy';
import { pay } from './ground/materials';
import { requireOpen } from './ground/modules';

const MODULES: Record<number, FeatureId> = { 1: ModuleId.FurnaceEco, 2: ModuleId.FurnaceBattle };
/** Cells with the running research and its end, by branch. */
const BRANCHES: Record<number, { running: number; end: number }> = {
  1: { running: 1, end: 2 },
  2: { running: 4, end: 5 },
};
const VIDEOS = 3;
const MINUTE_MS = 60_000;
/** What one video takes off. */
const VIDEO_MS = 30 * MINUTE_MS;
/** The client's clock may be a little ahead. */
const EARLY_MS = 1000;

const levelOf = (player: Player, id: number): number => player.get(Cell.RESEARCH_LEVEL, id, 0);

function isUnlocked(player: Player, id: number): boolean {
  return numbersOf(FurnaceData.getFurnaceConfigById(id)?.preconditions).every(
    (before) =>
      levelOf(player, before) >= (FurnaceData.getFurnaceConfigById(before)?.stage ?? 0) &&
      isUnlocked(player, before),
  );
}

function finishDue(turn: Turn): void {
  const { player, now } = turn;
  for (const { running, end } of Object.values(BRANCHES)) {
    const id = player.get(Cell.RESEARCH, running, -1);
    if (id === -1 || player.get(Cell.RESEARCH, end, 0) > now + EARLY_MS) continue;
    player.set(Cell.RESEARCH_LEVEL, id, levelOf(player, id) + 1);
    player.set(Cell.RESEARCH, running, -1);
    player.set(Cell.RESEARCH, end, 0);
    countTask(turn, TaskType.research);
  }
}

export const researchRules: Rules = {
  ForgeUpgradeTechnology(turn, { techId }) {
    const { player, now } = turn;
    finishDue(turn);
    const row = FurnaceData.getFurnaceConfigById(techId) ?? refuse(`no research ${techId}`);
    requireOpen(player, MODULES[row.talentType]);
    const { running, end } = BRANCHES[row.talentType];
    const level = levelOf(player, techId);
    if (player.get(Cell.RESEARCH, running, -1) !== -1) refuse('another research is running');
    if (level >= row.stage || !isUnlocked(player, techId)) refuse(`research ${techId} can't go on`);
    pay(turn, partsOf(row.cost)[level]);
    const speed = 1 + researchEffect(player, Effect.RESEARCH_SPEED) / 10000;
    player.set(Cell.RESEARCH, running, techId);
    player.set(Cell.RESEARCH, end, Math.round(now + (numbersOf(row.costTime)[level] * MINUTE_MS) / speed));
  },

  ForgeUpgradeSpeedUp(turn, { opType, technologyType }) {
    const { player, now } = turn;
    const { running, end } = BRANCHES[checkCount(technologyType, 2)];
    if (player.get(Cell.RESEARCH, running, -1) === -1) refuse('no research is running');
    const left = player.get(Cell.RESEARCH, end, 0) - now;
    const { diamondsAMinute, videosADay } = researchCosts();
    if (checkCount(opType, 1, 0) === 1) {
      pay(turn, `1:2:${diamondsAMinute * Math.max(0, Math.ceil(left / MINUTE_MS))}`);
      player.set(Cell.RESEARCH, end, now);
    } else {
      const watched = player.get(Cell.RESEARCH, VIDEOS, 0);
      if (watched >= videosADay) refuse('no more videos today');
      player.set(Cell.RESEARCH, VIDEOS, watched + 1);
      player.set(Cell.RESEARCH, end, now + Math.max(0, left - VIDEO_MS));
    }
    finishDue(turn);
  },
  ForgeUpgradeEnd: finishDue,
};
