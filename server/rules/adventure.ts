// Outposts produce items while the player is away. Heroes in their slots increase the output.

import { MINUTE_MS } from '../../src/base/dateUtil';
import type { DeepReadonly } from '../../src/base/ids';
import {
  AdventureData,
  DispatchOperation,
  type OutpostInfo,
  OutpostRequirement,
  VentureType,
} from '../../src/data/adventureData';
import { getOutputBreakdown, getOutputRate } from '../../src/data/economy';
import { getReachedLevel } from '../../src/data/levelData';
import { Outposts, PlayerValues } from '../../src/data/storedValues';
import { splitList } from '../../src/data/tables';
import type { RequestContext } from '../net/requestContext';
import { type RequestHandlers, throwRequestError } from '../net/requestHandler';
import type { Player } from '../player/player';
import { addTaskProgress, TaskType } from './common/counters';
import { grant, pay } from './common/materials';
import { isFeatureUnlocked } from './common/modules';
import { createHeroStrengthGetter } from './common/strength';
import { requireHero } from './heroes';

const SLOT_NUMBERS = [1, 2, 3];

type Outpost = DeepReadonly<OutpostInfo>;
const outpostOf = (player: Player, id: number): Outpost | null => player.get(Outposts.byId(id));
const getOutpostRows = () => AdventureData.instance.adventureCfgs;
const outpostsOf = (player: Player): Outpost[] =>
  getOutpostRows().flatMap(({ id }) => outpostOf(player, id) ?? []);
const requireOutpost = (player: Player, id: number): Outpost =>
  outpostOf(player, id) ?? throwRequestError(`no outpost ${id}`);
const saveOutpost = (player: Player, outpost: Outpost): void =>
  player.set(Outposts.byId(outpost.adventureId), outpost);

/** Unlocks outposts as soon as the campaign has reached them, because they start to produce then. */
export function unlockOutposts({ player, now }: RequestContext): void {
  for (const { id, functionOpenID } of getOutpostRows())
    if (!player.has(Outposts.byId(id)) && isFeatureUnlocked(player, functionOpenID))
      saveOutpost(player, { adventureId: id, adventureLevel: 1, sendTaskHero: {}, lastTakeRewardTime: now });
}

/** Returns true if the player has passed the required level. Slots start at 1, and their conditions are "1:level". */
function isSlotOpen(player: Player, id: number, slot: number): boolean {
  const conditions = splitList(AdventureData.instance.getAdventureCfg(id)?.appointCondition);
  const condition = conditions[slot - 1];
  return condition !== undefined && getReachedLevel(player) >= Number(condition.split(':')[1]);
}

/**
 * Returns the current output. The power of the assigned heroes counts for the whole time since the last collection, as on
 * the client's screens. `gapTime` is the production interval in minutes.
 */
function getOutputPerMinute({ player, now }: RequestContext, outpost: Outpost): number {
  const strengthOf = createHeroStrengthGetter(player);
  const power = Object.values(outpost.sendTaskHero).reduce((sum, hero) => sum + strengthOf(hero).power, 0);
  const { gapTime } = AdventureData.instance.getAdventureCfg(outpost.adventureId)!;
  return getOutputRate(getOutputBreakdown(player, outpost, power, now), gapTime);
}

/** Checks a requirement of the next level, written as "kind:value". */
const isConditionMet = (player: Player, condition: string): boolean => {
  const [kind, value] = condition.split(':').map(Number);
  if (kind === OutpostRequirement.campaignLevel) return getReachedLevel(player) >= value;
  if (kind === OutpostRequirement.playerLevel) return (player.state.level ?? 1) >= value;
  if (kind === OutpostRequirement.sawmill)
    return (outpostOf(player, VentureType.FMC)?.adventureLevel ?? 0) >= value;
  return false;
};

export const adventureHandlers = {
  AdventureSendHero({ player }, { opType, heroId, adventureId, adventurePos }) {
    const outpost = requireOutpost(player, adventureId);
    const sendTaskHero = { ...outpost.sendTaskHero };
    if (opType === DispatchOperation.recall) {
      if (sendTaskHero[adventurePos] !== heroId) throwRequestError(`hero ${heroId} is not there`);
      delete sendTaskHero[adventurePos];
    } else {
      requireHero(player, heroId);
      if (!isSlotOpen(player, adventureId, adventurePos)) throwRequestError('slot is locked');
      if (outpostsOf(player).some((other) => Object.values(other.sendTaskHero).includes(heroId)))
        throwRequestError(`hero ${heroId} is busy`);
      sendTaskHero[adventurePos] = heroId;
    }
    saveOutpost(player, { ...outpost, sendTaskHero });
  },
  /** Assigns the strongest heroes, spread evenly over all outposts. */
  AdventureAutoSendHero({ player }) {
    const strengthOf = createHeroStrengthGetter(player);
    const outposts = outpostsOf(player).map((outpost): OutpostInfo => ({ ...outpost, sendTaskHero: {} }));
    const heroes = player
      .get(PlayerValues.ownedHeroIds)
      .map((id) => ({ id, power: strengthOf(id).power }))
      .sort((a, b) => b.power - a.power);
    // The first slots of all outposts get the strongest heroes, then the second slots, and so on.
    for (const slot of SLOT_NUMBERS)
      for (const outpost of outposts) {
        if (!isSlotOpen(player, outpost.adventureId, slot)) continue;
        const hero = heroes.shift();
        if (hero) outpost.sendTaskHero[slot] = hero.id;
      }
    for (const outpost of outposts) saveOutpost(player, outpost);
  },

  AdventureTakeReward(context, { adventureId }) {
    const { player, now } = context;
    const outpost = requireOutpost(player, adventureId);
    const { maxTime, itemID } = AdventureData.instance.getAdventureCfg(adventureId)!;
    // An outpost stores at most the output of `maxTime` minutes.
    const minutes = Math.min((now - outpost.lastTakeRewardTime) / MINUTE_MS, maxTime);
    const producedCount = getOutputPerMinute(context, outpost) * minutes;
    if (producedCount < 1) throwRequestError('nothing was produced yet');
    saveOutpost(player, { ...outpost, lastTakeRewardTime: now });
    addTaskProgress(context, TaskType.collectOutput);
    return { reward: grant(context, itemID, producedCount) };
  },
  AdventureLevelUp(context, { adventureId }) {
    const { player } = context;
    const outpost = requireOutpost(player, adventureId);
    const row = AdventureData.instance.getVentureLvCfg(adventureId, outpost.adventureLevel);
    if (!row?.cost) throwRequestError('highest level');
    if (!splitList(row.condition).every((condition) => isConditionMet(player, condition)))
      throwRequestError('conditions are not met');
    pay(context, row.cost);
    saveOutpost(player, { ...outpost, adventureLevel: outpost.adventureLevel + 1 });
  },
} satisfies RequestHandlers;
