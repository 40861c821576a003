// Replays a player's battle from the reported inputs.

import type { UserCtlData } from '../../../src/battle/core/record/recordModelBase';
import type { BattleConfig } from '../../../src/battle/define/battleConfig';
import { InputType } from '../../../src/battle/mode/playerInputs';
import { startBattleRun } from '../../../src/battle/mode/runBattle';
import type { BattleReport } from '../../../src/battle/model/recordModel';

/** Limits for reported inputs. Players make one every few seconds, and rarely two at the same tick. */
const MAX_INPUTS = 5000;
const MAX_INPUTS_PER_TICK = 20;
/** Inputs that respond to offered cards or a dice roll. */
const RESPONSE_INPUTS: readonly number[] = [
  InputType.pickCard,
  InputType.refreshCards,
  InputType.diceRolled,
  InputType.leave,
];

/** The result as computed by the server, with data that clients don't report. */
export interface VerifiedResult extends BattleReport {
  pickedCards: number[];
}

/** Throws if there are more inputs than a player can make. */
export function checkInputs({ userTriggerBtnInfo = {}, ultiSkillUseInfo = {} }: UserCtlData): void {
  const inputLists: unknown[][] = [userTriggerBtnInfo, ultiSkillUseInfo].flatMap((inputsByTick) =>
    Object.values(inputsByTick),
  );
  // An object with an invented `length` would pass the checks below.
  if (!inputLists.every(Array.isArray)) throw new Error('inputs are not a list');
  if (inputLists.some(({ length }) => length > MAX_INPUTS_PER_TICK))
    throw new Error('too many inputs at one tick');
  if (inputLists.flat().length > MAX_INPUTS) throw new Error('too many inputs');
}

/**
 * Replays a battle, and returns its result. Yields after each tick, so that the caller can take turns between several
 * battles. Battles end after seven minutes at the latest.
 */
export function* replayBattle(
  startParam: BattleConfig,
  inputs: UserCtlData,
): Generator<undefined, VerifiedResult> {
  const { clock, record, scene } = startBattleRun(startParam, inputs);
  /** Cards in the order in which they were picked. */
  const pickedCards: number[] = [];
  /** Whether the game has accepted one of the `RESPONSE_INPUTS` in the current tick. */
  let hasResponded = false;
  scene.dispatcher.on('BG_rogue', ({ data }) => pickedCards.push(data.id));
  scene.dispatcher.on('BUCE_triggerBtnSucc', ({ data }) => {
    hasResponded ||= RESPONSE_INPUTS.includes(data.btnType);
  });
  try {
    for (let tick = 1; ; tick++) {
      const { isRogueLock: isWaitingForResponse } = scene.battleModel.getModel('cardModel').eventRefreshMgr;
      hasResponded = false;
      clock.nextLogicTick();
      if (record.hasBattleEnd) return { ...scene.battleEndParam!, pickedCards };
      // The game pauses until the player has picked a card, so this tick must contain that input. Otherwise cheaters
      // could let time pass without new waves, and win without a fight.
      if (isWaitingForResponse && !hasResponded) throw new Error(`no response at tick ${tick}`);
      yield;
    }
  } finally {
    scene.dispose();
  }
}
