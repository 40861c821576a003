// How strong the camps must be for a fight: their level with which half of the battles are won.

import { CAMP_STATS, FIRST_LEVELS } from '../../content/world/strength';
import { MD5 } from '../../src/base/md5';
import type { BattleScene } from '../../src/battle/core/scene/battleScene';
import { PLAYER } from '../../src/battle/define/camps';
import type { BattleEnterParam } from '../../src/battle/define/enterParam';
import { BattleRogueData } from '../../src/data/levelData';
import { type Player, play } from './play';
import { AVERAGE_PLAYER, levelParam, type PlayStyle, SimulatedPlayer } from './simulatedPlayer';
import { towerParam } from './tower';

/** Teams of players who have come for some weeks. They take turns, as each level suits some more than others. */
export const TEAMS = [
  { heroes: [103, 104, 203, 204, 303, 304, 403, 503], star: 8 },
  { heroes: [105, 106, 204, 205, 305, 306, 405, 505], star: 5 },
  { heroes: [105, 106, 204, 305, 404, 405, 504, 505], star: 5 },
];
/** The team of players who have come for some days. */
const BEGINNER_TEAM = { heroes: [101, 102, 201, 301, 303, 401, 501], star: 2 };
export const TOWER_TEAM = { heroes: [104, 204, 304, 403, 503], star: 8 };

/** How long one battle usually takes to be played. */
export const BATTLE_SECONDS = 0.8;

export type Fight =
  /** A level that such a player plays; with the usual tactics if nothing else is said. */
  | { level: number; player: PlayStyle; tactics?: number[] }
  /** A floor of the tower, `climbed` floors above the one where the run began. */
  | { floor: number; climbed: number }
  /** Everybody stands on the field from the first moment, with these cards and no other: chance has little to say. */
  | { level: number; heroes: number[]; cards: number[] };

function prepare(fight: Fight, camp: number, seed: number): [BattleEnterParam, Player] {
  if ('floor' in fight) {
    const param = towerParam({ ...TOWER_TEAM, level: camp }, fight.floor, fight.climbed, seed);
    return [param, new SimulatedPlayer(seed, AVERAGE_PLAYER)];
  }
  if ('player' in fight) {
    const team = fight.level > FIRST_LEVELS.length ? TEAMS[seed % TEAMS.length] : BEGINNER_TEAM;
    const param = levelParam({ ...team, level: camp }, fight.level, seed, fight.tactics);
    return [param, new SimulatedPlayer(seed, fight.player)];
  }
  const param = levelParam({ ...TOWER_TEAM, heroes: fight.heroes, level: camp }, fight.level, seed, []);
  // Without a list nothing is offered.
  param.campInfo[PLAYER].rogueEventList = undefined;
  const given = [...fight.heroes, ...fight.cards];
  return [
    param,
    {
      act(scene, tick) {
        if (tick === 1) for (const card of given) applyCard(scene, card);
      },
    },
  ];
}
function applyCard({ dispatcher }: BattleScene, card: number): void {
  const cfg = BattleRogueData.getRogueOptionCfg(card)!;
  for (const { effectType: type, value } of BattleRogueData.getRougueHeroEffects(card)!.effectList)
    dispatcher.fire('BattleRogueEvent_add_rogue_effect', { effect: { type, value }, campId: PLAYER, cfg });
}

export interface Search {
  fight: Fight;
  battles: number;
  seed: number;
  /** Where to begin, and how far off that may easily be. */
  expected: number;
  doubt: number;
}
/**
 * With camps so many levels higher, even chances become three to one: in played battles, and in those with given cards.
 */
const LOGISTIC_SCALE = { played: 2, given: 0.7 };

/**
 * Each battle says how likely every level of camps is the one where half are won; the next is fought at their mean, so
 * that the first ones halve what is left.
 */
export function findCampLevel(
  { fight, battles, seed, expected, doubt }: Search,
  tell?: (done: number) => void,
): number {
  const edge = 'cards' in fight ? LOGISTIC_SCALE.given : LOGISTIC_SCALE.played;
  let camp = expected;
  let likely = Array.from({ length: CAMP_STATS.topLevel + 1 }, (_, needed) =>
    Math.exp(-(((needed - expected) / doubt) ** 2)),
  );
  for (let i = 0; i < battles; i++) {
    tell?.(i / battles);
    const level = Math.max(1, Math.round(camp));
    const [param, player] = prepare(fight, level, seed + i);
    const sign = play(param, { player }).winCamp === PLAYER ? 1 : -1;
    likely = likely.map((chance, needed) => chance / (1 + Math.exp((sign * (needed - level)) / edge)));
    const total = likely.reduce((sum, chance) => sum + chance, 0);
    camp = likely.reduce((sum, chance, needed) => sum + needed * chance, 0) / total;
  }
  return camp;
}

export interface BattleSetup {
  fight: Fight;
  camp: number;
  seed: number;
}
/** Says whether it was the same battle. */
export function hashBattle({ fight, camp, seed }: BattleSetup): string {
  const [param, player] = prepare(fight, camp, seed);
  const { ticks, winCamp, dealt } = play(param, { player });
  return MD5.hex_md5(JSON.stringify([ticks, winCamp, dealt])).slice(0, 8);
}
/** What one battle leaves of the house, in percent: nothing when it is lost. */
export function measureHouseHp({ fight, camp, seed }: BattleSetup): number {
  const [param, player] = prepare(fight, camp, seed);
  const { end, winCamp } = play(param, { player });
  return winCamp === PLAYER ? end!.houseHpPer : 0;
}
