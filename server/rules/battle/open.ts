// The battle that a player has started: kept until the next one, also when the server starts anew.

import { randInfo } from '../../../src/base/randomUtil';
import { ENEMY, PLAYER } from '../../../src/battle/define/camps';
import type { BattleEnterParam } from '../../../src/battle/define/enterParam';
import { hasCard } from '../../../src/data/bonuses';
import { Global } from '../../../src/data/cells';
import { Item, item } from '../../../src/data/items';
import { NO_WINNER, NOT_JUDGED, ONE_REFRESH } from '../../../src/data/levelData';
import { CardType } from '../../../src/data/products';
import { GZipInfoData } from '../../../src/protocol/records/gzipInfoData';
import { Clock } from '../../clock';
import { refuse } from '../../net/rules';
import type { Deal, Turn, World } from '../../net/turn';
import { isPublic } from '../../settings';
import { sendMail } from '../common/mail';
import { give } from '../common/materials';
import { publicInfo } from '../common/people';
import { researchRulesOf } from '../common/strength';
import { isJudged, wakeReferee } from './judge';
import { ownSide, plainSide } from './side';

/** Start parameters, by player. They are too long to lie among the player's own data. */
const TOPIC = 'battle';
/** How the player's browser saw a battle end, until it is judged; for developers also afterwards. */
const ENDED = 'endedBattle';
const FASTEST = 3;
const PLAIN = 1;
const CUT_OFF = '亲爱的城主，游戏已经更新，你上一场没有结算的战斗不计战果。';
const MOST_SEED = 2_000_000_000;

type Special = Pick<BattleEnterParam, 'modeType' | 'modeData'> & {
  heroes?: number[];
  picked?: number[];
  stamina?: number;
  /** Seed of the battle's random numbers. Without it, chance gives one. */
  luck?: number;
  /** The heroes fight as if nothing had been trained or collected. */
  isPlain?: boolean;
};

/** Whether battles may be sped up: that takes a card, unless nobody can buy one here. */
const mayHurry = ({ player, now, world }: Turn): boolean =>
  isPublic(world.settings) || hasCard(player, CardType.privilege, now);

export function openBattle(
  turn: Turn,
  { modeType, modeData, heroes, picked, stamina, luck = Math.random() * MOST_SEED, isPlain }: Special,
): GZipInfoData {
  const { player, now, world } = turn;
  // Its rewards, and how far it has brought the player, decide what may come next.
  if (isJudged(player.uid)) refuse('the last battle is not judged yet', NOT_JUDGED);
  const { id: last = 0, verdict } = player.profile.battle ?? {};
  const id = last + 1;
  const param: BattleEnterParam = {
    modeType,
    battleId: id,
    randInfo: randInfo(1 + (Math.floor(luck) % MOST_SEED)),
    modeData: { ...modeData, maxSpeedRatio: mayHurry(turn) ? FASTEST : PLAIN },
    specialRuleList: [ONE_REFRESH, ...(isPlain ? [] : researchRulesOf(player))],
    campInfo: {
      [PLAYER]: {
        ...(isPlain ? plainSide(player) : ownSide(player, heroes)),
        ...(picked && { pickedRogueEventList: picked }),
      },
      [ENEMY]: { campId: ENEMY, teamId: ENEMY, userId: -1, roleInfoList: [] },
    },
  };
  wakeReferee(player.uid);
  const power = publicInfo(player).battleNumber;
  const { version } = world.settings;
  player.set(Global.battle, id);
  const before = verdict && { id: last, verdict };
  player.profile.battle = { id, began: now, mode: modeType, power, stamina, version, before };
  world.store.saveShared(TOPIC, player.uid, param);
  return packed(param);
}

/** When a battle that has lasted so long can have ended. The card may have been bought in the middle of it. */
export function soonestEnd(turn: Turn, param: BattleEnterParam): (end: { endTime: number }) => number {
  const { began = 0 } = turn.player.profile.battle!;
  const speed = mayHurry(turn) ? FASTEST : param.modeData!.maxSpeedRatio!;
  // Developers have any speed.
  return ({ endTime }) => (turn.world.settings.developer ? 0 : Clock.past(began) + endTime / speed);
}

/**
 * What an update has cut off can't be judged any more: by other rules it would end in another way. The player reads of
 * it, and gets back what it has cost.
 */
export function endCutOff(turn: Deal): void {
  const { player, world } = turn;
  const { battle } = player.profile;
  if (!battle || battle.verdict || battle.version === world.settings.version) return;
  battle.verdict = { rewards: '', winCamp: NO_WINNER };
  forgetEnd(turn);
  const { stamina = 0 } = battle;
  if (stamina > 0) give(turn, item(Item.stamina, stamina));
  sendMail(player, turn.now, '未结算的战斗', stamina > 0 ? `${CUT_OFF}消耗的体力已经退还给你。` : CUT_OFF);
}

export const packed = (param: BattleEnterParam): GZipInfoData =>
  new GZipInfoData().setJsonStr(JSON.stringify(param));

/** Null when it isn't there, or belongs to another battle than the player's data say. */
export function paramOf({ player, world }: Turn): BattleEnterParam | null {
  const param = world.store.shared<BattleEnterParam>(TOPIC, player.uid);
  return param && param.battleId === player.profile.battle?.id ? param : null;
}

/** Kept in the same turn in which it is answered: whatever happens to the server, the battle will be judged. */
export function keepEnd({ player, world }: Turn, end: GZipInfoData): void {
  const record = Buffer.from(end.getBa()!).toString('base64');
  world.store.saveShared(ENDED, player.uid, { battleId: player.profile.battle!.id, record });
}
export function forgetEnd({ player, world }: Turn): void {
  if (!world.settings.developer) world.store.saveShared(ENDED, player.uid, null);
}
export function keptEnd({ player, world }: Turn): Uint8Array | null {
  const kept = world.store.shared<{ battleId: number; record: string }>(ENDED, player.uid);
  return kept && kept.battleId === player.profile.battle?.id ? Buffer.from(kept.record, 'base64') : null;
}
export const playersWithEnd = ({ store }: World): number[] =>
  store.db.all<{ id: string }>('SELECT id FROM shared WHERE topic = ?', ENDED).map(({ id }) => Number(id));
