// The battle that a player has started: kept until the next one, also when the server starts anew.

import { randInfo } from '../../../src/base/randomUtil';
import { ENEMY, PLAYER } from '../../../src/battle/define/camps';
import type { BattleEnterParam } from '../../../src/battle/define/enterParam';
import { hasCard } from '../../../src/data/bonuses';
import { Global } from '../../../src/data/cells';
import { Item, item } from '../../../src/data/items';
import { EXTRA_REFRESH_RULE, NO_WINNER, RESULT_PENDING } from '../../../src/data/levelData';
import { CardType } from '../../../src/data/products';
import { GZipInfoData } from '../../../src/protocol/records/gzipInfoData';
import { Clock } from '../../clock';
import type { RequestContext, TransactionContext, World } from '../../net/requestContext';
import { refuse } from '../../net/rules';
import { isPublic } from '../../settings';
import { sendMail } from '../common/mail';
import { grant } from '../common/materials';
import { publicInfo } from '../common/publicProfiles';
import { researchRulesOf } from '../common/strength';
import { createBaseCampInfo, createCampInfo } from './side';
import { isVerifying, startWorker } from './verifyPool';

/** Start parameters, by player. They are too long to lie among the player's own data. */
const TOPIC = 'battle';
/** The client's records of battles that await their verdicts, by player. */
const PENDING_END_TOPIC = 'endedBattle';
/** The same records after the verdict, which developers can replay. */
const VERIFIED_END_TOPIC = 'verifiedBattle';
const MAX_SPEED = 3;
const NORMAL_SPEED = 1;
const ABORTED_TEXT = '亲爱的城主，游戏已经更新，你上一场没有结算的战斗不计战果。';
const MAX_SEED = 2_000_000_000;

type BattleOptions = Pick<BattleEnterParam, 'modeType' | 'modeData'> & {
  heroes?: number[];
  picked?: number[];
  stamina?: number;
  /** Seed of the battle's random numbers. Without it, chance gives one. */
  seed?: number;
  /** The heroes fight as if nothing had been trained or collected. */
  isPlain?: boolean;
};

/** Whether battles may be sped up: that takes a card, unless nobody can buy one here. */
const canSpeedUp = ({ player, now, world }: RequestContext): boolean =>
  isPublic(world.settings) || hasCard(player, CardType.privilege, now);

export function startBattle(
  context: RequestContext,
  { modeType, modeData, heroes, picked, stamina, seed = Math.random() * MAX_SEED, isPlain }: BattleOptions,
): GZipInfoData {
  const { player, now, world } = context;
  // Its rewards, and how far it has brought the player, decide what may come next.
  if (isVerifying(player.uid)) refuse('the last battle is not judged yet', RESULT_PENDING);
  const { id: last = 0, verdict } = player.profile.battle ?? {};
  const id = last + 1;
  const param: BattleEnterParam = {
    modeType,
    battleId: id,
    randInfo: randInfo(1 + (Math.floor(seed) % MAX_SEED)),
    modeData: { ...modeData, maxSpeedRatio: canSpeedUp(context) ? MAX_SPEED : NORMAL_SPEED },
    specialRuleList: [EXTRA_REFRESH_RULE, ...(isPlain ? [] : researchRulesOf(player))],
    campInfo: {
      [PLAYER]: {
        ...(isPlain ? createBaseCampInfo(player) : createCampInfo(player, heroes)),
        ...(picked && { pickedRogueEventList: picked }),
      },
      [ENEMY]: { campId: ENEMY, teamId: ENEMY, userId: -1, roleInfoList: [] },
    },
  };
  startWorker(player.uid);
  const power = publicInfo(player).battleNumber;
  const { version } = world.settings;
  player.set(Global.battle, id);
  // The player may still double the last reward, also if another battle was granted since then.
  const before = verdict ? { id: last, verdict } : player.profile.battle?.before;
  player.profile.battle = { id, began: now, mode: modeType, power, stamina, version, before };
  world.store.saveShared(TOPIC, player.uid, param);
  return gzipParam(param);
}

/** When a battle that has lasted so long can have ended. The card may have been bought in the middle of it. */
export function earliestEnd(
  context: RequestContext,
  param: BattleEnterParam,
): (end: { endTime: number }) => number {
  const { began = 0 } = context.player.profile.battle!;
  const speed = canSpeedUp(context) ? MAX_SPEED : param.modeData!.maxSpeedRatio!;
  // Developers have any speed.
  return ({ endTime }) => (context.world.settings.developer ? 0 : Clock.clampToNow(began) + endTime / speed);
}

/**
 * What an update has cut off can't be judged any more: by other rules it would end in another way. The player reads of
 * it, and gets back what it has cost.
 */
export function cancelOutdatedBattle(context: TransactionContext): void {
  const { player, world } = context;
  const { battle } = player.profile;
  if (!battle || battle.verdict || battle.version === world.settings.version) return;
  battle.verdict = { rewards: '', winCamp: NO_WINNER };
  player.set(Global.battle, null);
  deleteEnd(context);
  const { stamina = 0 } = battle;
  if (stamina > 0) grant(context, item(Item.stamina, stamina));
  sendMail(
    player,
    context.now,
    '未结算的战斗',
    stamina > 0 ? `${ABORTED_TEXT}消耗的体力已经退还给你。` : ABORTED_TEXT,
  );
}

export const gzipParam = (param: BattleEnterParam): GZipInfoData =>
  new GZipInfoData().setJsonStr(JSON.stringify(param));

/** Null when it isn't there, or belongs to another battle than the player's data say. */
export function paramOf({ player, world }: RequestContext): BattleEnterParam | null {
  const param = world.store.shared<BattleEnterParam>(TOPIC, player.uid);
  return param && param.battleId === player.profile.battle?.id ? param : null;
}

/** Kept in the same turn in which it is answered: whatever happens to the server, the battle will be judged. */
export function saveEnd({ player, world }: RequestContext, end: GZipInfoData): void {
  const record = Buffer.from(end.getBa()!).toString('base64');
  world.store.saveShared(PENDING_END_TOPIC, player.uid, { battleId: player.profile.battle!.id, record });
}
/** Deletes the record of the judged battle. In developer mode, it stays available for replays. */
export function deleteEnd({ player, world: { store, settings } }: RequestContext): void {
  if (settings.developer)
    store.saveShared(VERIFIED_END_TOPIC, player.uid, store.shared(PENDING_END_TOPIC, player.uid));
  store.saveShared(PENDING_END_TOPIC, player.uid, null);
}
function findEnd({ player, world }: RequestContext, topic: string): Uint8Array | null {
  const end = world.store.shared<{ battleId: number; record: string }>(topic, player.uid);
  return end && end.battleId === player.profile.battle?.id ? Buffer.from(end.record, 'base64') : null;
}
export const findPendingEnd = (context: RequestContext): Uint8Array | null =>
  findEnd(context, PENDING_END_TOPIC);
export const findVerifiedEnd = (context: RequestContext): Uint8Array | null =>
  findEnd(context, VERIFIED_END_TOPIC);
export const playersWithEnd = ({ store }: World): number[] =>
  store.db
    .all<{ id: string }>('SELECT id FROM shared WHERE topic = ?', PENDING_END_TOPIC)
    .map(({ id }) => Number(id));
