// Outposts: they work while the player is away, better with heroes in their seats.

import { MINUTE_MS } from '../../src/base/dateUtil';
import type { Fixed } from '../../src/base/ids';
import {
  AdventureData,
  type HouseInfo,
  OutpostNeed,
  SeatOp,
  VentureType,
} from '../../src/data/adventureData';
import { Global, Outposts } from '../../src/data/cells';
import { outputParts, perMinute } from '../../src/data/economy';
import { partsOf } from '../../src/data/tables';
import { type Rules, refuse } from '../net/rules';
import type { Turn } from '../net/turn';
import type { Player } from '../player/player';
import { countTask, TaskType } from './common/counters';
import { give, pay } from './common/materials';
import { isOpen, mainLevel } from './common/modules';
import { strengthsOf } from './common/strength';
import { requireHero } from './heroes';

const SEATS = [1, 2, 3];

type House = Fixed<HouseInfo>;
const house = (player: Player, id: number): House | null => player.get(Outposts.at(id));
const places = () => AdventureData.instance.adventureCfgs;
const houses = (player: Player): House[] => places().flatMap(({ id }) => house(player, id) ?? []);
const requireHouse = (player: Player, id: number): House => house(player, id) ?? refuse(`no outpost ${id}`);
const keep = (player: Player, info: House): void => player.set(Outposts.at(info.adventureId), info);

/** Outposts work from the moment on that the campaign has reached them. */
export function openOutposts({ player, now }: Turn): void {
  for (const { id, functionOpenID } of places())
    if (!player.has(Outposts.at(id)) && isOpen(player, functionOpenID))
      keep(player, { adventureId: id, adventureLevel: 1, sendTaskHero: {}, lastTakeRewardTime: now });
}

function isSeatOpen(player: Player, id: number, seat: number): boolean {
  const entry = partsOf(AdventureData.instance.getAdventureCfg(id)?.appointCondition)[seat - 1];
  return entry !== undefined && mainLevel(player) >= Number(entry.split(':')[1]);
}

function outputPerMinute({ player, now }: Turn, info: House): number {
  const strengthOf = strengthsOf(player);
  const power = Object.values(info.sendTaskHero).reduce((sum, hero) => sum + strengthOf(hero).power, 0);
  const { gapTime } = AdventureData.instance.getAdventureCfg(info.adventureId)!;
  return perMinute(outputParts(player, info, power, now), gapTime);
}

const isMet = (player: Player, condition: string): boolean => {
  const [kind, value] = condition.split(':').map(Number);
  if (kind === OutpostNeed.mainLevel) return mainLevel(player) >= value;
  if (kind === OutpostNeed.playerLevel) return (player.profile.level ?? 1) >= value;
  return kind === OutpostNeed.sawmill && (house(player, VentureType.FMC)?.adventureLevel ?? 0) >= value;
};

export const adventureRules = {
  AdventureSendHero({ player }, { opType, heroId, adventureId, adventurePos }) {
    const info = requireHouse(player, adventureId);
    const sendTaskHero = { ...info.sendTaskHero };
    if (opType === SeatOp.callBack) {
      if (sendTaskHero[adventurePos] !== heroId) refuse(`hero ${heroId} is not there`);
      delete sendTaskHero[adventurePos];
    } else {
      requireHero(player, heroId);
      if (!isSeatOpen(player, adventureId, adventurePos)) refuse('seat is closed');
      if (houses(player).some((each) => Object.values(each.sendTaskHero).includes(heroId)))
        refuse(`hero ${heroId} is busy`);
      sendTaskHero[adventurePos] = heroId;
    }
    keep(player, { ...info, sendTaskHero });
  },
  /** The strongest heroes go out, spread over all outposts. */
  AdventureAutoSendHero({ player }) {
    const strengthOf = strengthsOf(player);
    const own = houses(player).map((info): HouseInfo => ({ ...info, sendTaskHero: {} }));
    const heroes = player
      .get(Global.heroKinds)
      .map((id) => ({ id, power: strengthOf(id).power }))
      .sort((a, b) => b.power - a.power);
    for (const seat of SEATS)
      for (const info of own) {
        if (!isSeatOpen(player, info.adventureId, seat)) continue;
        const next = heroes.shift();
        if (next) info.sendTaskHero[seat] = next.id;
      }
    for (const info of own) keep(player, info);
  },

  AdventureTakeReward(turn, { adventureId }) {
    const { player, now } = turn;
    const info = requireHouse(player, adventureId);
    const { maxTime, itemID } = AdventureData.instance.getAdventureCfg(adventureId)!;
    const minutes = Math.min((now - info.lastTakeRewardTime) / MINUTE_MS, maxTime);
    const made = outputPerMinute(turn, info) * minutes;
    if (made < 1) refuse('nothing has been made yet');
    keep(player, { ...info, lastTakeRewardTime: now });
    countTask(turn, TaskType.collect);
    return { reward: give(turn, itemID, made) };
  },
  AdventureLevelUp(turn, { adventureId }) {
    const { player } = turn;
    const info = requireHouse(player, adventureId);
    const row = AdventureData.instance.getVentureLvCfg(adventureId, info.adventureLevel);
    if (!row?.cost) return refuse('highest level');
    if (!partsOf(row.condition).every((each) => isMet(player, each))) refuse('conditions are not met');
    pay(turn, row.cost);
    keep(player, { ...info, adventureLevel: info.adventureLevel + 1 });
  },
} satisfies Rules;
