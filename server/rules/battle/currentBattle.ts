// The player's current battle. It is stored until the next one, so that it survives a restart of the server.

import { randInfo } from '../../../src/base/randomUtil';
import type { BattleConfig } from '../../../src/battle/define/battleConfig';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../../src/battle/define/camps';
import { hasPaidCard } from '../../../src/data/bonuses';
import { EXTRA_REFRESH_RULE } from '../../../src/data/cardData';
import { Item, item } from '../../../src/data/items';
import { NO_WINNER, RESULT_PENDING } from '../../../src/data/levelData';
import { PaidCardType } from '../../../src/data/products';
import { PlayerValues } from '../../../src/data/storedValues';
import { GZipInfoData } from '../../../src/protocol/records/gzipInfoData';
import { Clock } from '../../clock';
import type { RequestContext, ServerContext, TransactionContext } from '../../net/requestContext';
import { throwRequestError } from '../../net/requestHandler';
import type { BattleState } from '../../player/player';
import { takesPayments } from '../../settings';
import { sendMail } from '../common/mail';
import { grant } from '../common/materials';
import { getPublicInfo } from '../common/publicProfiles';
import { researchRulesOf } from '../common/strength';
import { createBaseCampInfo, createCampInfo } from './playerCamp';
import { isVerifying } from './verifyPool';

/** Collection of the start parameters by player. They are too large for the player's state. */
const START_PARAM_COLLECTION = 'battle';
/** Collection of reported results that aren't verified yet, by player. */
const PENDING_RESULT_COLLECTION = 'endedBattle';
/** Collection of the last ended battle by player, even if its result was rejected. Only stored in developer mode. */
const REPLAY_COLLECTION = 'verifiedBattle';
const MAX_SPEED = 3;
const NORMAL_SPEED = 1;
/** Limits how often a battle is resumed, so that one that crashes the page doesn't lock the player in. */
const MAX_RESUMES = 3;
const INTERRUPTED_TEXT = '亲爱的城主，你有一场战斗多次中断，不计战果。';
const OUTDATED_TEXT = '亲爱的城主，游戏已经更新，你有一场没有结算的战斗不计战果。';
/** Seeds of battles are integers from 1 to this number. */
const MAX_SEED = 2_000_000_000;

type BattleOptions = Pick<BattleConfig, 'modeType' | 'modeData'> & {
  /** IDs of the fighting heroes. The whole team by default. */
  heroes?: number[];
  /** IDs of the cards with which the battle starts. */
  pickedCards?: number[];
  /** Stamina that the battle has cost, for a refund. */
  stamina?: number;
  /** Seed of the battle's random numbers. Random by default. */
  seed?: number;
  /** True if the heroes fight without any upgrades or bonuses. */
  ignoresUpgrades?: boolean;
};

/** Whether battles can be sped up. This requires a privilege card, unless the server doesn't sell any. */
const canSpeedUp = ({ player, now, server }: RequestContext): boolean =>
  !takesPayments(server.settings) || hasPaidCard(player, PaidCardType.privilege, now);

/** Creates a battle, stores it as the current one, and returns its start parameters for the client. */
export function startBattle(
  context: RequestContext,
  {
    modeType,
    modeData,
    heroes,
    pickedCards,
    stamina,
    seed = Math.random() * MAX_SEED,
    ignoresUpgrades,
  }: BattleOptions,
): GZipInfoData {
  const { player, now, server } = context;
  // The last battle's result decides which levels are unlocked, so the next battle has to wait for it.
  if (isVerifying(player.uid)) throwRequestError('the last battle is not verified yet', RESULT_PENDING);
  const lastBattle = player.state.battle;
  const id = (lastBattle?.id ?? 0) + 1;
  const ownCamp = ignoresUpgrades ? createBaseCampInfo(player) : createCampInfo(player, heroes);
  if (pickedCards) ownCamp.pickedRogueEventList = pickedCards;
  const startParam: BattleConfig = {
    modeType,
    battleId: id,
    randInfo: randInfo(1 + (Math.floor(seed) % MAX_SEED)),
    modeData: { ...modeData, maxSpeedRatio: canSpeedUp(context) ? MAX_SPEED : NORMAL_SPEED },
    specialRuleList: [EXTRA_REFRESH_RULE, ...(ignoresUpgrades ? [] : researchRulesOf(player))],
    campInfo: {
      [PLAYER_CAMP]: ownCamp,
      [ENEMY_CAMP]: { campId: ENEMY_CAMP, teamId: ENEMY_CAMP, userId: -1, roleInfoList: [] },
    },
  };
  player.set(PlayerValues.runningBattle, id);
  player.state.battle = {
    id,
    startedAt: now,
    mode: modeType,
    power: getPublicInfo(player).battleNumber,
    stamina,
    version: server.settings.version,
    // The player may still double the last reward, even if a battle without a result followed.
    previousBattle: lastBattle?.outcome
      ? { id: lastBattle.id, outcome: lastBattle.outcome }
      : lastBattle?.previousBattle,
  };
  server.store.saveSharedValue(START_PARAM_COLLECTION, player.uid, startParam);
  return gzipParam(startParam);
}

