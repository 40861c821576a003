// Research in the furnace. Each of the two branches runs one research project at a time.

import { MINUTE_MS } from '../../src/base/dateUtil';
import { getResearchMs } from '../../src/data/economy';
import { FurnaceData } from '../../src/data/featureData';
import { FeatureId } from '../../src/data/features';
import { diamonds } from '../../src/data/items';
import { ResearchBranch } from '../../src/data/research';
import { Research, ResearchLevels } from '../../src/data/storedValues';
import { splitList } from '../../src/data/tables';
import type { RequestContext } from '../net/requestContext';
import { type RequestHandlers, throwRequestError } from '../net/requestHandler';
import type { Player } from '../player/player';
import { addTaskProgress, TaskType } from './common/counters';
import { pay } from './common/materials';
import { requireFeatureUnlocked } from './common/modules';

const FEATURE_BY_BRANCH: Record<number, FeatureId> = {
  [ResearchBranch.economy]: FeatureId.FurnaceEco,
  [ResearchBranch.battle]: FeatureId.FurnaceBattle,
};
const BRANCHES = Object.values(ResearchBranch);
/** Value of `Research.running` while a branch is idle. */
const NO_RESEARCH = -1;
/** Time saved by a rewarded ad. */
const AD_SPEEDUP_MS = 30 * MINUTE_MS;
/** The client's clock may be slightly ahead. */
const CLOCK_TOLERANCE_MS = 1000;

const levelOf = (player: Player, id: number): number => player.get(ResearchLevels.byId(id));

/** Returns true if all required research has its highest level, `stage`, and is itself unlocked. */
function isUnlocked(player: Player, id: number): boolean {
  // "id:level#id:level". The levels are optional, and unused.
  const conditions = splitList(FurnaceData.getFurnaceConfigById(id)?.preconditions);
  return conditions.every((condition) => {
    const requiredId = Number(condition.split(':')[0]);
    const highestLevel = FurnaceData.getFurnaceConfigById(requiredId)?.stage ?? 0;
    return levelOf(player, requiredId) >= highestLevel && isUnlocked(player, requiredId);
  });
}

/** Raises the levels of research whose time is over. */
function finishDueResearch(context: RequestContext): void {
  const { player, now } = context;
  for (const branch of BRANCHES) {
    const id = player.get(Research.running(branch));
    if (id === NO_RESEARCH || player.get(Research.finishTime(branch)) > now + CLOCK_TOLERANCE_MS) continue;
    player.set(ResearchLevels.byId(id), levelOf(player, id) + 1);
    player.set(Research.running(branch), NO_RESEARCH);
    player.set(Research.finishTime(branch), 0);
    addTaskProgress(context, TaskType.research);
  }
}

export const researchHandlers = {
  ForgeUpgradeTechnology(context, { techId }) {
    const { player, now } = context;
    finishDueResearch(context);
    const row = FurnaceData.getFurnaceConfigById(techId) ?? throwRequestError(`no research ${techId}`);
    const branch = row.talentType;
    requireFeatureUnlocked(player, FEATURE_BY_BRANCH[branch]);
    const level = levelOf(player, techId);
    if (player.get(Research.running(branch)) !== NO_RESEARCH)
      throwRequestError('another research is running');
    if (level >= row.stage || !isUnlocked(player, techId))
      throwRequestError(`research ${techId} can't be upgraded`);
    pay(context, splitList(row.cost)[level]);
    player.set(Research.running(branch), techId);
    player.set(Research.finishTime(branch), Math.round(now + getResearchMs(player, techId, now)));
  },

  /** Finishes the running research for diamonds, or shortens it after a rewarded ad. */
  ForgeUpgradeSpeedUp(context, { opType, technologyType: branch }) {
    const { player, now } = context;
    if (player.get(Research.running(branch)) === NO_RESEARCH) throwRequestError('no research is running');
    const finishTime = player.get(Research.finishTime(branch));
    const { forgeSpeedCost, freeAdTimes } = FurnaceData.basicConfig;
    const paysDiamonds = opType === 1;
    if (paysDiamonds) {
      const remainingMinutes = Math.max(0, Math.ceil((finishTime - now) / MINUTE_MS));
      pay(context, diamonds(forgeSpeedCost * remainingMinutes));
      player.set(Research.finishTime(branch), now);
    } else {
      const watchedAds = player.get(Research.watchedAdCount);
      if (watchedAds >= freeAdTimes) throwRequestError('no more ads today');
      player.set(Research.watchedAdCount, watchedAds + 1);
      player.set(Research.finishTime(branch), finishTime - AD_SPEEDUP_MS);
    }
    finishDueResearch(context);
  },
  ForgeUpgradeEnd: finishDueResearch,
} satisfies RequestHandlers;
