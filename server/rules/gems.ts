// Gems: stacks of one kind and effect; one of each stack can sit in what the player wears.

import { type GemCell, Gems } from '../../src/data/cells';
import { EQUIP_GEM_LIMIT, GemData, GemUse, TOP_MERGED_GEM } from '../../src/data/equipData';
import { ModuleId } from '../../src/data/features';
import { refuse } from '../net/rules';
import type { Player } from '../player/player';
import { addGem, drawEntry, give, joinRewards, pay } from './common/materials';
import { behind } from './common/modules';
import { wornIn } from './equipment';

const gemOf = (type: number, quality: number): number => GemData.gemCfgMap2(type, quality)!.id;

interface Stack extends GemCell {
  gId: number;
  type: number;
  quality: number;
  /** How many of the stack sit in no piece of equipment. */
  free: number;
}
function stacks(player: Player): Stack[] {
  return player.all(Gems).map(([gId, gem]) => {
    const { type, quality } = GemData.getBasicCfgs(gem.mId)!;
    return { ...gem, gId, type, quality, free: gem.count - (gem.wearFlag ? 1 : 0) };
  });
}
function requireStack(player: Player, gId: number): Stack {
  return stacks(player).find((each) => each.gId === gId) ?? refuse(`no gem ${gId}`);
}
function change(player: Player, gId: number, values: Partial<GemCell>): void {
  player.set(Gems.at(gId), { ...player.get(Gems.at(gId))!, ...values });
}
function takeAway(player: Player, gId: number, count: number): void {
  const gem = player.get(Gems.at(gId))!;
  if (gem.count === count) player.set(Gems.at(gId), null);
  else change(player, gId, { count: gem.count - count });
}

function putIn(player: Player, gem: Stack): void {
  const inlaid = stacks(player).filter(({ type, wearFlag }) => type === gem.type && wearFlag);
  if (gem.wearFlag || !wornIn(player, gem.type)) refuse(`gem ${gem.gId} has no place`);
  if (inlaid.length >= EQUIP_GEM_LIMIT || inlaid.some(({ entryId }) => entryId === gem.entryId))
    refuse('no free place, or the same effect twice');
  change(player, gem.gId, { wearFlag: 1 });
}

export const gemRules = behind(ModuleId.RoleGem, {
  GemEquip({ player }, { gemId, opFlag, exchangeGemId }) {
    const gem = requireStack(player, gemId);
    if (opFlag === GemUse.takeOut) {
      if (!gem.wearFlag) refuse(`gem ${gemId} is not inlaid`);
      change(player, gemId, { wearFlag: 0 });
    } else if (opFlag === GemUse.putIn) putIn(player, gem);
    else if (opFlag === GemUse.lock) change(player, gemId, { lockFlag: 1 });
    else if (opFlag === GemUse.unlock) change(player, gemId, { lockFlag: 0 });
    else if (opFlag === GemUse.replace) {
      const old = requireStack(player, exchangeGemId);
      if (!old.wearFlag || old.type !== gem.type) refuse(`gem ${exchangeGemId} can't be replaced`);
      change(player, exchangeGemId, { wearFlag: 0 });
      putIn(player, gem);
    } else refuse(`no operation ${opFlag}`);
  },

  /** Three of a kind make one of the next quality, and those go on at once. */
  GemCombine(turn) {
    const { player } = turn;
    const { gemCombineCount: needed } = GemData.defaultCfg;
    const all = stacks(player).filter(({ lockFlag, free }) => !lockFlag && free > 0);
    const rewards: string[] = [];
    for (const type of new Set(GemData.gemBasicCfgs.map((row) => row.type))) {
      let merged = 0;
      for (let quality = 1; quality <= TOP_MERGED_GEM; quality++) {
        const own = all.filter((gem) => gem.type === type && gem.quality === quality);
        const times = Math.floor((own.reduce((sum, { free }) => sum + free, 0) + merged) / needed);
        let used = times * needed;
        const fromBelow = Math.min(merged, used);
        used -= fromBelow;
        if (merged > fromBelow) rewards.push(`11:${gemOf(type, quality)}:${merged - fromBelow}`);
        for (const { gId, free } of own) {
          const taken = Math.min(free, used);
          if (taken > 0) takeAway(player, gId, taken);
          used -= taken;
        }
        merged = times;
      }
      if (merged > 0) rewards.push(`11:${gemOf(type, TOP_MERGED_GEM + 1)}:${merged}`);
    }
    return { rewards: give(turn, joinRewards(...rewards)) };
  },

  GemRefine(turn, { gemId }) {
    const { player } = turn;
    const gem = requireStack(player, gemId);
    if (gem.quality < GemData.defaultCfg.refineQuality || gem.lockFlag || gem.free === 0)
      refuse(`gem ${gemId} can't be washed`);
    pay(turn, GemData.getBasicCfgs(gem.mId)!.refineCost);
    const entryId = drawEntry(gem.mId);
    takeAway(player, gemId, 1);
    return { gemId: addGem(player, gem.mId, entryId, 1), entryId };
  },
  GemCheck({ player }, { gemId }) {
    requireStack(player, gemId);
    change(player, gemId, { newFlag: 0 });
  },
});