/**
 * Returns a function that computes the earliest possible end of a battle. The player may have bought the card
 * for higher speed during the battle.
 */
export function createEarliestEndGetter(
  context: RequestContext,
  startParam: BattleConfig,
): (result: { endTime: number }) => number {
  const { startedAt = 0 } = context.player.state.battle!;
  const speed = canSpeedUp(context) ? MAX_SPEED : startParam.modeData!.maxSpeedRatio!;
  // Developers can use any speed.
  return ({ endTime }) =>
    context.server.settings.isDeveloperMode ? 0 : Clock.clampToNow(startedAt) + endTime / speed;
}

/** Cancels a battle, refunds its stamina and informs the player by mail. */
function cancelBattle(context: TransactionContext, battle: BattleState, reason: string): void {
  battle.outcome = { rewards: '', winCamp: NO_WINNER };
  context.player.set(PlayerValues.runningBattle, null);
  deleteReportedResult(context);
  const { stamina = 0 } = battle;
  if (stamina > 0) grant(context, item(Item.stamina, stamina));
  const text = stamina > 0 ? `${reason}消耗的体力已经退还给你。` : reason;
  sendMail(context.player, context.now, { title: '未结算的战斗', text });
}

/**
 * Called after a result was rejected. Cancels the battle if it was started before an update, because new rules can change
 * the result of an honest player.
 */
export function cancelOutdatedBattle(context: TransactionContext): void {
  const { battle } = context.player.state;
  if (!battle || battle.outcome || battle.version === context.server.settings.version) return;
  cancelBattle(context, battle, OUTDATED_TEXT);
}

/** Counts an attempt to resume the battle. After `MAX_RESUMES`, cancels the battle and returns false. */
export function tryResumeBattle(context: TransactionContext): boolean {
  const { battle } = context.player.state;
  if (!battle || battle.outcome) return false;
  battle.resumeCount = (battle.resumeCount ?? 0) + 1;
  if (battle.resumeCount <= MAX_RESUMES) return true;
  cancelBattle(context, battle, INTERRUPTED_TEXT);
  return false;
}

export const gzipParam = (startParam: BattleConfig): GZipInfoData =>
  new GZipInfoData().setJsonStr(JSON.stringify(startParam));

/** Returns the start parameters of the player's current battle, or null if there are none. */
export function findStartParam({ player, server }: RequestContext): BattleConfig | null {
  const startParam = server.store.getSharedValueIfValid<BattleConfig>(START_PARAM_COLLECTION, player.uid);
  return startParam && startParam.battleId === player.state.battle?.id ? startParam : null;
}

/**
 * Saves a reported result in the same transaction as the reply, so that it is verified even if the server
 * crashes.
 */
export function saveReportedResult({ player, server }: RequestContext, result: GZipInfoData): void {
  const encodedResult = Buffer.from(result.getBa()!).toString('base64');
  server.store.saveSharedValue(PENDING_RESULT_COLLECTION, player.uid, {
    battleId: player.state.battle!.id,
    record: encodedResult,
  });
}
/** Deletes a result that was verified, rejected or cancelled. Developer mode keeps it for replays. */
export function deleteReportedResult({ player, server: { store, settings } }: RequestContext): void {
  if (settings.isDeveloperMode)
    store.saveSharedValue(
      REPLAY_COLLECTION,
      player.uid,
      store.getSharedValue(PENDING_RESULT_COLLECTION, player.uid),
    );
  store.saveSharedValue(PENDING_RESULT_COLLECTION, player.uid, null);
}
function findStoredResult({ player, server }: RequestContext, collection: string): Uint8Array | null {
  const result = server.store.getSharedValue<{ battleId: number; record: string }>(collection, player.uid);
  return result && result.battleId === player.state.battle?.id ? Buffer.from(result.record, 'base64') : null;
}
export const findPendingResult = (context: RequestContext): Uint8Array | null =>
  findStoredResult(context, PENDING_RESULT_COLLECTION);
export const findResultForReplay = (context: RequestContext): Uint8Array | null =>
  findStoredResult(context, REPLAY_COLLECTION);
export const getUidsWithPendingResult = ({ store }: ServerContext): number[] =>
  store.db
    .all<{ id: string }>('SELECT id FROM shared WHERE collection = ?', PENDING_RESULT_COLLECTION)
    .map(({ id }) => Number(id));
