// Gems are stacked by kind and effect. One gem of each stack can be inserted into equipment.

import { EQUIP_GEM_LIMIT, GemData, GemOperation, MAX_MERGE_QUALITY } from '../../src/data/equipData';
import { FeatureId } from '../../src/data/features';
import { MaterialType } from '../../src/data/materialType';
import { Gems, type StoredGem } from '../../src/data/storedValues';
import { throwRequestError } from '../net/requestHandler';
import type { Player } from '../player/player';
import { addGem, drawGemEffect, grant, joinRewards, pay } from './common/materials';
import { requireFeature } from './common/modules';
import { equippedIn } from './equipment';

const formatGems = (type: number, quality: number, count: number): string =>
  `${MaterialType.GEM}:${GemData.gemCfgMap2(type, quality)!.id}:${count}`;

interface GemStack extends StoredGem {
  /** ID of the stack, whereas `mId` is the ID of the kind of gem. */
  gId: number;
  type: number;
  quality: number;
  /** Number of gems that aren't inserted. */
  unusedCount: number;
}
function stacksOf(player: Player): GemStack[] {
  return player.entries(Gems).map(([gId, gem]) => {
    const { type, quality } = GemData.getBasicCfgs(gem.mId)!;
    return { ...gem, gId, type, quality, unusedCount: gem.count - (gem.wearFlag ? 1 : 0) };
  });
}
function requireStack(player: Player, gId: number): GemStack {
  return stacksOf(player).find((stack) => stack.gId === gId) ?? throwRequestError(`no gem ${gId}`);
}
function updateGem(player: Player, gId: number, values: Partial<StoredGem>): void {
  player.set(Gems.byId(gId), { ...player.get(Gems.byId(gId))!, ...values });
}
function removeGems(player: Player, gId: number, count: number): void {
  const gem = player.get(Gems.byId(gId))!;
  if (gem.count === count) player.set(Gems.byId(gId), null);
  else updateGem(player, gId, { count: gem.count - count });
}

function insertGem(player: Player, gem: GemStack): void {
  if (gem.wearFlag) throwRequestError(`gem ${gem.gId} is already inserted`);
  if (!equippedIn(player, gem.type)) throwRequestError(`no equipment for gem ${gem.gId}`);
  const insertedGems = stacksOf(player).filter(({ type, wearFlag }) => type === gem.type && wearFlag);
  if (insertedGems.length >= EQUIP_GEM_LIMIT) throwRequestError('no free slot');
  if (insertedGems.some(({ entryId }) => entryId === gem.entryId)) throwRequestError('duplicate effect');
  updateGem(player, gem.gId, { wearFlag: 1 });
}

/** Takes unused gems from these stacks. */
function takeGems(player: Player, stacks: readonly GemStack[], count: number): void {
  let missingCount = count;
  for (const { gId, unusedCount } of stacks) {
    const takenCount = Math.min(unusedCount, missingCount);
    if (takenCount > 0) removeGems(player, gId, takenCount);
    missingCount -= takenCount;
  }
}
/**
 * Merges several gems of the same type and quality into one of the next quality, and continues with the results. Returns
 * the new gems that aren't merged again. For example, 21 gems become 7 of the next quality, and 6 of those become 2 of the
 * one after it.
 */
function mergeGems(player: Player, stacks: readonly GemStack[], type: number): string[] {
  const { gemCombineCount: mergeSize } = GemData.defaultCfg;
  const rewards: string[] = [];
  /** New gems of the current quality. */
  let newCount = 0;
  for (let quality = 1; quality <= MAX_MERGE_QUALITY; quality++) {
    const candidates = stacks.filter((gem) => gem.type === type && gem.quality === quality);
    const ownedCount = candidates.reduce((sum, { unusedCount }) => sum + unusedCount, 0);
    const mergeCount = Math.floor((ownedCount + newCount) / mergeSize);
    const usedCount = mergeCount * mergeSize;
    // New gems are used before owned ones.
    const remainingNewCount = newCount - usedCount;
    if (remainingNewCount > 0) rewards.push(formatGems(type, quality, remainingNewCount));
    else takeGems(player, candidates, usedCount - newCount);
    newCount = mergeCount;
  }
  if (newCount > 0) rewards.push(formatGems(type, MAX_MERGE_QUALITY + 1, newCount));
  return rewards;
}

export const gemHandlers = requireFeature(FeatureId.RoleGem, {
  GemEquip({ player }, { gemId, opFlag, exchangeGemId }) {
    const gem = requireStack(player, gemId);
    switch (opFlag) {
      case GemOperation.insert:
        insertGem(player, gem);
        break;
      case GemOperation.remove:
        if (!gem.wearFlag) throwRequestError(`gem ${gemId} is not inserted`);
        updateGem(player, gemId, { wearFlag: 0 });
        break;
      case GemOperation.replace: {
        const previousGem = requireStack(player, exchangeGemId);
        if (!previousGem.wearFlag || previousGem.type !== gem.type)
          throwRequestError(`gem ${exchangeGemId} can't be replaced`);
        updateGem(player, exchangeGemId, { wearFlag: 0 });
        insertGem(player, gem);
        break;
      }
      case GemOperation.lock:
        updateGem(player, gemId, { lockFlag: 1 });
        break;
      case GemOperation.unlock:
        updateGem(player, gemId, { lockFlag: 0 });
        break;
      default:
        throwRequestError(`no operation ${opFlag}`);
    }
  },

  GemCombine(context) {
    const { player } = context;
    const stacks = stacksOf(player).filter(({ lockFlag, unusedCount }) => !lockFlag && unusedCount > 0);
    const types = [...new Set(GemData.gemBasicCfgs.map((row) => row.type))];
    const rewards = types.flatMap((type) => mergeGems(player, stacks, type));
    return { rewards: grant(context, joinRewards(...rewards)) };
  },

  GemRefine(context, { gemId }) {
    const { player } = context;
    const gem = requireStack(player, gemId);
    if (gem.quality < GemData.defaultCfg.refineQuality || gem.lockFlag || gem.unusedCount === 0)
      throwRequestError(`gem ${gemId} can't be refined`);
    pay(context, GemData.getBasicCfgs(gem.mId)!.refineCost);
    const entryId = drawGemEffect(gem.mId);
    removeGems(player, gemId, 1);
    return { gemId: addGem(player, gem.mId, entryId, 1), entryId };
  },
  GemCheck({ player }, { gemId }) {
    requireStack(player, gemId);
    updateGem(player, gemId, { newFlag: 0 });
  },
});
